#pragma once
#include <string>
#include <string_view>

namespace Engine::File {
// Keeps others out for as long as it lives, in this process and in all others: waits until nobody has a lock on this
// file, which exists only meanwhile.
//
//     const File::Lock lock(package + ".lock", "Another packing isn't over yet; waiting for it.");
class Lock {
  public:
    // Writes `notice` to the console if it has to wait.
    explicit Lock(std::string path, std::string_view notice = "");
    Lock(const Lock&) = delete;
    ~Lock();

  private:
    const std::string path;
    int file = -1;
};
} // namespace Engine::File
