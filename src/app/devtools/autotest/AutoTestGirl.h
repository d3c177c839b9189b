#pragma once
#include "app/devtools/autotest/DataWrite.h"
#include "engine/math/Vec.h"
#include "engine/routine/Callback.h"
#include "engine/scene/SceneObject.h"
#include <array>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Game {
struct CharacterCardItemBaseInfo;
class PlayerFightingData;
class TeamFighting;
class WeaponItem;

// A row of the weapon table, as a script hands it to the test.
struct WeaponInfo {
    std::uint32_t Genre = 0;
    std::uint32_t Detail = 0; // the weapon type
    std::uint32_t Particular = 0;
    std::uint32_t Level = 0;
    std::string Com1; // its name
    int Rarity = 0;
    std::vector<int> BulletOffset;

    std::uint32_t G() const { return Genre; }

    std::uint32_t D() const { return Detail; }

    std::uint32_t P() const { return Particular; }

    std::uint32_t L() const { return Level; }

    std::string WeaponName() const { return Com1; }

    std::uint32_t WeaponType() const { return Detail; }

    std::uint64_t TemplateId() const;

    DESCRIBE_CLASS(WeaponInfo, ()) {
        MEMBERS(WeaponInfo, Genre, Detail, Particular, Level, Com1, Rarity, BulletOffset)
        d.Property("G", &WeaponInfo::G);
        d.Property("D", &WeaponInfo::D);
        d.Property("P", &WeaponInfo::P);
        d.Property("L", &WeaponInfo::L);
        d.Property("WeaponName", &WeaponInfo::WeaponName);
        d.Property("WeaponType", &WeaponInfo::WeaponType);
        d.Property("TemplateId", &WeaponInfo::TemplateId);
    }
};

// Measures girls one after another: in each mode, every girl leads a squad with the same two teammates for three
// minutes, or until it falls, against monsters of one kind. The results go to "girl_test.txt" (DataWrite).
//
// A script calls TestBegin, sets isAutoGirlTest, loads the test map, builds the squad with InitFightData, and calls
// FixedUpdate in each physics step and DealDie when the squad has fallen. Every few girls the map is loaded anew to
// release assets, and the script builds the squad again.
class AutoTestGirl {
  public:
    using CardRow = std::shared_ptr<CharacterCardItemBaseInfo>;
    using Mode = DataWrite::testType;
    using Monster = std::shared_ptr<DamageCompent>;
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;
    using Vec3 = Engine::Vec3;

    struct TestCardGroup {
        std::vector<CardRow> data; // the leader first

        CardRow GetCardByindex(int idx) const; // or null
        int GetWeaponByindex(int idx) const;   // the weapon type, or 0

        DESCRIBE(TestCardGroup, (), data, GetCardByindex, GetWeaponByindex)
    };

    static constexpr float testTime = 180; // seconds of game time for a run
    static constexpr int TestMap = 2003;

    static bool IsAutoGirlTest();
    static void SetIsAutoGirlTest(bool value);

    static inline bool immortal = false; // the monsters, in every mode
    static inline std::vector<CardRow> testGirls;
    static inline std::vector<Monster> monsters; // that live
    static inline std::vector<Mode> types;       // ends with Mode::end
    static inline std::vector<std::shared_ptr<WeaponInfo>> weaponTemp;
    static inline std::vector<GirlTestData> result;
    static inline int MonId = 0;
    static inline int GirlLevel = 1;
    static inline int MonLevel = 1;
    static inline int MonCount = 1; // kept alive
    static inline float TimeScale = 1;
    static inline CardRow Member; // the teammate
    static inline int currTypeIdx = 0;
    static inline int currGirlIdx = 0;
    static inline float leftTime = 0;
    static inline bool Initialized = false; // the current run has been set up

    // Prepares a test of `member` and the girls. `weaponTemplate` has the weapon of each weapon type.
    static void TestBegin(const std::vector<CardRow>& infos, int girlLevel, int monId, int monLevel, int monCount,
                          float timeScale, const CardRow& member, const std::vector<Mode>& testTypes,
                          const std::vector<std::shared_ptr<WeaponInfo>>& weaponTemplate);

    // Returns the squad of the current run. The second returns null for fewer than three cards.
    static std::shared_ptr<TestCardGroup> CreateCardGroup();
    static std::shared_ptr<TestCardGroup> CreateCardGroup(const std::vector<CardRow>& CCItemInfos);

    static void InitFightData();
    static std::shared_ptr<PlayerFightingData> CreateGirlData(const std::shared_ptr<TeamFighting>& team,
                                                              const std::shared_ptr<TestCardGroup>& curGroup,
                                                              int& cardZDL, int index);

    static void FixedUpdate();
    static void UpdateMonster();
    // Ends the run, since the squad has fallen.
    static void DealDie();
    // Applies `immortal` to the living monsters.
    static void ImmortalMonster();

    // Writes the report and leaves the map. The level's end calls it.
    static void GameEnd();
    static void CloseTest();
    // Called when a level is destroyed. The test ends unless its map is loaded next.
    static void OnLeaveLevel();

  private:
    static constexpr int MaxWeaponTypes = 6;
    static constexpr int MaxMonsters = 100;

    // Returns a weapon for a girl with this card; null if there is none. The tested girl gets that of weaponTemp.
    static std::shared_ptr<WeaponItem> NewWeapon(const CharacterCardItemBaseInfo& card, bool isTested);

    static void Reset();
    static void EnterMode();
    static void Initialize();
    static void GirlAutoFight();
    static bool CheckComplete();
    static void RemoveMonsters();
    static void FixPoints();
    static void KeepSpawnEnemy();
    static void SpawnEnemy(int monId, std::optional<Vec3> pos);
    static void OnBorn(const ObjectPtr& monster);
    static void RecordAndNextModeOrGirl(bool die);
    static bool FreeAsset();
    static void WriteReport(const std::string& file);
    static void Next();

    static Mode CurrentMode();

    static inline std::optional<Vec3> bornPlace;
    static inline std::optional<Vec3> bornPlace2;
    static inline std::optional<Vec3> startPoint;
    static inline bool MonsterLine = false; // the monsters stand on the three places of a line
    static inline std::array<Vec3, 3> monLinePos;
    static inline std::array<std::weak_ptr<DamageCompent>, 3> monLineDmg;

    DESCRIBE_CLASS(AutoTestGirl, ()) {
        using Rows = const std::vector<CardRow>&;
        using Group = std::shared_ptr<TestCardGroup>;

        d.Property("isAutoGirlTest", &AutoTestGirl::IsAutoGirlTest, &AutoTestGirl::SetIsAutoGirlTest);
        d.Constant("testTime", testTime);
        MEMBERS(AutoTestGirl, immortal, testGirls, monsters, types, weaponTemp, result, MonId, GirlLevel, MonLevel,
                MonCount, TimeScale, Member, currTypeIdx, currGirlIdx, leftTime, Initialized, bornPlace, bornPlace2,
                startPoint, MonsterLine)
        MEMBERS(AutoTestGirl, TestBegin, InitFightData, CreateGirlData, FixedUpdate, UpdateMonster, DealDie,
                ImmortalMonster, GameEnd, CloseTest)
        d.Member("CreateCardGroup", Engine::Overload<Group()>(&AutoTestGirl::CreateCardGroup));
        d.Member("CreateCardGroup", Engine::Overload<Group(Rows)>(&AutoTestGirl::CreateCardGroup));
    }
};
} // namespace Game
