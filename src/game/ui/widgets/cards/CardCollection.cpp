/*
 * Lays out a row of cards around a fractional index, `current`, and makes the nearest card the top
 * one. Dragging, clicking, BringUp and the automatic walk change that index, directly or by a
 * glide, and Refresh then places the cards and reports a new top. `pages` runs parallel to the
 * cards, with null entries where there is no page template. Move sends the top card off and locks
 * the layout through disableDrag; the end of MoveBack's flight or a Clear unlocks it.
 */
#include "game/ui/widgets/cards/CardCollection.h"
#include "engine/reflect/Alias.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "engine/time/Time.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiTweens.h"
#include "game/ui/widgets/Panels.h"

REGISTER(Game::CardCollection)

using namespace Engine;

namespace Game {
constexpr float GlideSeconds = 0.2f;
constexpr float AutoChangeSeconds = 5;
constexpr float CentreReach = 0.5f; // in places
constexpr Color FarColor{0.5f, 0.5f, 0.5f, 1};
constexpr float AlphaByDistance[] = {1, 0.7f, 0.5f};

// The variable only serves to have AddAlias called while the program's static objects are set up.
[[maybe_unused]] static const bool hasAlias =
    AddAlias("Game.CardCollection.TopChangeEvent", TypeOf<CardCollection::TopChangeEvent>());

// The cards

Ref<SceneObject> CardCollection::Spawn(const std::string& name) {
    const ObjectPtr card = cards.Spawn(templ, Object(), name);
    // Without a template a null is stored, since Place and Remove use the card's index for its
    // page too.
    pages.push_back(pageTemplate ? CardDeck::ShowCopy(pageTemplate, pageTemplate->Parent()) : nullptr);
    Refresh(By::Code);
    return card;
}

void CardCollection::Remove(const std::string& name) {
    const std::optional<int> index = cards.IndexOf(name);
    if (!index) return;

    // Has to be read before the removal, after which the index belongs to another card or to none.
    const bool wasTop = cards.Cards()[*index] == top;
    cards.Remove(*index);
    Scene::Destroy(pages[*index]);
    pages.erase(pages.begin() + *index);
    ResetAutoChangeTime();
    if (!wasTop) return;
    // With the old top forgotten, Refresh reports the card that moves up as a change made by the
    // player.
    top = nullptr;
    Refresh(By::Player);
}

void CardCollection::Clear() {
    // Both tweens are stopped before the cards go, as their steps would work on cards that no
    // longer belong here.
    glide.Kill();
    flight.Kill();
    cards.Clear();
    for (const ObjectPtr& page : std::exchange(pages, {})) Scene::Destroy(page);
    top = nullptr;
    disableDrag = draging = false;
}

void CardCollection::BringUp(const std::string& card) {
    const std::optional<int> index = cards.IndexOf(card);
    if (!index) return;
    // A running glide would overwrite the index in its next step.
    glide.Kill();
    current = static_cast<float>(*index);
    Refresh(By::Code);
}

// The layout

void CardCollection::Refresh(By by) {
    if (disableDrag) return;
    // The lower bound is applied last: without cards the upper one is -1, and the index still ends
    // at 0.
    current = std::max(std::min(current, static_cast<float>(cards.Count() - 1)), 0.0f);

    const ObjectPtr oldTop = top;
    for (int i = 0; i < cards.Count(); ++i)
        if (cards.Cards()[i]) Place(i, std::abs(static_cast<float>(i) - current));
    stacker.Stack();
    if (ChangeAlpha) SetAlpha();
    // Reported after everything is placed, so a listener finds the new layout complete.
    if (top != oldTop) onTopChanged(top, by == By::Code);
}

void CardCollection::Place(int index, float distance) {
    const ObjectPtr card = cards.Cards()[index];
    // With a ReduceScale of 0.2, the direct neighbour of the centre gets 0.8 of the size; far
    // cards stop at 0.
    const float size = Clamp01(1 - distance * ReduceScale);
    // Exactly half-way between two cards neither counts as the centre, and the top stays as it
    // was.
    const bool isCentre = distance < CentreReach;
    if (isCentre) top = card;

    card->SetLocalScale(Vec3::One * size);
    card->GetOrAdd<UiRect>()->SetAnchoredPosition(offset * (static_cast<float>(index) - current));
    // The centre card gets the greatest key, 0, and the others fall below it with their distance.
    stacker.Add(card, -distance);

    if (const ObjectPtr page = pages[index]) {
        Panels::Show(page->Child(pageOn), isCentre);
        Panels::Show(page->Child(pageOff), !isCentre);
    }
    if (ChangeColor)
        for (const Ref<Image>& image : card->AllBelow<Image>()) image->SetColor(Lerp(FarColor, Color::White, size));
    for (const Ref<Button>& button : card->AllBelow<Button>())
        if (button->Interactable()) button->SetEnabled(isCentre);
}

void CardCollection::SetAlpha() const {
    // Counted in whole places from the top card, so the alpha changes in steps and not during the
    // glide between them. From two places on it stays at 0.5.
    const int centre = CardAround(cards.Cards(), top).value_or(0);
    for (int i = 0; i < cards.Count(); ++i) {
        const auto distance = std::min<std::size_t>(std::abs(i - centre), std::size(AlphaByDistance) - 1);
        if (const ObjectPtr& card = cards.Cards()[i]) card->GetOrAdd<CanvasGroup>()->alpha = AlphaByDistance[distance];
    }
}

void CardCollection::GlideTo(float index, By by) {
    const auto place = [this, by](float value) {
        current = value;
        Refresh(by);
    };
    glide.Kill();
    // The steps pass through Refresh, which keeps the index within the row even if the goal lies
    // outside.
    glide = Tween::Run(current, index, GlideSeconds, place).For(Ref(this));
}

// The pointer

void CardCollection::OnDrag(const PointerPtr& data) {
    if (!data || disableDrag) return;
    glide.Kill();
    draging = true;
    ResetAutoChangeTime();
    // The index falls as the pointer moves right: at a speed of 0.01, a movement of 50 takes off
    // half a place.
    current -= moveSpeed * data->movement.x;
    Refresh(By::Player);
}

void CardCollection::OnEndDrag(const PointerPtr&) {
    // Cleared even while the layout is locked, or else a drag that Move cut short would go on
    // blocking clicks and the automatic walk.
    draging = false;
    if (disableDrag) return;
    const float nearest = std::nearbyint(current);
    if (current != nearest) GlideTo(nearest, By::Player);
    ResetAutoChangeTime();
}

void CardCollection::OnPointerClick(const PointerPtr& data) {
    const std::optional<int> index = data && !draging ? CardAround(cards.Cards(), data->pressHit.object) : std::nullopt;
    if (!index || data->pressHit.object == top) return;
    GlideTo(static_cast<float>(*index), By::Player);
    ResetAutoChangeTime();
}

void CardCollection::Disabled() {
    // The end of the drag may start a glide to the nearest card, so it comes before the lines that
    // finish the tweens at once.
    if (draging) OnEndDrag({});
    glide.Kill(/*complete=*/true);
    flight.Kill(/*complete=*/true);
}

// The automatic walk

void CardCollection::ResetAutoChangeTime() { lastAutoChangeTime = Time::Real(); }

void CardCollection::Frame() {
    if (draging || !AutoChangeTop || !top || Time::Real() - lastAutoChangeTime <= AutoChangeSeconds) return;
    ResetAutoChangeTime();

    const std::string_view name = top->Name();
    const std::optional<int> place = Text::Try<int>(name.substr(name.find('_') + 1)); // all of it without a "_"
    if (!place) return;

    // The number in a name counts from 1, one more than the index. With five cards the walk turns
    // left at 5, to index 3, and right again at 1, to index 1.
    autoChangeDirRight = autoChangeDirRight ? *place < cards.Count() : *place <= 1;
    GlideTo(static_cast<float>(*place) - 1 + (autoChangeDirRight ? 1 : -1), By::Code);
}

// The flight of the centre card

void CardCollection::Move(Vec2 place, float scale, float duration) {
    if (!top) return;
    ShowOthers(false);
    // From here on Refresh returns at once, so nothing lays the cards out again under the flying
    // one.
    disableDrag = true;
    FlyTop(place, scale, duration);
}

void CardCollection::MoveBack(float duration) {
    if (!top) return;
    FlyTop({}, 1, duration).OnComplete({Ref(this), [this] {
                                            ShowOthers(true);
                                            // The lock must be off before Refresh, which would
                                            // otherwise do nothing.
                                            disableDrag = false;
                                            Refresh(By::Code);
                                        }});
}

Tween CardCollection::FlyTop(Vec2 place, float scale, float duration) {
    // An earlier flight is dropped where it is, and the new one starts from there.
    flight.Kill();
    flight = Tween::Sequence()
                 .Then(UiTween::Move(top->Get<UiRect>(), place, duration).Ease(Ease::Linear))
                 .Join(Tween::Scale(top, Vec3::One * scale, duration).Ease(Ease::Linear));
    return flight;
}

void CardCollection::ShowOthers(bool show) const {
    for (const ObjectPtr& card : cards.Cards())
        if (card != top) Panels::Show(card, show);
    // The pages are hidden as a whole through their common parent, so each keeps its own state.
    if (pageTemplate) Panels::Show(pageTemplate->Parent(), show);
}
} // namespace Game
