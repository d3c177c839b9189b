#pragma once
#include "engine/io/Bytes.h"
#include "engine/io/Log.h"
#include "engine/scene/SceneObject.h"
#include <cstdint>
#include <string>
#include <string_view>

namespace Engine {
class Routine;
}

namespace Game {
// Every call from the game to the layers above it: Hooks::calls->StartMap(). app/startup/Hooks.cpp says where each
// goes.
//
// Add a hook only where the function can't move down, and a flag (game/utils/RunState.h) won't do.
struct Hooks {
    // The start
    void (&StartMap)(); // the scene of a map has been created
    Engine::Routine (&VerifyDownloads)();
    bool (&CheckBundleCRC)(std::string_view bundleName, Engine::BytesView data);
    void (&OnDamagedBundle)(); // the asset loader has deleted one, which comes again at the next start
    void (&FetchBundleAgain)(const std::string& name); // at the next start, since it can't be opened
    std::uint32_t (&GetCRCValue)();
    std::string (&GetBuildVersion)();
    void (&FixRecordJson)();

    // Features
    void (&EndScene)(); // another map is about to be loaded
    void (&StepLive2D)();
    void (&PoseLive2D)();
    void (&PreloadLive2D)(int girlId, int suitId);
    bool (&IsComicPlaying)();
    void (&OnLogin)(std::uint64_t roleId); // the player's data is there, also after a new connection

    // The developers' tools
    void (&StartDeveloperTools)();
    void (&StepDeveloperTools)(); // once a frame
    void (&ClearCommandCounts)(); // a fight begins
    void (&WriteCommandCounts)(); // it ends
    void (&CountCommand)(int command);
    void (&CountReceivedBytes)(int bytes); // of the room's link
    // Returns true if the picture is reported, and not to be shown.
    bool (&CheckPicture)(std::string_view atlas, std::string_view picture);
    void (&CheckScreen)(const Engine::Ref<Engine::SceneObject>& ui);
    void (&ShowPing)(int frameIndex);
    void (&LeaveLevel)(); // it is being destroyed
    void (&ShowServerLog)(std::string_view content, std::string_view trace, Engine::Log::Kind type);

    static inline const Hooks* calls = nullptr; // set when the program loads
};
} // namespace Game
