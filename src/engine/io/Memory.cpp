#include "engine/io/Memory.h"
#include <cstdint>
#include <cstdlib>
#include <malloc.h>
#include <memory>
#include <sys/mman.h>
#include <unistd.h>
#include <vector>

namespace Engine {
namespace {
constexpr int ReservedBytes = 256 << 20;
constexpr int MaxKeptBytes = 128 << 20; // beyond what is reserved

// New memory is handed out and cleared page by page, which takes longer than to fill it. So the heap gets room to grow
// in large pages. What isn't used takes no memory.
void ReserveLargePages() {
    mallopt(M_TOP_PAD, ReservedBytes);
    const auto begin = reinterpret_cast<std::uintptr_t>(sbrk(0));
    void* volatile block = std::malloc(4 << 20); // more than the heap has, so it grows
    std::free(block);
    const auto end = reinterpret_cast<std::uintptr_t>(sbrk(0));

    const auto pageBytes = static_cast<std::uintptr_t>(sysconf(_SC_PAGESIZE));
    const std::uintptr_t first = (begin + pageBytes - 1) / pageBytes * pageBytes;
    if (end > first) madvise(reinterpret_cast<void*>(first), end - first, MADV_HUGEPAGE); // or else it is merely slower
}

// What one frame frees, the next one needs again. Giving it back to the system in between costs up to ten times as much
// as the work itself, so the process keeps it.
[[maybe_unused]] const bool keepsMemory = [] {
    mallopt(M_MMAP_THRESHOLD, 32 << 20); // larger blocks go back at once
    mallopt(M_TRIM_THRESHOLD, ReservedBytes + MaxKeptBytes);
    ReserveLargePages();
    mallopt(M_TOP_PAD, 1 << 20);
    return true;
}();
} // namespace

void PrepareMemory(std::size_t bytes) {
    constexpr std::size_t BlockBytes = 16 << 20; // far larger ones wouldn't come from the heap
    std::vector<std::unique_ptr<char[]>> blocks;
    for (std::size_t prepared = 0; prepared < bytes; prepared += BlockBytes)
        blocks.push_back(std::make_unique<char[]>(BlockBytes)); // clears it
}
} // namespace Engine
