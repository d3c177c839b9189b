/*
 * Runs the game's end of the inspector. The RemoteServer component creates the server when it is
 * enabled, drives it each frame through MainServer and drops it when disabled. A poll hands the
 * peer to NetServer::Receive, which cuts frames from its bytes and has CmdParsing call the
 * registered handlers. Answers go back through SendCommand to the peer that spoke last.
 */
#include "app/devtools/inspector/NetServer.h"
#include "app/devtools/Gate.h"
#include "app/devtools/inspector/C2SHandlers.h"
#include "engine/io/Console.h"
#include "engine/io/Log.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "engine/time/Time.h"
#include "game/assets/Assets.h"
#include "game/utils/Utils.h"

REGISTER(RemoteDebugger::CmdParsing, RemoteDebugger::NetServer, RemoteDebugger::MainServer,
         RemoteDebugger::RemoteServer)

namespace RemoteDebugger {
using namespace Engine;
using Game::ToolServer;

namespace {
constexpr double SecondsBetweenPolls = 0.2;
} // namespace

CmdExecResult CmdParsing::Execute(Cmd& cmd) const {
    try {
        // Reading the id moves the command on to its arguments, where the handler begins.
        // Exceptions become Failed, so one bad command doesn't keep the frames behind it from
        // running.
        const NetCmd id = cmd.ReadNetCmd();
        const CmdHandler* handler = handlers.Find(id);
        if (!handler) return CmdExecResult::HandlerNotFound;
        return (*handler)(id, cmd) ? CmdExecResult::Succ : CmdExecResult::Failed;
    } catch (const std::exception& error) {
        App::WriteLine(Text::Format("[cmd] Execution failed. ({0})", error.what()));
        return CmdExecResult::Failed;
    }
}

NetServer::NetServer(int port) {
    // When refused, server stays null: Update then does nothing and Port returns 0.
    if (ToolServer::address.empty() || !Game::DevTools::Allow("The scene inspector")) return;
    Log::Guard("the scene inspector's port", [&] {
        const auto receive = [this](const ToolServer::PeerPtr& peer) { Receive(peer); };
        server = std::make_shared<ToolServer>(port, receive, ToolServer::Serves::Newcomer);
    });
}

void NetServer::Update() {
    if (const auto polled = server) polled->Poll(); // a command may close it
}

void NetServer::Receive(const ToolServer::PeerPtr& peer) {
    // Set before any command runs, so that answers sent from within a handler already reach this
    // peer.
    viewer = peer;
    while (auto cmd = TakeFrame(peer->received, ToolServer::MaxReceivedBytes)) {
        const CmdExecResult result = parser.Execute(*cmd);
        if (result == CmdExecResult::Failed) LogMsgToClient("net cmd execution failed");
        if (result == CmdExecResult::HandlerNotFound) LogMsgToClient("net cmd unknown, handler not find");
    }
}

void NetServer::SendCommand(const Cmd& cmd) {
    // Once the peer is gone, the command is dropped.
    if (const auto peer = viewer.lock()) peer->Send(FrameOf(cmd));
}

void NetServer::LogMsgToClient(const std::string& szMsg) {
    Log::Guard("a message to the viewer", [&] { SendCommand(Cmd(NetCmd::S2C_Log, szMsg)); });
}

MainServer& MainServer::Instance() {
    static MainServer instance;
    return instance;
}

void MainServer::Init(int port) {
    net_server = std::make_shared<NetServer>(port);
    C2SHandlers::Instance().Init(net_server);
}

void MainServer::Update() {
    const double now = Time::PreciseReal();
    // After a poll at 10.0 seconds, a frame at 10.15 is skipped and one at 10.25 polls again.
    if (now - lastPoll <= SecondsBetweenPolls) return;
    if (const auto polled = net_server) polled->Update(); // a command may end it
    lastPoll = now;
}

void RemoteServer::BindRemoteDebuger() {
    if (!Game::Assets::ins || !Game::DevTools::Allow("BindRemoteDebuger")) return;
    Game::Utils::CheckandBindComponent<RemoteServer>(Game::Assets::ins->Object(), /*bEnable=*/true);
    Log::Warning("BindRemoteDebuger success.");
}

void RemoteServer::Created() {
    // The first component stays the instance. The other hooks ask IsInstance, so an extra one can
    // neither restart nor stop the first one's server.
    if (instance) return Scene::Destroy(this);
    instance = this;
    Scene::Survive(Object());
}

void RemoteServer::Enabled() {
    // Each enabling builds a new server, so a changed port counts from the next enabling on.
    if (IsInstance()) MainServer::Instance().Init(port);
}

void RemoteServer::Frame() {
    if (IsInstance()) MainServer::Instance().Update();
}

void RemoteServer::Disabled() {
    if (IsInstance()) MainServer::Instance().UnInit();
}
} // namespace RemoteDebugger
