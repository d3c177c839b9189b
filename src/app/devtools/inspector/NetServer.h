#pragma once
#include "app/devtools/ToolServer.h"
#include "app/devtools/inspector/Cmd.h"
#include "engine/containers/OrderedMap.h"
#include "engine/routine/Callback.h"
#include "engine/scene/Component.h"
#include <memory>

namespace RemoteDebugger {
DEFINE_ENUM(CmdExecResult, int, Succ, Failed, HandlerNotFound)

// Returns true if it has carried out the command, which stands behind its id.
using CmdHandler = Engine::Callback<bool(NetCmd id, Cmd& cmd)>;

class CmdParsing {
  public:
    void RegisterHandler(NetCmd id, const CmdHandler& handler) { handlers[id] = handler; }

    CmdExecResult Execute(Cmd& cmd) const;

    DESCRIBE(CmdParsing, (), RegisterHandler, Execute)

  private:
    Engine::OrderedMap<NetCmd, CmdHandler> handlers;
};

// The game's end of the connection. It serves one viewer, the newest.
class NetServer {
  public:
    // Listens if the command line asks for ports. A port that is taken is logged, and the server then stays alone.
    explicit NetServer(int port);

    void RegisterHandler(NetCmd id, const CmdHandler& handler) { parser.RegisterHandler(id, handler); }

    // Carries out what has arrived.
    void Update();
    void SendCommand(const Cmd& cmd);
    void LogMsgToClient(const std::string& szMsg);

    // Ends the connection and closes the port, once the command that asks for it has been answered.
    void Close() { server.reset(); }

    int Port() const { return server ? server->Port() : 0; }

    DESCRIBE_CLASS(NetServer, ()) {
        MEMBERS(NetServer, RegisterHandler, Update, SendCommand, LogMsgToClient, Close, Port)
        d.Constructor(Engine::Takes<int>{});
    }

  private:
    void Receive(const Game::ToolServer::PeerPtr& peer);

    std::shared_ptr<Game::ToolServer> server;
    std::weak_ptr<Game::ToolServer::Peer> viewer; // who has sent the last command
    CmdParsing parser;
};

// Polls the server five times a second.
class MainServer {
  public:
    static MainServer& Instance();

    void Init(int port);
    void Update();

    void UnInit() { net_server.reset(); }

    const std::shared_ptr<NetServer>& Server() const { return net_server; }

    DESCRIBE(MainServer, (), Instance, Init, Update, UnInit, Server)

  private:
    std::shared_ptr<NetServer> net_server;
    double lastPoll = 0;
};

// Lets a viewer look into the scene and change it, while it is enabled. There is one; further ones remove themselves.
class RemoteServer : public Engine::Component {
  public:
    int port = 4996;

    // Adds it to the game's own object, unless the package refuses the developers' tools.
    static void BindRemoteDebuger();

    void Created() override;
    void Enabled() override;
    void Frame() override;
    void Disabled() override;

    DESCRIBE(RemoteServer, (Engine::Component), port)

  private:
    bool IsInstance() const { return instance == this; }

    static inline Engine::Ref<RemoteServer> instance;
};
} // namespace RemoteDebugger
