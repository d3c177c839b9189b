/*
 * Turns scene objects, components and their members into records that travel as JSON, and writes
 * received values back into components. GameObj and CompObj copy what they need when they are
 * built, so they don't follow later changes in the scene. Members are found by name through
 * reflection: GetPropertys passes each value through ToTravel, and SetPropertys brings it back
 * with FromTravel. CanTravel decides for both directions which types may pass.
 */
#include "app/devtools/inspector/Records.h"
#include "engine/io/LogListener.h"
#include "engine/reflect/Call.h"
#include "engine/reflect/Register.h"
#include "engine/text/Json.h"
#include "engine/text/Text.h"
#include "engine/text/TypedValue.h"
#include <cmath>

REGISTER(RemoteDebugger::GameObj, RemoteDebugger::CompObj, RemoteDebugger::PropertyObj, RemoteDebugger::Util,
         RemoteDebugger::ComponentExtension)

namespace RemoteDebugger {
using namespace Engine;
using TypeKind = Engine::Kind;

GameObj::GameObj(const Ref<SceneObject>& object)
    : m_szName(object->Name()), m_nInstanceID(object->InstanceId()), m_nLayer(object->Layer()), m_szTag(object->Tag()),
      m_bActive(object->IsSwitchedOn()), m_bStatic(object->IsMarked(Object::ToolMark::Static)) {
    // An object without a parent keeps the default parent id. Children are listed by id only, in
    // their order in the scene.
    if (const auto parent = object->Parent()) m_nParentID = parent->InstanceId();
    for (const auto& child : object->Children()) m_childrenID.push_back(child->InstanceId());
}

CompObj::CompObj(const Ref<Component>& component)
    : m_szName(component->DynamicType().FullName()), m_nInstanceID(component->InstanceId()),
      m_bContainEnable(ComponentExtension::ContainProperty(component, "enabled")) {
    // The value is asked for only if the property exists, because GetValue otherwise returns an
    // empty value that holds no bool.
    m_bEnable = m_bContainEnable && ComponentExtension::GetValue(component, "enabled").As<bool>();
}

template <class T>
std::string Serialize(const T& record) {
    return Json::Write(record, {.ascii = true});
}

template <class T>
std::string Serialize(const std::vector<T>& records) {
    // Each record is written to a text of its own, and the list is an array of those texts, so the
    // JSON of a record stands inside a JSON string. DeserializeList expects exactly this nesting,
    // which lets it judge the records one by one.
    std::vector<std::string> texts;
    for (const T& record : records) texts.push_back(Serialize(record));
    return Json::Write(texts, {.ascii = true});
}

template <class T>
T Deserialize(std::string_view json) {
    auto record = Json::Read<T>(json);
    // A text that yields no record becomes an error, so callers always get a real one.
    if (!record) throw Error("The record is missing.");
    return *std::move(record);
}

template <class T>
std::vector<T> DeserializeList(std::string_view json) {
    std::vector<T> records;
    // If the outer array can't be read, the error goes to the caller. A bad record inside it is
    // only logged and left out: of three texts with a broken second one, the first and third are
    // returned.
    for (const std::string& text : Deserialize<std::vector<std::string>>(json)) {
        try {
            records.push_back(Deserialize<T>(text));
        } catch (const std::exception& error) {
            Log::Warning(Text::Format("[DeSerializer] {0} : {1} Failed", TypeOf<T>().Name(), error.what()));
        }
    }
    return records;
}

// The templates are defined in this source file, so other sources can link only to the types
// instantiated here. A new record type needs its own line below.
#define INSPECTOR_RECORD(T)                                                                                            \
    template std::string Serialize(const T&);                                                                          \
    template std::string Serialize(const std::vector<T>&);                                                             \
    template T Deserialize(std::string_view);                                                                          \
    template std::vector<T> DeserializeList(std::string_view);
INSPECTOR_RECORD(GameObj)
INSPECTOR_RECORD(CompObj)
INSPECTOR_RECORD(PropertyObj)
#undef INSPECTOR_RECORD

namespace {
// An optional member counts as what it may hold, so an optional number is treated and named like a
// plain number.
const Type& PlainTypeOf(const MemberInfo& member) {
    const Type& type = member.ValueType();
    return type.kind == TypeKind::Optional ? type.part() : type;
}

bool IsListOfTexts(const Type& type) {
    return type.kind == TypeKind::List && type.list->element().kind == TypeKind::Text;
}

// Objects, assets and whatever else is shared would bring all that they reach, and would come back as copies.
bool CanTravel(const MemberInfo& member) {
    const Type& type = PlainTypeOf(member);
    // This relies on the order of the kinds: one inserted between Bool and Record would travel as
    // well.
    if (type.kind >= TypeKind::Bool && type.kind <= TypeKind::Record) return true;
    return member.field && IsListOfTexts(type);
}

// A readable field is shown even if it can't be written. A property must be writable too and not
// be one of the hidden names.
bool IsShown(const MemberInfo& member) {
    static constexpr std::string_view hidden[] = {"mesh", "material", "materials"};
    if (!member.Readable() || !CanTravel(member)) return false;
    return member.field || (member.Writable() && std::ranges::find(hidden, member.Name()) == std::end(hidden));
}

// Searches the members of the component's actual class. The empty result tests as false, which
// callers use as "not found".
MemberInfo FindMember(const Ref<Component>& component, std::string_view name) {
    if (!component || name.empty()) return {};
    const auto members = component->DynamicType().AllMembers();
    const auto found = std::ranges::find(members, name, &MemberInfo::Name);
    return found == members.end() ? MemberInfo() : *found;
}

// An empty optional becomes no value and a filled one is unwrapped first. An enum travels as its
// name, kinds before Record go unchanged, and the others become JSON text.
Value ToTravel(const Value& value) {
    if (value.IsNone()) return {};
    const Type& type = *value.HeldType();
    if (type.kind == TypeKind::Optional)
        return type.list->size(value.Address())
                   ? ToTravel(Value::Copy(type.part(), type.list->at(const_cast<void*>(value.Address()), 0)))
                   : Value();
    if (type.kind == TypeKind::Enum) return type.EnumName(type.ReadInteger(value.Address()));
    if (type.kind < TypeKind::Record) return value;
    return Json::Write(Json::NodeOf(type, value.Address()), {.ascii = true});
}

// Endless numbers would spread through the scene.
void RefuseEndless(const Type& type, const void* at) {
    if (type.kind == TypeKind::Float) {
        // A size of 4 bytes means float; any other is read as double. Infinity and NaN are both
        // refused.
        const double number = type.size == 4 ? *static_cast<const float*>(at) : *static_cast<const double*>(at);
        if (!std::isfinite(number)) throw Error("the number is not finite");
    }
    if (type.kind != TypeKind::Record) return;
    // Records are searched to any depth. A field may belong to a base class, so the address is
    // first converted to the class that owns it. Shared fields are left out, as they lead to other
    // objects.
    for (const Field* field : type.AllFields())
        if (!field->shared) RefuseEndless(field->type(), field->At(type.As(const_cast<void*>(at), *field->owner)));
}

// Undoes ToTravel for a type that is already unwrapped. No value stays no value, which is how an
// optional member is emptied. The finished result is checked before it is returned, so a refused
// number never reaches the component.
Value FromTravel(const Value& value, const Type& type) {
    Value result = value.IsNone() ? Value() : Value::New(type);
    if (value.IsNone()) return result;
    if (type.kind < TypeKind::Record)
        result = value.To(type);
    else
        Json::ReadInto(Json::Parse(value.As<std::string>()), type, result.Address());
    RefuseEndless(type, result.Address());
    return result;
}
} // namespace

Value Util::GetTypeByName(const std::string& szTypeName) {
    const Type* type = Type::Find(szTypeName);
    return type ? Value(type) : Value();
}

bool Util::IsAsset(const std::string& szTypeName) {
    const Type* type = Type::Find(szTypeName);
    // Components are objects too and have to be excluded. An unknown name gives false.
    return type && type->Is(TypeOf<Object>()) && !type->Is(TypeOf<Component>());
}

bool ComponentExtension::ContainProperty(const ComponentRef& component, std::string_view propertyName) {
    // Only properties count: a field of that name gives false here and an empty value from
    // GetValue.
    return FindMember(component, propertyName).property;
}

Value ComponentExtension::GetValue(const ComponentRef& component, std::string_view propertyName) {
    const MemberInfo member = FindMember(component, propertyName);
    return member.property && member.Readable() ? GetMember(*component, propertyName) : Value();
}

// Unlike GetValue, this takes fields as well. An unknown or read-only member is passed over
// without an error.
void ComponentExtension::SetValue(const ComponentRef& component, std::string_view propertyName, const Value& value) {
    const MemberInfo member = FindMember(component, propertyName);
    if (member && member.Writable()) SetMember(*component, propertyName, value);
}

std::vector<PropertyObj> ComponentExtension::GetPropertys(const ComponentRef& component) {
    std::vector<PropertyObj> propertys;
    // The list lives outside the guarded block, so if reading one member throws, those gathered
    // before it are still returned.
    Log::Guard("the members of a component", [&] {
        for (const MemberInfo& member : component->DynamicType().AllMembers())
            if (IsShown(member))
                propertys.push_back({.m_szTypeName = PlainTypeOf(member).FullName(),
                                     .m_szValueName = std::string(member.Name()),
                                     .m_value = ToTravel(GetMember(*component, member.Name())),
                                     .m_nComponentID = component->InstanceId()});
    });
    return propertys;
}

// The member's own type counts, not the one that the record names.
void ComponentExtension::SetPropertys(const ComponentRef& component, const std::vector<PropertyObj>& propertys) {
    for (const PropertyObj& property : propertys) {
        // Asked again in each round, because setting a member may run code that destroys the
        // component.
        if (!component) return;
        const MemberInfo member = FindMember(component, property.m_szValueName);
        if (!member || property.m_szValueName == "name") continue;

        const Type& type = PlainTypeOf(member);
        // A differing type name is accepted as long as it is known here, and the value is then
        // converted to the member's type. Only an unknown name skips the property.
        if (property.m_szTypeName != type.FullName() && !Type::Find(property.m_szTypeName)) {
            Log::Warning(Text::Format("GetTypeByName({0}) is null", property.m_szTypeName));
            continue;
        }
        // Each property has its own try block, so one that can't be converted is logged and the
        // ones after it are still set.
        try {
            if (!CanTravel(member)) throw Error("it can't be changed from outside");
            SetValue(component, property.m_szValueName, FromTravel(property.m_value, type));
        } catch (const std::exception& error) {
            Log::Info(error.what());
            Log::LogAlways(Text::Format("Set Component:{0} property:{1} Failed, Type:{2}",
                                        component ? component->Object()->Name() : "", property.m_szValueName,
                                        type.FullName()));
        }
    }
}
} // namespace RemoteDebugger
