/*
 * Merges a figure's skinned meshes into one renderer, swaps a unit's materials and puts them back,
 * and batches static scenery. Both merging methods gather renderers, feed them to a Merge and let
 * PutOn build the mesh on the target before the old part objects are destroyed.
 * AutoDestroyCombineMesh then holds the merged mesh and destroys it when it is replaced or the
 * component goes. CharactorMaterials keeps a renderer's own materials from Override until Restore.
 * SceneStaticBatching lifts excluded objects out of the scene tree while it batches the rest.
 */
#include "game/effects/CharacterCustomization.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/MeshRenderer.h"
#include "engine/routine/Routine.h"
#include "engine/scene/Scene.h"
#include "game/utils/Utils.h"

using namespace Engine;
REGISTER(CharacterCustomization, Game::AutoDestroyCombineMesh, CharactorMaterials, SceneStaticBatching)

namespace {
constexpr float GirlScale = 1.2f;
constexpr float BatchDelaySeconds = 0.5f;

using Objects = std::vector<Ref<SceneObject>>;
using Renderers = std::vector<Ref<SkinnedMeshRenderer>>;

// Keeps one of several equal bones with equal bind poses. A figure that is merged again and again would otherwise get
// a copy of all its bones for each of its parts, each time.
void JoinEqualBones(Mesh& mesh, Objects& bones) {
    std::vector<Matrix>& poses = mesh.data.bindPoses;
    // Bones and bind poses belong together by index; without one pose per bone there is nothing
    // sound to compare, so both stay as they are.
    if (bones.size() != poses.size()) return;

    Objects joined;
    std::vector<Matrix> joinedPoses;
    std::vector<int> places; // of the old bones among the new ones
    // For bones A, B, A with equal poses for both A, places becomes 0, 1, 0 and joined holds A, B.
    // An A with another pose stays separate, since its vertices need that pose.
    for (std::size_t i = 0; i < bones.size(); ++i) {
        std::size_t place = 0;
        while (place < joined.size() && !(joined[place] == bones[i] && joinedPoses[place] == poses[i])) ++place;
        if (place == joined.size()) {
            joined.push_back(bones[i]);
            joinedPoses.push_back(poses[i]);
        }
        places.push_back(static_cast<int>(place));
    }

    // Weights refer to bones by index, so they have to follow the shorter list. In the example
    // above, index 2 becomes 0.
    for (auto& weights : mesh.data.boneWeights)
        for (int& bone : weights.bones)
            if (bone >= 0 && bone < std::ssize(places)) bone = places[static_cast<std::size_t>(bone)];
    bones = std::move(joined);
    poses = std::move(joinedPoses);
}

// The parts of a merged mesh. Each has one material and a copy of its renderer's bones.
class Merge {
  public:
    void Add(SkinnedMeshRenderer& renderer, const Objects& rendererBones) {
        const Renderer::Materials& own = renderer.SharedMaterials();
        for (int part = 0; part < renderer.mesh->PartCount(); ++part) {
            entries.push_back({renderer.mesh, part});
            // A part without a material gets null, which keeps materials in step with entries.
            materials.push_back(part < std::ssize(own) ? own[part] : nullptr);
            // Repeated for each part, so that the bones line up with the bind poses of the
            // combined mesh.
            bones.insert(bones.end(), rendererBones.begin(), rendererBones.end());
        }
    }

    bool Has(const Ref<Mesh>& mesh) const { return std::ranges::count(entries, mesh, &Mesh::Entry::mesh) > 0; }

    // Moves the collected bones and materials out, so a Merge is good for one call.
    Ref<SkinnedMeshRenderer> PutOn(const Ref<SceneObject>& target) {
        const auto renderer = target->GetOrAdd<SkinnedMeshRenderer>();
        renderer->mesh = Mesh::Combine(entries);
        // Must run before the bones are moved to the renderer, as it shortens both them and the
        // mesh's poses.
        JoinEqualBones(*renderer->mesh, bones);
        renderer->bones = std::move(bones);
        renderer->SetSharedMaterials(std::move(materials));
        renderer->usesLightProbes = true;
        if (target->IsActive()) renderer->updatesWhileUnseen = true;

        const auto owner = Game::Utils::CheckandBindComponent<Game::AutoDestroyCombineMesh>(target, true);
        // Comes after Combine, because it destroys the mesh of an earlier merge, which may itself
        // have been one of the entries.
        owner->UpdateCombineMesh(renderer->mesh, CombineType::SkinMesh);
        return renderer;
    }

  private:
    std::vector<Mesh::Entry> entries;
    Renderer::Materials materials;
    Objects bones;
};

// Puts the object before its children, so the first element is the root that BonesIn falls back
// on. A switched-off child is left out with everything below it.
void CollectSwitchedOn(const Ref<SceneObject>& object, Objects& all) {
    all.push_back(object);
    for (const auto& child : object->Children())
        if (child->IsSwitchedOn()) CollectSwitchedOn(child, all);
}

// Returns the namesakes of a renderer's bones. The root stands in for a missing one, so that no later bone shifts.
Objects BonesIn(const Objects& skeleton, const SkinnedMeshRenderer& renderer) {
    Objects bones;
    for (const auto& bone : renderer.bones) {
        const std::string name = bone ? bone->Name() : "";
        // With several namesakes, the first in the skeleton's order wins.
        const auto namesake = std::ranges::find_if(skeleton, [&](const auto& own) { return own->Name() == name; });
        if (namesake == skeleton.end())
            Game::Logger::Error("{0} has no bone \"{1}\" for {2}", skeleton.front(), name, renderer.Object());
        bones.push_back(namesake == skeleton.end() ? skeleton.front() : *namesake);
    }
    return bones;
}

// Leaves out objects that bear the target's name, the target itself among them, since it carries
// the merged renderer and must survive.
Objects PartObjects(const Renderers& parts, const Ref<SceneObject>& target) {
    Objects objects;
    for (const auto& part : parts)
        if (part->Object()->Name() != target->Name()) objects.push_back(part->Object());
    return objects;
}
} // namespace

// Dresses the target in separate parts: their meshes are tied to the target's own skeleton by bone
// name, so the parts' bones are no longer needed afterwards. Null parts are skipped, and without
// any renderer the target is merely scaled.
void CharacterCustomization::ComineMeshs(const ObjectPtr& target, const ObjectPtr& heads, const ObjectPtr& bodys,
                                         const ObjectPtr& mouth, const ObjectPtr& hair) {
    if (!target) return;
    target->SetLocalScale(Vec3::One * GirlScale);

    Renderers parts;
    for (const ObjectPtr& part : {heads, bodys, mouth, hair}) {
        if (!part) continue;
        for (const auto& renderer : part->AllBelow<SkinnedMeshRenderer>())
            if (std::ranges::find(parts, renderer) == parts.end()) parts.push_back(renderer); // parts may overlap
    }
    if (parts.empty()) return;

    Objects skeleton;
    CollectSwitchedOn(target, skeleton);
    Merge merge;
    for (const auto& part : parts)
        if (part->mesh) merge.Add(*part, BonesIn(skeleton, *part));
    merge.PutOn(target);

    for (const ObjectPtr& object : PartObjects(parts, target)) {
        // Detached first, so that the part has left its parent whenever the destruction takes
        // effect.
        object->SetParent({});
        Scene::Destroy(object);
    }
}

// Merges what already hangs below the target. The parts keep their own bones here, and a mesh used
// by several renderers goes in once, with the bones of the first.
void CharacterCustomization::CombineSkinnedMeshRenderer(const ObjectPtr& target) {
    if (!target) return;

    const Renderers parts = target->AllBelow<SkinnedMeshRenderer>();
    Merge merge;
    for (const auto& part : parts)
        if (part->mesh && !merge.Has(part->mesh)) merge.Add(*part, part->bones);
    merge.PutOn(target)->castsShadows = ShadowCasting::On;

    for (const ObjectPtr& object : PartObjects(parts, target)) Scene::Destroy(object);
}

void Game::AutoDestroyCombineMesh::UpdateCombineMesh(const Ref<Mesh>& mesh, CombineType kind) {
    // Handing over the same mesh again must not destroy it, hence the comparison.
    if (const auto* earlier = dicCombineMesh.Find(kind); earlier && *earlier != mesh) Scene::Destroy(*earlier);
    dicCombineMesh.Add(kind, mesh);
}

void Game::AutoDestroyCombineMesh::Destroyed() {
    for (const auto& [kind, mesh] : dicCombineMesh) Scene::Destroy(mesh);
    dicCombineMesh.Clear();
}

// The component added to a renderer's object both stores its own materials and marks it as
// overridden.
void CharactorMaterials::Override(const Ref<SceneObject>& unit, const Ref<Material>& with, Lines lines) {
    for (const auto& renderer : unit->AllBelow<Renderer>(Include::Inactive)) {
        if (lines == Lines::Keep && renderer.As<LineRenderer>()) continue;
        // A second Override before Restore changes nothing here; otherwise it would save the
        // replacement as the renderer's own materials.
        if (renderer->Object()->Get<CharactorMaterials>()) continue;

        const Renderer::Materials own = renderer->SharedMaterials();
        renderer->Object()->Add<CharactorMaterials>()->material = own;
        // Keeps the number of materials: a renderer with three gets the new one three times.
        renderer->SetSharedMaterials(Renderer::Materials(own.size(), with));
    }
}

void CharactorMaterials::Restore(const Ref<SceneObject>& unit) {
    for (const auto& renderer : unit->AllBelow<Renderer>(Include::Inactive)) {
        const auto kept = renderer->Object()->Get<CharactorMaterials>();
        if (!kept) continue;

        renderer->SetSharedMaterials(kept->material);
        // Removed at once, because an Override that follows directly would take a lingering
        // component as a sign to skip this renderer.
        Scene::DestroyNow(kept);
    }
}

void SceneStaticBatching::Started() {
    if (delay)
        Start(BatchLater());
    else
        Batch();
}

Routine SceneStaticBatching::BatchLater() {
    co_await Seconds(BatchDelaySeconds);
    Batch();
}

void SceneStaticBatching::Batch() {
    struct Place {
        Ref<SceneObject> parent;
        int index;
    };

    // Entries may be null, and the loop below dereferences them.
    std::erase(exclude, nullptr);
    std::vector<Place> places;
    for (const auto& object : exclude) {
        // The index is taken after earlier entries have left. With siblings A, B, C and A, B
        // excluded, both note 0; putting back B and then A restores A, B, C.
        places.push_back({object->Parent(), object->Index()});
        object->SetParent({});
    }

    // Works on what is still below this object, so the excluded objects must be detached by now.
    MeshRenderer::BatchBelow(Object());

    // In reverse, so that each finds its siblings as it left them.
    for (std::size_t i = exclude.size(); i-- > 0;) {
        exclude[i]->SetParent(places[i].parent);
        exclude[i]->SetIndex(places[i].index);
    }
}
