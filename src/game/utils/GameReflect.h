#pragma once
#include "engine/reflect/Type.h"
#include <string_view>
#include <vector>

// Reads, writes and calls any described member of an object by its name, for scripts. `parentIndex` starts the search
// so many classes above the object's own. An unknown name gives null or false; what can't be read or called is an
// error.
class GameReflect {
  public:
    using Value = Engine::Value;

    static Value GetField(const Value& object, std::string_view name, int parentIndex = 0);
    static Value GetProperty(const Value& object, std::string_view name, int parentIndex = 0);
    // A value that doesn't fit is logged and returns false.
    static bool SetField(const Value& object, std::string_view name, const Value& value, int parentIndex = 0);
    static bool SetProperty(const Value& object, std::string_view name, const Value& value, int parentIndex = 0);
    // None also for an absent object. Several methods of one name are an error.
    static Value CallMethod(const Value& object, std::string_view name, const std::vector<Value>& arguments = {},
                            int parentIndex = 0);

    // The value as another type; one that doesn't fit is an error.
    static Value ObjectTypeChange(const Value& value, const Engine::Type& type) { return value.To(type); }

    DESCRIBE_CLASS(GameReflect, ()) {
        MEMBERS(GameReflect, ObjectTypeChange)
        d.Member("GetField", &GameReflect::GetField, Engine::Defaults(0));
        d.Member("GetProperty", &GameReflect::GetProperty, Engine::Defaults(0));
        d.Member("SetField", &GameReflect::SetField, Engine::Defaults(0));
        d.Member("SetProperty", &GameReflect::SetProperty, Engine::Defaults(0));
        d.Member("CallMethod", &GameReflect::CallMethod, Engine::Defaults(std::vector<Value>(), 0));
    }
};
