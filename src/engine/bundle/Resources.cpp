/*
 * Loads assets from the app's Resources folder and ends assets on request. BuiltIn turns a path
 * and a wanted type into the name of a file and reads its bytes, and the load functions go through
 * the one instance of it. UnloadUnused only queues its work, which runs in a later frame.
 */
#include "engine/bundle/Resources.h"
#include "engine/bundle/AssetStore.h"
#include "engine/io/File.h"
#include "engine/scene/Scene.h"

namespace Engine::Resources {
namespace {
class BuiltIn final : public AssetStore {
  public:
    std::optional<Bytes> BytesOf(std::string_view path) override {
        return IsThere(path) ? std::optional(File::ReadBytes(Folder().append(path))) : std::nullopt;
    }

    std::string StoredPath(std::string_view path, const Type& wanted) const override {
        // Takes longer paths as well: "Assets/Resources/UI/Logo" becomes "UI/Logo", as 11 is the
        // length of "/Resources/".
        if (const auto root = path.rfind("/Resources/"); root != path.npos) path.remove_prefix(root + 11);
        // A file with exactly this name comes before the endings of the wanted type.
        if (IsThere(path)) return std::string(path);
        for (std::string_view ending : AssetKind::EndingsOf(wanted))
            if (auto whole = std::string(path).append(ending); IsThere(whole)) return whole;
        return {};
    }

  private:
    static std::string Folder() { return Path::AppFolder() + "/Resources/"; }

    static bool IsThere(std::string_view path) {
        return !path.empty() && Path::StaysBelow(path) && File::Exists(Folder().append(path));
    }
};

BuiltIn& Store() {
    // Never destroyed, so it can still be used while other statics end.
    static auto& store = *new BuiltIn;
    return store;
}
} // namespace

Ref<Object> Load(std::string_view path, const Type& wanted) { return Store().Load(path, wanted); }

std::vector<Ref<Object>> LoadAll(std::string_view path, const Type& wanted) { return Store().LoadAll(path, wanted); }

void Unload(const Ref<Object>& asset) { Scene::DestroyNow(asset); }

void Adopt(const Ref<Object>& asset) { AssetStore::Adopt(asset); }

std::shared_ptr<Request<int>> UnloadUnused() {
    return Background::Load([] { return static_cast<int>(AssetStore::EndUnused()); });
}
} // namespace Engine::Resources
