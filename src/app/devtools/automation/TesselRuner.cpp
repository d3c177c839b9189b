/*
 * Runs the agent that answers UI test requests over TCP. Init registers every entry of the
 * procedure table with a MsgParser, Run opens the server, and Frame polls it, so the server is
 * polled from the component's own frame. Answer takes the bytes a peer has sent, lets the parser
 * run the matching procedure and sends the reply between two fixed markers. TesselSdkInit creates
 * the agent and calls Init before Run, because a request that finds no parser gets an empty reply.
 */
#include "app/devtools/automation/TesselRuner.h"
#include "app/devtools/Gate.h"
#include "engine/io/Log.h"
#include "engine/io/LogListener.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "game/utils/Utils.h"

REGISTER(TesselSDK::TesselRuner, TesselSDK::TesselSdkInit)

namespace TesselSDK {
using namespace Engine;
using Game::ToolServer;

namespace {
constexpr int PortCount = 5;
constexpr std::string_view ReplyStart = "altstart::";
constexpr std::string_view ReplyEnd = "::altLog::::altend";
} // namespace

struct TesselRuner::Procedure {
    std::string_view name;
    std::string (TesselRuner::*run)(const Request& request);
    // Counts arguments without the name. As the name is piece 0, the value is also the index of
    // the last argument needed: with 1, a bare "findObjectByLevel" is refused.
    std::size_t needed = 0; // a request without these arguments is answered like one for an unknown procedure
};

const TesselRuner::Procedure TesselRuner::procedures[] = {
    {"getServerVersion", &TesselRuner::GetSDKVersion},
    {"enableLogging", &TesselRuner::enableLogging},
    {"closeConnection", &TesselRuner::closeHandler},
    {"findObject", &TesselRuner::findObjectHandler},
    {"tapObject", &TesselRuner::tapObjectHandler},
    {"findObjectsWhereNameContains", &TesselRuner::findObjectsWhereNameContainsHandler},
    {"getText", &TesselRuner::getTextHandler},
    {"setText", &TesselRuner::setTextHandler},
    {"findObjectAndTap", &TesselRuner::findObjectAndTapHandler},
    {"findObjectInRangeWhereNameContains", &TesselRuner::findObjectInRangeWhereNameContainsHandler, 1},
    {"objectExist", &TesselRuner::objectExistHandler},
    {"findAllObjectWhereTextContains", &TesselRuner::findAllObjectWhereTextContainsHandler, 1},
    {"getScreen", &TesselRuner::getScreenHandler},
    {"findChild", &TesselRuner::findChildHandler},
    {"findObjectByLevel", &TesselRuner::findObjectByLevelHandler, 1},
    {"tapScreen", &TesselRuner::tapScreenHandler},
    {"getRectTransformPoints", &TesselRuner::getRectTransformPointsHandler},
    {"getValueOnComponent", &TesselRuner::getValueOnComponentHandler},
    {"findObjectByPoint", &TesselRuner::findObjectByPointHandler},
    {"findObjectAllChildren", &TesselRuner::findObjectAllChildrenHandler},
    {"findAllObjectInRangeWhereTextContains", &TesselRuner::findAllObjectInRangeWhereTextContainsHandler},
    {"getPNGScreenshot", &TesselRuner::getPNGScreenshotHandler},
    {"dragObject", &TesselRuner::dragObjectHandler},
    {"debugMode", &TesselRuner::debugModeHandler},
    {"findAllText", &TesselRuner::findAllTextHandler},
    {"objectFind", &TesselRuner::objectFindHandler},
    {"getParent", &TesselRuner::getParentHandler},
};

void TesselRuner::Init() {
    Scene::Survive(Object());
    m_Handlers = std::make_shared<MsgParser>();
    for (const Procedure& procedure : procedures) {
        // The table entry is captured by value, and the member pointer in it is called on this
        // agent.
        const auto run = [this, procedure](std::vector<std::string> pieces) {
            const Request request(std::move(pieces));
            // Stands outside the try on purpose. What Text throws for a missing piece leaves the
            // callback and is answered by MsgParser, while failures inside the procedure become
            // text through DescribeFailure.
            if (procedure.needed > 0) request.Text(procedure.needed);
            try {
                return (this->*procedure.run)(request);
            } catch (const std::exception& error) {
                return DescribeFailure(error);
            }
        };
        m_Handlers->addMsgHandler(std::string(procedure.name), {this, run});
    }
}

void TesselRuner::Run() {
    // An agent that already listens keeps its server, so a second call changes nothing.
    if (server || ToolServer::address.empty() || !Game::DevTools::Allow("TesselRuner")) return;

    const auto answer = [this](const ToolServer::PeerPtr& peer) { Answer(peer); };
    // With the default port this tries 13000 to 13004. A server that cannot be made throws, which
    // leaves the member empty for the next try.
    for (int tried = port; tried < port + PortCount; ++tried) {
        try {
            server = std::make_shared<ToolServer>(tried, answer, ToolServer::Serves::FirstComer);
            Log::Say(Text::Format("Tcp server started and listening at {0}", server->Port()));
            return;
        } catch (const Engine::Error& error) {
            Log::Info(Text::Format("Tcp server bind to port {0} Failed!", tried));
            Log::Info("--- Failed Trace Begin ---");
            Log::LogAlways(error.what());
            Log::Info("--- Failed Trace End ---");
        }
    }
    Log::Error(Text::Format("Unable to find an unused port from {0} to {1}", port, port + PortCount));
}

void TesselRuner::stopListening() { server.reset(); }

void TesselRuner::Frame() {
    // The local copy keeps the server alive until Poll returns, even if a request resets the
    // member through stopListening.
    if (const auto polled = server) polled->Poll(); // a request may end the agent
}

// What arrives together is one request.
void TesselRuner::Answer(const ToolServer::PeerPtr& peer) {
    // Set before the request is handled, so that a procedure which replies later knows whom to
    // address.
    client = peer;
    // Empties the peer's buffer while reading it; otherwise the next request would begin with the
    // text of this one.
    const std::string request = Text::FromBytes(std::exchange(peer->received, {}));
    Send(peer, m_Handlers ? m_Handlers->HandleMessage(request) : "");
}

void TesselRuner::Send(const std::weak_ptr<ToolServer::Peer>& to, std::string_view text) {
    // A peer that has gone before a late reply is passed over. The reply "200" travels as
    // "altstart::200::altLog::::altend".
    if (const auto peer = to.lock()) peer->Send(std::string(ReplyStart).append(text).append(ReplyEnd));
}

std::string TesselRuner::GetSDKVersion(const Request&) { return "1.0.10.1"; }

std::string TesselRuner::enableLogging(const Request&) { return "200"; }

// Lets another driver connect beside this one.
std::string TesselRuner::closeHandler(const Request&) {
    if (server) server->Listen();
    return "";
}

void TesselSdkInit::StartAgent() {
    // Both Created and OnPrepared come here. Whichever call first finds the gates open makes the
    // agent, and the test of Runner turns the later one into a no-op.
    if (Runner || ToolServer::address.empty() || !Game::DevTools::AreAllowed() || !Game::Utils::IsEnableGM()) return;
    Runner = Object()->Add<TesselRuner>();
    try {
        Runner->Init();
        Runner->Run();
    } catch (const std::exception& error) {
        Log::Error(Text::Format("[ERROR] TesselSDk Reg MsgHandler Error. {0}", error.what()));
    }
}

void TesselSdkInit::OnPrepared() {
    if (const auto first = Scene::First<TesselSdkInit>()) first->StartAgent();
}

void TesselSdkInit::DestorySDK() {
    // Runner is cleared before the destruction starts, so code that runs during it already sees no
    // agent.
    if (const auto runner = std::exchange(Runner, {})) Scene::DestroyNow(runner);
}
} // namespace TesselSDK
