/*
 * Fills the hash slots of OrderedIndex by linear probing; removed slots stay as markers until the
 * slots are built anew.
 */
#include "engine/containers/OrderedTable.h"

namespace Engine {
void OrderedIndex::Reset(std::size_t expected) {
    slots.clear();
    if (expected <= Few) return;
    std::size_t size = 32;
    while (size < expected * 3) size *= 2;
    slots.resize(size);
}

void OrderedIndex::Add(std::size_t hash, std::uint32_t place) {
    // Places only grow between two resets, so they bound the slots in use, removed ones included.
    if (place + place / 2 >= slots.size()) {
        // With 32 slots, place 21 still fits (21 + 10 = 31), while place 22 doubles them.
        std::vector<Slot> old(slots.size() * 2);
        old.swap(slots);
        for (const Slot& slot : old) {
            // Drops empty slots too, as None lies above Removed.
            if (slot.place >= Removed) continue;
            std::size_t i = slot.hash & (slots.size() - 1);
            while (slots[i].place != None) i = Next(i);
            slots[i] = slot;
        }
    }
    std::size_t i = First(hash);
    while (slots[i].place != None) i = Next(i);
    slots[i] = {static_cast<std::uint32_t>(Mix(hash)), place};
}

void OrderedIndex::Remove(std::size_t hash, std::uint32_t place) {
    // The place must have been added with this hash, or the search finds no end.
    std::size_t i = First(hash);
    while (slots[i].place != place) i = Next(i);
    // None would cut off colliding entries that lie behind this slot.
    slots[i].place = Removed;
}
} // namespace Engine
