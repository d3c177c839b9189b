#pragma once
#include "engine/Error.h"
#include "engine/reflect/Describe.h"
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

// The scene inspector's commands. A viewer and the game send each other frames: a length of four bytes, and a command
// of that many bytes, which begins with its id. All numbers are little-endian.
namespace RemoteDebugger {
// C2S goes from the viewer to the game, S2C from the game to the viewer.
DEFINE_ENUM(NetCmd, int, None, C2S_CmdBegin = 1000, C2S_CmdQueryAllObjs, C2S_CmdSetObjActive, C2S_CmdSetObjStatic,
            C2S_CmdSetObjTag, C2S_CmdSetObjLayer, C2S_QueryComponent, C2S_GetComponentProperty, C2S_EnableComponent,
            C2S_ModifyComponentProperty, C2S_Log, C2S_CustomCmd, S2C_CmdBegin = 2000, S2C_CmdQueryAllObjs,
            S2C_CmdSetObjActive, S2C_CmdSetObjStatic, S2C_CmdSetObjTag, S2C_CmdSetObjLayer, S2C_QueryComponent,
            S2C_GetComponentProperty, S2C_EnableComponent, S2C_ModifyComponentProperty, S2C_Log, S2C_CustomCmd,
            S2C_QueryFrustumObjs, S2C_FinishWait, SV_CmdEnd)

DEFINE_ENUM(CmdIOErrorCode, int, ReadOverflow, WriteOverflow, TypeMismatched)

struct CmdIOError : Engine::Error {
    explicit CmdIOError(CmdIOErrorCode code);
    CmdIOErrorCode ErrorCode;
};

// One command: a buffer of fixed size, written and read from the front.
class Cmd {
  public:
    static constexpr int STRIP_NAME_MAX_LEN = 64;
    static constexpr int BUFFER_SIZE = 1024;
    static constexpr int BUFFER_REVERSE = 200;
    static constexpr int MaxBytes = 64 << 20;

    Cmd() : buffer(BUFFER_SIZE, '\0') {}

    // For one text of so many bytes, with its id.
    explicit Cmd(int nSize);

    explicit Cmd(std::string received) : buffer(std::move(received)) {}

    // A command with a text behind its id, as most are.
    Cmd(NetCmd id, std::string_view text);

    std::string_view Written() const { return std::string_view(buffer).substr(0, writeOffset); }

    int WrittenLen() const { return static_cast<int>(writeOffset); }

    // Writing throws a CmdIOError when the buffer is full, reading when it ends.
    void WriteNetCmd(NetCmd cmd) { WriteInt16(static_cast<std::int16_t>(cmd)); }

    void WriteInt16(std::int16_t value) { WritePrimitive(value); }

    void WriteInt32(std::int32_t value) { WritePrimitive(value); }

    void WriteFloat(float value) { WritePrimitive(value); }

    void WriteSingle(float value) { WriteFloat(value); }

    void WriteBool(bool value) { WriteInt32(value); }

    void WriteString(std::string_view value);

    // Writes all of the text, whatever the length.
    void WriteStringStripped(std::string_view value, int stripLen) { WriteString(value); }

    NetCmd ReadNetCmd() { return static_cast<NetCmd>(ReadInt16()); }

    std::int16_t ReadInt16() { return ReadPrimitive<std::int16_t>(); }

    std::int32_t ReadInt32() { return ReadPrimitive<std::int32_t>(); }

    float ReadFloat() { return ReadPrimitive<float>(); }

    float ReadSingle() { return ReadFloat(); }

    bool ReadBool() { return ReadInt32() == 1; }

    std::string ReadString();

    DESCRIBE_CLASS(Cmd, ()) {
        MEMBERS(Cmd, WrittenLen, WriteNetCmd, WriteInt16, WriteInt32, WriteFloat, WriteSingle, WriteBool, WriteString,
                ReadNetCmd, ReadInt16, ReadInt32, ReadFloat, ReadSingle, ReadBool, ReadString)
        d.Member("WriteStringStripped", &Cmd::WriteStringStripped, Engine::Defaults(STRIP_NAME_MAX_LEN));
        d.Constructor(Engine::Takes<>{});
        d.Constructor(Engine::Takes<int>{});
    }

  private:
    template <class T>
    void WritePrimitive(T value) {
        Write(&value, sizeof value);
    }

    template <class T>
    T ReadPrimitive() {
        T value;
        Read(&value, sizeof value);
        return value;
    }

    void Write(const void* bytes, std::size_t size);
    void Read(void* bytes, std::size_t size);

    std::string buffer;
    std::size_t writeOffset = 0;
    std::size_t readOffset = 0;
};

std::string FrameOf(const Cmd& cmd);

// Takes the first whole frame off what has been received, if there is one. Throws if it is too long to wait for.
std::optional<Cmd> TakeFrame(std::string& received, std::size_t maxBytes);
} // namespace RemoteDebugger
