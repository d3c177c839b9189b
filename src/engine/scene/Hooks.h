#pragma once
#include "engine/Error.h"
#include "engine/io/Log.h"
#include "engine/scene/Component.h"
#include <utility>
#include <vector>

namespace Engine {
// One pass over what is ending. Hooks may add to it, which ends in a further pass; those that do it for ever get an
// error instead.
class Ending {
  public:
    explicit Ending(int pass) : before(std::exchange(closed, closed || pass >= 4)) {}

    ~Ending() { closed = before; }

    Ending(const Ending&) = delete;

    static void CheckAdding() {
        if (closed) throw Error("Hooks add to what is being destroyed again and again.");
    }

  private:
    static inline bool closed = false;
    bool before;
};

// The running components that override one repeated hook, in order of enabling. What is added during a pass joins with
// the next one; what is removed leaves a gap until the pass is over.
class HookList {
  public:
    explicit HookList(int hookSlot) : slot(hookSlot) {}

    void Add(Component& component) {
        component.slots[slot] = static_cast<std::int32_t>(entries.size());
        entries.push_back(&component);
    }

    void Remove(Component& component) {
        std::int32_t& place = component.slots[slot];
        if (place < 0) return;
        entries[static_cast<std::size_t>(place)] = nullptr;
        place = -1;
        ++gaps;
    }

    template <void (Component::*hook)()>
    void Run() {
        std::size_t i = 0, end = entries.size();
        while (i < end) {
            try {
                for (; i < end; ++i)
                    if (Component* component = entries[i]) (component->*hook)();
            } catch (...) {
                Log::Exception(entries[i] ? entries[i]->Describe() : "a component that has just ended");
                ++i;
            }
        }
        if (gaps > entries.size() / 4) Close();
    }

    static HookList step, frame, late;
    static void RunStarts(); // Started, where it is due

  private:
    void Close();
    int slot;
    std::vector<Component*> entries;
    std::size_t gaps = 0;
};
} // namespace Engine
