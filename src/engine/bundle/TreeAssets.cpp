// Prefabs, scenes and animator controllers from bundles and the app's own folders.
#include "engine/animation/AnimatorController.h"
#include "engine/bundle/AssetKind.h"
#include "engine/bundle/Bundle.h"
#include "engine/bundle/Resources.h"
#include "engine/bundle/TextAsset.h"
#include "engine/io/File.h"
#include "engine/scene/Scene.h"
#include "engine/scene/TreeFile.h"
#include "engine/text/Text.h"
#include <algorithm>

namespace Engine {
// References are resolved while the tree is read: the reader hands a path and the wanted type back
// to `file.Find`.
static const AssetKind prefabs({".prefab"}, &TypeOf<SceneObject>, [](AssetFile& file) -> Ref<Object> {
    auto root =
        TreeFile::ReadPrefab(Text::FromBytes(file.bytes), file.path,
                             [&](std::string_view path, const Type& wanted) { return file.Find(path, wanted); });
    // The root takes the file's name, whatever it was called inside. A null root is passed on as
    // it is.
    if (root) root->SetName(file.name);
    return root;
});

// The lookup asks for an AnimatorController again, so one controller file can refer to another.
static const AssetKind controllers({".controller", ".overrideController"}, &TypeOf<AnimatorController>,
                                   [](AssetFile& file) -> Ref<Object> {
                                       return AnimatorController::Read(
                                           Text::FromBytes(file.bytes), file.path,
                                           [&](std::string_view name) { return file.Find<AnimatorController>(name); });
                                   });

// A scene ("*.scene") goes by its bare name or its whole path.
static std::optional<Scene::Plan> FromBundles(std::string_view name) {
    // The ending must match exactly, but the name may differ in case: "menu" finds
    // "Levels/Menu.scene" by its stem.
    auto isMeant = [&](const std::string& path) {
        return path.ends_with(".scene") &&
               (Text::EqualInAnyCase(path, name) || Text::EqualInAnyCase(Path::StemOf(path), name));
    };
    for (auto& bundle : Bundle::AllOpen()) {
        const auto paths = bundle->Paths();
        const auto path = std::ranges::find_if(paths, isMeant);
        if (path == paths.end()) continue;
        // The plan can run after this function has returned, so it holds copies of the bundle
        // handle and the path; `paths` is gone by then.
        return Scene::Plan{[bundle, path = *path] {
            if (auto text = bundle->Load<TextAsset>(path)) TreeFile::ReadScene(text->Text(), path, Bundle::Find);
        }};
    }
    return {};
}

// The app's own ones lie in its scenes folder and are numbered in the order of their names.
static std::optional<Scene::Plan> FromApp(std::string_view name) {
    // Unlike in bundles, the case of the name must match here. The plan also carries the scene's
    // number: the third file in the list gets 2.
    const auto files = Folder::Files(Path::AppFolder() + "/Scenes", ".scene");
    for (std::size_t i = 0; i < files.size(); ++i)
        if (Path::StemOf(files[i]) == name)
            return Scene::Plan{[file = files[i]] { TreeFile::ReadScene(File::ReadText(file), file, Bundle::Find); },
                               static_cast<int>(i)};
    return {};
}

// The constant exists for its initialiser, which adds both sources while the program's statics are
// set up, bundles first.
[[maybe_unused]] static const bool sources = (Scene::AddSource(FromBundles), Scene::AddSource(FromApp), true);
} // namespace Engine
