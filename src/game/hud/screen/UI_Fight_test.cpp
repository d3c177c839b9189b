#include "engine/render/Camera.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiRect.h"
#include "game/combat/damage/DamageTypes.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/level/AssistData.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/level/SingleFighting.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/controls/FightSkillAim.h"
#include "game/hud/screen/FightBar.h"
#include "game/hud/screen/FightGirlHead.h"
#include "game/hud/screen/HudTools.h"
#include "game/hud/screen/PetPanel.h"
#include "game/hud/screen/UI_Fight.h"
#include "game/hud/screen/UI_FightProxy.h"
#include "game/items/catalogue/ItemMgr.h"
#include "game/items/formations/CardGroup.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/items/kinds/WeaponItem.h"
#include "game/online/room/RoomPlayer.h"
#include "game/ui/widgets/Panels.h"
#include "game/utils/Utils.h"
#include "testing/fight/HudTest.h"

using namespace Engine;
using namespace Game;
using Testing::StepFrames;
using Testing::StepSeconds;

namespace {
const std::string Shield = "UI_Fight/Top/PlayerHp/Region/Life/Shield/";

class UI_FightTest : public Testing::HudTest {
  protected:
    static ObjectRef Head(int index) { return UI_Fight::Ins->girlHeads.at(index)->Object(); }

    static Ref<Image> HeadImage(int index, std::string_view part) { return Hud::Part<Image>(Head(index), part); }

    static int BuffIconCount(int index) { return std::ssize(Head(index)->Child("Buff")->AllBelow<Image>()) / 2; }
};

TEST_F(UI_FightTest, ShowsTheSquadItsSkillsAndTheClock) {
    StartFight({.girls = 2, .seconds = 75});
    StepSeconds(1.5);

    ASSERT_THAT(UI_Fight::Ins->girlHeads, testing::SizeIs(2));
    EXPECT_EQ(HeadImage(1, "Image/Icon")->Sprite()->Name(), "icon_girl_02");
    EXPECT_EQ(UI_Fight::Ins->SkillGirl2()->GetSkillId(), 1008);
    EXPECT_FALSE(UI_Fight::Ins->SkillGirl3()->IsActive());
    EXPECT_THAT(TextOf("UI_Fight/Top/Time/Time/Text"), testing::StartsWith("01:1"));
}

TEST_F(UI_FightTest, AHeadFollowsHerHitPoints) {
    StartFight();
    StepSeconds(0.2);
    Girl(1)->SetCurrHitPoint(Girl(1)->MaxHitPoint() / 4);
    StepSeconds(0.1);
    EXPECT_NEAR(HeadImage(1, "Hp/Icon")->FillShare(), 0.25f, 0.01f);
    EXPECT_EQ(HeadImage(1, "Hp/Icon")->Color(), Color(Hud::HpRed));
    EXPECT_GT(HeadImage(1, "Hp/Effect")->FillShare(), 0.8f) << "the loss trails behind";
    EXPECT_EQ(HeadImage(1, "Image/Icon")->Sprite()->Name(), "icon_girl_02_hurt");
    EXPECT_TRUE(Head(1)->Child("Red")->IsActive());

    StepSeconds(1);
    EXPECT_NEAR(HeadImage(1, "Hp/Effect")->FillShare(), 0.25f, 0.01f);
    EXPECT_EQ(HeadImage(1, "Image/Icon")->Sprite()->Name(), "icon_girl_02");
    EXPECT_EQ(HeadImage(0, "Hp/Icon")->FillShare(), 1);
}

TEST_F(UI_FightTest, DeathsTakeTurnsOnTheBanner) {
    StartFight();
    const std::string portrait = "UI_Fight/Content/Info/ObjDie/Icon";
    Girl(1)->SetCurrHitPoint(0);
    Girl(2)->SetCurrHitPoint(0);
    StepSeconds(1);
    EXPECT_TRUE(Head(2)->Child("Die")->IsActive());
    EXPECT_THAT(PictureOf(portrait), testing::StartsWith("icon_girl_02"));

    StepSeconds(2);
    EXPECT_THAT(PictureOf(portrait), testing::StartsWith("icon_girl_03"));
    StepSeconds(2);
    EXPECT_FALSE(IsShown(portrait));

    Girl(1)->SetCurrHitPoint(50);
    StepSeconds(0.1);
    EXPECT_FALSE(Head(1)->Child("Die")->IsActive()) << "only a script had taken her hit points";
}

TEST_F(UI_FightTest, AGirlWhoReplacesAFallenOneGetsHerHeadButtonAndBar) {
    StartFight();
    const auto reserve = Fight::GetLocalPlayer()->fightData[2];
    Utils::ChangeGirl(nullptr, 2, /*Recover=*/false, /*skillEnterCD=*/false);
    Girl(1)->SetCurrHitPoint(0);
    Girl(1)->NotifyDeath({});
    StepSeconds(3);
    ASSERT_TRUE(UI_Fight::Ins->SkillGirl2()->Isbanned);

    Utils::ChangeGirl(reserve, 1, /*Recover=*/false, /*skillEnterCD=*/false);
    StepSeconds(3);
    EXPECT_FALSE(UI_Fight::Ins->SkillGirl2()->Isbanned);
    EXPECT_FALSE(Head(1)->Child("Die")->IsActive());

    MoveGirl(1, {4, 0, 0});
    Girl(1)->SetCurrHitPoint(Girl(1)->MaxHitPoint() / 2);
    StepSeconds(0.1);
    EXPECT_NEAR(HeadImage(1, "Hp/Icon")->FillShare(), 0.5f, 0.01f);
    const ObjectRef newestBar = Window("UI_HUD/Content")->Children().back();
    ASSERT_TRUE(newestBar->IsActive());
    EXPECT_NEAR(Panels::ScreenPoint(newestBar).x, Camera::Main()->WorldToScreen(Girl(1)->Object()->Position()).x, 30);
}

TEST_F(UI_FightTest, GirlsMoveUpWhenOneLeavesOrIsDestroyed) {
    for (const bool isDestroyed : {false, true}) {
        StartFight();
        const auto last = Girl(2);
        const int skill = UI_Fight::Ins->SkillGirl3()->GetSkillId();
        if (isDestroyed)
            Scene::Destroy(Girl(0)->Object());
        else
            Utils::ChangeGirl(nullptr, 0, /*Recover=*/false, /*skillEnterCD=*/false);
        StepSeconds(0.5);

        ASSERT_EQ(Girl(1), last);
        EXPECT_EQ(UI_Fight::Ins->SkillGirl2()->GetSkillId(), skill);
        EXPECT_EQ(UI_Fight::Ins->SkillGirl2()->skill->girlidx, 1);
        EXPECT_FALSE(UI_Fight::Ins->SkillGirl3()->Object()->IsActive());
        EXPECT_TRUE(Head(1)->IsActive());
        EXPECT_FALSE(Head(2)->IsActive());
    }
}

TEST_F(UI_FightTest, TheSupportButtonCallsTheLentGirlInOnce) {
    StartFight({.girls = 0, .starts = false});
    RunLua("UI.Close('UI_Fight')");
    const auto card = ItemMgr::CreateItemAs<CharacterCard>(1, 2, 1, 1);
    const auto weapon = ItemMgr::CreateItemAs<WeaponItem>(2, 2, 1, 1);
    card->SetLevel(1);
    weapon->SetLevel(1);
    AssistData::SetData(std::make_shared<CardGroup>(card, weapon), /*roleId=*/7, "Lender", /*headid=*/0);
    SingleFighting::Ins->InitFightingData(/*petGuid=*/0, /*isAutoPet=*/false);
    GameMode::instance->SpawnPlayer();
    Open("UI_Fight");
    GameMode::instance->GameStart(-1);
    StepSeconds(1);

    const std::string button = "UI_Fight/Top/Support";
    const std::string timer = "UI_HUD/Content/SupportHp";
    EXPECT_EQ(TextOf(button + "/Bg/Bg/Text"), "Lender");
    EXPECT_THAT(UI_Fight::Ins->girlHeads, testing::SizeIs(3)) << "she has no head";
    EXPECT_FALSE(IsShown(timer));

    Tap(button);
    StepSeconds(AssistData::MaxTime * 0.45f);
    EXPECT_TRUE(Girl(3)->Object()->IsActive());
    EXPECT_NEAR(FillOf(button + "/Bg/Mask"), 0.45f, 0.03f);
    EXPECT_TRUE(IsShown(timer));
    EXPECT_EQ(Part<UiRect>(timer + "/Bg/SldHP/Mask/ImgFill")->AnchoredPosition().x, -3 * 8) << "three steps of eight";

    ASSERT_TRUE(Testing::StepUntil([] { return !AssistData::IsAssisting(); }, AssistData::MaxTime));
    StepFrames();
    EXPECT_FALSE(IsShown(timer));

    RunLua("UI.Close('UI_Fight')");
    Open("UI_Fight");
    Tap(button);
    EXPECT_EQ(FillOf(button + "/Bg/Mask"), 1);
    EXPECT_FALSE(AssistData::IsAssisting());
}

TEST_F(UI_FightTest, TheShieldsMarkerGoesOnUntilItIsThere) {
    StartFight();
    const auto team = Fight::GetLocalTeam();
    const auto markerX = [] { return Window(Shield + "Eff")->LocalPosition().x; };
    const float full = markerX();

    team->SetCurrShield(0);
    team->ShieldBreak = true;
    StepFrames(2);
    EXPECT_TRUE(IsShown(Shield + "Mask/Red"));
    EXPECT_EQ(TextOf(Shield + "Txt"), "0");

    team->ShieldBreak = false;
    team->SetCurrShield(team->maxShield);
    StepSeconds(1);
    EXPECT_FALSE(IsShown(Shield + "Mask/Red"));
    EXPECT_LT(markerX(), full - 100);
    StepSeconds(2);
    EXPECT_NEAR(markerX(), full, 0.1f);
}

TEST_F(UI_FightTest, AReopenedScreenWorksLikeTheFirst) {
    StartFight();
    const auto addBuff = [](int stacks) {
        UI_FightProxy::HaveBuffState(1, "UI/UI_FightSkill/skill_heal.png", /*skillId=*/9, stacks,
                                     Girl(1)->DamageCom().get());
    };
    addBuff(1);
    RunLua("Game.UI_FightProxy.Warning()  Game.UI_FightProxy.ShowMsg('low', 1)  UI.Close('UI_Fight')");
    Open("UI_Fight");
    StepSeconds(4); // what the old screen had planned is dropped
    EXPECT_EQ(UI_Fight::Ins->SkillGirl1()->GetSkillId(), 1005);

    const int before = BuffIconCount(1);
    addBuff(1);
    addBuff(2);
    EXPECT_EQ(BuffIconCount(1), before + 1);
    UI_FightProxy::RemoveBuff(1, /*skillId=*/9);
    EXPECT_EQ(BuffIconCount(1), before);
}

TEST_F(UI_FightTest, TheAutoButtonHandsTheFightOver) {
    StartFight();
    const auto slime = SpawnDummy(101, {0, 0, 6});
    Tap("UI_Fight/Top/Other/BtnAuto");
    EXPECT_TRUE(IsShown("UI_Fight/Top/Other/BtnAuto/ImgAuto"));
    EXPECT_TRUE(Testing::StepUntil([&] { return !slime || slime->IsDead(); }, 20));

    Tap("UI_Fight/Top/Other/BtnAuto");
    EXPECT_FALSE(Fight::GetLocalTeam()->bAutoController);
}

TEST_F(UI_FightTest, ScriptsSwitchItsPartsThroughTheFacade) {
    StartFight();

    const struct {
        const char *call, *part;
        bool isShown;
    } cases[] = {{"HideMoveJoy()", "MoveJoy", false},
                 {"ShowMoveJoy()", "MoveJoy", true},
                 {"HideContent()", "Bottom", false},
                 {"ShowContent()", "Content", true},
                 {"HideAll()", "Top/Other", false},
                 {"ShowAll()", "Content", true},
                 {"WarnStart()", "Content/HpWarnUI", true},
                 {"WarnStop()", "Content/HpWarnUI", false},
                 {"Warning()", "Content/Warn", true},
                 {"ShowOrHideTime(false)", "Top/Time", false},
                 {"OnSkillCutIn('Npc/boss.png')", "Content/CutIn", true},
                 {"TimeUp()", "Top/Timeup", true},
                 {"SetUIFightEnable(false)", "Top", false}};

    for (const auto& [call, part, isShown] : cases) {
        RunLua(std::string("Game.UI_FightProxy.") + call);
        StepFrames();
        EXPECT_EQ(IsShown(std::string("UI_Fight/") + part), isShown) << call;
    }

    RunLua("UI.Close('UI_Fight')");
    for (const auto& [call, part, isShown] : cases) RunLua(std::string("Game.UI_FightProxy.") + call);
    EXPECT_FALSE(Eval<bool>("Game.UI_FightProxy.CanFight()"));
}

TEST_F(UI_FightTest, OnTheRoomServerTheFacadeIsNeutral) {
    StartFight({.girls = 1});
    App::SetServer(true);
    RunLua(R"(UI.Open = function(name) error('the server opens ' .. name) end
              proxy = Game.UI_FightProxy  proxy.HideAll()  proxy.Warning()
              Game.UIFightInterface.ShowWave(1, 2, 3))");

    EXPECT_TRUE(IsShown("UI_Fight/Content"));
    EXPECT_FALSE(IsShown("UI_Fight/Content/Warn"));
    RunLua("UI.Close('UI_Fight')");
    EXPECT_TRUE(Eval<bool>("proxy.CanFight() and proxy.ContentIsActive() and not proxy.GetObjDieActiveSelf()"));
    App::SetServer(false);
}

TEST_F(UI_FightTest, ASwitchButtonCountsDownAndRecoversWithItsGirl) {
    AddFile("Resources/Prefabs/Particle/other/G4_UI/other/e_ui_switchbutton.prefab", "{}");
    AddFile("Resources/Prefabs/UI/Switch.prefab", Text::Replace(R"({"components": [{"type": "Game.FightSwitchGirl"}],
      "children": [{"name": "Mask", IMAGE}, {"name": "PicFailed"}, {"name": "TxtCD", "components": [{"type": "UiText"}]},
        {"name": "HP", "children": [{"name": "Full", IMAGE}]}, {"name": "MP", "children": [{"name": "Full", IMAGE}]}]})",
                                                                "IMAGE", R"("components": [{"type": "Image"}])"));
    StartFight({.girls = 1});
    Open("Switch");
    const auto girl = std::make_shared<GirlInfo>();
    UIFightInterface::Current->AddGirlInfo(girl);
    RunLua("button = find('Switch', 'Game.FightSwitchGirl')  button:SetGirlIdx(1)");

    girl->dead = true;
    RunLua("button:OnUpdate()");
    EXPECT_TRUE(IsShown("Switch/PicFailed"));
    girl->dead = false;
    RunLua("button:OnUpdate()");
    EXPECT_FALSE(IsShown("Switch/PicFailed"));
    EXPECT_EQ(Part<Image>("Switch/HP/Full")->Color(), Color::White);

    girl->cdTime = girl->maxCdTime = 1;
    RunLua("for frame = 1, 30 do button:OnUpdate() end");
    EXPECT_EQ(TextOf("Switch/TxtCD"), "0.4");
}

TEST_F(UI_FightTest, ThePetsPanelFollowsItUntilItDies) {
    StartFight();
    const std::string root = "UI_Fight/Top/Player/Player";
    Window("UI_Fight/Top/Player")->SetActive(true);
    PetPanel panel(Window(root), Fight::GetLocalTeam()->members.at(1)->data);
    const auto fillAt = [&](int hitPoints) {
        Girl(1)->SetCurrHitPoint(hitPoints);
        panel.UpdateState();
        return FillOf(root + "/Hp/Icon");
    };

    EXPECT_EQ(fillAt(1000), 1);
    EXPECT_FLOAT_EQ(fillAt(600), 0.6f);
    EXPECT_EQ(TextOf(root + "/Hp/Text"), "600");
    EXPECT_EQ(fillAt(0), 0);
    EXPECT_EQ(fillAt(700), 0);
    EXPECT_TRUE(IsShown(root + "/Dead"));
}

TEST_F(UI_FightTest, TheChargeBarsFillStopsAtItsLine) {
    StartFight({.girls = 1});
    const std::string bar = "UI_HUD/Content/Charge/Storage/Blood/";
    UIFightInterface::SetMaxPrepareTime(/*maxTime=*/2, /*preTime=*/1);
    StepSeconds(1.5);
    EXPECT_EQ(FillOf(bar + "Fill"), 0.5f);
    EXPECT_FALSE(IsShown(bar + "Line/ImgFull"));

    StepSeconds(1);
    EXPECT_TRUE(IsShown(bar + "Line/ImgFull"));
}

TEST_F(UI_FightTest, ASlotWithChargesKeepsItsRunningCoolDown) {
    StartFight({.girls = 1});

    const struct {
        int maxCharges, charges;
        float left;
        int chargesAfter;
        float leftAfter;
    } cases[] = {{3, 2, 4, 1, 4}, {3, 2, 0, 1, 9}, {1, 0, 4, 0, 9}};

    for (const auto& [maxCharges, charges, left, chargesAfter, leftAfter] : cases) {
        GirlSkill slot(1005, /*_level=*/1, /*_girlidx=*/0);
        slot.maxCD = 9;
        slot.curCD = left;
        slot.maxUseCount = maxCharges;
        slot.currUseCount = charges;
        slot.EnterCD();
        EXPECT_EQ(slot.currUseCount, chargesAfter);
        EXPECT_EQ(slot.curCD, leftAfter);
    }
}
} // namespace
