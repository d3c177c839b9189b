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

// Looks through all classes from which one derives, also through those that have no description themselves.
void ExpectFieldsOfBases(const Engine::Type& type, const std::type_info& info) {
    for (const std::type_info* base : BasesOf(info)) {
        if (const Engine::Type* described = Engine::Type::Find(*base))
            for (const Engine::Field& field : described->fields)
                EXPECT_TRUE(type.Is(*described) || field.shared || type.FindField(field.name))
                    << "Copies of " << type.FullName() << " lose the field " << field.name
                    << ": its DESCRIBE must list " << described->FullName() << ".";
        ExpectFieldsOfBases(type, *base);
    }
}
} // namespace

// Looking through all types logs each class that a described member uses and that no source registers.
TEST(Registry, EveryClassIsRegisteredUnderANameOfItsOwn) {
    for (const Engine::Type* type : Engine::Type::All())
        EXPECT_FALSE(type->FullName().ends_with('\'')) << type->FullName() << " is registered twice";
}

TEST(Registry, NoDescriptionSkipsABaseWithFields) {
    for (const Engine::Type* type : Engine::Type::All())
        if (type->info) ExpectFieldsOfBases(*type, *type->info);
}

// What a caller leaves out takes the described default, which is converted at each call.
TEST(Registry, EveryDefaultFitsItsParameter) {
    for (const Engine::Type* type : Engine::Type::All())
        for (const Engine::Method& method : type->methods)
            for (std::size_t i = 0; i < method.defaults.size(); ++i) {
                const Engine::Type& wanted = method.parameters[method.MinArguments() + i].type();
                const Engine::Value& value = method.defaults[i];
                const bool isNothing =
                    value.IsNone() && method.parameters[method.MinArguments() + i].pass == Engine::Parameter::Itself;
                EXPECT_TRUE(isNothing || value.CanBe(wanted))
                    << type->FullName() << "." << method.name << " takes a " << wanted.FullName();
            }
}
