/*
 * Declares the entry points for mail messages. They are static and the class has no fields, so no
 * instance is needed. Messages come by reference, which lets forward declarations suffice; code
 * that reads their fields needs the full types.
 */
#pragma once
#include <cstdint>

namespace gsproto {
struct GetMailListRsp;
struct AddMailNtf;
struct GetMailItemsRsp;
struct SetReadFlagRsp;
struct DelMailRsp;
} // namespace gsproto

namespace Game {
// The player's mail.
class EmailManager {
  public:
    // Handlers of messages.
    static void LoadMailInfo(std::uint16_t code, const gsproto::GetMailListRsp& message);
    static void AddMailInfo(std::uint16_t code, const gsproto::AddMailNtf& message);
    static void GetMailItem(std::uint16_t code, const gsproto::GetMailItemsRsp& message);
    static void SetMailRead(std::uint16_t code, const gsproto::SetReadFlagRsp& message);
    static void DelMail(std::uint16_t code, const gsproto::DelMailRsp& message);
};
} // namespace Game
