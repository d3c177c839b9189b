#pragma once
#include "engine/io/Bytes.h"
#include <memory>
#include <string>
#include <vector>

namespace Engine {
class HttpRequest;
}

namespace Game {
// Reads a file of the app's package, which on a phone only a request can reach.
//
//     const ShippedFile list("init_files.txt");
//     co_await list;
//     if (list.IsRead()) Use(list.Lines());
class ShippedFile {
  public:
    // Starts reading. Throws if the name leads out of the package.
    explicit ShippedFile(std::string_view name);

    bool Done() const;
    // Returns true if it is done and has not failed.
    bool IsRead() const;

    const std::string& Address() const;
    Engine::BytesView Bytes() const;
    // Returns the trimmed lines, without empty ones.
    std::vector<std::string> Lines() const;

  private:
    std::shared_ptr<Engine::HttpRequest> request;
};
} // namespace Game
