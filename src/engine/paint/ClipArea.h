#pragma once
#include "engine/math/Rect.h"
#include <algorithm>
#include <array>
#include <vector>

namespace Engine {
// What may be painted: where some four-cornered shapes overlap, turned ones too. In pixels.
class ClipArea {
  public:
    explicit ClipArea(const Rect& whole) : bounds(whole) {}

    void Narrow(const std::array<Vec2, 4>& corners); // in the order of their edges

    const Rect& Bounds() const { return bounds; }

    bool IsUpright() const { return edges.empty(); } // it is the whole of its bounds

    bool Contains(Vec2 point) const { return bounds.Contains(point) && IsInside(point); }

    // The whole pixels of its bounds on a canvas; right and top lie just outside.
    struct Pixels {
        int left = 0;
        int right = 0;
        int bottom = 0;
        int top = 0;

        bool IsEmpty() const { return left >= right || bottom >= top; }

        void Include(const Pixels& other) {
            if (other.IsEmpty()) return;
            if (IsEmpty()) *this = other;
            left = std::min(left, other.left);
            right = std::max(right, other.right);
            bottom = std::min(bottom, other.bottom);
            top = std::max(top, other.top);
        }
    };

    Pixels PixelsOn(int width, int height) const;

    bool IsInside(Vec2 point) const { // once it is within the bounds
        for (const Edge& edge : edges)
            if (Dot(edge.inward, point) < edge.least) return false;
        return true;
    }

  private:
    struct Edge {
        Vec2 inward;
        float least;
    };

    Rect bounds;
    std::vector<Edge> edges; // those that the bounds don't tell
};
} // namespace Engine
