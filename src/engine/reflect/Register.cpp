#include "engine/reflect/Register.h"

namespace Engine {
Field& TypeBuilder::AddField(std::string_view name, TypeOfPart fieldType, bool isConst) {
    Field& field = type.fields.emplace_back(Field{.name = name, .type = fieldType, .owner = &type});
    field.flags.writable = !isConst;
    return field;
}

Operation& TypeBuilder::AddOperation(std::string_view name, const Function& function) {
    return type.operations.emplace_back(MakeOperation(name, function));
}

Property& TypeBuilder::AddProperty(std::string_view name, TypeOfPart valueType, const Function& getter) {
    return type.properties.emplace_back(
        Property{.name = name, .owner = &type, .type = valueType, .get = MakeOperation(name, getter)});
}

void TypeBuilder::AddSetter(Property& property, const Function& setter) {
    property.set = MakeOperation(property.name, setter);
}

void TypeBuilder::AddConstructor(const Function& function) {
    type.constructors.push_back(MakeOperation("new", function));
}

void TypeBuilder::AddConstant(std::string_view name, Value value) {
    type.constants.push_back({name, std::move(value)});
}

void TypeBuilder::AddDefault(Operation& operation, Value value) { operation.defaults.push_back(std::move(value)); }

Operation TypeBuilder::MakeOperation(std::string_view name, const Function& function) const {
    Operation operation{.name = name,
                        .owner = &type,
                        .result = function.result,
                        .parameters = function.parameters,
                        .isStatic = function.isStatic,
                        .invoke = function.invoke};
    std::memcpy(operation.function.data(), function.pointer, function.pointerBytes);
    return operation;
}
} // namespace Engine
