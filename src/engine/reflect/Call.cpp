/*
 * Calls described methods, and reads or writes members, with Values in place of typed arguments.
 * Invoke wraps the arguments in a ValueCall; the method's invoke function fetches them from it by
 * index and hands its results back in order, after which Invoke separates the method's own result
 * from the outputs. The functions that take a name first look it up on the object's dynamic type,
 * then use PartOf to get the part of the object that belongs to the owning class. Fields need no
 * call and are copied directly.
 */
#include "engine/reflect/Call.h"
#include "engine/Error.h"
#include "engine/reflect/PartOf.h"

namespace Engine {
namespace {
// Converts before touching the target, so a conversion that throws leaves it as it was. A target
// of kind Any is itself a Value and is given the whole converted Value, not the address of its
// content.
void Assign(const Type& type, void* at, const Value& value) {
    const Value converted = value.To(type);
    type.assign(at, type.kind == Kind::Any ? &converted : converted.Address());
}

class ValueCall final : public Call {
  public:
    // At relies on this check: with at least MinArguments given, each index past the given ones
    // falls among the defaults.
    ValueCall(const Method& op, std::span<const Value> given) : method(op), arguments(given) {
        std::size_t most = method.parameters.size();
        if (given.size() < method.MinArguments() || given.size() > most)
            throw Error(method.owner->FullName() + "." + std::string(method.name) + " takes " + std::to_string(most) +
                        " arguments, not " + std::to_string(given.size()) + ".");
    }

    bool Bool(int i) override { return At(i).As<bool>(); }

    // Converts to the parameter's declared type first, so that type decides what fits, and not
    // std::int64_t.
    std::int64_t Integer(int i) override {
        const Type& wanted = method.parameters[std::size_t(i)].type();
        return wanted.ReadInteger(At(i).To(wanted).Address());
    }

    double Number(int i) override { return At(i).As<double>(); }

    // A held string is viewed in place, and none reads as empty text. Converted text has to
    // outlive this method, so it is kept in texts, behind pointers because a growing vector would
    // move short strings and break views returned earlier.
    std::string_view Text(int i) override {
        if (auto* text = At(i).Get<std::string>()) return *text;
        texts.push_back(std::make_unique<std::string>(At(i).IsNone() ? "" : At(i).As<std::string>()));
        return *texts.back();
    }

    void Read(int i, const Type& type, void* into) override { Assign(type, into, At(i)); }

    // Tries the ways a Value can refer to a thing, from references to a value held directly. A
    // reference that doesn't lead to the wanted type falls through to the later cases and at last
    // to the error. In the direct case the callee gets the held value itself and not a copy.
    void* Itself(int i, const Type& type) override {
        const Value& value = At(i);
        if (value.IsNone()) return nullptr;
        if (auto* ref = value.Get<Ref<Object>>())
            if (void* object = type.fromObject ? type.fromObject(ref->Get()) : nullptr) return object;
        if (auto* shared = value.Get<SharedObject>())
            if (void* object = shared->type->As(shared->object.get(), type)) return object;
        if (auto* held = value.Get<const Type*>(); held && &type == &TypeOf<Type>()) return const_cast<Type*>(*held);
        if (value.HeldType() == &type) return const_cast<void*>(value.Address());
        throw Error(value.Text() + " isn't a " + type.FullName() + ".");
    }

    void Return(bool value) override { results.emplace_back(value); }

    // Gives the result the type declared for its place in the order, except that a place declared
    // as bool takes the integer as std::int64_t. ResultType counts the results so far, so it must
    // run before the push.
    void Return(std::int64_t value) override {
        const Type& type = ResultType();
        Value result = Value::Copy(type.kind == Kind::Bool ? TypeOf<std::int64_t>() : type, &value);
        results.push_back(std::move(result));
    }

    void Return(double value, bool isFloat) override {
        // Narrowing first makes the Value hold a float, so the declared precision is kept.
        isFloat ? results.emplace_back(float(value)) : results.emplace_back(value);
    }

    void Return(std::string_view value) override { results.emplace_back(value); }

    void Return(const Type& type, void* value) override { results.push_back(Value::Copy(type, value)); }

    // Prefers forms that still refer to the thing: a Ref for objects, the pointer for types,
    // shared ownership where the type offers it. Only what is left gets copied, and changes to
    // that copy don't reach the original.
    void ReturnItself(const Type& type, void* thing) override {
        if (!thing)
            results.emplace_back();
        else if (type.fromObject)
            results.emplace_back(Ref<Object>(static_cast<Object*>(thing)));
        else if (&type == &TypeOf<Type>())
            results.emplace_back(static_cast<const Type*>(thing));
        else if (auto shared = type.share ? type.share(thing) : nullptr)
            results.emplace_back(SharedObject{shared, &type.Actual(thing)});
        else
            results.push_back(Value::Copy(type, thing));
    }

    std::vector<Value> results;

  private:
    const Value& At(int index) const {
        auto i = std::size_t(index);
        // Defaults belong to the last parameters, so they are counted from MinArguments: with
        // three parameters, one default and two arguments given, index 2 reads defaults[0].
        return i < arguments.size() ? arguments[i] : method.defaults[i - method.MinArguments()];
    }

    // Finds the declared type of the next result. Each candidate that isn't it lowers the index by
    // one: for a method that returns int and has two outputs, with one result already there, the
    // index starts at 1, int lowers it to 0, and the first output matches.
    const Type& ResultType() const {
        std::size_t index = results.size();
        if (method.result().kind != Kind::None && index-- == 0) return method.result();
        for (const Parameter& parameter : method.parameters)
            if (parameter.pass == Parameter::Out && index-- == 0) return parameter.type();
        return TypeOf<std::int64_t>();
    }

    const Method& method;
    std::span<const Value> arguments;
    std::vector<std::unique_ptr<std::string>> texts;
};
} // namespace

Value Invoke(const Method& method, void* self, std::span<const Value> arguments, std::vector<Value>* outputs) {
    if (!self && !method.isStatic) throw Error(std::string(method.name) + " needs an object.");
    ValueCall call(method, arguments);
    method.invoke(method, self, call);
    Value result;
    // A method without a result of its own has outputs from index 0, others from index 1.
    std::size_t own = method.result().kind == Kind::None ? 0 : 1;
    if (own && !call.results.empty()) result = std::move(call.results[0]);
    if (outputs) outputs->assign(call.results.begin() + std::ptrdiff_t(own), call.results.end());
    return result;
}

// Looks in the class itself before its bases, depth first, and stops at the first class with a
// match. A method hides an inherited one only if the argument count fits it too: a derived Jump
// with one parameter leaves a base's Jump with two reachable. Private methods count only in the
// class where the search began.
static const Method* FindFitting(const Type& type, std::string_view name, std::size_t count, bool inherited = false) {
    const Method* fitting = nullptr;
    for (const Method& method : type.methods)
        if (method.name == name && !(inherited && method.isPrivate) && count >= method.MinArguments() &&
            count <= method.parameters.size()) {
            if (fitting) throw Error(type.FullName() + " has several methods \"" + std::string(name) + "\".");
            fitting = &method;
        }
    for (const Base& base : type.bases)
        if (!fitting) fitting = FindFitting(base.type(), name, count, true);
    return fitting;
}

Value Invoke(Object& object, std::string_view name, std::span<const Value> arguments) {
    const Method* method = FindFitting(object.DynamicType(), name, arguments.size());
    if (!method)
        throw Error(object.Describe() + " has no method \"" + std::string(name) + "\" with " +
                    std::to_string(arguments.size()) + " arguments.");
    return Invoke(*method, PartOf(object, *method->owner), arguments);
}

// The caller passes the test for reading or writing, so both share one lookup and the error can
// tell a missing member from a forbidden one.
static MemberInfo MemberOf(Object& object, std::string_view name, bool (MemberInfo::*allowed)() const) {
    MemberInfo member = object.DynamicType().FindMember(name);
    if (member && (member.*allowed)()) return member;
    throw Error(object.Describe() + (member ? " doesn't allow this with \"" : " has no member \"") + std::string(name) +
                "\".");
}

Value GetMember(Object& object, std::string_view name) {
    MemberInfo member = MemberOf(object, name, &MemberInfo::Readable);
    if (member.field) return ReadField(*member.field, PartOf(object, *member.field->owner));
    return Invoke(*member.property->get, PartOf(object, *member.property->owner), {});
}

void SetMember(Object& object, std::string_view name, const Value& value) {
    MemberInfo member = MemberOf(object, name, &MemberInfo::Writable);
    if (member.field)
        WriteField(*member.field, PartOf(object, *member.field->owner), value);
    else
        Invoke(*member.property->set, PartOf(object, *member.property->owner), {&value, 1});
}

// The result is a copy, so later changes to the field don't show in it.
Value ReadField(const Field& field, const void* object) { return Value::Copy(field.type(), field.At(object)); }

void WriteField(const Field& field, void* object, const Value& value) { Assign(field.type(), field.At(object), value); }
} // namespace Engine
