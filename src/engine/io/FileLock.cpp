/*
 * Holds an exclusive flock on a named file and counts it as gained only when the path still leads
 * to the locked file, since a departing holder unlinks it.
 */
#include "engine/io/FileLock.h"
#include "engine/Error.h"
#include "engine/io/Console.h"
#include <cerrno>
#include <cstring>
#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>
#include <utility>

namespace Engine::File {
// The last holder deletes the file, perhaps after it was opened here.
static bool IsStillAt(int file, const std::string& path) {
    struct stat opened, named;
    return fstat(file, &opened) == 0 && stat(path.c_str(), &named) == 0 && opened.st_ino == named.st_ino;
}

Lock::Lock(std::string name, std::string_view notice) : path(std::move(name)) {
    while (file < 0 || !IsStillAt(file, path)) {
        if (file >= 0) close(std::exchange(file, -1));
        file = open(path.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0666);
        if (file < 0) throw Error("can't write \"" + path + "\": " + std::strerror(errno));
        if (flock(file, LOCK_EX | LOCK_NB) == 0) continue;

        // Emptied on use, so further rounds of the loop don't print it again.
        if (!notice.empty()) App::WriteLine(std::exchange(notice, {}));
        while (flock(file, LOCK_EX) && errno == EINTR) {
        }
    }
}

Lock::~Lock() {
    // The name goes while the lock is still held: after the close, another could already hold this
    // file, and the unlink would take it from under them.
    unlink(path.c_str());
    close(file);
}
} // namespace Engine::File
