#pragma once
#include "core/SimpleDictionary.h"
#include "game/effects/OwnedMaterial.h"
#include "game/effects/shadows/QuadMesh.h"

// Draws the guide on the ground under the squad: a compass, a ring that shows the ammunition left, and markers that
// point at enemies and hostages. A FastShadowComponent of the guide type lays them out.
class FastGuideManager : public Engine::Component {
  public:
    using Argument = const Engine::Value&;

    static inline Engine::Ref<FastGuideManager> _manager;

    std::string m_compass_materialPath = "Assets/FastShadow/Materials/GuideCompass.mat";
    std::string m_compassext_materialPath = "Assets/FastShadow/Materials/GuideCompass.mat";
    std::string m_enemy_materialPath = "Assets/FastShadow/Materials/GuideEnemy.mat";
    std::string m_nonenemy_materialPath = "Assets/FastShadow/Materials/GuideNonEnemy.mat";
    bool m_isDirty = false; // the mesh is rebuilt after this frame

    // Returns the manager, which is created when needed and destroyed with the scene.
    static Engine::Ref<FastGuideManager> Manager();

    // Registers a guide, unless the id has a living one. Only the first active guide is drawn.
    void AddGuideSimple(int id, FastShadowComponent& simple);
    bool Contain(const FastShadowComponent& shadowItem) const;
    void LoadResMaterial();

    // Listens to Game::Events: shows the share of ammunition left, from 0 to 1, on the ring.
    void ChangeCompassFillAmount(Argument rate, Argument, Argument, Argument);

    void Created() override;

    void Started() override { LoadResMaterial(); }

    void LateFrame() override;

  private:
    enum Part { Compass, Ring, Enemies, Friends, PartCount };

    std::array<Game::OwnedMaterial, PartCount> m_materials;
    std::vector<Engine::Ref<FastShadowComponent>> guides;
    SimpleDictionary<int, Engine::Ref<FastShadowComponent>> mapGuides;
    std::vector<QuadMesh::Entry> quads;
    QuadMesh mesh{"guide mesh"};

    DESCRIBE(FastGuideManager, (Engine::Component), m_compass_materialPath, m_compassext_materialPath,
             m_enemy_materialPath, m_nonenemy_materialPath, Manager, AddGuideSimple, Contain, LoadResMaterial,
             ChangeCompassFillAmount)
};
