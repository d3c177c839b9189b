#pragma once
#include "engine/scene/Component.h"
#include <memory>
#include <string>

namespace Game {
class Live2DAnimation;
class Live2DInterface;

// Shows a girl in a scene of its own, below an object of that scene. As the sub-model of another girl it plays along
// with her motions.
class ShowConcertModel : public Engine::Component {
  public:
    int GirlId = 0;
    int SuitId = 0;
    std::string DisableAnimation, EnableAnimation; // for the scripts
    int Order = 0;                                 // the sorting order
    float Scale = 1;
    Engine::Ref<Engine::SceneObject> ModelRoot;
    std::shared_ptr<Live2DInterface> live2d;
    Engine::Ref<Live2DAnimation> spine; // instead, for a suit with a flat skeleton
    bool AutoLoad = false;
    std::string DefaultAnimation;

    void Load();
    void Play(const std::string& name);
    void SetOrder(int order);
    void SetScale(float scale);
    void ResetLocalPosition();
    void ResetLocalScale();
    void SetShow(bool active);

    void Created() override;

  private:
    void LoadSpine();
    void LoadLive2D();
    bool IsSpineBroken() const;

    DESCRIBE_CLASS(ShowConcertModel, (Engine::Component)) {
        MEMBERS(ShowConcertModel, GirlId, SuitId, DisableAnimation, EnableAnimation, Order, Scale, ModelRoot, AutoLoad,
                DefaultAnimation, Load, Play, SetOrder, SetScale, ResetLocalPosition, ResetLocalScale, SetShow)
        d.Member("live2d", &ShowConcertModel::live2d, Engine::NotSaved);
        d.Member("spine", &ShowConcertModel::spine, Engine::NotSaved);
    }
};
} // namespace Game
