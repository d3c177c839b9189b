#pragma once
#include "engine/scene/Component.h"

namespace Game {
// Gives a sorting order to a canvas on its object, or to every renderer on and below it.
class UIDepth : public Engine::Component {
  public:
    int order = 0;
    bool isUI = true;             // the order is a canvas's; else the renderers'
    bool overrideSorting = false; // of the canvas
    bool NeedUpdate = false;      // applies the fields in the next frame

    void SetOrder(int value);
    void SetOrder(int value, bool ui, bool overrides);
    void UpdateOrder();

    // Runs at each activation, and at the first frame.
    virtual void OnStart() { UpdateOrder(); }

    void Enabled() override { OnStart(); }

    void Started() override { OnStart(); }

    void Frame() override;

    DESCRIBE_CLASS(UIDepth, (Engine::Component)) {
        MEMBERS(UIDepth, order, isUI, overrideSorting, NeedUpdate, UpdateOrder, OnStart)
        d.Member("SetOrder", Engine::Overload<void(int)>(&UIDepth::SetOrder));
        d.Member("SetOrder", Engine::Overload<void(int, bool, bool)>(&UIDepth::SetOrder));
    }
};

// Shows an effect of GSetting/GPrefabs.txt below its object, at a sorting order.
class UI_Effect : public UIDepth {
  public:
    int effectId = 0;
    Engine::Ref<Engine::SceneObject> eff; // is created unless it is authored

    void OnStart() override;

    DESCRIBE(UI_Effect, (UIDepth), effectId, eff)
};

// Puts its object on a layer and raises its renderers' sorting order.
class SetLayers : public Engine::Component {
  public:
    std::string prefabLayer;
    int prefabAddOrderLayer = 0; // is added twice: at the first activation and at the first frame
    bool isContainChild = true;

    void SetThisLayer();
    void SetOrderLayer();

    void Enabled() override;
    void Started() override;

  private:
    bool wasEnabled = false;

    DESCRIBE(SetLayers, (Engine::Component), prefabLayer, prefabAddOrderLayer, isContainChild, SetThisLayer,
             SetOrderLayer)
};
} // namespace Game
