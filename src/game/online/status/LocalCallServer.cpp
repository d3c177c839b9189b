/*
 * Sends calls from a client to the room server, one in each body. CallServer queues a call under a
 * new version, WriteSince drops what has been acknowledged and writes the oldest one left, and
 * Read runs the handlers of its kind. A kind has to be announced with ClientRegisterCmd before it
 * can be called. The handlers are shared by all instances, while the queue and the announced kinds
 * belong to each.
 */
#include "game/online/status/LocalCallServer.h"
#include "core/Logger.h"
#include "game/online/FightConfig.h"
#include "game/online/status/Entries.h"

namespace Online {
using Game::Logger;

namespace {
constexpr int Hundredths = 100;
constexpr float Hundredth = 0.01f;
constexpr int ExchangeParameters = 5;
constexpr int MaxParameters = 16;

std::vector<std::pair<MsgType, LocalCallServer::Handler>> dicEvent;

int NeededParameters(MsgType type) { return type == MsgType::ChickenReplaceWeapon ? ExchangeParameters : 1; }

// Returns nothing for an unknown kind, or a count out of range.
std::optional<MsgData> ReadCall(MemReader& reader) {
    MsgData call{.type = static_cast<MsgType>(reader.ReadInt())};
    if (call.type != MsgType::Test && call.type != MsgType::ChickenReplaceWeapon) return std::nullopt;

    const int needed = NeededParameters(call.type);
    // A test call has no count in its body; its single number follows the type directly.
    const int count = call.type == MsgType::Test ? needed : reader.ReadInt();
    if (count < needed || count > MaxParameters) return std::nullopt;

    // The list gets the announced size, but only the needed values are in the body. A count of 8
    // gives five numbers and three zeros.
    call.param.resize(count);
    for (int i = 0; i < needed; ++i) call.param[i] = static_cast<float>(reader.ReadInt()) * Hundredth;
    return call;
}
} // namespace

void LocalCallServer::ClientRegisterCmd(MsgType type) {
    if (!dicCMD.insert(type).second) Logger::Info("已经注册了，请勿重复注册");
}

void LocalCallServer::ServerRegisterCmd(MsgType type, Handler handler) {
    dicEvent.emplace_back(type, std::move(handler));
}

void LocalCallServer::OnDestroy() { dicEvent.clear(); }

void LocalCallServer::CallServer(MsgType type, std::vector<float> parameters) {
    if (FightConfig::IsServer()) return;
    if (!dicCMD.contains(type)) {
        Logger::Info("此类型并未注册，无法执行");
        return;
    }
    // WriteSince indexes the parameters without a check, so a call with too few must not get into
    // the queue.
    if (!FightConfig::IsOnlineClient() || std::ssize(parameters) < NeededParameters(type)) return;

    UpdateVersion();
    pendingCalls.push_back({{type, std::move(parameters)}, Version});
}

std::uint32_t LocalCallServer::VersionOfBody(std::uint32_t acknowledged) const {
    // With 3 acknowledged and calls 4 and 5 waiting, this gives 4, so the acknowledgement covers
    // only the call that was sent and 5 follows later.
    return LastVersionThatFits(*this, acknowledged, pendingCalls, /*maxCount=*/1);
}

void LocalCallServer::WriteSince(std::uint32_t acknowledged, MemWrite& write) {
    DropAcknowledgedEntries(acknowledged, pendingCalls);
    if (pendingCalls.empty()) return;

    const MsgData& call = pendingCalls.front();
    write.WriteInt(static_cast<int>(call.type));
    if (call.type == MsgType::Test) {
        // The fraction is cut before scaling: 2.75 is sent as 200 and read as 2. In an exchange it
        // is sent as 275 and read as 2.75.
        write.WriteInt(static_cast<int>(call.param[0]) * Hundredths);
        return;
    }

    write.WriteInt(static_cast<int>(call.param.size()));
    for (int i = 0; i < ExchangeParameters; ++i) write.WriteInt(static_cast<int>(call.param[i] * Hundredths));
}

void LocalCallServer::Read(MemReader& reader) {
    const auto call = reader.GetRemainderLength() > 0 ? ReadCall(reader) : std::nullopt;
    if (!call) return;

    // Loops over a copy, so a handler may add or drop handlers without upsetting the loop.
    for (const auto& [type, handler] : std::vector(dicEvent))
        if (type == call->type) handler(*call);
}
} // namespace Online
