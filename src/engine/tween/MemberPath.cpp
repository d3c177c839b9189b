/*
 * Resolves a member's name once, then reads and writes that member as one to four numbers, or
 * writes it as text. The constructor leaves `type` null when the member can't be used; that makes
 * the path empty, and Read, Write and WriteText must not be called on it then. Load and Store move
 * the whole member: a field by assignment at its address, a property by invoking its getter or
 * setter with a OneValue, which stands for the argument or the result.
 */
#include "engine/tween/MemberPath.h"
#include "engine/reflect/Call.h"
#include "engine/reflect/PartOf.h"

namespace Engine {
namespace {
constexpr std::size_t Most = 32; // bytes of a value that can glide

bool IsNumber(const Type& type) {
    return type.kind == Kind::Float || type.kind == Kind::Integer || type.kind == Kind::Bool || type.kind == Kind::Enum;
}

double ReadNumber(const Type& type, const void* at) {
    if (type.kind == Kind::Bool) return *static_cast<const bool*>(at);
    if (type.kind != Kind::Float) return static_cast<double>(type.ReadInteger(at));
    return type.size == 4 ? *static_cast<const float*>(at) : *static_cast<const double*>(at);
}

void WriteNumber(const Type& type, void* at, double value) {
    // A glide passes through values in between: a bool is true only above 0.5, and the
    // whole-numbered kinds are rounded.
    if (type.kind == Kind::Bool)
        *static_cast<bool*>(at) = value > 0.5;
    else if (type.kind != Kind::Float)
        type.WriteInteger(at, Round<std::int64_t>(value));
    else if (type.size == 4)
        *static_cast<float*>(at) = static_cast<float>(value);
    else
        *static_cast<double*>(at) = value;
}

// A getter's or setter's call with one value, which stays where it is.
class OneValue final : public Call {
  public:
    // The memory isn't owned and must hold a value of type `t` for as long as the call lasts. A
    // getter's Return writes into it, and a setter fetches its argument from it. There is just one
    // value, so the index is ignored throughout.
    OneValue(const Type& t, void* a) : type(t), at(a) {}

    bool Bool(int) override { return ReadNumber(type, at) != 0; }

    std::int64_t Integer(int) override { return type.ReadInteger(at); }

    double Number(int) override { return ReadNumber(type, at); }

    std::string_view Text(int) override { return *static_cast<std::string*>(at); }

    void Read(int, const Type&, void* into) override { type.assign(into, at); }

    void* Itself(int, const Type&) override { return at; }

    void Return(bool value) override { WriteNumber(type, at, value); }

    void Return(std::int64_t value) override { type.WriteInteger(at, value); }

    void Return(double value, bool) override { WriteNumber(type, at, value); }

    void Return(std::string_view) override {}

    void Return(const Type&, void* value) override { type.assign(at, value); }

    void ReturnItself(const Type&, void* thing) override { type.assign(at, thing); }

  private:
    const Type& type;
    void* at;
};
} // namespace

MemberPath::MemberPath(const Type& owner, std::string_view path) {
    const auto dot = path.find('.');
    const MemberInfo member = owner.FindMember(path.substr(0, dot));
    // Both directions are required even for writing, since Write loads the record first when only
    // one part is meant.
    if (!member || !member.Readable() || !member.Writable()) return;
    property = member.property;
    field = member.field;
    const Type& whole = member.ValueType();
    const int count = static_cast<int>(whole.fields.size());
    bool fits = whole.kind == Kind::Text || IsNumber(whole);
    if (whole.kind == Kind::Record) { // of nothing but numbers
        std::size_t size = 0;
        fits = count >= 1 && count <= 4;
        for (const Field& one : whole.fields) fits &= IsNumber(one.type()), size += one.type().size;
        // The parts have to fill the record completely. One with padding or with members that
        // aren't described is refused, because Write builds the whole record from its numbers.
        // Four doubles take exactly the 32 bytes allowed.
        fits &= size == whole.size && size <= Most;
        end = count;
    }
    if (dot != path.npos) {
        while (begin < count && whole.fields[static_cast<std::size_t>(begin)].name != path.substr(dot + 1)) ++begin;
        // A name that isn't found leaves `begin` at `count`, and the path stays empty. If "a" is
        // the fourth field of "color", then "color.a" gives `begin` 3 and `end` 4.
        fits &= begin < count;
        end = begin + 1;
    }
    if (fits) type = &whole;
}

void MemberPath::Load(Object& object, void* into) const {
    if (field) return type->assign(into, field->At(PartOf(object, *field->owner)));
    OneValue call(*type, into);
    property->get->invoke(*property->get, PartOf(object, *property->owner), call);
}

TweenValue MemberPath::Read(Object& object) const {
    // Zeroed and aligned for the numbers and records that the constructor accepts. It holds no
    // constructed string, so Read is for paths that aren't text.
    alignas(std::max_align_t) std::byte room[Most] = {};
    Load(object, room);
    if (type->kind != Kind::Record) return ReadNumber(*type, room);
    TweenValue value;
    for (int i = begin; i < end; ++i) {
        const Field& one = type->fields[static_cast<std::size_t>(i)];
        // The parts are packed from 0 on: "color.a" is field 3 of the record but part 0 of the
        // value. Write counts the same way.
        value.parts[static_cast<std::size_t>(i - begin)] = ReadNumber(one.type(), one.At(room));
    }
    return value;
}

void MemberPath::Write(Object& object, const TweenValue& value) const {
    alignas(std::max_align_t) std::byte room[Most] = {};
    if (type->kind != Kind::Record)
        WriteNumber(*type, room, value.parts[0]);
    else {
        // The record is stored as a whole, so the parts that aren't meant need their present
        // values first: for "color.a" all four are loaded and only the last is replaced. When
        // every part is meant, the getter isn't called.
        if (end - begin < static_cast<int>(type->fields.size())) Load(object, room);
        for (int i = begin; i < end; ++i) {
            const Field& one = type->fields[static_cast<std::size_t>(i)];
            WriteNumber(one.type(), one.At(room), value.parts[static_cast<std::size_t>(i - begin)]);
        }
    }
    Store(object, room);
}

bool MemberPath::IsText() const { return type && type->kind == Kind::Text; }

void MemberPath::WriteText(Object& object, const std::string& text) const {
    // The cast only suits the signature of Store, which hands the string on as the source of the
    // assignment or as the setter's argument. The path has to be one for which IsText is true.
    Store(object, const_cast<std::string*>(&text));
}

void MemberPath::Store(Object& object, void* value) const {
    if (field) return type->assign(field->At(PartOf(object, *field->owner)), value);
    OneValue call(*type, value);
    property->set->invoke(*property->set, PartOf(object, *property->owner), call);
}
} // namespace Engine
