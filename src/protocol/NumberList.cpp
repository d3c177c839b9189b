#include "protocol/NumberList.h"
#include <new>
#include <utility>

void RawNumberList::Swap(RawNumberList& other) noexcept {
    char keep[sizeof near];
    std::memcpy(keep, near, sizeof near);
    std::memcpy(near, other.near, sizeof near);
    std::memcpy(other.near, keep, sizeof near);
    const std::uint32_t otherCount = other.count, otherFar = other.far;
    other.count = count;
    other.far = far;
    count = otherCount;
    far = otherFar;
}

void RawNumberList::FreeFar() { ::operator delete(Far()); }

void RawNumberList::CopyFrom(const RawNumberList& other, unsigned width) {
    Reserve(other.count, width);
    std::memcpy(Data(width), other.Data(width), other.count * std::size_t{width});
    count = other.count;
}

void RawNumberList::Reserve(std::size_t wanted, unsigned width) {
    if (wanted <= Capacity(width)) return;
    char* block = static_cast<char*>(::operator new(8 + wanted * width));
    std::memcpy(block, &wanted, 8);
    std::memcpy(block + 8, Data(width), count * std::size_t{width});
    if (far) FreeFar();
    std::memcpy(near + 4, &block, sizeof block);
    far = 1;
}
