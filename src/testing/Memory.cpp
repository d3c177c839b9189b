/*
 * Counts the allocations of each thread and measures the heap in use. With the address sanitizer,
 * its hooks and statistics serve for this; otherwise the global operators new and delete are
 * replaced.
 */
#include "testing/Memory.h"
#include <cstdlib>
#include <new>

// One counter for each thread needs no lock, and keeps other threads' work out of a test's count.
static thread_local std::size_t allocations = 0;

std::size_t Testing::Allocations() { return allocations; }

#if __has_feature(address_sanitizer)
#include <sanitizer/allocator_interface.h>

// The sanitizer has its own operator new, and tells of each use.
[[maybe_unused]] static const int isHooked = __sanitizer_install_malloc_and_free_hooks(
    [](const volatile void*, std::size_t) { ++allocations; }, [](const volatile void*) {});

std::size_t Testing::HeapBytes() { return __sanitizer_get_current_allocated_bytes(); }
#else
#include <malloc.h>

// The library's array form of new calls this one, so arrays are counted as well.
void* operator new(std::size_t bytes) {
    ++allocations;
    if (void* block = std::malloc(bytes)) return block;
    throw std::bad_alloc();
}

void operator delete(void* block) noexcept { std::free(block); }

void operator delete(void* block, std::size_t) noexcept { std::free(block); }

std::size_t Testing::HeapBytes() { return mallinfo2().uordblks; }
#endif
