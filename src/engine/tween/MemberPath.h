#pragma once
#include "engine/Object.h"
#include "engine/tween/TweenValue.h"
#include <string>
#include <string_view>

namespace Engine {
struct Field;
struct Property;
class Type;

// A described field or property of numbers, reached by name without allocating: "alpha", "color", "color.a",
// "localPosition.x". It knows the class, not the object, so that many objects share one.
class MemberPath {
  public:
    MemberPath() = default;
    MemberPath(const Type& owner, std::string_view path); // empty when the class has no such member

    explicit operator bool() const { return type; }

    TweenValue Read(Object& object) const;
    void Write(Object& object, const TweenValue& value) const;
    bool IsText() const;
    void WriteText(Object& object, const std::string& text) const;

  private:
    void Load(Object& object, void* into) const;
    void Store(Object& object, void* value) const;
    const Field* field = nullptr;
    const Property* property = nullptr;
    const Type* type = nullptr; // of the whole member
    int begin = 0, end = 1;     // the parts that are meant: of "color.a" only the fourth
};
} // namespace Engine
