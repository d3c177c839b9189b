/*
 * Sets fields by name from text, using the type's description to find the field and the JSON
 * reader to convert the value.
 */
#include "engine/device/Settable.h"
#include "engine/io/Log.h"
#include "engine/scene/App.h"
#include "engine/text/Json.h"

namespace Engine {
void SetFromText(const Type& type, void* object, std::string_view name, std::string_view value) {
    const Field* field = type.FindField(name);
    if (!field) throw Error("there is no \"" + std::string(name) + "\" in " + type.FullName());
    const Type& wanted = field->type();
    // Texts and enums are taken as they stand and need no quotes; anything else must be valid
    // JSON.
    bool isText = wanted.kind == Kind::Text || wanted.kind == Kind::Enum;
    Json::ReadInto(isText ? Json::Node(value) : Json::Parse(value), wanted, field->At(object));
}

void SetFromArguments(const Type& type, void* object, std::string_view prefix) {
    const std::string mark = "--" + std::string(prefix) + ".";
    for (std::string_view argument : App::Arguments()) {
        auto equals = argument.find('=');
        if (!argument.starts_with(mark) || equals == argument.npos) continue;
        // In "--device.memory=2048" the mark has 9 characters and the equals sign is at 15, which
        // leaves "memory".
        std::string_view name = argument.substr(mark.size(), equals - mark.size());
        Log::Guard(argument, [&] { SetFromText(type, object, name, argument.substr(equals + 1)); });
    }
}
} // namespace Engine
