/*
 * Gives the fighting camera's methods bodies that report their names through NOT_BUILT. None of
 * them stores an argument, moves the camera or calls another method of the class, so the order of
 * calls makes no difference here. Methods with a result go on to return a default one: an empty
 * optional or reference, false, or a default vector. Overloads report the same name, so the text
 * alone doesn't tell which was called.
 */
#include "camera/fight/FightingCamera.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

auto Game::FightingCamera::InitCamera() -> void { NOT_BUILT("InitCamera"); }

auto Game::FightingCamera::SetCameraFOV(float) -> void { NOT_BUILT("SetCameraFOV"); }

auto Game::FightingCamera::SetClippingPlanes(float, float) -> void { NOT_BUILT("SetClippingPlanes"); }

auto Game::FightingCamera::SetDefaultClippingPlanes() -> void { NOT_BUILT("SetDefaultClippingPlanes"); }

auto Game::FightingCamera::RecoverClippingPlanes() -> void { NOT_BUILT("RecoverClippingPlanes"); }

auto Game::FightingCamera::BindInput() -> void { NOT_BUILT("BindInput"); }

auto Game::FightingCamera::OnMove(Engine::Vec2) -> void { NOT_BUILT("OnMove"); }

auto Game::FightingCamera::OnMoveStop() -> void { NOT_BUILT("OnMoveStop"); }

auto Game::FightingCamera::OnFight(Engine::Vec2) -> void { NOT_BUILT("OnFight"); }

auto Game::FightingCamera::OnFightStop() -> void { NOT_BUILT("OnFightStop"); }

// The direction given is not read, so every input yields the same default vector. A caller that
// normalizes the result has to allow for zero length.
auto Game::FightingCamera::GetRealDirection(Engine::Vec2) const -> Engine::Vec3 {
    NOT_BUILT("GetRealDirection");
    return {};
}

// The counterpart of GetRealDirection, from three dimensions to two. It ignores its input as well,
// so passing a direction through both methods does not give it back.
auto Game::FightingCamera::GetScreenDirection(Engine::Vec3) const -> Engine::Vec2 {
    NOT_BUILT("GetScreenDirection");
    return {};
}

auto Game::FightingCamera::MoveTo(Engine::Vec3) -> void { NOT_BUILT("MoveTo"); }

// Empty braces make an empty optional here, not a position at the origin. Callers must test for a
// value before reading it.
auto Game::FightingCamera::delayPlayerPos() const -> std::optional<Engine::Vec3> {
    NOT_BUILT("delayPlayerPos");
    return {};
}

// The position is dropped, so delayPlayerPos and GetDelayPos remain empty after this call.
auto Game::FightingCamera::SetDelayPlayerPos(Engine::Vec3) -> void { NOT_BUILT("SetDelayPlayerPos"); }

// Empty in the same way as delayPlayerPos, and it does not consult that method.
auto Game::FightingCamera::GetDelayPos() const -> std::optional<Engine::Vec3> {
    NOT_BUILT("GetDelayPos");
    return {};
}

// The result is false on each call, so a caller that branches on it takes the path without a boss.
auto Game::FightingCamera::CameraLookBoss() -> bool {
    NOT_BUILT("CameraLookBoss");
    return {};
}

auto Game::FightingCamera::SampleDelayLine() -> void { NOT_BUILT("SampleDelayLine"); }

auto Game::FightingCamera::FollowPlayer() -> void { NOT_BUILT("FollowPlayer"); }

auto Game::FightingCamera::FollowLookCenter() -> void { NOT_BUILT("FollowLookCenter"); }

auto Game::FightingCamera::PlayCameraAnimator(const std::string&) -> void { NOT_BUILT("PlayCameraAnimator"); }

auto Game::FightingCamera::ResetCamera() -> void { NOT_BUILT("ResetCamera"); }

// Takes the destination from an object; the overload below takes a position and a rotation
// instead. The number of arguments selects between them: three here, four there.
auto Game::FightingCamera::MoveToCamera(const Engine::Ref<Engine::SceneObject>&, const Engine::Curve&, float) -> void {
    NOT_BUILT("MoveToCamera");
}

// The position and rotation are passed by value, so this overload needs no object that stays alive
// during a move.
auto Game::FightingCamera::MoveToCamera(Engine::Vec3, Engine::Rotation, const Engine::Curve&, float) -> void {
    NOT_BUILT("MoveToCamera");
}

auto Game::FightingCamera::MoveBackCamera(const Engine::Curve&, float) -> void { NOT_BUILT("MoveBackCamera"); }

auto Game::FightingCamera::UpdateMoveCamera(float) -> void { NOT_BUILT("UpdateMoveCamera"); }

// The overload with a curve takes one argument and the one with two floats takes two, so a call
// can't be ambiguous between them.
auto Game::FightingCamera::DarkenCamera(const Engine::Curve&) -> void { NOT_BUILT("DarkenCamera"); }

auto Game::FightingCamera::DarkenCamera(float, float) -> void { NOT_BUILT("DarkenCamera"); }

auto Game::FightingCamera::RecoverCamera(float) -> void { NOT_BUILT("RecoverCamera"); }

auto Game::FightingCamera::FadeCamera(float, float) -> void { NOT_BUILT("FadeCamera"); }

auto Game::FightingCamera::FadeCameraComplete() -> void { NOT_BUILT("FadeCameraComplete"); }

// The numeric parameters convert into one another silently: a fraction passed as the third
// argument is cut to an int, so 2.7 becomes 2. Check the order at each call.
auto Game::FightingCamera::ShakeCamera(float, float, int, float, bool, bool) -> void { NOT_BUILT("ShakeCamera"); }

// Has the same parameter list as ShakeCamera, except that a vector stands in place of the first
// float.
auto Game::FightingCamera::ShakeCameraByDirection(Engine::Vec3, float, int, float, bool, bool) -> void {
    NOT_BUILT("ShakeCameraByDirection");
}

auto Game::FightingCamera::CancelShakeCamera() -> void { NOT_BUILT("CancelShakeCamera"); }

auto Game::FightingCamera::SetMainCameraPos(Engine::Vec3, Engine::Rotation) -> void { NOT_BUILT("SetMainCameraPos"); }

auto Game::FightingCamera::LookAtCamera(bool) -> void { NOT_BUILT("LookAtCamera"); }

auto Game::FightingCamera::changeRoa() -> void { NOT_BUILT("changeRoa"); }

auto Game::FightingCamera::Created() -> void { NOT_BUILT("Created"); }

auto Game::FightingCamera::Frame() -> void { NOT_BUILT("Frame"); }

auto Game::FightingCamera::PhysicsStep() -> void { NOT_BUILT("PhysicsStep"); }

auto Game::FightingCamera::Destroyed() -> void { NOT_BUILT("Destroyed"); }

auto Game::FightingCamera::InitFsm() -> void { NOT_BUILT("InitFsm"); }

auto Game::FightingCamera::ChooseState() -> void { NOT_BUILT("ChooseState"); }

auto Game::FightingCamera::Follow() -> void { NOT_BUILT("Follow"); }

auto Game::FightingCamera::ApplyShake() -> void { NOT_BUILT("ApplyShake"); }

auto Game::FightingCamera::PlaceCameraAtRest() -> void { NOT_BUILT("PlaceCameraAtRest"); }

// The name is not looked up, so the animator is empty for any string, and callers must test it
// before playing.
auto Game::FightingCamera::LoadSkillAnimation(const std::string&) -> Engine::Ref<Engine::Animator> {
    NOT_BUILT("LoadSkillAnimation");
    return {};
}

// The co_return makes this a coroutine, which is how a Routine comes to be returned without a
// return statement. Without it the function would run off its end with no result. When the body
// runs, and so when NOT_BUILT is reached, is up to the Routine type and not to the call alone.
auto Game::FightingCamera::EndSkillAnimationWhenOver() -> Engine::Routine {
    NOT_BUILT("EndSkillAnimationWhenOver");
    co_return;
}

// The move is taken by value, so the caller's own copy can be changed or destroyed after the call.
auto Game::FightingCamera::BeginMove(Game::FightingCamera::ScriptedMove) -> void { NOT_BUILT("BeginMove"); }

auto Game::FightingCamera::BeginFade(Game::FightingCamera::Fade) -> void { NOT_BUILT("BeginFade"); }

auto Game::FightingCamera::UpdateFade() -> void { NOT_BUILT("UpdateFade"); }

auto Game::FightingCamera::ReadLastKillTuning() -> void { NOT_BUILT("ReadLastKillTuning"); }

auto Game::FightingCamera::UpdateLastKill() -> void { NOT_BUILT("UpdateLastKill"); }
