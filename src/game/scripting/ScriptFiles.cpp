// Tells the script host where the game's scripts lie.
#include "core/Lua.h"
#include "engine/bundle/TextAsset.h"
#include "engine/io/File.h"
#include "game/assets/Assets.h"
#include "game/utils/RunState.h"

namespace Game {
// Scripts that no bundle holds ship as plain files. A missing one isn't logged: "require" throws, which a script may
// catch.
static std::optional<std::string> ReadScript(const std::string& module) {
    const std::string shipped = Engine::Path::AppFolder() + "/Lua/" + module;
    if (!Assets::Exists("Assets/_Game/Lua/" + module + ".txt") && Engine::Path::StaysBelow(module) &&
        Engine::File::Exists(shipped))
        return Engine::File::ReadText(shipped);
    const auto asset = Assets::Load<Engine::TextAsset>(module, Cache::Unload::Temp10, /*showError=*/false);
    if (!asset) return std::nullopt;
    return std::string(asset->Bytes().begin(), asset->Bytes().end());
}

[[maybe_unused]] static const auto scriptSource =
    Lua::source = {.read = &ReadScript, .isServer = [] { return RunState::IsServerStart(); }};
} // namespace Game
