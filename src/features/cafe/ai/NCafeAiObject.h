#pragma once
#include "engine/scene/SceneObject.h"
#include "features/cafe/frame/NCafeTypes.h"
#include "game/effects/events/AnimatedFigure.h"
#include <vector>

namespace Game {
class NCafeItem;

// An actor of the cafe: whatever the think loop (NCafeAIController) knows by its guid.
class NCafeAiObject : public AnimatedFigure {
  public:
    std::uint32_t Guid = 0;      // unique among the living actors
    int Id = 0;                  // within its kind: a girl's id, a customer's or a piece's template id
    std::uint64_t EventTime = 0; // server time at which it last began to take part in an event

    // For scripts and the actions of the state machines.
    std::shared_ptr<NCafeItem> InteractiveItem; // the furniture that it uses
    Engine::Ref<Engine::SceneObject> currParent;

    virtual NCafeAIType Type() const { return type; }

    void SetType(NCafeAIType value) { type = value; }

    // The area that it belongs to.
    NCafeAreaType RealArea() const { return area; }

    void SetRealArea(NCafeAreaType value) { area = value; }

    // The same, but while the cafe is being decorated, the area's variant for that.
    NCafeAreaType Area() const;

    // In how many unfinished events it takes part; never below 0.
    int BusyValue() const { return busyvalue; }

    void SetBusyValue(int value) { busyvalue = value > 0 ? value : 0; }

    virtual void DoAction(const std::string& action) {}

    virtual void AiThink() {} // its action is done: it may think again

    virtual void OnObjectDestroy() {} // the think loop has let go of it

    void CancelEvent(const std::string& action); // all that it has launched, or is the first target of

    // Props that scripts hang on girls, by the girl's guid or id. An actor's props go with it.
    static void AttachItem(const std::string& girlId, const std::string& name);
    static void RemoveAttach(const std::string& type);
    static void RemoveAttach(std::uint32_t girlId);
    static bool HasAttach(std::uint32_t guid);

    DESCRIBE_CLASS(NCafeAiObject, (Engine::Component)) {
        MEMBERS(NCafeAiObject, Guid, Id, EventTime, InteractiveItem, currParent, DoAction, AiThink, OnObjectDestroy,
                CancelEvent, HasAttach)
        d.Property("Type", &NCafeAiObject::Type, &NCafeAiObject::SetType);
        d.Property("RealArea", &NCafeAiObject::RealArea, &NCafeAiObject::SetRealArea);
        d.Property("Area", &NCafeAiObject::Area, &NCafeAiObject::SetRealArea);
        d.Property("BusyValue", &NCafeAiObject::BusyValue, &NCafeAiObject::SetBusyValue);
        d.Member("AttachItem", &NCafeAiObject::AttachItem);
        d.Member("RemoveAttach", Engine::Overload<void(std::uint32_t)>(&NCafeAiObject::RemoveAttach));
        d.Member("RemoveAttach", Engine::Overload<void(const std::string&)>(&NCafeAiObject::RemoveAttach));
    }

  private:
    struct SharedAttach {
        std::uint32_t owner;
        std::string name;
        Engine::Ref<Engine::SceneObject> object;
    };

    static void RemoveAttachs(auto isWanted);

    static inline std::vector<SharedAttach> sharedAttachs;

    NCafeAIType type = NCafeAIType::None;
    NCafeAreaType area = NCafeAreaType::Player;
    int busyvalue = 0;
};
} // namespace Game
