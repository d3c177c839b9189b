#pragma once
#include "game/net/Net.h"

namespace UNet {
// Requests that mustn't get lost with a connection: each goes out again after the player's next login, until the server
// has answered it. So the server may get one twice, and has to bear that.
//
//     KeptRequests::Send<gsproto::TaskValueChangeRsp>(gsproto::CMD_TASK_CHANGE_REQ, request,
//                                                     [](std::uint16_t code, const gsproto::TaskValueChangeRsp&) { …
//                                                     });
class KeptRequests {
  public:
    // The callback gets the first answer.
    template <class Answer, class Message, class F>
    static void Send(int messageId, const Message& message, F callback) {
        const std::uint64_t ticket = ++lastTicket;
        Keep(ticket, [=] {
            Net::Send<Answer>(messageId, message, [=](std::uint16_t code, const Answer& answer) {
                if (Forget(ticket)) callback(code, answer);
            });
        });
    }

    // Sends again what the server owes this player an answer to, in the old order.
    static void Repeat();

    DESCRIBE_CLASS(KeptRequests, ()) { MEMBERS(KeptRequests, Repeat) }

  private:
    static void Keep(std::uint64_t ticket, std::function<void()> send);
    static bool Forget(std::uint64_t ticket); // returns false if it was forgotten before

    static std::uint64_t lastTicket;
};
} // namespace UNet
