#pragma once
#include "engine/math/Vec.h"
#include "features/cafe/grid/TaggedLog.h"
#include <vector>

namespace Game::AStarPath {
// Whether a node may be entered. The search takes Other for walkable; only the lists of nodes tell them apart.
DEFINE_ENUM(EAStarPathState, int, NoWalkable, Walkable, Other)

struct AStarTools {
    template <class... T>
    static void Error(const T&... values) {
        Engine::Log::Error(TaggedLog::Line(Tag, values...));
    }

    template <class... T>
    static void Print(const T&... values) {
        Engine::Log::Info(TaggedLog::Line(Tag, values...));
    }

    static constexpr std::string_view Tag = "[a star]";
};

// Finds ways over a small field of nodes, in eight directions and never across a blocked corner. The nodes at the
// field's edge can be left, but not entered. Searches reuse their memory, so that none of them allocates.
class AStarPathFinding {
  public:
    using Points = std::vector<Engine::Vec2>;

    AStarPathFinding(int _width, int _height);

    // Replaces the content of `path` by the nodes from the one after the start up to the end; none if there is no way,
    // or if start and end are the same. The search leans towards the end, so a way isn't always the shortest.
    Points& FindPath(int _startX, int _startY, int _endX, int _endY, Points& path);
    bool IsReachable(int _startX, int _startY, int _endX, int _endY);

    void SetNodeWalkState(int _x, int _y, EAStarPathState _state);
    void ClearAllBlock(); // everything is walkable again
    // For a range of cells whose corners are the nodes: it reaches one node beyond the last cell on both axes.
    void UpdateNodeWalkState(int startX, int startY, int endX, int endY, EAStarPathState _state);

    // Both replace the content of `nodes`, column by column. The second leaves out the field's edge.
    void GetNodesByState(EAStarPathState _state, Points& nodes) const;
    void GetNodesByExcludeState(EAStarPathState _state, Points& nodes) const;

    const int width, height;

  private:
    struct PathNode {
        EAStarPathState walkState = EAStarPathState::Walkable;
        int x = 0, y = 0;
        int parent = -1; // its index; -1 for none
        int G = 0;       // cost of the way from the start; 0 while the search hasn't come here
        int H = 0;       // estimate of the way to the end
        bool isCloseList = false;
    };

    bool IsInside(int x, int y) const { return x >= 0 && y >= 0 && x < width && y < height; }

    int IndexOf(int x, int y) const { return x * height + y; }

    bool CheckWalkable(int x, int y) const;
    int GetG(const PathNode& node, int parent) const;
    void SetParent(PathNode& node, int parent);
    void GetAroundNodeList(const PathNode& node);
    bool Search(int startX, int startY, int endX, int endY); // returns true if the end was reached
    void BringCheapestToFront();

    std::vector<PathNode> grids;
    std::vector<int> _tmpList; // the neighbours that were asked for last
    std::vector<int> openList;

    DESCRIBE_CLASS(AStarPathFinding, ()) {
        MEMBERS(AStarPathFinding, width, height, FindPath, IsReachable, SetNodeWalkState, ClearAllBlock,
                UpdateNodeWalkState, GetNodesByState, GetNodesByExcludeState)
        d.Constructor(Engine::Takes<int, int>{});
    }
};
} // namespace Game::AStarPath
