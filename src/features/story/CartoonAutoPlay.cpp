/*
 * Turns a comic's pages after a computed wait, leads from one comic to the next of its group, and
 * remembers the player's answers. OnInit merges the configuration file with stored choices; each
 * section that waits for a tap then starts a single timer through OnWaitInputExecute. The two
 * switches, automatic play and automatic change, decide whether OpenQueue fills the queue that
 * OnCartoonFinished later draws from. CartoonChoose is independent of this and keeps its answer
 * paths in the settings, under a key for each player and comic.
 */
#include "features/story/CartoonAutoPlay.h"
#include "core/Lua.h"
#include "core/events/Timer.h"
#include "engine/io/Settings.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"
#include "features/live2d/Live2DInterface.h"
#include "features/story/CartoonMgr.h"
#include "features/story/script/Cartoon.h"
#include "game/account/Player.h"
#include "game/config/settings/Configure.h"
#include "game/config/settings/GameSetting.h"
#include "game/config/tables/ContentNames.h"
#include "game/config/tables/CsvFile.h"
#include "game/package/PackageInfo.h"
#include "game/utils/Utils.h"

using namespace Engine;

REGISTER(Game::CartoonConfig, Game::ChangeCartoonConfig, Game::AutoPlayConfig, Game::CartoonAutoPlay,
         Game::CartoonChoose, Game::CartoonCurve)

static const Game::ContentTable pace("Cartoon/config.txt", &TypeOf<Game::CartoonConfig>);
static const Game::ContentTable settings("CartoonAutoPlay/CartoonAutoPlayConfig.json", &TypeOf<Game::AutoPlayConfig>);
static const Game::ContentTable list("CartoonAutoPlay/CartoonAutoPlayList.txt", &TypeOf<Game::ChangeCartoonConfig>,
                                     "ID");
static const Game::ContentNames drawnComics("Setting/Cartoon/CartoonMode.txt",
                                            {{"", Game::Names::File("Setting/Cartoon/{0}")}});
static const Game::ContentNames comics("Setting/CartoonAutoPlay/CartoonAutoPlayList.txt",
                                       {{"CartoonPath", Game::Names::File("Setting/Cartoon/{0}")}});

namespace Game {
namespace {
constexpr std::string_view ListPath = "CartoonAutoPlay/CartoonAutoPlayList.txt";
const std::string SettingPath = "CartoonAutoPlay/CartoonAutoPlayConfig.json";
// Doubles as the prefix of the two keys below and as an entry of its own that marks the defaults
// as stored. Statics of one file are initialised in the order of definition, so it must stay above
// them.
const std::string SettingKey = "CartoonAutoPlay-"; // of what the player has chosen
const std::string SpeedKey = SettingKey + "playSpeedIndex";
const std::string ChangeKey = SettingKey + "isAutoChange";
constexpr float DefaultWait = 2;     // seconds
constexpr float MaxReadingTime = 50; // seconds; more than that comes from a mistake

CartoonMgr::Document Playing() { return CartoonMgr::Ins ? CartoonMgr::Ins->GetCartoonNow() : nullptr; }

bool PlayerWantsIt() { return GameSetting::Instance().StoryIsAutoPlay(); }
} // namespace

// "[1-2-3]" loses its brackets and splits into 1, 2 and 3. One part that isn't a number voids the
// whole condition, and since the dash separates, a negative number can't be written.
std::optional<std::vector<int>> ChangeCartoonConfig::GetUnLockCondition() const {
    const std::string plain = Text::Replace(Text::Replace(Unlock, "[", ""), "]", "");
    std::vector<int> numbers;
    for (const auto& part : Text::Split(plain, "-")) {
        const auto number = Text::Try<int>(part);
        if (!number) return {};
        numbers.push_back(*number);
    }
    return numbers;
}

// Settings

void CartoonAutoPlay::OnInit() {
    if (const auto read = Utils::LoadJson<AutoPlayConfig>(SettingPath)) autoPlayConfig = *read;
    // At least one wait must exist: otherwise `last` below would be -1, and std::clamp is
    // undefined when the upper bound is under the lower one.
    if (autoPlayConfig.playWaitTimes.empty()) autoPlayConfig.playWaitTimes = {DefaultWait};

    const auto language = PackageInfo::Instance ? PackageInfo::Instance->langType : LangType::zh_CN;
    AutoPlayWaitTimeSpeed = Configure::Get("Cartoon", "auto_wait_" + Text::Lower(Text::Of(language)), 0.0f);
    AutoPlayMaxWaitTime = Configure::Get("Cartoon", "auto_wait_maxtime", 0.0f);

    // Only the first run copies the file's defaults into the settings. After that the stored
    // values win, even if the file changes.
    if (Settings::GetText(SettingKey).empty()) {
        Settings::SetText(SettingKey, "haveData");
        Settings::SetInt(SpeedKey, autoPlayConfig.playSpeedIndex);
        Settings::SetInt(ChangeKey, autoPlayConfig.isAutoChange ? 1 : 0);
    }
    const int last = static_cast<int>(autoPlayConfig.playWaitTimes.size()) - 1;
    // The list may have become shorter since the index was stored: 4 with three waits gives 2. The
    // call also sets playWaitTimeNow and writes the corrected index back.
    ClickPlaySpeedType(std::clamp(Settings::GetInt(SpeedKey), 0, last));
    autoPlayConfig.isAutoChange = Settings::GetInt(ChangeKey) == 1;
    cartoonsConfig = CsvFile::Load<ChangeCartoonConfig>(ListPath, 2);
    // GetCurrCartoonName returns an empty string while no comic plays, and a row with an empty
    // path would match it in GetCartoonGroup.
    std::erase_if(cartoonsConfig, [](const Row& row) { return row->CartoonPath.empty(); });
    Begin(/*always=*/false);
}

void CartoonAutoPlay::Begin(bool always) { autoPlayConfig.isAutoPlay = always || PlayerWantsIt(); }

void CartoonAutoPlay::ClickPlaySpeedType(int index) {
    if (index < 0 || index >= static_cast<int>(autoPlayConfig.playWaitTimes.size())) return;
    autoPlayConfig.playSpeedIndex = index;
    autoPlayConfig.playWaitTimeNow = autoPlayConfig.playWaitTimes[static_cast<std::size_t>(index)];
    Settings::SetInt(SpeedKey, index);
}

void CartoonAutoPlay::ClickAutoChange(bool isAutoChangeChapter) {
    autoPlayConfig.isAutoChange = isAutoChangeChapter;
    Settings::SetInt(ChangeKey, isAutoChangeChapter ? 1 : 0);
    OpenQueue();
}

// Flips the switch. The callback is replaced in both directions but isn't called here; OnExit does
// that. Switching on taps at once, because a section that already waits has started no timer.
void CartoonAutoPlay::ClickAutoPlay(const Callback<void()>& autoPlayFinishedAcll) {
    eventAutoPlayFinishedAcll = autoPlayFinishedAcll;
    autoPlayConfig.isAutoPlay = !autoPlayConfig.isAutoPlay;
    OpenQueue();
    if (!autoPlayConfig.isAutoPlay)
        DeleteTimer();
    else if (const auto cartoon = Playing())
        cartoon->OnTouch();
}

void CartoonAutoPlay::SetSuspend() {
    if (const auto cartoon = Playing()) cartoon->SetSuspend();
}

void CartoonAutoPlay::SetContinue() {
    if (const auto cartoon = Playing()) cartoon->SetContinue();
}

// Turning the pages

void CartoonAutoPlay::DeleteTimer() { Timer::Delete(std::exchange(waitTimerID, 0)); }

void CartoonAutoPlay::OnWaitInputExecute() {
    if (!autoPlayConfig.isAutoPlay) return;
    DeleteTimer();
    float reading = std::exchange(Utils::cartoonAutoPlayTime, 0);
    if (reading > MaxReadingTime) reading = 0;
    // The callback captures nothing and looks up comic and section when it fires, since either may
    // be gone by then.
    waitTimerID = Timer::Add(reading + autoPlayConfig.playWaitTimeNow + autoPlayWaitTime, [] {
        const auto cartoon = Playing();
        if (const auto section = cartoon ? cartoon->Current() : nullptr) section->TouchByItself();
    });
}

// Going on to the next comic

std::string CartoonAutoPlay::GetCurrCartoonName() const {
    const auto cartoon = Playing();
    return cartoon ? cartoon->fileName : "";
}

// The comics that follow the present one in its group.
std::vector<CartoonAutoPlay::Row> CartoonAutoPlay::GetCartoonGroup() const {
    // The projection works on shared pointers because std::invoke dereferences them. CartoonPath
    // must equal the document's fileName, which has no ".txt"; a comic that isn't listed has no
    // followers.
    const auto now = std::ranges::find(cartoonsConfig, GetCurrCartoonName(), &ChangeCartoonConfig::CartoonPath);
    if (now == cartoonsConfig.end()) return {};
    std::vector<Row> group;
    // Keeps the order of the file and needs no adjacent rows: with groups 1, 1, 2, 1 and the first
    // one playing, the second and fourth follow.
    std::copy_if(now + 1, cartoonsConfig.end(), std::back_inserter(group),
                 [&](const Row& row) { return row->Group == (*now)->Group; });
    return group;
}

bool CartoonAutoPlay::IsOneCartoonUnlock(const ChangeCartoonConfig& row) const {
    const auto n = row.GetUnLockCondition();
    const bool isChapter = row.GetAutoPlayType() == AutoPlayType::Chapter;
    // Guards the indexing below: a chapter needs three numbers, the others two. A row without a
    // usable condition counts as locked, as does one whose type isn't in the enum.
    if (!n || n->size() < (isChapter ? 3u : 2u)) return false;
    switch (row.GetAutoPlayType()) {
    case AutoPlayType::Chapter:
        return Game::Lua::Call<bool>("SystemUnlock.CheckLevelUnlock", (*n)[0], (*n)[1], (*n)[2]);
    case AutoPlayType::GirlPromise:
        return Game::Lua::Call<bool>("GirlPromise.IsStageAllTaskUnlock", (*n)[0], (*n)[1]);
    case AutoPlayType::GirlLove:
        return Game::Lua::Call<bool>("GirlLogic.IsLoveLevelAchieve", (*n)[0], (*n)[1]);
    }
    return false;
}

// Up to the first one that is still locked. Without both switches the queue is empty.
void CartoonAutoPlay::OpenQueue() {
    // The group is found from the comic playing now, so this has to run before the comic ends;
    // CartoonMgr clears its Ins before it reports the end.
    listAutoChangeCartoons.clear();
    if (!autoPlayConfig.isAutoPlay || !autoPlayConfig.isAutoChange) return;
    for (const Row& row : GetCartoonGroup()) {
        if (!IsOneCartoonUnlock(*row)) return;
        listAutoChangeCartoons.push_back(row);
    }
}

void CartoonAutoPlay::OnCartoonFinished(bool IsSkipMode) {
    if (!autoPlayConfig.isAutoPlay) return;
    const bool goesOn = autoPlayConfig.isAutoChange && !(IsSkipMode && autoPlayConfig.skipIsFinish);
    if (goesOn && !listAutoChangeCartoons.empty())
        PlayNextCartoon();
    else
        OnExit();
}

void CartoonAutoPlay::PlayNextCartoon() {
    // The queue must not be empty, which OnCartoonFinished checks. Holding the row in cartoonNow
    // keeps it alive after the erase.
    cartoonNow = listAutoChangeCartoons.front();
    listAutoChangeCartoons.erase(listAutoChangeCartoons.begin());
    Game::Lua::Call("CartoonAutoPlay.OnAutoPlay", cartoonNow->CartoonPath, cartoonNow->GetAutoPlayType(),
                    cartoonNow->GetUnLockCondition().value_or(std::vector<int>()));
}

void CartoonAutoPlay::OnExit() {
    // Drops a change made with ClickAutoPlay and returns to the player's setting. The callback
    // comes last, when timer and queue are already cleared.
    Begin(/*always=*/false);
    autoPlayWaitTime = 0;
    DeleteTimer();
    listAutoChangeCartoons.clear();
    if (eventAutoPlayFinishedAcll) eventAutoPlayFinishedAcll();
}

// The player's answers

std::int32_t CartoonChoose::Hash(std::string_view text) {
    // Characters at even positions feed the first sum, those at odd positions the second. For "a"
    // the first becomes 5381 * 33 ^ 97 = 177604 and the second stays 5381. Unsigned arithmetic
    // makes the overflow wrap; another result would orphan the answers stored so far.
    std::uint32_t sums[] = {5381, 5381};
    std::size_t index = 0;
    for (const char16_t unit : Text::Units(text)) {
        std::uint32_t& sum = sums[index++ % 2];
        sum = sum * 33 ^ unit;
    }
    return static_cast<std::int32_t>(sums[0] + sums[1] * 1566083941);
}

void CartoonChoose::Init(std::string_view path) {
    szChoose.clear();
    // Player 7 and hash -12 give "7_cc_-12"; without a player the hash stands alone. Resetting the
    // set makes the next question load the entry of the new key.
    key = std::to_string(Hash(path));
    if (Player::me) key = std::to_string(Player::me->id) + "_cc_" + key;
    set.reset();
}

void CartoonChoose::Load() {
    // An engaged but empty set means "loaded, nothing stored", so the settings are read once for
    // each Init.
    if (set) return;
    set.emplace();
    for (auto& stored : Text::Split(Settings::GetText(key), "|", Text::Empty::Drop)) set->Add(stored);
}

void CartoonChoose::AddChoise(int n) {
    Load();
    // Answers 1 and then 0 add the paths "1_" and "1_0_", saved as "1_|1_0_|". Load drops the
    // empty piece after the last bar.
    szChoose += std::to_string(n) + "_";
    set->Add(szChoose);
    std::string all;
    for (const std::string& path : *set) all += path + "|";
    Settings::SetText(key, all);
}

bool CartoonChoose::HasChoose(int n) {
    Load();
    // szChoose itself stays unchanged, so each option can be asked about before one is chosen.
    const std::string path = szChoose + std::to_string(n);
    return std::ranges::any_of(*set, [&](const std::string& stored) { return stored.starts_with(path); });
}
} // namespace Game
