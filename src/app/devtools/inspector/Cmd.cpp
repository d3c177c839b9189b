/*
 * Packs commands into bytes, unpacks them, and cuts them out of a received stream. Writing and
 * reading advance separate offsets over one buffer, and both check the room left before they copy,
 * so values must be read in the order in which they were written. FrameOf puts the length in front
 * of a command, and TakeFrame takes such a frame apart again.
 */
#include "app/devtools/inspector/Cmd.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"
#include <cstring>

REGISTER(RemoteDebugger::Cmd, RemoteDebugger::CmdIOErrorCode)

namespace RemoteDebugger {
static std::string_view TextOf(CmdIOErrorCode code) {
    switch (code) {
    case CmdIOErrorCode::ReadOverflow:
        return "Not enough space for reading.";
    case CmdIOErrorCode::WriteOverflow:
        return "Not enough space for writing.";
    default:
        return "Reading/writing a string as a primitive.";
    }
}

CmdIOError::CmdIOError(CmdIOErrorCode code)
    : Engine::Error(std::string("[UsCmdIOError] ").append(TextOf(code))), ErrorCode(code) {}

Cmd::Cmd(int nSize) {
    if (nSize < 0 || nSize > MaxBytes) throw Engine::Error("A command can't have this size.");
    // The reserve holds the id and the length of the text: a text of 5 bytes gets 205 and uses 2 +
    // 4 + 5 = 11.
    buffer.resize(static_cast<std::size_t>(nSize) + BUFFER_REVERSE);
}

Cmd::Cmd(NetCmd id, std::string_view text) : Cmd(static_cast<int>(text.size())) {
    WriteNetCmd(id);
    WriteString(text);
}

void Cmd::Write(const void* bytes, std::size_t size) {
    // The offset never passes the buffer's size, so this subtraction can't wrap, as adding a huge
    // size to the offset could.
    if (size > buffer.size() - writeOffset) throw CmdIOError(CmdIOErrorCode::WriteOverflow);
    std::memcpy(buffer.data() + writeOffset, bytes, size);
    writeOffset += size;
}

void Cmd::Read(void* bytes, std::size_t size) {
    // The limit is the buffer's size, not what has been written: in a command made for writing,
    // the unused rest reads as zeros.
    if (size > buffer.size() - readOffset) throw CmdIOError(CmdIOErrorCode::ReadOverflow);
    std::memcpy(bytes, buffer.data() + readOffset, size);
    readOffset += size;
}

void Cmd::WriteString(std::string_view value) {
    WriteInt32(static_cast<std::int32_t>(value.size()));
    Write(value.data(), value.size());
}

std::string Cmd::ReadString() {
    const std::int32_t size = ReadInt32();
    if (size < 0) throw Engine::Error("A text can't have a negative length.");
    // Needed because substr would quietly return a shorter text.
    if (static_cast<std::size_t>(size) > buffer.size() - readOffset) throw CmdIOError(CmdIOErrorCode::ReadOverflow);
    const std::string_view bytes = std::string_view(buffer).substr(readOffset, static_cast<std::size_t>(size));
    readOffset += bytes.size();
    return Engine::Text::FromBytes(bytes);
}

std::string FrameOf(const Cmd& cmd) {
    // Counts the written bytes without the reserve: an id with the text "abc" has 9, which makes a
    // frame of 13.
    const std::int32_t length = cmd.WrittenLen();
    std::string frame(sizeof length, '\0');
    std::memcpy(frame.data(), &length, sizeof length);
    return frame.append(cmd.Written());
}

// An incomplete frame stays in `received`, so the caller can append more bytes and call again.
std::optional<Cmd> TakeFrame(std::string& received, std::size_t maxBytes) {
    std::int32_t length = 0;
    while (received.size() >= sizeof length) {
        std::memcpy(&length, received.data(), sizeof length);
        if (length <= 0) { // says nothing
            received.erase(0, sizeof length);
            continue;
        }
        // Checked before waiting for the rest, so an excessive length is refused as soon as its
        // four bytes are in.
        if (static_cast<std::size_t>(length) > maxBytes) throw Engine::Error("the frame is too long");
        const std::size_t end = sizeof length + static_cast<std::size_t>(length);
        if (received.size() < end) return std::nullopt;

        Cmd cmd(received.substr(sizeof length, static_cast<std::size_t>(length)));
        received.erase(0, end);
        return cmd;
    }
    return std::nullopt;
}
} // namespace RemoteDebugger
