#pragma once
#include "engine/io/Bytes.h"
#include "engine/reflect/Describe.h"
#include <string>
#include <vector>

namespace Game {
// One file in a pack.
struct PackBundleNode {
    std::string bundleName;
    int nStart = 0, nLength = 0; // its bytes in the pack
    std::string hashKey;         // carried only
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
    // Beside the pack stands a ".manifest" with the packed files' paths. Missing files are logged and left out. An
    // error leaves an older pack as it was.
    static void Pack(std::vector<std::string>& files, const std::string& packName, const std::string& inDir,
                     const std::string& outDir);
    // Writes the files below the folder, which ends in a "/". A mistake is logged and ends it.
    static void Unpack(Engine::BytesView pack, const std::string& storagePath);
};
} // namespace Update
} // namespace Game
