#pragma once
#include "engine/reflect/Type.h"
#include <tuple>

namespace Engine {
// One call of a described method: where its arguments come from and where its results go. Scripts and calls with
// Values each have their own.
class Call {
  public:
    virtual ~Call() = default;

    // Arguments by index, all of them: whoever calls has filled in the defaults. What doesn't fit throws.
    virtual bool Bool(int index) = 0;
    virtual std::int64_t Integer(int index) = 0;
    virtual double Number(int index) = 0;
    virtual std::string_view Text(int index) = 0;                   // valid during the call
    virtual void Read(int index, const Type& type, void* into) = 0; // `into` holds a value of that type already
    virtual void* Itself(int index, const Type& type) = 0; // the thing itself, valid during the call; null for nil

    // Results in their order: the method's own, then those of its output parameters.
    virtual void Return(bool value) = 0;
    virtual void Return(std::int64_t value) = 0;
    virtual void Return(double value, bool isFloat) = 0;
    virtual void Return(std::string_view value) = 0;
    virtual void Return(const Type& type, void* value) = 0;       // may move from it
    virtual void ReturnItself(const Type& type, void* thing) = 0; // lives as long as the object called; null for nil
};

// Calls with values. `self` is the object as class method.owner, null for static methods. The results of output
// parameters go to `outputs` when given. Wrong arguments throw.
Value Invoke(const Method& method, void* self, std::span<const Value> arguments, std::vector<Value>* outputs = nullptr);
// Finds the method by name on the object's most derived class. Throws when none takes that number of arguments, or
// more than one in the same class.
Value Invoke(Object& object, std::string_view method, std::span<const Value> arguments = {});

// A property or field by name, on the object's most derived class. Both throw when there is none or it isn't allowed.
Value GetMember(Object& object, std::string_view member);
void SetMember(Object& object, std::string_view member, const Value& value);

Value ReadField(const Field& field, const void* object);
void WriteField(const Field& field, void* object, const Value& value); // converts; throws when it doesn't fit
} // namespace Engine
