/*
 * Writes the calling thread's stack as text, a line for each frame with the innermost first. Names
 * come from the dynamic linker and are kept by address in a table that all threads share under a
 * lock.
 */
#include "engine/io/LogListener.h"
#include <cstdio>
#include <cstdlib>
#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>
#include <mutex>
#include <unordered_map>

namespace Engine::Log {
static std::string Name(void* address) {
    Dl_info info{};
    if (!dladdr(address, &info) || !info.dli_fname) return "?";
    // The linker knows only exported symbols. For others the file and the offset from its load
    // address are given, which symbol tools can resolve.
    if (info.dli_sname) {
        int status = 0;
        char* readable = abi::__cxa_demangle(info.dli_sname, nullptr, nullptr, &status);
        std::string name = readable ? readable : info.dli_sname;
        // The demangler allocates with malloc; null, its answer to a name that isn't mangled, is
        // fine here too.
        std::free(readable);
        return name;
    }
    char offset[32];
    std::snprintf(offset, sizeof offset, "+0x%zx", std::size_t(address) - std::size_t(info.dli_fbase));
    return std::string(info.dli_fname) + offset;
}

std::string StackTrace() {
    // Looking a name up is slow, and the same places log again and again.
    static std::mutex lock;
    static auto& names = *new std::unordered_map<void*, std::string>;

    void* frames[48];
    const int count = backtrace(frames, std::size(frames));
    std::string text;
    std::lock_guard guard(lock);
    for (int i = 0; i < count; ++i) {
        auto [at, isNew] = names.try_emplace(frames[i]);
        if (isNew) at->second = Name(frames[i]);
        text.append(at->second).append("\n");
        // Drops what was gathered so far, this line included. With two log functions in front, the
        // text starts at the third frame.
        if (i < 6 && at->second.starts_with("Engine::Log::")) text.clear(); // the log's own functions stand first
    }
    return text;
}
} // namespace Engine::Log
