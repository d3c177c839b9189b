/*
 * Moves data between memory and disk for the rest of the game and computes checksums over it. Most
 * paths end in one whole-file write, with the content built up in memory beforehand. Saving lines
 * or a byte range, deleting and ReadJson catch exceptions and log them, so their callers go on
 * after a failure; joined blocks, SaveObject and the binary pair let exceptions through. Some
 * reads go through Assets and others straight to File, so the same path need not lead to the same
 * place.
 */
#include "core/Logger.h"
#include "engine/io/Console.h"
#include "engine/io/File.h"
#include "engine/io/Hash.h"
#include "engine/io/Log.h"
#include "engine/text/ObjectGraph.h"
#include "game/assets/Assets.h"
#include "game/audio/SoundManager.h"
#include "game/package/Dir.h"
#include "game/utils/Utils.h"
#include <zlib.h>

namespace Game {
using namespace Engine;

namespace {
std::string DebugFolder() { return Dir::storage() + "Debug/"; }

bool IsBareName(std::string_view file) { return file.find_first_of("/\\") == file.npos; }

// A "." in the last name makes it a file's path.
std::string FolderIn(const std::string& path) { return Path::EndingOf(path).empty() ? path : Path::FolderOf(path); }

// A path without a folder part needs nothing created, so an empty result is skipped.
void CreateFolderOf(const std::string& file) {
    if (const std::string folder = Path::FolderOf(file); !folder.empty()) Folder::Create(folder);
}

// Copies a parsed tree into plain Values by calling itself for list items and members. Null lands
// in the default branch and becomes an empty Value.
Value ValueOf(const Json::Node& node) {
    switch (node.Kind()) {
    case Json::Kind::Bool:
        return *node.TryBool();
    case Json::Kind::Integer:
        // The int comes first so that small numbers are held as int: 5 stays an int, while
        // 3000000000 does not fit and moves on. The last line may dereference unchecked because
        // the other two have failed by then.
        if (const auto number = node.Try<int>()) return *number;
        if (const auto number = node.TryInteger()) return *number;
        return *node.TryUnsigned();
    case Json::Kind::Fraction:
        return *node.TryFraction();
    case Json::Kind::Text:
        return *node.TryText();
    case Json::Kind::List: {
        std::vector<Value> list;
        for (const Json::Node& item : node.Items()) list.push_back(ValueOf(item));
        return list;
    }
    case Json::Kind::Object: {
        OrderedMap<std::string, Value> map;
        for (auto& [name, member] : node.Fields()) map.emplace(name, ValueOf(member));
        return map;
    }
    default:
        return nullptr;
    }
}
} // namespace

bool Utils::SaveFile(const std::string& path, const std::vector<std::string>& content) {
    try {
        // Inside the try, since a file standing where a folder is needed makes this step throw,
        // and the caller should then get false.
        CreateFolderOf(path);
        File::WriteLines(path, content);
        return true;
    } catch (const std::exception& error) {
        Log::Exception(error);
        return false;
    }
}

// Writes the part that starts at beginIdx. A size of 0 or less, or one past the end, means "to the
// end": of 5 bytes, size 4 from index 2 leaves 3, so 3 are written. A negative beginIdx counts as
// 0.
void Utils::SaveFile(const std::string& path, const Bytes& content, int size, int beginIdx) {
    const int length = static_cast<int>(content.size()), start = std::max(beginIdx, 0);
    // Returning before the write leaves an existing file as it was.
    if (start >= length) return;
    // Compares with what is left rather than adding start and size, a sum that could overflow an
    // int.
    const int count = size <= 0 || size > length - start ? length - start : size;
    try {
        File::Write(path, BytesView(content).subspan(start, count));
    } catch (const std::exception& error) {
        Log::Exception(error);
    }
}

// Joins the blocks, block i cut to sizes[i]; blocks beyond the end of sizes go in whole. Two
// blocks of 5 bytes with sizes {2} give 2 + 5 = 7 bytes. A size that doesn't fit its block throws
// before the file is touched.
void Utils::SaveFile(const std::string& path, const std::vector<Bytes>& contents, const std::vector<int>& sizes) {
    Bytes all;
    for (std::size_t i = 0; i < contents.size(); ++i) {
        const Bytes& block = contents[i];
        if (i < sizes.size() && (sizes[i] < 0 || std::size_t(sizes[i]) > block.size()))
            throw Error("block " + std::to_string(i) + " for \"" + path + "\" has no " + std::to_string(sizes[i]) +
                        " bytes");
        all.insert(all.end(), block.begin(), i < sizes.size() ? block.begin() + sizes[i] : block.end());
    }
    File::Write(path, all);
}

void Utils::CreateDirectory(const std::string& path) {
    // "z/b.txt" creates "z", but "x/y" is created in full.
    if (const std::string folder = FolderIn(path); !folder.empty()) Folder::Create(folder);
}

void Utils::DeleteFile(const std::string& file) {
    try {
        File::Delete(file);
    } catch (const std::exception& error) {
        Logger::Error("delete file error: {0}", file);
        Log::Exception(error);
    }
}

bool Utils::CheckFileExists(std::string_view path) { return Assets::Exists(path); }

// A missing file and an empty one both give 0.
std::int64_t Utils::GetFileSize(const std::string& path) { return File::Exists(path) ? File::Length(path) : 0; }

void Utils::SaveDebugFile(const std::string& file, const std::string& content) {
    // A name with a slash or backslash is dropped without a message, so "../d.txt" writes nothing.
    if (!IsBareName(file)) return;
    Folder::Create(DebugFolder());
    File::Write(DebugFolder() + file, content);
}

std::string Utils::LoadDebugFile(const std::string& path) {
    const std::string file = DebugFolder() + path;
    return IsBareName(path) && File::Exists(file) ? File::ReadText(file) : "";
}

void Utils::OpenFileExplore(const std::string& folderPath) {
    const std::string folder = FolderIn(Path::WithSlashes(folderPath));
    if (folder.empty() || folder == "/") {
        Log::Error("提示：folderPath 可能不是文件夹格式，请检查。");
        return;
    }
    Folder::Create(folder);
    App::ShowFolder(folder);
}

void Utils::WriteAudio() {
    std::string names;
    for (const std::string& name : SoundManager::AudioAsset) names += name + "\n";
    File::Write("AudioPath.txt", names);
}

void Utils::SaveObject(const std::string& path, const Value& obj) {
    CreateFolderOf(path);
    // Members at their default value are left out, so a reader has to start from the same defaults
    // to get the object back.
    File::Write(path, Json::Write(obj, {.indented = true, .leaveOut = Json::LeaveOut::Defaults}));
}

std::string Utils::LoadFileText(const std::string& path) { return Assets::LoadFile(path); }

std::string Utils::LoadAssetText(const std::string& path) { return Assets::LoadText(path); }

Value Utils::ReadJson(const std::string& path) {
    try {
        const Json::Node node = Json::Parse(File::ReadText(path));
        // Caught just below: a top-level list gives the same empty Value as malformed text.
        if (!node.Is(Json::Kind::Object)) throw Error("\"" + path + "\" holds no object");
        return ValueOf(node);
    } catch (const std::exception& error) {
        Logger::Error("Error:{0}", error);
        return {};
    }
}

void Utils::Serialize(const Value& obj, const std::string& savePath) {
    // Has to come first, as HeldType() is dereferenced further down.
    if (!obj) throw Error("nothing to write to \"" + savePath + "\"");
    ByteStream stream;
    // A shared object is unwrapped, so that the object itself is written under its own type and
    // not the pointer to it.
    if (const auto* shared = obj.Get<SharedObject>())
        Engine::SaveObject(stream, *shared->type, shared->object.get());
    else
        Engine::SaveObject(stream, *obj.HeldType(), obj.Address());
    File::Write(savePath, stream.Bytes());
}

std::shared_ptr<void> Utils::DeSerialize(const std::string& path, const Type& type) {
    ByteStream stream(File::ReadBytes(path));
    return Engine::LoadObject(stream, type);
}

// Covers the bytes from offset up to len, so len is an end index and not a count. Passing an
// earlier result as prev continues it: bytes 0 to 4, then 4 to 9, give the sum of all 9. Empty
// content gives 0 whatever prev is, while an empty range gives prev back.
std::uint32_t Utils::CalcCRC32(BytesView content, int len, int offset, std::uint32_t prev) {
    if (content.empty()) return 0;
    if (offset >= len) return prev;
    // Since offset is below len here, a non-negative offset also makes len positive, and the cast
    // keeps its value.
    if (offset < 0 || std::size_t(len) > content.size()) throw Error("a CRC of more bytes than there are");
    return static_cast<std::uint32_t>(crc32_z(prev, content.data() + offset, std::size_t(len - offset)));
}

// Here len and offset count UTF-16 units, not the UTF-8 bytes of content.
std::uint32_t Utils::CalcStringCRC32(std::string_view content, int len, int offset, std::uint32_t prev) {
    const std::u16string units = Text::Units(content);
    return CalcCRC32(Bytes(units.begin(), units.end()), len, offset, prev); // of each character the low 8 bits
}

std::uint32_t Utils::CalcStringCRC32(std::string_view content) {
    // content.size() would be too long for non-ASCII text: "Ł" takes two bytes but is one unit.
    return CalcStringCRC32(content, static_cast<int>(Text::Length(content)), 0, 0);
}

std::string Utils::CalcMD5(BytesView content) { return Text::Hex(Md5(content)); }
} // namespace Game
