#include "engine/reflect/Type.h"
#include <cxxabi.h>
#include <gtest/gtest.h>

namespace {
// Returns the direct bases that a class has in C++, described or not.
std::vector<const std::type_info*> BasesOf(const std::type_info& info) {
    if (const auto* single = dynamic_cast<const abi::__si_class_type_info*>(&info)) return {single->__base_type};

    std::vector<const std::type_info*> bases;
    if (const auto* several = dynamic_cast<const abi::__vmi_class_type_info*>(&info))
        for (unsigned i = 0; i < several->__base_count; ++i) bases.push_back(several->__base_info[i].__base_type);
    return bases;
}

void ExpectDescribedBases(const Engine::Type& type, const std::type_info& info) {
    for (const std::type_info* base : BasesOf(info)) {
        if (const Engine::Type* described = Engine::Type::Find(*base))
            EXPECT_TRUE(type.Is(*described)) << "The DESCRIBE of " << type.FullName() << " must list "
                                             << described->FullName() << ", or copies lose its fields.";
        else
            ExpectDescribedBases(type, *base);
    }
}
} // namespace

// Looking through all types logs each class that a described member uses and that no source registers.
TEST(Registry, EveryClassIsRegisteredUnderANameOfItsOwn) {
    for (const Engine::Type* type : Engine::Type::All())
        EXPECT_FALSE(type->FullName().ends_with('\'')) << type->FullName() << " is registered twice";
}

TEST(Registry, DescriptionsSkipNoDescribedBase) {
    for (const Engine::Type* type : Engine::Type::All())
        if (type->info) ExpectDescribedBases(*type, *type->info);
}
