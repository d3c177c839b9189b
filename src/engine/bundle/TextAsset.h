#pragma once
#include "engine/Asset.h"
#include "engine/io/Bytes.h"

namespace Engine {
// A text file, or any other file that no kind of its own reads.
class TextAsset final : public Asset {
  public:
    explicit TextAsset(Engine::Bytes content = {}, std::string assetName = {})
        : Asset(std::move(assetName)), bytes(std::move(content)) {}

    const Engine::Bytes& Bytes() const { return bytes; } // as they are stored

    std::string Text() const; // in UTF-8, with its own line ends

    std::size_t PayloadSize() const override { return bytes.size(); }

  private:
    Engine::Bytes bytes;
    DESCRIBE(TextAsset, (Asset), Bytes, Text)
};

// Data whose fields an asset file fills. Derive a described and registered class from it:
//
//     struct Songs : DataAsset {
//         std::shared_ptr<std::vector<Song>> songs; // callers may keep it
//         DESCRIBE(Songs, (DataAsset), songs)
//     };
//
// The file (".asset") is a JSON object with the class's name as "type"; references name other assets by their path.
class DataAsset : public Asset {
  public:
    DataAsset() = default;

  private:
    DESCRIBE_CLASS(DataAsset, (Asset)) {}
};
} // namespace Engine
