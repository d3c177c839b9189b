#pragma once
#include "app/devtools/ToolServer.h"
#include "app/devtools/automation/Requests.h"
#include "engine/routine/Routine.h"
#include "engine/scene/Component.h"
#include <memory>

namespace Engine {
class Control;
}

// The agent of automated UI tests. A test driver connects to its port, sends a request such as
// "findObject;/Canvas/Start;path", and gets "altstart::" + the reply + "::altLog::::altend" before it sends the next.
namespace TesselSDK {
class TesselRuner : public Engine::Component {
  public:
    int port = 13000; // the first one tried
    bool debugModeDeepSearch = false;
    Engine::Ref<Engine::SceneObject> target; // what the last procedure found
    std::shared_ptr<MsgParser> m_Handlers;

    // Makes the procedures known, and keeps the agent over scene changes.
    void Init();
    // Opens the first free port of five, if the command line asks for ports.
    void Run();
    void stopListening();

    void Frame() override;

    void Quitting() override { stopListening(); }

    void Destroyed() override { stopListening(); }

    int ListeningPort() const { return server ? server->Port() : 0; }

    DESCRIBE_CLASS(TesselRuner, (Engine::Component)) {
        MEMBERS(TesselRuner, port, debugModeDeepSearch, target, Init, Run, stopListening, ListeningPort)
        d.Member("m_Handlers", &TesselRuner::m_Handlers, Engine::ReadOnly, Engine::NotSaved);
    }

  private:
    struct Procedure;
    static const Procedure procedures[];

    void Answer(const Game::ToolServer::PeerPtr& peer);
    // Outside the one reply to each request.
    static void Send(const std::weak_ptr<Game::ToolServer::Peer>& to, std::string_view text);

    // The procedures. What they throw becomes the reply.
    std::string GetSDKVersion(const Request& request);
    std::string enableLogging(const Request& request);
    std::string closeHandler(const Request& request);

    std::string findObjectHandler(const Request& request);
    std::string objectExistHandler(const Request& request);
    std::string findChildHandler(const Request& request);
    std::string findObjectByLevelHandler(const Request& request);
    std::string objectFindHandler(const Request& request);
    std::string getParentHandler(const Request& request);
    std::string findObjectsWhereNameContainsHandler(const Request& request);
    std::string findObjectInRangeWhereNameContainsHandler(const Request& request);
    std::string findObjectAllChildrenHandler(const Request& request);

    std::string tapObjectHandler(const Request& request);
    std::string findObjectAndTapHandler(const Request& request);
    std::string tapScreenHandler(const Request& request);
    std::string findObjectByPointHandler(const Request& request);
    std::string dragObjectHandler(const Request& request);

    std::string getPNGScreenshotHandler(const Request& request);
    std::string debugModeHandler(const Request& request);

    std::string findAllTextHandler(const Request& request);
    std::string findAllObjectWhereTextContainsHandler(const Request& request);
    std::string findAllObjectInRangeWhereTextContainsHandler(const Request& request);
    std::string getTextHandler(const Request& request);
    std::string setTextHandler(const Request& request);
    std::string getScreenHandler(const Request& request);
    std::string getRectTransformPointsHandler(const Request& request);
    std::string getValueOnComponentHandler(const Request& request);

    // The object of a path, which must be active; else NotFound.
    Engine::Ref<Engine::SceneObject> FindActive(const std::string& path);
    Engine::Ref<Engine::SceneObject> FindActive(const Record& handle);

    Engine::Routine GetPNGScreenshot(std::weak_ptr<Game::ToolServer::Peer> to);
    Engine::Routine DebugMode(std::weak_ptr<Game::ToolServer::Peer> to);

    std::shared_ptr<Game::ToolServer> server;
    std::weak_ptr<Game::ToolServer::Peer> client; // whose request is being answered
    Engine::RoutineHandle DebugModeEnumerator;
};

// Creates the agent, of which there is one at most. It stands in the entry scene, on an object of its own.
class TesselSdkInit : public Engine::Component {
  public:
    // Starts the agent of the entry scene once the package's settings are known.
    static void OnPrepared();
    static void DestorySDK();

    void Created() override { StartAgent(); }

    static inline Engine::Ref<TesselRuner> Runner;

    DESCRIBE(TesselSdkInit, (Engine::Component), DestorySDK, Runner)

  private:
    void StartAgent();
};
} // namespace TesselSDK
