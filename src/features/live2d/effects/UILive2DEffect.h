#pragma once
#include "engine/scene/Component.h"
#include "engine/tween/Tween.h"
#include "features/live2d/config/Live2DRecords.h"
#include <unordered_map>

namespace Engine {
class Canvas;
class MeshRenderer;
class UiRect;
} // namespace Engine

namespace Game {
class Live2DInterface;
class Live2DModel;
class Pool;

// The particle effects of the girls: sparkles, marks, plates with a text. They lie over the models in one canvas and
// follow them. Models of the same girl and suit share their effects.
class UILive2DEffect : public Engine::Component {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;
    using ModelPtr = Engine::Ref<Live2DModel>;
    using Effect = std::shared_ptr<Live2D::Effets>;

    static inline Engine::Ref<UILive2DEffect> Ins; // made by the first effect

    // Shows an effect for its DisappearTime.
    static void ShowEffect(const std::shared_ptr<Live2DInterface>& model, int id);
    static void ShowTextEffect(const std::shared_ptr<Live2DInterface>& model, int id, const std::string& text,
                               bool destroy);
    // Without `destroy`, it stays until it is hidden, and then shrinks for that time.
    static void Show(const ModelPtr& model, const Effect& record, const std::string& text, bool destroy);
    static void Hide(const ModelPtr& model);
    static void Hide(const ModelPtr& model, const Effect& record);
    static void SetLayer(int n); // the sorting order of all

    void Created() override;
    void LateFrame() override;
    void Destroyed() override;

  private:
    struct Info {
        int girlId = 0;
        int suitId = 0;
        ModelPtr model;
        Effect effect;
        ObjectPtr instance;
        Engine::Ref<Engine::UiRect> item; // holds the instance
        ObjectPtr Bone;                   // what it follows; else the model's place
        Engine::Ref<Engine::MeshRenderer> renderer;
        float disappear = 0; // seconds in which it shrinks when it is hidden
        bool isLeaving = false;

        bool IsOf(const Live2DModel& other, const Live2D::Effets* record) const;
    };

    void ShowModelEffect(const ModelPtr& model, const Effect& record, const std::string& text, bool destroy);
    void HideModel(const Live2DModel& model, const Live2D::Effets* record);
    void Free(const ObjectPtr& instance);
    void FindAnchor(Info& info) const;
    void Follow(const Info& info) const;
    void Place(const Info& info, Engine::Vec3 worldPoint) const;
    void UpdateLayer(const ObjectPtr& instance, int baseOrder);
    static void WriteText(const std::string& text);

    static inline int layer = 0;
    static inline ObjectPtr textRenderer; // shows the text of all text effects

    std::vector<Info> effs;
    std::unordered_map<int, int> rendererLayers; // the sorting orders that the prefabs give, by the renderer's id
    Engine::Ref<Engine::UiRect> root;
    Engine::Ref<Engine::Canvas> canvas;
    Engine::Ref<Pool> pool; // of the items

    DESCRIBE_CLASS(UILive2DEffect, (Engine::Component)) {
        MEMBERS(UILive2DEffect, Ins, ShowEffect, SetLayer)
        d.Member("ShowTextEffect", &UILive2DEffect::ShowTextEffect, Engine::Defaults(true));
        d.Member("Show", &UILive2DEffect::Show, Engine::Defaults(std::string(), false));
        d.Member("Hide", Engine::Overload<void(const ModelPtr&)>(&UILive2DEffect::Hide));
        d.Member("Hide", Engine::Overload<void(const ModelPtr&, const Effect&)>(&UILive2DEffect::Hide));
    }
};
} // namespace Game
