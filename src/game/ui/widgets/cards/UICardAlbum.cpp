/*
 * Lays pooled cards out around a front one and lets a drag scroll the row. The scroll position
 * lives in _dragOffset: Frame adds the pointer's movement while it is held, a release picks a
 * target, and later frames blend toward it. Both kinds of step end in UpdateCards, which places,
 * scales and stacks the cards and reports those that reach or leave the front. Init builds the
 * table of offsets from the number of cards, and until then UpdateCards does nothing.
 */
#include "game/ui/widgets/cards/UICardAlbum.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/assets/Pool.h"
#include "game/ui/widgets/input/EventTriggerListener.h"

REGISTER(Game::UICardAlbum)

using namespace Engine;

namespace Game {
constexpr std::size_t PlacesForEachCard = 10; // room for drags far beyond the ends
constexpr float MaxTapSeconds = 0.2f;
constexpr float MaxTapSquaredPixels = 20;
// A speed is squared pixels in a second.
constexpr float FlingSpeedForEachPixel = 10'000; // of ItemDrag
constexpr float SpeedForEachBonusPixel = 20'000;
constexpr float ShortestDragSeconds = 0.001f;

void UICardAlbum::Created() {
    _itemsPool = Pool::Create(PoolName, CardItem);
    if (TouchPanel) Listen(TouchPanel, /*item=*/nullptr);
}

void UICardAlbum::Destroyed() {
    if (_itemsPool) Scene::DestroyNow(_itemsPool->Object());
}

void UICardAlbum::Listen(const ObjectPtr& object, const ObjectPtr& item) {
    const auto listener = EventTriggerListener::Get(object);
    listener->onPointerDown.Add(this, [this](PointerPtr data) { OnPress(data); });
    listener->onPointerUp.Add(this, [this, item](PointerPtr) { OnRelease(item); });
}

Ref<SceneObject> UICardAlbum::AddCard(int index) {
    const ObjectPtr item = _itemsPool->Spawn();
    item->SetName(PoolName + "_Item");
    // A reused object may already have its listener. The handlers captured the object and not the
    // index, so they stay right for whichever card it shows next.
    if (!item->Get<EventTriggerListener>()) Listen(item, item);
    item->SetParent(CardsParent);
    _cards.push_back({item, index});
    return item;
}

void UICardAlbum::FreeCards() {
    // The scroll offset stays, so a row that is filled again keeps its place unless Reset is
    // called.
    _cards.clear();
    if (_itemsPool) _itemsPool->FreeAll();
}

// The layout

void UICardAlbum::Init() {
    const float ratio = ReducFactor != 2 ? (2 - 3 * ReducFactor) / (2 - ReducFactor) : 0;
    _offsets.assign(1, 0);
    // Gives ten places for each card plus the front one. With the default fields the ratio is 1.7
    // / 1.9, and the offsets run 0, 250, 473.7, 673.8. Without cards only the 0 remains.
    for (float interval = ItemInterval; _offsets.size() <= PlacesForEachCard * _cards.size(); interval *= ratio)
        _offsets.push_back(_offsets.back() + interval);
    UpdateCards(/*first=*/true);
}

// The index of the card at the front, between two while it moves.
float UICardAlbum::Scrolled() const { return ItemDrag != 0 ? -_dragOffset / ItemDrag : 0; }

float UICardAlbum::HeldToRow(float index) const {
    // The lower bound is applied last, so an empty row gives 0 and not -1.
    return std::max(std::min(index, static_cast<float>(_cards.size()) - 1), 0.0f);
}

// How far from the front a card stands that is some places away from it.
float UICardAlbum::PlaceOf(float distance) const {
    // Keeps place + 1 inside the table. Below the end, a distance of 1.5 gives 361.8, halfway
    // between 250 and 473.7.
    if (distance >= static_cast<float>(_offsets.size() - 1)) return _offsets.back();
    const auto place = static_cast<std::size_t>(distance);
    return Lerp(_offsets[place], _offsets[place + 1], distance - static_cast<float>(place));
}

void UICardAlbum::UpdateCards(bool first) {
    if (_offsets.empty()) return;
    // Rounds to the nearest card, 1.4 to 1 and 1.5 to 2. A drag beyond an end leaves the end card
    // in front.
    const int front = Cut(HeldToRow(Scrolled()) + 0.5f);

    for (const Card& card : _cards) {
        const float places = static_cast<float>(card.index) - Scrolled();
        card.item->SetLocalPosition({ItemOffset.x + std::copysign(PlaceOf(std::abs(places)), places), ItemOffset.y, 0});
        card.item->SetLocalScale(Vec3::One * (1 - std::abs(places) * ReducFactor));
        stacker.Add(card.item, static_cast<float>(-std::abs(card.index - front)));
    }
    stacker.Stack();

    // By index, since the handler may change the cards.
    for (std::size_t i = 0; i < _cards.size(); ++i) {
        const bool isFront = _cards[i].index == front;
        // The exchange stands first so that the new state is stored even when `first` forces the
        // report, and before the handler runs.
        if (std::exchange(_cards[i].isFront, isFront) != isFront || first) _enableHandler(_cards[i].item, isFront);
    }
}

// Moving

void UICardAlbum::Frame() {
    if (pointer.IsHeld()) {
        const float x = pointer.Position().x;
        _dragOffset += x - std::exchange(lastPointerX, x);
        UpdateCards(/*first=*/false);
    } else if (_deltaDragTime) {
        Settle();
    }
}

void UICardAlbum::Settle() {
    // The elapsed seconds are the share of the way left from the present offset, not from the
    // start. The last step sets the target itself, as the blend need not reach it.
    const float seconds = *_deltaDragTime + Time::Delta();
    const bool isLastStep = seconds >= BackTime;
    _deltaDragTime = isLastStep ? std::nullopt : std::optional(seconds);
    _dragOffset = isLastStep ? _targetOffset : Lerp(_dragOffset, _targetOffset, seconds);
    UpdateCards(/*first=*/false);
}

void UICardAlbum::SettleOn(float index) {
    _targetOffset = -ItemDrag * HeldToRow(index);
    _deltaDragTime = 0;
}

void UICardAlbum::Disabled() {
    if (!pointer.IsHeld()) return;
    pointer.Release();
    SettleOn(std::round(Scrolled()));
}

void UICardAlbum::OnPress(const PointerPtr& data) {
    // A settling under way is not cleared: Frame prefers the held pointer, and the release begins
    // a new one.
    pointer.Press(data);
    _downTime = Time::Real();
    lastPointerX = pointer.Position().x;
}

void UICardAlbum::OnRelease(const ObjectPtr& item) {
    if (!pointer.IsHeld()) return;
    pointer.Release();

    const float seconds = std::max(Time::Real() - _downTime, ShortestDragSeconds);
    const Vec2 way = pointer.WayFromPress();
    // A tap stays within about 4.5 pixels, the root of 20. The touch panel passes no item, so its
    // releases always settle the row.
    if (item && seconds < MaxTapSeconds && way.SquaredLength() < MaxTapSquaredPixels) {
        Click(item);
        return;
    }

    const float speed = way.SquaredLength() / seconds;
    const bool isFling = ItemDrag > 0 && speed > ItemDrag * FlingSpeedForEachPixel;
    // Dragging 400 pixels left in 0.02 seconds gives a speed of 8,000,000, above the limit of
    // 4,000,000, and a bonus of one card. From a scroll of 1 the lead of 1.5 leads to card 2,
    // while a slow drag ends on card 1.
    const float lead = 0.5f + (isFling ? speed / SpeedForEachBonusPixel / ItemDrag : 0); // in cards
    SettleOn(std::trunc(Scrolled() + (way.x > 0 ? -lead : lead)));
}

void UICardAlbum::Click(const ObjectPtr& item) {
    const auto card = std::ranges::find(_cards, item, &Card::item);
    if (card == _cards.end()) return;
    SettleOn(static_cast<float>(card->index));
    // Tapping another card only brings it forward. The handler runs last because freeing the cards
    // would invalidate the iterator.
    if (card->isFront) _clickHandler(item);
}
} // namespace Game
