#pragma once
#include "engine/render/Camera.h"
#include "features/story/script/Command.h"

namespace Engine {
class RenderTexture;
class Type;
} // namespace Engine

namespace Game::Cartoon {
// A screen with a camera of its own. Objects of a comic move here for as long as an effect shall touch only them.
class UI_CartoonEffectBase : public Engine::Component {
  public:
    Engine::Ref<Engine::Camera> effectCamera;

    virtual std::string GetLayerName() const { return "Default"; }

    // Girls stay where they are and only change their layer.
    void AttachObject(const ObjectPtr& object);
    // Returns everything to the comic's root.
    void BackObjects(const ObjectPtr& oRoot);
    void EnableCamera(bool enable) const;
    void ShowObjects(bool show) const;
    // Switches the camera off, returns the objects, and ends the effects on the front layer's camera.
    virtual void EffectEnd(const ObjectPtr& oRoot);

    void Created() override;

  protected:
    void TakeLayer() const;

    ObjectPtr selfRt;
    Objects live2dObjs;

    DESCRIBE(UI_CartoonEffectBase, (Engine::Component), effectCamera)
};

// In front of the comic.
class UI_CartoonEffect : public UI_CartoonEffectBase {
  public:
    static inline Engine::Ref<UI_CartoonEffect> Ins;

    std::string GetLayerName() const override { return "Effect"; }

    void Created() override;

    DESCRIBE(UI_CartoonEffect, (UI_CartoonEffectBase), Ins)
};

// Behind it. Its picture can be shown on an image of the comic.
class UI_CartoonEffectBack : public UI_CartoonEffectBase {
  public:
    DEFINE_NESTED_ENUM(RenderMode, int, Normal, Image)

    static inline Engine::Ref<UI_CartoonEffectBack> Ins;

    std::string GetLayerName() const override { return "back"; }

    void SetRenderMode(RenderMode mode) const;
    void CreateImageObject(int order);
    void EffectEnd(const ObjectPtr& oRoot) override;

    void Created() override;
    void Destroyed() override;

  private:
    ObjectPtr _imgObj;
    Engine::Ref<Engine::RenderTexture> renderTexture;

    DESCRIBE(UI_CartoonEffectBack, (UI_CartoonEffectBase), Ins, SetRenderMode, CreateImageObject)
};
} // namespace Game::Cartoon
