/*
 * Reads, writes, copies and locks files, and turns failed system calls into an Error with the
 * path. Whole files are written through WriteWith: a regular file is filled under a temporary name
 * beside the target and then renamed, so that readers see either the old content or the complete
 * new one. Append and Stream work on the file itself instead. Stream wraps a C FILE and keeps
 * track of whether it last read or wrote.
 */
#include "engine/io/File.h"
#include "engine/Error.h"
#include "engine/io/Log.h"
#include "engine/text/Text.h"
#include <algorithm>
#include <cerrno>
#include <climits>
#include <csignal>
#include <cstdlib>
#include <cstring>
#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>
#include <utility>

namespace Engine::File {
namespace {
// The default takes errno at the moment of the call, so nothing that could change it may come
// between the failed call and this one.
[[noreturn]] void Fail(std::string_view what, const std::string& path, int code = errno) {
    throw Error("can't " + std::string(what) + " \"" + path + "\": " + std::strerror(code));
}

// A file descriptor that is closed in any case.
struct Descriptor {
    int number;

    // Takes a plain number so that the result of Open can initialize it directly.
    Descriptor(int n) : number(n) {}

    Descriptor(const Descriptor&) = delete;

    ~Descriptor() {
        if (number >= 0) close(number);
    }

    operator int() const { return number; }
};

struct stat Status(const std::string& path) {
    struct stat status;
    if (stat(path.c_str(), &status)) Fail("read", path);
    return status;
}

bool IsLink(const std::string& path) {
    struct stat status;
    // lstat looks at the link itself, where stat would follow it to its target.
    return lstat(path.c_str(), &status) == 0 && S_ISLNK(status.st_mode);
}

int Open(const std::string& path, int flags, const char* what) {
    // O_CLOEXEC keeps programs that this one starts from inheriting the file, and with it a lock.
    const int file = open(path.c_str(), flags | O_CLOEXEC, 0666);
    if (file < 0) Fail(what, path);
    return file;
}

// Returns the number of bytes, which is less than asked for only at the file's end.
std::size_t ReadAll(int file, std::uint8_t* to, std::size_t size, const std::string& path) {
    std::size_t done = 0;
    while (done < size) {
        const ssize_t count = read(file, to + done, size - done);
        // A read that a signal interrupts is simply repeated.
        if (count < 0 && errno != EINTR) Fail("read", path);
        if (count == 0) break;
        if (count > 0) done += std::size_t(count);
    }
    return done;
}

void WriteAll(int file, BytesView bytes, const std::string& path) {
    while (!bytes.empty()) {
        const ssize_t count = write(file, bytes.data(), bytes.size());
        if (count < 0 && errno != EINTR) Fail("write", path);
        if (count > 0) bytes = bytes.subspan(std::size_t(count));
    }
}

// A new file beside the target that takes its place when it is complete. The lock tells a file in use from one that a
// killed program left behind, which is used again.
class Replacement {
  public:
    explicit Replacement(std::string target) : path(std::move(target)) {
        char real[PATH_MAX];
        if (IsLink(path) && realpath(path.c_str(), real)) path = real; // a link stays a link
        // Tries the names .new0 to .new99 and then starts over, until one is free. Several writers
        // of the same target thus each get their own file.
        for (int i = 0;; i = (i + 1) % 100) {
            temporary = path + ".new" + std::to_string(i);
            file = Open(temporary, O_WRONLY | O_CREAT, "write");
            const bool inUse = flock(file, LOCK_EX | LOCK_NB) && errno == EWOULDBLOCK;
            if (!inUse && StillThere()) break;
            close(std::exchange(file, -1));
        }
    }

    Replacement(const Replacement&) = delete;

    ~Replacement() {
        // The name is empty after a successful rename, so this removes only an unfinished file. It
        // goes before the file is closed, while the lock still keeps others from taking it over.
        if (!temporary.empty()) unlink(temporary.c_str());
        if (file >= 0) close(file);
    }

    template <class Writer>
    void Fill(Writer&& write) {
        struct stat old;
        // Only a leftover is emptied: a file system may take that as a reason to write the file out when it is closed.
        if (lseek(file, 0, SEEK_END) != 0 && (ftruncate(file, 0) || lseek(file, 0, SEEK_SET))) Fail("write", path);
        // Whoever writes a file may read it, even if the old one had lost that right.
        if (stat(path.c_str(), &old) == 0) fchmod(file, (old.st_mode | S_IRUSR) & 07777);
        write(file);
        // Both names are in the same folder, so the new file replaces the old one in a single
        // step. If the writer throws, this is never reached and the target stays as it was.
        if (rename(temporary.c_str(), path.c_str())) Fail("write", path);
        // The name no longer belongs to this object, and the destructor must not delete what
        // another writer may have put there.
        temporary.clear();
    }

  private:
    // Its last user may have renamed it between the opening and the lock.
    bool StillThere() const {
        // Without this check, a second writer could open .new0, get the lock only after the first
        // has renamed it, and then write into the finished target. Comparing the inode of the open
        // file with that of the name finds this out.
        struct stat opened, named;
        return fstat(file, &opened) == 0 && stat(temporary.c_str(), &named) == 0 && opened.st_ino == named.st_ino;
    }

    std::string path, temporary;
    int file = -1;
};
} // namespace

Bytes ReadBytes(const std::string& path) {
    const Descriptor file = Open(path, O_RDONLY, "read");
    struct stat status;
    if (fstat(file, &status)) Fail("read", path);
    // One more than the length finds the end in the same pass. Some files don't know their length, or grow.
    Bytes bytes(std::size_t(status.st_size) + 1);
    std::size_t size = 0;
    // A full buffer means that there may be more. A file of 10 bytes gets room for 11 and is done
    // after one pass; one that reports length 0 goes from 1 to 4098 to 12292 bytes.
    while ((size += ReadAll(file, bytes.data() + size, bytes.size() - size, path)) == bytes.size())
        bytes.resize(bytes.size() * 2 + 4096);
    bytes.resize(size);
    return bytes;
}

std::string ReadText(const std::string& path) { return Text::FromBytes(ReadBytes(path)); }

std::vector<std::string> ReadLines(const std::string& path) {
    const std::string text = ReadText(path);
    std::vector<std::string> lines;
    for (std::size_t start = 0; start < text.size();) {
        // Without a further line end the search returns npos, and the line reaches to the end of
        // the text.
        const std::size_t end = std::min(text.find_first_of("\r\n", start), text.size());
        lines.push_back(text.substr(start, end - start));
        // "\r\n" counts as one line end, "\r" or "\n" alone as well. So "a\r\nb\n" gives "a" and
        // "b", without an empty line behind them.
        start = end + (text.compare(end, 2, "\r\n") == 0 ? 2 : 1);
    }
    return lines;
}

std::size_t ReadInto(const std::string& path, std::span<std::uint8_t> buffer) {
    const Descriptor file = Open(path, O_RDONLY, "read");
    const std::size_t size = ReadAll(file, buffer.data(), buffer.size(), path);
    std::uint8_t more;
    // A file that exactly fills the buffer is fine. Only if one more byte can be read is it too
    // big.
    if (size == buffer.size() && ReadAll(file, &more, 1, path)) Fail("read", path, EFBIG);
    return size;
}

// `write` gets the open file.
template <class Writer>
static void WriteWith(const std::string& path, Writer&& write) {
    struct stat status;
    // If stat fails, as for a file that doesn't exist yet, the way through Replacement creates it.
    if (stat(path.c_str(), &status) == 0 && !S_ISREG(status.st_mode)) { // a device or pipe can't be replaced
        const Descriptor file = Open(path, O_WRONLY, "write");
        return write(file);
    }
    Replacement(path).Fill(write);
}

void Write(const std::string& path, BytesView bytes) {
    WriteWith(path, [&](int file) { WriteAll(file, bytes, path); });
}

void Write(const std::string& path, std::string_view text) { Write(path, Text::BytesOf(text)); }

void WriteLast(const std::string& path, BytesView bytes) {
    WriteWith(path, [&](int file) {
        WriteAll(file, bytes, path);
        // syncfs writes out all that waits for this file system, not just this file. It runs
        // before the rename, so the earlier files are stored before this one takes its name.
        if (syncfs(file)) Fail("write", path);
    });
}

void WriteLines(const std::string& path, std::span<const std::string> lines, std::string_view lineEnd) {
    std::string text;
    // The last line gets a line end too, which ReadLines doesn't take for another line.
    for (const std::string& line : lines) text.append(line).append(lineEnd);
    Write(path, text);
}

void Append(const std::string& path, BytesView bytes) {
    // O_APPEND puts each write at the current end, even if others append to the same file.
    const Descriptor file = Open(path, O_WRONLY | O_CREAT | O_APPEND, "write");
    WriteAll(file, bytes, path);
}

void Append(const std::string& path, std::string_view text) { Append(path, Text::BytesOf(text)); }

bool Exists(const std::string& path) {
    struct stat status;
    // A folder doesn't count as a file here, but a device or pipe does.
    if (stat(path.c_str(), &status) == 0) return !S_ISDIR(status.st_mode);
    // ENOENT means that the name is missing, ENOTDIR that a part of the path before it is no
    // folder. Other errors leave the question open; the answer is then false, with a warning.
    if (errno != ENOENT && errno != ENOTDIR)
        Log::Warning("can't tell whether \"" + path + "\" exists: " + std::strerror(errno));
    return false;
}

std::int64_t Length(const std::string& path) { return Status(path).st_size; }

std::chrono::system_clock::time_point LastWrite(const std::string& path) {
    const timespec time = Status(path).st_mtim;
    return std::chrono::system_clock::time_point(std::chrono::seconds(time.tv_sec) +
                                                 std::chrono::nanoseconds(time.tv_nsec));
}

std::int64_t LastWriteTicks(const std::string& path) {
    constexpr std::int64_t from1601To1970 = 11'644'473'600; // in seconds
    const timespec time = Status(path).st_mtim;
    // Counts steps of 100 ns since 1601, as Windows file times do. One second and 500 ns after the
    // start of 1970 is 11644473601 * 10000000 + 5.
    return (time.tv_sec + from1601To1970) * 10'000'000 + time.tv_nsec / 100;
}

void Delete(const std::string& path) {
    // A file that is already gone is no error.
    if (unlink(path.c_str()) && errno != ENOENT) Fail("delete", path);
}

void Move(const std::string& from, const std::string& to) {
    if (rename(from.c_str(), to.c_str()) == 0) return;
    // rename can't cross file systems and reports EXDEV then. The original is deleted only after
    // the copy is complete, so a failure doesn't lose it.
    if (errno != EXDEV) Fail("move", from);
    Copy(from, to); // to another disk
    Delete(from);
}

void Copy(const std::string& from, const std::string& to) {
    // Opened before the target is touched, so a missing source changes nothing there.
    const Descriptor source = Open(from, O_RDONLY, "read");
    WriteWith(to, [&](int file) {
        constexpr std::int64_t MaxPieceBytes = 1 << 20;
        // The buffer follows the file's length between 4 KB and 1 MB: 500 bytes get 4 KB, 3 MB are
        // copied in three pieces. The loop ends when a read returns nothing.
        Bytes piece(std::clamp<std::int64_t>(Length(from), 1 << 12, MaxPieceBytes)); // some files have no length
        while (const std::size_t size = ReadAll(source, piece.data(), piece.size(), from))
            WriteAll(file, BytesView(piece).first(size), to);
    });
}

void OutliveSizeLimits() {
    // Without a handler, the signal for a file over the size limit ends the program. With one, the
    // write fails and WriteAll throws.
    std::signal(SIGXFSZ, [](int) {}); // programs that this one starts don't inherit a handler
}

FolderLock::FolderLock(const std::string& folder) {
    Folder::Create(folder);
    const std::string path = folder + "/in-use.lock";
    file = Open(path, O_RDWR | O_CREAT, "write");
    // The lock belongs to the open file and not to its name. The system drops it when the program
    // ends, even if it is killed, so a lock file left in the folder does no harm.
    if (flock(file, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK) return;

    // The destructor doesn't run when the constructor throws.
    close(file);
    throw Error("Another copy of the program is using the folder \"" + folder + "\".");
}

FolderLock::~FolderLock() { close(file); }

Stream::Stream(const std::string& name, Mode mode) : path(name) {
    // The rows must stay in the order of Mode's values, which serve as the index. Open does the
    // creating and emptying, since fdopen does neither; that is why "r+" fits even where the file
    // is emptied.
    static constexpr struct {
        int flags;
        const char *mode, *what;
    } modes[] = {{O_RDONLY, "r", "read"},
                 {O_RDWR | O_CREAT | O_TRUNC, "r+", "write"},
                 {O_RDWR | O_CREAT | O_APPEND, "a+", "write"},
                 {O_RDWR | O_CREAT, "r+", "write"}};

    const auto& way = modes[int(mode)];
    const int descriptor = Open(path, way.flags, way.what);
    file = fdopen(descriptor, way.mode);
    if (file) return;
    close(descriptor);
    Fail(way.what);
}

// The other stream is left closed: its destructor does nothing, and using it fails with EBADF.
Stream::Stream(Stream&& other) noexcept
    : path(std::move(other.path)), file(std::exchange(other.file, nullptr)), last(other.last) {}

Stream& Stream::operator=(Stream&& other) {
    if (this == &other) return *this;
    // Closing may throw, and it comes first so that the other stream still has its file then.
    if (file) Close();
    path = std::move(other.path);
    file = std::exchange(other.file, nullptr);
    last = other.last;
    return *this;
}

Stream::~Stream() {
    // Close can throw, which must not leave a destructor. Whoever needs to know whether the last
    // bytes were written calls Close beforehand.
    if (file) Log::Guard("closing a file", [&] { Close(); });
}

void Stream::Fail(const char* what) const { File::Fail(what, path); }

// Between reading and writing the position must be set anew.
void Stream::Turn(Last next) {
    if (!file) File::Fail("use closed", path, EBADF);
    // C demands this between reads and writes of one FILE. The move by 0 keeps the position, and
    // after a Seek, which sets Last::None, it isn't needed.
    if (last != Last::None && last != next && fseeko(file, 0, SEEK_CUR)) Fail("seek in");
    last = next;
}

std::size_t Stream::Read(std::span<std::uint8_t> buffer) {
    Turn(Last::Read);
    const std::size_t count = std::fread(buffer.data(), 1, buffer.size(), file);
    // Fewer bytes without an error mean the end of the file, so the caller gets the smaller count.
    if (count < buffer.size() && std::ferror(file)) {
        std::clearerr(file);
        Fail("read");
    }
    return count;
}

void Stream::Write(BytesView bytes) {
    Turn(Last::Write);
    // The bytes may only have reached the buffer, so a full disk can show up as late as Flush or
    // Close.
    if (std::fwrite(bytes.data(), 1, bytes.size(), file) == bytes.size()) return;
    std::clearerr(file);
    Fail("write");
}

void Stream::Write(std::string_view text) { Write(Text::BytesOf(text)); }

void Stream::Seek(std::int64_t position) {
    Turn(Last::None);
    if (fseeko(file, position, SEEK_SET)) Fail("seek in");
}

void Stream::SeekFromEnd(std::int64_t offset) {
    Turn(Last::None);
    if (fseeko(file, offset, SEEK_END)) Fail("seek in");
}

std::int64_t Stream::Position() const { return file ? ftello(file) : 0; }

std::int64_t Stream::Length() const {
    struct stat status;
    // Bytes still in the buffer aren't part of the file's length yet, so they are written out
    // first.
    if (!file || std::fflush(file) || fstat(fileno(file), &status)) Fail("read the length of");
    return status.st_size;
}

void Stream::Flush() {
    // With the same state as before this changes nothing and only checks that the stream is open.
    Turn(last);
    if (std::fflush(file)) Fail("write");
}

void Stream::Close() {
    // The pointer is cleared first, because fclose gives up the file even when it fails. A second
    // Close therefore does nothing.
    if (file && std::fclose(std::exchange(file, nullptr))) Fail("write");
}
} // namespace Engine::File
