#pragma once
#include "engine/Object.h"
#include "engine/io/Bytes.h"
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {
class AssetStore;
class Type;
template <class T>
const Type& TypeOf();

// What the reader of an asset works from.
class AssetFile {
  public:
    std::string_view path; // as stored, with folder and ending
    std::string name;      // the asset's own: the file's without ending
    BytesView bytes;

    // Another asset that this one uses: of the same bundle, of another open one, or built in. Null when there is none.
    template <class T>
    Ref<T> Find(std::string_view other) const {
        return Find(other, TypeOf<T>()).template As<T>();
    }

    Ref<Object> Find(std::string_view other, const Type& wanted) const;

    template <class T>
    std::vector<Ref<T>> FindAll(std::string_view other) const { // its sub-assets
        std::vector<Ref<T>> all;
        for (auto& part : FindAll(other, TypeOf<T>())) all.push_back(part.template As<T>());
        return all;
    }

    std::vector<Ref<Object>> FindAll(std::string_view other, const Type& wanted) const;
    // The bytes of the file called like this one with an ending appended ("icons.png" + ".sprites"); empty when there
    // is no such file.
    Bytes Beside(std::string_view ending) const;

    // Adds a sub-asset, such as one sprite of a sheet.
    void AddPart(Ref<Object> part) { parts.push_back(std::move(part)); }

  private:
    friend AssetStore;

    explicit AssetFile(AssetStore& from) : store(from) {}

    AssetStore& store;
    std::vector<Ref<Object>> parts;
};

// How files of some endings become assets of one class. A folder of the engine adds its kinds by static objects:
//
//     static const AssetKind textures({".png", ".jpg"}, &TypeOf<Texture>, [](AssetFile& file) -> Ref<Object> {
//         Ref<Texture> texture = new Texture(ReadPng(file.bytes)); …
//         return texture;
//     });
//
// An ending may have several kinds: a picture loads as a texture and as a sprite. The reader may throw.
class AssetKind {
  public:
    using Reader = Ref<Object> (*)(AssetFile& file);

    AssetKind(std::initializer_list<std::string_view> endings, const Type& (*type)(), Reader read);
    AssetKind(const AssetKind&) = delete;

    // The kind that makes a `wanted` thing of a file; null when there is none.
    static const AssetKind* For(std::string_view path, const Type& wanted);
    // The endings, in lower case, of files that can become a `wanted` thing.
    static std::vector<std::string_view> EndingsOf(const Type& wanted);

    const std::vector<std::string_view> endings; // in lower case; "" takes every file that no other kind wants
    const Type& (*const type)();
    const Reader read;

  private:
    bool Gives(const Type& wanted) const;
};
} // namespace Engine
