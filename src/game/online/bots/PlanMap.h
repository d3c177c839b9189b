#pragma once
#include "game/online/bots/PointGraph.h"
#include <optional>
#include <unordered_map>
#include <unordered_set>

namespace Game {
// An entry of the planner's open list.
struct PointK {
    // Returns a negative number if this entry comes out first. Of one point's entries that is the newest, whatever it
    // costs, so this is no strict weak order: don't hand it to the standard library.
    int CompareTo(const PointK& other) const;

    float k = 0; // the cost so far plus the estimate
    std::uint32_t id = 0;
    std::uint32_t pro = 0; // counts the pushes of a search
};

// A binary min-heap by the entries' CompareTo.
template <class T>
class Heap {
  public:
    void Add(T entry) {
        mHeap.push_back(entry);
        ShiftUp(mHeap.size() - 1);
    }

    // Removes the first entry and returns it.
    std::optional<T> GetMin() {
        if (mHeap.empty()) return std::nullopt;

        const T first = mHeap.front();
        mHeap.front() = mHeap.back();
        mHeap.pop_back();
        if (!mHeap.empty()) ShiftDown(0);
        return first;
    }

    void Clear() { mHeap.clear(); }

  private:
    // An entry passes those that it equals, both ways.
    void ShiftUp(std::size_t slot) {
        while (slot > 0) {
            const std::size_t parent = (slot - 1) / 2;
            if (mHeap[parent].CompareTo(mHeap[slot]) < 0) return;

            std::swap(mHeap[parent], mHeap[slot]);
            slot = parent;
        }
    }

    void ShiftDown(std::size_t slot) {
        for (std::size_t child = 2 * slot + 1; child < mHeap.size(); child = 2 * slot + 1) {
            if (child + 1 < mHeap.size() && mHeap[child].CompareTo(mHeap[child + 1]) > 0) ++child;
            if (mHeap[slot].CompareTo(mHeap[child]) < 0) return;

            std::swap(mHeap[slot], mHeap[child]);
            slot = child;
        }
    }

    std::vector<T> mHeap;
};

// Finds routes over the map's path points with A*. A step costs the square of its length, so many short ones beat few
// long ones, and the route found is not always the cheapest. Before Init, and on a map without points, there are none.
class PlanMap {
  public:
    using Vec3 = Engine::Vec3;
    using Route = std::vector<std::uint32_t>;

    // Builds the graph from the current scene.
    void Init();
    // Finds the edges anew.
    void RefreshMap();

    // Returns the route between the nearest points in sight of both places; it is empty if there is none, or if they
    // are the same point. The next search replaces it.
    const Route& FindPath(Vec3 start, Vec3 end);
    // Replaces the content of `result` by the places of that route.
    void FindPosPath(Vec3 start, Vec3 end, std::vector<Vec3>& result);
    std::optional<Vec3> GetPointPosById(std::uint32_t id) const;

    const PointsHandler::Points& Points() const { return points; }

    // Null without points.
    const std::shared_ptr<const PointsHandler::Edges>& Maps() const { return maps; }

    DESCRIBE(PlanMap, (), Init, RefreshMap, FindPath, FindPosPath, GetPointPosById)

  private:
    std::optional<std::uint32_t> FindPoint(Vec3 position) const;
    void AStar(std::uint32_t start, std::uint32_t goal);
    void Open(std::uint32_t id, float cost, std::uint32_t goal);
    void Expand(std::uint32_t id, std::uint32_t goal);
    float CalcDis(std::uint32_t a, std::uint32_t b) const;

    PointsHandler::Points points;
    PointsHandler::Regions regions;
    std::shared_ptr<const PointsHandler::Edges> maps;

    // Of one search.
    std::unordered_map<std::uint32_t, float> GValue; // the lowest known cost from the start
    std::unordered_map<std::uint32_t, std::uint32_t> parents;
    Heap<PointK> open; // with entries that have been superseded
    std::unordered_set<std::uint32_t> inOpen;
    std::unordered_set<std::uint32_t> close;
    std::uint32_t pushCount = 0;
    Route path;
};
} // namespace Game
