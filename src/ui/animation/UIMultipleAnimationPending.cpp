#include "config/records/Levels.h"
#include "engine/NotBuilt.h"
#include "engine/animation/Animator.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/tween/TweenAnimation.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Image.h"
#include "engine/ui/RecyclingList.h"
#include "ui/animation/UIMultipleAnimation.h"

REGISTER(UIMultipleAnimation)
REGISTER(UIMultipleAnimation::AnimEvent)
REGISTER(UIMultipleAnimation::MoveParam)

auto UIMultipleAnimation::MoveParam::JoinSequence(const UIMultipleAnimation&) -> void { NOT_BUILT("JoinSequence"); }

auto UIMultipleAnimation::MoveParam::Restart() -> void { NOT_BUILT("Restart"); }

auto UIMultipleAnimation::MoveParam::Rewind() -> void { NOT_BUILT("Rewind"); }

auto UIMultipleAnimation::MoveParam::ToBegin(bool) -> void { NOT_BUILT("ToBegin"); }

auto UIMultipleAnimation::MoveParam::Complete(bool) -> void { NOT_BUILT("Complete"); }

auto UIMultipleAnimation::MoveParam::Pause() -> void { NOT_BUILT("Pause"); }

auto UIMultipleAnimation::MoveParam::Kill(bool) -> void { NOT_BUILT("Kill"); }

auto UIMultipleAnimation::MoveParam::Resume() -> void { NOT_BUILT("Resume"); }

auto UIMultipleAnimation::MoveParam::Destroy() -> void { NOT_BUILT("Destroy"); }

auto UIMultipleAnimation::MoveParam::SetCallbackComplete(const Engine::Callback<void()>&, bool) -> bool {
    NOT_BUILT("SetCallbackComplete");
    return {};
}

auto UIMultipleAnimation::MoveParam::AddOrRemoveSynObjs(const std::vector<Engine::Ref<Engine::SceneObject>>&, bool,
                                                        bool) -> void {
    NOT_BUILT("AddOrRemoveSynObjs");
}

auto UIMultipleAnimation::MoveParam::DoSynObjs() -> void { NOT_BUILT("DoSynObjs"); }

auto UIMultipleAnimation::MoveParam::GetCurrentValue() const -> std::optional<Engine::Vec4> {
    NOT_BUILT("GetCurrentValue");
    return {};
}

auto UIMultipleAnimation::MoveParam::SetCurrentValue(Engine::Vec4, bool) -> void { NOT_BUILT("SetCurrentValue"); }

auto UIMultipleAnimation::MoveParam::GetPercentageRelativeToOrigin() const -> float {
    NOT_BUILT("GetPercentageRelativeToOrigin");
    return {};
}

auto UIMultipleAnimation::MoveParam::BuildTween() -> void { NOT_BUILT("BuildTween"); }

auto UIMultipleAnimation::MoveParam::ReportMissingComponent() const -> void { NOT_BUILT("ReportMissingComponent"); }

auto UIMultipleAnimation::MoveParam::Synchronise(Engine::SceneObject&, Engine::Vec4) -> void {
    NOT_BUILT("Synchronise");
}

auto UIMultipleAnimation::MoveParam::ShowCompanion(bool) const -> void { NOT_BUILT("ShowCompanion"); }

auto UIMultipleAnimation::MoveParam::OnPlay() -> void { NOT_BUILT("OnPlay"); }

auto UIMultipleAnimation::MoveParam::OnUpdate() -> void { NOT_BUILT("OnUpdate"); }

auto UIMultipleAnimation::MoveParam::OnComplete() -> void { NOT_BUILT("OnComplete"); }

auto UIMultipleAnimation::MoveParam::OnRewind() -> void { NOT_BUILT("OnRewind"); }

auto UIMultipleAnimation::Restart(int, bool) -> void { NOT_BUILT("Restart"); }

auto UIMultipleAnimation::Restart(int, const Engine::Callback<void()>&, bool, bool) -> void { NOT_BUILT("Restart"); }

auto UIMultipleAnimation::Rewind(int, bool) -> void { NOT_BUILT("Rewind"); }

auto UIMultipleAnimation::Rewind(int, const Engine::Callback<void()>&, bool, bool) -> void { NOT_BUILT("Rewind"); }

auto UIMultipleAnimation::ToBegin(int, bool) -> void { NOT_BUILT("ToBegin"); }

auto UIMultipleAnimation::Complete(int, bool) -> void { NOT_BUILT("Complete"); }

auto UIMultipleAnimation::Kill(int, bool) -> void { NOT_BUILT("Kill"); }

auto UIMultipleAnimation::Pause(int) -> void { NOT_BUILT("Pause"); }

auto UIMultipleAnimation::Resume(int) -> void { NOT_BUILT("Resume"); }

auto UIMultipleAnimation::SetCallbackComplete(int, const Engine::Callback<void()>&, bool) -> bool {
    NOT_BUILT("SetCallbackComplete");
    return {};
}

auto UIMultipleAnimation::AddOrRemoveDynamicElement(int, const std::vector<Engine::Ref<Engine::SceneObject>>&, bool)
    -> void {
    NOT_BUILT("AddOrRemoveDynamicElement");
}

auto UIMultipleAnimation::GetIndexsFromGroup(int) const -> std::vector<int> {
    NOT_BUILT("GetIndexsFromGroup");
    return {};
}

auto UIMultipleAnimation::RestartGroup(int, bool) -> void { NOT_BUILT("RestartGroup"); }

auto UIMultipleAnimation::RewindGroup(int, bool) -> void { NOT_BUILT("RewindGroup"); }

auto UIMultipleAnimation::ToBeginGroup(int, bool) -> void { NOT_BUILT("ToBeginGroup"); }

auto UIMultipleAnimation::CompleteGroup(int, bool) -> void { NOT_BUILT("CompleteGroup"); }

auto UIMultipleAnimation::KillGroup(int, bool) -> void { NOT_BUILT("KillGroup"); }

auto UIMultipleAnimation::PauseGroup(int) -> void { NOT_BUILT("PauseGroup"); }

auto UIMultipleAnimation::ResumeGroup(int) -> void { NOT_BUILT("ResumeGroup"); }

auto UIMultipleAnimation::CompleteAll(bool) -> void { NOT_BUILT("CompleteAll"); }

auto UIMultipleAnimation::KillAll(bool) -> void { NOT_BUILT("KillAll"); }

auto UIMultipleAnimation::DoSimpleAnimation(float, float, float, float, UIMultipleAnimation::MoveType,
                                            const Engine::Callback<void()>&) -> void {
    NOT_BUILT("DoSimpleAnimation");
}

auto UIMultipleAnimation::GetFromTo(UIMultipleAnimation::MoveType, Engine::Vec4) -> Engine::Value {
    NOT_BUILT("GetFromTo");
    return {};
}

auto UIMultipleAnimation::SetFromTo(UIMultipleAnimation::MoveType, const Engine::Value&) -> Engine::Vec4 {
    NOT_BUILT("SetFromTo");
    return {};
}

auto UIMultipleAnimation::Created() -> void { NOT_BUILT("Created"); }

auto UIMultipleAnimation::Enabled() -> void { NOT_BUILT("Enabled"); }

auto UIMultipleAnimation::Destroyed() -> void { NOT_BUILT("Destroyed"); }

auto UIMultipleAnimation::Init() -> void { NOT_BUILT("Init"); }

auto UIMultipleAnimation::Step(int) const -> std::shared_ptr<UIMultipleAnimation::MoveParam> {
    NOT_BUILT("Step");
    return {};
}

auto UIMultipleAnimation::BuiltStep(int) -> std::shared_ptr<UIMultipleAnimation::MoveParam> {
    NOT_BUILT("BuiltStep");
    return {};
}

auto UIMultipleAnimation::SortByExecutionOrder(std::vector<int>&) const -> void { NOT_BUILT("SortByExecutionOrder"); }

auto UIMultipleAnimation::CompleteAllBut(std::span<const int>) -> void { NOT_BUILT("CompleteAllBut"); }

auto UIMultipleAnimation::PlayTriggered(UIMultipleAnimation::Trigger) -> void { NOT_BUILT("PlayTriggered"); }
