#pragma once
#include "engine/render/Material.h"
#include "game/ui/widgets/OwnedAsset.h"

namespace Game {
// Writes a list of values into the object's own copy of its material.
class SetShaderProperty : public Engine::Component {
  public:
    DEFINE_NESTED_ENUM(SdPropertyType, int, Color, Float, Int, Matrix, Texture, Vector, TextureOffset, TextureScale)

    // Its type says which of the values counts.
    struct SdProperty {
        SdPropertyType propType = SdPropertyType::Float;
        std::string propName;
        double number = 0;
        Engine::Color color;
        Engine::Matrix matrix;
        Engine::Ref<Engine::Texture> texture;
        Engine::Vec4 vec4;
        Engine::Vec2 vec2;

        DESCRIBE(SdProperty, (), propType, propName, number, color, matrix, texture, vec4, vec2)
    };

    std::vector<SdProperty> sdPropertys;
    bool isUIGraphic = true; // the material is a graphic's; else a renderer's
    bool isDeleteMaterialWhenDestory = false;
    Engine::Ref<Engine::Material> mat;

    // Without a material it warns, once, unless `isIns` says that the object has only just been made.
    void SetData(bool isIns);
    // The next SetData writes it.
    void AddSetFloat(const std::string& name, float value);

    void Created() override { SetData(/*isIns=*/true); }

    void Frame() override;
    void Destroyed() override;

  private:
    Engine::Ref<Engine::Material> TakeMaterial();
    void Write(const SdProperty& property) const;

    OwnedAsset<Engine::Material> graphicCopy;
    bool hasWarned = false;

    DESCRIBE_CLASS(SetShaderProperty, (Engine::Component)) {
        MEMBERS(SetShaderProperty, sdPropertys, isUIGraphic, isDeleteMaterialWhenDestory, SetData, AddSetFloat)
        d.Member("mat", &SetShaderProperty::mat, Engine::NotSaved);
    }
};

// Gives the graphic on its object a copy of the material at `appPath` + `path`. The screen blur is never loaded.
class UILoadMaterial : public Engine::Component {
  public:
    std::string path = "Shader_major/Custom_SimpleGrabPassBlur.mat";
    std::string appPath = "Assets/_Game/AssetBundle/Shaders/";

    void Started() override;

  private:
    OwnedAsset<Engine::Material> material;

    DESCRIBE(UILoadMaterial, (Engine::Component), path, appPath)
};
} // namespace Game
