/*
 * Counts how many kills a squad makes in quick succession and shows the local squad's count on the
 * HUD. A counter hears the global kill event, raises its count and refills a countdown that
 * FixedUpdate runs down. Only the local squad's counter drives the display, which it tells of
 * kills and of the time left. The display reads the count back through LocalCounter, so the count
 * has to change before the display is called.
 */
#include "game/hud/notices/FightKill.h"
#include "engine/reflect/Register.h"
#include "engine/tween/TweenAnimation.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiTweens.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/level/Fight.h"
#include "game/fight/monsters/Destructibles.h"
#include "game/fight/results/LevelAchieve.h"
#include "game/fight/results/LevelLog.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/hud/screen/HudTools.h"
#include "game/hud/screen/UIFightInterface.h"
#include "game/online/room/RoomPlayer.h"

namespace Game {
using namespace Engine;
using Hud::Part;
REGISTER(FightKill, FightKillAni)

constexpr float FillSeconds = 4;  // the last of a combo, in which the background empties
constexpr float BlinkSeconds = 2; // and in which it blinks
// One way of the to-and-fro, so a full blink takes one second and two of them fit into
// BlinkSeconds.
constexpr float HalfBlinkSeconds = 0.5f;
constexpr float FadeSeconds = 0.7f;

// Places run from the left digit to the right. Those that a row leaves out are zero and belong to
// digits that LayOut hides.
struct DigitLayout {
    std::array<Vec2, 4> places;
    float digitScale;
    float backgroundScale;
};

// For one digit, up to four.
constexpr DigitLayout DigitLayouts[] = {
    {{{{-27, 6}}}, 1, 1},
    {{{{-50, 6}, {-18, 6}}}, 1, 1},
    {{{{-70, 0}, {-42, 2}, {-14, 4}}}, 0.9f, 1.15f},
    {{{{-98, 0}, {-70, 3}, {-42, 6}, {-14, 9}}}, 0.8f, 1.35f},
};

static std::shared_ptr<FightKill> LocalCounter() {
    const auto team = Fight::GetLocalTeam();
    return team ? team->fightKill : nullptr;
}

// The listener is given a weak pointer, so being registered does not keep the counter alive. It is
// stored because Destroy has to unregister the same listener.
std::shared_ptr<FightKill> FightKill::Create(std::weak_ptr<TeamFighting> team) {
    const auto counter = std::make_shared<FightKill>();
    counter->team = std::move(team);
    counter->listener = {std::weak_ptr(counter), &FightKill::OnNotifyKillMonsterSuccess};
    GlobalEvent::AddLuaEvent(eEventName::OnNotifyKill, counter->listener);
    return counter;
}

void FightKill::Destroy() { GlobalEvent::RemoveLuaEvent(eEventName::OnNotifyKill, listener); }

bool FightKill::IsLocal() const { return LocalCounter().get() == this; }

// Ignores kills by other squads, kills by anything but a player controller, and destroyed
// destructibles.
void FightKill::OnNotifyKillMonsterSuccess(const EventArguments& args) {
    if (args.size() < 2) return;

    const auto victim = args[0].As<Ref<Component>>();
    const auto killer = args[1].As<Ref<Component>>().As<SchoolPlayerController>();
    if (!killer || killer->Team() != team.lock() || victim.As<SchoolDestructibleController>()) return;

    IsKillCountChange = true;
    ++nKillCount;
    fCdTime = fTotalCD;
    // Logged for the killer's player whichever squad this counter belongs to, while the
    // achievement below follows the local squad alone.
    if (const auto player = killer->RoomPlayer()) LevelLog::OnUpdateMaxKill(player->index, nKillCount);
    if (!IsLocal()) return;

    LevelAchieve::OnUpdateMaxKill(nKillCount);
    if (const auto display = FightKillAni::Instance()) display->ShowKill();
}

// The countdown keeps falling after the combo has ended, so the display gets a negative time on
// each step until the next kill.
void FightKill::FixedUpdate(float deltaTime) {
    fCdTime -= deltaTime;
    if (fCdTime < 0) nKillCount = 0;

    const auto display = FightKillAni::Instance();
    if (display && IsLocal()) display->ShowTimeLeft(fCdTime);
}

void FightKillAni::Started() {
    ImgBg = Part<Image>(Object(), "Bg");
    backgrounds = {ImgBg->Object(), Part(Object(), "Bg1"), Part(Object(), "Bg1/Bg1 (1)")};
    rectPunch = Part<UiRect>(Object(), "PunchObject");
    tPunch = Object()->Get<TweenAnimation>();
    for (int i = 0; i < MaxDigits; ++i) {
        nums[i].image = Part<Image>(Object(), Text::Format("Num{0}", i + 1));
        Hud::Show(nums[i].image, false);
    }
    for (std::size_t digit = 0; digit < sprites.size(); ++digit)
        sprites[digit] = UIFightInterface::LoadSprite(Text::Format("Num/no1_0{0}.png", digit));

    group = Object()->GetOrAdd<CanvasGroup>();
    // Hidden from the start, in line with the initial `isFading`: a FadeOut before the first kill
    // does nothing.
    group->alpha = 0;
    _Ins = this;
}

void FightKillAni::Destroyed() {
    blink.Kill();
    fadder.Kill();
    if (const auto counter = LocalCounter()) counter->IsKillCountChange = false;
}

int FightKillAni::GetSkillCount() { return _Ins ? _Ins->KillCount() : 0; }

int FightKillAni::KillCount() const {
    const auto counter = LocalCounter();
    return counter ? counter->nKillCount : 0;
}

void FightKillAni::ShowKill() {
    UpdateNumShow();
    OnPunchComplete();
    if (tPunch) tPunch->Restart();
}

void FightKillAni::OnPunchComplete() { rectPunch->SetAnchoredPosition({}); }

// The background stays full above four seconds and then empties: 3 seconds left fill 0.75 of it, 1
// second fills 0.25. A negative time fills nothing, ends the blinking and fades the display.
void FightKillAni::ShowTimeLeft(float seconds) {
    if (seconds < 0) FadeOut();

    if (seconds >= 0 && seconds < BlinkSeconds)
        TryBeginTweening();
    else
        EndTweening();
    ImgBg->SetFillShare(Clamp01(seconds / FillSeconds));
}

// A count of 0 or one with five digits, from 10000 on, fades the display instead of being drawn.
void FightKillAni::UpdateNumShow() {
    const std::string digits = std::to_string(KillCount());
    if (KillCount() < 1 || digits.size() > MaxDigits) {
        FadeOut();
        return;
    }

    // A fade that is still running would pull the alpha down again after it is set to 1.
    fadder.Kill();
    isFading = false;
    group->alpha = 1;
    LayOut(static_cast<int>(digits.size()));

    for (std::size_t i = 0; i < digits.size(); ++i) {
        NumInfo& place = nums[i];
        // Only digits that differ from the last ones drawn in their place are animated: from 11 to
        // 12 the second one moves and the first stays still.
        if (std::exchange(place.shown, digits[i]) == digits[i]) continue;

        place.image->SetSprite(sprites[digits[i] - '0']);
        if (const auto animation = place.image->Object()->Get<TweenAnimation>()) animation->Restart();
    }
}

void FightKillAni::LayOut(int digitCount) {
    const DigitLayout& layout = DigitLayouts[digitCount - 1];
    for (int i = 0; i < MaxDigits; ++i) {
        const auto& digit = nums[i].image->Object();
        digit->SetActive(i < digitCount);
        digit->Get<UiRect>()->SetAnchoredPosition(layout.places[i]);
        digit->SetLocalScale(Vec3::One * layout.digitScale);
    }
    for (const auto& background : backgrounds) background->SetLocalScale(Vec3::One * layout.backgroundScale);
}

void FightKillAni::FadeOut() {
    // ShowTimeLeft calls this on every step after the combo, and without this check the alpha
    // would jump back to 1 each time.
    if (std::exchange(isFading, true)) return;

    group->alpha = 1;
    fadder = UiTween::Fade(group, 0, FadeSeconds);
}

void FightKillAni::TryBeginTweening() {
    if (blink.IsAlive()) return;

    const Callback<void(float)> apply(this, &FightKillAni::SetBlinkAlpha);
    blink = Tween::Run(1.0f, 0, HalfBlinkSeconds, apply).Loops(-1, LoopKind::ToAndFro);
}

void FightKillAni::EndTweening() {
    if (!blink.IsAlive()) return;

    // The blink can be cut off at any alpha, so full opacity is restored here.
    blink.Kill();
    SetBlinkAlpha(1);
}

// Blinking changes the colours and fading changes the group's alpha, so neither overwrites the
// other.
void FightKillAni::SetBlinkAlpha(float alpha) {
    const Color color{1, 1, 1, alpha};
    ImgBg->SetColor(color);
    for (const NumInfo& place : nums) place.image->SetColor(color);
}
} // namespace Game
