#pragma once
#include "engine/bundle/Bundle.h"
#include "startup/IVersionControl.h"

namespace Game {
// A bundle as the manifest lists it.
struct BundleNode {
    std::int64_t size = 0;
    std::string hash;
    std::vector<int> deps; // places in the manifest's list of names; -1 for one that it lacks
    int flag = 0;          // 0: always updated; else its optional group
    bool updated = false;  // taken from the remote version
    bool instream = false; // ships inside the package
    DESCRIBE(BundleNode, (), size, hash, deps, flag, updated, instream)

    void SetDeps(const std::vector<std::string>& names, const IVersionControl& manifest);
};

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
