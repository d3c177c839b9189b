#pragma once
#include "engine/math/Vec.h"
#include "engine/scene/Component.h"
#include <deque>
#include <vector>

namespace Engine {
class Material;
class Mesh;
class MeshHolder;
} // namespace Engine

namespace Game {
// Leaves footprints in the snow behind its object, left and right in turn. They fade away.
class SnowDecal : public Engine::Component {
  public:
    struct Step {
        Engine::Vec3 center;
        float AliveTime = 0; // seconds
    };

    Engine::Vec3 DecalSize{0.15f, 0, 0.1f}; // of a footprint, in metres
    float footStep = 0.6f;                  // metres from one to the next
    float footWidth = 0.2f;                 // … and sideways from the way
    float StepAliveTime = 1.5f;             // seconds
    Engine::Ref<Engine::Material> testMat;

    // Returns true if "config.txt" lists the current map as one with snow.
    static bool IsSnowMap();

    void InitStepInfo(); // counts the way from here

    // Returns how much of a footprint is still there, from 1 down to 0.
    float Remaining(const Step& step) const;

    const std::deque<Step>& Steps() const { return steps; } // the oldest first

    void Started() override;
    void Frame() override;
    void Destroyed() override;

    void Disabled() override { steps.clear(); } // they would no longer fade

    DESCRIBE(SnowDecal, (Engine::Component), DecalSize, footStep, footWidth, StepAliveTime, testMat, IsSnowMap,
             InitStepInfo)

  private:
    Engine::Vec3 PrePos;
    float nowMoveDis = 0; // since the last footprint
    float IsLeftStep = 1; // 1 or -1: the side of the last one
    std::deque<Step> steps;
};

// Draws the footprints of all who leave some, in one mesh.
class SnowDecalMgr : public Engine::Component {
  public:
    std::string m_MaterialPath = "Assets/_Game/AssetBundle/Materials/Cafe/Snow.mat";

    // Returns the scene's manager, which is made when it is missing.
    static Engine::Ref<SnowDecalMgr> Manager(const Engine::Ref<Engine::Material>& material);

    void Add(const Engine::Ref<SnowDecal>& decal) { SnowDecalList.push_back(decal); }

    void Remove(const Engine::Ref<SnowDecal>& decal) { std::erase(SnowDecalList, decal); }

    bool LoadResMaterial();
    void GenerateMesh();

    void Started() override { LoadResMaterial(); }

    void Frame() override { GenerateMesh(); }

    DESCRIBE_CLASS(SnowDecalMgr, (Engine::Component)) {
        MEMBERS(SnowDecalMgr, m_MaterialPath, Manager, LoadResMaterial, GenerateMesh)
    }

  private:
    void AddQuad(const SnowDecal& decal, const SnowDecal::Step& step);

    Engine::Ref<Engine::Material> m_shadowMaterial;
    Engine::Ref<Engine::MeshHolder> _filter;
    std::vector<Engine::Ref<SnowDecal>> SnowDecalList;

    // Kept from frame to frame, so that a steady walk allocates nothing.
    std::vector<Engine::Vec3> _verts;
    std::vector<Engine::Vec2> _uvs;
    std::vector<Engine::Vec2> _uv2;
    std::vector<int> _indices;
};
} // namespace Game
