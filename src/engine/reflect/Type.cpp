/*
 * Holds the descriptions of C++ classes and finds them by name or by type_info. AddType stores a
 * type together with a describe function, which Complete runs once, when the class is first looked
 * up, followed by the class's extensions. Lookups by text call Explore first, which completes
 * whatever is registered and follows the members until no new types turn up. These functions share
 * one Registry, and a Type also caches answers such as its full name, so descriptions must be
 * finished before those answers are asked for.
 */
#include "engine/reflect/Type.h"
#include "engine/Error.h"
#include "engine/reflect/Alias.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"
#include <algorithm>
#include <charconv>
#include <cstring>
#include <cxxabi.h>
#include <map>
#include <typeindex>
#include <unordered_map>
#include <unordered_set>

namespace Engine {
template const Type& PlainType<bool>();
template const Type& PlainType<int>();
template const Type& PlainType<unsigned>();
template const Type& PlainType<std::int64_t>();
template const Type& PlainType<std::uint64_t>();
template const Type& PlainType<float>();
template const Type& PlainType<double>();
template const Type& PlainType<std::string>();
template const Type& PlainType<Value>();

namespace {
// The tables point at the same Type objects, so a type's address is its identity; As and Is
// compare addresses.
struct Registry {
    std::map<std::string, Type*, std::less<>> byName; // never freed: they end with the program
    std::map<std::string, const Type*, std::less<>> aliases;
    std::unordered_map<std::type_index, Type*> byClass;
    // The keys are views into the rawName of a stored type, so a rawName must not change once it
    // is registered.
    std::unordered_map<std::string_view, std::vector<const Type*>> byShortName;
    std::unordered_multimap<std::type_index, void (*)(Type&)> extensions;
    // Emptied by AddType and filled again by All(), in the order of byName.
    std::vector<const Type*> all;
    std::size_t explored = 0; // how many types there were when their members were last looked through
};

Registry& Known() {
    static Registry& registry = *new Registry; // values and objects may need it until the very end
    return registry;
}

// "Game::Timer" -> "Game.Timer", without anonymous namespaces
std::string Dotted(std::string_view name) {
    static constexpr std::string_view hidden = "(anonymous namespace)::";
    std::string text;
    for (std::size_t i = 0; i < name.size();) {
        // "Game::(anonymous namespace)::Timer" becomes "Game.Timer": the hidden part goes together
        // with its own colons, so no second dot appears.
        if (name.substr(i).starts_with(hidden)) {
            i += hidden.size();
        } else if (name.substr(i).starts_with("::")) {
            text += '.';
            i += 2;
        } else {
            text += name[i++];
        }
    }
    return text;
}

// Without a dot, rfind gives npos, and npos + 1 wraps round to 0, which keeps the whole name.
std::string_view Last(std::string_view dotted) { return dotted.substr(dotted.rfind('.') + 1); }

bool EqualInAnyCase(std::string_view a, std::string_view b) {
    // Folds only the letters A to Z, whatever the locale: 'A' is 65 and 'a' is 97.
    auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; };
    return std::ranges::equal(a, b, {}, lower, lower);
}
} // namespace

Type& AddType(Type type, std::string_view name, void (*describe)(Type&)) {
    Registry& known = Known();
    std::string raw = Dotted(name);
    while (known.byName.contains(raw)) raw += "'"; // two classes of one name, in the anonymous namespaces of two files
    Type& stored = *new Type(std::move(type));
    known.byName.emplace(raw, &stored);
    stored.rawName = std::move(raw);
    stored.describe = describe;
    known.byClass[*stored.info] = &stored;
    // Must come after rawName is set, since the key points into it. A type renamed to
    // "Game.Timer'" is listed under "Timer'", so it doesn't make the short name "Timer" ambiguous.
    known.byShortName[Last(stored.rawName)].push_back(&stored);
    known.all.clear();
    return stored;
}

// The class itself may be registered later, but the extension must be there before Complete runs
// for the class, as the list is read only then.
void AddExtension(const std::type_info& info, void (*describe)(Type&)) { Known().extensions.emplace(info, describe); }

// The first use of an alias wins; a second one changes nothing and returns false.
bool AddAlias(std::string_view name, const Type& type) { return Known().aliases.emplace(name, &type).second; }

void ThrowMissingArgument(int index) { throw Error("Argument " + std::to_string(index + 1) + " is missing."); }

std::string DemangledName(const std::type_info& info) {
    int status = 0;
    // The demangler allocates with malloc, hence free as the deleter. It returns null when it
    // fails, and then the raw name is used.
    std::unique_ptr<char, decltype(&std::free)> text(abi::__cxa_demangle(info.name(), nullptr, nullptr, &status),
                                                     &std::free);
    return Dotted(text ? text.get() : info.name());
}

// Worked out once and then kept. Lists and maps build their names from those of their elements,
// and a type with a part takes the name of that part.
const std::string& Type::FullName() const {
    if (!fullName.empty()) return fullName;
    if (kind == Kind::Text) return fullName = "string";
    if (kind == Kind::List) return fullName = list->element().FullName() + "[]";
    if (kind == Kind::Map) return fullName = "map of " + map->key().FullName() + " to " + map->value().FullName();
    if (part) return fullName = part().FullName();
    if (rawName.empty()) return fullName = DemangledName(*info);
    fullName = rawName;
    // Marks nesting in a class: if "Game.Girl" is registered, "Game.Girl.State" becomes
    // "Game.Girl+State", while the dot after the namespace "Game" stays. Both characters take one
    // place, so positions in rawName also fit fullName.
    for (auto dot = rawName.find('.'); dot != std::string::npos; dot = rawName.find('.', dot + 1))
        if (Known().byName.contains(rawName.substr(0, dot))) fullName[dot] = '+';
    return fullName;
}

std::string_view Type::Name() const {
    std::string_view name = FullName();
    return name.substr(name.find_last_of(".+") + 1);
}

// Cuts at the first '+' and then at the last dot: "Game.Girl+State" gives "Game.Girl" and then
// "Game". A name without a dot gives an empty view. The view points into the cached full name.
std::string_view Type::Namespace() const {
    std::string_view name = FullName();
    name = name.substr(0, name.find('+'));
    auto dot = name.rfind('.');
    return dot == std::string_view::npos ? std::string_view() : name.substr(0, dot);
}

// Searches the bases depth first and adds up their offsets: a base at 8 that has the wanted class
// at 16 gives object + 24. The object must not be null, because offsets are added unchecked and
// null means that the class wasn't found.
void* Type::As(void* object, const Type& wanted) const {
    if (this == &wanted) return object;
    for (const Base& base : bases)
        if (void* found = base.type().As(static_cast<char*>(object) + base.offset, wanted)) return found;
    return nullptr;
}

bool Type::IsFlat() const {
    // A negative value means not worked out yet; afterwards it is 0 or 1.
    if (flat < 0)
        flat = kind == Kind::Record && trivial &&
               std::ranges::all_of(bases, [](const Base& base) { return base.type().IsFlat(); }) &&
               std::ranges::all_of(fields, [](const Field& field) {
                   // Relies on the order in which Kind is declared: kinds up to Enum pass without
                   // a look inside. Shared fields don't matter here.
                   return field.shared || field.type().kind <= Kind::Enum || field.type().IsFlat();
               });
    return flat;
}

const Type& Type::Actual(const void* object) const {
    if (!dynamic || !object) return *this;
    const Type* derived = Find(dynamic(object));
    // The caller goes on using the same address, so the derived type is returned only if this
    // class lies at its very start. With this class at offset 8 in the derived one, or with a
    // derived class that isn't registered, the answer is this type.
    return derived && derived->As(const_cast<void*>(object), *this) == object ? *derived : *this;
}

bool Type::Is(const Type& wanted) const {
    return this == &wanted || std::ranges::any_of(bases, [&](const Base& base) { return base.type().Is(wanted); });
}

template <class Named>
static const Named* FindNamed(const Type& type, std::vector<Named> Type::*members, std::string_view name,
                              bool inherited = false) {
    // A type's own members come before those of its bases, so they hide inherited ones of the same
    // name. Private members are found only in the type where the search began.
    for (const Named& member : type.*members)
        if (member.name == name && !(inherited && member.isPrivate)) return &member;
    for (const Base& base : type.bases)
        if (auto* found = FindNamed(base.type(), members, name, true)) return found;
    return nullptr;
}

const Field* Type::FindField(std::string_view name) const { return FindNamed(*this, &Type::fields, name); }

const Property* Type::FindProperty(std::string_view name) const { return FindNamed(*this, &Type::properties, name); }

const Method* Type::FindMethod(std::string_view name) const { return FindNamed(*this, &Type::methods, name); }

const std::vector<const Field*>& Type::AllFields() const {
    // The pointers lead into the fields vectors of this type and its bases, so those must not grow
    // once this list is built.
    if (!allFields.empty()) return allFields;
    for (const Base& base : bases) {
        const auto& inherited = base.type().AllFields();
        allFields.insert(allFields.end(), inherited.begin(), inherited.end());
    }
    for (const Field& field : fields) allFields.push_back(&field);
    return allFields;
}

MemberInfo Type::FindMember(std::string_view name) const {
    // A property wins over a field of the same name. If there is neither, the result holds a null
    // field.
    if (const Property* property = FindProperty(name)) return {.property = property};
    return {.field = FindField(name)};
}

std::vector<MemberInfo> Type::AllMembers() const {
    std::vector<MemberInfo> all;
    auto add = [&](MemberInfo member) {
        // The first member of a name stays. Properties are added from the derived class towards
        // its bases, and before the fields, so an overriding property hides the inherited one and
        // also a field of that name.
        if (!member.Hidden() && !member.IsPrivate() &&
            std::ranges::find(all, member.Name(), &MemberInfo::Name) == all.end())
            all.push_back(member);
    };
    auto addProperties = [&](auto& self, const Type& type) -> void {
        // A property needs at least one of get and set; the getter, if there is one, decides
        // whether it is static.
        for (const Property& property : type.properties)
            if (!(property.get ? property.get : property.set)->isStatic) add({.property = &property});
        for (const Base& base : type.bases) self(self, base.type());
    };
    addProperties(addProperties, *this);
    for (const Field* field : AllFields())
        if (!field->shared) add({.field = field});
    return all;
}

bool Type::HasEnumValue(std::int64_t value) const {
    return std::ranges::find(enumerators, value, &Enumerator::value) != enumerators.end();
}

std::string Type::EnumName(std::int64_t value) const {
    for (const Enumerator& entry : enumerators)
        if (entry.value == value) return std::string(entry.name);
    // Values without a name of their own come out as digits, combinations too: with only 1 and 4
    // named, 5 gives "5".
    return std::to_string(value);
}

// Reads names or numbers separated by commas and joins their bits: "Read, 4" gives 5 if Read is 1.
// One unreadable piece makes the whole text fail. A number needn't belong to an enumerator.
std::optional<std::int64_t> Type::EnumValue(std::string_view text, bool anyCase) const {
    std::int64_t sum = 0;
    while (true) {
        auto comma = text.find(',');
        std::string_view name = text.substr(0, comma);
        while (name.starts_with(' ')) name.remove_prefix(1);
        while (name.ends_with(' ')) name.remove_suffix(1);
        auto entry = std::ranges::find_if(
            enumerators, [&](const Enumerator& e) { return anyCase ? EqualInAnyCase(e.name, name) : e.name == name; });
        std::int64_t number = 0;
        // A name is tried before a number. The number must fill the whole piece, so "4x" fails, as
        // do an empty piece and a number too large for 64 bits.
        if (entry != enumerators.end())
            number = entry->value;
        else if (auto end = std::from_chars(name.data(), name.data() + name.size(), number);
                 name.empty() || end.ec != std::errc() || end.ptr != name.data() + name.size())
            return std::nullopt;
        sum |= number;
        if (comma == std::string_view::npos) return sum;
        text.remove_prefix(comma + 1);
    }
}

// The size and sign pick the C++ type to read: the byte 0xFF gives -1 if signed and 255 if not. An
// unsigned 64-bit value above the signed maximum comes back negative, with its bits unchanged.
// Copying with memcpy lets the address be unaligned.
std::int64_t Type::ReadInteger(const void* at) const {
    auto read = [&]<class S, class U>(S, U) -> std::int64_t {
        if (isSigned) {
            S value;
            std::memcpy(&value, at, sizeof value);
            return value;
        }
        U value;
        std::memcpy(&value, at, sizeof value);
        return static_cast<std::int64_t>(value);
    };
    switch (size) {
    case 1:
        return read(std::int8_t(), std::uint8_t());
    case 2:
        return read(std::int16_t(), std::uint16_t());
    case 4:
        return read(std::int32_t(), std::uint32_t());
    default:
        return read(std::int64_t(), std::uint64_t());
    }
}

// Keeps only the lowest bytes, without a range check: 300 written to one byte becomes 44. The size
// must not exceed 8.
void Type::WriteInteger(void* at, std::int64_t value) const { std::memcpy(at, &value, size); } // little-endian

// Finds bool, the numbers and string, which need no description.
static const Type* FindPlain(std::string_view name) {
    static const std::array types{&TypeOf<bool>(),          &TypeOf<char>(),          &TypeOf<std::int8_t>(),
                                  &TypeOf<std::uint8_t>(),  &TypeOf<std::int16_t>(),  &TypeOf<std::uint16_t>(),
                                  &TypeOf<std::int32_t>(),  &TypeOf<std::uint32_t>(), &TypeOf<std::int64_t>(),
                                  &TypeOf<std::uint64_t>(), &TypeOf<float>(),         &TypeOf<double>(),
                                  &TypeOf<std::string>()};
    const auto found = std::ranges::find(types, name, &Type::FullName);
    return found == types.end() ? nullptr : *found;
}

// Takes only a full dotted name or an alias. Unlike Find, it accepts no '+' and tries neither the
// Engine namespace nor short names.
const Type* Type::FindExact(std::string_view name) {
    Explore();
    if (auto found = Known().byName.find(name); found != Known().byName.end()) return found->second;
    if (auto found = Known().aliases.find(name); found != Known().aliases.end()) return found->second;
    return nullptr;
}

const Type* Type::Find(std::string_view name) {
    Explore();
    std::string raw(name);
    // byName uses raw names, which have dots even between nested classes.
    std::ranges::replace(raw, '+', '.');
    if (auto found = Known().byName.find(raw); found != Known().byName.end()) return found->second;
    if (auto found = Known().byName.find("Engine." + raw); found != Known().byName.end()) return found->second;
    if (auto found = Known().aliases.find(raw); found != Known().aliases.end()) return found->second;
    auto found = Known().byShortName.find(raw);
    if (found == Known().byShortName.end()) return FindPlain(name);
    // A short name shared by several classes gives null, just like an unknown one. Resolve tells
    // the two cases apart.
    return found->second.size() == 1 ? found->second[0] : nullptr;
}

const Type& Type::Resolve(std::string_view name, const Type& base) {
    // The Engine class comes first, so another class of that name can't take its place. A match
    // that doesn't derive from base is passed over, and the search goes on.
    for (const std::string& fullName : {"Engine." + std::string(name), std::string(name)})
        if (const Type* type = Find(fullName); type && type->Is(base)) return *type;

    const Type* only = nullptr;
    // Find gives up on a shared short name, but here only classes derived from base count: of two
    // classes named "Timer", the one that fits is chosen. The calls to Find above have already
    // explored the types, so their bases are known.
    if (const auto alike = Known().byShortName.find(name); alike != Known().byShortName.end()) {
        for (const Type* type : alike->second) {
            if (!type->Is(base)) continue;
            if (only)
                throw Error(Text::Format("\"{0}\" is ambiguous: write \"{1}\" or \"{2}\".", name, only->FullName(),
                                         type->FullName()));
            only = type;
        }
    }
    if (!only) throw Error(Text::Format("There is no {0} class \"{1}\".", base.Name(), name));
    return *only;
}

[[noreturn]] static void RaiseUnregistered(const std::type_info& info) {
    throw Error("The class " + DemangledName(info) + " isn't registered: its source file needs a line REGISTER(…).");
}

void Type::Complete(Type* type, const std::type_info& info) {
    if (!type) RaiseUnregistered(info);
    // Cleared before the call, so that a describe function that looks up its own class gets the
    // unfinished type instead of calling itself without end. It also means that a description that
    // throws isn't tried again.
    const auto describe = std::exchange(type->describe, nullptr);
    if (!describe) return;

    describe(*type);
    const auto [first, last] = Known().extensions.equal_range(info);
    // Extensions run after describe, so they find the class's own members in place.
    for (auto extension = first; extension != last; ++extension) extension->second(*type);
}

const Type* Type::Find(const std::type_info& info) {
    // The map hashes whole names, and the same few classes are asked for again and again.
    static thread_local std::array<std::pair<const std::type_info*, const Type*>, 64> recent;
    // The address picks one of 64 slots, and the division drops low bits that alignment tends to
    // make equal: with an alignment of 16, address 4656 gives 291, and so slot 35. Classes that
    // share a slot just replace each other.
    auto& [last, type] = recent[reinterpret_cast<std::uintptr_t>(&info) / alignof(std::max_align_t) % recent.size()];
    if (last == &info) return type;
    auto found = Known().byClass.find(info);
    // A miss isn't remembered, so a class registered later will still be found.
    if (found == Known().byClass.end()) return nullptr;
    Complete(found->second, info);
    // Written only after Complete has succeeded. Describing a class can call Find for others,
    // which may use this same slot in the meantime.
    last = &info;
    return type = found->second;
}

const Type& Type::Of(const std::type_info& info) {
    if (const Type* known = Find(info)) return *known;
    RaiseUnregistered(info);
}

void Type::Explore() {
    Registry& known = Known();
    std::unordered_set<const Type*> seen;
    auto look = [&](auto& self, const Type& type) -> void {
        // The set ends cycles, such as a class with a field that leads back to itself.
        if (type.kind < Kind::Record || !seen.insert(&type).second) return;
        auto visit = [&](TypeOfPart next) {
            if (next) Log::Guard("the members of described classes", [&] { self(self, next()); });
        };
        auto visitMethod = [&](const Method& method) {
            visit(method.result);
            for (const Parameter& parameter : method.parameters) visit(parameter.type);
        };
        visit(type.part);
        if (type.list) visit(type.list->element);
        if (type.map) visit(type.map->key), visit(type.map->value);
        if (type.event) visit(type.event->listener);
        if (type.callback)
            for (const Parameter& parameter : type.callback->parameters) visit(parameter.type);
        for (const Field& field : type.fields) visit(field.type);
        for (const Property& property : type.properties) visit(property.type);
        for (const Method& method : type.methods) visitMethod(method);
        for (const Method& constructor : type.constructors) visitMethod(constructor);
    };
    // The count is taken before each pass, so types added during it cause another: if 40 names
    // grow to 43, a second pass follows. Once nothing is new, a call costs one comparison. Setting
    // it first also lets a nested call return at once unless names were added.
    while (known.explored != known.byName.size()) {
        known.explored = known.byName.size();
        // The types are gathered first, so that they are all described before their members are
        // followed. Names added meanwhile don't disturb the loop, since inserting into a std::map
        // keeps its iterators valid.
        std::vector<const Type*> types;
        for (auto& [name, type] : known.byName) {
            Complete(type, *type->info);
            types.push_back(type);
        }
        for (const Type* type : types) look(look, *type);
    }
}

// Sorted by raw name. The span holds only until another type is added, which empties the list
// behind it.
std::span<const Type* const> Type::All() {
    Explore();
    Registry& known = Known();
    if (known.all.empty())
        for (auto& [name, type] : known.byName) known.all.push_back(type);
    return known.all;
}
} // namespace Engine
