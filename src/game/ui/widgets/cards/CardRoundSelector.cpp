/*
 * Turns a ring of cards by changing a single angle, _curDegree, from which UpdateCardAll derives
 * each card's place, scale and drawing order. Drags change the angle directly; clicks, BringUp and
 * the automatic advance go through TurnTo, which animates it and ends in UpdateTarget. That step
 * records the resting angle from which the next drag or click counts. The ring itself is the list
 * that Init collects from the container, while the deck holds the cards that Spawn made, so a
 * change to the deck needs a new Init.
 */
#include "game/ui/widgets/cards/CardRoundSelector.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "engine/ui/Controls.h"

REGISTER(Game::CardRoundSelector)

using namespace Engine;

namespace Game {
constexpr float FullTurn = 360;
constexpr float TurnSeconds = 0.2f;
constexpr float AutoTurnSeconds = 5.6f;
constexpr float MoveOnShare = 0.25f; // of a step: a shorter drag springs back
constexpr float FrontTolerance = 0.00001f;

void CardRoundSelector::Created() {
    if (!container) container = Object();
    // Read once, before Init places the cards; later moves of centerPos do not shift the ring.
    if (centerPos) _centerAnc = centerPos->AnchoredPosition();
    Init();
}

void CardRoundSelector::Init() {
    // A turn still running would write its own angle over the reset one.
    turn.Kill();
    _cards = (container ? container : Object())->Children();
    std::erase_if(_cards, [](const ObjectPtr& child) { return !child->IsSwitchedOn(); });
    // The buttons stay off so that the ring decides about clicks; OnPointerClick switches one on
    // just for its call.
    for (const ObjectPtr& card : _cards)
        if (const Ref<Button> button = card->Get<Button>()) button->SetEnabled(false);

    _curDegree = restDegree = FrontDegree;
    // Four cards stand 90 degrees apart. With one card or none the step is 0, which also makes
    // OnDrag do nothing.
    _perDegree = _cards.size() > 1 ? FullTurn / static_cast<float>(_cards.size()) : 0;
    UpdateCardAll(/*isAllowCallback=*/false);
}

void CardRoundSelector::Reflash() {
    Init();
    UpdateCardAll(/*isAllowCallback=*/true);
}

void CardRoundSelector::Remove(const std::string& _name) {
    const std::optional<int> index = cards.IndexOf(_name);
    if (!index) return;
    // The ring keeps the card until the next Init, but UpdateCardAll skips it because it is
    // switched off.
    if (cards.Cards()[*index] == top) top = nullptr;
    cards.Remove(*index);
}

// Placing

void CardRoundSelector::UpdateCardAll(bool isAllowCallback) {
    lastChangeTime = Time::Real();
    ObjectPtr front;
    for (std::size_t i = 0; i < _cards.size(); ++i) {
        const ObjectPtr card = _cards[i];
        if (!card || !card->IsSwitchedOn()) continue;
        const float frontness = UpdateCardSingle(card, _curDegree + _perDegree * static_cast<float>(i));
        stacker.Add(card, frontness);
        // Allows for rounding: a card counts as front within about 0.36 degrees of -90.
        if (1 - frontness < FrontTolerance) front = card;
    }
    stacker.Stack();

    // Between two cards nobody is in front, and top keeps its last value.
    if (!front) return;
    top = front;
    if (isAllowCallback) frontCallback(front);
}

// Returns how near the card is to the front, from 0 to 1.
float CardRoundSelector::UpdateCardSingle(const ObjectPtr& card, float degree) {
    // With radius 250 and aspectRatio 1, -90 degrees gives (0, -250) and frontness 1, 0 degrees
    // gives (250, 0) and 0.5, and 90 degrees gives (0, 250) and 0.
    const float sideways = std::cos(degree * Degree) * radius;
    const float backwards = std::sin(degree * Degree);
    const float depth = backwards * radius * aspectRatio;
    const float frontness = (1 - backwards) / 2;

    const Vec2 place = touchMode == Mode::Horizontal ? Vec2{sideways, depth} : Vec2{depth, sideways};
    card->GetOrAdd<UiRect>()->SetAnchoredPosition(_centerAnc + place);
    card->SetLocalScale(Vec3::One * Lerp(scale, 1.0f, frontness));
    UpdateCardColor(card, frontness);
    return frontness;
}

float CardRoundSelector::Along(Vec2 way) const { return touchMode == Mode::Horizontal ? way.x : way.y; }

// Turning

void CardRoundSelector::TurnTo(float degree) {
    const auto place = [this](float value) {
        _curDegree = value;
        UpdateCardAll(/*isAllowCallback=*/true);
    };
    turn.Kill();
    turn = Tween::Run(_curDegree, degree, TurnSeconds, place)
               .For(Ref(this))
               .OnComplete({Ref(this), &CardRoundSelector::UpdateTarget});
}

// By one step, even for a card that is farther away.
void CardRoundSelector::TurnToward(const ObjectPtr& card) {
    // Near the front a growing angle moves cards towards positive x (or y), so a card on the
    // negative side needs a step up.
    const bool isBeforeCentre = Along(card->GetOrAdd<UiRect>()->AnchoredPosition() - _centerAnc) < 0;
    TurnTo(restDegree + (isBeforeCentre ? _perDegree : -_perDegree));
}

void CardRoundSelector::UpdateTarget() {
    // Wraps the angle into 0 to 360, so -180 becomes 180. The resting angle is then rounded to a
    // whole step from FrontDegree; a step of 0 is left out because the remainder would be NaN.
    _curDegree -= std::floor(_curDegree / FullTurn) * FullTurn;
    restDegree = _curDegree - (_perDegree != 0 ? std::remainder(_curDegree - FrontDegree, _perDegree) : 0);
}

void CardRoundSelector::BringUp(const std::string& child) {
    const auto card = std::ranges::find_if(_cards, [&](const ObjectPtr& one) { return one && one->Name() == child; });
    if (card == _cards.end()) return;

    const float degree = _curDegree + _perDegree * static_cast<float>(card - _cards.begin());
    // The remainder picks the shorter way round. With four cards and the first in front, the
    // fourth stands at 180, and -270 becomes a turn of +90.
    TurnTo(_curDegree + std::remainder(FrontDegree - degree, FullTurn));
    // Set before the turn ends, so GetTop names the target at once.
    top = *card;
}

void CardRoundSelector::NextOne() {
    const std::optional<int> index = CardAround(cards.Cards(), top);
    if (!index) return;
    top = cards.Cards()[(*index + 1) % cards.Count()];
    if (top) TurnToward(top);
}

void CardRoundSelector::UpdateTargetTransform(const ObjectPtr& trans) {
    if (!trans || !container) return;
    const auto card = std::ranges::find(_cards, trans);
    const float degree =
        card != _cards.end() ? FrontDegree - _perDegree * static_cast<float>(card - _cards.begin()) : 0;
    // Saves a lap. With 13 cards and the second at rest in front, _curDegree is about 242.3; the
    // last card's -422.3 becomes -62.3, a turn of 304.6 degrees instead of 664.6.
    TurnTo(_curDegree - degree >= FullTurn ? degree + FullTurn : degree);
    top = trans;
}

void CardRoundSelector::Frame() {
    if (_bDraging || !isAutoChangeTop || !top || Time::Real() - lastChangeTime <= AutoTurnSeconds) return;
    NextOne();
    // Counts even if NextOne found no card, so the next try waits the full time again.
    lastChangeTime = Time::Real();
}

void CardRoundSelector::Disabled() {
    // Ending the drag starts a turn to a resting angle, and completing that turn puts the ring
    // there at once. The other order would leave a turn running.
    if (_bDraging) OnEndDrag({});
    turn.Kill(/*complete=*/true);
}

// The pointer

void CardRoundSelector::OnDrag(const PointerPtr& data) {
    if (!data || disableDrag || _perDegree == 0) return;
    turn.Kill(/*complete=*/true);
    _bDraging = true;
    _curDegree += moveSpeed * Along(data->movement);
    UpdateCardAll(/*isAllowCallback=*/true);
}

void CardRoundSelector::OnEndDrag(const PointerPtr&) {
    const float way = _curDegree - restDegree;
    if (!std::exchange(_bDraging, false) || way == 0) return;
    // With four cards the limit is 22.5 degrees: 21 springs back and 24 moves on. A drag of 200
    // also moves on by just one card.
    TurnTo(restDegree + (std::abs(way) > _perDegree * MoveOnShare ? std::copysign(_perDegree, way) : 0));
}

void CardRoundSelector::OnPointerClick(const PointerPtr& data) {
    const std::optional<int> index = data && !_bDraging ? CardAround(_cards, data->pressHit.object) : std::nullopt;
    if (!index) return;

    const ObjectPtr card = _cards[*index];
    // The stacker puts the nearest card last among its siblings, so any other index means a side
    // card.
    if (card->Index() < card->Parent()->ChildCount() - 1) {
        TurnToward(card);
        return;
    }

    const Ref<Button> button = card->Get<Button>();
    if (!button) return;
    button->SetEnabled(true);
    button->OnPointerClick(data);
    // Handlers of the click may have destroyed the card, hence the second check.
    if (button) button->SetEnabled(false);
}
} // namespace Game
