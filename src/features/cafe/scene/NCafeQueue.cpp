/*
 * Keeps messages in order of arrival until a matching receiver takes them out.
 */
#include "features/cafe/scene/NCafeQueue.h"
#include "engine/reflect/Register.h"

REGISTER(Game::NCafeQueue)

namespace Game {
Engine::Ref<NCafeQueue> NCafeQueue::ins;

void NCafeQueue::Send(const Message& message, bool) {
    // Null is dropped here because the search dereferences each entry.
    if (message) queue.push_back(message);
}

NCafeQueue::Message NCafeQueue::GetDispatchMsg(std::uint32_t guid, NCafeAIType type) {
    // A guid of 0 and the kind None match nothing.
    const auto isFor = [&](const Message& message) {
        return (guid != 0 && message->destinationGuid == guid) ||
               (type != NCafeAIType::None && message->destinationType == type);
    };
    const auto found = std::ranges::find_if(queue, isFor);
    if (found == queue.end()) return nullptr;
    // Copied first, as erase invalidates the iterator.
    const Message message = *found;
    queue.erase(found);
    return message;
}
} // namespace Game
