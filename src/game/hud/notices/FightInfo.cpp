/*
 * Shows the goals of a fight and warns when health is low. FightInfo is driven by global events,
 * which fill lines of text or a row of goals; for a followed monster PhysicsStep then keeps the
 * damage line up to date. HpWarnHandler takes health rates through ReceiveHpInfo and pulses its
 * image once the rate is 0.2 or less.
 */
#include "game/hud/notices/FightInfo.h"
#include "engine/reflect/Register.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiTweens.h"
#include "game/combat/units/SchoolBaseController.h"
#include "game/fight/results/LevelAchieve.h"
#include "game/hud/screen/HudTools.h"
#include "game/ui/widgets/layout/RebuildLayout.h"
#include "game/utils/Utils.h"

namespace Game {
using namespace Engine;
using Hud::Part;
REGISTER(FightInfo, HpWarnHandler)

constexpr int MaxGoals = 6;
constexpr Color32 ReachedColor{0, 255, 252};

constexpr float DangerHpRate = 0.2f;
constexpr float WarningAlpha = 0.5f;
constexpr float HalfPulseSeconds = 0.8f;

// One table for Enabled and Disabled, so whatever is added is also removed.
constexpr std::pair<eEventName, void (FightInfo::*)(const EventArguments&)> Handlers[] = {
    {eEventName::OnLevelShowMissEnemyCount, &FightInfo::ShowTaskInfo},
    {eEventName::ShowMonsterHpPer, &FightInfo::ShowHpMonsterInfo},
    {eEventName::ShowActivityInfo, &FightInfo::ShowActivityInfo},
    {eEventName::ShowSmallTowerInfo, &FightInfo::ShowSmallTowerInfo},
    {eEventName::HighLightInfo, &FightInfo::HighLightInfo},
};

static void MarkGoal(const Ref<SceneObject>& goal, bool isReached) {
    Part(goal, "Bg")->SetActive(!isReached);
    Part(goal, "Got")->SetActive(isReached);
}

void FightInfo::Created() {
    objTask = Part(Object(), "ObjTask");
    txtTask = Part<UiText>(objTask, "TxtTask");
    objActivity = Part(Object(), "ObjActivity");
    txtActivity = Part<UiText>(objActivity, "TxtActivity");
    objSmallTower = Part(Object(), "ObjSmallTower");
    for (const auto& line : {objTask, objActivity, objSmallTower}) line->SetActive(false);
}

void FightInfo::Enabled() {
    for (const auto& [event, handler] : Handlers) GlobalEvent::add(event, {this, handler});
}

void FightInfo::Disabled() {
    for (const auto& [event, handler] : Handlers) GlobalEvent::remove(event, {this, handler});
}

void FightInfo::ShowStarInfo(bool show) { Hud::Show(objStar, show); }

void FightInfo::ShowTaskInfo(const EventArguments& args) {
    objTask->SetActive(!args.empty());
    if (!args.empty()) txtTask->SetText(args[0].As<std::string>());
}

void FightInfo::ShowHpMonsterInfo(const EventArguments& args) {
    if (args.size() < 2) return;

    const auto followed = args[0].As<Ref<SchoolBaseController>>();
    // Below any damage, so that a new monster's line is written even at 0.
    if (followed != monster) lateDmg = -1;
    monster = followed;
    format = args[1].As<std::string>();
    objTask->SetActive(true);
}

void FightInfo::PhysicsStep() {
    if (!monster) return;

    // A health of 0.75 out of 2000 points makes 500. If the monster heals, the line keeps the
    // highest damage reached.
    const int damage = Cut((1 - monster->GetHealthPercent()) * monster->MaxHitPoint());
    if (damage < lateDmg) return;

    lateDmg = damage;
    LevelAchieve::CauseDamage(damage);
    txtTask->SetText(Text::Replace(format, "{0}", Utils::FormatString(std::to_string(damage))));
}

void FightInfo::ShowActivityInfo(const EventArguments& args) {
    objActivity->SetActive(true);
    if (!args.empty()) txtActivity->SetText(args[0].As<std::string>());
    RebuildLayout::Begin(objActivity);
}

Ref<SceneObject> FightInfo::Goal(int number) const {
    // Goals count from 1; a number above six has no item.
    return number <= MaxGoals ? objSmallTower->Child(Text::Format("Grid/Item{0}", number)) : nullptr;
}

void FightInfo::ShowSmallTowerInfo(const EventArguments& args) {
    objSmallTower->SetActive(true);
    if (args.empty()) return;

    int number = 0;
    // A text of "A|B" puts A into Item1 with x1 and B into Item2 with x2; texts after the sixth
    // are dropped.
    for (const std::string& text : Text::Split(args[0].As<std::string>(), "|")) {
        const ObjectPtr goal = Goal(++number);
        if (!goal) return;

        Part<UiText>(goal, "Text")->SetText(text);
        Part<UiText>(goal, "Icon/Num")->SetText(Text::Format("x{0}", number));
        MarkGoal(goal, /*isReached=*/false);
    }
}

void FightInfo::HighLightInfo(const EventArguments& args) {
    const ObjectPtr goal = args.empty() ? nullptr : Goal(args[0].As<int>());
    if (!goal) return;

    Part<UiText>(goal, "Text")->SetColor(ReachedColor);
    MarkGoal(goal, /*isReached=*/true);
}

void HpWarnHandler::StartWarn() {
    // Low health may be reported again and again; only the first report starts the pulse.
    if (std::exchange(isShowEft, true)) return;

    Object()->SetActive(true);
    pulse.Kill();
    // Rises from 0 to 0.5 in 0.8 s and falls back in the same time, without end until it is
    // killed.
    pulse =
        UiTween::Fade(Object()->Get<Image>(), WarningAlpha, HalfPulseSeconds).From(0.0f).Loops(-1, LoopKind::ToAndFro);
}

void HpWarnHandler::StopWarn() {
    // Reads the stored rate, which is why ReceiveHpInfo sets it first. At 0.2 or below the warning
    // cannot be stopped.
    if (hpPer <= DangerHpRate) return;

    isShowEft = false;
    pulse.Kill();
    Hide();
}

void HpWarnHandler::ReceiveHpInfo(float rate) {
    hpPer = rate;
    if (rate <= DangerHpRate)
        StartWarn();
    else if (!showWarning)
        StopWarn();
}

void HpWarnHandler::Show() {
    Object()->SetActive(true);
    // Lets StartWarn pass its guard and begin a new pulse. With health above 0.2 and showWarning
    // unset, StopWarn hides the warning again.
    isShowEft = false;
    ReceiveHpInfo(hpPer);
}
} // namespace Game
