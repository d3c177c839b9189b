#pragma once
#include "engine/math/Curve.h"
#include "engine/routine/Callback.h"
#include "engine/scene/SceneObject.h"
#include <optional>

namespace Engine {
class Graphic;
class Renderer;
} // namespace Engine

namespace Game {
// Moves and fades one card of the roguelike's choice. A new operation replaces the callback of a running one; with
// `Complate` a move ends at once.
class UI_RoguelikeCardAnim : public Engine::Component {
  public:
    using Action = Engine::Callback<void()>;

    Engine::Curve curve = Engine::Curve::Ease();            // a move's progress over the share of its time
    std::vector<Engine::Ref<Engine::SceneObject>> startPos; // one is drawn for each flight in or out
    Engine::Ref<Engine::SceneObject> centerPos;
    std::vector<Engine::Ref<Engine::Renderer>> renders;
    std::vector<Engine::Ref<Engine::Graphic>> uiGraphic;
    std::string alphaName = "_Alpha"; // in the renderers' materials
    float inTime = 0;                 // seconds of a move
    // A click swells the card to this scale while it fades.
    float scale = 0;
    float bigTime = 0;
    float fadeTime = 0;
    // Each starts its flight in the next frame.
    bool isTestIn = false;
    bool isTestOut = false;

    void PlayIn(const Action& callBack, bool Complate);
    void PlayOut(const Action& callBack, bool Complate);
    void MoveToCenter(const Action& callBack, bool Complate);
    void ClickCard(const Action& callBack, bool Complate);
    // Takes the present pose as the resting one, the first time only.
    void Init();
    void Reset() const;
    void SetRenderAlpha(float a) const;
    void UpdateClick();

    void Frame() override;
    void Disabled() override;

  private:
    struct Look {
        Engine::Vec3 position;
        Engine::Rotation rotation;
        float alpha = 1;
    };

    void Prepare(const Action& callBack);
    Look DrawOutside() const;
    void BeginMove(const Look& from, const Look& to, bool complete);
    void UpdateMove();
    void EndMove();
    void Show(const Look& look) const;

    std::optional<Look> resting;
    Look curStart;
    Look curEnd;
    bool isPlaying = false;
    bool isClick = false;
    float elapesTime = 0; // of the move or the click
    Action fnCallBack;

    DESCRIBE_CLASS(UI_RoguelikeCardAnim, (Engine::Component)) {
        MEMBERS(UI_RoguelikeCardAnim, curve, startPos, centerPos, renders, uiGraphic, alphaName, inTime, scale, bigTime,
                fadeTime, isTestIn, isTestOut)
        MEMBERS(UI_RoguelikeCardAnim, PlayIn, PlayOut, MoveToCenter, ClickCard, Init, Reset, SetRenderAlpha,
                UpdateClick)
    }
};
} // namespace Game
