#pragma once
#include "engine/navigation/Navigation.h"
#include "engine/scene/Component.h"

namespace Engine {
DEFINE_ENUM(AvoidanceQuality, int, None, Low, Medium, Good, High)

// Walks its object along the mesh, in game time, ahead of all Frame hooks: what code writes later in the frame wins. It
// always goes on from where the object stands. While it is stopped, has no path or has arrived, it leaves the object
// alone. While it is disabled, calls do nothing.
class NavigationAgent : public Component {
  public:
    float radius = 0.5f, height = 2; // metres
    float baseOffset = 0;            // of the object above the mesh
    float acceleration = 8;
    float angularSpeed = 120; // degrees a second
    bool turns = true;        // the object along its way
    bool crossesLinks = true; // by itself
    int priority = 50;        // it gives way to agents with the same number or a lower one
    AvoidanceQuality avoidance = AvoidanceQuality::High;
    std::uint32_t areaMask = Navigation::AllAreas;

    NavigationAgent();
    ~NavigationAgent() override;

    float Speed() const { return speed; } // metres a second

    void SetSpeed(float value); // counts at once

    float StoppingDistance() const { return stoppingDistance; }

    void SetStoppingDistance(float value);

    // Finds the path at once and starts the walk, also after a stop. Returns false, and changes nothing, when there is
    // no mesh near the agent or near the point.
    bool SetDestination(Vec3 point);
    Vec3 Destination() const; // the mesh point nearest to what was set, also after ClearPath
    void ClearPath();

    PathState Path() const { return state; }

    std::vector<Vec3> Corners() const; // ahead; the first is where it stands
    void SetStopped(bool value);

    bool IsStopped() const { return stopped; }

    bool IsWalking() const; // has a path, isn't stopped and hasn't arrived

    Vec3 WantedVelocity() const { return wanted; }

    Vec3 Velocity() const { return velocity; }

    void SetVelocity(Vec3 value);

    // From where it stands, under its mask.
    bool IsOnMesh() const;
    StraightWay Straight(Vec3 point) const;
    PathState FindPath(Vec3 point, NavigationPath& path) const;
    std::uint32_t AreaAhead(float length) const; // the area's bit at most so far along its path; 0 off the mesh

    // Unless it crosses links by itself, it waits at their ends while code moves the object.
    bool IsOnLink() const;
    Vec3 LinkStart() const;
    Vec3 LinkEnd() const;
    void CompleteLink(); // puts it on the far side

    void Enabled() override;
    void Disabled() override;

  private:
    friend class Crowd;
    struct Walk;
    Vec3 Feet() const;
    bool FindWay(Vec3 point);
    float speed = 3.5f, stoppingDistance = 0;
    bool stopped = false, hasDestination = false;
    PathState state = PathState::None;
    Vec3 asked, destination, wanted, velocity;
    std::unique_ptr<Walk> walk; // while there is a path

    DESCRIBE_CLASS(NavigationAgent, (Component)) {
        d.Member("speed", &NavigationAgent::speed, Hidden);
        d.Member("stoppingDistance", &NavigationAgent::stoppingDistance, Hidden);
        d.Property("speed", &NavigationAgent::Speed, &NavigationAgent::SetSpeed);
        d.Property("stoppingDistance", &NavigationAgent::StoppingDistance, &NavigationAgent::SetStoppingDistance);
        d.Property("destination", &NavigationAgent::Destination, &NavigationAgent::SetDestination);
        d.Property("isStopped", &NavigationAgent::IsStopped, &NavigationAgent::SetStopped);
        d.Property("velocity", &NavigationAgent::Velocity, &NavigationAgent::SetVelocity);
        MEMBERS(NavigationAgent, radius, height, baseOffset, acceleration, angularSpeed, turns, crossesLinks, priority,
                avoidance, areaMask, SetDestination, ClearPath, Path, Corners, WantedVelocity, IsOnMesh, Straight,
                FindPath, AreaAhead, IsOnLink, LinkStart, LinkEnd, CompleteLink)
    }
};
} // namespace Engine
