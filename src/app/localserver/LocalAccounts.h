#pragma once
#include "app/localserver/LocalServer.h"

namespace gsproto {
struct LoginRsp;
}

namespace Game {
// Gives a local server's players their accounts, and lets the subjects in subjects/ answer their requests. Main thread
// only; the game must be running its frames.
class LocalAccounts {
  public:
    // Return codes of a refused login.
    static constexpr int WrongVersion = 10001;
    static constexpr int Banned = 10212;

    // The server must outlive this object. The accounts are kept in the folder, unless that is empty.
    explicit LocalAccounts(LocalServer& server, std::string folder = "");
    ~LocalAccounts();

    // Refuses the account's logins from now on, with these reasons.
    void Ban(const std::string& account, const gsproto::LoginRsp& reasons);
    // Gives a player gold, or takes it if the number is below 0, and tells her if she is online. Returns false, and
    // takes none, if she has less.
    bool Pay(const std::string& account, int gold);
    // Refuses clients of any other protocol version from now on.
    void RequireVersion(int version);

  private:
    class State;
    std::shared_ptr<State> state; // work that the server's thread has posted looks whether it is still there
};
} // namespace Game
