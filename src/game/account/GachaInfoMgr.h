#pragma once
#include <cstdint>

namespace gsproto {
struct GachaUpdateNtf;
struct PhoneMsgNtf;
} // namespace gsproto

namespace Game {
// What the player drew.
class GachaInfoMgr {
  public:
    // Replaces the history.
    static void GachaInfoData(const gsproto::PhoneMsgNtf& data);

    // Handlers of messages.
    static void GachaDataUpdateNtf(std::uint16_t code, const gsproto::GachaUpdateNtf& message);
};
} // namespace Game
