#include "engine/containers/OrderedMap.h"
#include "engine/text/GraphRecords.h"
#include "engine/text/ObjectGraph.h"
#include "engine/text/Text.h"
#include "engine/text/TypedValue.h"
#include <deque>

namespace Engine {
namespace Graph {
namespace {
// The format's base library, which needs no library record, and ours.
constexpr std::string_view BaseLibrary = "mscorlib, Version=4.0.0.0, Culture=neutral, PublicKeyToken=b77a5c561934e089";
constexpr std::string_view OwnLibrary = "Game, Version=0.0.0.0, Culture=neutral, PublicKeyToken=null";
constexpr std::int32_t OwnLibraryId = 2;

const Type& Plain(const Type& type) { return type.kind == Kind::Shared ? type.part() : type; }

bool IsOwn(const Type& type) { return type.kind == Kind::Record || type.kind == Kind::Enum; }

Primitive PrimitiveOf(const Type& type) {
    constexpr Primitive whole[] = {Primitive::Byte,  Primitive::UInt16, Primitive::UInt32, Primitive::UInt64,
                                   Primitive::SByte, Primitive::Int16,  Primitive::Int32,  Primitive::Int64};
    if (type.kind == Kind::Bool) return Primitive::Bool;
    if (type.kind == Kind::Float) return type.size == 4 ? Primitive::Single : Primitive::Double;
    if (type.kind != Kind::Integer) return Primitive::None;
    return whole[(type.isSigned ? 4 : 0) + (type.size == 8 ? 3 : type.size / 2)];
}

std::string NameOf(const Type& type);

std::string NameWithLibrary(const Type& type) {
    return NameOf(type) + ", " + std::string(IsOwn(Plain(type)) ? OwnLibrary : BaseLibrary);
}

std::string MapName(std::string_view kind, const Type& map) {
    return Text::Format("System.Collections.Generic.{0}`2[[{1}],[{2}]]", kind, NameWithLibrary(map.map->key()),
                        NameWithLibrary(map.map->value()));
}

std::string NameOf(const Type& wrapped) {
    constexpr std::string_view primitives[] = {"",         "Boolean",  "Byte",   "Char",   "",      "Decimal",
                                               "Double",   "Int16",    "Int32",  "Int64",  "SByte", "Single",
                                               "TimeSpan", "DateTime", "UInt16", "UInt32", "UInt64"};
    const Type& type = Plain(wrapped);
    switch (type.kind) {
    case Kind::Text:
        return "System.String";
    case Kind::List:
        return "System.Collections.Generic.List`1[[" + NameWithLibrary(type.list->element()) + "]]";
    case Kind::Map:
        return MapName("Dictionary", type);
    case Kind::Record:
        return type.FullName();
    case Kind::Enum: {
        std::string name = type.FullName();
        const std::size_t dot = name.rfind('.');
        if (dot != name.npos && Type::Find(name.substr(0, dot))) name[dot] = '+'; // nested in a class
        return name;
    }
    default:
        break;
    }
    const Primitive primitive = PrimitiveOf(type);
    if (primitive == Primitive::None) throw Error("An object graph can't hold a " + type.FullName() + ".");
    return "System." + std::string(primitives[static_cast<std::size_t>(primitive)]);
}

class Writer {
  public:
    Writer(ByteStream& stream, const Type& type, const void* object) : out(stream) {
        Put(Record::Header);
        for (const std::int32_t value : {1, -1, 1, 0}) out.Write<std::int32_t>(value);
        Put(Record::Library);
        out.Write<std::int32_t>(OwnLibraryId);
        out.WriteText(OwnLibrary);
        ids[{object, &type, false}] = 1;
        waiting.push_back({1, &type, object, false});
        for (; !waiting.empty(); waiting.pop_front()) WriteThing(waiting.front());
        Put(Record::End);
    }

  private:
    // What is referred to follows behind, as a thing of its own.
    struct Thing {
        std::int32_t id;
        const Type* type;
        const void* object;
        bool entries; // of the list or map, as an array
    };

    struct Part {
        std::string name;
        const Type* type; // null for the array of a list or map, `owner`, and for the keys' comparer
        const void* value;
        const Type* owner = nullptr;
    };

    void Put(auto code) { out.Write<std::uint8_t>(static_cast<std::uint8_t>(code)); }

    void Refer(const Type& type, const void* object, bool entries = false) {
        std::int32_t& id = ids[{object, &type, entries}];
        if (!id) waiting.push_back({id = nextId++, &type, object, entries});
        Put(Record::Reference);
        out.Write<std::int32_t>(id);
    }

    // Starts an object's record. The members' types are written when the class occurs first.
    bool StartClass(std::int32_t id, const std::string& name, bool own, std::span<const Part> parts) {
        std::int32_t& first = classes[name + Text::Of(parts.size())]; // an empty map has fewer members
        if (first) {
            Put(Record::ClassAgain);
            out.Write<std::int32_t>(id);
            out.Write<std::int32_t>(first);
            return false;
        }
        first = id;
        Put(own ? Record::Class : Record::SystemClass);
        out.Write<std::int32_t>(id);
        out.WriteText(name);
        out.Write<std::int32_t>(static_cast<std::int32_t>(parts.size()));
        for (const Part& part : parts) out.WriteText(part.name);
        for (const Part& part : parts) Put(KindOf(part));
        for (const Part& part : parts) WriteDetail(part);
        if (own) out.Write<std::int32_t>(OwnLibraryId);
        return true;
    }

    static Member KindOf(const Part& part) {
        if (!part.type && part.owner->kind == Kind::List) {
            const Type& element = part.owner->list->element();
            return PrimitiveOf(element) != Primitive::None ? Member::PrimitiveArray
                   : element.kind == Kind::Text            ? Member::TextArray
                   : IsOwn(Plain(element))                 ? Member::Class
                                                           : Member::SystemClass;
        }
        if (!part.type) return Member::SystemClass;
        return PrimitiveOf(*part.type) != Primitive::None ? Member::Primitive
               : part.type->kind == Kind::Text            ? Member::Text
               : IsOwn(Plain(*part.type))                 ? Member::Class
                                                          : Member::SystemClass;
    }

    void WriteDetail(const Part& part) {
        const Member kind = KindOf(part);
        const bool array = !part.type && part.value;
        const Type* type = part.type                        ? part.type
                           : part.owner->kind == Kind::List ? &part.owner->list->element()
                                                            : nullptr;
        if (kind == Member::Primitive || kind == Member::PrimitiveArray)
            Put(PrimitiveOf(*type));
        else if (kind == Member::SystemClass || kind == Member::Class)
            out.WriteText((type    ? NameOf(*type)
                           : array ? MapName("KeyValuePair", *part.owner)
                                   : ComparerName(*part.owner)) +
                          (array ? "[]" : ""));
        if (kind == Member::Class) out.Write<std::int32_t>(OwnLibraryId);
    }

    static std::string ComparerName(const Type& map) {
        return "System.Collections.Generic.GenericEqualityComparer`1[[" + NameWithLibrary(map.map->key()) + "]]";
    }

    void WriteThing(const Thing thing) {
        const Type& type = *thing.type;
        if (type.kind == Kind::Record)
            WriteRecord(thing.id, type, thing.object);
        else if (type.kind == Kind::List)
            thing.entries ? WriteItems(thing) : WriteList(thing);
        else if (type.kind == Kind::Map)
            thing.entries ? WritePairs(thing) : WriteMap(thing);
        else
            throw Error("An object graph can't hold a " + type.FullName() + " by reference.");
    }

    void WriteRecord(std::int32_t id, const Type& type, const void* object) {
        std::vector<Part> parts;
        AddParts(parts, type, type, object);
        StartClass(id, NameOf(type), true, parts);
        for (const Part& part : parts) WriteValue(*part.type, part.value);
    }

    // Own fields come before the bases'.
    void AddParts(std::vector<Part>& parts, const Type& whole, const Type& type, const void* object) {
        for (const Field& field : type.fields) {
            if (!IsStored(field)) continue;
            const bool hidden = &type != &whole && (field.isPrivate || field.flags.hidden); // private in a base
            parts.push_back({(hidden ? std::string(type.Name()) + "+" : "") + std::string(field.name), &field.type(),
                             field.At(object)});
        }
        for (const Base& base : type.bases)
            AddParts(parts, whole, base.type(), static_cast<const char*>(object) + base.offset);
    }

    void WriteValue(const Type& type, const void* value) {
        if (PrimitiveOf(type) != Primitive::None) return out.WriteFrom(value, type.size);
        switch (type.kind) {
        case Kind::Text:
            Put(Record::Text);
            out.Write<std::int32_t>(nextId++);
            return out.WriteText(*static_cast<const std::string*>(value));
        case Kind::Enum: {
            const Part number{"value__", &TypeOf<std::int32_t>(), value};
            StartClass(nextId++, NameOf(type), true, {&number, 1});
            return out.Write<std::int32_t>(static_cast<std::int32_t>(type.ReadInteger(value)));
        }
        case Kind::Record:
            return WriteRecord(nextId++, type, value); // held by value
        case Kind::Shared: {
            const void* object = static_cast<const std::shared_ptr<void>*>(value)->get();
            return object ? Refer(DerivedType(type.part(), object), object) : Put(Record::Null);
        }
        default:
            Refer(type, value);
        }
    }

    void WriteList(const Thing& list) {
        const auto size = static_cast<std::int32_t>(list.type->list->size(list.object));
        const Type& number = TypeOf<std::int32_t>();
        const Part parts[] = {
            {"_items", nullptr, list.object, list.type}, {"_size", &number, &size}, {"_version", &number, &size}};
        StartClass(list.id, NameOf(*list.type), false, parts);
        Refer(*list.type, list.object, true);
        out.Write<std::int32_t>(size);
        out.Write<std::int32_t>(size);
    }

    void WriteItems(const Thing& list) {
        const ListAccess& access = *list.type->list;
        const Type& element = access.element();
        const std::size_t size = access.size(list.object);
        const Part part{"", nullptr, list.object, list.type};
        const Member kind = KindOf(part);
        Put(kind == Member::PrimitiveArray ? Record::PrimitiveArray
            : kind == Member::TextArray    ? Record::TextArray
                                           : Record::Array);
        out.Write<std::int32_t>(list.id);
        if (kind == Member::Class || kind == Member::SystemClass)
            StartArray(size, kind, NameOf(element));
        else
            out.Write<std::int32_t>(static_cast<std::int32_t>(size));
        if (kind == Member::PrimitiveArray) Put(PrimitiveOf(element));
        for (std::size_t i = 0; i < size; ++i) WriteValue(element, access.at(const_cast<void*>(list.object), i));
    }

    void StartArray(std::size_t size, Member kind, const std::string& element) {
        out.Write<std::uint8_t>(0); // of one dimension
        out.Write<std::int32_t>(1);
        out.Write<std::int32_t>(static_cast<std::int32_t>(size));
        Put(kind);
        out.WriteText(element);
        if (kind == Member::Class) out.Write<std::int32_t>(OwnLibraryId);
    }

    void WriteMap(const Thing& map) {
        const auto size = static_cast<std::int32_t>(map.type->map->size(map.object));
        const Type& number = TypeOf<std::int32_t>();
        std::vector<Part> parts = {{"Version", &number, &size},
                                   {"Comparer", nullptr, nullptr, map.type},
                                   {"HashSize", &number, &size},
                                   {"KeyValuePairs", nullptr, map.object, map.type}};
        if (!size) parts.pop_back();
        StartClass(map.id, NameOf(*map.type), false, parts);
        out.Write<std::int32_t>(size);
        StartClass(nextId++, ComparerName(*map.type), false, {});
        out.Write<std::int32_t>(size);
        if (size) Refer(*map.type, map.object, true);
    }

    void WritePairs(const Thing& map) {
        const MapAccess& access = *map.type->map;
        const std::string name = MapName("KeyValuePair", *map.type);
        Put(Record::Array);
        out.Write<std::int32_t>(map.id);
        StartArray(access.size(map.object), Member::SystemClass, name);
        ForEachEntry(access, map.object, [&](const void* key, const void* value) {
            const Part parts[] = {{"key", &access.key(), key}, {"value", &access.value(), value}};
            StartClass(nextId++, name, false, parts);
            for (const Part& part : parts) WriteValue(*part.type, part.value);
        });
    }

    struct Key {
        const void* object;
        const Type* type; // an object and its first field lie at one address
        bool entries;
        bool operator==(const Key&) const = default;

        std::size_t Hash() const {
            return std::hash<const void*>()(object) ^ std::hash<const void*>()(type) * 31 ^ entries;
        }
    };

    ByteStream& out;
    std::deque<Thing> waiting;
    OrderedMap<Key, std::int32_t> ids;
    OrderedMap<std::string, std::int32_t> classes;
    std::int32_t nextId = 3;
};
} // namespace
} // namespace Graph

void WriteGraph(ByteStream& to, const Type& type, const void* object) {
    Graph::Writer(to, DerivedType(type, object), object);
}
} // namespace Engine
