/*
 * Tells how text files and JSON data files become assets. A text asset keeps the bytes as they are
 * and decodes them at each call of Text. An ".asset" file names its class in "type"; an object of
 * that class is made first, then the same JSON fills its fields.
 */
#include "engine/bundle/TextAsset.h"
#include "engine/Error.h"
#include "engine/bundle/AssetKind.h"
#include "engine/bundle/BundleManifest.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/text/Json.h"
#include "engine/text/Text.h"

namespace Engine {
REGISTER(TextAsset, DataAsset, BundleManifest)

std::string TextAsset::Text() const { return Engine::Text::FromBytes(bytes); }

static const AssetKind texts({".txt", ".json", ".lua", ".bytes", ".csv", ".xml", ""}, &TypeOf<TextAsset>,
                             [](AssetFile& file) -> Ref<Object> {
                                 return new TextAsset({file.bytes.begin(), file.bytes.end()}, file.name);
                             });

static const AssetKind data({".asset"}, &TypeOf<DataAsset>, [](AssetFile& file) -> Ref<Object> {
    const Json::Node node = Json::Parse(Text::FromBytes(file.bytes));
    const auto name = node["type"].As<std::string>();
    const Type* type = Type::Find(name);
    // Also refuses a class outside DataAsset, and one without make, which is called next.
    if (!type || !type->Is(TypeOf<DataAsset>()) || !type->make) throw Error("there is no data class \"" + name + "\"");
    Ref<Object> asset = type->make();
    asset.As<DataAsset>()->SetName(file.name);
    // Has to exist while ReadInto runs, so that paths in the JSON are looked up through this file.
    const Json::References references(
        [&](std::string_view path, const Type& wanted) { return file.Find(path, wanted); });
    try {
        Json::ReadInto(node, *type, type->fromObject(asset.Get()));
    } catch (...) {
        // Ends the object, whose fields may be half filled.
        Scene::DestroyNow(asset);
        throw;
    }
    return asset;
});
} // namespace Engine
