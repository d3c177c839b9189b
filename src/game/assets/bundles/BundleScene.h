#pragma once
#include "engine/bundle/Bundle.h"

namespace Game {
// Which bundle holds a scene, also when the manifest doesn't know it.
class BundleScene {
  public:
    static inline std::string SceneFolder; // where DownloadSceneBundle last looked for a bundle

    static std::string GetBundleName(std::string_view sceneName);
    static std::string GenerateBundleNameInBuildScene(std::string_view sceneName, bool isContainPostfix = true);
    // The variant that ships with the package and is never patched.
    static std::string GetDontUpdateBundleName(std::string_view sceneName);
    static std::string GetScenePath(std::string_view sceneName);
    static std::string Url(std::string_view path);
    // Null when the manifest doesn't know the scene's bundle.
    static std::shared_ptr<Engine::Request<Engine::Ref<Engine::Bundle>>>
    DownloadSceneBundle(std::string_view sceneName);

    DESCRIBE(BundleScene, (), SceneFolder, GetBundleName, GenerateBundleNameInBuildScene, GetDontUpdateBundleName,
             GetScenePath, Url)
};
} // namespace Game
