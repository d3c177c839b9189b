/*
 * Puts load on the sound engine from a column of buttons, and separately keeps a filtered list of
 * event names for tools. Created stores the events twice: by bank for LoadBank, and in one flat
 * list for PlayEvent. SetState, SetRTPC and PlayEvent keep their positions in the object, so
 * further presses go on where the last one stopped. The number typed in the text field serves both
 * LoadBank and the PlayWwise button.
 */
#include "app/devtools/panels/WwiseOptimize.h"
#include "app/devtools/Gate.h"
#include "app/devtools/gm/NewGM.h"
#include "core/Logger.h"
#include "engine/random/Random.h"
#include "engine/reflect/Register.h"
#include "game/audio/AkEventToBankMapping.h"
#include "game/audio/Audio.h"
#include "game/audio/SoundManager.h"
#include <algorithm>
#include <optional>
#include <span>

REGISTER(WwiseOptimize, Game::WwiseEventsInEditor)

using namespace Engine;
using Game::AkEventToBankMapping, Game::Audio, Game::Logger, Game::SoundManager;

namespace {
struct StateGroup {
    std::string name;
    std::vector<std::string> states;
};

const std::vector<StateGroup>& StateGroups() {
    // Built once, at the first call; later calls return the same table.
    static const std::vector<StateGroup> groups = [] {
        std::vector<StateGroup> all = {{"BGM",
                                        {"Bgm_Boss_001",
                                         "Bgm_Boss_001_End",
                                         "Bgm_Boss_002",
                                         "Bgm_Boss_003",
                                         "Bgm_Boss_004",
                                         "Bgm_Boss_005",
                                         "Bgm_Boss_End",
                                         "Bgm_Boss_Pre_Main",
                                         "Bgm_Fight_001",
                                         "Bgm_Fight_002",
                                         "Bgm_Fight_003",
                                         "Bgm_Fight_004",
                                         "Bgm_Fight_005",
                                         "Bgm_Fight_006",
                                         "Bgm_Fight_007",
                                         "Bgm_Fight_008",
                                         "Bgm_Fight_009",
                                         "Bgm_Fight_009_End",
                                         "Bgm_Fight_Newplayer_A",
                                         "Bgm_Fight_Newplayer_A_End",
                                         "Bgm_Fight_Newplayer_B",
                                         "Bgm_Fight_Newplayer_B_End",
                                         "Bgm_Girl_Song_Short",
                                         "Bossfight_Bgm01",
                                         "Bossfight_Bgm02",
                                         "Bossfight_Bgm03",
                                         "Bossfight_Bgm04",
                                         "UI_Bgm_Coffee",
                                         "UI_Bgm_Main",
                                         "UI_Bgm_Story_Comedy",
                                         "UI_Bgm_Story_Daily_001",
                                         "UI_Bgm_Story_Daily_002",
                                         "UI_Bgm_Story_Destiny",
                                         "UI_Bgm_Story_Fogworld",
                                         "UI_Bgm_Story_Love_001",
                                         "UI_Bgm_Story_Otherworld",
                                         "UI_Bgm_Story_Relaxed",
                                         "UI_Bgm_Story_Sad",
                                         "UI_Bgm_Story_Tense_001"}},
                                       {"Girl", {}},
                                       {"Oath_Rate", {"Complete", "Incomplete"}},
                                       {"Oath_State", {"Girl_UI", "Grass_Stars"}},
                                       {"Oath_UI", {"Close", "Open"}},
                                       {"Reverb_Elevator", {"In", "out"}},
                                       {"Server", {"China", "Germany", "Japan"}},
                                       {"Theme_Song", {"Loading", "Login"}}};
        // Index 1 is the "Girl" group, which the table leaves without states; the names for 1 to
        // 12 are added here. A group inserted before it would receive them instead.
        constexpr int GirlsWithTheme = 12;
        for (int girl = 1; girl <= GirlsWithTheme; ++girl) all[1].states.push_back(Audio::GirlStateName(girl));
        return all;
    }();
    return groups;
}

constexpr const char* Parameters[] = {"DopplerPitch", "Mon_116_hit",   "Music",      "New_Game_Parameter", "Sound",
                                      "Story_Fade",   "Story_Monitor", "Theme_Song", "UI_Guide_Interface", "Voice"};

// No value means that nothing has been read yet, while an empty list is a valid result and is kept
// like any other.
std::optional<std::vector<std::string>> cachedNames;
std::pair<std::string, std::string> cachedWords; // to ignore, and to contain
} // namespace

void WwiseOptimize::Created() {
    // If this or the loading fails, both containers stay empty; LoadBank then posts nothing and
    // PlayEvent plays nothing.
    if (!Game::DevTools::Admit(*this)) return;
    const auto info = AkEventToBankMapping::LoadConfig("", /*isMappingNameToID=*/true);
    if (!info) return;
    listEvent = info->GetAllEvents();
    for (const std::string& event : listEvent)
        dicBankToEvents[std::string(info->GetBankNameByEvent(event))].push_back(event);
}

void WwiseOptimize::DrawGui() {
    constexpr int FontSize = 30;
    constexpr float Step = 60;
    Rect place{200, 20, 300, 50};
    // Draws a button and then moves the shared place on, so the order of the calls is the order on
    // the screen.
    const auto isPressed = [&](std::string_view label) {
        const bool result = Gui::Button(place, label, FontSize);
        place.yMin += Step;
        return result;
    };

    for (const int banks : {10, 20, 50, 100})
        if (isPressed(Game::NewGM::GetLang(Text::Format("导入{0}个bank", banks)))) LoadBank(banks);
    eventNum = Gui::TextField(place, eventNum, FontSize);
    place.yMin += Step;
    if (isPressed("SetState")) SetState();
    if (isPressed("SetRTPC")) SetRTPC();
    // This call also draws the button. It has to be the last one, since whatever was drawn after
    // the return would appear only in a frame with a press.
    if (!isPressed("PlayWwise")) return;

    constexpr int MaxEvents = 1000;
    // Text that is no number plays nothing. Numbers are brought into the range: "0" plays one
    // event and "5000" plays 1000.
    const auto typed = Text::Try<int>(eventNum);
    const int count = typed ? std::clamp(*typed, 1, MaxEvents) : 0;
    for (int i = 0; i < count; ++i) PlayEvent();
    Logger::Info("PlayWwise num:{0}", count);
}

void WwiseOptimize::LoadBank(int num) {
    std::vector<const Names*> banks;
    // All banks are collected first, then random ones are dropped until num are left, so the
    // remaining ones keep the order of the map. A negative num drops none. The pointers hold as
    // long as the map isn't changed.
    for (const auto& [bank, events] : dicBankToEvents) banks.push_back(&events);
    while (num >= 0 && std::ssize(banks) > num) banks.erase(banks.begin() + Random::Int(0, std::ssize(banks)));

    const auto bankCount = std::ssize(banks);
    // Without a valid number there is one event for each bank. Zero or less ends the loop below
    // before its first post.
    const std::int64_t total = Text::Try<int>(eventNum).value_or(static_cast<int>(bankCount));
    // Rounded up, so that the shares reach the total if the banks have enough events. For 50
    // events and 20 banks the share is 69 / 20 = 3: sixteen banks give 48, the seventeenth gives
    // 2, and the rest aren't visited. The 1 avoids a division by zero without banks, and 64 bits
    // keep the sum from overflowing for a large typed number.
    const std::int64_t share = banks.empty() ? 1 : (total + bankCount - 1) / bankCount;
    std::int64_t posted = 0;
    int visited = 0;
    for (const Names* events : banks) {
        if (posted >= total) break;
        ++visited;
        // A bank with fewer events than its share gives all it has. The other shares don't grow
        // for it, so the sum can stay below the total.
        const auto count = std::min({share, std::int64_t(std::ssize(*events)), total - posted});
        for (const std::string& event : std::span(*events).first(static_cast<std::size_t>(count)))
            if (SoundManager::PostEvent(event) == 0) Logger::Error("PostEvent Error: {0}", event);
        // Events whose post failed are counted too.
        posted += count;
    }
    Log::Info(Text::Format("WwiseOptimize: events={0} banks:{1}", posted, visited));
}

// Between two groups lies a press that sets nothing.
void WwiseOptimize::SetState() {
    const auto& groups = StateGroups();
    // After the last group the cycle starts again at the first.
    if (stateGroupIdx >= groups.size()) stateGroupIdx = stateStateIdx = 0;

    const StateGroup& group = groups[stateGroupIdx];
    // The position may stand just behind the last state, and this press then only moves on.
    // "Reverb_Elevator" takes three presses: "In", "out", and one that leads to "Server".
    if (stateStateIdx >= group.states.size()) {
        ++stateGroupIdx;
        stateStateIdx = 0;
        return;
    }
    const std::string& state = group.states[stateStateIdx++];
    Audio::SetState(group.name, state);
    Log::Info(Text::Format("SetState: group={0} state={1}", group.name, state));
}

void WwiseOptimize::SetRTPC() {
    constexpr float Value = 50;
    constexpr float Seconds = 0.2f;
    // The index only grows and the remainder picks the name, so with ten parameters the eleventh
    // press is back at the first.
    const char* name = Parameters[rtpcIdx++ % std::size(Parameters)];
    Audio::SetParameter(name, Value, /*playingId=*/0, Seconds);
    Log::Info(Text::Format("SetRTPC: {0}", name));
}

void WwiseOptimize::PlayEvent() {
    // Checked before use, since the index may have run past the end. As it outlives the call, a
    // second PlayWwise of 50 starts with the 51st event if there are that many.
    if (eventIdx >= listEvent.size()) eventIdx = 0;
    if (!listEvent.empty()) Audio::PlaySound(listEvent[eventIdx]);
    ++eventIdx;
}

namespace Game {
// The reference is to the cache itself: a call with other words changes the list behind it, and
// Clear destroys it. A caller that needs the names for longer has to copy them.
const std::vector<std::string>& WwiseEventsInEditor::Get(const std::string& paramIgnore,
                                                         const std::string& paramContain) {
    if (cachedNames && cachedWords == std::pair(paramIgnore, paramContain)) return *cachedNames;

    cachedWords = {paramIgnore, paramContain};
    const auto info = AkEventToBankMapping::LoadConfig("", /*isMappingNameToID=*/true);
    // A failed load is cached as an empty list, and the same words get it again until Clear or a
    // call with other words.
    cachedNames = info ? info->GetAllEvents() : std::vector<std::string>();
    std::erase_if(*cachedNames, [&](const std::string& name) {
        // An empty word is found in every name, so without this test an empty paramIgnore would
        // remove them all. For paramContain the same fact is what lets an empty word keep
        // everything. With "UI" and "Bgm", "UI_Bgm_Main" goes and "Bgm_Fight_001" stays.
        const bool isIgnored = !paramIgnore.empty() && name.find(paramIgnore) != name.npos;
        return isIgnored || name.find(paramContain) == name.npos;
    });
    std::ranges::sort(*cachedNames);
    return *cachedNames;
}

void WwiseEventsInEditor::Clear() { cachedNames.reset(); }
} // namespace Game
