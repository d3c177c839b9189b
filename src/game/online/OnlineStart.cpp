/*
 * Brings the process into an online fight, as room server or as client, by filling the shared
 * FightConfig and then handing over to Fight. The server path reads the command line, sets frame
 * rate and server mode and opens the server; an exception on the way goes to Abort, which quits.
 * The client paths take the room's address from the command line or from their arguments. As a
 * component in a scene, the class passes frames and physics steps on to Fight. While a server has
 * no room yet, it also watches for a lost manager and for too long a wait.
 */
#include "game/online/OnlineStart.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "engine/ui/UiText.h"
#include "game/Hooks.h"
#include "game/assets/Assets.h"
#include "game/audio/SoundManager.h"
#include "game/fight/level/Fight.h"
#include "game/online/FightConfig.h"
#include "game/online/FightInterface.h"
#include "game/online/PvpServer.h"
#include "game/package/PackageInfo.h"
#include "game/utils/Utils.h"

namespace Online {
using namespace Engine;
using Game::Fight, Game::Logger;
REGISTER(OnlineStart)

namespace {
constexpr int ServerFramesPerSecond = 20;
constexpr float MaxSecondsWithoutRoom = 60;

// The words of the command line; a launcher may pass several of them as one argument.
class Keys {
  public:
    // The words are views and not copies, so the strings of App::Arguments() must outlive this
    // object. One argument "room_id=17 gm=1" becomes two words, and doubled spaces leave no empty
    // ones.
    Keys() {
        for (const std::string& argument : App::Arguments())
            for (const std::string_view word : Text::Pieces(argument, " "))
                if (!word.empty()) words.push_back(word);
    }

    // Returns the value of the last word that has this key.
    std::string Get(std::string_view key, std::string_view otherwise = "") const {
        // Each match replaces the one before, so "gm=0 gm=1" gives "1". Callers pass the key with
        // its "=". As only the start of a word is compared, "server_ip=" doesn't match the word
        // "pvp_server_ip=...".
        for (const std::string_view word : words)
            if (word.starts_with(key)) otherwise = word.substr(key.size());
        return std::string(otherwise);
    }

    // Returns 0 if the key is missing, and throws if its value is no number of this type.
    template <class Number>
    Number GetNumber(std::string_view key) const {
        // The "0" stands in for a missing key only. A key that is there without a value hands its
        // empty value to the parse.
        const std::string value = Get(key, "0");
        if (const auto number = Text::Try<Number>(value)) return *number;
        throw Error(
            Text::Format("\"{0}{1}\" needs a number from 0 to {2}.", key, value, std::numeric_limits<Number>::max()));
    }

    bool Has(std::string_view key) const {
        return std::ranges::any_of(words, [key](std::string_view word) { return word.starts_with(key); });
    }

    std::vector<std::string_view> words;
};

// A launcher may pass more than this version knows, but a misspelt key should be seen.
void WarnOfUnknown(const Keys& keys) {
    constexpr std::string_view Known[] = {"pvp_server_ip", "pvp_server_port", "server_ip", "server_port",
                                          "room_id",       "mgrid",           "gm"};
    for (const std::string_view word : keys.words) {
        // Without a '=', find returns npos and substr keeps the whole word, so name equals word
        // and the next check passes over it. "rom_id=5" gives the name "rom_id", which isn't in
        // the list; it is logged, and the start goes on.
        const std::string_view name = word.substr(0, word.find('='));
        if (!word.starts_with('-') && name != word && std::ranges::find(Known, name) == std::end(Known))
            Logger::Warn("There is no key \"{0}=\".", name);
    }
}

// No key of the command line names a level, so both starts that read it set the level here.
void UseDefaultLevel() {
    FightConfig::MapId = FightInterface::LevelIdxToMapId(FightConfig::DefaultLevel, FightConfig::DefaultDiff);
}

// A bad port throws out of here. StartServer turns that into Abort, while StartClient passes it on
// to its caller.
void ReadOwnAddress(const Keys& keys) {
    FightConfig::ServerIp = keys.Get("server_ip=");
    FightConfig::ServerPort = keys.GetNumber<std::uint16_t>("server_port=");
}

void ReadServerKeys() {
    const Keys keys;
    for (const std::string_view word : keys.words) Logger::Info("arg is: {0}", word);

    WarnOfUnknown(keys);
    // The two sides differ if just one key is there. With neither, the room runs without a
    // manager.
    if (keys.Has("pvp_server_ip=") != keys.Has("pvp_server_port="))
        throw Error("A manager needs both keys, \"pvp_server_ip=\" and \"pvp_server_port=\".");

    const std::string manager = keys.Get("pvp_server_ip=");
    FightConfig::PvpServerIP = manager == "0.0.0.0" ? "127.0.0.1" : manager;
    FightConfig::PvpServerPort = keys.GetNumber<std::uint16_t>("pvp_server_port=");
    ReadOwnAddress(keys);
    FightConfig::RoomId = keys.GetNumber<std::uint64_t>("room_id=");
    FightConfig::MGRId = keys.GetNumber<std::uint64_t>("mgrid=");

    // Only the number 1 switches this on: a missing key reads as 0, and 2 leaves it off too.
    FightConfig::IsOpenGM = keys.GetNumber<int>("gm=") == 1;
    if (!FightConfig::IsOpenGM && Game::PackageInfo::Instance) Game::PackageInfo::Instance->disablegm = true;
}
} // namespace

void OnlineStart::InitOnlineConfig() {
    Game::SoundManager::isEnable = false;
    Game::Assets::bDebugShowLoadTime = false;
}

void OnlineStart::StartServer() {
    Logger::Info("StartServer");
    UseDefaultLevel();
    try {
        // The keys are read first, so that a bad one throws before the process has switched to
        // server mode or opened the server.
        ReadServerKeys();
        App::SetFrameRate(ServerFramesPerSecond);
        Logger::Info("[StartServer] ip:{0} pvp_port:{1} room_id:{2} port:{3} gm:{4}", FightConfig::PvpServerIP,
                     FightConfig::PvpServerPort, FightConfig::RoomId, FightConfig::ServerPort, FightConfig::IsOpenGM);

        App::SetServer(true);
        FightConfig::IsServerLoadingEnd = false;
        Fight::Ins->InitOnlineServer();
    } catch (const std::exception& error) {
        // Control may come back from Abort, so the return keeps InitText from announcing a search
        // for a match.
        Abort(error.what());
        return;
    }
    InitText();
}

void OnlineStart::InitText() {
    constexpr int FontSize = 50;
    const Ref<SceneObject> parent = Scene::Find("UI");
    if (!parent) return;

    const Ref<UiText> label = Scene::New("Text", parent)->Add<UiText>();
    label->SetText("匹配中...");
    label->SetFontSize(FontSize);
    label->SetBreaksLines(false);
    label->SetCutsAtBottom(false);
    label->SetFont(Game::Assets::Load<Font>("Assets/_Game/AssetBundle/Font/FZZCHJW.TTF", Game::Assets::Way::Temp10));
}

void OnlineStart::Abort(std::string_view reason) {
    // std::exchange returns the old value, so only the first reason is logged, while each call
    // asks to quit. Frame can come here again and again until the process is gone, and would
    // otherwise fill the log.
    if (!std::exchange(hasAborted, true)) Log::Error(reason);
    Game::Utils::QuitGame();
}

void OnlineStart::StartClient() {
    UseDefaultLevel();
    Logger::Info("不是错误的提示：StartClient");
    ReadOwnAddress(Keys());
    Fight::Ins->InitOnlineClient();
}

// Unlike the overload without arguments, this leaves FightConfig::MapId as it is, so the level has
// to be chosen before the call.
void OnlineStart::StartClient(const std::string& serverIp, std::uint32_t serverPort, std::uint32_t pidx) {
    FightConfig::ServerIp = serverIp;
    FightConfig::ServerPort = static_cast<int>(serverPort);
    Fight::Ins->LocalPlayerIndex = static_cast<int>(pidx);
    Fight::Ins->InitOnlineClient();
}

void OnlineStart::Created() {
    App::SetServer(IsServer);
    Game::Hooks::calls->StartDeveloperTools();
}

void OnlineStart::Frame() {
    // The fight is updated first, so a room that comes about in this very frame already ends the
    // wait below.
    Fight::Ins->Update(Time::Delta());
    if (!IsServer || Fight::Ins->room) return;

    // Without a manager there is no link to lose, and only the time limit applies. Attempts to
    // connect that fail aren't seen here; PvpServer counts those itself.
    if (PvpServer::IsLinkLost())
        Abort("The manager has closed the link without naming the room's players.");
    else if (Time::SinceLevelLoad() > MaxSecondsWithoutRoom)
        Abort(Text::Format("No room has come about in {0} s.", MaxSecondsWithoutRoom));
}

void OnlineStart::PhysicsStep() { Fight::Ins->FixedUpdate(Time::StepLength()); }

void OnlineStart::Quitting() { Fight::End(); }
} // namespace Online
