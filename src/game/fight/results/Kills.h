#pragma once
#include "game/combat/damage/DamageTypes.h"
#include <algorithm>
#include <array>

// How the level's log, its star counters and its statistics classify and count kills.
namespace Game::Kills {
using ByAttribute = std::array<int, 20>; // by the monster's attribute type; bosses ten further

// The three coloured kinds of elite don't count.
constexpr bool IsElite(emMonsterType kind) { return kind >= emMonsterType::Elite4 && kind <= emMonsterType::Elite6; }

// Counts nothing for a template that is unknown or whose attribute has no place.
void CountByAttribute(ByAttribute& kills, int templateId, bool isBoss);

// Returns the most kills that followed one kill within `seconds`. The kills are in the order of their `time`.
template <class List>
int LongestBurst(const List& kills, float seconds) {
    std::size_t longest = 0;
    std::size_t first = 0;
    for (std::size_t last = 0; last < kills.size(); ++last) {
        while (first < last && kills[last].time - kills[first].time > seconds) ++first;
        longest = std::max(longest, last - first);
    }
    return static_cast<int>(longest);
}
} // namespace Game::Kills
