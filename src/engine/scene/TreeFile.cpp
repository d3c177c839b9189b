/*
 * Builds scene objects from JSON text in two passes. The first walks the node tree, makes or finds
 * an object for each entry and a component for each part, and notes which node belongs to which
 * component. The second sets the components' fields, when a path can already reach objects that
 * stand later in the text. Both entry points parse first, run the passes inside an Assembly and
 * finish it last. An exception from one setting, component or field is caught around that piece
 * and logged, so the passes go on.
 */
#include "engine/scene/TreeFile.h"
#include "engine/io/Log.h"
#include "engine/reflect/Call.h"
#include "engine/reflect/PartOf.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Scene.h"
#include "engine/text/Json.h"
#include "engine/text/Nearest.h"
#include "engine/text/Text.h"

namespace Engine::TreeFile {
namespace {
class Reader {
  public:
    Reader(std::string_view fileName, const FindAsset& findAsset) : file(fileName), assets(findAsset) {}

    // Makes the objects and components; their values come when all stand, since they may refer to each other.
    Ref<SceneObject> Object(const Json::Node& node, const Ref<SceneObject>& parent) {
        std::string name = node["name"].Or<std::string>("");
        Ref<SceneObject> object = parent ? InheritedChild(*parent, name) : nullptr;
        // A template that is found wins over an inherited child of that name. If it is missing,
        // that is reported, and the entry goes on with the inherited child or a new empty object.
        if (auto path = node["template"].TryText()) {
            auto source = assets(*path, TypeOf<SceneObject>()).As<SceneObject>();
            if (source)
                object = Scene::Copy(source, {.parent = parent});
            else
                Report(name, "there is no template \"" + *path + "\"");
        }
        if (!object) object = Scene::New(name, parent);
        // An entry without a name keeps the one that its template brought.
        if (!name.empty()) object->SetName(name);
        // From here on a later sibling of the same name no longer matches this object, so two
        // entries "Row" make two children.
        described.insert(object);
        if (!parent) tops.push_back(object);
        Settings(node, *object);
        for (const Json::Node& part : node["components"].Items()) Part(part, object);
        for (const Json::Node& child : node["children"].Items()) Object(child, object);
        return object;
    }

    void Values() {
        for (auto& [node, component] : parts) {
            // The lookup is bound to this component for one turn of the loop, since relative paths
            // start at the object that holds it.
            Json::References references([&, &from = component](std::string_view path, const Type& wanted) {
                return Find(*from->Object(), path, wanted);
            });
            // Part has already used these two keys. The others are tried one by one, so a bad
            // field doesn't keep the next from being set.
            for (auto& [name, value] : node->Fields())
                if (name != "type" && name != "enabled")
                    Try(*component->Object(), component->DynamicType().FullName() + ": " + name,
                        [&] { Member(*component, name, value); });
        }
    }

    void Report(std::string_view place, std::string_view reason) {
        Log::Error(file + ": " + std::string(place) + ": " + std::string(reason));
    }

  private:
    // Returns the child of this name that came with a prefab and that the file has not yet changed, or null.
    Ref<SceneObject> InheritedChild(const SceneObject& parent, std::string_view name) const {
        // Entries without a name can't be told apart, so they don't match an inherited child.
        if (name.empty()) return {};
        for (const Ref<SceneObject>& child : parent.Children())
            if (child->Name() == name && !described.contains(child)) return child;
        return {};
    }

    // Turns an exception from the work into a log line that names the object and `what`. Whatever
    // the work did before it threw stays done.
    template <class Work>
    void Try(const SceneObject& object, std::string_view what, Work&& work) {
        try {
            work();
        } catch (const std::exception& error) {
            Report(object.Describe(), std::string(what) + ": " + error.what());
        }
    }

    void Settings(const Json::Node& node, SceneObject& object) {
        static constexpr std::string_view known[] = {"name",  "template", "components", "children", "tag",
                                                     "layer", "active",   "position",   "angles",   "scale"};
        // The names of entries, templates, components and children are known here but handled by
        // Object. An unknown key is reported and then matches none of the branches below.
        for (auto& [key, value] : node.Fields()) {
            if (std::ranges::find(known, key) == std::end(known))
                Report(object.Describe(), "unknown setting \"" + key + "\"");
            // Called inside Try, so a value that can't be read as a vector is reported under its
            // key.
            auto point = [&] {
                Vec3 read;
                Json::ReadInto(value, TypeOf<Vec3>(), &read);
                return read;
            };
            Try(object, key, [&] {
                if (key == "tag") object.SetTag(value.As<std::string>());
                if (key == "layer") object.SetLayer(LayerOf(value));
                if (key == "active") object.SetActive(value.As<bool>());
                if (key == "position") object.SetLocalPosition(point());
                if (key == "angles") object.SetLocalAngles(point());
                if (key == "scale") object.SetLocalScale(point());
            });
        }
    }

    static int LayerOf(const Json::Node& value) {
        int number = value.Is(Json::Kind::Text) ? Layers::Number(value.As<std::string>()) : value.As<int>();
        // Layers run from 0 to 31. With 32 or -1 this throws before SetLayer is called, so the
        // object keeps the layer it had.
        if (number < 0 || number > 31) throw Error("there is no such layer: " + value.As<std::string>());
        return number;
    }

    void Part(const Json::Node& node, const Ref<SceneObject>& object) {
        std::string name = node["type"].Or<std::string>("");
        Try(*object, "component", [&] {
            if (name.empty()) throw Error("its \"type\" is missing");
            // A class name that is unknown or ambiguous throws here. Try logs it, and the entry
            // gets no component.
            const Type* type = &Type::Resolve(name, TypeOf<Component>());
            Ref<Component> component;
            // Looks for a component of exactly this class that came with a template; a derived
            // class doesn't count. Those in `added` are passed over, so two "Lamp" entries on a
            // new object make two lamps.
            for (auto& there : object->Components())
                if (&there->DynamicType() == type && std::ranges::find(added, there) == added.end()) component = there;
            if (!component) added.push_back(component = object->Add(*type));
            if (const Json::Node& enabled = node["enabled"]) component->SetEnabled(enabled.As<bool>());
            // This points into the node tree, which must therefore outlive Values.
            parts.emplace_back(&node, component);
        });
    }

    static void Member(Component& component, std::string_view name, const Json::Node& value) {
        const Type& type = component.DynamicType();
        // A property with a setter goes before a field of the same name; one without a setter is
        // passed over.
        if (const Property* property = type.FindProperty(name); property && property->set) {
            const Type& wanted = property->type();
            // The setter needs a finished value, so it is read into a temporary first. If the
            // reading throws, the setter isn't called.
            Value read = Value::New(wanted);
            Json::ReadInto(value, wanted, read.Address());
            Invoke(*property->set, PartOf(component, *property->owner), {&read, 1});
        } else if (const Field* field = type.FindField(name))
            Json::ReadInto(value, field->type(), field->At(PartOf(component, *field->owner)));
        else {
            std::vector<std::string_view> names;
            for (const MemberInfo& member : type.AllMembers())
                if (member.Writable()) names.push_back(member.Name());
            throw Error("there is no such field" + Text::Suggestion(names, name));
        }
    }

    Ref<Engine::Object> Find(SceneObject& from, std::string_view path, const Type& wanted) {
        bool isComponent = wanted.Is(TypeOf<Component>());
        bool isAnything = &wanted == &TypeOf<Engine::Object>(); // the target of an authored call
        // What is neither a component, a SceneObject nor a plain Object can only be an asset, so
        // its path isn't walked.
        if (!isComponent && !isAnything && &wanted != &TypeOf<SceneObject>()) {
            if (auto asset = assets(path, wanted)) return asset;
            throw Error("there is no asset \"" + std::string(path) + "\"");
        }
        // An object in the tree goes before a prefab of the same path. A wanted component has no
        // such second chance, as it must sit on an object in the tree.
        Ref<SceneObject> object = Walk(from, path);
        if (!object && !isComponent) // a prefab, then
            if (auto asset = assets(path, wanted)) return asset;
        if (!object) throw Error("there is no object \"" + std::string(path) + "\"");
        if (!isComponent) return object;
        if (auto component = object->Get(wanted)) return component;
        throw Error(object->Describe() + " has no " + wanted.FullName());
    }

    // Follows a path step by step. "/Room/Left" loses its slash, finds "Room" among the top
    // objects and then "Left" among its children; "../Door" begins with the parent. The result is
    // null as soon as a step leads nowhere.
    Ref<SceneObject> Walk(SceneObject& from, std::string_view path) {
        Ref<SceneObject> at = &from;
        bool fromTop = path.starts_with('/');
        if (fromTop) path.remove_prefix(1);
        for (std::string_view step : Text::Pieces(path, "/")) {
            // The exchange clears the flag, so the first step alone is looked up among the top
            // objects.
            if (std::exchange(fromTop, false)) {
                auto top = std::ranges::find_if(tops, [&](auto& one) { return one->Name() == step; });
                at = top == tops.end() ? nullptr : *top;
            } else
                at = step == "." ? at : step == ".." ? at->Parent() : at->Child(step);
            if (!at) return {};
        }
        return at;
    }

    std::string file;
    // A reference, so the caller's function has to live as long as the reader.
    const FindAsset& assets;
    std::vector<Ref<SceneObject>> tops;
    std::unordered_set<Ref<SceneObject>> described; // objects that have had their entry in the file
    // Components made for entries of this file, as opposed to those copied from a template.
    std::vector<Ref<Component>> added;
    std::vector<std::pair<const Json::Node*, Ref<Component>>> parts;
};

std::optional<Json::Node> Parse(std::string_view text, Reader& reader) {
    try {
        return Json::Parse(text);
    } catch (const Json::Error& error) {
        reader.Report("JSON", error.what());
        return {};
    }
}
} // namespace

Ref<SceneObject> ReadPrefab(std::string_view text, std::string_view file, const FindAsset& assets) {
    Reader reader(file, assets);
    auto node = Parse(text, reader);
    if (!node) return {};
    Assembly whole(true);
    Ref<SceneObject> root = reader.Object(*node, {});
    reader.Values();
    whole.Finish();
    return root;
}

void ReadScene(std::string_view text, std::string_view file, const FindAsset& assets) {
    // One reader serves the whole list, so that "/" paths lead from one top object to another.
    Reader reader(file, assets);
    auto node = Parse(text, reader);
    if (!node) return;
    Assembly whole;
    if (node->Is(Json::Kind::Object)) reader.Object(*node, {});
    for (const Json::Node& object : node->Items()) reader.Object(object, {});
    // The values wait until all objects stand, and Finish waits for the values, because a hook
    // like Created reads them.
    reader.Values();
    whole.Finish();
}
} // namespace Engine::TreeFile
