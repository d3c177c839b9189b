#pragma once
#include "engine/scene/Component.h"
#include "features/live2d/config/Live2DMotionCfg.h"
#include <optional>

namespace Game {
// Something that follows a model's motions. For each change of motion she calls EndPlay, starts the next one and calls
// BeginPlay; in between, NotifyPlayTime comes in every frame.
class Live2DEffectBase : public Engine::Component {
  public:
    // Nothing comes when she appears, and for a motion that isn't made for her suit.
    virtual void BeginPlay(const std::optional<Live2D::NextMotionCfg>& cfg) {}

    virtual void NotifyPlayTime(float time) {} // share of the motion

    virtual void EndPlay() {}

    virtual void Reload() {} // the tables have changed

    DESCRIBE(Live2DEffectBase, (Engine::Component), NotifyPlayTime, EndPlay, Reload)
};

// An effect with a row of a table for some parts of the motion, of which one acts at a time: the first whose part holds
// the present moment.
template <class Row>
class Live2DRowEffect : public Live2DEffectBase {
  public:
    using RowPtr = std::shared_ptr<Row>;
    using Rows = std::vector<RowPtr> Live2D::MotionCfg::*;

    void BeginPlay(const std::optional<Live2D::NextMotionCfg>& next) override {
        const bool has = next && next->motion && !((*next->motion).*rows).empty();
        cfg = has ? next->motion : nullptr;
    }

    void NotifyPlayTime(float time) override {
        if (cfg) Show(Live2D::FirstAt((*cfg).*rows, time));
    }

    void EndPlay() override { Show(nullptr); }

    void Reload() override {
        Show(nullptr);
        cfg = nullptr;
    }

    void Disabled() override { Reload(); }

  protected:
    explicit Live2DRowEffect(Rows ofMotion) : rows(ofMotion) {}

    virtual void Begin(const Row& row) = 0;
    virtual void End(const Row& row) = 0;

    RowPtr shown;

  private:
    void Show(const RowPtr& row) {
        if (row == shown) return;
        const RowPtr previous = std::exchange(shown, row);
        if (previous) End(*previous);
        if (row) Begin(*row);
    }

    Rows rows;
    std::shared_ptr<Live2D::MotionCfg> cfg;
};
} // namespace Game
