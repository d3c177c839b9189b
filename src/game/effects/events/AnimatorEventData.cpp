/*
 * Reads, caches, edits and saves animation events, held as one list per state hash. Loading goes
 * through ReadAndCache, which prefers a base64 graph file to a JSON file, runs OnLoad on the
 * events and stores the result by name; Load and LoadAsync look in that cache first if the caller
 * allows it. Lists are shared pointers, so an edit to a list is seen by everyone who holds it.
 * AnimatorEventManager keeps a directory of its own, which ClearEventDatas doesn't touch.
 */
#include "game/effects/events/AnimatorEventData.h"
#include "core/Logger.h"
#include "engine/animation/AnimatorController.h"
#include "engine/bundle/TextAsset.h"
#include "engine/io/File.h"
#include "engine/reflect/Register.h"
#include "engine/text/JsonFile.h"
#include "engine/text/ObjectGraph.h"
#include "game/assets/AssetCache.h"

using namespace Engine;
using Game::AssetCache;
using Game::Logger;
REGISTER(AnimatorEventData, AnimatorEventManager)

OrderedMap<std::string, AnimatorEventData::Ptr> AnimatorEventData::animatorEventDataDir;

// Files

std::string AnimatorEventData::GetAnimatorEventPath() { return std::string("Assets/_Game").append(ms_databasePath); }

std::string AnimatorEventData::_GetDataFilePath(const std::string& name) {
    return Text::Format("{0}/{1}.{2}", GetAnimatorEventPath(), name, ms_fileSuffix);
}

static AnimatorEventData::Ptr ReadGraphText(const std::string& text) {
    const Bytes bytes = Text::FromBase64(Text::TrimmedPart(text));
    ByteReader reader(bytes);
    const auto data = ReadGraph<AnimatorEventData>(reader);

    // Null lists must go first, since the next line dereferences each list. Null events go too,
    // because loading and filtering call methods on every event.
    data->m_stateEventDir.EraseIf([](const auto& entry) { return !entry.second; });
    for (auto& [state, events] : data->m_stateEventDir) std::erase(*events, nullptr);
    return data;
}

static AnimatorEventData::EventPtr ReadJsonEvent(const Json::Node& node) {
    const auto kind = Json::JsonFile::Get<std::string>(node, "type", "");
    // The type is the middle of the class name: "Effect" stands for AnimatorEffectEvent.
    const Type* type = Type::Find("Animator" + kind + "Event");
    if (!type || !type->Is(TypeOf<AnimatorEventBase>())) Json::JsonFile::Fail("\"" + kind + "\" is no type of event");

    // Unknown keys are refused, so that a misspelt field doesn't silently keep its default. The
    // key "time" is let through because it is read separately below.
    for (const auto& [key, value] : node.Fields())
        if (key != "time" && !type->FindField(key) && key != "triBCS")
            Json::JsonFile::Fail("\"" + key + "\" is no field of " + type->FullName());

    const std::shared_ptr<void> made = type->makeShared();
    // The event points at the base part of the object but shares ownership with `made`, so the
    // whole object lives as long as the event is held.
    Json::ReadInto(node, *type, made.get());
    const AnimatorEventData::EventPtr event(
        made, static_cast<AnimatorEventBase*>(type->As(made.get(), TypeOf<AnimatorEventBase>())));
    // The setter clamps to the range from 0 to 1, so a time of 1.5 becomes 1; without the key it
    // is 0.
    event->SetNormalizedTime(Json::JsonFile::Get(node, "time", 0.0f));
    return event;
}

static AnimatorEventData::Ptr ReadJsonText(const std::string& text, const std::string& path) {
    const Json::Node root = Json::Parse(text);
    const Json::JsonFile file(path);
    const auto data = std::make_shared<AnimatorEventData>();
    for (const auto& [state, events] : root.Fields()) {
        // The file names its states, while the lists are keyed by hash.
        const int stateHash = Animation::Hash(state);
        file.Each(events, state,
                  [&](const Json::Node& node, auto&) { data->AddEvent(stateHash, ReadJsonEvent(node)); });
    }
    return data;
}

// Errors stay quiet here because a missing graph file is normal: the JSON file is tried next.
static Ref<TextAsset> LoadText(const std::string& path) {
    return AssetCache::LoadObject<TextAsset>(path, AssetCache::ObjectRef::Always, /*showError=*/false);
}

AnimatorEventData::Ptr AnimatorEventData::ReadAndCache(const std::string& name) {
    const std::string graphPath = _GetDataFilePath(name);
    const std::string jsonPath = Text::Format("{0}/{1}.json", GetAnimatorEventPath(), name);

    Ptr data;
    // The JSON file is read only if there is no graph file, not if the graph can't be decoded.
    // `data` is assigned only when reading has finished, so a read that breaks off leaves it null,
    // and an earlier cache entry stays.
    if (const auto graph = LoadText(graphPath))
        Log::Guard(graphPath, [&] { data = ReadGraphText(graph->Text()); });
    else if (const auto json = LoadText(jsonPath))
        Log::Guard(jsonPath, [&] { data = ReadJsonText(json->Text(), jsonPath); });
    if (!data) return nullptr;

    for (const auto& [state, events] : data->m_stateEventDir)
        for (const EventPtr& event : *events) event->OnLoad();
    // Replaces an earlier entry of that name; whoever holds the old data keeps it unchanged.
    animatorEventDataDir.insert_or_assign(name, data);
    return data;
}

AnimatorEventData::Ptr AnimatorEventData::Cached(const std::string& name, bool isReuseData) {
    return isReuseData ? animatorEventDataDir.Get(name) : nullptr;
}

AnimatorEventData::Ptr AnimatorEventData::Load(const std::string& name, bool isReuseData) {
    if (const Ptr cached = Cached(name, isReuseData)) return cached;

    const Ptr data = ReadAndCache(name);
    if (!data) Logger::Info("Can't load {0}", _GetDataFilePath(name));
    return data;
}

// Calls `completed` before it returns. If nothing can be loaded, the callback gets null together
// with isNewData true.
void AnimatorEventData::LoadAsync(const std::string& name, const Callback<void(Ptr, bool)>& completed,
                                  bool isReuseData) {
    const Ptr cached = Cached(name, isReuseData);
    completed(cached ? cached : ReadAndCache(name), /*isNewData=*/!cached);
}

// Reads every file again, whatever is cached. Names that can't be loaded are left out, so results
// don't line up with names: A, B, C without B gives the data of A and C.
void AnimatorEventData::LoadEventDatas(const std::vector<std::string>& names,
                                       const Callback<void(std::vector<Ptr>)>& completed) {
    std::vector<Ptr> all;
    for (const std::string& name : names)
        if (const Ptr data = ReadAndCache(name)) all.push_back(data);
    completed(all);
}

void AnimatorEventData::ClearEventDatas() { animatorEventDataDir.clear(); }

Bytes AnimatorEventData::SerializeToBinary(const AnimatorEventData& data) {
    ByteStream stream;
    WriteGraph(stream, data);
    return stream.Take();
}

// Writes the form that ReadGraphText decodes. The cache isn't updated, so a Load that allows reuse
// still returns the data cached before.
bool AnimatorEventData::Save(const std::string& name, const AnimatorEventData& data, bool) {
    if (!Path::StaysBelow(name)) {
        Logger::Error("\"{0}\" is no name for a file of animator events", name);
        return false;
    }

    const std::string path = Path::DataFolder() + "/" + _GetDataFilePath(name);
    // A name may contain subfolders that don't exist yet.
    Folder::Create(Path::FolderOf(path));
    File::Write(path, Text::Base64(SerializeToBinary(data)));
    Logger::Info("save file:{0}", path);
    return true;
}

AnimatorEventData::EventPtr AnimatorEventData::CloneEvent(const AnimatorEventBase& event) {
    ByteStream stream;
    // The event is written as its actual class. The dynamic_cast yields the start of the complete
    // object, which is what that class's description needs even where the base part lies elsewhere
    // in it.
    WriteGraph(stream, Type::Of(typeid(event)), dynamic_cast<const void*>(&event));
    stream.Seek(0);

    const EventPtr copy = ReadGraph<AnimatorEventBase>(stream);
    copy->OnLoad();
    return copy;
}

// Lists

AnimatorEventData::ListPtr AnimatorEventData::GetEventList(int stateHash) const {
    return m_stateEventDir.Get(stateHash);
}

// Returns a new list, so adding to it or removing from it doesn't change the data, though the
// events themselves are shared. Asking for layer 1 keeps events on layer 1 and on AllLayers, and
// drops those on layer 0.
AnimatorEventData::ListPtr AnimatorEventData::GetEventList(int stateHash, int layerIndex) const {
    const ListPtr all = GetEventList(stateHash);
    if (!all) return nullptr;

    const auto onLayer = std::make_shared<EventList>(*all);
    std::erase_if(*onLayer, [&](const EventPtr& event) { return !event->IsOnLayer(layerIndex); });
    return onLayer;
}

void AnimatorEventData::MakeSureEventList(int stateHash) {
    if (!GetEventList(stateHash)) m_stateEventDir[stateHash] = std::make_shared<EventList>();
}

bool AnimatorEventData::AddEvent(int stateHash, const EventPtr& event) {
    if (!event) return false;

    MakeSureEventList(stateHash);
    GetEventList(stateHash)->push_back(event);
    return true;
}

// Compares pointers, so a clone with equal contents isn't removed. The state keeps its list even
// if that becomes empty.
bool AnimatorEventData::RemoveEvent(int stateHash, const EventPtr& event) {
    const ListPtr events = GetEventList(stateHash);
    return events && std::erase(*events, event) > 0;
}

void AnimatorEventData::Remove(int stateHash) { m_stateEventDir.erase(stateHash); }

// Both states must have a list, or nothing changes. The list pointers are swapped, so a list
// fetched earlier now belongs to the other state.
bool AnimatorEventData::SwitchStateEvents(int hash1, int hash2) {
    ListPtr* first = m_stateEventDir.Find(hash1);
    ListPtr* second = m_stateEventDir.Find(hash2);
    if (!first || !second) return false;

    std::swap(*first, *second);
    return true;
}

static bool HasEqual(std::span<const AnimatorEventData::EventPtr> events, const AnimatorEventBase& event) {
    return std::ranges::any_of(events, [&](const auto& other) { return event.IsEquals(other.get()); });
}

// Changes `other` too, since its duplicates are erased from its own lists. Own events A, B and
// incoming B, C, C end as A, B, C, C here and C, C there: incoming events are compared with the
// own ones, not with each other.
bool AnimatorEventData::Combine(AnimatorEventData* other) {
    if (!other) return false;

    for (const auto& [state, incoming] : other->m_stateEventDir) {
        const ListPtr own = GetEventList(state);
        // The list itself is taken over, so both data share it from now on. Combining them again
        // then finds the same list, which must be skipped, or it would be appended to itself.
        if (!own) m_stateEventDir[state] = incoming;
        if (!own || own == incoming) continue;

        std::erase_if(*incoming, [&](const EventPtr& event) {
            if (!HasEqual(*own, *event)) return false;
            Logger::Info("remove same event: type:{0} name:{1} normal:{2}", event->type, event->name,
                         event->normalizedTime());
            return true;
        });
        own->insert(own->end(), incoming->begin(), incoming->end());
    }
    return true;
}

bool AnimatorEventData::RemoveSameEvents() {
    bool removedAny = false;
    for (const auto& [state, events] : m_stateEventDir) {
        // Going backwards keeps the first of equal events and leaves the indices still to be
        // visited valid: A, B, A, A loses index 3, then 2. The signed size makes an empty list
        // start at -1 and skip the loop.
        for (auto index = std::ssize(*events) - 1; index > 0; --index) {
            const EventPtr event = (*events)[index];
            if (!HasEqual(std::span(*events).first(index), *event)) continue;

            Log::Info(Text::Format("removesameevents: key={0} type={1} name={2} time={3} layer={4}", state, event->type,
                                   event->name, event->normalizedTime(), event->layer));
            events->erase(events->begin() + index);
            removedAny = true;
        }
    }
    return removedAny;
}

AnimatorEventData::Ptr AnimatorEventManager::Query(const std::string& name) {
    if (const auto known = m_animatorEventDirectory.Get(name)) return known;

    // Reads the file even if AnimatorEventData has it cached, and renews that entry. A failure
    // isn't stored, so the next query for the name tries again.
    const auto data = AnimatorEventData::Load(name, /*isReuseData=*/false);
    if (data) m_animatorEventDirectory[name] = data;
    return data;
}
