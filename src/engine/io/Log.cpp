#include "engine/io/Log.h"
#include <cstdio>
#include <exception>
#include <string>

namespace Engine::Log {
static void Write(std::string_view kind, std::string_view text) {
    std::string line;
    line.append(kind).append(text).append("\n");
    std::fwrite(line.data(), 1, line.size(), stderr);
}

void Info(std::string_view text) { Write("", text); }
void Warning(std::string_view text) { Write("warning: ", text); }
void Error(std::string_view text) { Write("error: ", text); }

void Exception(std::string_view place) noexcept {
    std::string text(place);
    try {
        throw;
    } catch (const std::exception& error) {
        text.append(": ").append(error.what());
    } catch (...) {
        text.append(": unknown error");
    }
    Write("exception: ", text);
}
} // namespace Engine::Log
