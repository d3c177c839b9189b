/*
 * Checks the exact bytes of frames and records, the size limits, and how both are cut apart again.
 * The outgoing side is compared with hex dumps, the incoming side is fed malformed records and
 * streams split at every piece size.
 */
#include "game/fight/level/Fight.h"
#include "game/online/FightConfig.h"
#include "game/online/link/FrameStream.h"
#include "testing/Log.h"
#include "testing/fight/Peer.h"
#include <gmock/gmock.h>

using namespace Online;
using Engine::Bytes, Testing::BytesFromHex;

namespace {
Bytes Copy(ByteSpan bytes) { return {bytes.begin(), bytes.end()}; }

TEST(Frame, AClientsFrameNamesItsSenderAsOfTheLastReset) {
    Game::Fight::Ins->LocalPlayerIndex = 0;
    FightConfig::CODE = 0x11223344;
    Frame frame(/*isClient=*/true);
    EXPECT_FALSE(frame.HasData());

    // Changed after construction, so the first frame must still carry index 0 and only the one
    // after Reset carries 2.
    Game::Fight::Ins->LocalPlayerIndex = 2;
    frame.AppendCommand(BytesFromHex("0A"));
    frame.AppendCommand(BytesFromHex("28 07000000"));
    // The payload of 0A00, which is 10, consists of a record of 3 bytes and one of 7.
    EXPECT_EQ(Copy(frame.Ready()), BytesFromHex("0A00 00 44332211  0300 0A  0700 28 07000000"));

    frame.Reset();
    frame.AppendCommand(BytesFromHex("0A"));
    EXPECT_EQ(Copy(frame.Ready()), BytesFromHex("0300 02 44332211  0300 0A"));
}

TEST(Frame, IsFullWhenACommandWouldTakeItPast1439Bytes) {
    Frame frame(/*isClient=*/false);
    EXPECT_FALSE(frame.IsFullFor(Bytes(2000))) << "a long command goes alone";

    // 896 bytes, 2 for the record's length and 2 for the header make 900.
    frame.AppendCommand(Bytes(896));
    ASSERT_EQ(frame.Ready().size(), 900);
    EXPECT_FALSE(frame.IsFullFor(Bytes(539)));
    EXPECT_TRUE(frame.IsFullFor(Bytes(540)));
}

TEST(Frame, RefusesACommandThatFitsNoDatagram) {
    Frame frame(/*isClient=*/true);
    Testing::ExpectError("65499 bytes fits no frame");
    frame.AppendCommand(Bytes(65'499));
    EXPECT_FALSE(frame.HasData());

    // The longest command that fits: 65507 less 7 for the header and 2 for the record's length.
    frame.AppendCommand(Bytes(65'498));
    EXPECT_EQ(frame.Ready().size(), 65'507);
}

TEST(Frame, RecordsEndAtTheFirstMalformedOne) {
    // In turn: nothing left, half a length, a length below its own 2 bytes, a record without a
    // command, and two that reach past the end.
    for (const char* rest : {"", "03", "0000 0A", "0200 0A", "0400 0A", "FFFF 0A"}) {
        const Bytes bytes = BytesFromHex(std::string("0400 0D 05") + rest);
        ByteSpan payload = bytes;
        EXPECT_EQ(Copy(TakeRecord(payload, /*minCommandBytes=*/1).value()), BytesFromHex("0D 05")) << rest;
        EXPECT_FALSE(TakeRecord(payload, /*minCommandBytes=*/1)) << rest;
    }
}

TEST(SocketCache, CutsTheSameFramesFromPiecesOfAnySize) {
    // Payloads of 4, 0 and 5 bytes, then a frame that announces 4 but brings only 1 and so must
    // never come out.
    const Bytes stream = BytesFromHex("0400 0400010A  0000  0500 0500011E01  0400 04");
    for (std::size_t pieceBytes = 1; pieceBytes <= stream.size(); ++pieceBytes) {
        SocketCache cache(Frame::ServerMsgHeadLength);
        std::vector<std::string> frames;
        for (std::size_t at = 0; at < stream.size(); at += pieceBytes) {
            cache.AppendBytes(ByteSpan(stream).subspan(at, std::min(pieceBytes, stream.size() - at)));
            while (const auto frame = cache.TakeFrame()) frames.push_back(Engine::Text::Hex(*frame));
        }
        EXPECT_THAT(frames, testing::ElementsAre("04000400010A", "0000", "05000500011E01")) << pieceBytes;
    }
}
} // namespace
