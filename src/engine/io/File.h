#pragma once
#include "engine/io/Bytes.h"
#include <chrono>
#include <cstdio>
#include <string>
#include <string_view>

// Files and folders. A failure is an Engine::Error that names the file and the reason. Any thread may call.
namespace Engine::File {
Bytes ReadBytes(const std::string& path);
std::string ReadText(const std::string& path);               // UTF-8, as Text::FromBytes reads it
std::vector<std::string> ReadLines(const std::string& path); // without their ends, of any system
// Into the caller's buffer; returns the number of bytes. A file that doesn't fit is an error.
std::size_t ReadInto(const std::string& path, std::span<std::uint8_t> buffer);

inline constexpr std::string_view LineFeed = "\n";
inline constexpr std::string_view PlatformLineEnd = "\n";
// Create or replace. The old file stays whole until the new one is complete, so a failure or a crash never harms it.
void Write(const std::string& path, BytesView bytes);
void Write(const std::string& path, std::string_view text);
void WriteLines(const std::string& path, std::span<const std::string> lines, std::string_view lineEnd = LineFeed);
// Like Write, but only after everything written to that disk so far survives a power loss: for the file that says that
// others are complete.
void WriteLast(const std::string& path, BytesView bytes);
void Append(const std::string& path, BytesView bytes);
void Append(const std::string& path, std::string_view text);

bool Exists(const std::string& path); // a failure while asking is logged and means no
std::int64_t Length(const std::string& path);
std::chrono::system_clock::time_point LastWrite(const std::string& path);
std::int64_t LastWriteTicks(const std::string& path); // in steps of 100 ns since 1601 UTC
void Delete(const std::string& path);                 // a missing file is no error
void Move(const std::string& from, const std::string& to);
void Copy(const std::string& from, const std::string& to); // both replace what stands at `to`

// From now on a write beyond the system's limit on the size of files fails as on a full disk, and doesn't end the
// program.
void OutliveSizeLimits();

enum class Mode {
    Read,
    Create, // empties an existing file
    Append, // every write goes to the end
    Change, // writes into an existing file, or makes one
};

// Claims a folder for this process, by a lock on a file in it. Throws if another process holds it. Some file systems
// know no locks; there every process gets the folder.
class FolderLock {
  public:
    explicit FolderLock(const std::string& folder);
    FolderLock(const FolderLock&) = delete;
    ~FolderLock();

  private:
    int file;
};

// An open file. Others may read and write it meanwhile.
class Stream {
  public:
    Stream() = default;
    Stream(const std::string& path, Mode mode);
    Stream(Stream&& other) noexcept;
    Stream& operator=(Stream&& other);
    ~Stream(); // closes; a failure is only logged then

    std::size_t Read(std::span<std::uint8_t> buffer); // less than asked for only at the end
    void Write(BytesView bytes);
    void Write(std::string_view text);
    void Seek(std::int64_t position);
    void SeekFromEnd(std::int64_t offset);
    std::int64_t Position() const;
    std::int64_t Length() const;
    void Flush();
    void Close(); // throws when the last bytes can't be written

    explicit operator bool() const { return file != nullptr; }

  private:
    enum class Last { None, Read, Write };
    void Turn(Last next);
    [[noreturn]] void Fail(const char* what) const;

    std::string path;
    std::FILE* file = nullptr;
    Last last = Last::None;
};
} // namespace Engine::File

namespace Engine::Folder {
enum class Depth { Direct, All };
enum class Names { Full, Bare };

void Create(const std::string& path); // with all its parents
bool Exists(const std::string& path);
// Sorted by exact characters; a missing folder is an empty list. Full names begin with the folder as given.
std::vector<std::string> Files(const std::string& folder, std::string_view ending = "", Depth depth = Depth::Direct,
                               Names names = Names::Full);
std::vector<std::string> Subfolders(const std::string& folder, Depth depth = Depth::Direct, Names names = Names::Full);
void Delete(const std::string& path) noexcept; // with all its content, as far as that goes
std::int64_t Size(const std::string& path);    // the sum of all files below it
} // namespace Engine::Folder

namespace Engine::Path {
// The fixed folders, absolute and without a trailing "/". Until a program sets its own, data goes to a temporary folder
// that is deleted when the program ends, and the other two lie in "content" below the working directory.
std::string DataFolder();    // writable
std::string AppFolder();     // shipped; with "!assets/" appended it leads to the shipped bundles
std::string PackageFolder(); // the package's files

struct Folders {
    std::string data, app, package; // an empty one stays as it is
};

void SetFolders(const Folders& folders); // before anything uses them; makes the data folder

std::string FolderOf(std::string_view path);                            // "a/b" of "a/b/c.txt"
std::string NameOf(std::string_view path);                              // "c.txt"
std::string StemOf(std::string_view path);                              // "c"
std::string EndingOf(std::string_view path);                            // ".txt"
std::string WithEnding(std::string_view path, std::string_view ending); // "" takes it off
std::string WithSlashes(std::string_view path);                         // "\" becomes "/"

// Returns true if a name from outside stays below the folder it is appended to, on any system: it is relative, and has
// no "..", drive, backslash or zero byte.
bool StaysBelow(std::string_view name);
// Appends a name from outside to a folder that ends in "/". Throws unless the name stays below it.
std::string Below(std::string_view folder, std::string_view name);
} // namespace Engine::Path
