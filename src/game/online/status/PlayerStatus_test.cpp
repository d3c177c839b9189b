/*
 * Checks the player records by playing both ends in one process. As the server it updates records
 * and compares their bodies byte by byte; as a client it feeds bodies to Read and looks at the
 * squad, the skill button and the HUD call. The fixture starts a battle as a client, and the tests
 * switch roles with BeServer and BeClient. Bodies are hex strings with little-endian numbers.
 */
#include "game/fight/squad/PlayerFightingData.h"
#include "game/hud/screen/UIFightInterface.h"
#include "game/online/status/PlayerStatus.h"
#include "testing/RecordTest.h"

using namespace Engine;
using namespace Online;
using Game::GameMode;
using testing::ElementsAre;

namespace {
constexpr int ThrowSkill = 1005; // Mira's skill

class PlayerStatusTest : public Testing::RecordTest {
  protected:
    PlayerStatusTest() {
        StartBattle({.screen = true});
        BeClient();
        Testing::StepSeconds(0.2);
    }

    static PlayerStatus& Records() { return *Player().playerStatus; }

    static Game::GirlSkill& Button() { return *Girl()->fightingData->tacticalSkill1; }

    // `outcome` is whether it succeeded, and whether the server started it.
    static std::string Result(const std::string& level, const std::string& outcome) {
        // Direction (0, 1), skill 1005 as ED 03 00 00, the level, range 2, move direction (1, 0),
        // girl 0 and the two flags, in the order of WriteSince.
        return Zero + One + "ED030000" + level + Two + One + Zero + "00000000" + outcome;
    }
};

TEST_F(PlayerStatusTest, BodiesAreAsPeersExpectThem) {
    BeServer();
    Records().PlayerServerShield().Update(/*shield=*/2, /*capacity=*/8);
    Records().PlayerServerOnline().Update(OnlineState::Online);
    Records().PlayerClientVersion().UpdateNew(258);
    Records().PlayerAutoController().Update(true);
    Records().PlayerStillAutoAttackAim().Update(true);
    Records().PlayerServerCastSkillResult().Update(ThrowSkill, 1, {0, 1}, 2, {1, 0}, 0, /*bSuccess=*/true,
                                                   /*IsAuto=*/false);
    Records().PlayerLook().Update(1);
    Records().PlayerJump().Update(/*isJump=*/true, {1, 0, 3}, /*jumpTime=*/2, /*gravity=*/-2, /*jumpId=*/7);
    Records().PlayerCD().Update(ThrowSkill, /*skillCd=*/3, /*girlIdx=*/0, /*syncVersion=*/4, /*currUseCount=*/1);
    Records().PlayerExp().Update(/*newLevel=*/3, /*newExp=*/300);
    Records().PlayerServerEmotion().Update(9);

    // Slots 8 and 10 have no row. 258 is 0x0102 and so 02 01 00 00; 300 is 0x012C and so 2C 01,
    // followed by FF for no weapon.
    const std::pair<int, std::string> bodies[] = {
        {1, Two + "08000000"},
        {2, "02"},
        {3, "02010000"},
        {4, "01"},
        {5, "01"},
        {6, "01" + Result("01000000", "01 00")},
        {7, "01"},
        {9, "01" + One + Zero + Three + Two + "000000C0 07000000"},
        {11, "01 ED030000" + Three + "01000000 00000000 04000000"},
        {12, "03 2C01 FF"},
        {13, "0900" + Zero},
    };
    for (const auto& [type, body] : bodies) EXPECT_EQ(BodyOf(*Records().Records()[type]), Hex(body)) << "type " << type;

    BeClient();
    Records().Reset();
    // Replaces the HUD's script side and keeps the id of the shown emotion in a global for the
    // assert at the end.
    RunLua("UI = {Open = function() end, Call = function(_, _, _, id) emotion = id end}");
    for (const auto& [type, body] : bodies) Receive(*Records().Records()[type], body);
    EXPECT_EQ(Player().team->ShieldRate, 0.25f);
    EXPECT_EQ(Player().onlineState(), OnlineState::Online);
    EXPECT_EQ(Records().PlayerClientVersion().version, 258);
    EXPECT_TRUE(Girl(2)->isJump);
    EXPECT_EQ(Button().curCD, 3);
    EXPECT_EQ(Player().battleExp, 300);

    Receive(Records().PlayerServerEmotion(), "0A00 0000A040"); // 5 seconds off
    RunLua("assert(emotion == 9)");
}

TEST_F(PlayerStatusTest, ResultsAndCoolDownsWaitForEveryReceiver) {
    BeServer();
    auto& results = Records().PlayerServerCastSkillResult();
    results.Update(ThrowSkill, 1, {0, 1}, 2, {1, 0}, 0, /*bSuccess=*/true, /*IsAuto=*/false);
    Records().PlayerCD().Update(ThrowSkill, 3, 0, 0, 0);

    for (Status* record : std::initializer_list<Status*>{&results, &Records().PlayerCD()}) {
        // A receiver that has acknowledged everything gets a count of 0, yet the next line still
        // finds the entry for one that has acknowledged nothing.
        EXPECT_EQ(BodyOf(*record, Records().Version), "00");
        EXPECT_TRUE(BodyOf(*record, 0).starts_with("01"));
    }

    // Past its life a result is gone even for a receiver that never acknowledged it.
    GameMode::GameTime += EventLifeSeconds + 0.1f;
    EXPECT_EQ(BodyOf(results), "00");
}

TEST_F(PlayerStatusTest, AClientPlaysEachCastThatItHasNotPredictedOnce) {
    BeClient();
    const auto girl = Girl();
    std::vector<int> levels;
    const auto receive = [&](const std::string& body) {
        // A played cast sets this to its level, so a 0 left after the body means that nothing was
        // played.
        girl->tacticsSkillLevel = 0;
        Receive(Records().PlayerServerCastSkillResult(), body);
        levels.push_back(girl->tacticsSkillLevel);
    };

    receive("01" + Result("01000000", "01 00"));
    receive("01" + Result("02000000", "01 01"));
    // The 2 repeats the last body and is skipped; the 3 is the local squad's own cast, already
    // predicted.
    receive("02" + Result("02000000", "01 01") + Result("03000000", "01 00"));
    // Makes the player a remote one, whose casts are not predicted here.
    Game::Fight::Ins->LocalPlayerIndex = 2;
    receive("01" + Result("04000000", "01 00"));
    // The same body again plays again, as the last result of a body counts as new.
    receive("01" + Result("04000000", "01 00"));
    receive("01" + Result("05000000", "00 00"));
    EXPECT_THAT(levels, ElementsAre(0, 2, 0, 4, 4, 0));
}

TEST_F(PlayerStatusTest, ARefusalGivesTheUseBackAndTheCoolDownReopensTheGate) {
    BeClient();
    Button().curCD = 12;
    Button().currUseCount = 0;
    Girl()->member->main_sync = false;
    Girl()->member->SetMainSyncVersion(2);

    Receive(Records().PlayerServerCastSkillResult(), "01" + Result("01000000", "00 00"));
    EXPECT_EQ(Button().curCD, 0);
    EXPECT_EQ(Button().currUseCount, 1);

    // The last number is the counter: 1 is below the girl's 2, while the 2 in the next body is
    // enough.
    Receive(Records().PlayerCD(), "01 ED030000" + Three + "00000000 00000000 01000000");
    EXPECT_FALSE(Girl()->member->main_sync) << "that is from before her last cast";
    Receive(Records().PlayerCD(), "01 ED030000" + Two + "00000000 00000000 02000000");
    EXPECT_TRUE(Girl()->member->main_sync);
    EXPECT_EQ(Button().curCD, 2);
}
} // namespace
