#pragma once
#include "engine/io/Bytes.h"
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <unordered_set>
#include <vector>

// The form of bundles on disk: a head of 16 bytes, the table, then the assets' bytes one after another.
//     head    "SQBUNDLE", version (4 bytes), length of the table (4)
//     table   the bundle's name, its whole length (8), number of assets (4), then for each: its path, whether it is
//             compressed (1), its place from the start of the bundle (8), its length there (8) and unpacked (8)
// Texts have their length in front, numbers are little-endian.
namespace Engine {
// A file's bytes without reading them all. The file may be replaced or deleted meanwhile.
class FileView {
  public:
    explicit FileView(const std::string& path); // throws an Error that names the file
    ~FileView();
    FileView(const FileView&) = delete;

    BytesView Bytes() const { return bytes; }

  private:
    BytesView bytes;
};

class BundleFile {
  public:
    struct Entry {
        std::string path;
        bool compressed = false;
        std::uint64_t start = 0, stored = 0, length = 0;
    };

    // The bundle begins at the first byte. Whatever doesn't fit together throws an Error.
    explicit BundleFile(BytesView bytes);

    const std::string& Name() const { return name; }

    const std::vector<Entry>& Entries() const { return entries; }

    Bytes Read(const Entry& entry) const; // throws an Error when it is damaged

    BytesView All() const { return bytes; } // the whole bundle

    std::uint32_t Crc() const;

  private:
    BytesView bytes;
    std::string name;
    std::vector<Entry> entries;
};

// Puts a bundle together. The same assets in the same order give the same bytes.
class BundleWriter {
  public:
    explicit BundleWriter(std::string bundleName) : name(std::move(bundleName)) {}

    void Add(std::string path, BytesView bytes); // compressed where that helps; throws an Error for a second of a path
    Bytes Finish() const;

  private:
    std::string name;
    std::vector<BundleFile::Entry> entries;
    std::vector<Bytes> contents;
    std::unordered_set<std::string> paths; // in lower case
};
} // namespace Engine
