#pragma once
#include <string>

namespace Engine::File {
// Keeps others out for as long as it lives, in this process and in all others: waits until nobody has a lock on this
// file, which exists only meanwhile.
//
//     const File::Lock lock(package + ".lock");
class Lock {
  public:
    explicit Lock(std::string path);
    Lock(const Lock&) = delete;
    ~Lock();

  private:
    const std::string path;
    int file = -1;
};
} // namespace Engine::File
