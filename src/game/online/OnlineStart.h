#pragma once
#include "engine/scene/Component.h"

namespace Online {
// Starts an online fight, as the room server or as a client. As a component, it steps the fight until a level does.
class OnlineStart : public Engine::Component {
  public:
    // Switches off what a room server has no use for.
    static void InitOnlineConfig();
    // Starts the room server with the "key=value" words of the command line; docs/online.md lists them. A bad value
    // or a port that is taken ends the process.
    static void StartServer();
    // Shows that a match is being looked for, if the scene has an object "UI".
    static void InitText();
    // Logs why the room server can't go on, and ends the process.
    static void Abort(std::string_view reason);

    // Joins the room that "server_ip=" and "server_port=" of the command line name, in the default level.
    static void StartClient();
    // Joins a room as its player `pidx`.
    static void StartClient(const std::string& serverIp, std::uint32_t serverPort, std::uint32_t pidx);

    static inline bool hasAborted = false; // Abort has logged its reason

    bool IsServer = false;

    DESCRIBE_CLASS(OnlineStart, (Engine::Component)) {
        MEMBERS(OnlineStart, IsServer, InitOnlineConfig, StartServer)
        d.Member("StartClient", Engine::Overload<void()>(&OnlineStart::StartClient));
        d.Member("StartClient",
                 Engine::Overload<void(const std::string&, std::uint32_t, std::uint32_t)>(&OnlineStart::StartClient));
    }

  private:
    void Created() override;
    void Frame() override;
    void PhysicsStep() override;
    void Quitting() override;
};
} // namespace Online
