/*
 * Turns JSON trees into described C++ values and back, following their Type. ReadInto and NodeOf
 * are the two entrances: each first asks FormOf for a class's own form, then switches on the kind
 * of type, and the helpers for records, lists and maps call them again for the parts. Reading
 * overwrites a value that already exists, so an error halfway can leave it partly read. The
 * nesting depth of writing, the innermost References and the current AuthoredValue are kept per
 * thread.
 */
#include "engine/text/Json.h"
#include "engine/text/Text.h"
#include "engine/text/TypedValue.h"
#include "engine/time/Date.h"
#include <typeindex>
#include <unordered_map>

// JSON of described classes.
namespace Engine::Json {
namespace {
using TypeKind = Engine::Kind;

// Built at its first use, because InForm calls SetForm while the program loads, when a plain
// global might not be constructed yet.
std::unordered_map<std::type_index, const Form*>& Forms() {
    static std::unordered_map<std::type_index, const Form*> forms;
    return forms;
}

const Form* FormOf(const Type& type) {
    static const Form date{
        [](const Type&, const void* value, LeaveOut) { return Node(Text::IsoDate(*static_cast<const Date*>(value))); },
        [](const Node& node, const Type&, void* value) {
            auto read = Text::TryReadIsoDate(node.As<std::string>());
            if (!read) read = Text::TryReadDate(node.As<std::string>());
            if (!read) throw Error("the text is no date");
            *static_cast<Date*>(value) = *read;
        }};
    if (type.kind != TypeKind::Record && type.kind != TypeKind::Map && type.kind != TypeKind::Enum) return nullptr;
    if (*type.info == typeid(Date)) return &date;
    const auto found = Forms().find(*type.info);
    return found == Forms().end() ? nullptr : found->second;
}

// Errors name the way to the value: "girls: 3: hp: the JSON value is …".
template <class Function>
void Within(std::string_view name, Function&& read) {
    // Each level puts its own name in front while the error travels outward, so a bad second item
    // of the second list in "lists" is told as "lists: 1: 1: …".
    try {
        read();
    } catch (const Error& error) {
        throw Error(std::string(name) + ": " + error.what());
    }
}

void ReadInteger(const Node& node, const Type& type, void* value) {
    if (type.isSigned) {
        const auto whole = node.As<std::int64_t>();
        type.WriteInteger(value, whole);
        // Reading the number back shows whether it was cut off: 300 stored in one signed byte
        // comes back as 44.
        if (type.ReadInteger(value) != whole) node.RaiseUnfit();
    } else {
        const auto whole = node.As<std::uint64_t>();
        // For one byte, 256 >> 8 leaves 1 and is refused, while 255 >> 8 leaves 0. Eight bytes
        // must skip the test, since shifting a 64-bit number by 64 is undefined.
        if (type.size < 8 && whole >> (type.size * 8)) node.RaiseUnfit();
        type.WriteInteger(value, static_cast<std::int64_t>(whole));
    }
}

// Returns ": Hard, Soft", or nothing if there are too many to read.
std::string NamesOf(const Type& type) {
    constexpr std::size_t MaxNames = 20;
    std::vector<std::string> names;
    for (const Enumerator& one : type.enumerators) names.emplace_back(one.name);
    return names.empty() || names.size() > MaxNames ? "" : ": " + Text::Join(names, ", ");
}

void ReadEnum(const Node& node, const Type& type, void* value) {
    if (!node.Is(Kind::Text)) return ReadInteger(node, type, value);
    const auto named = type.EnumValue(node.As<std::string>());
    if (!named) throw Error("\"" + node.As<std::string>() + "\" is no name of " + type.FullName() + NamesOf(type));
    type.WriteInteger(value, *named);
}

void ReadRecord(const Node& node, const Type& type, void* object) {
    // The short form has one item for each field of this class itself, in their order; a list of
    // any other length fails below as no object.
    if (node.Is(Kind::List) && node.Size() == type.fields.size()) {
        for (std::size_t i = 0; i < node.Size(); ++i)
            Within(type.fields[i].name, [&] { ReadInto(node[i], type.fields[i].type(), type.fields[i].At(object)); });
        return;
    }
    if (!node.Is(Kind::Object)) node.RaiseUnfit();
    // Inherited fields stand in the same JSON object as the class's own, so each base searches the
    // same node, with the address moved to where that base lies.
    for (const Base& base : type.bases)
        if (!base.type().fields.empty() || !base.type().bases.empty())
            ReadRecord(node, base.type(), static_cast<char*>(object) + base.offset);
    for (const Field& field : type.fields) {
        if (!IsStored(field)) continue;
        // Only an absent member is passed over. A null goes on to ReadInto, which renews a text or
        // list but raises an error for a number.
        if (const Node& member = node[field.name]; !member.Is(Kind::Absent))
            Within(field.name, [&] { ReadInto(member, field.type(), field.At(object)); });
    }
}

void ReadList(const Node& node, const Type& type, void* list) {
    if (!node.Is(Kind::List)) node.RaiseUnfit();
    const ListAccess& access = *type.list;
    const Type& element = access.element();
    access.clear(list);
    // A fixed list can't grow, so its size is the limit: three items for an array of two are an
    // error. With fewer, the remaining elements stay as clear left them.
    if (access.fixed && node.Size() > access.size(list)) throw Error("the list is too long");
    for (std::size_t i = 0; i < node.Size(); ++i)
        Within(Text::Of(i), [&] {
            if (access.fixed) return ReadInto(node[i], element, access.at(list, i));
            Temporary item(element);
            ReadInto(node[i], element, item.At());
            access.add(list, item.At());
        });
}

// A map's key from its name in the object.
Node KeyNode(const std::string& name, const Type& key) {
    if (key.kind != TypeKind::Integer) return name;
    // "-5" and ordinary numbers succeed here; a name above the signed range, such as
    // "18446744073709551615", needs the second attempt.
    if (const auto whole = Text::ReadSigned(name, 64)) return *whole;
    if (const auto whole = Text::ReadUnsigned(name, 64)) return *whole;
    throw Error("the name is no whole number");
}

void ReadMap(const Node& node, const Type& type, void* map) {
    if (!node.Is(Kind::Object)) node.RaiseUnfit();
    type.map->clear(map);
    for (const auto& [name, member] : node.Fields())
        Within(name, [&, &n = name, &m = member] {
            // The key has to be complete before insert can place it. The value is then read
            // straight into the slot that insert returns.
            Temporary key(type.map->key());
            ReadInto(KeyNode(n, type.map->key()), type.map->key(), key.At());
            ReadInto(m, type.map->value(), type.map->insert(map, key.At()));
        });
}

Value AnyValue(const Node& node) {
    switch (node.Kind()) {
    case Kind::Bool:
        return node.As<bool>();
    case Kind::Integer:
        if (const auto whole = node.Try<std::int64_t>()) return *whole;
        return node.As<std::uint64_t>();
    case Kind::Fraction:
        return node.As<double>();
    case Kind::Text:
        return node.As<std::string>();
    case Kind::List: {
        std::vector<Value> list;
        for (const Node& item : node.Items()) list.push_back(AnyValue(item));
        return list;
    }
    case Kind::Object: {
        OrderedMap<std::string, Value> map;
        for (const auto& [name, member] : node.Fields()) map[name] = AnyValue(member);
        return map;
    }
    default:
        return nullptr;
    }
}

bool IsDefault(const Type& type, const void* value) {
    // A type that can't be compared or constructed never counts as default. The comparison is with
    // a new value of the field's type, not with the class's initializer: an int that a class
    // starts at 7 is still written.
    if (!type.equal || !type.construct) return false;
    Temporary fresh(type);
    return type.equal(fresh.At(), value);
}

Node RecordNode(const Type& type, const void* object, LeaveOut leaveOut) {
    Node node = Node::Object();
    for (const Field* field : type.AllFields()) {
        if (!IsStored(*field)) continue;
        const void* value = field->At(type.As(const_cast<void*>(object), *field->owner));
        if (leaveOut == LeaveOut::Defaults && IsDefault(field->type(), value)) continue;
        Node member = NodeOf(field->type(), value, leaveOut);
        // A null member is false, so both Nulls and Defaults drop it here. Only fields are dropped
        // this way; nulls in lists and maps are kept.
        if (leaveOut == LeaveOut::Nothing || member) node.Set(field->name, std::move(member));
    }
    return node;
}

Node MapNode(const Type& type, const void* map, LeaveOut leaveOut) {
    Node node = Node::Object();
    ForEachEntry(*type.map, map, [&](const void* key, const void* value) {
        const Node name = NodeOf(type.map->key(), key);
        // Names have to be text, so another key is written as JSON first: the integer -5 becomes
        // "-5", which KeyNode turns back.
        node.Set(name.Is(Kind::Text) ? name.As<std::string>() : Write(name),
                 NodeOf(type.map->value(), value, leaveOut));
    });
    return node;
}

Node ListNode(const Type& type, const void* list, LeaveOut leaveOut) {
    Node node = Node::List();
    const std::size_t size = type.list->size(list);
    for (std::size_t i = 0; i < size; ++i)
        node.Add(NodeOf(type.list->element(), type.list->at(const_cast<void*>(list), i), leaveOut));
    return node;
}

thread_local int depth = 0; // objects can hold each other in circles

struct Deeper {
    Deeper() {
        // A constructor that throws gets no destructor call, so the count has to be taken back
        // here. Each NodeOf call counts: a shared pointer and the object behind it take two
        // levels.
        if (++depth > 500) {
            --depth;
            throw Error("nested too deeply; do the objects hold each other?");
        }
    }

    ~Deeper() { --depth; }
};
} // namespace

// Keeps only the form's address, so the form has to outlive its use. An earlier form for the same
// type stays, and the result is then false.
bool SetForm(const std::type_info& type, const Form& form) { return Forms().emplace(type, &form).second; }

static Node WriteKeysAndValues(const Type& type, const void* map, LeaveOut leaveOut) {
    Node keys = Node::List(), values = Node::List(), node = Node::Object();
    ForEachEntry(*type.map, map, [&](const void* key, const void* value) {
        keys.Add(NodeOf(type.map->key(), key, leaveOut));
        values.Add(NodeOf(type.map->value(), value, leaveOut));
    });
    if (keys.Size() || leaveOut != LeaveOut::Defaults) node.Set("Count", keys.Size());
    node.Set("Keys", std::move(keys));
    node.Set("Values", std::move(values));
    return node;
}

static void ReadKeysAndValues(const Node& node, const Type& type, void* map) {
    type.map->clear(map);
    const Node &keys = node["Keys"], &values = node["Values"];
    // Keys and values are matched by position, and "Count" isn't consulted. A key without a value
    // at its index keeps what insert made.
    for (std::size_t i = 0; i < keys.Size(); ++i) {
        Temporary key(type.map->key());
        ReadInto(keys[i], type.map->key(), key.At());
        void* value = type.map->insert(map, key.At());
        if (i < values.Size()) Within(Text::Of(i), [&] { ReadInto(values[i], type.map->value(), value); });
    }
}

const Form KeysAndValues{WriteKeysAndValues, ReadKeysAndValues};

static thread_local References* references = nullptr; // patches are unpacked while prefabs load

// Hides the one before it on this thread until destroyed, so they have to end in the reverse order
// of their making.
References::References(Find f) : find(std::move(f)), outer(std::exchange(references, this)) {}

References::~References() { references = outer; }

// The reading of one authored value, which has References. A member that no field takes is told at the end, when all
// others have been read.
struct AuthoredValue {
    const References* const readWith = references;
    AuthoredValue* const outer = std::exchange(current, this); // of an asset that names the one being read
    std::optional<std::string> unknownMember;

    AuthoredValue() = default;
    AuthoredValue(const AuthoredValue&) = delete;

    ~AuthoredValue() { current = outer; }

    static inline thread_local AuthoredValue* current = nullptr;
};

// Needs a current AuthoredValue, which ReadInto sets up whenever there are References. A later
// unknown name replaces an earlier one, so the error tells the last.
static void NoteUnknownMembers(const Node& node, const Type& type) {
    constexpr std::string_view className = "type";
    for (const auto& [name, member] : node.Fields())
        if (const Field* field = type.FindField(name); name != className && (!field || !IsStored(*field)))
            AuthoredValue::current->unknownMember = name;
}

void ReadInto(const Node& node, const Type& type, void* value) {
    const AuthoredValue* reading = AuthoredValue::current;
    // The first call under a References opens the AuthoredValue and calls itself; the inner call
    // finds readWith equal and goes on below. A lookup that reads with References of its own gets
    // its own AuthoredValue.
    if (references && (!reading || reading->readWith != references)) {
        AuthoredValue whole;
        ReadInto(node, type, value);
        if (!whole.unknownMember) return;
        throw Error("there is no field \"" + *whole.unknownMember + "\"");
    }

    // A null or absent node skips the form, so a form's read needn't handle it.
    if (const Form* form = FormOf(type); form && node) return form->read(node, type, value);
    // These kinds come before the test for null, so null is an error for numbers, flags and enums,
    // while AnyValue accepts it.
    switch (type.kind) {
    case TypeKind::Bool:
        *static_cast<bool*>(value) = node.As<bool>();
        return;
    case TypeKind::Integer:
        return ReadInteger(node, type, value);
    case TypeKind::Enum:
        return ReadEnum(node, type, value);
    case TypeKind::Float:
        if (type.size == 4)
            *static_cast<float*>(value) = node.As<float>();
        else
            *static_cast<double*>(value) = node.As<double>();
        return;
    case TypeKind::Any:
        *static_cast<Value*>(value) = AnyValue(node);
        return;
    default:
        break;
    }
    if (node.Is(Kind::Null)) return SetNew(type, value);
    switch (type.kind) {
    case TypeKind::Text:
        *static_cast<std::string*>(value) = node.As<std::string>();
        return;
    case TypeKind::Reference:
        if (!references) throw Error("nothing can be referred to here");
        *static_cast<Ref<Object>*>(value) = references->find(node.As<std::string>(), type.part());
        return;
    case TypeKind::Record:
        // Noted here and not in ReadRecord, which calls itself for each base with the same node
        // and would take the derived class's fields for unknown ones.
        if (references) NoteUnknownMembers(node, type);
        return ReadRecord(node, type, value);
    case TypeKind::List:
        return ReadList(node, type, value);
    case TypeKind::Map:
        return ReadMap(node, type, value);
    case TypeKind::Optional: {
        // Read apart and added once complete, so a failed read leaves the optional as it was.
        Temporary part(type.part());
        ReadInto(node, type.part(), part.At());
        return type.list->add(value, part.At());
    }
    case TypeKind::Shared: {
        // Makes the class the pointer is declared with, whatever was written: a Weapon behind a
        // pointer to Item comes back as an Item. The pointer changes only after the read has
        // succeeded.
        const std::shared_ptr<void> made = MakeShared(type.part());
        ReadInto(node, type.part(), made.get());
        *static_cast<std::shared_ptr<void>*>(value) = made; // every shared pointer has the same layout
        return;
    }
    default:
        throw Error("a value of type " + type.FullName() + " can't be read from JSON");
    }
}

Node NodeOf(const Type& type, const void* value, LeaveOut leaveOut) {
    const Deeper deeper;
    if (const Form* form = FormOf(type)) return form->write(type, value, leaveOut);
    switch (type.kind) {
    case TypeKind::Bool:
        return *static_cast<const bool*>(value);
    case TypeKind::Integer:
    case TypeKind::Enum:
        if (type.isSigned) return type.ReadInteger(value);
        return static_cast<std::uint64_t>(type.ReadInteger(value));
    case TypeKind::Float:
        return type.size == 4 ? Node(*static_cast<const float*>(value)) : Node(*static_cast<const double*>(value));
    case TypeKind::Text:
        return *static_cast<const std::string*>(value);
    case TypeKind::Record:
        return RecordNode(type, value, leaveOut);
    case TypeKind::List:
        return ListNode(type, value, leaveOut);
    case TypeKind::Map:
        return MapNode(type, value, leaveOut);
    case TypeKind::Optional:
        if (!type.list->size(value)) return nullptr;
        return NodeOf(type.part(), type.list->at(const_cast<void*>(value), 0), leaveOut);
    case TypeKind::Shared: {
        const void* object = static_cast<const std::shared_ptr<void>*>(value)->get();
        return object ? NodeOf(DerivedType(type.part(), object), object, leaveOut) : Node(nullptr);
    }
    case TypeKind::Any: {
        const auto& any = *static_cast<const Value*>(value);
        if (any.IsNone()) return nullptr;
        // Tested first, because HeldType would describe the SharedObject and not the object it
        // holds.
        if (const auto* shared = any.Get<SharedObject>()) return NodeOf(*shared->type, shared->object.get(), leaveOut);
        return NodeOf(*any.HeldType(), any.Address(), leaveOut);
    }
    default:
        return nullptr; // references to living things are no data
    }
}
} // namespace Engine::Json
