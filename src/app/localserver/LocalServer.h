#pragma once
#include "core/Crypto.h"
#include "game/net/FrameHeader.h"
#include "protocol/ProtoMessage.h"
#include <functional>
#include <memory>
#include <string>

namespace Engine {
class TcpClient;
}

namespace gsproto {
struct PlayerNtf;
}

namespace Game {
// A small game server for tests and the sample game, on a free port of this machine. It verifies every account,
// exchanges keys, logs in, and answers what it was told to; on request it misbehaves. LocalAccounts gives its
// players their belongings.
//
//     LocalServer server;
//     server.On(gsproto::CMD_CHATTING_REQ, [](LocalServer::Session& session, const LocalServer::Frame& request) {
//         session.Answer(request, gsproto::CMD_CHATTING_RSP, gsproto::ChattingRsp());
//     });
//     UNet::Net::Connect("127.0.0.1", server.Port(), …);
//
// Handlers run one at a time, on another thread than the game's.
class LocalServer {
    class State;

  public:
    struct Frame {
        int id = 0;
        std::uint32_t serial = 0;
        Engine::Bytes body;

        template <class T>
        T As() const { // a broken body is an error
            T message;
            Check(message.Read(body));
            return message;
        }

      private:
        void Check(ProtoMessage::eReading reading) const;
    };

    // A connected client.
    class Session : public std::enable_shared_from_this<Session> {
      public:
        std::string account; // empty until it is verified
        bool isLoggedIn = false;

        void Send(int id, const ProtoMessage& message, std::uint32_t serial = 0, int retCode = 0);

        void Answer(const Frame& request, int id, const ProtoMessage& message, int retCode = 0) {
            Send(id, message, request.serial, retCode);
        }

        void SetKey(const std::string& key); // enciphers all that follows, both ways
        void LogOut(int retCode);            // tells the player why; the connection stays open
        void Cut();

      private:
        friend State;
        friend LocalServer;
        void Write(UNet::FrameHeader header, Engine::Bytes body);
        void Take(std::size_t size);

        State* server = nullptr;
        std::shared_ptr<Engine::TcpClient> socket; // none once it has ended
        Engine::Bytes buffer, received;
        bool isSilent = false;  // the network loses all that comes now
        std::size_t unread = 0; // bytes in the buffer that a stalled server hasn't looked at
        std::optional<std::pair<UNet::FrameHeader, Engine::Bytes>> late; // goes out after the next message
        Encryptor cipher;
    };

    using Handler = std::function<void(Session& session, const Frame& request)>;

    LocalServer();
    ~LocalServer(); // no handler runs any more
    int Port() const;

    void On(int id, Handler handler);               // replaces an earlier one
    void Push(int id, const ProtoMessage& message); // to all who are logged in
    // Sends to this account, if it is logged in.
    void PushTo(const std::string& account, int id, const ProtoMessage& message);
    // The listener runs like a handler, after the one, or the function of Do, that has logged a session in.
    void OnLoggedIn(std::function<void(Session& session)> listener);
    void Do(const std::function<void()>& function); // between two handlers
    void Kick(int retCode);                         // logs all players out
    // Logs a session in and sends the player's record; returns false if it has not been verified. Only for handlers.
    bool Admit(Session& session);
    // What a player gets with the login; an account has the same role id each time. Only for handlers and within Do.
    gsproto::PlayerNtf& Player(const std::string& account);

    enum class Fault {
        BadLength, // the header claims an impossible length
        BadBody,   // a length inside the message leads past its end
        Late,      // it goes out after the following message
    };
    void Spoil(Fault fault); // the next message to a player who is logged in

    // What becomes of a request. One is lost with all that follow on its connection, and a late one waits for
    // HandleLate.
    enum class Fate { Handled, Lost, Refused, Late };
    using Judge = std::function<Fate(const Frame& request)>;
    void JudgeRequests(Judge judge); // those of players who are logged in
    void HandleLate();

    void CutAfter(std::size_t bytes); // ends all connections once so much has travelled, in either direction
    void Stall(bool isStalled);       // it neither reads nor answers

  private:
    std::shared_ptr<State> state;
};
} // namespace Game
