#include "app/sample/match/RoomServer.h"
#include "app/sample/Client.h"
#include "app/sample/match/Scorekeeper.h"
#include "core/Logger.h"
#include "engine/io/Console.h"
#include "engine/io/LogListener.h"
#include "engine/io/Settings.h"
#include "engine/reflect/Register.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "game/config/settings/Configure.h"
#include "game/online/FightConfig.h"
#include "game/online/OnlineStart.h"
#include "game/online/PvpServer.h"
#include <atomic>
#include <chrono>
#include <csignal>

namespace Sample {
using namespace Engine;

namespace {
std::atomic<bool> isStopWanted = false; // by a signal

// Ends the room on a signal. Once the level has ended, the room goes on for the seconds that it takes to report the
// result, and then ends by itself.
class StopOnSignal : public Component {
  public:
    void Frame() override {
        if (isStopWanted && !Scorekeeper::hasLevelEnded) App::Quit();
    }

    DESCRIBE(StopOnSignal, (Component))
};
REGISTER(StopOnSignal)

void ListenToSignals() {
    for (const int signal : {SIGTERM, SIGINT}) std::signal(signal, [](int) { isStopWanted = true; });
    const Ref<SceneObject> object = Scene::New("StopOnSignal");
    Scene::Survive(object);
    object->Add<StopOnSignal>();
}

// Returns "21:05:13 [17] ": the time of day in UTC, and the room's id.
std::string LineStart() {
    const std::chrono::hh_mm_ss time(
        std::chrono::floor<std::chrono::seconds>(std::chrono::system_clock::now().time_since_epoch()) %
        std::chrono::days(1));
    char text[48];
    std::snprintf(text, sizeof text, "%02d:%02d:%02d [%llu] ", int(time.hours().count()), int(time.minutes().count()),
                  int(time.seconds().count()), static_cast<unsigned long long>(Online::FightConfig::RoomId));
    return text;
}

// The log is all that is seen of a room, so it isn't cut down to errors as a player's is.
void LogEvents() {
    using Game::Logger;
    App::LogToOutput();
    Log::SetLineStart(&LineStart);
    Game::Configure::Override("Game", "MaxLogLevel", std::to_string(static_cast<int>(Logger::Level::Info)));
    Logger::keepsOnlyErrors = [] { return false; };
}
} // namespace

bool RunRoomServer(const Options& options) {
    App::SetServer(true);
    Settings::StopSaving(); // the player who has started it may use the same folder
    LogEvents();
    UseContent(options);
    if (!Scene::LoadNow("OnlineServer")) return false;

    Scorekeeper::Create();
    ListenToSignals();
    App::Run();

    if (Online::OnlineStart::hasAborted) return false;

    const bool hasEnded = Scorekeeper::hasLevelEnded;
    const bool isReported = Online::PvpServer::IsDismissed();
    if (!hasEnded)
        Log::Error("The room was closed before its match had ended.");
    else if (!isReported)
        Log::Error("The match has ended, but its result may not have reached the manager.");
    return hasEnded && isReported;
}
} // namespace Sample
