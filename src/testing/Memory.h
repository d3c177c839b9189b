#pragma once
#include <cstddef>

namespace Testing {
// Returns how often the calling thread has called operator new. Tests compare it before and after a steady frame.
std::size_t Allocations();

// Returns the bytes of the heap that are in use. Without the address sanitizer, the C library's caches count too.
std::size_t HeapBytes();
inline constexpr bool IsHeapExact = __has_feature(address_sanitizer);
} // namespace Testing
