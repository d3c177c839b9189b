#pragma once
#include <utility>
#include <vector>

namespace Engine {
// A vector that takes over the memory of an earlier one, and leaves it to the next. For the main thread.
template <class T>
class ReusedVector : public std::vector<T> {
  public:
    ReusedVector() {
        if (spare.empty()) return;
        this->swap(spare.back());
        spare.pop_back();
    }

    ~ReusedVector() {
        this->clear();
        spare.emplace_back().swap(*this);
    }

    ReusedVector(const ReusedVector&) = delete;

  private:
    static inline std::vector<std::vector<T>> spare;
};
} // namespace Engine
