#pragma once
#include "engine/containers/OrderedSet.h"
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace Game {
// The manifest: which bundle holds an asset, and what a bundle needs. As it stands here it is an empty one.
class IVersionControl {
  public:
    using Names = Engine::OrderedSet<std::string>;

    virtual ~IVersionControl() = default;

    // Returns an empty name when no bundle holds the asset.
    virtual std::string GetBundleNameByFileName(std::string_view path) const { return {}; }

    // Returns true if a bundle holds the asset. Never logs.
    virtual bool Lists(std::string_view path) const { return !GetBundleNameByFileName(path).empty(); }

    // Returns the bundles that this one needs, or, with the manifests of new packages, that the asset at the path
    // needs.
    virtual std::vector<std::string> GetBundleDependList(std::string_view name, std::string_view path) const {
        return {};
    }

    // Returns where the bundle begins in its file.
    virtual std::uint32_t GetBundleOffset(std::string_view name) const { return 0; }

    virtual std::int64_t GetBundleSize(std::string_view name) const { return 0; }

    virtual bool ExistsBundle(std::string_view name) const { return false; }

    virtual int GetBundleCount() const { return 0; }

    virtual Names GetBundleDependAll(std::string_view name, std::string_view path) const { return {}; }

    virtual int GetBundleIdxByName(std::string_view name) const { return -1; }

    // Forgets what it has remembered of earlier questions.
    virtual void ToSimple() {}
};
} // namespace Game
