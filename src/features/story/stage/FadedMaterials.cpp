/*
 * Lets a comic fade a renderer without changing materials that others share. The first call of Of
 * puts copies on the renderer and notes the originals with their alpha; later calls return the
 * same record, until Clear undoes it all. Separately, CroppedMaterial keeps one cropping material
 * for each object.
 */
#include "features/story/stage/FadedMaterials.h"
#include "engine/containers/OrderedMap.h"
#include "engine/reflect/Register.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scene.h"

using namespace Engine;

REGISTER(Game::Cartoon::CroppedMaterial)

namespace Game::Cartoon {
namespace {
constexpr std::string_view Tint = "_TintColor";
constexpr std::string_view CropPath = "Assets/_Game/AssetBundle/Materials/Cartoon/ImageRect.mat";

struct Entry {
    Ref<Renderer> renderer;
    std::vector<Ref<Material>> before;
    std::vector<Ref<Material>> copies;
    std::vector<FadedMaterials::Faded> faded;
};

Engine::OrderedMap<int, Entry> entries; // by the renderer's id
} // namespace

// With an alpha of 0.5 before and 0.2 now, the share is 0.4. An alpha of 0 allows no division, so
// it counts as 1.
float FadedMaterials::Faded::Share() const { return material && alpha != 0 ? material->GetColor(Tint).a / alpha : 1; }

void FadedMaterials::Faded::SetShare(float share) const {
    if (material) material->SetColor(Tint, material->GetColor(Tint).WithAlpha(alpha * share));
}

std::vector<FadedMaterials::Faded> FadedMaterials::Of(const Ref<Renderer>& renderer) {
    // Copying again would take an already faded alpha for the original one.
    if (const Entry* known = entries.Find(renderer.Id())) return known->faded;
    Entry entry{.renderer = renderer, .before = renderer->SharedMaterials()};
    for (const auto& material : entry.before) {
        // Null materials keep their slot, so that the copies stay in the order of the originals.
        entry.copies.push_back(material ? material->Copy() : nullptr);
        if (const auto& copy = entry.copies.back(); copy && copy->Has(Tint))
            entry.faded.push_back({copy, copy->GetColor(Tint).a});
    }
    renderer->SetSharedMaterials(entry.copies);
    return entries.insert_or_assign(renderer.Id(), std::move(entry)).first->second.faded;
}

void FadedMaterials::Clear() {
    for (const auto& [id, entry] : std::exchange(entries, {})) {
        // The originals return before the copies are destroyed, so no renderer is left with a
        // destroyed material.
        if (entry.renderer) entry.renderer->SetSharedMaterials(entry.before);
        for (const auto& copy : entry.copies)
            if (copy) Scene::DestroyNow(copy);
    }
}

Ref<Material> CroppedMaterial::Of(const ObjectPtr& object) {
    const auto holder = object->GetOrAdd<CroppedMaterial>();
    holder->material.LoadOnce(CropPath);
    return holder->material.Get();
}
} // namespace Game::Cartoon
