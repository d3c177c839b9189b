#pragma once
#include "engine/math/Vec.h"

// Returns the vector without its height. Units aim and measure on the ground.
constexpr Engine::Vec3 OnGround(Engine::Vec3 vector) { return {vector.x, 0, vector.z}; }

// Returns the entry at `index`, or `otherwise` where a table's list is shorter.
template <class List>
typename List::value_type EntryOr(const List& list, std::size_t index, typename List::value_type otherwise = {}) {
    return index < list.size() ? list[index] : otherwise;
}
