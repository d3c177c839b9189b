/*
 * Creates the object whose class an authored node names and sets single described fields on it by
 * name, throwing an Error that JsonFile::Within can turn into a logged mistake.
 */
#include "engine/text/JsonFile.h"
#include "engine/reflect/PartOf.h"
#include "engine/text/Nearest.h"
#include "engine/text/TypedValue.h"

namespace Engine::Json {
Ref<Object> MakeObject(const Node& node, const Type& base) {
    if (!node["type"]) throw Error("its \"type\" is missing");
    const auto name = node["type"].As<std::string>();
    const Type& type = Type::Resolve(name, base);
    if (!type.make) throw Error("the class \"" + name + "\" is abstract");
    return type.make();
}

const Field& ReadMember(const Node& value, Object& object, std::string_view name) {
    const Field* field = object.DynamicType().FindField(name);
    const auto isStored = [](const Field* one) { return !one->shared && one->flags.saved; };
    if (!field || !isStored(field)) {
        std::vector<std::string_view> names;
        for (const Field* one : object.DynamicType().AllFields())
            if (isStored(one)) names.push_back(one->name);
        throw Error("there is no such field" + Text::Suggestion(names, name));
    }
    // The field may come from a base class, and At counts from the part of the object that its
    // owner describes, hence PartOf.
    ReadInto(value, field->type(), field->At(PartOf(object, *field->owner)));
    return *field;
}
} // namespace Engine::Json
