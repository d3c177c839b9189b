/*
 * Keeps a short list of named entries, each holding a number, a vector of four, a matrix or a
 * picture. Setters reach an entry through At or PictureAt and write to it. Getters go through Get,
 * which searches with Find and falls back to a default when the name is missing or holds another
 * kind. Scripts use the same setters and getters through Set and Named, which take the name as
 * text.
 */
#pragma once
#include "engine/math/Color.h"
#include "engine/math/Matrix.h"
#include "engine/render/Texture.h"
#include <optional>
#include <set>
#include <variant>

namespace Engine {
// The name of a shader's value, or the number that was once looked up for it. Upper and lower case differ.
struct ValueName {
    int number;

    // Implicit, so that a number kept from an earlier lookup can be passed wherever a name is
    // expected, without going through the text again.
    ValueName(int known) : number(known) {}

    ValueName(std::string_view name);

    ValueName(const char* name) : ValueName(std::string_view(name)) {}

    ValueName(const std::string& name) : ValueName(std::string_view(name)) {}

    std::string_view Text() const;
};

// Numbers, colours and textures by name: those of a material, of all shaders, or a renderer's overrides. Reading one
// that was never set gives zero or null.
class ShaderValues {
  public:
    // Texture, offset and scale share one entry under one name. For a name that was never set,
    // GetScale gives this default of (1, 1) and not zero.
    struct Picture {
        Ref<Texture> texture;
        Vec2 offset, scale{1, 1};
    };

    // The assignment replaces whatever kind the name held before: a number set over a picture
    // drops its texture, offset and scale together.
    void SetFloat(ValueName name, float value) { At(name) = value; }

    // Whole numbers share the float kind, so GetFloat reads them, too. Beyond 2^24 they lose
    // precision: 16777217 is stored as 16777216.
    void SetInt(ValueName name, int value) { At(name) = static_cast<float>(value); }

    // Stored as a plain vector, so GetVector on the same name returns r, g, b and a in that order.
    void SetColor(ValueName name, Color value) { At(name) = Vec4{value.r, value.g, value.b, value.a}; }

    void SetVector(ValueName name, Vec4 value) { At(name) = value; }

    void SetMatrix(ValueName name, const Matrix& value) { At(name) = value; }

    void SetTexture(ValueName name, const Ref<Texture>& value) { PictureAt(name).texture = value; }

    void SetOffset(ValueName name, Vec2 value) { PictureAt(name).offset = value; }

    void SetScale(ValueName name, Vec2 value) { PictureAt(name).scale = value; }

    float GetFloat(ValueName name) const { return Get<float>(name); }

    int GetInt(ValueName name) const { return Cut(Get<float>(name)); }

    Color GetColor(ValueName name) const;

    Vec4 GetVector(ValueName name) const { return Get<Vec4>(name); }

    Matrix GetMatrix(ValueName name) const { return Get<Matrix>(name); }

    Ref<Texture> GetTexture(ValueName name) const { return Get<Picture>(name).texture; }

    Vec2 GetOffset(ValueName name) const { return Get<Picture>(name).offset; }

    Vec2 GetScale(ValueName name) const { return Get<Picture>(name).scale; }

    // Looks for the entry and not for its kind: it can be true while a getter of another kind
    // still gives its default.
    bool IsSet(ValueName name) const { return Find(name); }

    bool IsEmpty() const { return values.empty(); }

    void Clear() { values.clear(); }

    void Put(const ShaderValues& other); // over these

    // For scripts.
    template <auto operation, class V>
    void Set(std::string_view name, V value) {
        (this->*operation)(name, value);
    }

    // The getter is a template argument, so each one yields a method of its own that takes text;
    // the text becomes a ValueName in the call.
    template <auto operation>
    auto Named(std::string_view name) const {
        return (this->*operation)(name);
    }

    template <class Reader>
    static void DescribeValues(Reader& d) { // in every class that derives from this one
        using V = ShaderValues;
        d.Member("SetFloat", &V::Set<&V::SetFloat, float>);
        d.Member("SetInt", &V::Set<&V::SetInt, int>);
        d.Member("SetColor", &V::Set<&V::SetColor, Color>);
        d.Member("SetVector", &V::Set<&V::SetVector, Vec4>);
        d.Member("SetMatrix", &V::Set<&V::SetMatrix, Matrix>);
        d.Member("SetTexture", &V::Set<&V::SetTexture, Ref<Texture>>);
        d.Member("SetOffset", &V::Set<&V::SetOffset, Vec2>);
        d.Member("SetScale", &V::Set<&V::SetScale, Vec2>);
        d.Member("GetFloat", &V::Named<&V::GetFloat>);
        d.Member("GetInt", &V::Named<&V::GetInt>);
        d.Member("GetColor", &V::Named<&V::GetColor>);
        d.Member("GetVector", &V::Named<&V::GetVector>);
        d.Member("GetMatrix", &V::Named<&V::GetMatrix>);
        d.Member("GetTexture", &V::Named<&V::GetTexture>);
        d.Member("GetOffset", &V::Named<&V::GetOffset>);
        d.Member("GetScale", &V::Named<&V::GetScale>);
        MEMBERS(ShaderValues, IsEmpty, Clear)
    }

  private:
    using Value = std::variant<float, Vec4, Matrix, Picture>;

    struct Entry {
        int name;
        Value value;
    };

    const Value* Find(ValueName name) const;
    Value& At(ValueName name);
    Picture& PictureAt(ValueName name);

    // Nothing is converted between kinds. After SetFloat("x", 2), GetVector("x") finds the entry,
    // but get_if returns null for Vec4, so the result is Vec4{}.
    template <class T>
    T Get(ValueName name) const {
        const Value* value = Find(name);
        const T* part = value ? std::get_if<T>(value) : nullptr;
        return part ? *part : T{};
    }

    std::vector<Entry> values; // few, so a search from the start is quickest

    DESCRIBE_CLASS(ShaderValues, ()) { DescribeValues(d); }
};
} // namespace Engine
