#pragma once
#include "app/localserver/LocalServer.h"

namespace gsproto {
struct LoginRsp;
}

namespace Game {
// Keeps the accounts of a local server's players, in memory. A new one gets the sample's three girls with their
// weapons, a formation and a welcome mail. It answers the requests for mail, tasks, names, chat, comments and best
// teams, and offers one function to Player::CallServer:
//
//     "UpdateFormation"   {"id": 1, "groups": [{"card": GUID, "weapon": GUID}, …]}
class LocalAccounts {
  public:
    // Return codes of a refused login.
    static constexpr int WrongVersion = 10001;
    static constexpr int Banned = 10212;

    // The server must outlive this object.
    explicit LocalAccounts(LocalServer& server);

    // Refuses the account's logins from now on, with these reasons.
    void Ban(const std::string& account, const gsproto::LoginRsp& reasons);
    // Refuses clients of any other protocol version from now on.
    void RequireVersion(int version);

  private:
    class State;
    std::shared_ptr<State> state; // the server's handlers hold it too
};
} // namespace Game
