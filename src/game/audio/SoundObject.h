#pragma once
#include "core/SimpleDictionary.h"
#include "engine/routine/Callback.h"
#include "engine/scene/Component.h"
#include <deque>
#include <memory>
#include <string>
#include <vector>

namespace Game {
class SoundObjectFollow;

// The pool that gives each posted sound a record and a scene object to play on. All sounds of one target share one
// object, which follows that target. Both are reused first in, first out.
class SoundObject {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;
    using BankRelease = Engine::Callback<void(std::string_view bankName)>;

    // One posted sound.
    struct Element {
        int index = 0; // new at each take
        int hash = 0;  // the instance id of its target; 0 for none
        ObjectPtr obj;
        Engine::Ref<SoundObjectFollow> follow;
        std::string eventName;
        std::string bankName; // on which it holds a reference; empty when it holds none
        std::uint32_t playingID = 0;
        float createTime = 0; // game time
        bool isPosted = false;
        bool hasDoppler = false;

        // Records the post, also a failed one.
        void Start(std::uint32_t paramPlayingID);
    };

    using ElementPtr = std::shared_ptr<Element>;
    using TargetGone = Engine::Callback<void(const Element&)>;

    // The scene objects.
    class AwObject {
      public:
        // Returns the active object of a target, which it shares if the target has one already.
        ObjectPtr GetIdle(int hash);
        void pushToIdle(int hash, const ObjectPtr& obj);
        void removeRedundancyObject(int idleAudioMaxCount);

      private:
        struct Shared {
            ObjectPtr object;
            int users = 0;
        };

        ObjectPtr TakeUnused();

        std::deque<ObjectPtr> idleObjects;
        SimpleDictionary<int, Shared> dicFollow; // by target
        ObjectPtr soundObjParent;
        int createSONum = 0;
    };

    // The callback gets the bank of each element that is released.
    explicit SoundObject(BankRelease paramCallDelayUnload) : callDelayUnload(std::move(paramCallDelayUnload)) {}

    // Takes an element for a target, or for none.
    ElementPtr GetIdle(const ObjectPtr& objFollow);
    // Lets an element's object follow a target, and calls back once when that is hidden or destroyed.
    static void UpdateFollow(const ElementPtr& element, const ObjectPtr& target, TargetGone callbackWhenNullTarget);

    // Releases the elements whose sound has ended, and those that were taken long ago and never posted.
    void RemoveInvalidBusy();
    // Both release an element; they don't stop its sound.
    void Stop(int index);
    void StopByPlayingID(std::uint32_t playingID);

    const std::vector<ElementPtr>& GetBusys() const { return busyAudios; }

    // Both return null if there is none.
    ElementPtr GetBusy(int index) const;
    ElementPtr GetBusyByPlayingID(std::uint32_t playingID) const;

    static void AddDoppler(Element& element, float speedOfSound, float dopplerFactor, float emitterFactor,
                           float listenerFactor);
    static void RemoveDoppler(Element& element);

    // Destroys the idle objects beyond a number.
    void removeRedundancyObject(int idleAudioMaxCount) { awObject.removeRedundancyObject(idleAudioMaxCount); }

  private:
    void Release(ElementPtr element);

    BankRelease callDelayUnload;
    AwObject awObject;
    std::vector<ElementPtr> busyAudios; // in the order taken
    std::deque<ElementPtr> idleAudios;
    float removeInvalidBusyTime = 0; // game time of the last sweep
    int incrementIndex = 1;
};

// Keeps a sound object at its target.
class SoundObjectFollow : public Engine::Component {
  public:
    void Set(const Engine::Ref<Engine::SceneObject>& follow, SoundObject::TargetGone callWhenNull,
             const SoundObject::ElementPtr& element);

    void RemoveParam(const SoundObject::ElementPtr& element) { std::erase(paramCallbacks, element); }

    void Frame() override;

    void Disabled() override { paramCallbacks.clear(); }

  private:
    void Follow();

    Engine::Ref<Engine::SceneObject> target;
    SoundObject::TargetGone callbackWhenNullTarget;
    std::vector<SoundObject::ElementPtr> paramCallbacks; // the sounds on this object

    DESCRIBE(SoundObjectFollow, (Engine::Component))
};
} // namespace Game
