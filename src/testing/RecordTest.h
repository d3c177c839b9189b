#pragma once
#include "engine/scene/App.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/online/FightConfig.h"
#include "game/online/link/MemStream.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/status/Status.h"
#include "testing/fight/UnitsTest.h"

namespace Testing {
// A battle in which the process plays the room server and a client in turn, for the tests of status records. Bytes are
// written in hexadecimal, with spaces at will:
//
//     BeServer();
//     record.Update(480);
//     EXPECT_EQ(BodyOf(record), Hex("E0 01 00 00"));
//     BeClient();
//     Receive(record, "E0010000");
class RecordTest : public UnitsTest {
  protected:
    // Floats that the tests use often.
    static inline const std::string Zero = "00000000", One = "0000803F", Two = "00000040", Three = "00004040";

    ~RecordTest() override { Engine::App::SetServer(false); }

    static void BeServer() {
        Online::FightConfig::_isOnline = true;
        Engine::App::SetServer(true);
    }

    static void BeClient() {
        Online::FightConfig::_isOnline = true;
        Engine::App::SetServer(false);
    }

    static Online::RoomPlayer& Player() { return *Game::Fight::Players().front(); }

    static std::string Hex(std::string text) {
        std::erase(text, ' ');
        return text;
    }

    // Returns a unit's index as it travels.
    static std::string IndexOf(const UnitRef& unit) {
        return Engine::Text::Format("{0:X2}{1:X2}", unit->Index() & 0xFF, unit->Index() >> 8);
    }

    static std::string BodyOf(Online::Status& record, std::uint32_t acknowledged = 0) {
        Online::MemWrite write;
        record.WriteSince(acknowledged, write);
        return Engine::Text::Hex(write.GetBuffer());
    }

    // Hands the body over as the record's next version, and expects it to be read to its end.
    static void Receive(Online::Status& record, const std::string& body) {
        const Engine::Bytes bytes = Engine::Text::FromHex(Hex(body));
        Online::MemReader reader(bytes);
        EXPECT_TRUE(record.Owner().Dispatch(record.Type, record.Version + 1, reader));
        EXPECT_EQ(reader.GetRemainderLength(), 0);
    }
};
} // namespace Testing
