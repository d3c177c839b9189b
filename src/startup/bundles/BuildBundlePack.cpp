/*
 * Joins files into one pack and splits such a pack again. Pack appends the bytes of each file to a
 * stream while it notes their start and length, and puts this index behind them. Unpack works from
 * the end: the trailing length leads to the index, and the index leads to each file's bytes.
 * Starts count from the beginning of the pack, so nothing may be put in front of the files.
 */
#include "startup/bundles/BuildBundlePack.h"
#include "core/Logger.h"
#include "engine/Error.h"
#include "engine/io/ByteStream.h"
#include "engine/io/File.h"
#include "engine/io/Log.h"
#include "engine/reflect/Register.h"
#include "engine/text/Json.h"
#include "engine/text/Text.h"
#include <algorithm>
#include <limits>

namespace Game {
using namespace Engine;
REGISTER(PackBundleNode, PackBundleInfo)

namespace Update {
void BuildBundlePack::Pack(std::vector<std::string>& files, const std::string& packName, const std::string& inDir,
                           const std::string& outDir) {
    // Starts and lengths are read back into the int fields of PackBundleNode, so no offset may
    // pass this limit.
    constexpr std::size_t most = std::numeric_limits<std::int32_t>::max();
    // This reorders the caller's own list, and makes the pack independent of the order in which
    // the names came.
    std::ranges::sort(files);
    ByteStream pack;
    std::vector<Json::Node> nodes;
    std::string manifest;
    for (auto& name : files) {
        const std::string source = inDir + name;
        if (!File::Exists(source)) {
            Logger::Error("can not find pack file: {0}", source);
            continue;
        }
        const std::size_t start = pack.Length();
        const Bytes bytes = File::ReadBytes(source);
        // The earlier checks keep start at or below the limit, so this subtraction can't wrap
        // around, and the sum needs no test of its own.
        if (bytes.size() > most - start) throw Error("the pack " + packName + " would be larger than 2 GB");
        pack.WriteBytes(bytes);
        nodes.push_back(Json::Node::Object(
            {{"bundleName", name}, {"nStart", start}, {"nLength", bytes.size()}, {"hashKey", nullptr}}));
        manifest += source + "\n";
    }
    const std::string index = Json::Write(Json::Node::Object({{"lstPackNode", Json::Node::List(std::move(nodes))}}));
    pack.WriteBytes(Text::BytesOf(index));
    // The width is fixed so that Unpack can find the number without knowing anything else about
    // the pack.
    pack.Write<std::int32_t>(index.size());
    Folder::Create(Path::FolderOf(outDir + packName));
    File::Write(outDir + packName, pack.Bytes());
    File::Write(outDir + packName + ".manifest", manifest);
    Logger::Info("build custom pack {0} success.", packName);
}

void BuildBundlePack::Unpack(BytesView pack, const std::string& storagePath) {
    Logger::Info("unpack custom pack: {0}", storagePath);
    Log::Guard("unpacking into " + storagePath, [&] {
        constexpr std::size_t trailer = sizeof(std::int32_t);
        if (pack.size() < trailer) return;
        const auto length = ByteReader(pack, pack.size() - trailer).Read<std::int32_t>();
        // A length that doesn't fit the pack ends the unpacking without a log entry.
        if (length < 0 || static_cast<std::size_t>(length) > pack.size() - trailer) return;
        // With 30 bytes of files and an index of 100, the pack has 134 bytes, and the index starts
        // at 134 - 4 - 100 = 30.
        const BytesView index = pack.subspan(pack.size() - trailer - length, length);
        for (auto& node : Json::Read<PackBundleInfo>(Text::FromBytes(index)).value_or(PackBundleInfo()).lstPackNode) {
            // The name comes from the pack itself. A bad one stops the loop, but files written
            // before it stay.
            if (!Path::StaysBelow(node.bundleName)) throw Error("a file would lie outside: " + node.bundleName);
            ByteReader from(pack);
            if (node.nStart < 0 || node.nLength < 0) throw Error("there are no such bytes: " + node.bundleName);
            from.Seek(node.nStart);
            const Bytes bytes = from.ReadBytes(node.nLength);
            Folder::Create(Path::FolderOf(storagePath + node.bundleName));
            File::Write(storagePath + node.bundleName, bytes);
        }
    });
}
} // namespace Update
} // namespace Game
