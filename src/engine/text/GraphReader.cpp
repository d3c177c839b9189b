/*
 * Reads a binary graph of numbered objects into C++ objects, in two passes. Parser walks the
 * records once and keeps classes, arrays and texts under their numbers, with references left as
 * bare numbers. Builder then starts at the root and makes typed objects through reflection,
 * following the numbers. The split lets a reference stand before the object it names. Both passes
 * limit depth and amount, because a few bytes can describe a very large result, and both throw an
 * Error when the data doesn't fit.
 */
#include "engine/text/GraphRecords.h"
#include "engine/text/Json.h"
#include "engine/text/ObjectGraph.h"
#include "engine/text/Text.h"
#include "engine/text/TypedValue.h"
#include <unordered_map>

namespace Engine {
namespace Graph {
namespace {
// A plain value, or the number of an object.
struct Item {
    Json::Node value = nullptr;
    // 0 means that this is no reference. With a null value as well, the item is empty.
    std::int32_t object = 0;
};

struct MemberType {
    // The default stands for a whole record of any kind, as in untyped classes and in arrays of
    // objects or texts.
    Member kind = Member::Object;
    Primitive primitive = Primitive::None;
};

struct ClassLayout {
    std::string name;
    std::vector<std::string> members;
    std::vector<MemberType> types;
};

struct Thing {
    std::shared_ptr<const ClassLayout>
        layout; // null for arrays. Thousands may share one, so they don't copy its names.
    // The keys are views of the names in the layout, so the layout must live as long as they do
    // and must not change.
    OrderedMap<std::string_view, Item> members;
    std::vector<Item> items;
};

// Reads the records into things by number.
class Parser {
  public:
    explicit Parser(ByteSource& source) : in(source) {
        // The whole source is read in the constructor, so a finished Parser is ready for the
        // Builder. The two numbers after the root are an unused one and a fixed pair of 1 and 0.
        if (in.Read<std::uint8_t>() != static_cast<std::uint8_t>(Record::Header)) Fail("it has no header");
        root = in.Read<std::int32_t>();
        in.Read<std::int32_t>();
        if (in.Read<std::int32_t>() != 1 || in.Read<std::int32_t>() != 0) Fail("its version is unknown");
        while (!ended) ReadItem();
    }

    std::int32_t root = 0;
    std::unordered_map<std::int32_t, Thing> things;
    std::unordered_map<std::int32_t, std::string> texts;

  private:
    [[noreturn]] void Fail(std::string_view why) const {
        throw Error(Text::Format("The object graph can't be read: {0} (at byte {1})", why, in.Position()));
    }

    // Each entry takes a byte at least, runs of nulls aside.
    std::size_t Count() {
        const auto count = in.Read<std::int32_t>();
        // The comparison with the bytes left comes before anything is sized by the count.
        if (count < 0 || static_cast<std::size_t>(count) > in.Left()) Fail("a count is larger than the data");
        return static_cast<std::size_t>(count);
    }

    // Reads one record, and with it the records nested inside. Objects are stored under their
    // numbers and only a reference to them is returned, so the loop in the constructor can drop
    // the result.
    Item ReadItem() {
        auto record = static_cast<Record>(in.Read<std::uint8_t>());
        // ReadMembers and ReadItems raise the depth around their contents; without a limit, nested
        // records could use up the stack.
        if (depth > 200) Fail("nested too deeply");
        while (record == Record::Library) { // may stand before the record of a member
            in.Read<std::int32_t>();
            in.ReadText();
            // At the top level this is a record of its own. Inside an object the member's value is
            // still to come, so reading goes on.
            if (!depth) return {};
            record = static_cast<Record>(in.Read<std::uint8_t>());
        }
        switch (record) {
        case Record::ClassAgain: {
            const auto id = in.Read<std::int32_t>(), like = in.Read<std::int32_t>();
            const auto layout = layouts.find(like);
            if (layout == layouts.end()) Fail("a class refers to none before it");
            // The layout is stored under this object's number too, so later records may name
            // either. The copy on the right is made before layouts[id] can insert and so
            // invalidate the iterator.
            return ReadMembers(id, layouts[id] = std::shared_ptr(layout->second));
        }
        case Record::UntypedSystemClass:
        case Record::UntypedClass:
        case Record::SystemClass:
        case Record::Class:
            return ReadClass(record);
        case Record::Text: {
            const auto id = in.Read<std::int32_t>();
            // The text is returned where it first stands and kept for later references to its
            // number.
            const std::string& text = texts[id] = in.ReadText();
            return {text};
        }
        case Record::Array:
            return ReadArray();
        case Record::Primitive:
            return {ReadPrimitive(static_cast<Primitive>(in.Read<std::uint8_t>()))};
        case Record::Reference:
            // Not looked up here, since the object may come later or still be in the middle of
            // being read.
            return {nullptr, in.Read<std::int32_t>()};
        case Record::Null:
            return {};
        case Record::End:
            ended = true;
            return {};
        case Record::PrimitiveArray: {
            // Number and count are read into variables first, because the order in which arguments
            // are evaluated isn't fixed.
            const auto id = in.Read<std::int32_t>();
            const std::size_t count = Count();
            return ReadItems(id, count, {Member::Primitive, static_cast<Primitive>(in.Read<std::uint8_t>())});
        }
        case Record::ObjectArray:
        case Record::TextArray: {
            const auto id = in.Read<std::int32_t>();
            return ReadItems(id, Length(), {});
        }
        default:
            Fail("a record is of an unknown kind");
        }
    }

    // An array's length may exceed the data, since one record stands for many nulls.
    std::size_t Length() {
        const auto length = in.Read<std::int32_t>();
        // The limit is 1,048,576 entries.
        if (length < 0 || length > 1 << 20) Fail("an array is too long");
        return static_cast<std::size_t>(length);
    }

    MemberType ReadMemberDetail(Member kind) {
        // Names and library numbers are read only to move past them; just the primitive kind is
        // needed later.
        MemberType type{kind};
        if (kind == Member::Primitive || kind == Member::PrimitiveArray)
            type.primitive = static_cast<Primitive>(in.Read<std::uint8_t>());
        else if (kind == Member::SystemClass || kind == Member::Class)
            in.ReadText();
        if (kind == Member::Class) in.Read<std::int32_t>();
        return type;
    }

    Item ReadClass(Record record) {
        const auto id = in.Read<std::int32_t>();
        ClassLayout layout{in.ReadText(), {}, {}};
        const std::size_t count = Count();
        for (std::size_t i = 0; i < count; ++i) layout.members.push_back(in.ReadText());
        layout.types.resize(count);
        if (record == Record::Class || record == Record::SystemClass) {
            // The kinds of all members come first and the details of all of them after, so the two
            // loops can't be merged.
            for (MemberType& type : layout.types) type.kind = static_cast<Member>(in.Read<std::uint8_t>());
            for (MemberType& type : layout.types) type = ReadMemberDetail(type.kind);
        }
        // The number of the library, which system classes don't have.
        if (record == Record::Class || record == Record::UntypedClass) in.Read<std::int32_t>();
        return ReadMembers(id, layouts[id] = std::make_shared<ClassLayout>(std::move(layout)));
    }

    Item ReadMembers(std::int32_t id, std::shared_ptr<const ClassLayout> held) {
        // Stays valid after the move below, as the thing then owns the same layout.
        const ClassLayout& layout = *held;
        Thing thing{std::move(held), {}, {}};
        ++depth;
        // Members come in the order of the layout, without names of their own. If a name occurs
        // twice, the last value wins.
        for (std::size_t i = 0; i < layout.members.size(); ++i)
            thing.members.insert_or_assign(layout.members[i], ReadMember(layout.types[i]));
        --depth;
        things[id] = std::move(thing);
        return {nullptr, id};
    }

    Item ReadMember(MemberType type) {
        // A primitive of known kind has no record byte in front; everything else does.
        return type.kind == Member::Primitive ? Item{ReadPrimitive(type.primitive)} : ReadItem();
    }

    Item ReadArray() {
        const auto id = in.Read<std::int32_t>();
        const auto form = in.Read<std::uint8_t>(); // single, jagged, rectangular; then the same with lower bounds
        const auto rank = in.Read<std::int32_t>();
        if (rank != 1 || form > 4) Fail("an array has several dimensions");
        const std::size_t length = Length();
        // The lower bound is dropped, so entries count from 0 whatever it says.
        if (form > 2) in.Read<std::int32_t>();
        return ReadItems(id, length, ReadMemberDetail(static_cast<Member>(in.Read<std::uint8_t>())));
    }

    Item ReadItems(std::int32_t id, std::size_t length, MemberType type) {
        Thing thing;
        ++depth;
        // The list grows as entries arrive instead of being sized by the length, which the data
        // may not bear out.
        while (thing.items.size() < length) {
            std::size_t nulls = 0;
            // A primitive entry starts with its value, so taking a byte to look for a run of nulls
            // would eat part of it.
            if (type.kind != Member::Primitive) {
                const auto record = static_cast<Record>(in.Read<std::uint8_t>());
                if (record == Record::FewNulls)
                    nulls = in.Read<std::uint8_t>();
                else if (record == Record::ManyNulls)
                    nulls = Length();
                else
                    in.Seek(in.Position() - 1);
                // Checked before resizing: after 3 of 5 entries, a run may cover 2 at most.
                if (nulls > length - thing.items.size()) Fail("an array has too many entries");
                TakeNulls(nulls);
            }
            if (nulls)
                thing.items.resize(thing.items.size() + nulls);
            else
                thing.items.push_back(ReadMember(type));
        }
        --depth;
        things[id] = std::move(thing);
        return {nullptr, id};
    }

    void TakeNulls(std::size_t count) {
        if (count > nullsLeft) Fail("too many empty values");
        nullsLeft -= count;
    }

    Json::Node ReadPrimitive(Primitive type) {
        switch (type) {
        case Primitive::Bool:
            return in.Read<bool>();
        case Primitive::Byte:
            return in.Read<std::uint8_t>();
        case Primitive::SByte:
            return in.Read<std::int8_t>();
        case Primitive::Int16:
            return in.Read<std::int16_t>();
        case Primitive::UInt16:
            return in.Read<std::uint16_t>();
        case Primitive::Int32:
            return in.Read<std::int32_t>();
        case Primitive::UInt32:
            return in.Read<std::uint32_t>();
        case Primitive::TimeSpan:
        case Primitive::DateTime:
        // Times and spans stay raw 64-bit numbers here; the field's type decides later what
        // becomes of them.
        case Primitive::Int64:
            return in.Read<std::int64_t>();
        case Primitive::UInt64:
            return in.Read<std::uint64_t>();
        case Primitive::Single:
            return in.Read<float>();
        case Primitive::Double:
            return in.Read<double>();
        case Primitive::Decimal:
        case Primitive::Text:
            return in.ReadText();
        case Primitive::Null: // takes no byte
            TakeNulls(1);
            return nullptr;
        default:
            Fail("a value is of an unknown kind");
        }
    }

    ByteSource& in;
    std::unordered_map<std::int32_t, std::shared_ptr<const ClassLayout>> layouts;
    std::size_t nullsLeft = 1 << 18; // a few bytes can ask for many
    int depth = 0;
    bool ended = false;
};

// Makes C++ objects of things.
class Builder {
  public:
    explicit Builder(const Parser& p) : parser(p) {}

    std::shared_ptr<void> Object(std::int32_t id, const Type& wanted) {
        // One object is made for each pair of number and wanted type, so pointers of the same type
        // to the same number share it.
        if (const auto known = made.find({id, &wanted}); known != made.end()) return known->second;
        const Thing& thing = At(id);
        const Type* type = &wanted;
        // For a record, the name in the data picks the type, so a derived class may stand where
        // its base is wanted. Other kinds are made as wanted.
        if (wanted.kind == Kind::Record) {
            const std::string name = thing.layout ? thing.layout->name : "list";
            type = Type::Find(name);
            if (!type || !type->Is(wanted))
                throw Error("The object graph holds a " + name + " where a " + wanted.FullName() + " belongs.");
        }
        const std::shared_ptr<void> whole = MakeShared(*type);
        // Shares ownership with the whole object but points to its wanted base part. Filling below
        // still uses the whole with its real type.
        const std::shared_ptr<void> object(whole, type->As(whole.get(), wanted));
        made[{id, &wanted}] = object; // first, since objects can refer to each other
        Fill(thing, *type, whole.get());
        return object;
    }

  private:
    const Thing& At(std::int32_t id) const {
        const auto found = parser.things.find(id);
        if (found == parser.things.end())
            throw Error(Text::Format("The object graph refers to {0}, which it doesn't hold.", id));
        return found->second;
    }

    // Lists and texts are copied wherever they are referred to, so a few bytes can ask for any amount.
    void Spend(std::size_t bytes) {
        // Compared before subtracting, since the unsigned budget would wrap around.
        if (bytes > budget) throw Error("The object graph holds too much.");
        budget -= bytes;
    }

    void Set(const Item& item, const Type& type, void* value) {
        // Charged for each value set, so a list reached through many references pays every time.
        Spend(type.size);
        if (!item.object) return item.value ? Json::ReadInto(item.value, type, value) : SetEmpty(type, value);
        // Texts have numbers of the same kind as objects but are kept apart, so they are looked
        // for first.
        if (const auto text = parser.texts.find(item.object); text != parser.texts.end()) {
            Spend(text->second.size());
            return Json::ReadInto(text->second, type, value);
        }
        switch (type.kind) {
        case Kind::Enum:
            // An enum arrives as an object whose number is in this one member.
            return Json::ReadInto(At(item.object).members.at("value__").value, type, value);
        // Here references to one object stay shared. The cases below fill the value in place and
        // so make a copy.
        case Kind::Shared:
            *static_cast<std::shared_ptr<void>*>(value) = Object(item.object, type.part());
            return;
        default:
            Fill(At(item.object), type, value);
        }
    }

    void SetEmpty(const Type& type, void* value) {
        if (type.kind == Kind::Record)
            for (const Field* field : type.AllFields()) {
                // Goes field by field, so fields that aren't stored keep the value they were
                // constructed with.
                if (IsStored(*field)) SetEmpty(field->type(), field->At(type.As(value, *field->owner)));
            }
        else
            SetNew(type, value);
    }

    void Fill(const Thing& thing, const Type& type, void* value) {
        // Objects held by value that contain themselves would recurse without end; only shared
        // ones are caught by the table in Object.
        if (++depth > 500) throw Error("The object graph is nested too deeply.");
        // Members absent from the data are skipped later and keep this empty value.
        SetEmpty(type, value);
        if (type.kind == Kind::Record)
            FillRecord(thing, type, value);
        else if (type.kind == Kind::List)
            FillList(thing, type, value);
        else if (type.kind == Kind::Map)
            FillMap(thing, type, value);
        else
            throw Error("The object graph holds an object where a " + type.FullName() + " belongs.");
        --depth;
    }

    void FillRecord(const Thing& thing, const Type& type, void* object) {
        for (const Field* field : type.AllFields()) {
            if (!IsStored(*field)) continue;
            const Item* member = thing.members.Find(field->name);
            if (!member) // a base's private field
                member = thing.members.Find(std::string(field->owner->Name()) + "+" + std::string(field->name));
            // As() moves to the base that declares the field, since its offset counts from there.
            if (member) Set(*member, field->type(), field->At(type.As(object, *field->owner)));
        }
    }

    void FillList(const Thing& thing, const Type& type, void* list) {
        // A list comes either as an object with an array and a size or as a bare array. The array
        // may be longer than the size: with 4 entries and a size of 3, the last is ignored.
        const Item* held = thing.members.Find("_items");
        const auto& items = held ? At(held->object).items : thing.items;
        const std::size_t size = held ? thing.members.at("_size").value.As<std::uint32_t>() : items.size();
        if (size > items.size()) throw Error("The object graph holds a list with fewer entries than its size.");
        for (std::size_t i = 0; i < size; ++i) {
            // Each entry is filled completely before it is added.
            Temporary item(type.list->element());
            Set(items[i], type.list->element(), item.At());
            type.list->add(list, item.At());
        }
    }

    void FillMap(const Thing& thing, const Type& type, void* map) {
        const Item* pairs = thing.members.Find("KeyValuePairs");
        if (!pairs || !pairs->object) return; // it never held an entry
        for (const Item& pair : At(pairs->object).items) {
            const Thing& entry = At(pair.object);
            Temporary key(type.map->key());
            // The key must be complete before the insert, which places the entry by it. The value
            // is then written straight into the map.
            Set(entry.members.at("key"), type.map->key(), key.At());
            Set(entry.members.at("value"), type.map->value(), type.map->insert(map, key.At()));
        }
    }

    // The standard library has no hash for pairs.
    struct Hash {
        std::size_t operator()(const std::pair<std::int32_t, const Type*>& key) const {
            return std::hash<const Type*>()(key.second) * 31 + static_cast<std::size_t>(key.first);
        }
    };

    const Parser& parser;
    // 268,435,456 bytes for the whole graph.
    std::size_t budget = std::size_t(256) << 20;
    std::unordered_map<std::pair<std::int32_t, const Type*>, std::shared_ptr<void>, Hash> made;
    int depth = 0;
};
} // namespace
} // namespace Graph

std::shared_ptr<void> ReadGraph(ByteSource& from, const Type& type) {
    const Graph::Parser parser(from);
    // The parser is declared first because the builder only refers to it. The root must be a class
    // or an array, as Object doesn't look among the texts.
    return Graph::Builder(parser).Object(parser.root, type);
}
} // namespace Engine
