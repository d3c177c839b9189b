#pragma once
#include "engine/scene/SceneObject.h"
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// What the inspector tells of the scene. The records travel as JSON with the names of their fields; in a list, each is
// a JSON text within the JSON.
namespace RemoteDebugger {
struct GameObj {
    std::string m_szName;
    std::int32_t m_nInstanceID = 0;
    std::int32_t m_nParentID = -1; // -1 is none
    std::vector<std::int32_t> m_childrenID;
    std::int32_t m_nLayer = 0;
    std::string m_szTag;
    bool m_bActive = false; // its own flag
    bool m_bStatic = false;
    bool m_bExpand = false; // unfolded in the viewer

    GameObj() = default;
    explicit GameObj(const Engine::Ref<Engine::SceneObject>& object);

    DESCRIBE(GameObj, (), m_szName, m_nInstanceID, m_nParentID, m_childrenID, m_nLayer, m_szTag, m_bActive, m_bStatic,
             m_bExpand)
};

struct CompObj {
    std::string m_szName; // its class
    std::int32_t m_nInstanceID = 0;
    bool m_bEnable = false;
    bool m_bContainEnable = false; // it can be switched on and off
    bool m_bExpand = false;

    CompObj() = default;
    explicit CompObj(const Engine::Ref<Engine::Component>& component);

    DESCRIBE(CompObj, (), m_szName, m_nInstanceID, m_bEnable, m_bContainEnable, m_bExpand)
};

// A member of a component. Enumerations travel by name, records as JSON texts.
struct PropertyObj {
    std::string m_szTypeName;
    std::string m_szValueName;
    Engine::Value m_value;
    std::int32_t m_nComponentID = 0;

    DESCRIBE(PropertyObj, (), m_szTypeName, m_szValueName, m_value, m_nComponentID)
};

template <class T>
std::string Serialize(const T& record);
template <class T>
std::string Serialize(const std::vector<T>& records);

// Throws on what is no such record.
template <class T>
T Deserialize(std::string_view json);
// Leaves out, and logs, what is no such record. Throws on what is no list.
template <class T>
std::vector<T> DeserializeList(std::string_view json);

class Util {
  public:
    // Returns the class, or null.
    static Engine::Value GetTypeByName(const std::string& szTypeName);
    // Whether objects of the class are scene objects or assets, which are never sent. False for an unknown one.
    static bool IsAsset(const std::string& szTypeName);

    DESCRIBE(Util, (), GetTypeByName, IsAsset)
};

// Scripts know these as static functions.
class ComponentExtension {
  public:
    using ComponentRef = Engine::Ref<Engine::Component>;

    static bool ContainProperty(const ComponentRef& component, std::string_view propertyName);
    static Engine::Value GetValue(const ComponentRef& component, std::string_view propertyName);
    // Does nothing if there is no such member or it can't be written. Throws if the value doesn't fit.
    static void SetValue(const ComponentRef& component, std::string_view propertyName, const Engine::Value& value);

    // Everything that can be shown: no objects, assets, functions and lists.
    static std::vector<PropertyObj> GetPropertys(const ComponentRef& component);
    // What doesn't fit is logged and left out.
    static void SetPropertys(const ComponentRef& component, const std::vector<PropertyObj>& propertys);

    DESCRIBE(ComponentExtension, (), ContainProperty, GetValue, SetValue, GetPropertys, SetPropertys)
};
} // namespace RemoteDebugger
