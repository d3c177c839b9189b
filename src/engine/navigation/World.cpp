/*
 * Keeps what is placed and active, and answers questions about points and paths across all the
 * placed meshes. Once a frame, Refresh gathers the obstacles that cut and the links, and hands
 * them to the grounds if something has changed; in a phase of its own, the crowd moves the agents.
 * The blocks and crossings kept here are the ones handed out last, which is how a change is
 * noticed and what a newly added ground starts with.
 */
#include "engine/navigation/World.h"
#include "engine/io/Log.h"
#include "engine/navigation/Crowd.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/navigation/NavigationObstacle.h"
#include "engine/scene/App.h"
#include "engine/scene/SceneObject.h"

namespace Engine {
static App::Stage refresh(App::Phase::Begin, [] { NavigationWorld::Get().Refresh(); });
static App::Stage move(App::Phase::Agents, [] { NavigationWorld::Get().MoveAgents(); });

NavigationWorld::NavigationWorld() : crowd(std::make_unique<Crowd>()) {}

NavigationWorld::~NavigationWorld() = default;

NavigationWorld& NavigationWorld::Get() {
    static NavigationWorld world;
    return world;
}

// A new ground gets the current cuts and links right here, as Refresh returns early while they
// stay the same.
void NavigationWorld::Add(Placed placed) {
    placed.ground->Change(blocks, crossings);
    meshes.push_back(std::move(placed));
}

void NavigationWorld::Remove(int id) {
    auto found = std::ranges::find(meshes, id, &Placed::id);
    if (found == meshes.end()) return;
    // Others may still hold the ground, as an agent's walk does. The flag tells them that it is no
    // longer in the world.
    found->ground->placed = false;
    meshes.erase(found);
}

void NavigationWorld::Refresh() {
    // Backwards, because Remove erases the entry and moves up those behind it, which have been
    // looked at already.
    for (std::size_t i = meshes.size(); i-- > 0;)
        if (meshes[i].owned && !meshes[i].owner) Remove(meshes[i].id);

    std::vector<NavigationSource::Block> blocksNow;
    for (NavigationObstacle* obstacle : obstacles) {
        obstacle->Refresh();
        if (obstacle->cuts) blocksNow.push_back(obstacle->shape);
    }
    std::vector<Crossing> crossingsNow;
    for (const NavigationLink* link : links)
        if (link->area >= 0 && link->area < 32)
            crossingsNow.push_back(
                {link->Object()->ToWorld(link->from), link->Object()->ToWorld(link->to), link->area, link->bothWays});
    if (blocksNow == blocks && crossingsNow == crossings) return;
    blocks = std::move(blocksNow);
    crossings = std::move(crossingsNow);
    for (const Placed& placed : meshes)
        Log::Guard("navigation mesh", [&] { placed.ground->Change(blocks, crossings); });
}

void NavigationWorld::MoveAgents() { crowd->Move(*this); }

NavigationWorld::Place NavigationWorld::Nearest(Vec3 point, Ground::Reach reach, std::uint32_t mask) const {
    Place best;
    float distance = std::numeric_limits<float>::infinity();
    for (const Placed& placed : meshes) {
        Ground::Spot spot = placed.ground->Nearest(point, reach, mask);
        if (!spot) continue;
        // Each ground answers in its own space, so distances are compared in the world. At equal
        // distance the mesh added first wins.
        float here = (placed.ground->ToWorld(spot.point) - point).SquaredLength();
        if (here < distance) {
            distance = here;
            best = {placed.ground, spot};
        }
    }
    return best;
}

const NavigationWorld::Way& NavigationWorld::Find(const Place& from, Vec3 to, Ground::Reach reach, std::uint32_t mask) {
    way.state = PathState::None;
    way.polygons.clear();
    if (!from) return way;
    // The mesh on which the way begins goes first, even if another has a point nearer to the goal,
    // since a way stays on one ground.
    if (Ground::Spot spot = from.ground->Nearest(to, reach, mask)) {
        way.target = from.ground->ToWorld(spot.point);
        way.state = from.ground->FindPath(from.spot, spot, mask, way.polygons, way.end);
    } else if (Place elsewhere = Nearest(to, reach, mask)) { // on another mesh: as near as this one leads
        way.target = elsewhere.Point();
        if (Ground::Spot nearest = from.ground->Nearest(to, {1000, 1000}, mask))
            way.state = from.ground->FindPath(from.spot, nearest, mask, way.polygons, way.end);
        // Complete here only means that the nearest spot on this mesh was reached, not the target
        // on the other.
        if (way.state == PathState::Complete) way.state = PathState::Partial;
    }
    return way;
}
} // namespace Engine
