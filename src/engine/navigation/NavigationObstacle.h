#pragma once
#include "engine/navigation/Navigation.h"
#include "engine/scene/Component.h"

namespace Engine {
// A box that blocks agents, but never the one on its own object. With carving it also cuts the mesh, so that paths lead
// round it, from the next frame on; not while it is under way.
class NavigationObstacle : public Component {
  public:
    Vec3 center, size = Vec3::One; // in the object's space
    bool carving = false;

    NavigationSource::Block Shape() const; // in the world
    void Enabled() override;
    void Disabled() override;

  private:
    friend class NavigationWorld;
    friend class Crowd;
    void Refresh();
    NavigationSource::Block shape; // in this frame
    bool moves = false;            // since the last one
    bool cuts = false;
    DESCRIBE(NavigationObstacle, (Component), center, size, carving)
};

// A way between two points that agents cross although there is no ground, from the next frame on. Each end needs ground
// within a metre.
class NavigationLink : public Component {
  public:
    Vec3 from, to; // in the object's space
    int area = 0;
    bool bothWays = true;

    void Enabled() override;
    void Disabled() override;
    DESCRIBE(NavigationLink, (Component), from, to, area, bothWays)
};

// Places a mesh where its object stands, while that is active. Without a mesh it makes one from the colliders below its
// object, which are Walkable unless a NavigationArea on their object or above says otherwise.
class NavigationSurface : public Component {
  public:
    Ref<NavigationMesh> mesh;
    NavigationSettings settings; // for the mesh that it makes

    void Build(); // anew from the colliders as they stand
    void Enabled() override;
    void Disabled() override;
    void Destroyed() override;

  private:
    void Place();
    PlacedMesh placed;
    Ref<NavigationMesh> own;
    DESCRIBE(NavigationSurface, (Component), mesh, settings, Build)
};

class NavigationArea : public Component {
  public:
    std::string area = "Walkable"; // "Blocked": nobody walks on it
    DESCRIBE(NavigationArea, (Component), area)
};
} // namespace Engine
