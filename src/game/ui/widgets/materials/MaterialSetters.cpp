/*
 * Gives scene objects materials of their own and writes values into them. One component takes its
 * material when it is created, or in the first later frame that finds one, and then writes its
 * whole list into it; a set `mat` is what ends the search. The other loads a material by path
 * once, when it starts, and hands a copy to the graphic.
 */
#include "game/ui/widgets/materials/MaterialSetters.h"
#include "engine/io/Log.h"
#include "engine/reflect/Register.h"
#include "engine/render/Renderer.h"
#include "engine/ui/Graphic.h"
#include "game/assets/Assets.h"

REGISTER(Game::SetShaderProperty, Game::SetShaderProperty::SdProperty, Game::UILoadMaterial)

using namespace Engine;

namespace Game {
void SetShaderProperty::SetData(bool isIns) {
    mat = TakeMaterial();
    if (!mat) {
        // Because `isIns` is tested first, the try at creation does not use up the one warning.
        if (!isIns && !std::exchange(hasWarned, true)) Log::Warning("material is null");
        return;
    }
    for (const SdProperty& property : sdPropertys) Write(property);
}

Ref<Material> SetShaderProperty::TakeMaterial() {
    if (!isUIGraphic) {
        const Ref<Renderer> renderer = Object()->Get<Renderer>();
        return renderer ? renderer->OwnMaterial() : nullptr;
    }

    const Ref<Graphic> graphic = Object()->Get<Graphic>();
    if (!graphic) return nullptr;
    graphic->SetMaterial(graphicCopy.CopyOf(graphic->Material()));
    return graphicCopy.Get();
}

void SetShaderProperty::Write(const SdProperty& property) const {
    const ValueName name = property.propName;
    switch (property.propType) {
    case SdPropertyType::Color:
        mat->SetColor(name, property.color);
        break;
    case SdPropertyType::Float:
        mat->SetFloat(name, static_cast<float>(property.number));
        break;
    case SdPropertyType::Int:
        // The number is kept as a double and loses its fraction here: 2.9 is written as 2.
        mat->SetInt(name, Cut(property.number));
        break;
    case SdPropertyType::Matrix:
        mat->SetMatrix(name, property.matrix);
        break;
    case SdPropertyType::Texture:
        mat->SetTexture(name, property.texture);
        break;
    case SdPropertyType::Vector:
        mat->SetVector(name, property.vec4);
        break;
    case SdPropertyType::TextureOffset:
        mat->SetOffset(name, property.vec2);
        break;
    case SdPropertyType::TextureScale:
        mat->SetScale(name, property.vec2);
        break;
    }
}

void SetShaderProperty::AddSetFloat(const std::string& name, float value) {
    // The type stays at its default, Float, so `number` is the value that counts.
    sdPropertys.push_back({.propName = name, .number = value});
}

void SetShaderProperty::Frame() {
    if (!mat) SetData(/*isIns=*/false);
}

void SetShaderProperty::Destroyed() {
    if (isDeleteMaterialWhenDestory && mat) Scene::DestroyNow(mat);
}

void UILoadMaterial::Started() {
    const Ref<Graphic> graphic = Object()->Get<Graphic>();
    // The default `path` contains this name, so a component left at its defaults does not touch
    // the graphic.
    if (!graphic || path.find("Custom_SimpleGrabPassBlur") != std::string::npos) return;
    if (material.CopyOf(Assets::Load<Material>(appPath + path, Cache::Unload::WithScene)))
        graphic->SetMaterial(material.Get());
}
} // namespace Game
