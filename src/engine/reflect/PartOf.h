#pragma once
#include "engine/Object.h"
#include "engine/reflect/Type.h"

namespace Engine {
// Returns an object as one of its described classes, such as the owner of a member. That may be a plain record which
// the object's class has as a second base.
inline void* PartOf(Object& object, const Type& owner) {
    if (owner.fromObject) return owner.fromObject(&object);
    const Type& type = object.DynamicType();
    return type.As(type.fromObject(&object), owner);
}
} // namespace Engine
