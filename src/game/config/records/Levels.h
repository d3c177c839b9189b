#pragma once
#include "engine/reflect/Describe.h"
#include "game/config/records/TextMap.h"
#include "game/config/records/Types.h"
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Game {
class PreloadAsset;

// Map/map.txt
struct MapInfo {
    MapInfo();
    int id = 0;
    std::string scene, i18n, type = "default", prefab;
    int music = 0;
    std::string bg;
    bool useBg = false;
    int bulleteffect = 0;
    std::shared_ptr<PreloadAsset> preload; // what the map loads before it starts; scripts fill it, no cell does

    // Returns the map's name in the player's language.
    std::string name() const;
    bool isFight() const;

    bool isOnline() const { return type == "Online"; }

    bool isSelectChapter() const { return type == "SelectChapter"; }

    bool isMain() const { return type == "Main"; }

    bool isNCafe() const { return type == "NCafe"; }

    bool isClub() const { return type == "ClubBossMain"; }

    DESCRIBE_CLASS(MapInfo, ()) {
        d.Property("name", &MapInfo::name);
        d.Property("isFight", &MapInfo::isFight);
        d.Property("isOnline", &MapInfo::isOnline);
        d.Property("isSelectChapter", &MapInfo::isSelectChapter);
        d.Property("isMain", &MapInfo::isMain);
        d.Property("isNCafe", &MapInfo::isNCafe);
        d.Property("isClub", &MapInfo::isClub);
        MEMBERS(MapInfo, id, scene, i18n, type, prefab, music, bg, useBg, bulleteffect)
        d.Member("preload", &MapInfo::preload, Engine::NotSaved);
    }
};

// Map/Chapter.txt
struct ChapterChallengeLimitInfo {
    int Chapter = 0, Index = 0, Difficult = 0;
    std::string name;
    TextMap LimitParam1, LimitParam2, LimitParam3, HideParam;
    DESCRIBE(ChapterChallengeLimitInfo, (), Chapter, Index, Difficult, name, LimitParam1, LimitParam2, LimitParam3,
             HideParam, LimitParam)

    const TextMap& LimitParam(); // the three together, as they were at the first call

  private:
    std::optional<TextMap> merged;
};

// The limits of one level, taken apart: each kind under its name.
struct ChallengeAttribute {
    Engine::OrderedMap<emChallengeLimit, std::vector<std::vector<int>>> Buff; // a skill, or a skill and its level
    Engine::OrderedMap<std::string, std::vector<int>> Attr;
    Engine::OrderedMap<std::string, std::vector<std::vector<int>>> _Appoint; // item templates: genre to level
    TextMap Appoint;                                                         // the same as written
    DESCRIBE(ChallengeAttribute, (), Buff, Attr, _Appoint, Appoint, Clear, IsEmpty)

    void Clear() { *this = {}; }

    bool IsEmpty() const { return Buff.empty() && Attr.empty() && _Appoint.empty() && Appoint.empty(); }
};

// Activities/ChallengeTower/ChallengeTowerMonPoint.txt by ID
struct ChallengeMonPoint {
    int ID = 0, Point = 0;
    DESCRIBE(ChallengeMonPoint, (), ID, Point)
};

// Map/ChapterDropItemMonster.txt
struct ChapterDropItemMonster {
    int Chapter = 0, Index = 0, Difficult = 0;
    std::vector<int> DropItemMonsters;
    DESCRIBE(ChapterDropItemMonster, (), Chapter, Index, Difficult, DropItemMonsters)
};

// Activities/MusicActivity/FixedFormation.txt
struct FixedFormation {
    int Index = 0, SolutionId = 0;
    std::vector<int> GDPL, WeaponGDPL, SubCard1GDPL, SubCard2GDPL, SubCard3GDPL;
    int CCLevel = 0, WeaponLevel = 0, SubCard1Level = 0, SubCard2Level = 0, SubCard3Level = 0;
    int Skill1Level = 0, Skill2Level = 0, Skill3Level = 0, Skill4Level = 0, WeaponSkillLevel = 0;
    std::vector<int> Rune1GDPL, Rune2GDPL, Rune3GDPL, Rune4GDPL;
    int Rune1Level = 0, Rune2Level = 0, Rune3Level = 0, Rune4Level = 0;
    std::vector<int> Rune1Skills, Rune2Skills, Rune3Skills, Rune4Skills;
    int Rune1SkillLevel = 0, Rune2SkillLevel = 0, Rune3SkillLevel = 0, Rune4SkillLevel = 0;
    DESCRIBE(FixedFormation, (), Index, SolutionId, GDPL, CCLevel, Skill1Level, Skill2Level, Skill3Level, Skill4Level,
             WeaponGDPL, WeaponLevel, WeaponSkillLevel, SubCard1GDPL, SubCard1Level, SubCard2GDPL, SubCard2Level,
             SubCard3GDPL, SubCard3Level, Rune1GDPL, Rune1Level, Rune1Skills, Rune1SkillLevel, Rune2GDPL, Rune2Level,
             Rune2Skills, Rune2SkillLevel, Rune3GDPL, Rune3Level, Rune3Skills, Rune3SkillLevel, Rune4GDPL, Rune4Level,
             Rune4Skills, Rune4SkillLevel)
};

// Activities/GirlTest/GirlTestTeam.txt by ID
struct GirlTestTeam {
    std::uint32_t ID = 0;
    int ActivityId = 0, LevelId = 0;
    std::string Character1, Weapon1, Character2, Weapon2, Character3, Weapon3, AllCharacter, AllWeapon;
    DESCRIBE(GirlTestTeam, (), ID, ActivityId, LevelId, Character1, Weapon1, Character2, Weapon2, Character3, Weapon3,
             AllCharacter, AllWeapon)
};

// Club/ClubBossMap_{0}.txt
struct ClubBossMap {
    int GridId = 0, GridTypeId = 0;
    std::vector<int> AroundIds;
    int PreGridId = 0, LevelId = 0;
    std::vector<int> Coordinate;
    std::string GridAward;
    DESCRIBE(ClubBossMap, (), GridId, GridTypeId, AroundIds, PreGridId, LevelId, Coordinate, GridAward)
};

// Club/ClubBossGrid.txt
struct ClubBossGrid {
    int GridTypeId = 0;
    std::string Normal, Fight, Fighting, Fighted;
    DESCRIBE(ClubBossGrid, (), GridTypeId, Normal, Fight, Fighting, Fighted)
};

// Club/ClubBossLine_{0}.txt
struct ClubBossLine {
    int Id = 0, GridId = 0;
    DESCRIBE(ClubBossLine, (), Id, GridId)
};

struct GridMapMgrItemPrefabInfo {
    int Id = 0, Type = 0;
    bool IsCanMove = false;
    std::string FuncName, PrefabPath, PickEff;
    float Scale = 0;
    DESCRIBE(GridMapMgrItemPrefabInfo, (), Id, Type, IsCanMove, FuncName, PrefabPath, PickEff, Scale)
};

struct GridSceneMgrItemPrefabInfo : GridMapMgrItemPrefabInfo {
    DESCRIBE(GridSceneMgrItemPrefabInfo, (GridMapMgrItemPrefabInfo))
};

} // namespace Game

struct MapCube {
    int Id = 0, Type = 0;
    std::string Path, Desc;
    DESCRIBE(MapCube, (), Id, Type, Path, Desc)
};
