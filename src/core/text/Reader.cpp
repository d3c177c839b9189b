/*
 * Checks that the bytes asked for lie inside the buffer, and logs an error when they don't.
 */
#include "core/text/Reader.h"
#include "core/Logger.h"

namespace Game {
bool Reader::Has(int count) const {
    const auto size = static_cast<std::int64_t>(Buff.size());
    // Index is public and may be negative; the sum in 64 bits can't overflow.
    if (Index >= 0 && std::int64_t{Index} + count <= size) return true;
    Logger::Error("can't read {0} bytes at {1} of {2}", count, Index, size);
    return false;
}
} // namespace Game
