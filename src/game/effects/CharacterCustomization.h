#pragma once
#include "core/SimpleDictionary.h"
#include "engine/scene/SceneObject.h"
#include <vector>

namespace Engine {
class Material;
class Mesh;
} // namespace Engine

DEFINE_ENUM(CombineType, int, SkinMesh)

// Merges the skinned meshes of a figure's parts into one renderer on its root.
class CharacterCustomization {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    // Binds the meshes of the parts, any of which may be null, to the bones of the same names below `target`. The
    // objects that carried the meshes are destroyed, and `target` is scaled to the size of a girl.
    static void ComineMeshs(const ObjectPtr& target, const ObjectPtr& heads, const ObjectPtr& bodys,
                            const ObjectPtr& mouth = {}, const ObjectPtr& hair = {});

    // Merges the meshes that are below `target` already, each distinct one once, with the bones that they have.
    static void CombineSkinnedMeshRenderer(const ObjectPtr& target);

    DESCRIBE(CharacterCustomization, (), ComineMeshs, CombineSkinnedMeshRenderer)
};

namespace Game {
// Owns the merged meshes of a figure, which nothing else refers to.
class AutoDestroyCombineMesh : public Engine::Component {
  public:
    // Takes over a mesh and destroys the earlier one of its kind.
    void UpdateCombineMesh(const Engine::Ref<Engine::Mesh>& mesh, CombineType kind);
    void Destroyed() override;

    DESCRIBE(AutoDestroyCombineMesh, (Engine::Component), UpdateCombineMesh)

  private:
    SimpleDictionary<CombineType, Engine::Ref<Engine::Mesh>> dicCombineMesh;
};
} // namespace Game

// Keeps a renderer's materials while another one stands in for them.
class CharactorMaterials : public Engine::Component {
  public:
    enum class Lines : bool { Keep, Override };

    // Fills every slot of the renderers at and below `unit`. Those that are overridden already stay as they are.
    static void Override(const Engine::Ref<Engine::SceneObject>& unit, const Engine::Ref<Engine::Material>& with,
                         Lines lines = Lines::Override);
    static void Restore(const Engine::Ref<Engine::SceneObject>& unit);

    std::vector<Engine::Ref<Engine::Material>> material;

    DESCRIBE(CharactorMaterials, (Engine::Component), material)
};

// Batches the still meshes below its object when the scene starts.
class SceneStaticBatching : public Engine::Component {
  public:
    bool delay = false;                                    // waits half a second first
    std::vector<Engine::Ref<Engine::SceneObject>> exclude; // stay out of the batch

    void Started() override;

    DESCRIBE(SceneStaticBatching, (Engine::Component), delay, exclude)

  private:
    Engine::Routine BatchLater();
    void Batch();
};
