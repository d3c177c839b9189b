/*
 * Reads, writes and stores the parameters of actions. A bound one passes its reads and writes to
 * the shared variable, an unbound one keeps its own value. Names in data are looked up through the
 * innermost living BindingScope, so that scope must exist while the data is read.
 */
#include "engine/machine/Bindable.h"
#include "engine/text/Json.h"
#include "engine/text/TypedValue.h"

namespace Engine {
static BindingScope* scope = nullptr;

// Becomes the innermost scope and remembers the one before, which the destructor puts back. Scopes
// must therefore end in the reverse order of their making.
BindingScope::BindingScope(Find f) : find(std::move(f)), outer(std::exchange(scope, this)) {}

BindingScope::~BindingScope() { scope = outer; }

const std::string& AnyBindable::Name() const {
    static const std::string none;
    return variable ? variable->name : none;
}

void AnyBindable::Write(Value value) {
    if (variable)
        variable->Set(value);
    else
        fixed = std::move(value);
}

struct BindableForm {
    static void Read(const Json::Node& node, const Type& type, void* at) {
        auto& bindable = *static_cast<AnyBindable*>(at);
        // Only an object whose single key is "variable" is a binding. With further keys it is read
        // as a plain value.
        if (const Json::Node& name = node["variable"]; name && node.Size() == 1) {
            auto variable = scope ? scope->find(name.As<std::string>()) : nullptr;
            if (!variable) throw Json::Error("there is no variable \"" + name.As<std::string>() + "\"");
            return bindable.Bind(std::move(variable));
        }
        Temporary value(type.part());
        Json::ReadInto(node, type.part(), value.At());
        bindable.variable = nullptr;
        bindable.fixed = Value::Copy(type.part(), value.At());
    }

    static Json::Node Write(const Type&, const void* at, Json::LeaveOut leaveOut) {
        auto& bindable = *static_cast<const AnyBindable*>(at);
        if (!bindable.variable) return Json::NodeOf(TypeOf<Value>(), &bindable.fixed, leaveOut);
        Json::Node node = Json::Node::Object();
        node.Set("variable", bindable.Name());
        return node;
    }

    static constexpr Json::Form form{&Write, &Read};
};

Type* AddBindable(Type type, std::string_view name, TypeOfPart valueType) {
    type.kind = Kind::Record;
    // Kept as a function and called on use, so the value's type needn't be registered yet.
    type.part = valueType;
    Json::SetForm(*type.info, BindableForm::form);
    return &AddType(std::move(type), name, nullptr);
}
} // namespace Engine
