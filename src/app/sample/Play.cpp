#include "app/sample/Play.h"
#include "app/devtools/ToolServer.h"
#include "app/devtools/inspector/NetServer.h"
#include "app/sample/Client.h"
#include "app/sample/Commentary.h"
#include "app/sample/Desktop.h"
#include "app/sample/Tour.h"
#include "app/sample/match/Scorekeeper.h"
#include "core/Logger.h"
#include "core/Lua.h"
#include "core/events/GameEvent.h"
#include "engine/io/Console.h"
#include "engine/io/File.h"
#include "engine/io/LogListener.h"
#include "engine/machine/StateMachine.h"
#include "engine/random/Random.h"
#include "engine/render/Texture.h"
#include "engine/routine/Routine.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "features/story/CartoonMgr.h"
#include "game/combat/bullets/SchoolBulletBase.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/config/settings/GameSetting.h"
#include "game/fight/level/GameMode.h"
#include "game/maps/Map.h"
#include "game/utils/Utils.h"
#include <map>

namespace Sample {
using namespace Engine;
using Game::eEventName, Game::GameMode, Game::GlobalEvent, Game::Logger, Game::Map;

namespace {
constexpr int FramesPerSecond = 30;
constexpr double FrameSeconds = 1.0 / FramesPerSecond;
constexpr int MapBeforeFirstLevel = 100;
constexpr double MaxLoadSeconds = 10;
constexpr double MaxOvertimeSeconds = 60; // for pauses, slow motion and the result

// Steps until the condition holds. Returns false if it still doesn't after so many seconds.
bool StepUntil(double maxSeconds, const std::function<bool()>& isDone) {
    for (double now = 0; !isDone(); now += FrameSeconds) {
        if (now >= maxSeconds || Engine::App::IsQuitting()) return false;
        Engine::App::Step(FrameSeconds);
    }
    return true;
}

// Keeps a picture of the frame with the most units and bullets.
class Photographer {
  public:
    void Look() {
        const int bullets = Game::SchoolBulletBase::BulletCount();
        const int bustle = bullets + static_cast<int>(Game::DamageCompentList::Instance().ComList.size());
        // Painting takes long, so only a clearly busier frame replaces the picture.
        if (GameMode::IsEnd() || bullets == 0 || bustle * 10 < mostBustle * 12) return;
        if (Scene::Find("UI_FightWarning")) return; // its banner hides the fight
        mostBustle = bustle;
        png = RenderTexture::Screen().ToPng();
    }

    void Save(const std::string& file) const {
        File::Write(file, png.empty() ? RenderTexture::Screen().ToPng() : png);
        Engine::App::WriteLine("A picture of the fight is in " + file + ".");
    }

  private:
    int mostBustle = 0;
    Bytes png;
};

// Answers the questions of a level's comics.
class ComicReader {
  public:
    void Answer() {
        const auto comic = Game::CartoonMgr::Ins;
        if (!comic || !comic->pnlChoices->IsActive()) return;

        // If the same line asks again, another answer may lead on.
        const int answer = timesAsked[comic->CurrStep()]++ % comic->pnlChoices->ChildCount();
        comic->Choice(answer); // does nothing if there are fewer
    }

  private:
    std::map<int, int> timesAsked; // by line
};

bool StartLevel(int level, std::uint32_t seed) {
    if (!EnterLevel(level, seed)) return false;
    Engine::App::WriteLine(Text::Format("Level {0}: {1} (seed {2})", level, Map::mapName(), seed));
    return true;
}

void OpenDesktop() {
    const Ref<SceneObject> desktop = Scene::New("Desktop");
    Scene::Survive(desktop);
    desktop->Add<Desktop>();
}

// Says so if there is no such screen.
bool HasScreen(const std::string& name) {
    const auto problem = name.empty() ? "" : Game::Lua::Call<std::string>("Screens.Problem", name);
    if (!problem.empty()) Logger::Error("{0}", problem);
    return problem.empty();
}

// Without a window, the player is whoever connects to the game's ports.
bool PlayByHand(const Options& options) {
    if (!options.screen.empty()) Game::Lua::Call("Screens.Open", options.screen);
    if (options.level != 0 && !StartLevel(options.level, options.seed)) return Engine::App::IsQuitting();

    if (!options.isByHand) {
        Engine::App::SetFrameRate(FramesPerSecond);
        Engine::App::QuitOnSignals();
    }
    OpenDesktop();
    Engine::App::Run();
    return true;
}

// Times are rounded to floats, so a seed gives the same fight only if that begins at the same time, however long the
// servers have taken. The frames before it fall on the same parts of a second, too, since the menu counts in them.
void StepToRoundTime() {
    constexpr double RoundSeconds = 30;
    constexpr double PartOfSecond = 0.5;
    Engine::App::Step(std::ceil(Time::PreciseNow()) + PartOfSecond - Time::PreciseNow());
    const double end = std::ceil(Time::PreciseNow() / RoundSeconds) * RoundSeconds;
    while (end - Time::PreciseNow() > 1) Engine::App::Step(1);
    Engine::App::Step(end - Time::PreciseNow());
}

bool PlayAutomatically(const Options& options) {
    StepToRoundTime();
    GameMode::SetIsAutoFight(true); // before the level, since that may begin with a comic, whose pages it turns, too
    if (!StartLevel(options.level == 0 ? 1 : options.level, options.seed)) return false;

    ComicReader reader;
    Photographer photographer;
    const auto eachFrame = [&] {
        reader.Answer();
        if (!options.picture.empty()) photographer.Look();
    };
    const bool hasEnded = RunLevel(eachFrame, Engine::App::WriteLine);
    if (!options.picture.empty()) photographer.Save(options.picture);
    return hasEnded;
}

bool PlayTour(const Options& options) {
    OpenDesktop();
    StepToRoundTime();
    Random::Seed(options.seed);
    Tour::seed = options.seed;
    return Tour::Play(options.screen, options.picture);
}

bool PlayTest(const Options& options) {
    StepToRoundTime();
    Random::Seed(options.seed);
    return Tour::PlayTest(options.test);
}

// Puts the player's choice of automatic play back at the end of a run that needed it, so that her next game waits for
// her.
class KeptAutoFight {
  public:
    KeptAutoFight() : before(Game::GameSetting::Instance().Settings().GS_autoFight) {}

    ~KeptAutoFight() { Game::GameSetting::Instance().SetAutoFight(before); }

    KeptAutoFight(const KeptAutoFight&) = delete;

  private:
    const std::uint32_t before;
};

// Ends the program when the match is over for this player, or won't come about.
Routine LeaveAfterMatch(std::string picture) {
    Photographer photographer;
    while (!Scorekeeper::hasPrinted) {
        if (const auto failure = Game::Lua::GetInPath<std::string>("PvpClient.failure"); !failure.empty()) {
            Logger::Error(failure);
            break;
        }
        if (!picture.empty()) photographer.Look();
        co_await NextFrame();
    }
    if (!picture.empty()) photographer.Save(picture);
    Engine::App::Quit();
}

bool PlayMatch(const Options& options) {
    Scorekeeper::Create();
    Game::Lua::Call("PvpClient.Join", options.joinLevel, /*isAutomatic=*/!options.isByHand);
    if (options.isByHand) {
        OpenDesktop();
    } else {
        Engine::App::SetFrameRate(FramesPerSecond);
        Start(LeaveAfterMatch(options.picture));
    }
    Engine::App::Run();
    return options.isByHand || Scorekeeper::hasPrinted;
}
} // namespace

bool EnterLevel(int level, std::uint32_t seed) {
    const auto before = GameMode::instance;
    Random::Seed(seed);
    if (!Map::Load(MapBeforeFirstLevel + level)) {
        Logger::Error("There is no level {0}: Map/map.txt lacks map {1}.", level, MapBeforeFirstLevel + level);
        return false;
    }

    if (StepUntil(MaxLoadSeconds, [&] { return !before && GameMode::IsBegin(); })) return true;
    if (!Engine::App::IsQuitting()) Logger::Error("Level {0} was loaded, but its fight has not begun.", level);
    return false;
}

bool RunLevel(const std::function<void()>& eachFrame, const std::function<void(const std::string&)>& say) {
    Commentary commentary(say);
    const auto hasResult = std::make_shared<bool>(false);
    const Game::GameEventHandler onEnd([hasResult](const Game::EventArguments&) { *hasResult = true; });
    GlobalEvent::add(eEventName::OnNotifyGameEnd, onEnd);

    const bool hasEnded = StepUntil(GameMode::instance->GameleftTime() + MaxOvertimeSeconds, [&] {
        commentary.Listen();
        eachFrame();
        return *hasResult;
    });
    GlobalEvent::remove(eEventName::OnNotifyGameEnd, onEnd);

    if (hasEnded) commentary.Finish();
    if (hasEnded && GameMode::instance->currEndReson() != Game::emGameEndType::GET_TimeOver) return true;
    for (const auto& machine : GameMode::instance->gameFsm)
        Logger::Error("The level does not end within its time: {0} stays in the state \"{1}\".", machine->Name(),
                      machine->ActiveName());
    return false;
}

bool Play(const Options& options) {
    std::atomic<int> errors = 0;
    std::atomic<int> failedDownloads = 0; // among them
    const Log::Listener counter([&](std::string_view text, std::string_view, Log::Kind kind) {
        if (!Log::IsFailure(kind)) return;
        ++errors;
        if (text.find("ownload") != text.npos) ++failedDownloads;
    });

    Client client(options);
    const bool isListening = !Game::ToolServer::address.empty() && options.picture.empty();
    const auto play = options.test != 0                 ? PlayTest
                      : options.joinLevel != 0          ? PlayMatch
                      : options.isByHand || isListening ? PlayByHand
                      : !options.screen.empty()         ? PlayTour
                                                        : PlayAutomatically;
    bool hasEnded = false;
    if (client.StartAndLogIn()) {
        errors -= failedDownloads; // they were tried again, and the patch is there
        if (!Game::ToolServer::address.empty()) RemoteDebugger::RemoteServer::BindRemoteDebuger();
        std::optional<KeptAutoFight> kept;
        if (!options.isByHand) kept.emplace();
        hasEnded = HasScreen(options.screen) && play(options);
    } else {
        hasEnded = options.isByHand && Engine::App::IsQuitting();
    }
    Engine::App::End();
    if (errors > 0) Engine::App::WriteLine(Text::Format("{0} error(s) were logged.", errors.load()));
    return hasEnded && errors == 0;
}
} // namespace Sample
