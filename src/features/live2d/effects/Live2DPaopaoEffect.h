#pragma once
#include "features/live2d/effects/Live2DEffectBase.h"

namespace Game {
// Bubbles that invite the player to touch a girl. She shows them in turn while she goes through her idle motions.
class Live2DPaopaoEffect : public Live2DEffectBase {
  public:
    // The bubble that shows now, or showed last.
    struct PaopaoEffet : Live2D::Effets {
        std::shared_ptr<Live2D::Paopao> Cfg;
        int Index = 0;      // in the row
        float HideTime = 0; // real time; 0 once it is hidden
        float NextShowTime = 0;
        DESCRIBE(PaopaoEffet, (Live2D::Effets), Cfg, Index, HideTime, NextShowTime)
    };

    void BeginPlay(const std::optional<Live2D::NextMotionCfg>& next) override;
    void LateFrame() override;

    void NewPaopao();
    // Returns true, with all bubbles hidden, when she may show none.
    bool CheckAndDeletePaopao();

  private:
    void ShowNext(int index);
    void HideShown();

    bool isInLoop = false;
    std::shared_ptr<PaopaoEffet> paopao;
    int nOldMode = -1; // the mood for which it was made

    DESCRIBE(Live2DPaopaoEffect, (Live2DEffectBase), NewPaopao, CheckAndDeletePaopao)
};
} // namespace Game
