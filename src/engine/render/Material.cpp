/*
 * Keeps the values that shaders and materials are set up with, and the process-wide state behind
 * them. Names of values are turned into small numbers once, so that lookups compare integers.
 * ShaderValues is a plain list of number and value, used both by each material and for the
 * globals. Shaders() holds the built-in shaders, the default material, the global values and the
 * global keywords, all made on first use. Materials fall back on their shader for queue and tags
 * that they don't set themselves.
 */
#include "engine/render/Material.h"
#include "engine/reflect/Register.h"
#include <unordered_map>

namespace Engine {
REGISTER(ShaderValues, Shader, Material)

namespace {
struct Names {
    std::unordered_map<std::string, int> numbers;
    // Points at the keys of the map, which stay in place when it grows. Entries must not be
    // erased.
    std::vector<const std::string*> texts;
};

Names& AllNames() {
    // Never destroyed, so names still work in the destructors of other statics.
    static Names& names = *new Names;
    return names;
}

const std::vector<std::string> common{"_Color", "_MainTex", "_TintColor", "_Alpha", "_CutOut", "_Emissive"};

struct BuiltIn {
    const char* name;
    int queue, passes;
};

constexpr BuiltIn builtIns[] = {{"Standard", Material::Solid, 1},
                                {"Transparent", Material::Transparent, 1},
                                {"Sprites/Default", Material::Transparent, 1},
                                {"UI/Default", Material::Transparent, 1},
                                {"Lines", Material::Transparent, 1},
                                {"Hidden/FastBlur", Material::Solid, 5},
                                {"Hidden/FastBloom", Material::Solid, 6}};

struct ShaderState {
    std::vector<Ref<Shader>> builtIn;
    Ref<Material> standard;
    ShaderValues values;
    std::set<std::string> keywords;
};

ShaderState& Shaders() {
    // Built on the first call and, like the names, never destroyed.
    static ShaderState& state = *[] {
        auto* made = new ShaderState;
        for (const BuiltIn& one : builtIns)
            made->builtIn.push_back(new Shader(one.name, common, one.queue, one.passes));
        return made;
    }();
    return state;
}

void Switch(std::set<std::string>& keywords, const std::string& keyword, bool on) {
    if (on)
        keywords.insert(keyword);
    else
        keywords.erase(keyword);
}
} // namespace

ValueName::ValueName(std::string_view name) {
    // Numbers count up from 0 and are also the index into texts. They depend on the order of first
    // use, so they mean nothing outside this run.
    auto [place, isNew] = AllNames().numbers.try_emplace(std::string(name), int(AllNames().texts.size()));
    if (isNew) AllNames().texts.push_back(&place->first);
    number = place->second;
}

std::string_view ValueName::Text() const {
    const auto& texts = AllNames().texts;
    // A number that was never given out yields an empty text.
    return number >= 0 && std::size_t(number) < texts.size() ? *texts[std::size_t(number)] : std::string_view();
}

const ShaderValues::Value* ShaderValues::Find(ValueName name) const {
    for (const Entry& entry : values)
        if (entry.name == name.number) return &entry.value;
    return nullptr;
}

ShaderValues::Value& ShaderValues::At(ValueName name) {
    // Casting const away is fine here, as this object itself isn't const.
    if (const Value* found = Find(name)) return const_cast<Value&>(*found);
    // A new value starts as the number 0. Adding may move the list, so references and pointers
    // from earlier calls are no longer valid.
    return values.emplace_back(Entry{name.number, 0.0f}).value;
}

ShaderValues::Picture& ShaderValues::PictureAt(ValueName name) {
    Value& value = At(name);
    // A value of another kind is replaced by an empty picture; an existing picture is returned as
    // it stands.
    if (!std::holds_alternative<Picture>(value)) value = Picture();
    return std::get<Picture>(value);
}

Color ShaderValues::GetColor(ValueName name) const {
    Vec4 v = GetVector(name);
    return {v.x, v.y, v.z, v.w};
}

void ShaderValues::Put(const ShaderValues& other) {
    // Values of the same name are overwritten, and those that the other list lacks stay.
    for (const Entry& entry : other.values) At(entry.name) = entry.value;
}

// No limit until someone sets one.
int Shader::highestDetailOfAll = INT_MAX;

Shader::Shader(std::string name, std::vector<std::string> known, int queueNumber, int passCount)
    : Asset(std::move(name)), values(std::move(known)), passes(passCount), queue(queueNumber) {
    // Queues up to and including 2450 count as opaque, so cut-out shaders do too, while 3000 is
    // transparent.
    tags["RenderType"] = queue > Material::CutOut ? "Transparent" : "Opaque";
}

bool Shader::Knows(ValueName name) const { return std::ranges::find(values, name.Text()) != values.end(); }

Ref<Shader> Shader::Find(std::string_view name) {
    // Built-in shaders win over loaded ones of the same name.
    for (auto& shader : Shaders().builtIn)
        if (shader && shader->Name() == name) return shader;
    Ref<Shader> found;
    ForEachLive([&](Object& object) {
        // The walk can't be stopped early, so once something is found the rest is skipped.
        if (auto* shader = found ? nullptr : dynamic_cast<Shader*>(&object); shader && shader->Name() == name)
            found = shader;
    });
    return found;
}

ShaderValues& Shader::Globals() { return Shaders().values; }

void Shader::SetKeyword(const std::string& keyword, bool on) { Switch(Shaders().keywords, keyword, on); }

bool Shader::HasKeyword(const std::string& keyword) { return Shaders().keywords.contains(keyword); }

Material::Material(const Ref<Engine::Shader>& materialShader, std::string name)
    : Asset(std::move(name)), shader(materialShader) {
    // False without a shader, so such a material starts with no colour value.
    if (Has("_Color")) SetMainColor(Color::White);
}

Ref<Material> Material::Copy() const {
    auto* copy = new Material(shader, Name());
    // Replaces the whole list, including the white that the constructor may have put there.
    static_cast<ShaderValues&>(*copy) = *this;
    copy->keywords = keywords;
    copy->tags = tags;
    // The raw number and not Queue(), so a copy with -1 goes on following its shader. The copy's
    // madeFor stays 0: it is no renderer's own yet.
    copy->queue = queue;
    return copy;
}

Ref<Material> Material::Default() {
    Ref<Material>& standard = Shaders().standard;
    // One shared material, made when first asked for, so a change to it shows on everything that
    // uses it.
    if (!standard) standard = new Material(Shader::Find("Standard"), "Default-Material");
    return standard;
}

void Material::SetKeyword(const std::string& keyword, bool on) { Switch(keywords, keyword, on); }

std::string Material::Tag(const std::string& tag) const {
    // A tag set on the material hides the shader's, even when its text is empty.
    if (auto own = tags.find(tag); own != tags.end()) return own->second;
    if (!shader) return {};
    auto of = shader->tags.find(tag);
    return of == shader->tags.end() ? std::string() : of->second;
}
} // namespace Engine
