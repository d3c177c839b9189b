#include "engine/render/Screen.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Controls.h"
#include "engine/ui/UiText.h"
#include "game/combat/damage/DamageTypes.h"
#include "game/combat/girls/ChickenData.h"
#include "game/config/settings/GameSetting.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/controls/FightSkillAim.h"
#include "game/hud/modes/UI_BattleFight.h"
#include "game/hud/screen/UI_FightProxy.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/room/StageMgr.h"
#include "game/online/royale/CircleMesh.h"
#include "game/online/royale/PlayerStatusLoadout.h"
#include "game/online/royale/SchoolTriggerECGrass.h"
#include "game/ui/CanvasCamera.h"
#include "game/ui/widgets/Panels.h"
#include "testing/fight/RoomTest.h"

using namespace Engine;
using namespace Game;
using namespace Online;

namespace {
// Commands about the local player.
constexpr const char* PicksRifle = "01000000 01000000 02000000";
constexpr const char* PicksSweep = "01000000 01000000 14000000";
constexpr const char* SwitchesWeapon = "06000000 01000000";

class RoyaleClientTest : public Testing::RoomTest {
  protected:
    void SetUp() override {
        Screen::SetResolution(1280, 720);
        StartClient({.level = RoyaleLevel});
        Fight::Ins->stageMgr->Goto(EStageType::BattleGroundChange);
        EXPECT_FALSE(Hud().Object()->IsActive()) << "while the girls arrive";
        Play(3);
    }

    static UI_BattleFight& Hud() { return *UI_BattleFight::Ins; }

    template <class T>
    static Ref<T> Part(std::string_view path) {
        return Panels::Part<T>(Hud().Object(), path);
    }

    static bool IsShown(std::string_view path) { return Panels::Part(Hud().Object(), path)->IsActive(); }

    static SchoolPlayerController& Girl(int index = 1) { return *Player(index).team->leader->playerController; }

    // Returns when the client has applied the commands, and shown a frame.
    void Tell(std::initializer_list<std::string_view> commands) {
        for (const std::string_view body : commands) Server().Send(Command::ChickenServerCommand, body);

        Server().Send(Command::ChickenServerCommand, Text::Format("08000000 01000000 {0:X2}000000", ++marker));
        Await([&] { return Part<UiText>("Top/Right/PlayerInfo/Txt1/Num")->Text() == std::to_string(marker); });
        Play(StepLength);
    }

    std::string Asked() { return Await(Server(), Command::ChickenClientCommand); }

    int marker = 0; // a kill count
};

TEST_F(RoyaleClientTest, SkillButtonsFollowWhatSheHasPicked) {
    EXPECT_TRUE(GameSetting::Instance().AutoAim());
    EXPECT_FALSE(GameSetting::Instance().AutoAimForUI()) << "what is stored stays";
    EXPECT_FALSE(Hud().Dodge()->Isbanned);
    EXPECT_EQ(UI_FightProxy::ButtonsForKeys().dash, Hud().Dodge()->Object());

    Tell({"01000000 02000000 14000000"});
    EXPECT_TRUE(Hud().Skill1()->Isbanned) << "another player has picked it";
    EXPECT_TRUE(Girl(2).GetChickenSkill()[0]);

    Tell({PicksSweep});
    EXPECT_FALSE(Hud().Skill1()->Isbanned);
    EXPECT_TRUE(Hud().Skill2()->Isbanned);
    EXPECT_TRUE(IsShown("Content/Shooter/Btns/Skills/Skill1/PickSkillEff"));
    Play(1);
    EXPECT_FALSE(IsShown("Content/Shooter/Btns/Skills/Skill1/PickSkillEff"));

    EXPECT_TRUE(Hud().Skill1()->FireSkill(/*isKeybord=*/true));
    EXPECT_EQ(Asked(), "070000000100000000000000");
    Tell({"07000000 01000000 00000000"});
    EXPECT_TRUE(Hud().Skill1()->Isbanned);
}

TEST_F(RoyaleClientTest, WeaponsChangeOnlyOnTheServersWord) {
    const std::string shotgunOnTheGround = "01000000 0000803F 00000000 00000000 07000000 03000000 01000000";
    Tell({PicksRifle, "02000000" + shotgunOnTheGround});
    EXPECT_FALSE(Hud().btnReplaceWeapon->IsActive()) << "she holds the default weapon";

    Hud().weaponSwap->btn->Click();
    EXPECT_EQ(Asked(), Text::Replace(SwitchesWeapon, " ", ""));
    EXPECT_TRUE(Girl().GetIsUseDefaultWeapon());

    Tell({SwitchesWeapon, "05000000 01000000 00000000"});
    EXPECT_EQ(Part<UiText>("Top/PlayerHp/Region/Life/WP/Txt")->Text(), "0");
    EXPECT_TRUE(Hud().weaponShot->Isbanned);

    Hud().btnReplaceWeapon->Click();
    EXPECT_EQ(Asked(), Text::Replace("04000000" + shotgunOnTheGround, " ", ""));
    Tell({"04000000" + shotgunOnTheGround});
    EXPECT_EQ(Eval<int>("Game.UI_BattleFight.Ins.chickenPlayer:GetMainWeaponItemID()"), 3);

    Tell({SwitchesWeapon});
    EXPECT_FALSE(Hud().weaponShot->Isbanned);
}

// The server's record of what the local girl carries: two weapons with their place, a skill, ammunition and kills.
std::string LoadoutRecord(int version, std::string_view carried) {
    const std::string nothingOnTheGround(48, '0');
    return Text::Format("4200 02 0100 01  3C00 0A {0:X2}000000 {1} {2}", version, carried, nothingOnTheGround);
}

TEST_F(RoyaleClientTest, ARecordMendsWhatLostCommandsHaveLeftWrong) {
    Tell({PicksSweep});

    // She has picked up a rifle and a shotgun, taken the latter in her hand, cast her skill, and won twice.
    const std::string sinceThen = "01000000 02000000 03000000 02 FFFFFFFF FFFFFFFF 09000000 02000000";
    Server().Send(Command::NotifyStatus, LoadoutRecord(/*version=*/1, sinceThen));
    Await([] { return Girl().GetWeaponIndexNow() == 2; });
    EXPECT_EQ(Girl().CurrWeapon(), Girl().GetWeapons()[2]);
    EXPECT_TRUE(Hud().Skill1()->Isbanned);
    EXPECT_EQ(Part<UiText>("Top/PlayerHp/Region/Life/WP/Txt")->Text(), "9");
    EXPECT_EQ(Part<UiText>("Top/Right/PlayerInfo/Txt1/Num")->Text(), "2");

    // The commands come now, or once more.
    for (const std::string_view late : {PicksRifle, PicksSweep, SwitchesWeapon, "05000000 01000000 00000000"})
        Server().Send(Command::ChickenServerCommand, late);
    const std::string switched = "01000000 02000000 03000000 01 FFFFFFFF FFFFFFFF 08000000 02000000";
    Server().Send(Command::NotifyStatus, LoadoutRecord(/*version=*/2, switched));
    Await([] { return Girl().GetBulletNumber() == 8; });
    EXPECT_EQ(Girl().GetMainWeaponItemID(), 2);
    EXPECT_EQ(Girl().GetWeapons().size(), 3u);
    EXPECT_FALSE(Girl().GetChickenSkill()[0]);
}

TEST_F(RoyaleClientTest, ARecordThatComesWhileSheLoadsIsKept) {
    OpenClient({.level = RoyaleLevel});
    Await(Server(), Command::Breath);
    const std::string carried = "01000000 02000000 00000000 01 0D620000 FFFFFFFF 09000000 00000000";
    Server().Send(Command::NotifyStatus, LoadoutRecord(/*version=*/1, carried));
    Await([] { return Player(1).playerStatus->PlayerLoadout().hasArrived; });

    LoadClientsLevel();
    EXPECT_EQ(Girl().GetMainWeaponItemID(), 2);
    EXPECT_TRUE(Girl().GetChickenSkill()[0]);
}

TEST_F(RoyaleClientTest, TheCircleMovesOnBetweenRecordsAndShowsOnTheMaps) {
    CircleMeshMgr& circle = *Player(1).BattleGroundCirCle;
    const Vec3 here = Girl().Object()->Position();
    const auto tip = [] { return Part<UiText>("MiniMap/Image/CircleUpdateTime")->Text(); };

    circle.UpdateInfo({}, 15, here, 1, -5);
    Play(1.2);
    EXPECT_TRUE(IsShown("Warn"));
    EXPECT_EQ(tip(), "Shrinks in 4 s");
    constexpr float PixelsPerMetre = 8;
    EXPECT_EQ(Part<UiRect>("MiniMap/Mask/Map/NowCircle")->Width(), 2 * 15 * PixelsPerMetre);
    EXPECT_NEAR(Part<UiRect>("MiniMap/Mask/Map")->AnchoredPosition().x, -here.x * PixelsPerMetre, 0.1f);

    circle.UpdateInfo(here, 5, here, 1, 4);
    Play(2);
    EXPECT_NEAR(circle.GetRenderer()->NowRange, 3, 0.1f);
    EXPECT_EQ(circle.NowCircleChangeCount, 1);
    EXPECT_THAT(tip(), testing::StartsWith("Shrinking"));
    EXPECT_FALSE(IsShown("Warn")) << "the wall reaches below the ground, but the circle's centre stays on it";

    Part<Button>("MiniMap/Mask/Map")->Click();
    EXPECT_TRUE(IsShown("MaxMap/Mask/NextCircle"));
}

TEST_F(RoyaleClientTest, GrassHidesAGirlFromThoseOutsideHerPatch) {
    const auto patches = Scene::All<SchoolTriggerECGrass>();
    patches[0]->ChangePlayerState(Girl(2), /*isIn=*/true);
    EXPECT_FALSE(Girl(2).IsMeshShow);

    patches[1]->ChangePlayerState(Girl(1), /*isIn=*/true);
    EXPECT_FALSE(Girl(2).IsMeshShow);
    EXPECT_TRUE(Girl(1).IsGrassMat);

    patches[1]->ChangePlayerState(Girl(2), /*isIn=*/true);
    patches[0]->ChangePlayerState(Girl(2), /*isIn=*/false);
    EXPECT_TRUE(Girl(2).IsMeshShow && Girl(2).IsInGrass) << "she has entered one before leaving the other";

    patches[1]->ChangePlayerState(Girl(1), /*isIn=*/false);
    EXPECT_FALSE(Girl(2).IsMeshShow);
    EXPECT_FALSE(Girl(1).IsGrassMat);
}

TEST_F(RoyaleClientTest, TheScreenCountsThoseWhoFellWithoutANotice) {
    const auto living = [] { return Part<UiText>("Top/Right/PlayerInfo/Txt2/Num")->Text(); };
    Hud().SetActive(false);
    Girl(2).NotifyDeath({});
    Hud().SetActive(true);
    EXPECT_EQ(living(), "19");

    Girl(3).NotifyDeath({});
    Play(StepLength);
    EXPECT_EQ(living(), "18");
}

TEST_F(RoyaleClientTest, TheFallenStayGoneWhenThePlayerGivesUp) {
    Girl(2).SetAttackStart({});
    Girl(2).NotifyDeath({});
    Play(3);
    GameMode::instance->GameEnd(emGameEndType::GET_EXIT, /*isOrder=*/true);
    Play(1);
    EXPECT_TRUE(Girl(2).isHideRender);
}

TEST_F(RoyaleClientTest, ReportsTheHealthPackThatShePicksUp) {
    // It falls 100 m out, where nobody can walk, and so flies to her.
    Server().Send(Command::NotifyDropHE, "0000C842 00000000 00000000 07000000");
    EXPECT_EQ(Await(Server(), Command::NotifyPickHE), "07000000");
}

TEST_F(RoyaleClientTest, OnlyHerOwnResultEndsTheLevel) {
    Tell({"0A000000 02000000 03000000 02000000 00000000 00000000 46000000 02000000"});
    Play(3);
    EXPECT_FALSE(GameMode::IsEnd());

    Tell({"0A000000 01000000 01000000 01000000 04000000 00000000 8C000000 01000000",
          "0A000000 01000000 03000000 09000000 00000000 00000000 00000000 00000000"});
    EXPECT_EQ(Eval("select(2, Royale.Result())"), "Rank 1, kills 4, score 140") << "she takes the first result";
    Play(2.5);
    EXPECT_TRUE(GameMode::IsEnd());
}
} // namespace
