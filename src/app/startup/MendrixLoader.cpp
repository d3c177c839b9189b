/*
 * Gives each listed module its patch: LoadPatchFile searches the places in turn and deciphers what
 * it finds, and InitPatchFile passes the images to the engine. The key is set before the first
 * image is loaded.
 */
#include "app/startup/MendrixLoader.h"
#include "core/Crypto.h"
#include "core/Logger.h"
#include "engine/bundle/Resources.h"
#include "engine/bundle/TextAsset.h"
#include "engine/io/File.h"
#include "engine/script/Patch.h"
#include "engine/time/Date.h"
#include "game/assets/Assets.h"
#include "game/assets/bundles/BundleTrust.h"
#include "game/package/BuildSettings.h"
#include "game/package/Dir.h"
#include "game/utils/Utils.h"

namespace Game {
using namespace Engine;

namespace {
const std::string Modules[] = {"game", "game-firstpass"};

std::optional<Bytes> FindForDevelopers(const std::string& path) {
    std::optional<Bytes> found;
    if (const std::string file = Path::Below(Dir::storage(), path); File::Exists(file)) {
        found = File::ReadBytes(file);
        // An empty file doesn't end the search here, but it is remembered. If there is no built-in
        // resource either, the empty result is returned and keeps LoadPatchFile from trying the
        // bundles, so a developer can switch a patch off with an empty file.
        if (!found->empty()) {
            Logger::Info("Load Success:{0}", file);
            return found;
        }
    }

    const auto builtIn = Resources::Load<TextAsset>(Path::WithEnding(path, ""));
    return builtIn ? builtIn->Bytes() : found;
}

std::optional<Bytes> FindInBundles(const std::string& path) {
    const std::string source = "Assets/_Game/Setting/UpdateCode/" + path;
    const std::string generated = "Assets/_Game/SettingGen/UpdateCode/" + path;
    if (!Assets::ins || !(Assets::IsBundleFileExists(source) || Assets::IsBundleFileExists(generated)))
        return std::nullopt;

    const auto asset = Assets::Load<TextAsset>(generated, Assets::Way::Temp10, /*showError=*/false);
    if (!asset) return std::nullopt;
    Logger::Info("Load Success:{0}", source);
    return asset->Bytes();
}
} // namespace

bool MendrixLoader::InitPatchFile() {
    bool areAllLoaded = true;
    try {
        Patches::SetKey(BundleTrust::Key());
        // All modules are unloaded before any is loaded, so a module whose file is gone doesn't
        // keep its former patch beside new ones.
        for (const std::string& module : Modules) Patches::Unload(module);

        for (const std::string& module : Modules) {
            const std::string name = module + ".patch.bytes";
            const std::optional<Bytes> image = LoadPatchFile(name);
            if (!image || image->empty()) {
                // A module without an image doesn't stop the others; it only makes the result
                // false.
                areAllLoaded = false;
                continue;
            }

            const Date start = Date::Utc();
            Patches::Load(module, *image);
            Logger::Info("patch {0}, using {1:0} ms", name, (Date::Utc() - start).TotalMilliseconds());
        }
    } catch (const std::exception& error) {
        Logger::Error("Error: MendrixLoader {0}", error.what());
        return false;
    }
    return areAllLoaded;
}

std::optional<Bytes> MendrixLoader::LoadPatchFile(const std::string& path) {
    std::optional<Bytes> stored = Utils::IsEnableGM() ? FindForDevelopers(path) : std::nullopt;
    if (!stored) stored = FindInBundles(path);
    // An empty image goes back as it is, so the caller can still tell that there is no patch.
    if (!stored || stored->empty() || BuildSettings::HotPatchKey.empty()) return stored;

    Encryptor cipher;
    cipher.Init(BuildSettings::HotPatchKey);
    return cipher.Decode(*stored);
}
} // namespace Game
