#pragma once
#include "engine/scene/SceneObject.h"
#include <optional>

namespace Game {
// The named cards that a carousel has made from its template, in the order of their making. Removed ones are reused.
class CardDeck {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    // Shows a copy of a template, in the middle of its parent, upright and at full size.
    static ObjectPtr ShowCopy(const ObjectPtr& templ, const ObjectPtr& parent);

    ObjectPtr Spawn(const ObjectPtr& templ, const ObjectPtr& parent, const std::string& name);
    // Hides a card, and moves it out from among the others.
    void Remove(int index);
    // Destroys the cards; those that wait for reuse stay.
    void Clear();

    const std::vector<ObjectPtr>& Cards() const { return cards; }

    int Count() const { return static_cast<int>(cards.size()); }

    std::optional<int> IndexOf(const std::string& name) const;
    // Both return null if there is no such card.
    ObjectPtr Named(const std::string& name) const;
    ObjectPtr Rename(int index, const std::string& name) const;

  private:
    std::vector<ObjectPtr> cards;
    std::vector<ObjectPtr> cache;
};

// Puts sibling cards into their drawing order: the nearer to the front, the later.
class CardStacker {
  public:
    void Add(const Engine::Ref<Engine::SceneObject>& card, float nearness) { cards.emplace_back(nearness, card); }

    // Orders the cards that were added since the last time.
    void Stack();

  private:
    std::vector<std::pair<float, Engine::Ref<Engine::SceneObject>>> cards;
};

// Returns the index of the card that is an object or lies above it.
std::optional<int> CardAround(const std::vector<Engine::Ref<Engine::SceneObject>>& cards,
                              const Engine::Ref<Engine::SceneObject>& object);
} // namespace Game
