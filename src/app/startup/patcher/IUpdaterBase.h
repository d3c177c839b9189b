#pragma once
#include "engine/io/Bytes.h"
#include <deque>
#include <mutex>
#include <optional>
#include <string>

namespace Game {
struct PackBundleNode;
}

namespace Game::Update {
// A queue between a worker and the main thread.
template <class T>
class LockedQueue {
  public:
    void Push(T item) {
        const std::lock_guard guard(lock);
        items.push_back(std::move(item));
    }

    // Takes the oldest item, or returns null.
    std::optional<T> Pop() {
        const std::lock_guard guard(lock);
        if (items.empty()) return std::nullopt;
        T item = std::move(items.front());
        items.pop_front();
        return item;
    }

    bool IsEmpty() const {
        const std::lock_guard guard(lock);
        return items.empty();
    }

    void Clear() {
        const std::lock_guard guard(lock);
        items.clear();
    }

  private:
    mutable std::mutex lock;
    std::deque<T> items;
};

// The base of the downloaders that work on a thread: it hands their attribution events to the main thread.
class IUpdaterBase {
  public:
    std::string storage; // the folder that it writes to, with a "/" behind

    virtual ~IUpdaterBase() = default;

    // Sends the queued events. Call it once a frame, on the main thread.
    virtual void OnUpdate();
    void SendAppFlysEventKR();
    void SendAdjustEventJP();

    // Any thread may queue an event.
    void CacheAppFlysEventKR(std::string eventName, std::string content);
    void CacheAdjustEventJP(std::string eventName, std::string content);

    // Notes in the local manifest that these bundles of a pack lie in the data folder.
    virtual void ModifyLocalVerion(std::span<const PackBundleNode> lstPackNode);
    // Replaces a file below `storage`, as BaseNode::SaveFile does. A name that leads outside is a failure.
    bool Write(const std::string& file, Engine::BytesView content, int size = 0, int beginIdx = 0) const;

  private:
    struct Event {
        std::string name;
        std::string content;
    };

    LockedQueue<Event> queueAF;
    LockedQueue<Event> queueAD;
};
} // namespace Game::Update
