#pragma once
#include "core/SimpleDictionary.h"
#include "engine/scene/SceneObject.h"

namespace Engine {
class UiRect;
}

namespace Game {
class Pool;

// Speech bubbles that follow objects of the scene, one for each object.
class FightPop : public Engine::Component {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    static inline Engine::Ref<FightPop> ins;

    // Shows a bubble `offset` metres above an object for `time` seconds, unless it has one. Opens the panel if need be.
    static void ShowPopInfo(const ObjectPtr& obj, const std::string& msg, float offset, float time);
    static void RemovePop(const ObjectPtr& obj);
    static void RemovePop(int id); // the instance id of the object

    static Engine::Vec2 GetAnchor(const Engine::Ref<Engine::UiRect>& anchor, Engine::Vec3 world, Engine::Vec3 up);

    void Created() override;
    void LateFrame() override;
    void Destroyed() override;

    Engine::Ref<Engine::UiRect> anchorPop;
    ObjectPtr popInfoTemplate;

    DESCRIBE_CLASS(FightPop, (Engine::Component)) {
        MEMBERS(FightPop, ins, ShowPopInfo, GetAnchor, anchorPop, popInfoTemplate)
        d.Member("RemovePop", Engine::Overload<void(const ObjectPtr&)>(&FightPop::RemovePop));
        d.Member("RemovePop", Engine::Overload<void(int)>(&FightPop::RemovePop));
    }

  private:
    struct PopInfo {
        Engine::Ref<Engine::UiRect> anchor; // the bubble
        ObjectPtr transFrom;
        float heightOffset = 0;
        float showTime = 0;
        float elapesTime = 0;
    };

    Engine::Ref<Pool> poolPop;
    SimpleDictionary<int, PopInfo> pops; // by the instance id of the object
    std::vector<int> removeIds;
};
} // namespace Game
