#pragma once
#include "engine/reflect/Type.h"
#include <functional>

namespace Engine {
// Visits every Ref, std::shared_ptr and std::weak_ptr within a value, by its type: in lists, maps, records and values
// of any kind. Things in shared pointers aren't looked into: others hold them, too.
void ForEachLink(const Type& type, void* value, const std::function<void(const Type&, void*)>& visit);
// The same for references alone.
void ForEachReference(const Type& type, void* value, const std::function<void(Ref<Object>&)>& visit);
} // namespace Engine
