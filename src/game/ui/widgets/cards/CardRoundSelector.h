#pragma once
#include "engine/tween/Tween.h"
#include "engine/ui/UiEvents.h"
#include "engine/ui/UiRect.h"
#include "game/ui/widgets/cards/CardDeck.h"
#include "game/ui/widgets/input/Pointers.h"

namespace Game {
// A carousel: the active children of a container stand on an ellipse, the front one largest and on top. A drag or a
// click on a side card turns the ring by one card; a click on the front card goes to that card's button.
class CardRoundSelector : public Engine::Component,
                          public Engine::HandlesDrag,
                          public Engine::HandlesEndDrag,
                          public Engine::HandlesClick {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;
    DEFINE_NESTED_ENUM(Mode, int, Horizontal, Vertical)

    ObjectPtr container;                   // null is its own object
    Engine::Ref<Engine::UiRect> centerPos; // null is (0, 0)
    ObjectPtr templ;                       // "template" in panel files
    float moveSpeed = 0.1f;                // degrees for each pixel of a drag
    float radius = 100;
    float aspectRatio = 1; // of the radius towards the front
    float scale = 0.5f;    // of a card at the back
    bool disableDrag = false;
    Mode touchMode = Mode::Horizontal;
    bool isAutoChangeTop = false; // advances through the spawned cards when left alone

    // Collects the cards anew and brings the first to the front. Only Reflash reports it.
    void Init();
    void Reflash();

    void Reset() { Init(); }

    void BringUp(const std::string& child);
    // Turns to the card that was spawned after the front one.
    void NextOne();
    void UpdateTargetTransform(const ObjectPtr& trans);

    // It gets the front card whenever one is placed exactly there, so also more than once.
    void SetTargetCallback(const Engine::Callback<void(ObjectPtr)>& paramHandler) { frontCallback = paramHandler; }

    // A card joins or leaves the ring at the next Init.
    ObjectPtr Spawn(const std::string& name) { return cards.Spawn(templ, Object(), name); }

    void Remove(const std::string& _name);

    ObjectPtr GetCardByName(const std::string& _name) const { return cards.Named(_name); }

    ObjectPtr SetCardName(int _index, const std::string& _name) const { return cards.Rename(_index, _name); }

    ObjectPtr GetTop() const { return top; }

    void OnDrag(const PointerPtr& data) override;
    void OnEndDrag(const PointerPtr& data) override;
    void OnPointerClick(const PointerPtr& data) override;

    void Created() override;
    void Frame() override;
    void Disabled() override;

  protected:
    // Gets each card that is placed; `delta` runs from 0 at the back to 1 at the front.
    virtual void UpdateCardColor(const ObjectPtr& /*card*/, float /*delta*/) {}

  private:
    static constexpr float FrontDegree = -90;

    void UpdateCardAll(bool isAllowCallback);
    float UpdateCardSingle(const ObjectPtr& card, float degree);
    void TurnTo(float degree);
    void TurnToward(const ObjectPtr& card);
    void UpdateTarget();
    float Along(Engine::Vec2 way) const;

    std::vector<ObjectPtr> _cards; // the ring
    CardDeck cards;                // what Spawn has made
    CardStacker stacker;
    ObjectPtr top;
    Engine::Callback<void(ObjectPtr)> frontCallback;

    Engine::Vec2 _centerAnc;
    float _curDegree = FrontDegree; // the first card's angle
    float restDegree = FrontDegree; // where it rested last
    float _perDegree = 0;           // between two cards; 0 with fewer
    bool _bDraging = false;
    float lastChangeTime = 0; // real time
    Engine::Tween turn;

    DESCRIBE_CLASS(CardRoundSelector, (Engine::Component)) {
        MEMBERS(CardRoundSelector, container, centerPos, moveSpeed, radius, aspectRatio, scale, disableDrag, touchMode,
                isAutoChangeTop)
        MEMBERS(CardRoundSelector, Init, Reflash, Reset, BringUp, NextOne, UpdateTargetTransform, SetTargetCallback,
                Spawn, Remove, GetCardByName, SetCardName, GetTop)
        d.Member("template", &CardRoundSelector::templ);
    }
};
} // namespace Game
