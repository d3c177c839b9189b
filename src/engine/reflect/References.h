#pragma once
#include "engine/reflect/Type.h"
#include <functional>

namespace Engine {
// Can a value of this type hold references to objects? Things in shared pointers don't count: others hold them, too.
bool MayRefer(const Type& type);
// Visits every reference within a value: in its lists, maps, records and values of any kind.
void ForEachReference(const Type& type, void* value, const std::function<void(Ref<Object>&)>& visit);
} // namespace Engine
