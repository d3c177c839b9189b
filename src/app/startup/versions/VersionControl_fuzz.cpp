#include "app/startup/versions/VersionControl.h"
#include "engine/io/ByteStream.h"
#include <cstdlib>

// Whatever is accepted answers all questions, and reads back the same from what it writes.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    Game::VersionControl manifest;
    Engine::ByteReader reader({data, size});
    try {
        manifest.InitFrom(reader);
    } catch (const Engine::Error&) {
        return 0;
    }

    for (auto& [name, node] : manifest.abinfo) manifest.GetBundleDependAll(name, "");
    manifest.B2A();

    const Engine::Bytes written = manifest.ToBytes();
    const auto again = Game::VersionControl::FromBytes(written);
    if (!again || again->ToBytes() != written) std::abort();
    return 0;
}
