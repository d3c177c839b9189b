/*
 * Reads and writes the emissive colour of materials, whichever of two property names they use, and
 * keeps a list of remembered colours by position. Each access first looks up the name, so a
 * missing material or one without such a property is left alone on writing and reads as black.
 */
#include "game/fight/monsters/AIData.h"
#include "engine/reflect/Register.h"
#include "engine/render/Renderer.h"
#include "game/utils/Utils.h"

namespace AIData {
using namespace Engine;
REGISTER(FBirthMoveVelocity, PointInfo, FSpawnEnemyExtParam, FSpawnEnemyPlayerModelParam, FEmissiveBasic, FEmissiveData)

// Returns the name of the material's emissive colour, or an empty one if it has none.
static std::string_view EmissiveName(const Ref<Material>& material) {
    // The order matters: a material with both properties is handled through the first.
    static const ValueName names[] = {"_EmissiveTint", "_Emissive"};
    for (const ValueName name : names)
        if (material && material->Has(name)) return name.Text();
    return {};
}

static Ref<Material> SharedMaterialAt(const Ref<Renderer>& renderer, int index) {
    // A bad index becomes a null material, which EmissiveName answers with an empty name.
    if (!renderer || index < 0 || index >= std::ssize(renderer->SharedMaterials())) return nullptr;
    return renderer->SharedMaterials()[index];
}

void FEmissiveData::SetBlockColor(const Ref<Renderer>& render, Color color, int index) {
    const std::string_view name = EmissiveName(SharedMaterialAt(render, index));
    if (!name.empty()) Game::Utils::SetBlockColor(render, name, color, index);
}

Color FEmissiveData::GetBlockColor(const Ref<Renderer>& render, int index) {
    return GetColor(SharedMaterialAt(render, index));
}

void FEmissiveData::SetColor(const Ref<Material>& mat, Color color) {
    const std::string_view name = EmissiveName(mat);
    if (!name.empty()) mat->SetColor(name, color);
}

Color FEmissiveData::GetColor(const Ref<Material>& mat) {
    const std::string_view name = EmissiveName(mat);
    return name.empty() ? Black : mat->GetColor(name);
}

void FEmissiveData::Remember(std::size_t position, Color color) {
    // Remembering position 3 in an empty list grows it to four entries, with black in 0 to 2.
    if (position >= OriginalColor.size()) OriginalColor.resize(position + 1, Black);
    OriginalColor[position] = color;
}

Color FEmissiveData::Remembered(std::size_t position) const {
    return position < OriginalColor.size() ? OriginalColor[position] : Black;
}
} // namespace AIData
