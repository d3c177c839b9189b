/*
 * Manages a renderer's materials, the values that lie over them, and its bounds in the world.
 * OwnMaterials swaps shared materials for copies in the same slots and notes them in copies, which
 * EndOwnMaterials later destroys or passes on.
 */
#include "engine/render/Renderer.h"
#include "engine/math/Bounds.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"

namespace Engine {
REGISTER(Renderer)

std::uint32_t Renderer::lastPass = 0;

Renderer::~Renderer() { EndOwnMaterials(); }

void Renderer::SetSharedMaterial(const Ref<Material>& value) {
    if (materials.empty()) materials.resize(1);
    materials.front() = value;
}

const Renderer::Materials& Renderer::OwnMaterials() {
    for (auto& material : materials) {
        // A copy made for another renderer has a different id, so it is copied once more here.
        if (!material || material->madeFor == InstanceId()) continue;
        // The copy takes over the slot, so SharedMaterials returns it too from now on.
        material = material->Copy();
        material->madeFor = InstanceId();
        copies.push_back(material);
    }
    return materials;
}

Ref<Material> Renderer::OwnMaterial(int slot) {
    const Materials& own = OwnMaterials();
    return slot >= 0 && std::size_t(slot) < own.size() ? own[std::size_t(slot)] : nullptr;
}

// The copies end with the last renderer that shows them.
void Renderer::EndOwnMaterials() {
    // Emptying the list first makes a second call harmless: both Destroyed and the destructor come
    // here.
    for (auto& copy : std::exchange(copies, {})) {
        if (!copy) continue;
        Renderer* heir = nullptr;
        ForEach([&](Renderer& other) {
            if (!heir && &other != this && std::ranges::find(other.materials, copy) != other.materials.end())
                heir = &other;
        });
        // Another renderer still has the copy in a slot, so it takes over the duty of ending it.
        if (heir)
            heir->copies.push_back(copy);
        else
            Scene::DestroyNow(copy);
    }
}

void Renderer::ReadOverrides(ShaderValues& into, int slot) const {
    auto found = overrides.find(slot);
    if (found == overrides.end())
        into.Clear();
    else
        into = found->second;
}

void Renderer::SetOverrides(const ShaderValues& values, int slot) {
    // No empty entry is kept, or HasOverrides would be true without any values.
    if (values.IsEmpty())
        overrides.erase(slot);
    else
        overrides[slot] = values;
}

Box Renderer::Bounds() const {
    Box local = LocalBounds();
    if (IsInWorldSpace()) return local;
    return BoundsIn(local, Object()->LocalToWorld());
}
} // namespace Engine
