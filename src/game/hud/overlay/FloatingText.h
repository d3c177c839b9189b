#pragma once
#include "engine/ui/Graphic.h"
#include "game/hud/overlay/HUD.h"

namespace Engine {
class CanvasGroup;
class HorizontalLayout;
class Image;
class UiText;
} // namespace Engine

namespace Game {
class TextOutline;

// While enabled, colours a graphic from top to bottom in place of its own colour.
class TextGradient : public Engine::MeshModifier {
  public:
    void ModifyMesh(Engine::UiMesh& mesh) override;

    UI_SETTING(Engine::Color32, TopColor, topColor, 255, 255, 255)
    UI_SETTING(Engine::Color32, BottomColor, bottomColor, 0, 0, 0)

    DESCRIBE_CLASS(TextGradient, (Engine::MeshModifier)) {
        DESCRIBE_SETTING(TextGradient, TopColor, topColor)
        DESCRIBE_SETTING(TextGradient, BottomColor, bottomColor)
    }
};

// One floating text, bound for good to an object of the pool. Its parts are hidden by moving them out of sight, which
// is cheaper than switching them off.
class HUD::SFloatInfo {
  public:
    // One label. Gradient, shadow, outline and picture are optional.
    struct TextInfo {
        void Init(const Engine::Ref<Engine::UiText>& text, const Engine::Ref<Engine::Image>& image);
        void SetStyle(const CurveStyle& style) const;
        void SetActive(bool show);

        // Shows the label with a text, or hides it for an empty one.
        void Write(std::string_view text);

        // Fades the label with its effects.
        void UpdateTextEffectAlpha(float alpha) const;

        Engine::Ref<Engine::UiRect> rectTrans;
        Engine::Ref<Engine::UiText> hint;
        Engine::Ref<TextGradient> gradient;
        Engine::Ref<Engine::CanvasGroup> group;
        Engine::Ref<Engine::Shadow> shadow;
        Engine::Ref<TextOutline> outline;
        Engine::Ref<Engine::Image> skillImage;
        bool isShown = true;
    };

    void InitText(const ObjectPtr& root);

    // Takes a label from the pool for each character of a message that comes character by character.
    void AllocSingleNum(std::string_view msg, Pool& pool);

    // Starts the text anew. The message HUD::missEffPath shows that effect and no text.
    void SetStyle(const StylePtr& newStyle, std::string_view msg);
    void SetMsg(std::string_view msg);
    void SetAnchorActive(bool show) const;
    void SetSingleListActive(bool show) const;

    // Applies the curves of alpha and scale at the present age. Returns false while there is nothing to show yet.
    bool Animate();

    // Returns how far the text is from its origin at the present age, in canvas units.
    Engine::Vec2 Offset() const;

    // Hides the text and gives its effect and its characters' labels back.
    void Release(Pool& singlesPool);

    TextInfo first;
    TextInfo other; // what follows an enlarged first character
    TextInfo middle;
    ObjectPtr singleList; // may be null
    std::vector<TextInfo> singles;
    Engine::Ref<Engine::HorizontalLayout> horizontalLayout;
    Engine::Ref<Engine::UiRect> anchor;
    ObjectPtr effect;

    StylePtr style;
    Engine::Vec2 start; // random offset
    float time = 0;     // seconds shown
    int updateCount = 0;
    float sizeScale = 1;

    ObjectPtr target;
    Engine::Vec3 from; // where the target was at the start
    float hight = 0;   // metres above the target
    bool isUI = false;

  private:
    float LifeShare() const { return time > 0 ? time / style->maxTime : 0; }

    void ShowEffect(const std::string& path);
    void AnimateCharacters();
    void AnimateWhole();
};
} // namespace Game
