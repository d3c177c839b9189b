#pragma once
#include "engine/animation/Skeleton2D.h"

namespace Engine {
class Renderer;
}

namespace Game {
// Effects that hang on the bones of a girl who is drawn with a flat skeleton. Authored on her prefab.
class Live2DEffectControl : public Engine::Component {
  public:
    struct EffectData {
        std::string bornName; // the bone
        std::string effectPath;
        Engine::Vec3 deviation; // from the bone
        float scale = 1;
        DESCRIBE(EffectData, (), bornName, effectPath, deviation, scale)
    };

    std::vector<EffectData> effects;

    DESCRIBE(Live2DEffectControl, (Engine::Component), effects)
};

// A girl who is drawn with a flat skeleton instead of a Live2D body.
class Live2DAnimation : public Engine::Component {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    Engine::Ref<Engine::Skeleton2D> skeleton; // the first one below; may be missing
    int order = 0;                            // takes effect in the next frame

    bool loop() const { return !skeleton || skeleton->Loops(); }

    void SetLoop(bool value);

    void Play(const std::string& animationName);
    // Calls back at every end of an animation from now on, and doesn't change it.
    void Play(const std::string& animationName, const Engine::Callback<void()>& endCall);
    void SetOrder(int n);
    Engine::Vec3 GetSocketPosition(const std::string& boneName);
    void SetEffectActive(const std::string& bornName, bool act);
    void EffectInit(const std::vector<Live2DEffectControl::EffectData>& effects);
    void UpdateEffectPos();

    void Created() override;
    void Frame() override;

  private:
    ObjectPtr BoneNamed(const std::string& name);

    int _order = 0;
    std::vector<std::pair<Engine::Ref<Engine::Renderer>, int>> spLayers; // sprites beside the skeleton, and their order
    std::map<std::string, ObjectPtr> boneCache;
    std::map<std::string, std::vector<ObjectPtr>> effectMap; // holders by bone

    DESCRIBE_CLASS(Live2DAnimation, (Engine::Component)) {
        MEMBERS(Live2DAnimation, order, SetOrder, GetSocketPosition, SetEffectActive, EffectInit, UpdateEffectPos)
        d.Member("skeleton", &Live2DAnimation::skeleton, Engine::NotSaved);
        d.Property("loop", &Live2DAnimation::loop, &Live2DAnimation::SetLoop);
        d.Member("Play", Engine::Overload<void(const std::string&)>(&Live2DAnimation::Play));
        d.Member("Play",
                 Engine::Overload<void(const std::string&, const Engine::Callback<void()>&)>(&Live2DAnimation::Play));
    }
};
} // namespace Game
