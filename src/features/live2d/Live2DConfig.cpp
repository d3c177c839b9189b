/*
 * Reads a small text from the bundles and turns it into Live2DMgr::IsEncrypt.
 */
#include "features/live2d/Live2DConfig.h"
#include "engine/bundle/TextAsset.h"
#include "features/live2d/Live2DMgr.h"
#include "game/assets/Assets.h"

namespace Game {
void Live2DConfig::InitEncrypt() {
    constexpr std::string_view path = "Assets/_Game/AssetBundle/Live2D/girl111/l2d999/encrypt.txt";
    const auto mark = Assets::Load<Engine::TextAsset>(path, Cache::Unload::Temp10, /*showError=*/false);
    // A file that exists but fails to load gives false; only a missing one keeps the old value.
    if (mark || Assets::IsBundleFileExists(path)) Live2DMgr::IsEncrypt = mark && mark->Text() == "1";
}
} // namespace Game
