/*
 * Renders a message as text by walking the entries of its Layout in order of field number. Print
 * puts down a field's name and then its value, and calls itself with the nested Layout for
 * messages inside. PrintValue turns a place in memory and a Kind back into a typed value, for
 * single fields and list elements alike. All of it is appended to the one string that ToText owns.
 */
#include "engine/io/Console.h"
#include "protocol/ProtoFields.h"
#include <charconv>

using namespace Proto;

namespace {
class ProtoPrinter {
  public:
    static void Print(const ProtoMessage& message, const Layout& layout, std::string& text) {
        // The index is the field number, so entry 0 is no field.
        for (std::size_t number = 1; number < layout.fields.size(); ++number) {
            const Field& field = layout.fields[number];
            // A number the class doesn't use has an entry without a bit.
            if (!field.bit) continue;
            text.append(field.name).append(": ");
            const char* const place = reinterpret_cast<const char*>(&message) + field.offset;
            if (field.repeated) {
                PrintList(field, place, text);
                text += '\n';
            } else if ((ProtoCodec::Present(message) & field.bit) && !field.secret) {
                if (field.kind == Kind::Message) {
                    // The bit implies a pointer that isn't null, as the setters and the reader see
                    // to, so it can be followed unchecked.
                    Print(*At<OneMessage>(place), *field.nested, text);
                } else {
                    PrintValue(field.kind, place, text);
                    text += '\n';
                }
            }
        }
    }

  private:
    template <class T>
    static void PrintNumber(T value, std::string& text) {
        // Without a precision, to_chars gives the shortest text that reads back as the same value.
        // The longest is a double with 24 characters, so 32 are enough.
        char digits[32];
        text.append(digits, std::to_chars(digits, digits + sizeof digits, value).ptr);
    }

    static void PrintBytes(Engine::BytesView bytes, std::string& text) {
        // The high half comes first: 0x4F becomes "4F ".
        for (Byte byte : bytes) (text += "0123456789ABCDEF"[byte >> 4]) += {"0123456789ABCDEF"[byte & 15], ' '};
    }

    static void PrintValue(Kind kind, const char* place, std::string& text) {
        switch (kind) {
        case Kind::Int32:
        case Kind::SInt32:
        case Kind::SFixed32:
            return PrintNumber(At<std::int32_t>(place), text);
        case Kind::UInt32:
        case Kind::Fixed32:
            return PrintNumber(At<std::uint32_t>(place), text);
        case Kind::Int64:
        case Kind::SInt64:
        case Kind::SFixed64:
            return PrintNumber(At<std::int64_t>(place), text);
        case Kind::UInt64:
        case Kind::Fixed64:
            return PrintNumber(At<std::uint64_t>(place), text);
        case Kind::Float:
            return PrintNumber(At<float>(place), text);
        case Kind::Double:
            return PrintNumber(At<double>(place), text);
        case Kind::Bool:
            text += At<bool>(place) ? "True" : "False";
            return;
        case Kind::String:
            text += At<std::string>(place);
            return;
        // Bytes are what is left here, since Print handles messages before it calls this.
        default:
            PrintBytes(At<Engine::Bytes>(place), text);
        }
    }

    static void PrintList(const Field& field, const char* place, std::string& text) {
        if (field.kind == Kind::Message) {
            for (const OneMessage& element : At<MessageList>(place))
                if (element) Print(*element, *field.nested, text);
        } else if (field.kind == Kind::String) {
            for (const std::string& value : At<std::vector<std::string>>(place)) text.append(value) += ' ';
        } else if (field.kind == Kind::Bytes) {
            for (const auto& value : At<std::vector<Engine::Bytes>>(place)) PrintBytes(value, text);
        } else {
            // Lists of all number types are walked as raw memory by the width of the kind: at
            // width 4, element 3 starts at byte 12.
            const auto& list = At<RawNumberList>(place);
            const unsigned width = WidthOf(field.kind);
            for (std::size_t i = 0; i < list.size(); ++i) {
                PrintValue(field.kind, ProtoCodec::Numbers(list, width) + i * width, text);
                text += ' ';
            }
        }
    }
};
} // namespace

std::string ProtoMessage::ToText() const {
    std::string text;
    ProtoPrinter::Print(*this, GetLayout(), text);
    return text;
}

void ProtoMessage::Print() const { Engine::App::Write(ToText()); }
