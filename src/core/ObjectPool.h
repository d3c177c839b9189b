#pragma once
#include "core/Logger.h"
#include <algorithm>
#include <deque>
#include <memory>
#include <typeinfo>
#include <vector>

namespace Online {
// What a pool reuses. A record resets its fields in one of the two methods.
class PObject {
  public:
    virtual ~PObject() = default;

    virtual void OnAdd() {} // taken from the pool

    virtual void OnFree() {} // given back

  private:
    template <class T>
    friend class ObjectPool;
    bool inPool = false;
};

// Hands out records and takes them back for the next taker, the longest-returned one first.
template <class T>
class ObjectPool {
  public:
    std::shared_ptr<T> Alloc() { return Take<T>(unuse.begin()); }

    // A record of exactly the type U, which is T or derived from it.
    template <class U>
    std::shared_ptr<U> AllocByType() {
        return Take<U>(std::ranges::find_if(unuse, [](const auto& record) { return typeid(*record) == typeid(U); }));
    }

    void Free(std::shared_ptr<T> info) {
        if (!info || info->inPool) return Game::Logger::Error("free error.");
        // Short-lived records are mostly at the end.
        const auto used = std::find(list.rbegin(), list.rend(), info);
        if (used != list.rend()) list.erase(std::prev(used.base()));
        Return(std::move(info));
    }

    void FreeAll() {
        while (!list.empty()) {
            auto last = std::move(list.back());
            list.pop_back();
            Return(std::move(last));
        }
    }

    void Destroy() {
        FreeAll();
        unuse.clear();
    }

    int GetUnuseCount() const { return static_cast<int>(unuse.size()); }

  private:
    using Queue = std::deque<std::shared_ptr<T>>;

    template <class U>
    std::shared_ptr<U> Take(typename Queue::iterator free) {
        std::shared_ptr<U> record;
        if (free == unuse.end()) {
            record = std::make_shared<U>();
        } else {
            record = std::static_pointer_cast<U>(std::move(*free));
            unuse.erase(free);
        }
        record->inPool = false;
        list.push_back(record);
        record->OnAdd();
        return record;
    }

    void Return(std::shared_ptr<T> record) {
        record->inPool = true;
        record->OnFree();
        unuse.push_back(std::move(record));
    }

    Queue unuse;
    std::vector<std::shared_ptr<T>> list; // handed out, in the order taken
};
} // namespace Online
