#include "app/sample/Client.h"
#include "app/devtools/gm/GM.h"
#include "app/devtools/recorder/qTrayInterface.h"
#include "app/localserver/LocalAccounts.h"
#include "app/localserver/LocalChannel.h"
#include "app/localserver/LocalManager.h"
#include "app/localserver/LocalPhone.h"
#include "app/localserver/PatchServer.h"
#include "app/localserver/RecordingServer.h"
#include "app/sample/Languages.h"
#include "app/sample/Quality.h"
#include "app/sample/StartNarrator.h"
#include "app/sample/UsedAccounts.h"
#include "app/startup/App.h"
#include "app/startup/bundles/BuildBundleDownloadMgr.h"
#include "app/startup/entry/Entry.h"
#include "app/startup/entry/NoticeNode.h"
#include "app/startup/patcher/UpdaterTip.h"
#include "core/Logger.h"
#include "core/Lua.h"
#include "engine/Error.h"
#include "engine/io/Console.h"
#include "engine/io/File.h"
#include "engine/io/LogListener.h"
#include "engine/io/Process.h"
#include "engine/io/Settings.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Controls.h"
#include "engine/ui/UiText.h"
#include "game/config/settings/Configure.h"
#include "game/config/settings/GameSetting.h"
#include "game/config/settings/Localization.h"
#include "game/config/tables/TableChecks.h"
#include "game/maps/Map.h"
#include "game/net/EnvirPackage.h"
#include "game/net/Net.h"
#include "game/package/Dir.h"
#include "game/ui/dialogs/Loading.h"
#include "game/utils/Utils.h"
#include <chrono>
#include <thread>

namespace Sample {
using namespace Game;
using namespace std::chrono_literals;
using Clock = std::chrono::steady_clock;
using Update::EntryMgr, Update::UpdaterTip;

namespace {
constexpr int MaxRetries = 2;
constexpr auto MaxSilence = 120s; // without a person, and without any progress
constexpr auto MaxSilenceAfterException = 3s;
constexpr auto FrameWithWindow = 16ms;
constexpr auto FrameWithoutWindow = 1ms;
constexpr auto UnreadNoticeStep = 100ms;

// A new-style package patches only the stages that the player has asked for. The sample's player wants them all.
void AskForAllStages() {
    using Downloads = Update::BuildBundleDownloadMgr;
    if (Engine::File::Exists(Downloads::FullPath())) return;

    Downloads::Data wanted;
    for (const char* name : {"stage1", "stage2"})
        wanted.stages.push_back(
            std::make_shared<Downloads::Stage>(Downloads::Stage{Downloads::EState::Complete, name}));
    // If the disk is full, the first run asks the player.
    Engine::Log::Guard(Downloads::FullPath(), [&] { Utils::SaveObject(Downloads::FullPath(), wanted); });
}

void CheckPatchServer(const std::string& address) {
    if (!address.empty() && !address.starts_with("https://") && !Dir::IsLoopbackUrl(address))
        throw Engine::Error("A patch server is named as https://HOST or http://localhost:PORT, not as \"" + address +
                            "\".");
}

std::string AccountOf(const Options& options) {
    if (!options.account.empty()) return options.account;
    const auto used = UsedAccounts::Accounts();
    return used.empty() ? "mika" : used.front();
}

bool IsInMenu() { return Map::isMain() && !Loading::IsOpen(); }

bool AreNoticesShown() {
    const auto node =
        EntryMgr::Ins ? std::dynamic_pointer_cast<Update::NoticeNode>(EntryMgr::Ins->GetCurNode()) : nullptr;
    return node && !node->IsNoticeEnd();
}

// Runs frames by the machine's clock, since the game waits for servers.
class Pace {
  public:
    explicit Pace(bool hasWindow) : hasWindow(hasWindow) {}

    void Step() {
        std::this_thread::sleep_until(last + (hasWindow ? FrameWithWindow : FrameWithoutWindow));
        const Clock::time_point before = std::exchange(last, Clock::now());
        const Clock::duration passed = !hasWindow && AreNoticesShown() ? UnreadNoticeStep : last - before;
        Engine::App::Step(std::chrono::duration<double>(passed).count());
    }

  private:
    const bool hasWindow;
    Clock::time_point last = Clock::now();
};

// Decides when a start without progress is given up: soon after an exception, which has most likely ended the entry
// flow's routine, as a mistake in a script does.
class Patience {
  public:
    bool IsExhausted(Clock::duration silence) const {
        const auto thrown = lastException.load();
        const bool hasThrown = thrown != Clock::time_point();
        return silence > MaxSilence ||
               (hasThrown && std::min(silence, Clock::now() - thrown) > MaxSilenceAfterException);
    }

  private:
    std::atomic<Clock::time_point> lastException{};
    Engine::Log::Listener listener{[this](std::string_view, std::string_view, Engine::Log::Kind kind) {
        if (kind == Engine::Log::Kind::Exception) lastException = Clock::now();
    }};
};
} // namespace

LangType ChosenLanguage() {
    return static_cast<LangType>(Engine::Settings::GetInt("language_type", static_cast<int>(LangType::en_US)));
}

std::vector<std::string> Options::Program() const {
    const std::string program = Engine::Path::FolderOf(Engine::Process::OwnProgram()) + "/squad"; // also for the tests
    return {program, content.empty() ? "--package=" + package : "--content=" + content};
}

void UseContent(const Options& options) {
    const bool isPacked = options.content.empty();
    if (isPacked && !Engine::File::Exists(options.package + "/app!assets/" + std::string(PackageInfo::file)))
        throw Engine::Error("There is no package \"" + options.package + "\": \"squad pack\" makes it.");
    if (!isPacked && !Engine::Folder::Exists(options.content))
        throw Engine::Error("There is no folder \"" + options.content + "\".");

    const std::string app = isPacked ? options.package + "/app" : options.content;
    Engine::Path::SetFolders({.data = options.data, .app = app, .package = app});
    App::UseBundle = isPacked;
    TableChecks::areOn = !isPacked;
    for (const std::string language : {"zh_cn", "zh_tc", "ja_jp", "en_us", "ko_kr"})
        if (options.isTcp) Configure::Override("Online", "use_tcp_" + language, "true");
    if (options.isShort) {
        Configure::Override("Match", "is_short", "true");
        Configure::Override("Pvp2", "team_kill_count", "5");
    }
    if (!isPacked) PackageInfo::adjust = [](PackageInfo& package) { package.disablegm = false; };
}

Client::Client(Options chosen) : options(std::move(chosen)), channel(std::make_unique<LocalChannel>()) {
    UseContent(options);
    CheckPatchServer(options.patchServer);
    ChooseGameServer();
    PackageInfo::adjust = [this, before = PackageInfo::adjust](PackageInfo& package) {
        if (before) before(package);
        AdjustPackage(package);
    };
    if (options.language != LangType::None) Localization::SetLang(options.language);
    AddPhoneServices(*channel->phone);
}

Client::~Client() {
    PackageInfo::adjust = nullptr;
    UNet::Net::Disconnect();
}

// The login script finds it in the section "Login" of the configuration.
void Client::ChooseGameServer() {
    std::string server = options.gameServer;
    if (server.empty()) {
        gameServer = std::make_unique<LocalServer>();
        // A tour begins with a new player, and leaves the person's own alone.
        const std::string folder = options.data + (options.IsTour() ? "/TourServer" : "/LocalServer");
        if (options.IsTour()) Engine::Folder::Delete(folder);
        accounts = std::make_unique<LocalAccounts>(*gameServer, folder);
        StartManager();
        server = "127.0.0.1:" + std::to_string(gameServer->Port());
    }

    const std::size_t colon = server.rfind(':');
    if (colon == server.npos || !Engine::Text::Try<std::uint16_t>(server.substr(colon + 1)))
        throw Engine::Error("A game server is named as HOST:PORT, not as \"" + server + "\".");
    Configure::Override("Login", "address", server.substr(0, colon));
    Configure::Override("Login", "port", server.substr(colon + 1));
    UsedAccounts::areKept = options.isByHand;
    Configure::Override("Login", "account", AccountOf(options));
}

// Serves the matches that she asks for in the lobby, with robots for the other players.
void Client::StartManager() {
    constexpr int ScoreForGold = 10;

    std::vector<std::string> command = options.Program();
    command.insert(command.end(), {"--data=" + options.data, "--server"}); // it reads the patches there
    if (options.isTcp) command.push_back("--tcp");
    if (GM::Open) command.push_back("gm=1");

    const auto pay = [this](const std::string& account, int score) { accounts->Pay(account, score / ScoreForGold); };
    const auto charge = [this](const std::string& account, int price) { return accounts->Pay(account, -price); };
    manager = std::make_unique<LocalManager>(*gameServer, LocalManager::Options{.servesOnce = false,
                                                                                .roomCommand = std::move(command),
                                                                                .roomLog = options.data + "/room.log",
                                                                                .onScore = pay,
                                                                                .charge = charge});
}

// Returns the chosen language, or another one if its texts are gone.
LangType Client::LanguageWithTexts() const {
    const Languages languages = FindLanguages(options);
    const LangType chosen = ChosenLanguage();
    const bool hasTexts =
        std::ranges::any_of(languages, [&](const auto& language) { return language.second == chosen; });
    return hasTexts ? chosen : languages.begin()->second;
}

void Client::AdjustPackage(PackageInfo& package) {
    package.langType = LanguageWithTexts();
    Quality::Choose();
    if (GM::Open && !package.disablegm && !recordings) StartRecordingServer();
    if (!App::UseBundle || !package.enableUpdate) return;

    if (package.isNewPack) AskForAllStages();
    EnvirParam& envir = EnvirPackage::Ins->mapEnvir[EnvirPackage::Ins->cur];
    if (!options.patchServer.empty()) {
        envir.updateUrl = options.patchServer + (options.patchServer.ends_with('/') ? "" : "/");
        package.ClearUrl();
    } else if (envir.updateUrl.empty() && package.arrUpdateUrl.empty()) {
        patchServer = std::make_unique<PatchServer>(options.package + "/server");
        envir.updateUrl = patchServer->Address();
    }
}

void Client::StartRecordingServer() {
    recordings = std::make_unique<RecordingServer>(options.data + "/LocalServer/recordings");
    Morvane::test::autotest::qTrayInterface::SetUploadIP("127.0.0.1", recordings->Port());
}

bool Client::StartAndLogIn() {
    StartNarrator narrator(Engine::App::WriteLine);
    const Patience patience;
    if (!Engine::Scene::LoadNow("Entry")) return false;

    for (Pace pace(options.isByHand); !IsInMenu(); pace.Step()) {
        if (Engine::App::IsQuitting()) return false;
        narrator.Listen();
        if (options.isByHand) continue;

        if (!GoOnAlone()) return false;
        if (patience.IsExhausted(narrator.Silence())) {
            Logger::Error("The start makes no progress in the node {0}.", EntryMgr::curType());
            return false;
        }
    }
    return true;
}

bool Client::GoOnAlone() {
    if (const auto failure = Lua::IsInit() ? Lua::GetInPath<std::string>("Lobby.loginFailure") : ""; !failure.empty()) {
        Logger::Error("The login has failed: {0}", failure);
        return false;
    }
    if (Update::Entry::Ins) Update::Entry::Ins->ClosePermission();
    if (!UpdaterTip::IsShow()) return true;

    using enum UpdaterErrorCode;
    const UpdaterErrorCode question = UpdaterTip::Ins->State();
    const std::string text = Engine::Text::Replace(UpdaterTip::Ins->error->Text(), "\n", " ");
    const bool isOffer = question == NetworkWiff || question == NetworkNotStable || question == AvaliableUpdatePackage;
    const bool isFinal = question == GotoDownloadApk || question == RestartUpdateCompleted;
    if (isFinal || (!isOffer && ++retries > MaxRetries)) {
        Logger::Error("The patch can't go on: {0}", text);
        return false;
    }

    Engine::App::WriteLine("The game asks: " + text + " Yes.");
    UpdaterTip::Ins->btnOK->Click();
    return true;
}
} // namespace Sample
