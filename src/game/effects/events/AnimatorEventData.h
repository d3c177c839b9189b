#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/io/Bytes.h"
#include "engine/routine/Callback.h"
#include "engine/scene/Component.h"
#include "game/effects/events/AnimatorEventBase.h"

// The events of one animator controller, by state. They stand in "Setting/AnimatorEvent/NAME.bytes", the Base64 text of
// an object graph that the authoring tool writes, or else in "NAME.json", which people can write:
//
//     {"Base Layer.attack": [
//        {"type": "Msg", "time": 0.1, "msgFunction": "AnimatorNotifyFiring", "msgParams": "0"},
//        {"type": "Effect", "time": 0.1, "prefabFilePath": "Particle/MuzzleFlash", "bornSlotName": "FX_muzzle"}]}
//
// A key is the full path of a state. "type" is an EventType, "time" runs from 0 to 1 over the state, and all other
// members are fields of the event's class. Whichever loader reads a file prepares its events. A damaged file is logged
// and counts as missing.
class AnimatorEventData {
  public:
    using Ptr = std::shared_ptr<AnimatorEventData>;
    using EventPtr = std::shared_ptr<AnimatorEventBase>;
    using EventList = std::vector<EventPtr>;
    using ListPtr = std::shared_ptr<EventList>;

    static constexpr std::string_view ms_databasePath = "/Setting/AnimatorEvent";
    static constexpr std::string_view ms_fileSuffix = "bytes";

    // Returns the data of a controller, from the cache if `isReuseData` allows; logs and returns null without a file.
    static Ptr Load(const std::string& name, bool isReuseData);

    // Like Load, but silent about a missing file. It calls back before it returns, with the data and whether the file
    // had to be read.
    static void LoadAsync(const std::string& name, const Engine::Callback<void(Ptr, bool)>& completed,
                          bool isReuseData);

    // Reads several files anew, and calls back with those that exist.
    static void LoadEventDatas(const std::vector<std::string>& names,
                               const Engine::Callback<void(std::vector<Ptr>)>& completed);
    static void ClearEventDatas();

    // Writes a file for the authoring tool, below the writable folder. Returns false for a name that leads out of it.
    static bool Save(const std::string& name, const AnimatorEventData& data, bool isRefreshAsset);
    static Engine::Bytes SerializeToBinary(const AnimatorEventData& data);

    // Returns a prepared copy that shares nothing with the event.
    static EventPtr CloneEvent(const AnimatorEventBase& event);

    static std::string GetAnimatorEventPath();
    static std::string _GetDataFilePath(const std::string& name);

    // Returns the state's own list, or null.
    ListPtr GetEventList(int stateHash) const;

    // Returns a new list of the state's events on that layer, or null if the state has no list.
    ListPtr GetEventList(int stateHash, int layerIndex) const;

    void MakeSureEventList(int stateHash);
    bool AddEvent(int stateHash, const EventPtr& event);
    bool RemoveEvent(int stateHash, const EventPtr& event);
    void Remove(int stateHash);

    // Swaps the lists of two states. Returns false if one of them has none.
    bool SwitchStateEvents(int hash1, int hash2);

    // Adds the other's events, and removes those from it that this one has already. Returns false for null.
    bool Combine(AnimatorEventData* other);

    // Keeps the first of equal events in each list. Returns true if any went.
    bool RemoveSameEvents();

    Engine::OrderedMap<int, ListPtr> m_stateEventDir; // by the hash of the state's full path

    DESCRIBE_CLASS(AnimatorEventData, ()) {
        using Self = AnimatorEventData;
        MEMBERS(Self, m_stateEventDir, Load, LoadAsync, LoadEventDatas, ClearEventDatas, Save, SerializeToBinary,
                CloneEvent, GetAnimatorEventPath, _GetDataFilePath, MakeSureEventList, AddEvent, RemoveEvent, Remove,
                SwitchStateEvents, Combine, RemoveSameEvents)
        d.Member("GetEventList", Engine::Overload<ListPtr(int) const>(&Self::GetEventList));
        d.Member("GetEventList", Engine::Overload<ListPtr(int, int) const>(&Self::GetEventList));
    }

  private:
    static Ptr Cached(const std::string& name, bool isReuseData);
    static Ptr ReadAndCache(const std::string& name);

    static Engine::OrderedMap<std::string, Ptr> animatorEventDataDir;
};

// Keeps event data for as long as its scene lasts, apart from the shared cache.
class AnimatorEventManager : public Engine::Component {
  public:
    static Engine::Ref<AnimatorEventManager> Instance() { return ms_instance; }

    // Returns the data of a controller, read once, or null.
    AnimatorEventData::Ptr Query(const std::string& name);

    void Created() override { ms_instance = this; }

    DESCRIBE_CLASS(AnimatorEventManager, (Engine::Component)) {
        MEMBERS(AnimatorEventManager, Query)
        d.Property("Instance", &AnimatorEventManager::Instance);
    }

  private:
    static inline Engine::Ref<AnimatorEventManager> ms_instance;

    Engine::OrderedMap<std::string, AnimatorEventData::Ptr> m_animatorEventDirectory;
};
