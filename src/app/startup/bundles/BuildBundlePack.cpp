/*
 * Joins files into a single pack in memory and takes them out again. Join lays down the payloads
 * and then the index that describes them, while Pack feeds it from disk. Reading starts at the
 * end, since only the last four bytes have a known place: ReadIndex finds the index from there and
 * checks it. Unpack and IsUnpacked both go through ReadIndex, so they rely on its checks and do
 * none of their own.
 */
#include "app/startup/bundles/BuildBundlePack.h"
#include "app/startup/versions/BaseNode.h"
#include "core/Logger.h"
#include "engine/Error.h"
#include "engine/bundle/BundleFile.h"
#include "engine/io/ByteStream.h"
#include "engine/io/File.h"
#include "engine/io/Log.h"
#include "engine/reflect/Register.h"
#include "engine/text/Json.h"
#include "engine/text/Text.h"
#include <algorithm>
#include <deque>
#include <limits>

namespace Game {
using namespace Engine;
REGISTER(PackBundleNode, PackBundleInfo, Update::BuildBundlePack)

namespace Update {
Bytes BuildBundlePack::Join(std::span<const Member> members) {
    constexpr std::size_t MaxPayloadBytes = std::numeric_limits<std::int32_t>::max();
    ByteStream pack;
    Json::Node nodes = Json::Node::List();
    for (auto& [name, bytes, hashKey] : members) {
        // Every earlier pass kept the length within the limit, so this difference can't fall below
        // zero, as a sum of both sizes might overflow.
        if (bytes.size() > MaxPayloadBytes - pack.Length()) throw Error("with " + name + " a pack is larger than 2 GB");

        // The node is made before its bytes are written, because the current length is where they
        // will start. Members of 3 and 5 bytes get nStart 0 and 3, and the index then begins at 8.
        nodes.Add(Json::Node::Object({{"bundleName", name},
                                      {"nStart", pack.Length()},
                                      {"nLength", bytes.size()},
                                      {"hashKey", hashKey.empty() ? Json::Node(nullptr) : Json::Node(hashKey)}}));
        pack.WriteBytes(bytes);
    }

    const std::string index = Json::Write(Json::Node::Object({{"lstPackNode", std::move(nodes)}}));
    pack.WriteBytes(Text::BytesOf(index));
    pack.Write<std::int32_t>(index.size());
    return pack.Take();
}

void BuildBundlePack::Pack(std::vector<std::string>& files, const std::string& packName, const std::string& inDir,
                           const std::string& outDir) {
    std::ranges::sort(files);
    // The members only view these bytes. A deque leaves its elements in place as it grows, so the
    // views hold until Join has copied them.
    std::deque<Bytes> contents;
    std::vector<Member> members;
    std::string manifest;
    for (auto& name : files) {
        const std::string source = inDir + name;
        if (!File::Exists(source)) {
            Logger::Error("can not find pack file: {0}", source);
            continue;
        }
        members.push_back({name, contents.emplace_back(File::ReadBytes(source))});
        manifest += source + "\n";
    }

    Folder::Create(Path::FolderOf(outDir + packName));
    // Join runs before the file is opened for writing, so a pack that is too large throws while
    // the old one is still untouched.
    File::Write(outDir + packName, Join(members));
    File::Write(outDir + packName + ".manifest", manifest);
    Logger::Info("build custom pack {0} success.", packName);
}

PackBundleInfo BuildBundlePack::ReadIndex(BytesView pack) {
    const std::int64_t indexEnd = std::ssize(pack) - std::int64_t{sizeof(std::int32_t)};
    // Input shorter than four bytes becomes -1 here, so the next line rejects it together with
    // negative and oversized stored lengths. For 7 payload bytes and an index of 50, the pack has
    // 61 bytes: indexEnd is 57 and indexStart 7.
    const std::int64_t indexLength = indexEnd < 0 ? -1 : ByteReader(pack, indexEnd).Read<std::int32_t>();
    if (indexLength < 0 || indexLength > indexEnd) throw Error("the pack is cut off");

    const std::int64_t indexStart = indexEnd - indexLength;
    const auto index = Json::Read<PackBundleInfo>(Text::FromBytes(pack.subspan(indexStart, indexLength)));
    if (!index) throw Error("the pack has no list of its files");

    for (const PackBundleNode& node : index->lstPackNode) {
        if (!Path::StaysBelow(node.bundleName)) throw Error("a file would lie outside: " + node.bundleName);
        // The sum is taken in 64 bits, since two large ints could overflow. PackBundleNode::In
        // cuts out its bytes without a further check and depends on this one.
        if (node.nStart < 0 || node.nLength < 0 || std::int64_t{node.nStart} + node.nLength > indexStart)
            throw Error("there are no such bytes: " + node.bundleName);
    }
    return *index;
}

bool BuildBundlePack::Unpack(BytesView pack, const std::string& storagePath) {
    Logger::Info("unpack custom pack: {0}", storagePath);
    return Log::Guard("unpacking into " + storagePath, [&] {
        // ReadIndex has checked every node before the first file is written. If a write fails
        // later, the files before it stay.
        for (const PackBundleNode& node : ReadIndex(pack).lstPackNode) {
            const std::string file = Path::Below(storagePath, BaseNode::StoredName(node.bundleName));
            Folder::Create(Path::FolderOf(file));
            File::Write(file, node.In(pack));
        }
    });
}

bool BuildBundlePack::UnpackFile(const std::string& packFile, const std::string& storagePath) {
    bool isUnpacked = false;
    // Unpack reports its own failures by returning false, which Guard would take for success, so
    // the result is carried out in a variable. This Guard is for a pack file that can't be opened.
    Log::Guard(packFile, [&] { isUnpacked = Unpack(FileView(packFile).Bytes(), storagePath); });
    return isUnpacked;
}

bool BuildBundlePack::IsUnpacked(const std::string& packFile, const std::string& storagePath) {
    const auto isThere = [&](const PackBundleNode& node) {
        // This must build the same path as Unpack, or unpacked files would seem to be missing.
        const std::string file = Path::Below(storagePath, BaseNode::StoredName(node.bundleName));
        return File::Exists(file) && File::Length(file) == node.nLength;
    };
    // Nothing is caught here, so an unreadable or damaged pack throws to the caller. A pack
    // without files counts as unpacked.
    return std::ranges::all_of(ReadIndex(FileView(packFile).Bytes()).lstPackNode, isThere);
}
} // namespace Update
} // namespace Game
