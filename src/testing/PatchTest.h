#pragma once
#include "app/devtools/build/OldStyle.h"
#include "app/devtools/build/Release.h"
#include "app/startup/patcher/UpdaterErrorCode.h"
#include "app/startup/versions/BaseNode.h"
#include "engine/routine/Routine.h"
#include "testing/GameTest.h"
#include <map>

namespace Game {
class VersionControl;
}

namespace Testing {
// The fixture for the updaters of old-style packages: a patch server's folder, a data folder, and the entry flow's
// manager without any node running. Its bundles are plain strings, since no updater opens them.
//
//     Publish({{"a.u", "old"}});
//     InstallPackage();
//     Publish({{"a.u", "new"}});
//     Nginx server(served);
//     Connect(server.Address(), UpdaterKind::Threaded);
//     EXPECT_EQ(Patch(), UpdaterErrorCode::None);
class PatchTest : public GameTest {
  public:
    using Files = std::map<std::string, std::string>; // contents by name

    enum class UpdaterKind { PerFrame, Threaded };

  protected:
    PatchTest();

    // Makes the server's next build of these bundles, signed. Those below "voice/" are optional.
    void Publish(const Files& bundles);
    // Signs the server's files anew, after a test has changed them.
    void Sign();
    // Leaves the data folder as the first run of a package of the last build does.
    void InstallPackage();

    // Starts the entry flow's manager for a package that this updater patches from this server.
    void Connect(const std::string& address, UpdaterKind kind);
    // Runs a routine to its end, or until the dialog opens. Returns its question, or None.
    Game::UpdaterErrorCode Run(Engine::Routine routine);
    // The version check alone. Its result is in `found`.
    Game::UpdaterErrorCode Check();
    // The version check and then, if that is due, the updater. Patch runs it, as Run does.
    static Engine::Routine CheckAndUpdate();
    Game::UpdaterErrorCode Patch();
    // Presses OK and goes on with the routine, as Run does.
    Game::UpdaterErrorCode Confirm();
    Game::UpdaterErrorCode GoOn();

    // Returns the content of a file in the data folder, or "missing".
    static std::string Stored(const std::string& name);
    static std::shared_ptr<Game::VersionControl> StoredManifest();

    const std::string shipped;
    const std::string served;     // what a web server has to serve
    const std::string serverRoot; // the package's folder in it
    const std::string serverBundles;
    Game::OldStyle::Options options;
    Game::Release release; // the last one
    Game::Update::PatchCheck found;

  private:
    Engine::RoutineHandle running;
};

void PrintTo(PatchTest::UpdaterKind kind, std::ostream* to);
} // namespace Testing
