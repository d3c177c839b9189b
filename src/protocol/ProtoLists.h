#pragma once
#include <memory>
#include <ranges>
#include <vector>

namespace Proto {
// Walks the messages of a repeated field, without the null entries that a script may have put there.
template <class Message>
auto NonNull(const std::vector<std::shared_ptr<Message>>& list) {
    return list | std::views::filter([](const std::shared_ptr<Message>& entry) { return entry != nullptr; });
}
} // namespace Proto
