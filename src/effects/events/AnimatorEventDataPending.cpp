/*
 * Every method here logs a warning on its first call through NOT_BUILT and then gives back the
 * empty value of its return type: a null pointer, false, an empty string or an empty vector. No
 * method reads its arguments, touches the object or calls another, so the calls may come in any
 * order.
 */
#include "effects/events/AnimatorEventData.h"
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"

auto AnimatorEventData::Load(const std::string&, bool) -> std::shared_ptr<AnimatorEventData> {
    NOT_BUILT("Load");
    return {};
}

// Returns without calling the callback, so nothing that a caller puts in there runs, neither for
// success nor for failure.
auto AnimatorEventData::LoadAsync(const std::string&,
                                  const Engine::Callback<void(std::shared_ptr<AnimatorEventData>, bool)>&, bool)
    -> void {
    NOT_BUILT("LoadAsync");
}

// As with LoadAsync, the callback isn't called, not even with an empty list.
auto AnimatorEventData::LoadEventDatas(const std::vector<std::string>&,
                                       const Engine::Callback<void(std::vector<std::shared_ptr<AnimatorEventData>>)>&)
    -> void {
    NOT_BUILT("LoadEventDatas");
}

auto AnimatorEventData::ClearEventDatas() -> void { NOT_BUILT("ClearEventDatas"); }

// False on every call, and no file is written.
auto AnimatorEventData::Save(const std::string&, const AnimatorEventData&, bool) -> bool {
    NOT_BUILT("Save");
    return {};
}

auto AnimatorEventData::SerializeToBinary(const AnimatorEventData&) -> std::vector<unsigned char> {
    NOT_BUILT("SerializeToBinary");
    return {};
}

auto AnimatorEventData::CloneEvent(const AnimatorEventBase&) -> std::shared_ptr<AnimatorEventBase> {
    NOT_BUILT("CloneEvent");
    return {};
}

auto AnimatorEventData::GetAnimatorEventPath() -> std::basic_string<char> {
    NOT_BUILT("GetAnimatorEventPath");
    return {};
}

auto AnimatorEventData::_GetDataFilePath(const std::string&) -> std::basic_string<char> {
    NOT_BUILT("_GetDataFilePath");
    return {};
}

// The result is a null pointer and not an empty list, so a caller must test it before going
// through the events.
auto AnimatorEventData::GetEventList(int) const -> std::shared_ptr<std::vector<std::shared_ptr<AnimatorEventBase>>> {
    NOT_BUILT("GetEventList");
    return {};
}

// Each use of NOT_BUILT has its own static flag, so the two overloads can each log the same text
// once: "not built yet: GetEventList: GetEventList".
auto AnimatorEventData::GetEventList(int, int) const
    -> std::shared_ptr<std::vector<std::shared_ptr<AnimatorEventBase>>> {
    NOT_BUILT("GetEventList");
    return {};
}

auto AnimatorEventData::MakeSureEventList(int) -> void { NOT_BUILT("MakeSureEventList"); }

auto AnimatorEventData::AddEvent(int, const std::shared_ptr<AnimatorEventBase>&) -> bool {
    NOT_BUILT("AddEvent");
    return {};
}

auto AnimatorEventData::RemoveEvent(int, const std::shared_ptr<AnimatorEventBase>&) -> bool {
    NOT_BUILT("RemoveEvent");
    return {};
}

auto AnimatorEventData::Remove(int) -> void { NOT_BUILT("Remove"); }

auto AnimatorEventData::SwitchStateEvents(int, int) -> bool {
    NOT_BUILT("SwitchStateEvents");
    return {};
}

auto AnimatorEventData::Combine(AnimatorEventData*) -> bool {
    NOT_BUILT("Combine");
    return {};
}

auto AnimatorEventData::RemoveSameEvents() -> bool {
    NOT_BUILT("RemoveSameEvents");
    return {};
}

auto AnimatorEventData::Cached(const std::string&, bool) -> std::shared_ptr<AnimatorEventData> {
    NOT_BUILT("Cached");
    return {};
}

auto AnimatorEventData::ReadAndCache(const std::string&) -> std::shared_ptr<AnimatorEventData> {
    NOT_BUILT("ReadAndCache");
    return {};
}

// Null for every name, just as Cached and ReadAndCache give.
auto AnimatorEventManager::Query(const std::string&) -> std::shared_ptr<AnimatorEventData> {
    NOT_BUILT("Query");
    return {};
}
