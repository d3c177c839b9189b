#include "app/devtools/build/ResAssets.h"
#include "core/Logger.h"
#include "engine/io/File.h"
#include "engine/text/Text.h"
#include "engine/time/Date.h"
#include "game/config/settings/Localization.h"
#include <chrono>

namespace Game {
using namespace Engine;

std::string ResAssets::Source = "content/Setting/";
OrderedMap<std::string, ResAssets::MakeAsset> ResAssets::Converters;
OrderedMap<std::string, ResAssets::ConfigFileInfo> ResAssets::infos;
OrderedMap<std::string, ResAssets::MakeAsset> ResAssets::MakeAssetTb;

// No key stands for the table of the current language, "…/" for all files of an ending right in a folder, and "…/**"
// also for those further below.
struct Entry {
    std::string_view key, converter, ending = "";
};

static constexpr Entry entries[] = {
    {"", "Game.LangAsset.GenAsset"},
    {"Audio/voice.txt", "Game.VoiceAsset.GenAsset"},
    {"Audio/audio.txt", "Game.VoiceAsset.GenAsset"},
    {"Skill/BulletEff.txt", "Game.FileBulletEffectInfoReader.GenAsset"},
    {"Skill/Bullet.txt", "Game.FileBulletInfoReader.GenAsset"},
    {"Skill/RangeDamage.txt", "Game.FileRangeDamageInfoReader.GenAsset"},
    {"Skill/StateEff.txt", "Game.FileStateEffInfoReader.GenAsset"},
    {"Skill/FightSkill.txt", "Game.FileFightSkillBaseInfoReader.GenAsset"},
    {"Skill/EliteSkillConfig.txt", "Game.FileEliteSkillConfigInfoReader.GenAsset"},
    {"Npc/MonsterTemplate.txt", "Game.FileMonsterTemplateInfoReader.GenAsset"},
    {"Item/ItemList.txt", "Game.FileItemBaseInfoReader.GenAsset"},
    {"Item/CharacterCard.txt", "Game.FileCharacterCardItemBaseInfoReader.GenAsset"},
    {"Item/Weapon.txt", "Game.FileWeaponItemBaseInfoReader.GenAsset"},
    {"Skill/BulletStorm.txt", "Game.FileBuletStormMgrReader.GenAsset"},
    {"Item/WeaponParts.txt", "Game.FileOriginalItemBaseInfoReader.GenAsset"},
    {"Skill/AutoSkill.txt", "Game.FileAutoSkillBaseInfoReader.GenAsset"},
    {"Skill/FightSkillAim.txt", "Game.FileSkillAimCfgReader.GenAsset"},
    {"Skill/Bombing.txt", "Game.FileBombingBaseInfoReader.GenAsset"},
    {"Item/Rune.txt", "Game.FileRuneTemplateInfoReader.GenAsset"},
    {"Feature/ModelList.txt", "Game.FileItemModelInfoReader.GenAsset"},
    {"Feature/ExpressionList.txt", "Game.FileItemExpressionInfoReader.GenAsset"},
    {"Feature/GirlSkillExpression.txt", "Game.FileGirlSkillExpressionInfoReader.GenAsset"},
    {"Audio/ch2jp.txt", "Game.FileAudioInfoReader.GenAsset"},
    {"Language/ignore/StoryMsg.txt", "Game.FileStroyMsgInfoReader.GenAsset"},
    {"Map/map.txt", "Game.FileMapBaseInfoReader.GenAsset"},
    {"Skill/Json/**", "Game.DomagicTb.MakeAsset", ".json"},
    {"Skill/MonsterStrength/EliteStrength.json", "Game.DoEliteStrengthConfigTb.MakeAsset"},
    {"Skill/MonsterStrength/BaseStrength.json", "Game.DoBaseStrengthTb.MakeAsset"},
    {"Skill/MonsterStrength/FixedStrength.json", "Game.DoFixedStrengthTb.MakeAsset"},
    {"Skill/MonsterStrength/VariableStrength.json", "Game.DoVariableStrengthConfigTb.MakeAsset"},
    {"Skill/BulletTrack/", "Game.DoBulletTrackTb.MakeAsset", ".txt"},
    {"Language/ignore/textfilter.txt", "Game.DoTextFilterTb.MakeAsset"},
};

static std::vector<std::string> KeysOf(const Entry& entry) {
    if (entry.key.empty()) return {LangAsset::GetFilePath()};
    if (entry.ending.empty()) return {std::string(entry.key)};
    const bool isDeep = entry.key.ends_with("**");
    const std::string folder(entry.key.substr(0, entry.key.rfind('/')));
    auto keys =
        Folder::Files(ResAssets::Source + folder, entry.ending, isDeep ? Folder::Depth::All : Folder::Depth::Direct);
    for (auto& key : keys) key.erase(0, ResAssets::Source.size());
    return keys;
}

void ResAssets::Register() {
    MakeAssetTb.clear();
    infos.clear();
    for (const Entry& entry : entries)
        for (auto& key : KeysOf(entry)) {
            if (!MakeAssetTb.try_emplace(key, Converters.Get(entry.converter)).second)
                throw Engine::Error("the table " + key + " is registered twice");
            infos[key];
        }
}

void ResAssets::Check_CreatePath(const std::string& path) {
    if (const auto folder = Path::FolderOf(path); !folder.empty()) Folder::Create(folder);
}

void ResAssets::GenerateAllFiles(const std::string& root, bool deleteTables) {
    using Clock = std::chrono::steady_clock;
    const auto start = Clock::now();
    auto written = [](const std::string& file) { return File::Exists(file) ? File::LastWriteTicks(file) : 0; };
    Register();
    for (auto& [key, convert] : MakeAssetTb) {
        const std::string copy = root + key;
        if (!convert || (deleteTables && !File::Exists(copy))) continue;
        const std::string target = root + Text::Replace(Text::Replace(key, ".json", ".asset"), ".txt", ".asset");
        Check_CreatePath(target);
        const auto before = written(target);
        convert(Source + key, target);
        if (deleteTables && written(target) != before) File::Delete(copy);
    }
    Logger::Info("ResAssets.GenerateAllFiles use time: {0} second",
                 std::chrono::duration<float>(Clock::now() - start).count());
}

void ResAssets::UpdateAndCheck() {
    for (auto& [key, info] : infos)
        if (File::Exists(Source + key)) {
            const std::chrono::duration<double> since1970 = File::LastWrite(Source + key).time_since_epoch();
            info.LastTime = Text::Of(Date::FromUnix(since1970.count()) + Date::OffsetFromUtc());
        }
}

std::vector<TypeInfo> ResAssets::GetColumnDescriptions() {
    return {{"Path", "STR", "文件名"}, {"LastTime", "STR", "最后修改日期"}};
}
} // namespace Game
