#include "app/startup/bundles/BuildBundlePack.h"
#include "engine/Error.h"
#include "engine/io/File.h"
#include "engine/io/Hash.h"

namespace {
// All files of an accepted pack can be read, and lie below the folder that they are written to.
void Read(Engine::BytesView pack) {
    Game::PackBundleInfo index;
    try {
        index = Game::Update::BuildBundlePack::ReadIndex(pack);
    } catch (const Engine::Error&) {
        return;
    }

    for (const Game::PackBundleNode& node : index.lstPackNode) {
        Engine::Path::Below("data/", node.bundleName);
        const Engine::BytesView bytes = node.In(pack);
        Engine::Crc32(Engine::Bytes(bytes.begin(), bytes.end()));
    }
}
} // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    Read({data, size});

    // Chance would hardly find a whole index, so the input is also tried as the fields of a file in one.
    const std::string fields(reinterpret_cast<const char*>(data), size);
    for (const char* field : {"bundleName\":\"", "nStart\":", "nLength\":"}) {
        const std::string index = R"({"lstPackNode":[{"bundleName":"a","nStart":2,"nLength":3,")" + (field + fields) +
                                  (field[0] == 'b' ? "\"}]}" : "}]}");
        const auto length = static_cast<std::int32_t>(index.size());
        const std::string pack = "payload" + index + std::string(reinterpret_cast<const char*>(&length), sizeof length);
        Read({reinterpret_cast<const std::uint8_t*>(pack.data()), pack.size()});
    }
    return 0;
}
