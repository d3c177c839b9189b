/*
 * The methods log a warning on their first call and leave the handler as it was. Those that return
 * a value give an empty one, while the three that return a reference throw std::logic_error, as
 * there is no object for them to refer to. No state is kept between calls, so setters have no
 * effect on what later calls return.
 */
#include "effects/events/AnimatorEventHandler.h"
#include "engine/NotBuilt.h"
#include "engine/animation/Animator.h"
#include "engine/reflect/Register.h"

auto AnimatorEventHandler::SetLoadInAwake(bool) -> void { NOT_BUILT("SetLoadInAwake"); }

// The callback is taken by value and dropped on return; it is neither stored nor called.
auto AnimatorEventHandler::SetCallbackPreloadPaths(Engine::Callback<void(std::vector<std::string>)>) -> void {
    NOT_BUILT("SetCallbackPreloadPaths");
}

auto AnimatorEventHandler::Init() -> void { NOT_BUILT("Init"); }

auto AnimatorEventHandler::LoadData(bool) -> void { NOT_BUILT("LoadData"); }

// The warning comes once, but the throw comes on every call. std::logic_error isn't an
// Engine::Error, so only a handler for it or for one of its bases, such as std::exception, catches
// it.
auto AnimatorEventHandler::animatorEventData() -> const std::shared_ptr<AnimatorEventData>& {
    NOT_BUILT("animatorEventData");
    throw std::logic_error("AnimatorEventHandler::animatorEventData is not built");
}

auto AnimatorEventHandler::UpdateAnimatorLayers() -> void { NOT_BUILT("UpdateAnimatorLayers"); }

// A default StateInfo, the same for every number passed.
auto AnimatorEventHandler::GetCurrentStateInfo(int) -> Engine::StateInfo {
    NOT_BUILT("GetCurrentStateInfo");
    return {};
}

// A null Ref tests as false. Using it without a test throws MissingReference with "There is no
// Engine::SceneObject here."
auto AnimatorEventHandler::GetSlotTransform(std::basic_string_view<char>) -> Engine::Ref<Engine::SceneObject> {
    NOT_BUILT("GetSlotTransform");
    return {};
}

auto AnimatorEventHandler::slotsName() -> std::vector<std::basic_string<char>> {
    NOT_BUILT("slotsName");
    return {};
}

auto AnimatorEventHandler::ParseSlotsInformation() -> void { NOT_BUILT("ParseSlotsInformation"); }

auto AnimatorEventHandler::SetIsDisableAnimatorEffects(bool) -> void { NOT_BUILT("SetIsDisableAnimatorEffects"); }

auto AnimatorEventHandler::SetIsEnable(bool) -> void { NOT_BUILT("SetIsEnable"); }

auto AnimatorEventHandler::AddEffectRef(const Engine::Ref<AnimatorEffect>&) -> void { NOT_BUILT("AddEffectRef"); }

auto AnimatorEventHandler::RemoveEffectRef(const Engine::Ref<AnimatorEffect>&) -> void { NOT_BUILT("RemoveEffectRef"); }

auto AnimatorEventHandler::InLocalTeam() -> bool {
    NOT_BUILT("InLocalTeam");
    return {};
}

auto AnimatorEventHandler::SaveData() -> void { NOT_BUILT("SaveData"); }

auto AnimatorEventHandler::SaveSelectedStateData(const std::string&, const AnimatorEventData*) -> void {
    NOT_BUILT("SaveSelectedStateData");
}

auto AnimatorEventHandler::CombineData() -> void { NOT_BUILT("CombineData"); }

auto AnimatorEventHandler::ClearRedundancyData(const std::vector<int>&) -> bool {
    NOT_BUILT("ClearRedundancyData");
    return {};
}

auto AnimatorEventHandler::Created() -> void { NOT_BUILT("Created"); }

auto AnimatorEventHandler::Enabled() -> void { NOT_BUILT("Enabled"); }

auto AnimatorEventHandler::Started() -> void { NOT_BUILT("Started"); }

// The static flag within NOT_BUILT keeps repeated calls from filling the log: a thousand of them
// still give one warning.
auto AnimatorEventHandler::Frame() -> void { NOT_BUILT("Frame"); }

// Throws for the same reason as animatorEventData: a reference to a temporary default would dangle
// as soon as the method returned.
auto AnimatorEventHandler::GetAnimator() -> const Engine::Ref<Engine::Animator>& {
    NOT_BUILT("GetAnimator");
    throw std::logic_error("AnimatorEventHandler::GetAnimator is not built");
}

auto AnimatorEventHandler::ControllerName() -> std::basic_string<char> {
    NOT_BUILT("ControllerName");
    return {};
}

auto AnimatorEventHandler::ResetLayers() -> void { NOT_BUILT("ResetLayers"); }

auto AnimatorEventHandler::UpdateLayer(int) -> void { NOT_BUILT("UpdateLayer"); }

auto AnimatorEventHandler::FireUpTo(int, float, AnimatorEventHandler::Leaving) -> void { NOT_BUILT("FireUpTo"); }

// The reference lets a caller write to the map. One static empty map for all handlers would
// therefore mix their slots, whereas the throw hands out nothing.
auto AnimatorEventHandler::KnownSlots()
    -> Engine::OrderedMap<std::basic_string<char>, Engine::Ref<Engine::SceneObject>>& {
    NOT_BUILT("KnownSlots");
    throw std::logic_error("AnimatorEventHandler::KnownSlots is not built");
}

auto AnimatorEventHandler::FindSlots(bool) -> void { NOT_BUILT("FindSlots"); }
