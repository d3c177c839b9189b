#pragma once
#include "game/config/tables/CsvFile.h"
#include <algorithm>

struct BulletStormCfg;
struct SkillAimCfg;

// The big tables, each by its reader's name. Include the records' own header as well.
//
//     for (auto& [id, bullet] : FileBulletInfoReader::LoadFile()) ...
namespace Game {
template <std::size_t n>
struct FixedText {
    char text[n];

    consteval FixedText(const char (&t)[n]) { std::copy(t, t + n, text); }
};

// Records by their key, the last row of a key staying; without a key column, a list in the order of the table.
template <class Record, FixedText file, FixedText key = "">
struct TableReader {
    static constexpr std::string_view FilePath = file.text;

    static auto LoadFile() {
        if constexpr (key.text[0])
            return CsvFile::Load<int, Record>(FilePath, key.text, 2);
        else
            return CsvFile::Load<Record>(FilePath, 2);
    }
};

using FileAutoSkillBaseInfoReader = TableReader<struct AutoSkillBaseInfo, "Skill/AutoSkill.txt", "AutoId">;
using FileBombingBaseInfoReader = TableReader<struct BombingBaseInfo, "Skill/Bombing.txt", "Id">;
using FileBuletStormMgrReader = TableReader<BulletStormCfg, "Skill/BulletStorm.txt", "Id">;
using FileBulletEffectInfoReader = TableReader<struct BulletEffectInfo, "Skill/BulletEff.txt", "Id">;
using FileBulletInfoReader = TableReader<struct BulletBaseInfo, "Skill/Bullet.txt", "Id">;
using FileEliteSkillConfigInfoReader = TableReader<struct EliteSkillConfigInfo, "Skill/EliteSkillConfig.txt", "Id">;
using FileGirlSkillExpressionInfoReader =
    TableReader<struct GirlSkillExpression, "Feature/GirlSkillExpression.txt", "SkillID">;
using FileItemExpressionInfoReader = TableReader<struct ItemExpressionInfo, "Feature/ExpressionList.txt", "Id">;
using FileItemModelInfoReader = TableReader<struct ItemModelInfo, "Feature/ModelList.txt", "Id">;
using FileMapBaseInfoReader = TableReader<struct MapInfo, "Map/map.txt", "id">;
using FileMonsterTemplateInfoReader = TableReader<struct MonsterTemplateInfo, "Npc/MonsterTemplate.txt", "ID">;
using FileRangeDamageInfoReader = TableReader<struct RangeDamageBaseInfo, "Skill/RangeDamage.txt", "Id">;
using FileSkillAimCfgReader = TableReader<SkillAimCfg, "Skill/FightSkillAim.txt", "SkillId">;
using FileStateEffInfoReader = TableReader<struct StateEffect, "Skill/StateEff.txt", "StateEffID">;

using FileCharacterCardItemBaseInfoReader = TableReader<struct CharacterCardItemBaseInfo, "Item/CharacterCard.txt">;
using FileItemBaseInfoReader = TableReader<struct ItemBaseInfo, "Item/ItemList.txt">;
using FileOriginalItemBaseInfoReader = TableReader<struct OriginalTemplateInfo, "Item/WeaponParts.txt">;
using FileRuneTemplateInfoReader = TableReader<struct RuneTemplateInfo, "Item/Rune.txt">;
using FileStroyMsgInfoReader = TableReader<struct FightStoryMsgMsgInfo, "Language/ignore/StoryMsg.txt">;
using FileWeaponItemBaseInfoReader = TableReader<struct WeaponItemBaseInfo, "Item/Weapon.txt">;

struct FileFightSkillBaseInfoReader : TableReader<struct FightSkillBaseInfo, "Skill/FightSkill.txt", "SkillId"> {
    static Engine::OrderedMap<int, std::shared_ptr<FightSkillBaseInfo>> LoadFile(); // fills DicExtParam, too
};

// Tools that watch table files take its place. The client watches none: nobody is ever called back.
struct FileModifyListenter {
    static void Register(std::string_view, const auto&) {}

    static void UnRegister(std::string_view) {}
};
} // namespace Game
