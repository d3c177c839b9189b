/*
 * Holds the parts of TypeBuilder that need no template, so they are compiled once; they fill in
 * the Type that is being described. MakeMethod is the common step for methods, getters, setters
 * and constructors.
 */
#include "engine/reflect/Register.h"

namespace Engine {
Field& TypeBuilder::AddField(std::string_view name, TypeOfPart fieldType, bool isConst) {
    // The entry points back at `type`, which must therefore stay at this address.
    Field& field = type.fields.emplace_back(Field{.name = name, .type = fieldType, .owner = &type});
    field.flags.writable = !isConst;
    return field;
}

Method& TypeBuilder::AddMethod(std::string_view name, const Function& function) {
    return type.methods.emplace_back(MakeMethod(name, function));
}

Property& TypeBuilder::AddProperty(std::string_view name, TypeOfPart valueType, const Function& getter) {
    return type.properties.emplace_back(
        Property{.name = name, .owner = &type, .type = valueType, .get = MakeMethod(name, getter)});
}

void TypeBuilder::AddSetter(Property& property, const Function& setter) {
    property.set = MakeMethod(property.name, setter);
}

void TypeBuilder::AddConstructor(const Function& function) { type.constructors.push_back(MakeMethod("new", function)); }

void TypeBuilder::AddConstant(std::string_view name, Value value) {
    type.constants.push_back({name, std::move(value)});
}

void TypeBuilder::AddDefault(Method& method, Value value) { method.defaults.push_back(std::move(value)); }

Method TypeBuilder::MakeMethod(std::string_view name, const Function& function) const {
    Method method{.name = name,
                  .owner = &type,
                  .result = function.result,
                  .parameters = function.parameters,
                  .isStatic = function.isStatic,
                  .invoke = function.invoke};
    // `pointer` leads to a variable of the caller, so the bytes are copied now; Invoke in
    // Register.h copies them back out. Erase has checked that they fit.
    std::memcpy(method.function.data(), function.pointer, function.pointerBytes);
    return method;
}
} // namespace Engine
