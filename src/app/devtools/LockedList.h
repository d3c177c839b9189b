#pragma once
#include <deque>
#include <mutex>
#include <utility>

namespace Game::DevTools {
// What the log hooks collect: any thread may add an entry. Above the limit the oldest entries are dropped.
template <class T>
class LockedList {
  public:
    explicit LockedList(std::size_t limit) : limit(limit) {}

    void Add(T entry) {
        const std::lock_guard guard(lock);
        if (entries.size() >= limit) entries.pop_front();
        entries.push_back(std::move(entry));
    }

    std::deque<T> Copy() const {
        const std::lock_guard guard(lock);
        return entries;
    }

    // Returns all entries and keeps none.
    std::deque<T> Take() {
        const std::lock_guard guard(lock);
        return std::exchange(entries, {});
    }

    void Clear() { Take(); }

  private:
    const std::size_t limit;
    mutable std::mutex lock;
    std::deque<T> entries;
};
} // namespace Game::DevTools
