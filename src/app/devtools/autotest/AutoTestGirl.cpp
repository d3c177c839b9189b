// The girl test: its course. Spawning its monsters is in AutoTestGirlMonsters.cpp.
#include "app/devtools/autotest/AutoTestGirl.h"
#include "app/devtools/Gate.h"
#include "app/devtools/autotest/TestSquad.h"
#include "core/Logger.h"
#include "engine/Error.h"
#include "engine/physics/CharacterMover.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/config/records/Items.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/level/SingleFighting.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/items/catalogue/ItemMgr.h"
#include "game/items/inventory/EquipManager.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/items/kinds/WeaponItem.h"
#include "game/maps/Map.h"
#include "game/online/room/RoomPlayer.h"
#include "game/ui/dialogs/MessageBox.h"
#include "game/utils/RunState.h"
#include "game/utils/Utils.h"

REGISTER(Game::AutoTestGirl, Game::AutoTestGirl::TestCardGroup, Game::WeaponInfo)

namespace Game {
using namespace Engine;
using enum DataWrite::testType;

namespace {
constexpr int HomeMap = 2;
// Initialize sets the level's clock to this for each run. A run takes 180 seconds, so the level's
// own time limit doesn't cut it short.
constexpr int LevelSeconds = 220; // outlasts a run
constexpr int SquadSize = 3;
constexpr int GirlsBetweenReloads = 3;
} // namespace

std::uint64_t WeaponInfo::TemplateId() const { return ItemMgr::GetTemplateId(Genre, Detail, Particular, Level); }

// The range is checked while the index is still signed, so -1 gives null instead of turning into a
// huge index.
AutoTestGirl::CardRow AutoTestGirl::TestCardGroup::GetCardByindex(int idx) const {
    return idx >= 0 && idx < std::ssize(data) ? data[static_cast<std::size_t>(idx)] : nullptr;
}

int AutoTestGirl::TestCardGroup::GetWeaponByindex(int idx) const {
    const CardRow card = GetCardByindex(idx);
    return card ? card->WeaponType : 0;
}

bool AutoTestGirl::IsAutoGirlTest() { return RunState::isAutoGirlTest; }

// Only switching on needs permission; switching off always works. While the test is on, the end of
// a level goes to GameEnd through the override, and switching off removes it so that later levels
// end in their usual way.
void AutoTestGirl::SetIsAutoGirlTest(bool value) {
    if (value && !DevTools::Allow("The girl test")) return;
    RunState::isAutoGirlTest = value;
    GameMode::endOverride = {};
    if (value) GameMode::endOverride = [](emGameEndType) { GameEnd(); };
}

// An index outside the list counts as the end, so before any TestBegin, when the list is empty,
// FixedUpdate and the recording do nothing.
DataWrite::testType AutoTestGirl::CurrentMode() {
    return currTypeIdx >= 0 && currTypeIdx < std::ssize(types) ? types[static_cast<std::size_t>(currTypeIdx)] : end;
}

// ---- Preparing

void AutoTestGirl::TestBegin(const std::vector<CardRow>& infos, int girlLevel, int monId, int monLevel, int monCount,
                             float timeScale, const CardRow& member, const std::vector<Mode>& testTypes,
                             const std::vector<std::shared_ptr<WeaponInfo>>& weaponTemplate) {
    if (!DevTools::Allow("The girl test")) return;
    if (weaponTemplate.size() > MaxWeaponTypes)
        throw Error(Text::Format("There are {0} weapon types, not {1}.", MaxWeaponTypes, weaponTemplate.size()));
    // Later steps dereference every card without asking again, and the member fills two of the
    // three slots in each squad.
    if (!member || std::ranges::count(infos, nullptr) > 0) throw Error("The girl test got a card that doesn't exist.");
    // Written as a negation so that NaN is refused too. At speed 0 game time would stand still and
    // no run would finish.
    if (!(timeScale > 0)) throw Error(Text::Format("The girl test can't run at speed {0}.", timeScale));
    if (monCount > MaxMonsters) throw Error(Text::Format("The girl test takes {0} monsters at most.", MaxMonsters));

    // The checks above come first, so arguments they refuse leave the previous test's results
    // untouched.
    Reset();
    GirlLevel = girlLevel;
    MonId = monId;
    MonLevel = monLevel;
    MonCount = monCount;
    TimeScale = timeScale;
    Member = member;
    // The member is tested too, as the first girl. With two cards in `infos`, each mode therefore
    // has three runs.
    testGirls = {member};
    testGirls.insert(testGirls.end(), infos.begin(), infos.end());
    types = testTypes;
    // The sentinel lets the index step past the last real mode: one mode gives a list of two, and
    // reaching index 1 finishes the test.
    types.push_back(end);
    weaponTemp.resize(MaxWeaponTypes);
    std::ranges::copy(weaponTemplate, weaponTemp.begin());
    // Each girl leads a squad once in every mode, so each needs a weapon as the tested one. The
    // weapons made here are dropped again; CreateGirlData makes its own.
    for (const CardRow& girl : testGirls)
        if (!NewWeapon(*girl, /*isTested=*/true)) throw Error("The girl test has no weapon for " + girl->Name() + ".");
    EnterMode();
}

void AutoTestGirl::Reset() {
    result.clear();
    testGirls.clear();
    types.clear();
    monsters.clear();
    // FixPoints measures only while this is empty, so clearing it makes the new test take its
    // places from the new squad.
    bornPlace.reset();
    bornPlace2.reset();
    startPoint.reset();
    monLinePos = {};
    monLineDmg = {};
    currGirlIdx = 0;
    currTypeIdx = 0;
    Initialized = false;
}

// Replaces the count given to TestBegin in three modes: invented_attack comes in waves of four,
// and both survival modes have three monsters, one for each place on the line.
void AutoTestGirl::EnterMode() {
    const Mode mode = CurrentMode();
    if (mode == invented_attack) {
        MonCount = 4;
        MonsterLine = false;
    } else if (mode == simple_survival || mode == invented_survival) {
        MonCount = static_cast<int>(monLinePos.size());
        MonsterLine = true;
    }
}

// ---- The squad

std::shared_ptr<AutoTestGirl::TestCardGroup> AutoTestGirl::CreateCardGroup() {
    const CardRow girl = TestCardGroup{testGirls}.GetCardByindex(currGirlIdx);
    // The girl under test leads and the same teammate fills both other slots. When the member
    // itself is tested, all three slots hold its card.
    return std::make_shared<TestCardGroup>(TestCardGroup{{girl, Member, Member}});
}

std::shared_ptr<AutoTestGirl::TestCardGroup> AutoTestGirl::CreateCardGroup(const std::vector<CardRow>& CCItemInfos) {
    if (std::ssize(CCItemInfos) < SquadSize) return nullptr;
    return std::make_shared<TestCardGroup>(TestCardGroup{CCItemInfos});
}

// Builds the squad for the current run, slot by slot. CreateGirlData returns each girl's power
// through `power`, which is 0 for a slot that stays empty, so the sum covers exactly the girls
// that are deployed.
void AutoTestGirl::InitFightData() {
    const auto group = CreateCardGroup();
    std::vector<TestSquad::Girl> girls;
    int squadPower = 0;
    for (int slot = 0; slot < SingleFighting::FightingDataCount(); ++slot) {
        int power = 0;
        if (const auto girl = CreateGirlData(Fight::GetLocalTeam(), group, power, slot)) girls.push_back(girl);
        squadPower += power;
    }
    TestSquad::Deploy(std::move(girls), squadPower);
}

std::shared_ptr<WeaponItem> AutoTestGirl::NewWeapon(const CharacterCardItemBaseInfo& card, bool isTested) {
    const auto type = static_cast<std::size_t>(card.WeaponType);
    // The table is indexed by weapon type. Teammates, types beyond the table and empty entries all
    // fall back to the default weapon.
    const auto chosen = isTested && type < weaponTemp.size() ? weaponTemp[type] : nullptr;
    // The cast gives null when the chosen template makes an item that isn't a weapon. The caller
    // then gets null, which TestBegin turns into an error for the tested girl.
    const auto weapon = chosen ? std::dynamic_pointer_cast<WeaponItem>(ItemMgr::CreateItem(chosen->TemplateId()))
                               : EquipManager::GetDefaultWeapon(card.WeaponType);
    if (weapon) weapon->SetLevel(1);
    return weapon;
}

// The squad counts her shield when she joins it.
std::shared_ptr<PlayerFightingData> AutoTestGirl::CreateGirlData(const std::shared_ptr<TeamFighting>&,
                                                                 const std::shared_ptr<TestCardGroup>& curGroup,
                                                                 int& cardZDL, int index) {
    // Set before the early return, so a caller never adds up a leftover value.
    cardZDL = 0;
    const CardRow row = curGroup ? curGroup->GetCardByindex(index) : nullptr;
    if (!row) return nullptr;

    const auto card = TestSquad::NewCard(row->G(), row->D(), row->P(), row->L(), GirlLevel);
    // Slot 0 is the girl under test, and only she gets the weapon from the script's table.
    return TestSquad::NewGirl(card, NewWeapon(*row, /*isTested=*/index == 0), index, cardZDL);
}

// ---- A run

void AutoTestGirl::FixedUpdate() {
    // A level that hasn't begun or has ended leaves the run as it is, so the wait for a reloaded
    // map costs no test time.
    if (!GameMode::IsBegin() || GameMode::IsEnd() || CurrentMode() == end) return;
    // Compared in each step because the speed can change between runs: FreeAsset puts it back to 1
    // before a reload, and the first step on the new map restores it here.
    if (Time::Scale() != TimeScale) Time::SetScale(TimeScale);
    // Must come before UpdateMonster: it removes the monsters of the last run, and UpdateMonster
    // then spawns those of the new one.
    Initialize();
    UpdateMonster();
    if (CheckComplete()) RecordAndNextModeOrGirl(/*die=*/false);
}

void AutoTestGirl::Initialize() {
    if (Initialized) return;
    if (currTypeIdx == 0 && currGirlIdx == 0) MessageBox::Simple("友情提示:请检查是否关闭VRQ,以免测试结果录入失败!");

    // The last run's records were copied into `result` before this, so removing its monsters and
    // starting the statistics again loses nothing.
    RemoveMonsters();
    GameMode::instance->damageStatistic->Init();
    GirlAutoFight();
    leftTime = testTime;
    Initialized = true;
    GameMode::instance->SetGameTime(LevelSeconds);
}

void AutoTestGirl::GirlAutoFight() {
    const auto player = Fight::GetLocalPlayer();
    if (!player) return;
    TeamFighting& team = *player->team;
    team.bAutoController = true;
    team.SetAutoController(true);
    player->SetAutoSkill(Online::RoomPlayer::FirstThreeGirls);
    for (const auto& member : team.members)
        if (const auto& body = member->playerController->characterController(); body && !body->IsEnabled())
            body->SetEnabled(true);
}

// Counts down by the fixed step, so the length of a run is measured in game time and depends on
// FixedUpdate being called once per physics step.
bool AutoTestGirl::CheckComplete() {
    if (leftTime > 0) leftTime -= GameMode::fixedDeltaTime;
    return leftTime <= 0;
}

void AutoTestGirl::DealDie() { RecordAndNextModeOrGirl(/*die=*/true); }

// Both ways to finish a run meet here: time running out and the squad falling. It stores the
// result, then picks the next girl, or the first girl of the next mode, or ends the level.
void AutoTestGirl::RecordAndNextModeOrGirl(bool die) {
    // DealDie comes from the script and may arrive when the last run is already stored; it must
    // not add another.
    if (CurrentMode() == end || !GameMode::instance) return;

    DamageStatistic& statistics = *GameMode::instance->damageStatistic;
    for (const Monster& monster : monsters)
        if (monster->IsAlive()) statistics.FindMonsterSetDie(*monster); // or its life would have no length
    // Taken before any index moves, since CreateCardGroup reads currGirlIdx and CurrentMode reads
    // currTypeIdx.
    GirlTestData run{.type = CurrentMode(), .cardData = CreateCardGroup()->data[0], .monInfos = statistics.monsters};
    for (int slot = 0; slot < SquadSize; ++slot) run.baseInfos.push_back(DamageStatistic::GetGirlInfoByIdx(slot));
    // A squad that falls with 30 seconds left fought for 180 - 30 = 150. A run that timed out
    // counts as exactly 180, though its last step may have taken leftTime a little below zero.
    run.fightTime = die && leftTime >= 0 ? testTime - leftTime : testTime;
    result.push_back(std::move(run));

    // FreeAsset has already moved on to the next girl when it returns true, so advancing again
    // here would skip one.
    if (FreeAsset()) return;
    // Girls are the inner loop and modes the outer one: girls A, B, C in two modes run as A, B, C,
    // A, B, C.
    if (++currGirlIdx >= std::ssize(testGirls)) {
        currGirlIdx = 0;
        ++currTypeIdx;
        if (CurrentMode() == end) {
            GameMode::instance->GameEnd(emGameEndType::GET_Success);
            return;
        }
        EnterMode();
    }
    Next();
}

// Loads the map anew after every third girl but the last. The script then builds the squad of the next one.
bool AutoTestGirl::FreeAsset() {
    // The index is still that of the girl who has just finished. With eight girls, 0 to 7, a
    // reload follows 3 and 6. The next line excludes the last girl of a mode, because after her
    // the mode has to change as well.
    const bool isDue = currGirlIdx > 0 && currGirlIdx % GirlsBetweenReloads == 0;
    if (!isDue || currGirlIdx + 1 >= std::ssize(testGirls) || !Map::Load(TestMap)) return false;

    // Stops FixedUpdate from playing on in the old level while the new map loads.
    GameMode::instance->isBegin = false;
    Initialized = false;
    RemoveMonsters();
    Time::SetScale(1);
    ++currGirlIdx;
    // Keeps the results so far in a separate file, so they are on disk even if the test doesn't
    // reach its end.
    WriteReport("girl_test_temp.txt");
    return true;
}

void AutoTestGirl::Next() {
    int power = 0;
    const auto team = Fight::GetLocalTeam();
    const auto girl = CreateGirlData(team, CreateCardGroup(), power, /*index=*/0);
    // Only the leader changes; the two teammates stay in the level from run to run.
    Utils::ChangeGirl(girl, /*changeIndex=*/0, /*Recover=*/true, /*skillEnterCD=*/true);
    // Brings the squad back to where it first stood, so each girl starts at the same distance from
    // the monsters' places. Without a startPoint no monster place has been fixed yet either.
    if (startPoint && team) team->TelePortation({startPoint->x, 0, startPoint->z});
    Initialized = false;
}

// ---- The end

void AutoTestGirl::GameEnd() {
    Logger::Info("基础单元测试结束");
    // From here on FixedUpdate returns at once, so no further run can begin while the home map
    // loads.
    if (GameMode::instance) GameMode::instance->isEnd = true;
    WriteReport("girl_test.txt");
    CloseTest();
}

void AutoTestGirl::WriteReport(const std::string& file) {
    Log::Guard(file, [&file] { DataWrite::Generate(file, result, types); });
}

void AutoTestGirl::CloseTest() {
    Time::SetScale(1);
    Map::Load(HomeMap);
    SetIsAutoGirlTest(false);
}

// Tells a reload of the test map, after which the test continues, from leaving it, which ends the
// test. The monsters go with their level, so the list is just emptied.
void AutoTestGirl::OnLeaveLevel() {
    if (!IsAutoGirlTest()) return;
    monsters.clear();
    Initialized = false; // if the level only starts again, so does the run
    // FreeAsset's reload takes this way out, with the indexes and results kept for the next run.
    if (Map::loadingId() == TestMap) return;
    Time::SetScale(1);
    SetIsAutoGirlTest(false);
}
} // namespace Game
