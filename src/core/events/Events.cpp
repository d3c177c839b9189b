/*
 * Keeps one channel for each event type and passes dispatched values to the listeners in it. A
 * persistent listener stands in the channel's event and in a second list, from which OnDestroy
 * fills the event again after clearing it.
 */
#include "core/events/Events.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"
#include <array>

REGISTER(Game::Events)

namespace Game {
struct Channel {
    Events::Event event;
    std::vector<Events::Listener> persistent;
};

// Never deleted, so listeners can still be removed while other statics are being destroyed.
static auto& channels = *new std::array<Channel, static_cast<std::size_t>(Events::Type::Max)>;

static Channel* Find(Events::Type type) {
    // A negative type turns into a huge index here, so one comparison rejects both ends.
    const auto index = static_cast<std::size_t>(type);
    return index < channels.size() ? &channels[index] : nullptr;
}

void Events::Register(Type type, const Listener& listener, bool dontDestroyOnLoad) {
    if (!listener) return Logger::Error("failed to register event: {0}, the pcall is null.", type);
    Channel* channel = Find(type);
    if (!channel) return;
    channel->event.Add(listener);
    if (dontDestroyOnLoad) channel->persistent.push_back(listener);
}

void Events::Remove(Type type, const Listener& listener) {
    Channel* channel = Find(type);
    if (!channel) return;
    channel->event.Remove(listener);
    // Without this, OnDestroy would bring the removed listener back.
    const auto found = std::ranges::find(channel->persistent, listener);
    if (found != channel->persistent.end()) channel->persistent.erase(found);
}

void Events::Dispatch(Type type, const Value& a, const Value& b, const Value& c, const Value& d) {
    if (Channel* channel = Find(type)) channel->event(a, b, c, d);
}

void Events::OnDestroy() {
    for (Channel& channel : channels) {
        channel.event.Clear();
        for (const Listener& listener : channel.persistent) channel.event.Add(listener);
    }
}
} // namespace Game
