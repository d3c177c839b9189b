#pragma once
#include "engine/containers/OrderedMap.h"
#include "features/live2d/effects/Live2DEffectBase.h"

namespace Engine {
class Live2DRenderer;
class Material;
} // namespace Engine

namespace Game {
// Gives some drawables a material of their own, and runs its "_Progress" from 0 to 1 during a part of a motion. They
// keep the material.
class Live2DShaderEffect : public Live2DEffectBase {
  public:
    void BeginPlay(const std::optional<Live2D::NextMotionCfg>& next) override;
    void NotifyPlayTime(float time) override;

    void EndPlay() override { EndAllPlay(); }

    void Reload() override;
    void EndAllPlay();

    void Disabled() override { EndAllPlay(); }

  private:
    // What a row acts on. It is looked up once.
    struct Target {
        std::vector<Engine::Ref<Engine::Live2DRenderer>> renderers;
        Engine::Ref<Engine::Material> material; // a copy; null when it can't be loaded

        void Show(bool isShown) const;
    };

    Target Find(const Live2D::ShaderEffect& row) const;
    template <class Call>
    void ForEachTarget(const Call& call);

    std::shared_ptr<Live2D::MotionCfg> cfg;
    Engine::OrderedMap<int, Target> targets; // by the row's id

    DESCRIBE(Live2DShaderEffect, (Live2DEffectBase), EndAllPlay)
};
} // namespace Game
