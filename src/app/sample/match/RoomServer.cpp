#include "app/sample/match/RoomServer.h"
#include "app/sample/Client.h"
#include "app/sample/match/Scorekeeper.h"
#include "core/Logger.h"
#include "engine/io/Console.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "game/config/settings/Configure.h"
#include "game/online/OnlineStart.h"

namespace Sample {
using namespace Engine;

// The log is all that is seen of a room, so it isn't cut down to errors as a player's is.
static void LogEvents() {
    using Game::Logger;
    App::LogToOutput();
    Game::Configure::Override("Game", "MaxLogLevel", std::to_string(static_cast<int>(Logger::Level::Info)));
    Logger::keepsOnlyErrors = [] { return false; };
}

bool RunRoomServer(const Options& options) {
    App::QuitOnSignals();
    App::SetServer(true);
    LogEvents();
    UseContent(options);
    if (!Scene::LoadNow("OnlineServer")) return false;

    Scorekeeper::Create();
    App::Run();

    const bool hasEnded = Scorekeeper::hasLevelEnded;
    if (!hasEnded && !Online::OnlineStart::hasAborted) Log::Error("The room was closed before its match had ended.");
    return hasEnded;
}
} // namespace Sample
