#pragma once
#include "engine/ui/UiEvents.h"
#include "engine/ui/UiPart.h"
#include "game/ui/widgets/input/Pointers.h"

namespace Engine {
class Image;
class UiText;
} // namespace Engine

namespace Game {
class CharacterCard;

// The cell that shows a character card in lists. Every part is optional.
class UI_Card : public Engine::Component {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    Engine::Ref<Engine::Image> picture;
    Engine::Ref<Engine::Image> order;    // the frame of the rarity …
    Engine::Ref<Engine::Image> orderTop; // … and the second one
    Engine::Ref<Engine::Image> equip;    // the kind of weapon
    Engine::Ref<Engine::Image> natrue;   // the attribute
    Engine::Ref<Engine::UiText> level;
    Engine::Ref<Engine::UiText> limit; // the breakthrough
    ObjectPtr objTeam;
    ObjectPtr objLock;
    std::vector<ObjectPtr> stars;
    ObjectPtr starsObj; // their row
    ObjectPtr starsEff; // replaces the row on a card whose promise is fulfilled
    Engine::Ref<Engine::Image> breakBg;
    int MaxSkillLevel = 4;
    float nScaleEffstart = 0.7f; // of the rainbow on the stars of a card with all skills at their best

    void SetData(const std::shared_ptr<CharacterCard>& card) const;
    // Returns how many skill levels the card can still gain.
    int CanSkillUp(const std::shared_ptr<CharacterCard>& card) const;

  private:
    void ShowFrames(const CharacterCard& card) const;
    void ShowLevels(const CharacterCard& card) const;
    void ShowStars(const CharacterCard& card, bool hasRainbow) const;
    void SetEffStar(const ObjectPtr& star, bool show) const;

    DESCRIBE_CLASS(UI_Card, (Engine::Component)); // in the source
};

// The large picture of the screen "UI_CardMain". It follows a sideways drag; a long one asks the screen for the next
// card, a click for the details.
class CardMask : public Engine::UiPart,
                 public Engine::HandlesBeginDrag,
                 public Engine::HandlesDrag,
                 public Engine::HandlesEndDrag,
                 public Engine::HandlesClick {
  public:
    // The screen refuses a request with false.
    void SetChangeCard(bool value) { ChangeCard = value; }

    void OnBeginDrag(const PointerPtr&) override { IsDragging = true; }

    void OnDrag(const PointerPtr& data) override;
    void OnEndDrag(const PointerPtr& data) override;
    void OnPointerClick(const PointerPtr& data) override;

    void Started() override;
    void Frame() override;

    void Disabled() override { ForgetDrag(); }

  private:
    void ForgetDrag();

    Engine::Vec2 pos;   // its home
    float AllDelta = 0; // pixels of this drag
    bool IsDragging = false;
    bool DontChange = false; // this drag has made its request
    bool ChangeCard = true;

    DESCRIBE(CardMask, (Engine::UiPart))
};
} // namespace Game
