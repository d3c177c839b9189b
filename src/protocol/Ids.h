#pragma once
#include "engine/reflect/Describe.h"

// Message ids and return codes travel as plain numbers, so these enumerations convert to them.
#define DEFINE_IDS(Enum, ...)                                                                                          \
    enum Enum : int { __VA_ARGS__ };                                                                                   \
    DESCRIBE_ENUM(Enum, __VA_ARGS__)
