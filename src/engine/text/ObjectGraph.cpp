/*
 * Stores an object as the name of its actual class followed by its JSON text, and builds it again
 * from the two.
 */
#include "engine/text/ObjectGraph.h"
#include "engine/text/Json.h"
#include "engine/text/TypedValue.h"

namespace Engine {
void SaveObject(ByteStream& to, const Type& type, const void* object) {
    const Type& derived = DerivedType(type, object);
    to.WriteText(derived.FullName());
    to.WriteText(Json::Write(Json::NodeOf(derived, object)));
}

std::shared_ptr<void> LoadObject(ByteSource& from, const Type& type) {
    const std::string name = from.ReadText();
    const Type* stored = name == type.FullName() ? &type : Type::Find(name);
    if (!stored || !stored->Is(type)) throw Error("Here is a stored " + name + ", not a " + type.FullName() + ".");
    const std::shared_ptr<void> object = MakeShared(*stored);
    Json::ReadInto(Json::Parse(from.ReadText()), *stored, object.get());
    // The pointer owns the whole object but points at its part of the requested type, which may
    // lie elsewhere in it.
    return {object, stored->As(object.get(), type)};
}
} // namespace Engine
