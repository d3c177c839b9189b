// What renderers show, from files.
#include "engine/Error.h"
#include "engine/bundle/AssetKind.h"
#include "engine/bundle/SpriteAtlas.h"
#include "engine/reflect/Register.h"
#include "engine/render/Font.h"
#include "engine/render/Material.h"
#include "engine/scene/Scene.h"
#include "engine/text/JsonFile.h"
#include "engine/text/Text.h"
#include <algorithm>

namespace Engine {
REGISTER(SpriteAtlas)

Ref<Sprite> SpriteAtlas::Find(std::string_view name) const {
    // Skips empty places in the list, and of several sprites with one name gives the first.
    const auto found = std::ranges::find_if(sprites, [&](auto& sprite) { return sprite && sprite->Name() == name; });
    return found == sprites.end() ? nullptr : *found;
}

Event<void(std::string, SpriteAtlas::Taker)>& SpriteAtlas::Requested() {
    // Made on the first call, so it doesn't depend on the order in which statics of other files
    // are set up.
    static Event<void(std::string, Taker)> requested;
    return requested;
}

void SpriteAtlas::Request(std::string_view name, const Taker& then) {
    // Found first and handed over after the walk, so that what the callback creates or destroys
    // can't disturb the walk. If several loaded atlases have the name, the one visited last is
    // taken.
    Ref<SpriteAtlas> loaded;
    ForEach([&](SpriteAtlas& atlas) {
        if (atlas.Name() == name) loaded = &atlas;
    });
    if (loaded)
        then(loaded);
    else
        Requested()(std::string(name), then);
}

namespace {
Json::Node Parse(const AssetFile& file) { return Json::Parse(Text::FromBytes(file.bytes)); }

const AssetKind textures({".png", ".jpg", ".jpeg"}, &TypeOf<Texture>, [](AssetFile& file) -> Ref<Object> {
    Ref<Texture> texture = new Texture(0, 0, file.name);
    // The texture exists before its picture is read, so when reading fails it has to be destroyed
    // before the error goes on.
    try {
        texture->Read(file.bytes);
    } catch (...) {
        Scene::DestroyNow(texture);
        throw;
    }
    return texture;
});

// A sheet has a file beside it ("icons.png.sprites") with its sprites in order; without one, the picture is the sprite.
struct SheetEntry {
    std::string name;
    Rect area;
    Vec2 pivot{0.5f, 0.5f};
    // Left out, pivot and texelsToUnit are the centre and 100, the values that a whole picture
    // gets too.
    float texelsToUnit = 100;
    DESCRIBE(SheetEntry, (), name, area, pivot, texelsToUnit)
};
REGISTER(SheetEntry)

const AssetKind sprites({".png", ".jpg", ".jpeg"}, &TypeOf<Sprite>, [](AssetFile& file) -> Ref<Object> {
    // Asks for its own path as a Texture, which the kind above answers, so the sprites made here
    // share one texture. Without a texture there is no sprite.
    const auto texture = file.Find<Texture>(file.path);
    if (!texture) return {};
    const std::string sheet = Text::FromBytes(file.Beside(".sprites"));
    for (auto& entry : Json::Read<std::vector<SheetEntry>>(sheet).value_or(std::vector<SheetEntry>())) {
        if (entry.name.empty()) throw Error("a sprite of its sheet has no name");
        file.AddPart(new Sprite(texture, entry.area, entry.pivot, entry.texelsToUnit, entry.name));
    }
    // Made even when there is a sheet: the whole picture is the asset, and the sprites of the
    // sheet are its parts.
    const Rect whole{0, 0, static_cast<float>(texture->Width()), static_cast<float>(texture->Height())};
    return new Sprite(texture, whole, {0.5f, 0.5f}, 100, file.name);
});

// A list of pictures; each adds its sprites.
const AssetKind atlases({".spriteatlas"}, &TypeOf<SpriteAtlas>, [](AssetFile& file) -> Ref<Object> {
    // Sprites keep the order of the pictures: for ["a.png", "b.png"] those of a.png come first.
    const auto pictures = Parse(file);
    Ref<SpriteAtlas> atlas = new SpriteAtlas(file.name);
    for (const Json::Node& picture : pictures.Items())
        for (auto& sprite : file.FindAll<Sprite>(picture.Or<std::string>(""))) atlas->sprites.push_back(sprite);
    return atlas;
});

const AssetKind shaders({".shader"}, &TypeOf<Shader>, [](AssetFile& file) -> Ref<Object> {
    const auto node = Parse(file);
    std::vector<std::string> values;
    for (const Json::Node& value : node["values"].Items()) values.push_back(value.As<std::string>());
    // For a file with values alone, the shader takes the file's name, queue 2000 and one pass.
    return new Shader(node["name"].Or(file.name), std::move(values), node["queue"].Or(2000), node["passes"].Or(1));
});

// {"shader": "Sprites/Default", "queue": 3000, "keywords": ["GLOW"], "values": {"_Cutoff": 0.5, "_Color": [1, 0, 0, 1],
//  "_MainTex": "Assets/Rock.png"}}
const AssetKind materials({".mat"}, &TypeOf<Material>, [](AssetFile& file) -> Ref<Object> {
    const auto node = Parse(file);
    const Json::JsonFile report(file.path);
    report.Known(node, "", {"shader", "queue", "keywords", "values"});
    const std::string shaderName = node["shader"].Or<std::string>("");
    // A shader known by this name comes before an asset at that path.
    Ref<Shader> shader = Shader::Find(shaderName);
    if (!shader) shader = file.Find<Shader>(shaderName);
    if (!shader) report.Report("shader", "there is no shader \"" + shaderName + "\"");

    Ref<Material> material = new Material(shader, file.name);
    material->SetQueue(node["queue"].Or(-1));
    for (const Json::Node& keyword : node["keywords"].Items()) material->SetKeyword(keyword.Or<std::string>(""), true);
    for (auto& [name, value] : node["values"].Fields()) {
        // The kind of value picks the setter: a list is a color, text the path of a texture, and
        // the rest a number. [1, 0, 0] becomes red with alpha 1, as a missing alpha counts as 1
        // and other missing parts as 0.
        if (value.Is(Json::Kind::List))
            material->SetColor(name, {value[0].Or(0.0f), value[1].Or(0.0f), value[2].Or(0.0f), value[3].Or(1.0f)});
        else if (const auto path = value.TryText()) {
            const Ref<Texture> texture = file.Find<Texture>(*path);
            if (!texture) report.Report("values." + name, "there is no texture \"" + *path + "\"");
            material->SetTexture(name, texture);
        } else
            material->SetFloat(name, value.Or(0.0f));
    }
    return material;
});

// The font gets its own copy of the bytes, so it doesn't matter how long those of the file last.
const AssetKind fonts({".ttf", ".otf"}, &TypeOf<Font>, [](AssetFile& file) -> Ref<Object> {
    return new Font(Bytes(file.bytes.begin(), file.bytes.end()), file.name);
});
} // namespace
} // namespace Engine
