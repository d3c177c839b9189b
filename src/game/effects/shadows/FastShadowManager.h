#pragma once
#include "core/SimpleDictionary.h"
#include "game/effects/shadows/QuadMesh.h"

class SchoolBaseController;

// Draws the simple shadows of all units as one mesh, when neither real shadows nor the reflection are on. It knows a
// shadow by its unit's index, and is destroyed with the scene.
class FastShadowManager : public Engine::Component {
  public:
    static inline Engine::Ref<FastShadowManager> _manager;

    std::string m_MaterialPath = "Assets/FastShadow/Materials/yinying.mat";
    bool m_isDirty = false; // the mesh is rebuilt after this frame

    // Returns the manager, which is created when needed, or null when the quality has no use for it.
    static Engine::Ref<FastShadowManager> Manager();

    // Registers the unit's FastShadowComponent, if it has one.
    static void AddShadowSimple(SchoolBaseController& controller);
    static void DeleteShadowSimple(SchoolBaseController& controller);
    static void DeleteShadowSimpleById(int idx);
    static bool Contain(int npcId);

    // Hide a shadow until it is enabled again.
    static void DisEnableShadowSimple(int npcId);
    static void EnableShadowSimple(int npcId);

    // Registers a shadow, unless the index has a living one.
    void AddShadowSimple(int npcId, FastShadowComponent& simple);

    // Hides a shadow until its next projection.
    void HideShadowSimple(int npcId);

    // Returns true if there are so many shadows that unregistered ones need not be projected.
    bool IsFull() const { return numShadows > 9; }

    bool Contain(const FastShadowComponent& shadowItem) const;

    // Returns false if there is no path.
    bool LoadResMaterial();

    void Started() override { LoadResMaterial(); }

    void LateFrame() override;

  private:
    // Returns the living shadow of a unit, and marks the mesh as changed; or null.
    static Engine::Ref<FastShadowComponent> ToChange(int npcId);

    Engine::Ref<Engine::Material> m_shadowMaterial;
    std::vector<Engine::Ref<FastShadowComponent>> shadows;
    SimpleDictionary<int, Engine::Ref<FastShadowComponent>> MapShadows;
    int numShadows = 0; // at the last rebuild
    std::vector<QuadMesh::Entry> quads;
    QuadMesh mesh{"shadow mesh"};

    DESCRIBE_CLASS(FastShadowManager, (Engine::Component));
};
