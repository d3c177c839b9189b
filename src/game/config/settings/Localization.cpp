/*
 * Loads the game's texts into static tables and looks them up by key. Reload drops the old state,
 * fills content either from the package's one generated table or from the separate source tables,
 * then loads the messages and tells the scripts. Get is the common way in: the other lookups of
 * texts build a key and pass it on, and descriptions of skills are put together from several such
 * texts and cached until the next Reload. TipLoad stands apart, with a table of its own that it
 * loads at the first request, and does not depend on Reload.
 */
#include "game/config/settings/Localization.h"
#include "core/Logger.h"
#include "core/events/GameEvent.h"
#include "core/text/TableText.h"
#include "engine/bundle/Resources.h"
#include "engine/bundle/TextAsset.h"
#include "engine/containers/OrderedSet.h"
#include "engine/io/Settings.h"
#include "engine/reflect/Register.h"
#include "engine/reflect/ScriptLimits.h"
#include "game/config/GameConfig.h"
#include "game/config/records/Texts.h"
#include "game/config/settings/Configure.h"
#include "game/config/tables/CsvFile.h"
#include "game/config/tables/TableChecks.h"
#include "game/hud/notices/FightStoryMsg.h"
#include "game/utils/RunState.h"
#include <optional>

REGISTER(Game::Localization, Game::TipLoad)
SCRIPT_LIMITS(Game::Localization).NilIfEmpty({"GetKeyByStr"});

namespace Game {
using Engine::Text::Format;
using Engine::Text::Replace;

bool Localization::ForceLoadFromAll = false;
SimpleDictionary<std::string, std::string> Localization::content;
Engine::OrderedMap<std::string, std::shared_ptr<GirlMsgInfo>> Localization::girlMsgs;
static Engine::OrderedMap<std::int64_t, std::shared_ptr<SkillDesInfo>> skillDescriptions; // by skill and level
static Engine::OrderedSet<std::string> missing; // keys that have been reported

// Asks the package alone, so a language stored by SetLang doesn't show here.
LangType Localization::GetLang() { return PackageInfo::Instance ? PackageInfo::Instance->langType : LangType::zh_CN; }

void Localization::SetLang(LangType value) { Engine::Settings::SetInt("language_type", static_cast<int>(value)); }

std::string Localization::GetFilePath(LangType type) {
    return Format("Language/generate/{0}.txt", type == LangType::None ? LangType::zh_CN : type);
}

// The argument has no effect; ForceLoadFromAll decides which tables are read.
void Localization::Reload(bool) {
    if (RunState::IsServer()) return;
    GameConfig::ClearConfig("MagicDescription");
    GameConfig::ReadTabFile<MagicDescription>("Language/ignore/MagicDes");
    // The number is merely stored. The tables below still follow the package's language, and a
    // text that is no number leaves the stored choice as it was.
    if (const auto lang = Engine::Text::Try<int>(TableText::Load("Assets/_Game/Setting/Language/generate/lang.txt")))
        SetLang(static_cast<LangType>(*lang));
    content.Dispose();
    // These were built from the old texts and would otherwise outlive them. Callers that still
    // hold one keep the old wording.
    skillDescriptions.clear();
    if (ForceLoadFromAll) {
        const std::string language = Format("{0}", GetLang() == LangType::None ? LangType::zh_CN : GetLang());
        // Blank names are skipped: "a, ,b" loads a and b.
        for (const std::string& table : Engine::Text::Split(Configure::Get("Game", "Localizations"), ","))
            if (const std::string name = Engine::Text::Trim(table); !name.empty()) LoadTable(name, language);
    } else
        content = LangAsset::LoadFile(GetFilePath(GetLang()));
    LoadGirlMsg("Language/ignore/");
    FightStoryMsg::LoadStoryMsg("Language/ignore/");
    // Comes last, so that listeners who ask for texts at once get the new ones.
    GlobalEvent::DispatchLuaEvent(eEventName::OnLanguageReload);
}

// The 1 skips the line of notes above the column names. The language's name selects the column,
// and a key k in table a becomes "a.k".
void Localization::LoadTable(const std::string& name, const std::string& language) {
    const CsvFile table = CsvFile::Load("Language/" + name + ".txt", 1);
    for (int i = 0; i < table.Count(); ++i) {
        const auto key = table.Cell(i, "key"), text = table.Cell(i, language);
        // A row without a text in this language is left out, so Get treats its key as missing.
        if (!key || !text) continue;
        const std::string fullKey = Format("{0}.{1}", name, *key);
        std::string repaired = DoReplace(*text);
        QuoteRepair(repaired);
        // The first row with a key wins; later ones are reported and dropped.
        if (content.ContainsKey(fullKey))
            Logger::Error("Setting/Language/{1}.txt 中有重复的多语言key: {0} @相关策划 ({2}:{3})", *key, name,
                          table.Name(), table.Line(i));
        else
            content.Add(fullKey, std::move(repaired));
    }
}

std::string Localization::Get(std::string_view key) {
    if (RunState::IsServer()) return std::string(key);
    const std::string* text = content.Find(key);
    const bool isOptional = key.empty() || key.starts_with('_'); // as descriptions of skills are
    // Add stands last, so a key is noted only when it is about to be reported, and each is
    // reported once. Reload doesn't empty the set.
    if (!text && TableChecks::areOn && !isOptional && missing.Add(std::string(key)))
        Logger::Error("There is no text \"{0}\" in {1}.", key, GetFilePath(GetLang()));
    return text ? *text : "";
}

std::string Localization::SharpGet(std::string_view key) {
    if (RunState::IsServer()) return std::string(key);
    return Replace(Get(key), "%s", "{0}");
}

std::string Localization::GetFrom(std::string_view table, std::string_view key) {
    return Get(std::string(table).append(".").append(key));
}

// Goes through all texts and compares them whole, so its cost grows with the table.
std::vector<std::string> Localization::GetKeyByStr(std::string_view text) {
    std::vector<std::string> keys;
    for (auto& [key, value] : content)
        if (value == text) keys.push_back(key);
    return keys;
}

void Localization::LoadGirlMsg(const std::string& root) {
    girlMsgs = CsvFile::Load<std::string, GirlMsgInfo>(root + "GirlMsg.txt", "key", 2);
}

std::string Localization::GetGirlMsg(std::string_view key, std::string& iconPath, std::string& shake) {
    // Cleared first, so that an unknown key doesn't leave the caller with values from an earlier
    // message.
    iconPath.clear();
    shake.clear();
    const auto* message = girlMsgs.Find(key);
    if (!message) {
        Logger::Error("can not find {0} in GirlMsg.txt", key);
        return "";
    }
    iconPath = (*message)->IconPath;
    shake = (*message)->Shake;
    // Msg is not the text but its key in "_GirlMsg", which lets the wording follow the language.
    return GetFrom("_GirlMsg", (*message)->Msg);
}

std::shared_ptr<SkillDesInfo> Localization::GetSkillDesInfo(int SkillId, int skillLevel) {
    // The skill fills the upper 32 bits and the level the lower: skill 1 at level 3 gives
    // 4294967299. The cast to unsigned keeps a negative level out of the skill's half. The
    // reference stays good below, as nothing called there touches this map.
    auto& skill = skillDescriptions[std::int64_t(SkillId) << 32 | std::uint32_t(skillLevel)];
    if (skill) return skill;
    // Made even if no text is found; the name and description are then empty, and the result is
    // not null.
    skill = std::make_shared<SkillDesInfo>();
    skill->Name = GetSkillDesc(Format("{0}.Name", SkillId));
    skill->ValueArr = Parser::As<std::vector<std::string>>(GetSkillDesc(Format("{0}.ValueArr", SkillId)));
    // A text for the very level goes before the general one: with "1.Desc" and "1.Desc256" stored,
    // level 256 gets the latter and level 3 the former.
    skill->Description = GetSkillDesc(Format("{0}.Desc{1}", SkillId, skillLevel));
    if (skill->Description.empty()) skill->Description = GetSkillDesc(Format("{0}.Desc", SkillId));
    skill->UnLockInfo = GetSkillDesc(Format("{0}.UnLockDesc", SkillId));
    return skill;
}

std::shared_ptr<MagicDescription> Localization::GetSkillDesInfo(const std::string& magicName) {
    return GameConfig::get<MagicDescription>("MagicDescription", magicName);
}

std::string Localization::DoReplace(std::string_view text) {
    if (text.find('\\') == text.npos) return std::string(text);
    return Replace(Replace(text, "\\n", "\n"), "\\t", "\t");
}

// """ab""c" means "ab"c
void Localization::QuoteRepair(std::string& text) {
    // The length matters because a lone """ both starts and ends as asked. In the example the
    // outer quotes go first, leaving ""ab""c, and then each pair becomes one quote. Texts that
    // don't begin with three quotes stay as they are.
    if (text.size() < 4 || !text.starts_with("\"\"\"") || !text.ends_with('"')) return;
    text = Replace(text.substr(1, text.size() - 2), "\"\"", "\"");
}

std::string LangAsset::GetFilePath() { return Format("Language/generate/{0}.txt", Localization::GetLang()); }

// Keys here already contain their table, as in "_SkillDesInfo.1.Desc", so they are stored
// unchanged. The 2 skips the two lines above the column names.
SimpleDictionary<std::string, std::string> LangAsset::LoadFile(const std::string& path) {
    if (path.empty()) return {};
    const CsvFile table = CsvFile::Load(path, 2);
    SimpleDictionary<std::string, std::string> texts(table.Count());
    for (int i = 0; i < table.Count(); ++i) {
        const auto key = table.Cell(i, "key"), value = table.Cell(i, "value");
        // Notes need no text, so they raise no error without one. A note that has a value is
        // stored like other rows.
        const bool isNote = key && (key->starts_with('#') || key->starts_with("//"));
        if (TableChecks::areOn && key && !value && !isNote)
            Logger::Error("{0}:{1}: the key \"{2}\" has no text behind a tab", table.Name(), table.Line(i), *key);
        if (!key || !value) continue;
        std::string text = Localization::DoReplace(*value);
        Localization::QuoteRepair(text);
        if (texts.ContainsKey(*key))
            Logger::Error("重复的key: {0} ({1}:{2})", *key, table.Name(), table.Line(i));
        else
            texts.Add(*key, std::move(text));
    }
    return texts;
}

// Unset means not loaded yet, which differs from loaded but empty.
static std::optional<Engine::OrderedMap<std::string, std::shared_ptr<TipLoadTipData>>> tips;

void TipLoad::Load() {
    if (RunState::IsServer()) return;
    const auto table = Engine::Resources::Load<Engine::TextAsset>("tipjson");
    if (!table) Logger::Error("not find tipjson.txt");
    // Set even when the asset is absent; otherwise each Get would try to load it and log the error
    // again.
    tips.emplace();
    if (table) tips = CsvFile::Load<std::string, TipLoadTipData>(table->Text(), "key", 2, true);
}

std::string TipLoad::Get(std::string_view key) {
    if (!PackageInfo::Instance) return "";
    if (!tips) Load();
    const auto* tip = tips ? tips->Find(key) : nullptr;
    if (!tip) return "";
    // The order must match the values of LangType, since the language serves as the index.
    static constexpr std::string TipLoadTipData::*columns[] = {
        &TipLoadTipData::zh_CN, &TipLoadTipData::zh_CN, &TipLoadTipData::zh_TC, &TipLoadTipData::ja_JP,
        &TipLoadTipData::en_US, &TipLoadTipData::ko_KR, &TipLoadTipData::zh_CN}; // by LangType
    const auto language = static_cast<std::size_t>(PackageInfo::Instance->langType);
    // A language beyond the columns falls back to the first, zh_CN.
    return Replace((**tip).*columns[language < std::size(columns) ? language : 0], "\\n", "\n");
}
} // namespace Game
