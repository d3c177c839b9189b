#pragma once
#include "engine/io/Bytes.h"
#include "engine/reflect/Describe.h"
#include <string>
#include <vector>

namespace Game {
// One file in a pack.
struct PackBundleNode {
    std::string bundleName; // its path below the target folder
    int nStart = 0;         // of its bytes in the pack
    int nLength = 0;
    std::string hashKey; // its hash for the manifest of an old-style package

    // Returns its bytes in the pack that ReadIndex has read it from.
    Engine::BytesView In(Engine::BytesView pack) const { return pack.subspan(nStart, nLength); }

    DESCRIBE(PackBundleNode, (), bundleName, nStart, nLength, hashKey)
};

struct PackBundleInfo {
    std::vector<PackBundleNode> lstPackNode;

    DESCRIBE(PackBundleInfo, (), lstPackNode)
};

namespace Update {
// Several files in one: their bytes one after another, then a list of them as JSON, then its length in 4 bytes.
class BuildBundlePack {
  public:
    struct Member {
        std::string name;
        Engine::BytesView bytes;
        std::string hashKey; // empty if unknown
    };

    // Returns the pack of these files. Throws if it would be larger than 2 GB.
    static Engine::Bytes Join(std::span<const Member> members);
    // Beside the pack stands a ".manifest" with the packed files' paths. Missing files are logged and left out. An
    // error leaves an older pack as it was.
    static void Pack(std::vector<std::string>& files, const std::string& packName, const std::string& inDir,
                     const std::string& outDir);

    // Returns the list of a pack. Throws unless all its bytes lie in front of the list and all names stay in a folder.
    static PackBundleInfo ReadIndex(Engine::BytesView pack);
    // These write the files below the folder, which ends in a "/". They return false after a logged failure; a damaged
    // pack writes nothing.
    static bool Unpack(Engine::BytesView pack, const std::string& storagePath);
    static bool UnpackFile(const std::string& packFile, const std::string& storagePath);
    // Returns true if the folder has all files of the pack, each in its length.
    static bool IsUnpacked(const std::string& packFile, const std::string& storagePath);

    DESCRIBE_CLASS(BuildBundlePack, ()) {}
};
} // namespace Update
} // namespace Game
