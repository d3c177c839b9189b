/*
 * Swaps pairs of bytes in a few named bundles, at places that depend only on the seed and the
 * position, so one method serves both directions.
 */
#include "game/assets/bundles/BundleEncrypt.h"
#include "engine/io/File.h"
#include "engine/io/Log.h"

#ifndef BUNDLE_SEED
#define BUNDLE_SEED 20180521
#endif

namespace Game {
bool BundleEncrypt::IsOpen = true;
const Engine::OrderedSet<std::string> BundleEncrypt::names{"lua.u", "setting.u"};
std::uint32_t BundleEncrypt::seed = BUNDLE_SEED;

void BundleEncrypt::Decrypt(Engine::Bytes& bytes) {
    if (!IsOpen) return;
    // The pairs start at 1, 5, 9 and so on and never overlap. With seed 10, bytes 9 and 10 swap
    // because 10 % 9 = 1 is below 9 / 3 = 3.
    for (std::size_t i = 1; i + 1 < bytes.size(); i += 4)
        if (seed % i < i / 3) std::swap(bytes[i], bytes[i + 1]);
}

void BundleEncrypt::Encrypt(const std::string& folder) {
    if (!IsOpen) return;
    for (const std::string& name : names) {
        const std::string file = folder + "/" + name;
        if (!Engine::File::Exists(file)) {
            Engine::Log::Info("不存在此文件，已忽略：" + file);
            continue;
        }

        Engine::Bytes bytes = Engine::File::ReadBytes(file);
        // Running this twice on a folder restores its files.
        Decrypt(bytes);
        Engine::File::Write(file, bytes);
    }
}

void BundleEncrypt::Cleanup(const std::string& folder) {
    if (!IsOpen) return;
    for (const std::string& name : names)
        for (const char* ending : {"", ".manifest"}) Engine::File::Delete(folder + "/" + name + ending);
}
} // namespace Game
