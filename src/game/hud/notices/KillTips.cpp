/*
 * Shows who beat whom in a battle royale, and keeps two counters up to date. A kill command runs
 * through AddRoomKillTip to AddTips, which ends the running tweens, makes room, fills the next
 * item and slides it in. Frame counts down to the moment when ReStart hides all lines, and also
 * watches the room's number of living players. Commands and kill counts arrive only between
 * Enabled and Disabled, which must subscribe and unsubscribe the same handlers.
 */
#include "game/hud/notices/KillTips.h"
#include "engine/reflect/Register.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/UiRect.h"
#include "engine/ui/UiText.h"
#include "game/combat/girls/ChickenData.h"
#include "game/config/settings/Localization.h"
#include "game/fight/level/Fight.h"
#include "game/hud/screen/HudTools.h"
#include "game/online/room/BaseRoom.h"
#include "game/online/royale/ChickenCommandControl.h"

using namespace Engine;
using namespace Game;
using Online::ChickenCommandType, Online::ClientChickenCommandControl;
REGISTER(KillTips)

namespace {
constexpr float MoveSeconds = 1;
constexpr int ShownFrames = 100; // after the last line

int CountAlivePlayers() { return Fight::Ins->room ? Fight::Ins->room->GetAlivePlayersCount() : 0; }

// Heights are local, so that they hold when the screen changes its size.
float HeightOf(const Ref<SceneObject>& line) { return line->LocalPosition().y; }

void SetHeight(const Ref<SceneObject>& line, float y) {
    const Vec3 position = line->LocalPosition();
    line->SetLocalPosition({position.x, y, position.z});
}
} // namespace

void KillTips::Created() {
    const auto screen = Object()->Root();
    textselfKilledCount = Hud::Part<UiText>(screen, "Top/Right/PlayerInfo/Txt1/Num");
    textALiveNum = Hud::Part<UiText>(screen, "Top/Right/PlayerInfo/Txt2/Num");

    for (const auto& child : Object()->Children()) {
        // A line needs a CanvasGroup to fade and a UiRect; other children are left alone.
        if (!child->Get<CanvasGroup>() || !child->Get<UiRect>()) continue;
        Items.push_back({child, child->Get<CanvasGroup>()});
        child->SetActive(false);
    }
}

void KillTips::Started() {
    // The layout of the first two items sets the spacing: heights of 40 and 0 give initY 40 and
    // Yinterval 40. With a single item the interval stays 0.
    if (!Items.empty()) initY = HeightOf(Items[0].obj);
    if (Items.size() > 1) Yinterval = initY - HeightOf(Items[1].obj);
}

void KillTips::Enabled() {
    ClientChickenCommandControl::GetInstance().RegiesterChickenCommandHandle(ChickenCommandType::RoomBeKilled,
                                                                             {this, &KillTips::AddRoomKillTip});
    // The leader is remembered, because Disabled has to unsubscribe from this very object even if
    // someone else leads by then.
    watchedGirl = chickenPlayer();
    if (watchedGirl) watchedGirl->eventNewKilledCount.Add(this, &KillTips::UpdateKilledCount);

    // No notice has come while it was hidden, or before a rejoin.
    const auto record = watchedGirl ? watchedGirl->chickenRecordData : nullptr;
    UpdateKilledCount(record ? record->killedPeopleNum : 0);
    countedAlive = CountAlivePlayers();
    UpdateAliveNum(countedAlive);
}

void KillTips::Disabled() {
    ClientChickenCommandControl::GetInstance().RemoveChickenCommandHandle(ChickenCommandType::RoomBeKilled,
                                                                          {this, &KillTips::AddRoomKillTip});
    if (watchedGirl) watchedGirl->eventNewKilledCount.Remove(this, &KillTips::UpdateKilledCount);
}

void KillTips::Frame() {
    // The notice of a kill can get lost.
    const int alive = CountAlivePlayers();
    // This compares the room's count with its own last value, not with the number on screen. A
    // number from a kill notice therefore stays until the room's count changes.
    if (std::exchange(countedAlive, alive) != alive) UpdateAliveNum(alive);

    if (time == None) return;
    // The test uses the value before the decrement. A count of 100 reaches 0 after 100 frames; the
    // next frame clears the feed and leaves -1, which is None and stops the countdown.
    if (time-- == 0) ReStart();
}

Ref<SchoolPlayerController> KillTips::chickenPlayer() const { return Fight::GetLocalLeader(); }

void KillTips::UpdateKilledCount(int count) {
    selfKilledCount = count;
    textselfKilledCount->SetText(std::to_string(count));
}

void KillTips::UpdateAliveNum(int aliveNumber) {
    alivePlayersCount = aliveNumber;
    textALiveNum->SetText(std::to_string(aliveNumber));
}

std::string KillTips::GetName(const std::string& name) {
    // This is a cheap first test that matches anywhere in the name, so a player called "Rui.K"
    // passes it too. The failed lookup below then gives back the name unchanged.
    if (name.find("ui.") == std::string::npos) return name;

    const std::vector<std::string> parts = Text::Split(name, "#");
    // Only exactly one "#" splits off an argument: "ui.robot#7" looks up "ui.robot" and fills in
    // "7". With more of them, the whole name is the key.
    const bool hasArgument = parts.size() == 2;
    const std::string text = Localization::Get(hasArgument ? parts[0] : name);
    if (text.empty()) return name;
    return hasArgument ? Text::Format(text, parts[1]) : text;
}

void KillTips::AddRoomKillTip(const Online::ChickenCommandData& commandData) {
    const auto& kill = commandData.As<Online::ChickenRoomKilledCommandData>();
    AddTips(kill.survivalPeopleNum, kill.killer, kill.bekilled);
}

void KillTips::AddTips(int liveNum, const std::string& leftNmae, const std::string& rightName) {
    UpdateAliveNum(liveNum);
    if (Items.empty()) return;

    // This must come first: MakeRoom reads heights, which have to be resting places and not points
    // of a slide. A fade-out still running could also hide an item that is about to be reused.
    KillAllAnim();
    const float y = MakeRoom();
    const TipsInfo& line = Line(addIndex);
    Hud::ShowPlayerText(*Hud::Part<UiText>(line.obj, "Winer"), GetName(leftNmae), Hud::MaxNameCharacters);
    Hud::ShowPlayerText(*Hud::Part<UiText>(line.obj, "Loser"), GetName(rightName), Hud::MaxNameCharacters);
    line.obj->SetActive(true);

    // The line starts one interval below its place: with y 40 and an interval of 40 it rises from
    // 0 to 40.
    SetHeight(line.obj, y - Yinterval);
    Slide(line, y);
    Fade(line, /*from=*/0, /*to=*/1);

    // The first line of an empty feed is both the oldest and the newest.
    if (tailIndex == None) headIndex = addIndex;
    tailIndex = addIndex++;
    time = ShownFrames;
}

// Returns the height for a new line. If two are shown, they move up and the older one leaves.
float KillTips::MakeRoom() {
    // With initY and interval 40, the first line gets 40 and the second 0. For a third, the lines
    // at 40 and 0 move to 80 and 40, and the new one gets 0.
    if (tailIndex == None) return initY;
    const float newestY = HeightOf(Line(tailIndex).obj);
    if (tailIndex == headIndex) return newestY - Yinterval;

    const Ref<SceneObject> oldest = Line(headIndex).obj;
    Fade(Line(headIndex), /*from=*/1, /*to=*/0).OnComplete({oldest, [oldest] { oldest->SetActive(false); }});
    // The leaving line is included, so it moves up while it fades. The head advances only after
    // this loop.
    for (int number = headIndex; number <= tailIndex; ++number)
        Slide(Line(number), HeightOf(Line(number).obj) + Yinterval);
    ++headIndex;
    return newestY;
}

// Numbers keep growing while the feed is filled, and the remainder picks the item: of three items,
// number 4 uses Items[1].
const KillTips::TipsInfo& KillTips::Line(int number) const { return Items[number % std::ssize(Items)]; }

void KillTips::Slide(const TipsInfo& line, float toY) {
    tweens.push_back(Tween::Member(line.obj, "localPosition.y", toY, MoveSeconds).Ease(Ease::Flash));
}

Tween KillTips::Fade(const TipsInfo& line, float from, float to) {
    line.canvas->alpha = from;
    return tweens.emplace_back(Tween::Member(line.canvas, "alpha", to, MoveSeconds).Ease(Ease::Flash));
}

void KillTips::KillAllAnim() {
    // The list is emptied before the first tween is ended, so it is already clear when completion
    // callbacks run.
    for (const Tween& tween : std::exchange(tweens, {})) tween.Kill(/*complete=*/true);
}

void KillTips::ReStart() {
    KillAllAnim();
    for (const TipsInfo& line : Items) line.obj->SetActive(false);

    headIndex = None;
    tailIndex = None;
    addIndex = 0;
    if (!Items.empty()) SetHeight(Items[0].obj, initY);
}
