#pragma once
#include "engine/routine/Callback.h"
#include "game/online/status/LocalStatus.h"
#include <set>

namespace Online {
DEFINE_ENUM(MsgType, int, Test = 1, ChickenReplaceWeapon = 2)

// One call. A test call carries one whole number; a weapon exchange five numbers, to the hundredth.
struct MsgData {
    MsgType type{};
    std::vector<float> param;
};

// Lets a client run an action on the room server, once, whatever the network loses. No entity has this record until
// both sides add it:
//
//     auto& calls = player.localStatus->CreateRecord<LocalCallServer>();
class LocalCallServer : public ClientStatus {
  public:
    static constexpr auto Slot = LocalStatusType::Chicken;

    using Handler = Engine::Callback<void(const MsgData& call)>;

    // Announces a kind of call that this client will make.
    void ClientRegisterCmd(MsgType type);
    // Adds a handler; those of one kind run in the order of their registration.
    static void ServerRegisterCmd(MsgType type, Handler handler);
    // Drops all handlers.
    static void OnDestroy();

    // Does nothing on the room server, for a kind that is not announced, or with too few parameters.
    void CallServer(MsgType type, std::vector<float> parameters);

    // A body is the oldest call that the server has not acknowledged.
    void WriteSince(std::uint32_t acknowledged, MemWrite& write) override;
    void Read(MemReader& reader) override;
    std::uint32_t VersionOfBody(std::uint32_t acknowledged) const override;

    void Reset() override { pendingCalls.clear(); }

  private:
    struct PendingCall : MsgData {
        std::uint32_t Version = 0;
    };

    std::set<MsgType> dicCMD;
    std::deque<PendingCall> pendingCalls; // oldest first
};
} // namespace Online
