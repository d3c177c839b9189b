#pragma once
#include <cstddef>
#include <cstdint>
#include <cstring>
#include <initializer_list>
#include <stdexcept>
#include <type_traits>

// A growing list of numbers of 4 or 8 bytes. Messages hold dozens of lists with one to three entries each, so those lie
// inside the 16 bytes of the list itself.
class RawNumberList {
  public:
    std::size_t size() const { return count; }

    bool empty() const { return count == 0; }

    void clear() { count = 0; }

  protected:
    RawNumberList() = default;

    RawNumberList(RawNumberList&& other) noexcept { Swap(other); }

    ~RawNumberList() {
        if (far) FreeFar();
    }

    void Swap(RawNumberList& other) noexcept;
    void CopyFrom(const RawNumberList& other, unsigned width);
    void Reserve(std::size_t wanted, unsigned width);

    char* Data(unsigned width) { return far ? Far() + 8 : near + (width == 4 ? 0 : 4); }

    const char* Data(unsigned width) const { return const_cast<RawNumberList*>(this)->Data(width); }

    char* Add(unsigned width) {
        if (count >= Capacity(width)) Reserve(count * 2 + 1, width);
        return Data(width) + width * std::size_t{count++};
    }

    std::uint32_t count : 31 = 0;
    std::uint32_t far : 1 = 0; // the entries lie in a block of their own, behind its capacity

  private:
    char* Far() const {
        char* block;
        std::memcpy(&block, near + 4, sizeof block);
        return block;
    }

    std::size_t Capacity(unsigned width) const {
        if (!far) return width == 4 ? 3 : 1;
        std::size_t capacity;
        std::memcpy(&capacity, Far(), sizeof capacity);
        return capacity;
    }

    void FreeFar();

    char near[12] = {};

    friend class ProtoCodec;
} __attribute__((aligned(8)));

template <class T>
class NumberList : public RawNumberList {
    static_assert(std::is_arithmetic_v<T> && (sizeof(T) == 4 || sizeof(T) == 8));

  public:
    using value_type = T;
    NumberList() = default;

    NumberList(std::initializer_list<T> values) {
        for (T value : values) push_back(value);
    }

    NumberList(const NumberList& other) : RawNumberList() { CopyFrom(other, sizeof(T)); }

    NumberList(NumberList&&) noexcept = default;

    NumberList& operator=(NumberList other) noexcept {
        Swap(other);
        return *this;
    }

    T* data() { return reinterpret_cast<T*>(Data(sizeof(T))); }

    const T* data() const { return reinterpret_cast<const T*>(Data(sizeof(T))); }

    T* begin() { return data(); }

    T* end() { return data() + count; }

    const T* begin() const { return data(); }

    const T* end() const { return data() + count; }

    T& operator[](std::size_t i) { return data()[i]; }

    T operator[](std::size_t i) const { return data()[i]; }

    T at(std::size_t i) const {
        if (i >= count) throw std::out_of_range("NumberList");
        return data()[i];
    }

    void push_back(T value) { std::memcpy(Add(sizeof(T)), &value, sizeof value); }

    void erase(const T* entry) {
        const std::size_t index = static_cast<std::size_t>(entry - data());
        std::memmove(data() + index, data() + index + 1, (--count - index) * sizeof(T));
    }

    void reserve(std::size_t wanted) { Reserve(wanted, sizeof(T)); }

    bool operator==(const NumberList& other) const {
        if (count != other.count) return false;
        for (std::size_t i = 0; i < count; ++i)
            if (data()[i] != other.data()[i]) return false;
        return true;
    }
};
