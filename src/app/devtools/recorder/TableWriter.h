#pragma once
#include "engine/io/Worker.h"
#include <mutex>
#include <string>
#include <vector>

namespace Morvane::test::autotest {
// Writes files on a thread of its own, in their order. A file that can't be written is logged, and the next one
// follows.
class TableWriter {
  public:
    TableWriter() = default;
    ~TableWriter(); // waits until all are written

    void Write(std::string path, std::string text);

  private:
    struct File {
        std::string path;
        std::string text;
    };

    void Run();

    std::mutex lock; // guards the files and the flag
    std::vector<File> files;
    bool isClosed = false;
    Engine::Signal changed;
    Engine::Worker thread; // starts with the first file
};
} // namespace Morvane::test::autotest
