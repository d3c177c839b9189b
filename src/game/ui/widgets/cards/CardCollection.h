#pragma once
#include "engine/tween/Tween.h"
#include "engine/ui/UiEvents.h"
#include "game/ui/widgets/AuthoredEvent.h"
#include "game/ui/widgets/cards/CardDeck.h"
#include "game/ui/widgets/input/Pointers.h"

namespace Game {
// A strip of cards with page dots. The centre card has its full size; the others are smaller, greyer and fainter with
// their distance. A drag snaps to the nearest card, and a click brings a side card to the centre.
class CardCollection : public Engine::Component,
                       public Engine::HandlesDrag,
                       public Engine::HandlesEndDrag,
                       public Engine::HandlesClick {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;
    // Gets the new centre card, and whether code has brought it there instead of the player.
    using TopChangeEvent = AuthoredEvent<ObjectPtr, bool>;

    ObjectPtr templ;        // "template" in panel files
    ObjectPtr pageTemplate; // the dots stand beside it; null for none
    // The names of a dot's two looks.
    std::string pageOn = "On";
    std::string pageOff = "Off";
    Engine::Vec2 offset{100, 0}; // between two cards
    float moveSpeed = 0.01f;     // cards for each pixel of a drag
    float ReduceScale = 0.2f;    // for each place from the centre
    bool ChangeAlpha = true;
    bool ChangeColor = true;
    bool AutoChangeTop = false; // walks to and fro through cards with names like "Card_3", counted from 1
    bool disableDrag = false;   // freezes the strip
    TopChangeEvent onTopChanged;

    ObjectPtr Spawn(const std::string& name);
    void Remove(const std::string& name);
    void Clear();
    // Shows a card in the centre at once.
    void BringUp(const std::string& card);

    ObjectPtr GetTop() const { return top; }

    ObjectPtr GetCardByName(const std::string& name) const { return cards.Named(name); }

    ObjectPtr SetCardName(int index, const std::string& name) const { return cards.Rename(index, name); }

    // Flies the centre card out, alone, and freezes the strip until it is back.
    void Move(Engine::Vec2 place, float scale, float duration);
    void MoveBack(float duration);
    void ResetAutoChangeTime();

    void OnDrag(const PointerPtr& data) override;
    void OnEndDrag(const PointerPtr& data) override;
    void OnPointerClick(const PointerPtr& data) override;

    void Enabled() override { ResetAutoChangeTime(); }

    void Frame() override;
    void Disabled() override;

  private:
    enum class By : bool { Player, Code };

    void Refresh(By by);
    void Place(int index, float distance);
    void SetAlpha() const;
    void GlideTo(float index, By by);
    Engine::Tween FlyTop(Engine::Vec2 place, float scale, float duration);
    void ShowOthers(bool show) const;

    CardDeck cards;
    std::vector<ObjectPtr> pages; // by card; null without a template
    CardStacker stacker;
    ObjectPtr top;
    float current = 0; // the index of the card at the centre, between two while it moves
    bool draging = false;
    bool autoChangeDirRight = true;
    float lastAutoChangeTime = 0; // real time
    Engine::Tween glide;
    Engine::Tween flight;

    DESCRIBE_CLASS(CardCollection, (Engine::Component)) {
        MEMBERS(CardCollection, pageTemplate, pageOn, pageOff, offset, moveSpeed, ReduceScale, ChangeAlpha, ChangeColor,
                AutoChangeTop, disableDrag, onTopChanged)
        MEMBERS(CardCollection, Spawn, Remove, Clear, BringUp, GetTop, GetCardByName, SetCardName, Move, MoveBack,
                ResetAutoChangeTime, OnDrag, OnEndDrag, OnPointerClick)
        d.Member("template", &CardCollection::templ);
    }
};
} // namespace Game
