/*
 * Serves the testers' tools: a ping that is echoed, the server's errors shown on clients, and
 * markers where the server sees each unit. Errors take the longest way: the log listener queues
 * them on whatever thread logs, Flush later sends them to the testers from the main thread, and
 * the client's handler shows them. Errors and markers are switched by one request each, which
 * turns them on or off for the player who sends it. Reset ends the forwarding and forgets its
 * testers.
 */
#include "game/online/commands/DebugCommands.h"
#include "core/LogAlways.h"
#include "engine/io/LogListener.h"
#include "engine/reflect/Register.h"
#include "engine/text/Json.h"
#include "game/Hooks.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/combat/damage/ScopedValue.h"
#include "game/fight/level/GameMode.h"
#include "game/online/FightConfig.h"
#include "game/online/FightDebug.h"
#include "game/online/commands/Sending.h"
#include "game/online/link/Plausible.h"
#include "game/online/room/RoomPlayer.h"
#include <atomic>
#include <mutex>
#include <set>

namespace Online {
using namespace Engine;
using Game::DamageCompentList;

REGISTER(MessageOpenServerErr, MessageGetOnlinePos)

namespace {
// Limits what one Flush has to send when errors come in a flood; the ones beyond it are dropped.
constexpr std::size_t MaxErrorsPerStep = 16;
constexpr std::size_t MaxErrorCharacters = 2000; // of the text and of its trace, so that both fit a frame

// Owns its texts, because the views that a listener receives need not outlast the log call.
struct ErrorEntry {
    std::string content;
    std::string trace;
    Log::Kind type;
};

// The errors on their way to the testers. Any thread adds to `queued`; the rest belongs to the main thread.
struct ErrorForwarding {
    std::mutex mutex;
    std::vector<ErrorEntry> queued;
    // Atomic because logging threads read it without taking the lock.
    std::atomic<bool> isOpen = false;

    std::set<std::uint8_t> testers; // room indexes
    Log::Listener listener;
} forwarding;

// Per thread, so errors that other threads log during a flush are still queued for the next one.
thread_local bool isFlushing = false; // what the forwarding itself logs is not forwarded

void OnLogEntry(std::string_view text, std::string_view trace, Log::Kind kind) {
    if (kind == Log::Kind::Error)
        MessageServerError::SendToAllPlayer("[From Server] : " + std::string(text), trace, kind);
}
} // namespace

void MessagePing::SendToServer(int frameIndex) { Sending::ToServer(Command::GM_Ping, frameIndex); }

bool MessagePing::Process(RoomPlayer& player, MemReader& reader) {
    // The number goes back unchanged, so the client can tell which ping is answered.
    MessagePingRsp::SendToClient(player, reader.ReadInt());
    return true;
}

void MessagePingRsp::SendToClient(RoomPlayer& player, int frameIndex) {
    Sending::ToClient(player, Command::GM_PingRsp, frameIndex);
}

bool MessagePingRsp::Process(RoomPlayer&, MemReader& reader) {
    Game::Hooks::calls->ShowPing(reader.ReadInt());
    return true;
}

void MessageOpenServerErr::SendToServer() { Sending::ToServer(Command::OpenServerErr); }

bool MessageOpenServerErr::Process(RoomPlayer& player, MemReader&) {
    if (!FightConfig::IsOpenGM) return true;

    // erase returns 0 for a player who isn't in the set, and only then is she added. The first
    // request of player 4 makes the set {4} and opens the forwarding; her second empties it and
    // closes it again.
    if (!forwarding.testers.erase(player.index)) forwarding.testers.insert(player.index);
    forwarding.isOpen = !forwarding.testers.empty();
    // Only the server listens to its log, and only while at least one tester is left.
    forwarding.listener = forwarding.isOpen && FightConfig::IsServer() ? Log::Listener(OnLogEntry) : Log::Listener();
    return true;
}

bool MessageServerError::openServerError() { return forwarding.isOpen; }

void MessageServerError::SendToAllPlayer(std::string_view content, std::string_view trace, Log::Kind type) {
    // Checked before the lock, so logging costs next to nothing while nobody listens. The second
    // check keeps an error in sending from queueing another error for each flush to come.
    if (!forwarding.isOpen || isFlushing) return;

    const std::scoped_lock lock(forwarding.mutex);
    if (forwarding.queued.size() < MaxErrorsPerStep)
        forwarding.queued.push_back(
            {Text::Cut(content, 0, MaxErrorCharacters), Text::Cut(trace, 0, MaxErrorCharacters), type});
}

void MessageServerError::Flush() {
    if (!forwarding.isOpen) return;

    // The queue is swapped out under the lock and sent after it is released, so logging threads
    // never wait for the sending.
    std::vector<ErrorEntry> entries;
    {
        const std::scoped_lock lock(forwarding.mutex);
        entries.swap(forwarding.queued);
    }

    // Restores the flag when the function is left, also by an exception.
    const Game::ScopedValue flushing(isFlushing, true);
    for (const auto& player : Game::Fight::Players()) {
        // Entries are sent once and then gone: a tester who is not among the players at this
        // moment misses them.
        if (!forwarding.testers.contains(player->index)) continue;
        for (const ErrorEntry& entry : entries) SendToClient(*player, entry.content, entry.trace, entry.type);
    }
}

void MessageServerError::Reset() {
    // The listener goes first and the queue is cleared last, so that entries which arrive in
    // between are removed too.
    forwarding.listener.Remove();
    forwarding.testers.clear();
    forwarding.isOpen = false;

    const std::scoped_lock lock(forwarding.mutex);
    forwarding.queued.clear();
}

void MessageServerError::SendToClient(RoomPlayer& player, std::string_view content, std::string_view trace,
                                      Log::Kind type) {
    // The kind travels as a number in text form, which Process turns back.
    const auto entry =
        Json::Node::Object({{"content", content}, {"trace", trace}, {"type", std::to_string(static_cast<int>(type))}});
    Sending::ToClient(player, Command::SendServerError, Json::Write(entry));
}

bool MessageServerError::Process(RoomPlayer&, MemReader& reader) {
    const Json::Node entry = Json::Parse(reader.ReadString());
    const auto content = entry["content"].As<std::string>();
    const auto trace = entry["trace"].As<std::string>();
    const auto number = Text::Try<int>(entry["type"].As<std::string>());
    // The kind comes from the network, so it is checked before the cast. Text that is no number,
    // or a number outside the range that ends with Exception, is shown as a plain error.
    const bool isKnown = number && *number >= 0 && *number <= static_cast<int>(Log::Kind::Exception);
    const auto type = isKnown ? static_cast<Log::Kind>(*number) : Log::Kind::Error;

    Game::Hooks::calls->ShowServerLog(content, trace, type);
    Game::LogAlways("{0}", content); // it is the server's failure
    return true;
}

void MessageGetOnlinePos::SendToServer() { Sending::ToServer(Command::DisplayOnlinePos); }

bool MessageGetOnlinePos::Process(RoomPlayer& player, MemReader&) {
    // Works as a switch like the error request. Without IsOpenGM the set is left alone.
    if (FightConfig::IsOpenGM && !FightDebug::watchers.erase(player.index)) FightDebug::watchers.insert(player.index);
    return true;
}

void MessageNotifyDebugPosition::SendAllUnits(RoomPlayer& player) {
    // Players who did not ask for positions cost only this lookup. A watcher gets one command for
    // each living unit that isn't destructible.
    if (!FightDebug::watchers.contains(player.index)) return;

    for (const auto& unit : DamageCompentList::Instance().ComList)
        if (!unit->IsDestructible() && !unit->IsDead())
            SendToClient(player, unit->Index, unit->CurrPostion(), unit->CurrForward());
}

void MessageNotifyDebugPosition::SendToClient(RoomPlayer& player, int unitIndex, Vec3 position, Vec3 forward) {
    Sending::ToClient(player, Command::NotifyDebugPosition, unitIndex, position, forward);
}

bool MessageNotifyDebugPosition::Process(RoomPlayer&, MemReader& reader) {
    const auto unitIndex = static_cast<std::uint16_t>(reader.ReadInt());
    // All fields are read before the unit is looked up, so the reader stands behind this command
    // even if the client doesn't know the unit.
    const Vec3 position = Plausible(reader.ReadVec3());
    const Vec3 forward = Plausible(reader.ReadVec3());
    const auto unit = DamageCompentList::Instance().FindByIndex(unitIndex);
    if (!unit || !unit->Controller) return true;

    FightDebug::Data& marker = FightDebug::instence().FindByIndex(unitIndex);
    marker.obj->SetPosition(position);
    marker.obj->SetForward(forward);
    marker.obj->SetActive(true);
    // Records when the marker last had news from the server.
    marker.updateFrame = Game::GameMode::FrameCount();
    return true;
}
} // namespace Online
