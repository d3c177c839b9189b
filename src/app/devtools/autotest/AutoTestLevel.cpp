/*
 * Supplies the level auto-run with its squads, its walk through the chapters and its error log.
 * The static fields describe the next level; InitFightData4AutoTest matches them against the squad
 * tables, keeps the row found in curGroup and deploys girls built from it. From then on, errors
 * heard by the log listener are filed under curGroup until the next level replaces it, and
 * WriteLog writes them out and clears them. The fields must therefore be set before
 * InitFightData4AutoTest, and must still describe the same kind of level when WriteLog runs.
 */
#include "app/devtools/autotest/AutoTestLevel.h"
#include "app/devtools/Gate.h"
#include "app/devtools/autotest/TestSquad.h"
#include "core/Lua.h"
#include "engine/Error.h"
#include "engine/random/Random.h"
#include "engine/reflect/Register.h"
#include "game/config/records/Online.h"
#include "game/config/tables/ContentNames.h"
#include "game/config/tables/CsvFile.h"
#include "game/fight/level/Fight.h"
#include "game/fight/results/LevelLog.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/items/catalogue/ItemMgr.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/items/kinds/WeaponItem.h"
#include "game/online/FightConfig.h"
#include <algorithm>
#include <set>

REGISTER(Game::AutoTestLevel, Game::AutoTestLogEvent, Game::AutoTestData::Group, Game::AutoTestData::CardGroup,
         Game::AutoTestData::ActivityGroup, Game::AutoTestData::SmallTowerGroup, Game::AutoTestData::ActivityCategory,
         Game::AutoTestData::ActivityLevelInfo, Game::AutoTestData::STowerLevelInfo)

namespace Game {
using namespace Engine;
using Online::FightConfig;
using Item = std::vector<int>;

namespace {
// Accepts a cell made up wholly of digits and commas, such as 12,1,5,0, and captures it as one
// piece. The count of numbers is not checked here but in InitFightData4AutoTest.
constexpr std::string_view OneItem = R"(^([\d,]+)$)";
const ContentNames squads("Setting/AutoTest/*Group.txt", {{"Card1", Names::Item, OneItem},
                                                          {"Card2", Names::Item, OneItem},
                                                          {"Card3", Names::Item, OneItem},
                                                          {"Weapon1", Names::Item, OneItem},
                                                          {"Weapon2", Names::Item, OneItem},
                                                          {"Weapon3", Names::Item, OneItem}});
const ContentTable levelSquads("AutoTest/TestGroup.txt", &TypeOf<AutoTestData::CardGroup>);
const ContentTable activitySquads("AutoTest/ActivitiesGroup.txt", &TypeOf<AutoTestData::ActivityGroup>);
const ContentTable towerSquads("AutoTest/SmallTowerGroup.txt", &TypeOf<AutoTestData::SmallTowerGroup>);
const ContentTable activities("Activities/Events/Events.txt", &TypeOf<AutoTestData::ActivityLevelInfo>);
const ContentTable towers("Activities/SmallTower/*.txt", &TypeOf<AutoTestData::STowerLevelInfo>);

constexpr int NameRow = 2;
// A card or weapon list is read by index up to [3], so a shorter one is skipped; numbers after the
// fourth are ignored.
constexpr std::size_t NumbersOfItem = 4;
constexpr int ShieldFactor = 3; // lets the squads hold out longer

// Returns the table's own row, not a copy, so a change to it would stay for later levels. If
// several rows fit, the first in file order wins.
template <class T>
std::shared_ptr<T> FirstWith(const std::vector<std::shared_ptr<T>>& table, const auto& fits) {
    const auto found = std::ranges::find_if(table, [&](const auto& row) { return fits(*row); });
    return found == table.end() ? nullptr : *found;
}

// Finds the row by pointer, not by content, so it must come from this same table. With rows A, B,
// C, the row after B is C, and after C comes null. File order decides, so the next row may belong
// to another activity or tower.
template <class T>
std::shared_ptr<T> NextAfter(const std::vector<std::shared_ptr<T>>& table, const std::shared_ptr<T>& row) {
    const auto found = std::ranges::find(table, row);
    // The end is tested before found + 1 is formed, since stepping past the end is undefined.
    return !row || found == table.end() || found + 1 == table.end() ? nullptr : found[1];
}

Item Chosen(int index, const Item& first, const Item& second, const Item& third) {
    const Item* const slots[] = {&first, &second, &third};
    // Indexes 0 to 2 pick a slot. Others give an empty list, which the size test in
    // InitFightData4AutoTest then skips, so a larger slot count does no harm.
    return index >= 0 && index < std::ssize(slots) ? *slots[index] : Item();
}
} // namespace

Item AutoTestData::Group::GetCardByindex(int idx) const { return Chosen(idx, Card1, Card2, Card3); }

Item AutoTestData::Group::GetWeaponByindex(int idx) const { return Chosen(idx, Weapon1, Weapon2, Weapon3); }

const std::shared_ptr<AutoTestLevel>& AutoTestLevel::Ins() {
    // Built on the first call, so the tables are read once, at that moment, and later edits to
    // them are not picked up.
    static const auto ins = std::make_shared<AutoTestLevel>();
    return ins;
}

// The prefix of PreName ends at its first dot, or is the whole name if there is none: EP.3 is
// dropped, EP3.1 stays. Since the rows go here, the tower lookups and their "next" steps pass over
// them too.
AutoTestLevel::AutoTestLevel()
    : testGroup(CsvFile::Load<AutoTestData::CardGroup>("AutoTest/TestGroup.txt", NameRow)),
      testActGroup(CsvFile::Load<AutoTestData::ActivityGroup>("AutoTest/ActivitiesGroup.txt", NameRow)),
      testStowerGroup(CsvFile::Load<AutoTestData::SmallTowerGroup>("AutoTest/SmallTowerGroup.txt", NameRow)),
      activityLevelInfo(CsvFile::Load<AutoTestData::ActivityLevelInfo>("Activities/Events/Events.txt", NameRow)),
      sTowerLevelInfos(CsvFile::Load<AutoTestData::STowerLevelInfo>(
          "Activities/SmallTower/SmallTower/SmallTowerLevel.txt", NameRow)) {
    // Those are no levels of their own.
    std::erase_if(sTowerLevelInfos,
                  [](const auto& row) { return row->PreName.substr(0, row->PreName.find('.')) == "EP"; });
}

void AutoTestLevel::SetIsAutoTest(bool value) {
    // Only switching on asks the gate; switching off goes through in any package, so a run can be
    // ended.
    if (!value || DevTools::Allow("The level auto-run")) SingleFighting::ignoresFormations = value;
}

void AutoTestLevel::SetIsPvpTest(bool value) {
    if (!value || DevTools::Allow("The level auto-run")) RunState::isPvpTest = value;
}

// ---- The squad

AutoTestLevel::Group AutoTestLevel::FindGroup() const {
    // The activity flag outranks the tower flag, and with neither set the chapter counts. WriteLog
    // picks its file in the same order, so keep the two in step.
    if (isActTest)
        return FirstWith(testActGroup,
                         [](const auto& row) { return row.ActivityID == Activity && row.Difficult == Difficult; });
    if (isSmallTower)
        return FirstWith(testStowerGroup,
                         [](const auto& row) { return row.Id == S_TowerId && row.LevelId == S_LevelId; });
    return FirstWith(testGroup, [](const auto& row) { return row.Chapter == Chapter && row.Difficult == Difficult; });
}

// A copy, since the level of the table's row must stay.
AutoTestLevel::Group AutoTestLevel::RandomPvpGroup() const {
    constexpr int Advantage = 20;
    // Checked before the draw, because an empty table leaves no valid index.
    if (testGroup.empty()) throw Error("AutoTest/TestGroup.txt has no squad for a PvP level.");

    // The upper bound is left out of the draw, so five rows give 0 to 4.
    const int drawn = Random::Int(0, static_cast<int>(testGroup.size()));
    const auto group = std::make_shared<AutoTestData::CardGroup>(*testGroup[static_cast<std::size_t>(drawn)]);
    const auto level = FightConfig::GetPvpLevelInfoById(Index, Difficult);
    // An enemy level of 60 makes a squad of level 80; without a matching PvP level the squad gets
    // 20.
    group->Level = Advantage + (level ? level->EnemyLevel : 0);
    return group;
}

bool AutoTestLevel::InitFightData4AutoTest(std::uint32_t petGuid, bool isAutoPet) {
    curGroup = FindGroup();
    // A row that fits the fields comes first even in a PvP test; the random squad is only the
    // fallback.
    if (!curGroup && IsPvpTest()) curGroup = RandomPvpGroup();
    if (!curGroup) {
        // curGroup is already null here, so CollectError drops this message instead of filing it
        // under the previous level.
        Log::Error("curGroup is null");
        return false;
    }

    std::vector<TestSquad::Girl> girls;
    int squadPower = 0;
    for (int slot = 0; slot < SingleFighting::FightingDataCount(); ++slot) {
        const Item card = curGroup->GetCardByindex(slot);
        const Item weapon = curGroup->GetWeaponByindex(slot);
        // A slot needs both its card and its weapon list; if either is too short, the whole slot
        // is left out.
        if (card.size() < NumbersOfItem || weapon.size() < NumbersOfItem) continue;

        const auto weaponItem = ItemMgr::CreateItemAs<WeaponItem>(weapon[0], weapon[1], weapon[2], weapon[3]);
        if (weaponItem) weaponItem->SetLevel(curGroup->Level);
        int power = 0;
        // The position is girls.size(), which has no gaps, while the log below gets the table's
        // slot: if slot 1 is skipped, the girl of slot 2 takes position 1. The first girl built
        // gets no main card from another; later ones receive hers.
        const auto girl =
            TestSquad::NewGirl(TestSquad::NewCard(card[0], card[1], card[2], card[3], curGroup->Level), weaponItem,
                               static_cast<int>(girls.size()), power, girls.empty() ? nullptr : girls[0]->mainCard);
        if (!girl) continue;
        // The power was worked out before this, so the tripled shield does not raise squadPower.
        girl->baseShield *= ShieldFactor;
        girls.push_back(girl);
        squadPower += power;
        LevelLog::InitFightingData(slot, girl->card);
    }

    // The vector is moved from and must not be used afterwards.
    TestSquad::Deploy(std::move(girls), squadPower);
    if (petGuid != 0) SingleFighting::Ins->TestPetData(petGuid, isAutoPet);
    const auto team = Fight::GetLocalTeam();
    team->StableShieldPre = 0.1f;
    team->InjuredShieldPre = 0.1f;
    return true;
}

// ---- What can be run

std::vector<int> AutoTestLevel::GetChapterInfo() const {
    // The set sorts and removes repeats: rows of chapters 3, 1, 3 give 1, 3.
    std::set<int> chapters;
    for (const auto& row : testGroup) chapters.insert(row->Chapter);
    return {chapters.begin(), chapters.end()};
}

std::vector<AutoTestData::ActivityCategory> AutoTestLevel::GetActivityInfo() const {
    std::vector<AutoTestData::ActivityCategory> activities;
    // The first row of an activity supplies its name, cut at the first dash: Rain-1 becomes Rain,
    // and a name without a dash stays whole.
    for (const auto& row : testActGroup)
        if (std::ranges::count(activities, row->ActivityID, &AutoTestData::ActivityCategory::ActID) == 0)
            activities.push_back({row->ActivityID, row->ActivityName.substr(0, row->ActivityName.find('-'))});
    return activities;
}

std::shared_ptr<AutoTestData::STowerLevelInfo> AutoTestLevel::GetSmallTowerLevelInfo(int towerID, int levelID) {
    // Zero is the default of the level fields and counts as "not chosen", so no row is searched
    // for.
    if (towerID == 0 || levelID == 0) return nullptr;
    return FirstWith(Ins()->sTowerLevelInfos,
                     [&](const auto& row) { return row.Id == towerID && row.LevelId == levelID; });
}

std::shared_ptr<AutoTestData::ActivityLevelInfo> AutoTestLevel::GetActivityLevelInfo(int actID, int actDiff) {
    if (actID == 0 || actDiff == 0) return nullptr;
    return FirstWith(Ins()->activityLevelInfo,
                     [&](const auto& row) { return row.EventId == actID && row.Diff == actDiff; });
}

std::shared_ptr<AutoTestData::ActivityLevelInfo> AutoTestLevel::GetNextActivityLevelInfo(int actID, int actDiff) {
    return NextAfter(Ins()->activityLevelInfo, GetActivityLevelInfo(actID, actDiff));
}

std::shared_ptr<AutoTestData::STowerLevelInfo> AutoTestLevel::GetNextSTowerLevelInfo(int towerID, int levelID) {
    return NextAfter(Ins()->sTowerLevelInfos, GetSmallTowerLevelInfo(towerID, levelID));
}

int AutoTestLevel::CheckNextExist(int chapterId) {
    // The list is not sorted here, so the front is the lowest chapter only if it already was in
    // order, as after GetFirst. From 2, 5, 7, chapter 4 leaves 5, 7 and returns 5; chapter 8
    // empties the list and returns 0.
    std::erase_if(testlst, [chapterId](int chapter) { return chapter < chapterId; });
    if (std::ranges::find(testlst, chapterId) != testlst.end()) return chapterId;
    return testlst.empty() ? 0 : testlst.front();
}

int AutoTestLevel::GetFirst() {
    if (testlst.empty()) throw Error("AutoTestLevel.testlst has no chapter to run.");
    std::ranges::sort(testlst);
    return testlst.front();
}

int AutoTestLevel::GetNext(int now) {
    std::ranges::sort(testlst);
    // An unknown chapter returns before anything is erased. From 2, 5, 7, now = 5 leaves 7 and
    // returns it; asking again with 5 gives -1, as 5 is gone.
    if (std::ranges::find(testlst, now) == testlst.end()) return -1;
    std::erase_if(testlst, [now](int chapter) { return chapter <= now; });
    return testlst.empty() ? -1 : testlst.front();
}

int AutoTestLevel::CheckNextDiffExist(int chapterId, int nowDiff) {
    const std::vector<int>* difficulties = testDiff.Find(chapterId);
    if (!difficulties) return -1;
    // Takes the first larger value in list order, which is the nearest one only if the list
    // ascends: 1, 2, 3 with nowDiff 1 gives 2.
    const auto next = std::ranges::find_if(*difficulties, [nowDiff](int difficulty) { return difficulty > nowDiff; });
    return next == difficulties->end() ? -1 : *next;
}

// ---- Errors

AutoTestLogEvent::AutoTestLogEvent()
    : listener(
          [](std::string_view message, std::string_view, Log::Kind kind) {
              const bool isError = kind == Log::Kind::Error || kind == Log::Kind::Exception;
              if (isError) AutoTestLevel::CollectError(std::string(message));
          },
          Log::Hears::MainThread) {}

void AutoTestLevel::CheckCollectError(bool toggle) {
    if (toggle && !DevTools::Allow("The collection of errors")) return;
    auto& logEvent = Ins()->logEvent;
    if (!toggle) logEvent = nullptr;
    // A listener that exists is kept, so switching on twice does not file each error twice.
    if (toggle && !logEvent) logEvent = std::make_shared<AutoTestLogEvent>();
}

void AutoTestLevel::CollectError(const std::string& message) {
    constexpr std::size_t MaxErrors = 10'000; // of a group; further ones are dropped
    // Before the first level, or after one without a group, there is nothing to file an error
    // under.
    if (!Ins()->curGroup) return;
    auto& errors = Ins()->errlog[Ins()->curGroup];
    if (errors.size() < MaxErrors) errors.push_back(message);
}

void AutoTestLevel::WriteLog() {
    // Must run before isAutoTest is switched off; otherwise the errors stay and land in a later
    // write.
    if (!IsAutoTest()) return;
    auto& errors = Ins()->errlog;
    const char* const file = isActTest      ? "AutoTest/_ActivityAutoTestErr.txt"
                             : isSmallTower ? "AutoTest/_SmallTowerAutoTestErr.txt"
                                            : "AutoTest/_ChapterAutoTestErr.txt";
    if (!errors.empty()) Game::WriteLog::WriteAutoTestErrLog(file, errors);
    errors.clear();
}

void AutoTestLevel::GameEnd() {
    constexpr int PvpResult = 500;
    // The nulls hold the places of the window's other arguments, so that the result arrives as the
    // seventh.
    if (FightConfig::IsServer() && IsPvpTest())
        Lua::Call("UI.Open", "UI_MissionSuccess", nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, PvpResult);
}
} // namespace Game
