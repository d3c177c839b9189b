#pragma once
#include "engine/math/Box.h"
#include "engine/math/Color.h"
#include "engine/math/Plane.h"
#include "engine/math/Rect.h"
#include "engine/scene/SceneObject.h"
#include <array>

namespace Engine {
class Renderer;
}

// Projects a square around its object onto the ground, after each frame. FastShadowManager draws that as the unit's
// shadow. The guide type lays out a compass and its markers instead, which FastGuideManager draws.
class FastShadowComponent : public Engine::Component {
  public:
    using Quad = std::array<Engine::Vec3, 4>; // in the world: front left, front right, back right, back left
    using Argument = const Engine::Value&;
    static constexpr int MaxMarkers = 6;

    float maxProjectionDistance = 100; // metres to the ground, over which the shadow also fades
    float girth = 0.7f;                // half the square's side, in metres
    float shadowHoverHeight = 0;       // metres that cost no fade
    bool useLightSource = false;       // the light comes from `lightSource` instead of along `lightDirection`
    Engine::Ref<Engine::SceneObject> lightSource;
    Engine::Vec3 lightDirection{0, -1, 0};
    bool isPerspectiveProjection = false; // with a light source: each corner follows its own ray
    bool doVisibilityCulling = false;
    Engine::Rect uvs{0, 0, 1, 1};
    bool m_isGuideType = false;

    // Set by the managers.
    bool m_isNull = false;  // has been removed
    bool IsDisable = false; // is hidden
    int npcIndex = -1;

    // The results of the last projection.
    Quad corners{};
    Quad corners_guide_compass{};
    Quad corners_guide_compass_ext{}; // the outer ring, which doesn't turn with the object
    std::array<Quad, MaxMarkers> corners_guide_enemy{};
    int corners_guide_enemy_count = 0; // the markers behind these point at friends
    Engine::Color color{1, 1, 1, 0};   // its alpha is the fade
    Engine::Vec3 normal;

    // Projects the square. Returns false if there is no usable ground, or the shadow is out of view.
    bool CalculateShadowGeometry();

    void ClearShadow() { corners = {}; }

    void ClearGuide();

    // Returns a renderer of the unit's figure that a camera sees, or null.
    Engine::Ref<Engine::Renderer> smr();

    // Listens to Game::Events: takes the level guide's markers, of which the last `friends` shown ones are no enemies.
    void OnUpdateGuiderEnemy(Argument list, Argument friends, Argument, Argument);

    // Returns the first object of this name at or below `current`, depth first, or null.
    static Engine::Ref<Engine::SceneObject> SearchHierarchyForTransform(const Engine::Ref<Engine::SceneObject>& current,
                                                                        std::string_view name);

    void Created() override;
    void Enabled() override;
    void LateFrame() override;
    void Disabled() override;

  private:
    struct Marker {
        Engine::Vec3 position;
        Engine::Vec3 forward;
        Engine::Vec3 right;
    };

    std::optional<Engine::Vec3> LightDirection();
    bool IsCulled(const Engine::Box& box) const;
    bool ProjectFromLightSource(const Engine::Plane& ground, Engine::Vec3 hitPoint);
    bool ProjectAlong(const Engine::Plane& ground, Engine::Vec3 light);
    void CollectRenderers();
    void Hide();

    std::array<Marker, MaxMarkers> markers{};
    int enemyShowNum = 0;
    bool isVisible = true; // the unit, at the last pass
    std::vector<Engine::Ref<Engine::Renderer>> arrMesh;

    DESCRIBE_CLASS(FastShadowComponent, (Engine::Component));
};
