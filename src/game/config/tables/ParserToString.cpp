/*
 * Writes a value as the text of a cell, chosen by the kind of its type, and for vectors and
 * colours by the exact type. As and ListCell call each other, but As lets a list through only if
 * its elements are plain, so this goes one level deep. What finds no form ends at the throw.
 */
#include "game/config/tables/ParserToString.h"
#include "engine/Error.h"
#include "engine/math/Color.h"
#include "engine/math/Vec.h"
#include "engine/text/Text.h"
#include "game/config/tables/Parser.h"

namespace Game::ParserToString {
namespace {
using Engine::Kind;

template <class T>
const T* Get(const Engine::Type& type, const void* value) {
    // Compares addresses, so it relies on one Type object for each type.
    return &type == &Engine::TypeOf<T>() ? static_cast<const T*>(value) : nullptr;
}

std::string Bracketed(std::initializer_list<Engine::Text::Argument> numbers) {
    return "[" + Engine::Text::Join(numbers, ",") + "]";
}

std::string ListCell(const Engine::Type& type, const void* value) {
    const Engine::Type& element = type.list->element();
    const bool texts = element.kind == Kind::Text;
    // Texts are joined with "|" and get no brackets, which the parser would take as part of the
    // text. An empty list gives "" for texts and "[]" for numbers.
    std::string cell = texts ? "" : "[";
    for (std::size_t i = 0, count = type.list->size(value); i < count; ++i) {
        if (i > 0) cell += texts ? '|' : ',';
        cell += As(element, type.list->at(const_cast<void*>(value), i));
    }
    return texts ? cell : cell + "]";
}

// Lists of lists, of bools and of enumerations are not plain and are refused.
bool IsPlain(Kind kind) { return kind == Kind::Integer || kind == Kind::Float || kind == Kind::Text; }
} // namespace

std::string As(const Engine::Type& type, const void* value) {
    switch (type.kind) {
    case Kind::Text:
        return *static_cast<const std::string*>(value);
    case Kind::Bool:
        return *static_cast<const bool*>(value) ? "1" : "0";
    case Kind::Integer:
    case Kind::Enum: {
        const std::int64_t number = type.ReadInteger(value);
        // The number comes as a signed one: the largest 64-bit value arrives as -1, and the cast
        // turns it back into 18446744073709551615.
        return type.isSigned ? std::to_string(number) : std::to_string(static_cast<std::uint64_t>(number));
    }
    case Kind::Float:
        return type.size == sizeof(float) ? Engine::Text::Of(*static_cast<const float*>(value))
                                          : Engine::Text::Of(*static_cast<const double*>(value));
    case Kind::List:
        if (IsPlain(type.list->element().kind)) return ListCell(type, value);
        break;
    default:
        if (auto* v = Get<Engine::Vec2>(type, value)) return Bracketed({v->x, v->y});
        if (auto* v = Get<Engine::Vec3>(type, value)) return Bracketed({v->x, v->y, v->z});
        if (auto* v = Get<Engine::Int2>(type, value)) return Bracketed({v->x, v->y});
        if (auto* v = Get<Engine::Int3>(type, value)) return Bracketed({v->x, v->y, v->z});
        // Undoes the division by 255 in the parser's colour reader.
        if (auto* c = Get<Engine::Color>(type, value))
            return Bracketed({c->r * 255, c->g * 255, c->b * 255, c->a * 255});
    }
    throw Engine::Error("Type: " + Parser::NameOf(type) + " NOT supported!!!");
}
} // namespace Game::ParserToString
