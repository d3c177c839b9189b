/*
 * Turns a scene's name into a bundle name, an asset path or a request that opens the bundle. A
 * bundle name is looked up through the scene's full path and falls back to one built by rule, so
 * any scene name but an empty one gives a result. Whether that bundle exists is asked just before
 * opening it.
 */
#include "game/assets/bundles/BundleScene.h"
#include "core/Logger.h"
#include "engine/io/File.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"
#include "game/assets/Assets.h"
#include "game/maps/ScenePath.h"
#include "game/package/Dir.h"

namespace Game {
using namespace Engine;
REGISTER(BundleScene)

std::string BundleScene::GetBundleName(std::string_view sceneName) {
    if (sceneName.empty()) return {};
    const std::string path = ScenePath::Instance().GetSceneFullPath(sceneName);
    const std::string name = Assets::GetBundleNameByAssetPath(path);
    return name.empty() ? GenerateBundleNameInBuildScene(sceneName) : name;
}

// "City" gives "scenes/ssc_city.u", or "scenes/ssc_city" without the postfix.
std::string BundleScene::GenerateBundleNameInBuildScene(std::string_view sceneName, bool isContainPostfix) {
    return Text::Lower("scenes/ssc_" + std::string(sceneName) + (isContainPostfix ? ".u" : ""));
}

std::string BundleScene::GetDontUpdateBundleName(std::string_view sceneName) {
    return "dontupdate/" + GetBundleName(sceneName);
}

std::string BundleScene::GetScenePath(std::string_view sceneName) {
    const std::string path = ScenePath::Instance().GetSceneFullPath(sceneName);
    return path.empty() ? std::string(sceneName) : path;
}

std::string BundleScene::Url(std::string_view path) {
    // Paths outside the data folder, and those that already have the scheme, come back unchanged.
    const bool isOwn = path.find(Path::DataFolder()) != path.npos && path.find("file:///") == path.npos;
    return (isOwn ? "file:///" : "") + std::string(path);
}

std::shared_ptr<Request<Ref<Bundle>>> BundleScene::DownloadSceneBundle(std::string_view sceneName) {
    SceneFolder = Dir::storage();
    const std::string name = GetBundleName(sceneName);
    // The name must stay below the folder, because it is appended to it as it is.
    return Assets::ExistsBundle(name) && Path::StaysBelow(name) ? Bundle::OpenLater(SceneFolder + name) : nullptr;
}
} // namespace Game
