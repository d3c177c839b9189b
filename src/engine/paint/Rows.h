#pragma once
#include "engine/paint/Blocks.h"
#include "engine/paint/ClipArea.h"
#include <algorithm>
#include <array>
#include <cmath>
#include <functional>

// How triangles on the screen become rows of pixels.
namespace Engine::Rows {
// A value that changes linearly over the screen.
struct Gradient {
    double atOrigin = 0;
    double perX = 0;
    double perY = 0;

    double AtPixel(int x, int y) const { return atOrigin + perX * (x + 0.5) + perY * (y + 0.5); }

    float At(int x, int y) const { return static_cast<float>(AtPixel(x, y)); }
};

// The plane of a triangle, for values that its corners have.
template <class Vertex>
class Plane {
  public:
    Plane(const Vertex& first, const Vertex& second, const Vertex& third)
        : a(first), b(second), c(third), inverseArea(1 / ((b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x))) {}

    double PixelCount() const { return 0.5 / std::abs(inverseArea); }

    template <class ValueAt>
    Gradient GradientOf(const ValueAt& valueAt) const {
        const double base = valueAt(a);
        const double toB = valueAt(b) - base;
        const double toC = valueAt(c) - base;
        const double perX = (toB * (c.y - a.y) - toC * (b.y - a.y)) * inverseArea;
        const double perY = (toC * (b.x - a.x) - toB * (c.x - a.x)) * inverseArea;
        return Gradient{base - perX * a.x - perY * a.y, perX, perY};
    }

  private:
    const Vertex& a;
    const Vertex& b;
    const Vertex& c;
    double inverseArea;
};

// A gradient along one row.
struct Ramp {
    float start;
    float step;

    Ramp(const Gradient& gradient, int x, int y) : start(gradient.At(x, y)), step(static_cast<float>(gradient.perX)) {}

    float operator[](int i) const { return start + step * static_cast<float>(i); }
};

// The x of an edge at each height. Both triangles of an edge take it from its lower end, and so get the same numbers.
struct Edge {
    double x;
    double y;
    double slope;

    template <class Vertex>
    static Edge Between(const Vertex& low, const Vertex& high) {
        return {low.x, low.y, (high.x - low.x) / (high.y - low.y)};
    }

    double At(double height) const { return x + (height - y) * slope; }
};

// Returns the first pixel whose centre lies at or behind a position, held within limits.
inline int FirstFrom(double position, int least, int most) {
    const double start = std::min<double>(most, std::max<double>(least, position - 0.5)); // `least` for not-a-number
    const int whole = static_cast<int>(start);
    return whole + (whole < start);
}

// Returns the pixels of an area that lie around a triangle.
template <class Vertex>
ClipArea::Pixels AreaAround(const Vertex& a, const Vertex& b, const Vertex& c, const ClipArea::Pixels& bounds) {
    return {FirstFrom(std::min({a.x, b.x, c.x}), bounds.left, bounds.right),
            FirstFrom(std::max({a.x, b.x, c.x}), bounds.left, bounds.right),
            FirstFrom(std::min({a.y, b.y, c.y}), bounds.bottom, bounds.top),
            FirstFrom(std::max({a.y, b.y, c.y}), bounds.bottom, bounds.top)};
}

// Which pixels a triangle has: those whose centres lie inside. Of two triangles with a common edge, only one has a
// pixel on it.
class Outline {
  public:
    struct Columns {
        int first;
        int end; // lies just outside
    };

    template <class Vertex>
    Outline(const Vertex& a, const Vertex& b, const Vertex& c, const ClipArea::Pixels& area) : bounds(area) {
        std::array corners{&a, &b, &c};
        if (corners[0]->y > corners[1]->y) std::swap(corners[0], corners[1]);
        if (corners[1]->y > corners[2]->y) std::swap(corners[1], corners[2]);
        if (corners[0]->y > corners[1]->y) std::swap(corners[0], corners[1]);
        const auto [low, middle, high] = corners;
        longEdge = Edge::Between(*low, *high);
        lowerEdge = Edge::Between(*low, *middle);
        upperEdge = Edge::Between(*middle, *high);
        middleRow = FirstFrom(middle->y, bounds.bottom, bounds.top);
    }

    // For a row of the triangle.
    Columns ColumnsIn(int row) const {
        const double one = longEdge.At(row + 0.5);
        const double other = (row < middleRow ? lowerEdge : upperEdge).At(row + 0.5);
        return {FirstFrom(std::min(one, other), bounds.left, bounds.right),
                FirstFrom(std::max(one, other), bounds.left, bounds.right)};
    }

    // The same for this row and the next seven.
    BLOCK_WORK void EightFrom(int row, Blocks::Ints& firsts, Blocks::Ints& ends) const {
        using Doubles [[gnu::vector_size(64)]] = double;
        constexpr Doubles Centres{0.5, 1.5, 2.5, 3.5, 4.5, 5.5, 6.5, 7.5};
        const Doubles heights = Centres + row;
        const auto round = [this](const Doubles& positions, Blocks::Ints& columns) __attribute__((always_inline)) {
            Doubles starts = positions - 0.5;
            starts = starts > bounds.left ? starts : bounds.left;
            starts = starts < bounds.right ? starts : bounds.right;
            columns = __builtin_convertvector(starts, Blocks::Ints);
            columns -= __builtin_convertvector(__builtin_convertvector(columns, Doubles) < starts, Blocks::Ints);
        };
        const Doubles one = longEdge.x + (heights - longEdge.y) * longEdge.slope;
        const Doubles lower = lowerEdge.x + (heights - lowerEdge.y) * lowerEdge.slope;
        const Doubles upper = upperEdge.x + (heights - upperEdge.y) * upperEdge.slope;
        const Doubles other = heights < middleRow ? lower : upper;
        round(one < other ? one : other, firsts);
        round(one < other ? other : one, ends);
    }

  private:
    ClipArea::Pixels bounds{};
    Edge longEdge{};
    Edge lowerEdge{};
    Edge upperEdge{};
    int middleRow = 0; // the first one of the upper edge
};

// Fills rows, with so many pixels in all, on several threads. Each takes bands of them until none is left.
void ParallelFill(int firstRow, int endRow, double pixelCount,
                  const std::function<void(int firstRow, int endRow)>& fill);
} // namespace Engine::Rows
