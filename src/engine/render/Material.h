#pragma once
#include "engine/render/ShaderValues.h"
#include <map>

namespace Engine {
// What materials know how to be drawn by. Nothing here runs on a device: a shader is the list of its values, and the
// painter only reads the main colour, the main texture and how pixels are blended.
class Shader final : public Asset {
  public:
    Shader() = default;
    explicit Shader(std::string name, std::vector<std::string> values = {}, int queue = 2000, int passes = 1);

    std::vector<std::string> values; // the names that it knows
    std::map<std::string, std::string> tags;
    int passes = 1, queue = 2000;
    int highestDetail = -1; // -1: that of all shaders

    bool Knows(ValueName name) const;
    static Ref<Shader> Find(std::string_view name); // null when missing

    // Of all shaders.
    static ShaderValues& Globals();
    static void SetKeyword(const std::string& keyword, bool on);
    static bool HasKeyword(const std::string& keyword);
    static int highestDetailOfAll;

  private:
    DESCRIBE_CLASS(Shader, (Asset)) {
        MEMBERS(Shader, values, tags, passes, queue, highestDetail, highestDetailOfAll, Find, SetKeyword, HasKeyword)
        d.Member("Globals", &Shader::Globals);
    }
};

namespace BlendFactor { // as materials keep them
inline constexpr float Zero = 0, One = 1, TargetColor = 2, SourceAlpha = 5, OneMinusSourceAlpha = 10;
}

// How a renderer's surface looks. A shared material is the asset itself: a change shows on every user.
class Material final : public Asset, public ShaderValues {
  public:
    static constexpr int Solid = 2000, CutOut = 2450, Transparent = 3000, Overlay = 4000; // queue numbers

    explicit Material(const Ref<Engine::Shader>& shader = {}, std::string name = {});
    Ref<Material> Copy() const; // has its name, shader, values, keywords and queue
    static Ref<Material> Default();

    const Ref<Engine::Shader>& Shader() const { return shader; }

    void SetShader(const Ref<Engine::Shader>& value) { shader = value; }

    bool Has(ValueName value) const { return shader && shader->Knows(value); }

    int Passes() const { return shader ? shader->passes : 1; }

    int Queue() const { return queue >= 0 ? queue : shader ? shader->queue : Solid; }

    void SetQueue(int value) { queue = value; } // -1 takes the shader's

    void SetKeyword(const std::string& keyword, bool on);

    bool HasKeyword(const std::string& keyword) const { return keywords.contains(keyword); }

    std::string Tag(const std::string& tag) const; // "RenderType"; the shader's unless overridden

    void SetTag(const std::string& tag, const std::string& value) { tags[tag] = value; }

    // "_Color" and "_MainTex"
    Color MainColor() const { return GetColor("_Color"); }

    void SetMainColor(Color value) { SetColor("_Color", value); }

    Ref<Texture> MainTexture() const { return GetTexture("_MainTex"); }

    void SetMainTexture(const Ref<Texture>& value) { SetTexture("_MainTex", value); }

  private:
    friend class Renderer;
    Ref<Engine::Shader> shader;
    std::set<std::string> keywords;
    std::map<std::string, std::string> tags;
    int queue = -1;
    int madeFor = 0; // the renderer whose own copy it is

    DESCRIBE_CLASS(Material, (Asset)) {
        DescribeValues(d);
        MEMBERS(Material, Copy, Passes, SetKeyword, HasKeyword, Tag, SetTag)
        d.Member("Has", &Material::HasNamed);
        d.Property("shader", &Material::Shader, &Material::SetShader);
        d.Property("queue", &Material::Queue, &Material::SetQueue);
        d.Property("color", &Material::MainColor, &Material::SetMainColor);
        d.Property("mainTexture", &Material::MainTexture, &Material::SetMainTexture);
    }

    bool HasNamed(std::string_view value) const { return Has(value); }
};
} // namespace Engine
