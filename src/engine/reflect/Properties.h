#pragma once
#include "engine/reflect/Describe.h"

// In a description, shows getters as read-only properties of the same names: PROPERTIES(Girl, IsAlive, Speed)
#define PROPERTIES(Class, ...) ENGINE_FOR_EACH(ENGINE_DESCRIBE_PROPERTY, Class, __VA_ARGS__)
#define ENGINE_DESCRIBE_PROPERTY(Class, name) d.Property(#name, &Class::name);
