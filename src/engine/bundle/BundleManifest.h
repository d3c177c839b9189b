#pragma once
#include "engine/bundle/TextAsset.h"
#include "engine/containers/OrderedMap.h"
#include <optional>

namespace Engine {
// Lists a folder's bundles with their hashes. Unload its own bundle without the objects, and it stays usable.
class BundleManifest final : public DataAsset {
  public:
    OrderedMap<std::string, std::string> hashes; // by bundle; empty where there is no valid one

    std::vector<std::string> Names() const {
        std::vector<std::string> names;
        for (auto& [name, hash] : hashes) names.push_back(name);
        return names;
    }

    std::optional<std::string> HashOf(std::string_view name) const { // nullopt without a valid one
        const std::string* hash = hashes.Find(name);
        return hash && !hash->empty() ? std::optional(*hash) : std::nullopt;
    }

    DESCRIBE(BundleManifest, (DataAsset), hashes, Names, HashOf)
};
} // namespace Engine
