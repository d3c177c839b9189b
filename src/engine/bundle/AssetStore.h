#pragma once
#include "engine/bundle/AssetKind.h"
#include "engine/io/Bytes.h"
#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

namespace Engine {
// Files that become assets, each once: what stands behind a bundle and the built-in resources.
class AssetStore {
  public:
    AssetStore();
    virtual ~AssetStore(); // what was read lives on as long as someone holds it
    AssetStore(const AssetStore&) = delete;

    virtual std::optional<Bytes> BytesOf(std::string_view path) = 0; // nullopt when there is no such file

    // Null when it is absent, broken or of another kind.
    Ref<Object> Load(std::string_view path, const Type& wanted);
    // The sub-assets in stored order; the asset itself when it has none.
    std::vector<Ref<Object>> LoadAll(std::string_view path, const Type& wanted);
    void EndAll(); // all that was read is destroyed at once

    // Destroys what nothing outside holds, and returns how much that was.
    static std::size_t EndUnused();
    static void Adopt(const Ref<Object>& asset); // see Resources::Adopt

  protected:
    // The whole path as stored, of the asset that could become a `wanted` thing; empty when there is none.
    virtual std::string StoredPath(std::string_view path, const Type& wanted) const = 0;

  private:
    // One asset with its parts. While it is being read it has none.
    struct Read {
        const AssetKind* kind;
        Ref<Object> asset;
        std::vector<Ref<Object>> parts;
    };

    Read* Find(std::string_view path, const Type& wanted);
    void ReadNow(Read& read, const std::string& path);

    std::unordered_map<std::string, std::vector<std::unique_ptr<Read>>> files; // by stored path
    static std::vector<AssetStore*>& All();
    static std::vector<Read>& Left(); // of stores that are gone
};
} // namespace Engine
