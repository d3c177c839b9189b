/*
 * Moves the walking agents of a navigation world on by one frame. Move first lists the obstacles,
 * then gives each agent a valid path and a wanted velocity, then lets agents swerve round each
 * other, and last moves them and writes their objects. The lists of obstacles, places and moving
 * agents are filled anew on the way and shared by the later passes. Paths live in the local space
 * of their ground, while obstacles, neighbours and velocities are in world space, so the steps
 * convert between the two.
 */
#include "engine/navigation/Crowd.h"
#include "engine/navigation/NavigationObstacle.h"
#include "engine/scene/SceneObject.h"
#include "engine/time/Time.h"
#include <algorithm>
#include <cmath>

namespace Engine {
namespace {
// Also the room for circles in the avoidance query, so FindSwerve must not add more.
constexpr int MaxNeighbours = 6;
constexpr std::size_t DecisionsPerFrame = 16; // how many agents look for a way round others in one frame
constexpr std::size_t LongestWaitFrames = 6;  // from one such look of an agent to its next
constexpr float LookAhead = 5;                // metres, for obstacles
constexpr float Close = 0.001f, Endless = std::numeric_limits<float>::infinity();

// How much work goes into a way round others, by AvoidanceQuality.
dtObstacleAvoidanceParams ParamsOf(AvoidanceQuality quality) {
    struct Effort {
        unsigned char divisions, rings, depth;
    };

    static constexpr Effort efforts[] = {{5, 2, 1}, {5, 2, 1}, {5, 2, 2}, {7, 2, 3}, {7, 3, 3}};
    // The clamp keeps a value outside the enumeration from reading past the table.
    auto [divisions, rings, depth] = efforts[Clamp(static_cast<int>(quality), 0, 4)];
    // Filled by position, so the order has to be that of the Detour struct, with the three efforts
    // last.
    return {0.5f, 2, 0.75f, 0.75f, 2.5f, 2.5f, 33, divisions, rings, depth};
}

// Distances and headings are measured on the ground plane, so that slopes and steps don't count.
Vec3 Flat(Vec3 v) { return {v.x, 0, v.z}; }
} // namespace

Crowd::Crowd() { avoidance.init(MaxNeighbours, 64); }

void Crowd::Move(NavigationWorld& world) {
    time = Time::Delta();
    // Step divides by the time, so a paused frame must end here.
    if (time <= 0 || world.agents.empty()) return;
    moving.clear();
    FindObstacles(world);
    for (NavigationAgent* agent : world.agents) {
        if (!Prepare(*agent)) continue;
        Moving next{agent};
        if (Steer(next)) moving.push_back(next);
    }
    if (moving.empty()) return;
    // The decisions of all agents come before the first step, so they are based on the same places
    // whatever the order of the list.
    FindNeighbours(world);
    AvoidInTurns(world);
    for (Moving& one : moving) Step(one);
}

void Crowd::FindObstacles(const NavigationWorld& world) {
    blocking.clear();
    for (const NavigationObstacle* obstacle : world.obstacles) {
        // The path already leads round one that cuts, so steering need not look at it.
        if (obstacle->cuts) continue;
        const auto& block = obstacle->shape;
        // Half the diagonal is the radius of a circle that holds the block however it is turned: a
        // size of 6, 2, 3 has the length 7 and gives 3.5.
        blocking.push_back({obstacle->Object().Get(),
                            Footprint::Of(block.center, block.size, block.turn),
                            {block.center.x, block.center.z},
                            block.size.Length() / 2});
    }
}

void Crowd::FindNeighbours(const NavigationWorld& world) {
    if (!grid || gridRoom < world.agents.size()) {
        // Doubling leaves room to grow: made for 100 agents, the grid serves up to 200 before it
        // is made again.
        gridRoom = 2 * world.agents.size();
        grid = std::make_unique<dtProximityGrid>();
        grid->init(static_cast<int>(gridRoom), 2);
    }
    grid->clear();
    places.clear();
    for (const NavigationAgent* agent : world.agents) {
        Vec3 at = agent->Feet();
        // The number stored is the index into both places and world.agents, so the two must keep
        // the same order. Agents who stand still go in too, so that others avoid them.
        grid->addItem(static_cast<unsigned short>(places.size()), at.x, at.z, at.x, at.z);
        places.push_back(at);
    }
}

// Takes over what has changed since the last frame. Returns whether the agent walks.
bool Crowd::Prepare(NavigationAgent& agent) {
    if (!agent.IsWalking()) return false;
    auto& walk = *agent.walk;
    // On a link the path is not followed. The agent either crosses by itself or waits until the
    // link is completed from elsewhere.
    if (walk.onLink) {
        if (agent.crossesLinks) Cross(agent);
        return false;
    }
    auto& query = walk.ground->Query();
    const auto& filter = walk.ground->Filter(agent.areaMask);
    bool valid = walk.ground->placed;
    // The ground has changed since the path was last checked, so its polygons may be gone. The
    // whole path is tested, not just its start.
    if (valid && walk.version != walk.ground->Version()) {
        walk.version = walk.ground->Version();
        valid = walk.corridor->isValid(walk.corridor->getPathCount(), &query, &filter);
        // If the new search fails, the partial path is still valid and is kept.
        if (valid && agent.state == PathState::Partial && agent.FindWay(agent.asked)) return true; // may lead on by now
    }
    if (valid && agent.Object()->Position() != walk.written) { // code has moved the object
        Vec3 feet = walk.ground->ToLocal(agent.Feet());
        walk.corridor->movePosition(&feet.x, &query, &filter);
        // The path can only move along the mesh. What remains between it and the feet is kept
        // here, and Step takes it back little by little.
        walk.offMesh = feet - walk.Point();
        // More than half a metre sideways or 1.5 up or down is too far from the path, and a new
        // one is sought.
        valid = Flat(walk.offMesh).SquaredLength() < 0.25f && std::abs(walk.offMesh.y) < 1.5f;
    }
    // The search runs only for a path that is no longer valid. If it fails too, the agent loses
    // its path and stops being steered.
    if (valid || agent.FindWay(agent.asked)) return true;
    agent.ClearPath();
    return false;
}

// Decides where to and how fast. Returns false when the agent has arrived.
bool Crowd::Steer(Moving& moving) {
    NavigationAgent& agent = *moving.agent;
    auto& walk = *agent.walk;
    // Room for four corners of three numbers each; a longer path shows its next corners in later
    // frames.
    float points[12];
    unsigned char flags[4];
    dtPolyRef polygons[4];
    moving.count = walk.corridor->findCorners(points, flags, polygons, 4, &walk.ground->Query(),
                                              &walk.ground->Filter(agent.areaMask));
    Vec3 at = walk.Point();
    moving.left = 0;
    for (int i = 0; i < moving.count; ++i) {
        Corner& corner = moving.corners[static_cast<std::size_t>(i)];
        corner = {{points[i * 3], points[i * 3 + 1], points[i * 3 + 2]},
                  polygons[i],
                  (flags[i] & DT_STRAIGHTPATH_OFFMESH_CONNECTION) != 0,
                  (flags[i] & DT_STRAIGHTPATH_END) != 0};
        moving.left += Flat(corner.point - at).Length();
        at = corner.point;
    }
    // If the last corner seen isn't the end, the distance left is unknown and counts as endless,
    // so the agent doesn't brake for it.
    bool seesEnd = moving.count == 0 || moving.corners[static_cast<std::size_t>(moving.count - 1)].isEnd;
    moving.left = seesEnd ? moving.left - agent.stoppingDistance : Endless;
    if (moving.left <= Close) {
        moving.count = 0;
        agent.wanted = {};
        // With no corners left, Step just shrinks the offset from the mesh. Once that is exactly
        // zero, the agent arrives.
        if (agent.stoppingDistance <= 0 && walk.offMesh != Vec3{}) return true; // only comes back onto the mesh
        walk.arrived = true;
        walk.pace = 0;
        walk.swerve.reset();
        agent.velocity = {};
        return false;
    }
    // From v * v = 2 * a * d: with an acceleration of 8 and 1 metre left, the most is 4 metres a
    // second.
    float most = std::min(agent.speed, Sqrt(2 * agent.acceleration * moving.left)); // it can still brake
    // Speeding up is gradual, but the braking limit applies at once.
    walk.pace = std::min(most, walk.pace + agent.acceleration * time);
    // May replace the first corner, so it has to run before the direction is taken from it.
    GoRound(moving);
    Vec3 way = Flat(moving.corners[0].point - walk.Point()).Normalized();
    agent.wanted = walk.ground->DirectionToWorld(way) * walk.pace;
    return true;
}

// The circle test is cheap and comes first. Then the heights must overlap, so an agent can walk
// over or under a block, and its own object never stands in its way.
bool Crowd::Stands(const Blocking& block, const NavigationAgent& agent, Vec3 feet, float distance) {
    const float reach = block.reach + agent.radius + distance;
    return (block.center - Vec2{feet.x, feet.z}).SquaredLength() < reach * reach &&
           block.object != agent.Object().Get() && feet.y < block.shape.top &&
           feet.y + agent.height > block.shape.bottom;
}

// Obstacles that don't carve aren't known to the path. Where one stands in the way, the next corner becomes its own.
void Crowd::GoRound(Moving& moving) {
    if (blocking.empty()) return;
    const NavigationAgent& agent = *moving.agent;
    const Ground& ground = *agent.walk->ground;
    const Vec3 feet = ground.ToWorld(agent.walk->Point()), next = ground.ToWorld(moving.corners[0].point);
    const Vec2 at{feet.x, feet.z}, to{next.x, next.z};
    const float ahead = std::min(Distance(at, to), LookAhead);
    const Vec2 seen = at + (to - at).Normalized() * ahead;
    const Blocking* nearest = nullptr;
    // Meets gives the share of the way at which a block is met. Starting from 1, which stands for
    // a free way, the smallest share finds the block met first.
    float first = 1;
    for (const Blocking& block : blocking) {
        if (!Stands(block, agent, feet, ahead)) continue;
        const float share = block.shape.Meets(at, seen, agent.radius);
        if (share >= first) continue;
        first = share;
        nearest = &block;
    }
    // The corner itself may lie inside the block. Then no way round would reach it.
    if (!nearest || nearest->shape.Meets(to, to, agent.radius) < 1) return; // it comes as near as it can
    float shortest = Endless;
    for (int i = 0; i < nearest->shape.count; ++i) {
        // The 0.02 metres keep the new corner clear of the block's widened edge, so that walking
        // to it doesn't count as meeting the block.
        Vec2 corner = nearest->shape.Corner(i, agent.radius + 0.02f);
        float length = Distance(at, corner) + Distance(corner, to);
        // Skips a corner it already stands on, or can't reach in a straight line. If none is left,
        // the path's own corners stay and KeepOut holds the agent back.
        if (length >= shortest || Distance(at, corner) < 0.01f || nearest->shape.Meets(at, corner, agent.radius) < 1)
            continue;
        shortest = length;
        // Neither a link nor the end, so Step won't begin a link here, and the endless distance
        // lets the agent walk on at its pace.
        moving.corners[0] = {ground.ToLocal({corner.x, feet.y, corner.y}), 0, false, false};
        moving.count = 1;
        moving.left = Endless;
    }
}

// Looking for a way round others is most of a crowd's cost. In a large one the agents take turns, and each keeps to
// what it has decided until its next.
void Crowd::AvoidInTurns(const NavigationWorld& world) {
    // With 48 moving agents the interval is 3 and 16 decide in a frame. Fewer than 32 decide every
    // frame, and from 96 on the interval stays at 6.
    const std::size_t interval = std::clamp<std::size_t>(moving.size() / DecisionsPerFrame, 1, LongestWaitFrames);
    // Starting one further each frame moves the turn along the list: at an interval of 3, an agent
    // whose place in it doesn't change decides every third frame.
    std::size_t turn = ++frames;
    for (Moving& one : moving) {
        NavigationAgent& agent = *one.agent;
        auto& walk = *agent.walk;
        // Forgets the old decision, or it would be followed again after the agent has stopped or
        // its avoidance is off.
        if (agent.avoidance == AvoidanceQuality::None || one.count == 0 || walk.pace <= 0)
            walk.swerve.reset();
        else if (turn % interval == 0)
            walk.swerve = FindSwerve(agent, world);
        ++turn;

        // Steer has just set the wanted velocity along the path, so a swerve kept from an earlier
        // frame has to replace it again.
        if (walk.swerve) agent.wanted = *walk.swerve;
    }
}

// Gives nothing when the corners can be followed as they are.
std::optional<Vec3> Crowd::FindSwerve(NavigationAgent& agent, const NavigationWorld& world) {
    const Vec3 at = agent.Feet();
    // Looks further when faster: a radius of 0.5 and a pace of 3 give 4 metres.
    const float range = 2 * agent.radius + std::min(agent.walk->pace, 4.0f);
    unsigned short near[64];
    int count = grid->queryItems(at.x - range, at.z - range, at.x + range, at.z + range, near, 64);
    std::array<std::pair<float, std::size_t>, 64> others;
    std::size_t found = 0;
    for (int i = 0; i < count; ++i) {
        const NavigationAgent* other = world.agents[near[i]];
        Vec3 way = places[near[i]] - at;
        // Gives way to agents with the same or a lower priority number. The height tests leave out
        // those whose feet are above its head or whose head is below its feet.
        if (other == &agent || other->priority > agent.priority || way.y > agent.height || -way.y > other->height)
            continue;
        // Measured to the other's edge, so a wide agent counts from further off.
        if (float distance = Flat(way).Length() - other->radius; distance < range)
            others[found++] = {distance, near[i]};
    }
    avoidance.reset();
    std::size_t nearest = std::min<std::size_t>(found, MaxNeighbours);
    // Sorts no more than the nearest few, since the query has no room for others.
    std::partial_sort(others.begin(), others.begin() + nearest, others.begin() + found);
    for (std::size_t i = 0; i < nearest; ++i) {
        const auto [distance, index] = others[i];
        const NavigationAgent& other = *world.agents[index];
        // One who overlaps it counts as touching it: else it would find no way out, and stay.
        const float radius = std::min(other.radius, distance + other.radius - agent.radius - Close);
        if (radius > 0) avoidance.addCircle(&places[index].x, radius, &other.velocity.x, &other.wanted.x);
    }
    if (avoidance.getObstacleCircleCount() == 0) return std::nullopt;
    // Walls matter only for leaving the path, so they are added once there is somebody to avoid,
    // and before the sampling that reads them.
    AddWalls(agent, range);
    const auto params = ParamsOf(agent.avoidance);
    Vec3 chosen;
    avoidance.sampleVelocityAdaptive(&at.x, agent.radius, agent.walk->pace, &agent.velocity.x, &agent.wanted.x,
                                     &chosen.x, &params);
    // A change of up to 0.01 metres a second isn't worth a swerve; following the corners is more
    // exact.
    if ((chosen - agent.wanted).SquaredLength() <= 0.0001f) return std::nullopt;
    return Flat(chosen);
}

void Crowd::AddWalls(NavigationAgent& agent, float range) {
    auto& walk = *agent.walk;
    auto& query = walk.ground->Query();
    const auto& filter = walk.ground->Filter(agent.areaMask);
    const float* center = walk.walls.getCenter();
    Vec3 moved = walk.Point() - Vec3{center[0], center[1], center[2]};
    // Walls are gathered again after moving a quarter of the range, 1 metre for a range of 4, or
    // when their polygons have changed. As the test is negated, a NaN distance also gathers them.
    if (!(Flat(moved).SquaredLength() < range * range / 16) || !walk.walls.isValid(&query, &filter))
        walk.walls.update(walk.corridor->getFirstPoly(), walk.corridor->getPos(), range, &query, &filter);
    for (int i = 0; i < walk.walls.getSegmentCount(); ++i) {
        const float* s = walk.walls.getSegment(i);
        // A segment holds its two ends in local space; the circles and velocities it is weighed
        // against are in world space.
        Vec3 a = walk.ground->ToWorld({s[0], s[1], s[2]}), b = walk.ground->ToWorld({s[3], s[4], s[5]});
        avoidance.addSegment(&a.x, &b.x);
    }
}

// Follows the corners, or leaves them to get round others.
void Crowd::Step(Moving& moving) {
    NavigationAgent& agent = *moving.agent;
    auto& walk = *agent.walk;
    auto& query = walk.ground->Query();
    const auto& filter = walk.ground->Filter(agent.areaMask);
    const Vec3 before = walk.ground->ToWorld(walk.Point());
    // Moves along the mesh and stops at its edge, so the point reached may fall short of the one
    // asked for.
    auto go = [&](Vec3 to) { walk.corridor->movePosition(&to.x, &query, &filter); };

    const Corner* link = nullptr;
    if (walk.swerve) {
        go(walk.Point() + walk.ground->DirectionToLocal(agent.wanted) * time);
        // A swerving agent would hardly hit the start of a link exactly, so coming within its
        // radius is enough.
        if (moving.corners[0].beginsLink && Flat(moving.corners[0].point - walk.Point()).Length() < agent.radius)
            link = &moving.corners[0];
    } else {
        // One step may pass several corners: with 0.5 metres to go and the first corner 0.3 away,
        // 0.2 are left for the next.
        float length = std::min(walk.pace * time, moving.left);
        for (int i = 0; i < moving.count && length > 0 && !link; ++i) {
            const Corner& corner = moving.corners[static_cast<std::size_t>(i)];
            Vec3 way = corner.point - walk.Point();
            float part = Flat(way).Length();
            go(part > length ? walk.Point() + way * (length / part) : corner.point);
            length -= part;
            // What is left falls below zero when the corner wasn't reached, and then its link
            // mustn't begin.
            if (length >= 0 && corner.beginsLink) link = &corner;
        }
    }
    Vec3 after = walk.ground->ToWorld(walk.Point()), allowed = KeepOut(agent, before, after);
    if (allowed != after) {
        // The push may point off the mesh, so it goes through the path as well. Having been held
        // back, the agent is no longer at the link.
        go(walk.ground->ToLocal(allowed));
        after = walk.ground->ToWorld(walk.Point());
        link = nullptr;
    }
    // Taken from the way really made, not the one wanted, as others foresee its movement from
    // this.
    agent.velocity = (after - before) / time;
    // An offset of 0.5 at a speed of 3 over 0.1 seconds shrinks by 0.3 to 0.2. The limit of 0
    // makes it end at exactly zero, which Steer waits for.
    if (float off = walk.offMesh.Length(); off > 0) walk.offMesh *= std::max(0.0f, 1 - agent.speed * time / off);
    Write(agent, after + walk.ground->DirectionToWorld(walk.offMesh), agent.velocity);
    // Comes last, because it takes the path to the far end of the link and may clear the velocity.
    if (link) BeginLink(agent, link->polygon);
}

// Obstacles let nobody in. Who stands in one already may leave it.
Vec3 Crowd::KeepOut(const NavigationAgent& agent, Vec3 from, Vec3 to) const {
    for (const Blocking& block : blocking) {
        if (!Stands(block, agent, to, 0)) continue;
        float outside = -Endless; // metres outside the nearest side, its agent's radius included
        Vec2 out;
        for (int i = 0; i < block.shape.count; ++i) {
            Vec2 side = block.shape.Outward(i);
            float here = Dot(Vec2{to.x, to.z} - block.shape.hull[std::size_t(i)], side) - agent.radius;
            // Inside, the distances to all sides are negative, and the largest belongs to the
            // nearest side. One that isn't negative means outside.
            if (here > outside) {
                outside = here;
                out = side;
            }
        }
        // Pushes out by the depth, but no further than this step went, so an agent deep inside
        // isn't thrown out at once. Movement along the side remains, and it slides.
        if (outside < 0) to += Vec3{out.x, 0, out.y} * std::min(-outside, Flat(to - from).Length());
    }
    return to;
}

void Crowd::BeginLink(NavigationAgent& agent, dtPolyRef polygon) {
    auto& walk = *agent.walk;
    dtPolyRef ends[2];
    Vec3 start, end;
    // If the path can't be taken over the link, nothing has been set yet and the agent goes on as
    // a walker.
    if (!walk.corridor->moveOverOffmeshConnection(polygon, ends, &start.x, &end.x, &walk.ground->Query())) return;
    walk.onLink = true;
    // Kept in world space, since Cross works from the object's own position.
    walk.linkStart = walk.ground->ToWorld(start);
    walk.linkEnd = walk.ground->ToWorld(end);
    if (!agent.crossesLinks) agent.wanted = agent.velocity = {};
}

// Straight from end to end.
void Crowd::Cross(NavigationAgent& agent) {
    auto& walk = *agent.walk;
    Vec3 feet = agent.Feet(), way = walk.linkEnd - feet;
    float left = way.Length(), length = agent.speed * time;
    // Also catches a distance of zero, so the divisions below are by more than that.
    if (left <= length) {
        agent.CompleteLink();
        return;
    }
    // Dividing by what is left makes the way a unit: 2 metres left at a speed of 4 gives twice the
    // way.
    agent.wanted = agent.velocity = way * (agent.speed / left);
    Write(agent, feet + way * (length / left), way);
}

void Crowd::Write(NavigationAgent& agent, Vec3 feet, Vec3 way) {
    SceneObject& object = *agent.Object();
    object.SetPosition(feet + Vec3{0, agent.baseOffset, 0});
    // Too short a way has no reliable heading, so the object keeps the one it has.
    if (way = Flat(way); agent.turns && way.SquaredLength() > 0.0001f) {
        Rotation now = object.Rotation(), wanted = Rotation::Along(way);
        if (now != wanted) {
            float angle = Angle(now, wanted), most = agent.angularSpeed * time;
            // Turns by no more than its angular speed allows: with 90 degrees to go and 30
            // allowed, it goes a third of the way.
            object.SetRotation(angle <= most ? wanted : Slerp(now, wanted, most / angle));
        }
    }
    // Read back from the object instead of reusing the sum, since Prepare compares exactly and
    // would take a rounding difference for a move by other code.
    agent.walk->written = object.Position();
}
} // namespace Engine
