/*
 * Checks how UNet::Net turns received bytes into handler calls, without a real connection. The
 * tests build frames by hand with Frame or Stream and pass them to Receive, which appends the
 * bytes and dispatches in the same call. Afterwards they compare what handlers left in got with
 * what the log listener left in lines. Receive empties lines first, so lines covers the latest
 * call alone, while got keeps growing until a test clears it.
 */
#include "app/startup/ProtoRegister.h"
#include "core/Crypto.h"
#include "engine/Error.h"
#include "engine/io/Compress.h"
#include "engine/io/LogListener.h"
#include "engine/scene/App.h"
#include "game/net/Connection.h"
#include "game/net/FrameHeader.h"
#include "game/net/Net.h"
#include "protocol/gsproto/Ids.h"
#include "protocol/gsproto/Login.h"
#include "protocol/pvpproto/Ids.h"
#include "testing/Log.h"
#include <gmock/gmock.h>

using Engine::Bytes;
using gsproto::KeepAlive;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using UNet::Net;

namespace {
class NetTest : public testing::Test {
  protected:
    // The header's place is reserved first and filled last, because length counts the whole frame,
    // header included, and is known only once the body is appended.
    static Bytes Frame(int id, const std::string& text = "", std::uint32_t serial = 0) {
        Bytes frame(sizeof(UNet::FrameHeader));
        KeepAlive message;
        if (!text.empty()) message.set_szData(text);
        message.AppendTo(frame);
        UNet::FrameHeader{.messageId = static_cast<std::uint32_t>(id),
                          .length = static_cast<std::uint32_t>(frame.size()),
                          .serial = serial}
            .WriteTo(frame.data());
        return frame;
    }

    static Bytes Stream(std::initializer_list<std::string> texts) {
        Bytes stream;
        for (const std::string& text : texts)
            for (auto byte : Frame(5000, text)) stream.push_back(byte);
        return stream;
    }

    void Receive(const Bytes& data) {
        lines.clear();
        Net::AppendReceive(data);
        Net::Dispatch();
    }

    // A lambda is registered without a key, so Unregister can't take this handler out again. The
    // name tells several listeners of one id apart in got.
    void Listen(int id, std::string name = "") {
        Net::Register<KeepAlive>(
            id, [this, name](std::uint16_t, const KeepAlive& message) { got.push_back(name + message.szData()); });
    }

    // Declared before log: members are destroyed in reverse order, so the listener goes before the
    // vector that its function fills.
    std::vector<std::string> got, lines;
    Engine::Log::Listener log{
        [this](std::string_view text, std::string_view, Engine::Log::Kind) { lines.emplace_back(text); }};
};

TEST_F(NetTest, CutsTheStreamIntoMessages) {
    Listen(5000);
    const Bytes stream = Stream({"a", "", std::string(70000, 'b'), "c"});
    // Pieces of 30 bytes cut through headers and bodies. The frame of "a" takes 16 + 3 = 19 bytes,
    // so the first piece ends 11 bytes into the second header, and that rest must wait for the
    // next Receive. The 70000 letters need a length beyond 16 bits. The second round delivers the
    // same stream in one go.
    for (std::size_t piece : {std::size_t(30), stream.size()}) {
        got.clear();
        for (std::size_t at = 0; at < stream.size(); at += piece)
            Receive(Bytes(stream.begin() + static_cast<std::ptrdiff_t>(at),
                          stream.begin() + static_cast<std::ptrdiff_t>(std::min(at + piece, stream.size()))));
        ASSERT_EQ(got.size(), 4u);
        EXPECT_EQ(got[0] + got[1] + got[3], "ac");
        EXPECT_EQ(got[2].size(), 70000u);
    }
}

TEST_F(NetTest, AFailingHandlerHarmsNobodyElse) {
    Testing::ExpectError("Failed to parse network message");
    Testing::ExpectError("Failed to process message");
    Listen(5000, "first ");
    // Stands between two listeners: "bad" reaches the first one, then the exception keeps it from
    // the last, while the next message goes to both again.
    Net::Register<KeepAlive>(5000, [](std::uint16_t, const KeepAlive& message) {
        if (message.szData() == "bad") throw Engine::Error("no");
    });
    Listen(5000, "last ");
    Receive(Stream({"bad", "good"}));
    EXPECT_THAT(got, ElementsAre("first bad", "first good", "last good"));
    EXPECT_THAT(lines, Contains("Failed to process message. PF : 5000"));
    // The id already belongs to KeepAlive, so a handler for another message class is refused at
    // registration, not when a message comes.
    EXPECT_THROW(Net::Register<gsproto::TimeRsp>(5000, [](std::uint16_t, const gsproto::TimeRsp&) {}), Engine::Error);

    Receive(Frame(5001));
    EXPECT_THAT(lines, Contains("Unprocessed message received. PF : 5001"));
}

// Would throw if it were still registered. As it was added before the listener, its failure would
// also keep "a" out of got.
void Other(std::uint16_t, const KeepAlive&) { throw Engine::Error("not any more"); }

TEST_F(NetTest, HandlersCanBeRemoved) {
    Net::Register(5000, &Other);
    Listen(5000);
    Net::Unregister(5000, &Other);
    // Removing a handler twice, or from an id that never had one, must do nothing.
    Net::Unregister(5000, &Other);
    Net::Unregister(5001, &Other);
    Receive(Frame(5000, "a"));
    EXPECT_THAT(got, ElementsAre("a"));
}

TEST_F(NetTest, ABodyThatInflatesWithoutEndIsSkipped) {
    Testing::ExpectError("the compressed data holds more than");
    Listen(5000);
    const std::string key = "0123456789abcdefghijklmnopqrstuv";
    const auto cipher = std::make_shared<Game::Crypto>();
    cipher->Init(key);
    Net::SetCrypto(cipher);
    Game::Encryptor server;
    server.Init(key);
    // The big body inflates to 65 MiB less 16 bytes, yet zeros pack so tightly that its frame
    // stays far below MaxFrameBytes; only the limit on inflated data can stop it. The small one
    // follows through the same ciphers and must still arrive.
    for (const std::size_t size : {std::size_t(65 << 20), std::size_t(1000)}) {
        const Bytes plain = size > 1000 ? Bytes(size) : Frame(5000, std::string(size, 'x'));
        const Bytes packed = Engine::Compress(Engine::BytesView(plain).subspan(sizeof(UNet::FrameHeader)));
        // Drops two bytes in front and four at the end, the sizes of zlib's header and checksum,
        // so bare deflate data remains. Packing comes before enciphering, so the receiver has to
        // decipher first and inflate second.
        const Bytes body = server.Encode(Engine::BytesView(packed).subspan(2, packed.size() - 6));
        Bytes frame(sizeof(UNet::FrameHeader));
        frame.insert(frame.end(), body.begin(), body.end());
        UNet::FrameHeader{.messageId = 5000,
                          .length = static_cast<std::uint32_t>(frame.size()),
                          .flags = UNet::FrameHeader::Compressed}
            .WriteTo(frame.data());
        Receive(frame);
    }
    ASSERT_EQ(got.size(), 1u);
    EXPECT_EQ(got[0].size(), 1000u);
}

TEST_F(NetTest, AFloodOfBadMessagesDoesntFloodTheLog) {
    Testing::ExpectError("Failed to parse network message");
    Testing::ExpectError("Failed to process message");
    Testing::AllowError("message received in one frame");
    Listen(5000);
    Bytes stream;
    for (int i = 0; i < 1000; ++i) {
        // Even turns have an id without a handler, odd ones a body that can't be parsed, so both
        // kinds occur among the first messages, which are still logged one by one.
        Bytes frame = Frame(i % 2 ? 5000 : 5001, "a");
        frame[sizeof(UNet::FrameHeader) + 1] = 100; // a text beyond the end
        stream.insert(stream.end(), frame.begin(), frame.end());
    }
    // Of 1000 useless messages 100 are reported singly and 900 summed up. The second round expects
    // the same numbers, so the count must start anew with each Dispatch.
    for (int i = 0; i < 2; ++i) {
        Receive(stream);
        EXPECT_THAT(lines, Contains("Failed to process message. PF : 5000"));
        EXPECT_THAT(lines, Contains("Unprocessed message received. PF : 5001"));
        EXPECT_THAT(lines, Contains("… and 900 more messages that nobody could use"));
        EXPECT_LT(lines.size(), 200u);
    }
}

TEST_F(NetTest, AHandlerThatDisconnectsGetsNoMoreOfThatConnection) {
    Listen(5000);
    Net::Register<KeepAlive>(5000, [](std::uint16_t, const KeepAlive&) { Net::Disconnect(); });
    Bytes stream = Stream({"a", "b"});
    // Leaves "b" one byte short. If that rest survived the disconnect, the first byte of the next
    // frame would complete it, and "c" would be lost.
    stream.resize(stream.size() - 1);
    Receive(stream);
    Receive(Frame(5000, "c")); // of the next connection, and nothing of the old one stands before it
    EXPECT_THAT(got, ElementsAre("a", "c"));
}

TEST_F(NetTest, WhoGetsWhatIsSetOnce) {
    Game::ProtoRegister::Initialize();
    Game::ProtoRegister::Initialize();
    Receive(Frame(gsproto::CMD_C2S_CALL_RSP));
    EXPECT_THAT(lines, IsEmpty());

    // Orders to a room server end fights and processes.
    for (int order : {1701, 1703, 1704, 1705, 1709, 1716}) {
        for (const bool isServer : {false, true}) {
            Engine::App::SetServer(isServer);
            Receive(Frame(order));
            // Matches gives a plain bool here: the refusal must be logged exactly when the app is
            // not a server.
            EXPECT_EQ(testing::Matches(Contains(HasSubstr("for room servers only")))(lines), !isServer) << order;
        }
    }
}
} // namespace
