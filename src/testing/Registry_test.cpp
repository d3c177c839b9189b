#include "engine/reflect/Type.h"
#include <gtest/gtest.h>

// Looking through all types logs each class that a described member uses and that no source registers.
TEST(Registry, EveryClassIsRegisteredUnderANameOfItsOwn) {
    for (const Engine::Type* type : Engine::Type::All())
        EXPECT_FALSE(type->FullName().ends_with('\'')) << type->FullName() << " is registered twice";
}
