/*
 * Keeps one list of live cards and another of hidden cards that wait for reuse. Spawn takes a
 * hidden card, or copies the template when none is left, and Remove hands a card back to that
 * list. Lookups by name or by object scan the live cards in order and return the first match.
 * CardStacker works apart from the lists: it gathers cards with their nearness and then reorders
 * them among their siblings in one pass.
 */
#include "game/ui/widgets/cards/CardDeck.h"
#include "engine/scene/Scene.h"

using namespace Engine;

namespace Game {
static Ref<SceneObject> ShowBelow(const Ref<SceneObject>& object, const Ref<SceneObject>& parent) {
    object->SetParent(parent, Keep::Local);
    object->SetLocalPosition({});
    object->SetLocalScale(Vec3::One);
    object->SetRotation(Rotation::Identity);
    object->SetActive(true);
    return object;
}

template <class Condition>
static std::optional<int> FirstWhere(const std::vector<Ref<SceneObject>>& cards, Condition condition) {
    for (int i = 0; i < std::ssize(cards); ++i)
        if (cards[i] && condition(*cards[i])) return i;
    return std::nullopt;
}

Ref<SceneObject> CardDeck::ShowCopy(const ObjectPtr& templ, const ObjectPtr& parent) {
    return ShowBelow(Scene::Copy(templ, {.parent = parent}), parent);
}

Ref<SceneObject> CardDeck::Spawn(const ObjectPtr& templ, const ObjectPtr& parent, const std::string& name) {
    // Null entries must go first, or the next lines could take one and name it.
    std::erase_if(cache, [](const ObjectPtr& card) { return !card; });
    if (cache.empty()) cache.push_back(Scene::Copy(templ, {.parent = parent}));

    // The card removed last comes back first: after c4, c3 and c2 are removed, the next Spawn
    // renames c2.
    const ObjectPtr card = cards.emplace_back(cache.back());
    cache.pop_back();
    card->SetName(name);
    return ShowBelow(card, parent);
}

void CardDeck::Remove(int index) {
    // A bad index throws here, before either list has changed.
    const ObjectPtr card = cache.emplace_back(cards.at(index));
    cards.erase(cards.begin() + index);
    card->SetParent(card->Parent()->Parent(), Keep::Local);
    card->SetActive(false);
}

void CardDeck::Clear() {
    for (const ObjectPtr& card : std::exchange(cards, {})) Scene::Destroy(card);
}

std::optional<int> CardDeck::IndexOf(const std::string& name) const {
    return FirstWhere(cards, [&](const SceneObject& card) { return card.Name() == name; });
}

Ref<SceneObject> CardDeck::Named(const std::string& name) const {
    const std::optional<int> index = IndexOf(name);
    return index ? cards[*index] : nullptr;
}

Ref<SceneObject> CardDeck::Rename(int index, const std::string& name) const {
    if (index < 0 || index >= Count()) return nullptr;
    cards[index]->SetName(name);
    return cards[index];
}

void CardStacker::Stack() {
    std::ranges::stable_sort(cards, {}, [](const auto& entry) { return entry.first; });
    // Each card goes to the end in turn, so nearness 0.5, 1 and 0 leaves the 1 last. Ties keep the
    // order of Add.
    for (const auto& [nearness, card] : cards) card->SetIndex(card->Parent()->ChildCount());
    cards.clear();
}

std::optional<int> CardAround(const std::vector<Ref<SceneObject>>& cards, const Ref<SceneObject>& object) {
    return FirstWhere(cards, [&](const SceneObject& card) { return object && card.IsOrIsAbove(object); });
}
} // namespace Game
