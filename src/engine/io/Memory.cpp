#include <malloc.h>

// What one frame frees, the next one needs again. Giving it back to the system in between costs up to ten times as much
// as the work itself, so the process keeps it.
[[maybe_unused]] static const bool keepsMemory = [] {
    mallopt(M_MMAP_THRESHOLD, 32 << 20); // larger blocks go back at once
    mallopt(M_TRIM_THRESHOLD, 128 << 20);
    mallopt(M_TOP_PAD, 1 << 20);
    return true;
}();
