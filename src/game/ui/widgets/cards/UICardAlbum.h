#pragma once
#include "engine/routine/Callback.h"
#include "game/ui/widgets/cards/CardDeck.h"
#include "game/ui/widgets/input/Pointers.h"

namespace Game {
class Pool;

// A row of pooled cards, which get smaller and closer together with their distance from the front one. It is dragged,
// and settles on a card. A screen calls AddCard for each card and then Init.
class UICardAlbum : public Engine::Component {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    ObjectPtr TouchPanel;
    ObjectPtr CardsParent;
    ObjectPtr CardItem; // the template
    std::string PoolName;
    Engine::Vec2 ItemOffset;  // the place of the front card
    float ItemDrag = 400;     // pixels of a drag for each card
    float ItemInterval = 250; // between the front card and its neighbours
    float ReducFactor = 0.1f; // the scale that each place loses
    float BackTime = 0.5f;    // seconds of settling

    ObjectPtr AddCard(int index);
    // Lays the cards out, and tells the enable handler of each.
    void Init();
    void FreeCards();

    // The next layout shows the first card at the front.
    void Reset() { _dragOffset = 0; }

    // For a tap on the front card.
    void OnClickItem(const Engine::Callback<void(ObjectPtr)>& handler) { _clickHandler = handler; }

    // For a card that comes to the front (true) or leaves it.
    void OnEnableItem(const Engine::Callback<void(ObjectPtr, bool)>& handler) { _enableHandler = handler; }

    void Created() override;
    void Frame() override;
    void Disabled() override;
    void Destroyed() override;

  private:
    struct Card {
        ObjectPtr item;
        int index = 0;
        bool isFront = false; // as last reported
    };

    void Listen(const ObjectPtr& object, const ObjectPtr& item);
    void OnPress(const PointerPtr& data);
    void OnRelease(const ObjectPtr& item);
    void Click(const ObjectPtr& item);
    void SettleOn(float index);
    void Settle();
    void UpdateCards(bool first);
    float PlaceOf(float distance) const;
    float Scrolled() const;
    float HeldToRow(float index) const;

    Engine::Ref<Pool> _itemsPool;
    std::vector<Card> _cards;
    CardStacker stacker;
    std::vector<float> _offsets; // from the front, by place
    Engine::Callback<void(ObjectPtr)> _clickHandler;
    Engine::Callback<void(ObjectPtr, bool)> _enableHandler;

    HeldPointer pointer;
    float _downTime = 0; // real time
    float lastPointerX = 0;
    float _dragOffset = 0; // in pixels; -ItemDrag puts the second card at the front
    float _targetOffset = 0;
    std::optional<float> _deltaDragTime; // seconds since the settling began

    DESCRIBE_CLASS(UICardAlbum, (Engine::Component)) {
        MEMBERS(UICardAlbum, TouchPanel, CardsParent, CardItem, PoolName, ItemOffset, ItemDrag, ItemInterval,
                ReducFactor, BackTime)
        MEMBERS(UICardAlbum, AddCard, Init, FreeCards, Reset, OnClickItem, OnEnableItem)
    }
};
} // namespace Game
