/*
 * Plays a girl's roll from the click to its end. A click swaps animators and layer and starts one
 * of three evade states; Frame() then watches the animator, moves her while the animation's events
 * allow it, reports the roll to her controller and ends it once the state has played through.
 * baseLayer has a value from the click to the end, which lets evadeComHandler() be called early or
 * twice.
 */
#include "game/combat/girls/EvadeController.h"
#include "engine/animation/Animator.h"
#include "game/combat/girls/SchoolPlayerCharacter.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/utils/Layers.h"

using namespace Engine;

REGISTER(EvadeController)

namespace {
constexpr const char* BodyAnimator = "Character/Player/AnimatorController/Player225_Evade_Animator.controller";
constexpr const char* HairAnimator =
    "Character/Player/AnimatorController/aojiaoHair/aojiaoHair_Evade_Animator.controller";
constexpr float ChainSeconds = 2; // a roll within them of the last one plays the next state
constexpr float ExitShare = 0.9f;

// The order matters: the place in the array plus 1 is the number in the state's name and the one
// reported.
const std::array EvadeStates{Animation::Hash("Base Layer.Evade1"), Animation::Hash("Base Layer.Evade2"),
                             Animation::Hash("Base Layer.Evade3")};
} // namespace

void EvadeController::Created() { girl = Object()->Below<SchoolPlayerController>(); }

int EvadeController::PlayingEvade() const {
    const auto animator = girl ? girl->animator() : nullptr;
    if (!animator) return 0;

    const auto state = std::ranges::find(EvadeStates, animator->Current().pathHash);
    return state == EvadeStates.end() ? 0 : static_cast<int>(state - EvadeStates.begin()) + 1;
}

bool EvadeController::IsCanHandleEvade() const {
    return girl && girl->IsAlive() && !girl->NoEvade() && !GetIsInEvade();
}

bool EvadeController::GetIsExitTime() const { return GetIsInEvade() && girl->animator()->Current().share < ExitShare; }

bool EvadeController::onClickHandler() {
    if (!IsCanHandleEvade()) return false;

    SchoolPlayerCharacter& body = *girl->character;
    body.ChangeHairAnimatorController(HairAnimator);
    body.ChangeHeadAnimatorController(BodyAnimator);
    body.HidenWeapon(true);
    // A roll may start before evadeComHandler() has closed the last one. Saving again would then
    // store the roll's own layer as the one to restore.
    if (!baseLayer) baseLayer = Object()->Layer();
    Object()->SetLayer(Game::Layers::PlayerCollider);

    const bool isChained = Time::Now() - curTime <= ChainSeconds;
    // Chained rolls go 1, 2, 3 and back to 1: after the third, 3 % 3 + 1 is 1.
    curEvadeIndex = isChained ? curEvadeIndex % static_cast<int>(EvadeStates.size()) + 1 : 1;
    currentEvadeID = curEvadeIndex;
    curTime = Time::Now();
    body.PlayAnimation(Text::Format("Evade{0}", curEvadeIndex));
    return true;
}

void EvadeController::Frame() {
    const int playing = baseLayer ? PlayingEvade() : 0;
    if (playing == 0) return;
    if (girl->animator()->Current().share > 1) {
        evadeComHandler();
        return;
    }

    ReportProgress(playing);
    if (!isCanMove) return;
    const float speed = Lerp(startSpeed, endSpeed, Time::Delta());
    girl->MoveTo(Object()->Position() + Object()->Forward() * speed * Time::Delta());
}

// Reports the start of a roll, and its end when the animator goes on to the next one by itself.
void EvadeController::ReportProgress(int playing) {
    if (std::exchange(bEachEvadeStart, false)) {
        girl->OnStartEvade(currentEvadeID);
    } else if (playing != currentEvadeID) {
        // When the animator goes from Evade1 to Evade2, this frame reports the end of 1 and the
        // next frame the start of 2.
        bEachEvadeStart = true;
        girl->OnEvade(std::exchange(currentEvadeID, playing));
    }
}

void EvadeController::evadeComHandler() {
    if (!baseLayer) return;

    const int playing = PlayingEvade();
    // Clearing baseLayer here makes a nested call from the handlers below return at once. The
    // playing state is read beforehand in case they change the animator; if no evade state plays
    // any more, the last id is reported.
    Object()->SetLayer(*std::exchange(baseLayer, std::nullopt));
    bEachEvadeStart = true;
    cleadEvadeState();

    SchoolPlayerCharacter& body = *girl->character;
    body.HidenWeapon(!body.evadeRestoreWeapon);
    body.OnEvadeComChangeWeaponHandler();
    girl->OnEvade(playing != 0 ? playing : currentEvadeID);
}

void EvadeController::cleadEvadeState() {
    isCanMove = false;
    isCanEndEvade = false;
}

void EvadeController::StartMoveHandler(const std::string& speeds) {
    // Empty parts are dropped, so "6" sets only the start speed, and ",3" sets the start speed
    // too, to 3.
    const std::vector<std::string> parts = Text::Split(speeds, ",", Text::Empty::Drop);
    if (!parts.empty()) startSpeed = Text::To<float>(parts[0]);
    if (parts.size() > 1) endSpeed = Text::To<float>(parts[1]);
    isCanMove = true;
}

void EvadeController::EndMoveHandler() {
    isCanMove = false;
    isCanEndEvade = true;
}

void EvadeController::CastEvadeSkill(const std::string& skillId) {
    if (girl) girl->CastSkill(Text::To<int>(skillId), /*level=*/1);
}
