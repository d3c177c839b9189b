/*
 * Carries out calls that are stored as data: it looks the method up by name in the receiver's
 * described type and invokes it with as many values as it takes. A scene object hands the call to
 * its components and those without the method are passed over, while any other target has to have
 * the method itself.
 */
#include "engine/tween/AuthoredCall.h"
#include "engine/Error.h"
#include "engine/io/Log.h"
#include "engine/reflect/PartOf.h"
#include "engine/reflect/Register.h"
#include "engine/scene/SceneObject.h"

namespace Engine {
REGISTER(AuthoredCall)

// Returns whether the receiver has the method.
static bool Run(Object& receiver, std::string_view name, std::span<const Value> values) {
    const Type* type = Type::Find(typeid(receiver));
    const Method* method = type ? type->FindMethod(name) : nullptr;
    if (!method) return false;
    Log::Guard(name, [&] {
        // Surplus values are cut off and missing ones are filled with null: 3 values for a method
        // with 1 parameter become 1, and no values for a method that needs 2 become two nulls.
        const auto count = std::min(values.size(), method->parameters.size());
        std::vector<Value> given(values.begin(), values.begin() + std::ptrdiff_t(count));
        given.resize(std::max(count, std::size_t(method->MinArguments()))); // none where a value is missing
        Invoke(*method, PartOf(receiver, *method->owner), given);
    });
    return true;
}

void AuthoredCall::operator()(std::span<const Value> values) const {
    if (!target || method.empty()) return;
    if (argument) values = {&argument, 1};
    if (auto object = target.As<SceneObject>()) {
        for (auto& receiver : object->Components())
            if (receiver) Run(*receiver, method, values);
    } else if (!Run(*target, method, values))
        Log::Error(target->Describe() + " has no method \"" + method + "\" for an authored call.");
}

void RunCalls(const std::vector<AuthoredCall>& calls, std::span<const Value> values) {
    // Runs through a copy, since a call may change or destroy the list it came from.
    for (const AuthoredCall& call : std::vector(calls)) call(values);
}
} // namespace Engine
