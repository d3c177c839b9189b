#pragma once
#include "engine/math/Vec.h"
#include "engine/scene/Component.h"
#include <map>

namespace Game {
class Pool;

// Outside fights, leaves a burst where a finger goes down and a trail behind a moving one. It is a part of the message
// layer, and so above all other UI.
class ScreenPointerEffect : public Engine::Component {
  public:
    // The holders of the two effects, which become the prefabs of two pools.
    Engine::Ref<Engine::SceneObject> tplDown;
    Engine::Ref<Engine::SceneObject> tplDrag;

    static void Initialize();
    // Shows one burst at a point of the screen, for a click that code has made.
    static void ShowEff(Engine::Vec2 screenPos);

    void Created() override;
    void Frame() override;

  private:
    struct TouchInfo {
        Engine::Ref<Engine::SceneObject> pointerEff;
        Engine::Ref<Engine::SceneObject> dragEff;
        float startTime = 0; // game time of the burst
    };

    Engine::Ref<Pool> CreatePool(const std::string& name, const Engine::Ref<Engine::SceneObject>& holder,
                                 std::string_view path);
    void ShowBurst(TouchInfo& info, Engine::Vec2 screenPos);
    void Place(const Engine::Ref<Engine::SceneObject>& effect, Engine::Vec2 screenPos) const;
    void Free(TouchInfo& info);

    static inline Engine::Ref<ScreenPointerEffect> ins;
    std::map<int, TouchInfo> lstTouch; // by finger
    Engine::Ref<Pool> poolDown;
    Engine::Ref<Pool> poolDrag;

    DESCRIBE(ScreenPointerEffect, (Engine::Component), tplDown, tplDrag, Initialize, ShowEff)
};
} // namespace Game
