/*
 * Holds an agent's side of walking: where it starts, the way it was given and what can be read
 * from that way. Queries and new destinations take their start from Walk::Start, and a found way
 * is copied into a Detour path corridor that lives as long as the walk. Corners, links and arrival
 * are then read from that walk, so most calls must cope with there being none. An agent is in the
 * world's list only while it is enabled.
 */
#include "engine/navigation/NavigationAgent.h"
#include "engine/navigation/Walk.h"
#include "engine/reflect/Register.h"
#include "engine/scene/SceneObject.h"

namespace Engine {
REGISTER(NavigationAgent)

namespace {
// An agent may stand beside the mesh, and a destination may lie farther out: a stick aims a metre ahead, also upwards
// and past the edge.
constexpr Ground::Reach Stand{2, 2}, Goal{3, 3};
} // namespace

NavigationAgent::NavigationAgent() = default;
NavigationAgent::~NavigationAgent() = default;

void NavigationAgent::Walk::Set(const NavigationWorld::Place& from, const NavigationWorld::Way& way) {
    const int count = static_cast<int>(way.polygons.size());
    // The corridor is kept while the new way fits with 32 to spare. A way of 50 polygons gets room
    // for 128, which serves up to 96; one of 97 needs 129, so a new corridor with room for 194 is
    // made.
    if (!corridor || room < count + 32) { // some more, for when it leaves the way
        room = std::max(128, 2 * count);
        corridor = std::make_unique<dtPathCorridor>();
        corridor->init(room);
    }
    if (ground != from.ground) walls.reset();
    ground = from.ground;
    version = ground->Version();
    // The order matters: reset puts the corridor at the start with a single polygon, and
    // setCorridor then replaces the polygons and the target but leaves the position.
    corridor->reset(from.spot.poly, &from.spot.point.x);
    corridor->setCorridor(&way.end.x, way.polygons.data(), count);
    arrived = false;
}

void NavigationAgent::Enabled() { NavigationWorld::Get().agents.push_back(this); }

void NavigationAgent::Disabled() {
    // The list holds bare pointers, so the agent has to leave it here.
    std::erase(NavigationWorld::Get().agents, this);
    ClearPath();
    stopped = false;
}

Vec3 NavigationAgent::Feet() const { return Object()->Position() - Vec3{0, baseOffset, 0}; }

void NavigationAgent::SetSpeed(float value) {
    // Pace and velocity keep their share of the speed: going from 4 to 2 turns a pace of 3 into
    // 1.5. From a speed of 0 there is no ratio, so they stay as they are.
    float factor = speed > 0 ? value / speed : 1;
    if (walk) walk->pace *= factor;
    velocity *= factor;
    speed = value;
}

void NavigationAgent::SetStoppingDistance(float value) {
    // A smaller distance can mean that the agent has to go on, so arrival is open again. A larger
    // one changes nothing here.
    if (value < stoppingDistance && walk) walk->arrived = false;
    stoppingDistance = value;
}

NavigationWorld::Place NavigationAgent::Walk::Start(const NavigationAgent& agent) {
    if (!agent.IsActive()) return {};
    // On a link the object may be far from any polygon, so the corridor's own place is used
    // instead of a search.
    if (agent.IsOnLink()) return {agent.walk->ground, {agent.walk->corridor->getFirstPoly(), agent.walk->Point()}};
    return NavigationWorld::Get().Nearest(agent.Feet(), Stand, agent.areaMask);
}

bool NavigationAgent::FindWay(Vec3 point) {
    auto from = Walk::Start(*this);
    const auto& way = NavigationWorld::Get().Find(from, point, Goal, areaMask);
    // Nothing has been changed up to here, so a failure leaves the old walk and destination as
    // they were.
    if (way.state == PathState::None) return false;
    if (!walk) walk = std::make_unique<Walk>();
    walk->Set(from, way);
    walk->written = Object()->Position();
    // How far the feet are from the mesh point they were snapped to, in the mesh's space. On a
    // link the start came from the corridor and not from the feet, so there is no such offset.
    walk->offMesh = walk->onLink ? Vec3() : from.ground->ToLocal(Feet()) - from.spot.point;
    state = way.state;
    asked = point;
    destination = way.target;
    hasDestination = true;
    return true;
}

bool NavigationAgent::SetDestination(Vec3 point) {
    if (!FindWay(point)) return false;
    stopped = false;
    if (Near(point, Object()->Position())) { // told to stay
        // This has to come after FindWay, which clears arrived whenever it sets a way.
        walk->arrived = true;
        SetVelocity({});
        wanted = {};
    }
    return true;
}

Vec3 NavigationAgent::Destination() const { return hasDestination ? destination : Object()->Position(); }

void NavigationAgent::ClearPath() {
    walk.reset();
    state = PathState::None;
    wanted = velocity = {};
}

bool NavigationAgent::IsWalking() const { return walk && !stopped && !walk->arrived; }

void NavigationAgent::SetStopped(bool value) {
    if (!IsActive()) return;
    stopped = value;
    if (stopped) SetVelocity({});
}

void NavigationAgent::SetVelocity(Vec3 value) {
    velocity = value;
    // Only the pace is capped: at speed 3.5, a value of length 5 gives velocity 5 but pace 3.5.
    if (walk) walk->pace = std::min(speed, value.Length());
}

std::vector<Vec3> NavigationAgent::Corners() const {
    std::vector<Vec3> corners;
    if (!walk) return corners;
    walk->ground->Corners(walk->Point(), walk->Target(), walk->Polygons(), corners);
    // The way begins at the snapped mesh point, so the real standing place is put in its stead.
    if (!corners.empty() && !walk->onLink) corners[0] = Feet();
    return corners;
}

bool NavigationAgent::IsOnMesh() const { return static_cast<bool>(Walk::Start(*this)); }

StraightWay NavigationAgent::Straight(Vec3 point) const {
    auto from = Walk::Start(*this);
    // Off the mesh nothing counts as blocked, unlike in Navigation::Straight, which then reports a
    // block at the start.
    return from ? from.ground->Straight(from.spot, point, areaMask) : StraightWay{false, point};
}

PathState NavigationAgent::FindPath(Vec3 point, NavigationPath& path) const {
    path.Clear();
    auto from = Walk::Start(*this);
    const auto& way = NavigationWorld::Get().Find(from, point, PathEnds, areaMask);
    path.state = way.state;
    if (way.state != PathState::None) from.ground->Corners(from.spot.point, way.end, way.polygons, path.corners);
    return path.state;
}

std::uint32_t NavigationAgent::AreaAhead(float length) const {
    auto place = Walk::Start(*this);
    if (!place) return 0;
    auto corners = Corners();
    Vec3 point = place.Point();
    // Uses up the length corner by corner. With length 3 and parts of 2 and 4, the first leaves 1,
    // and the point lies a quarter along the second. A part of zero length never reaches the
    // division, and a path that is too short ends at its last corner.
    for (std::size_t i = 1; i < corners.size() && length > 0; ++i) {
        float part = Distance(corners[i - 1], corners[i]);
        point = part > length ? Lerp(corners[i - 1], corners[i], length / part) : corners[i];
        length -= part;
    }
    // If no mesh is near that point, the area under the agent is the answer.
    if (auto ahead = place.ground->Nearest(point, {0.5f, 2}, areaMask)) place.spot = ahead;
    return 1u << place.ground->AreaOf(place.spot.poly);
}

bool NavigationAgent::IsOnLink() const { return walk && walk->onLink; }

Vec3 NavigationAgent::LinkStart() const { return walk ? walk->linkStart : Vec3(); }

Vec3 NavigationAgent::LinkEnd() const { return walk ? walk->linkEnd : Vec3(); }

void NavigationAgent::CompleteLink() {
    if (!IsOnLink()) return;
    walk->onLink = false;
    Object()->SetPosition(walk->linkEnd + Vec3{0, baseOffset, 0});
    // Both are brought in line with the jump: the far end is now the known position, and an offset
    // from before the link no longer applies.
    walk->written = Object()->Position();
    walk->offMesh = {};
}
} // namespace Engine
