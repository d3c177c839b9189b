#pragma once
#include "app/sample/Options.h"
#include <functional>
#include <memory>

namespace Game {
class LocalAccounts;
class LocalChannel;
class LocalManager;
class LocalServer;
class PatchServer;
class RecordingServer;
} // namespace Game

namespace Sample {
// Returns the language that the player chose last; English at first.
Game::LangType ChosenLanguage();

// Tells the engine where the app and its data lie, and the entry flow whether there are bundles. Call it before the
// first scene is loaded. Throws if the package or the content's folder is missing.
void UseContent(const Options& options);

// The game as it runs on a phone, with stand-ins for the servers that the options don't name.
//
//     Client client(options);
//     if (client.StartAndLogIn()) EnterLevel(1, seed);
//     Engine::App::End();
class Client {
  public:
    // Calls UseContent, and starts the stand-ins, which run as long as this object lives.
    explicit Client(Options options);
    ~Client();

    // Runs the game from its first scene through the patch and the login to the menu, and tells each stage on the
    // console. Returns false if the program is closed before. Without a person it answers the game's questions itself,
    // and gives up with an error when a server keeps failing.
    bool StartAndLogIn();

  private:
    void ChooseGameServer();
    void StartManager();
    void StartRecordingServer();
    Game::LangType LanguageWithTexts() const;
    void AdjustPackage(Game::PackageInfo& package);
    // Returns false, with the reason in the log, if there is no way on without a person.
    bool GoOnAlone();

    const Options options;
    std::unique_ptr<Game::PatchServer> patchServer;
    std::unique_ptr<Game::LocalChannel> channel;
    std::unique_ptr<Game::LocalServer> gameServer;
    std::unique_ptr<Game::LocalAccounts> accounts;
    std::unique_ptr<Game::LocalManager> manager;       // of online matches against robots
    std::unique_ptr<Game::RecordingServer> recordings; // for developers
    int retries = 0;                                   // of failed downloads
};
} // namespace Sample
