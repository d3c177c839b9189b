#pragma once
#include "engine/io/ByteStream.h"
#include "engine/reflect/Type.h"

// Objects with what they hold, as bytes.
namespace Engine {
// A form that knows its own end and that only this program reads.
void SaveObject(ByteStream& to, const Type& type, const void* object);
std::shared_ptr<void> LoadObject(ByteSource& from, const Type& type); // throws when it is of another class

template <class T>
void SaveObject(ByteStream& to, const T& object) {
    SaveObject(to, TypeOf<T>(), &object);
}

template <class T>
std::shared_ptr<T> LoadObject(ByteSource& from) {
    return std::static_pointer_cast<T>(LoadObject(from, TypeOf<T>()));
}

// The published record format of object graphs, in which authoring tools store animator events. Classes and fields are
// found by name; fields start at 0 or empty, not with the constructor's values. An object that is referred to twice
// stays one object.
//
// C++ types stand for the format's own: a std::vector for its list, a map for its map, both also in a std::shared_ptr.
// A base class marks as Private (or Hidden) those fields that the format names "Base+field", since they are private to
// it.
std::shared_ptr<void> ReadGraph(ByteSource& from, const Type& type);
void WriteGraph(ByteStream& to, const Type& type, const void* object);

template <class T>
std::shared_ptr<T> ReadGraph(ByteSource& from) {
    return std::static_pointer_cast<T>(ReadGraph(from, TypeOf<T>()));
}

template <class T>
void WriteGraph(ByteStream& to, const T& object) {
    WriteGraph(to, TypeOf<T>(), &object);
}
} // namespace Engine
