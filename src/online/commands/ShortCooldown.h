#pragma once

namespace Online {
// Asks the room server to toggle the developers' short cool-downs. Its handler must check the sender's right.
struct MessageShortCD {
    static void SendToServer();
};
} // namespace Online
