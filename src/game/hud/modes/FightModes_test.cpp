/*
 * Plays the screens of special fight modes in a running fight: riding a vehicle, the guide to a
 * monster, the damage ranking and the weapon displays of the royale mode. The vehicle and guide
 * tests share fixtures that bring the fight to the point of interest, while the others open small
 * prefabs of their own. Most checks depend on time, so the steps between them are chosen to fall
 * on either side of a cooldown, a delay or a closing time.
 */
#include "engine/render/Camera.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiText.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/machinery/VehicleBase.h"
#include "game/config/records/Items.h"
#include "game/fight/level/Fight.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/hud/controls/FightJoystick.h"
#include "game/hud/modes/RoyaleWeapons.h"
#include "game/hud/modes/UI_FightVehicle.h"
#include "game/hud/modes/UI_MonsterDetailNew.h"
#include "game/hud/modes/UI_PvpRank.h"
#include "game/hud/modes/VehicleButtons.h"
#include "game/hud/screen/UI_FightProxy.h"
#include "game/items/catalogue/ItemMgr.h"
#include "game/items/kinds/WeaponItem.h"
#include "game/online/FightConfig.h"
#include "game/ui/widgets/Panels.h"
#include "game/ui/widgets/bars/UISlider.h"
#include "testing/fight/HudTest.h"

using namespace Engine;
using namespace Game;
using Testing::StepFrames;
using Testing::StepSeconds;
using Testing::StepUntil;

namespace {
const std::string GetOnButton = "UI_Fight/Content/Hints/BtnEquipON";
const std::string RideButtons = "UI_Fight/Content/Shooter/EquipBtns/Skills/";

class VehicleScreenTest : public Testing::HudTest {
  protected:
    // Leaves each test with the girl already riding: she is put at the vehicle's exit, the button
    // for getting on appears, and a tap on it starts the ride. The asserts stop a test early if
    // one of these stages isn't reached.
    void SetUp() override {
        StartFight({.girls = 1});
        const auto object = Panels::Instantiate("Machinery/Mech.prefab");
        object->SetPosition({0, 0, 5});
        mech = object->Get<VehicleBase>();
        StepSeconds(1);

        MoveGirl(0, mech->getOffSeatTrans->Position());
        ASSERT_TRUE(StepUntil([] { return IsShown(GetOnButton); }, 2));
        StepSeconds(1.5); // the camera comes to rest
        Tap(GetOnButton);
        ASSERT_TRUE(StepUntil([this] { return mech->isOnVehicle; }, 5));
    }

    Ref<VehicleBase> mech;
};

TEST_F(VehicleScreenTest, ARideSwapsTheButtonsAndShowsTheAmmunition) {
    EXPECT_FALSE(IsShown("UI_Fight/Content/Shooter/Btns"));
    EXPECT_TRUE(Eval<bool>("Game.UI_FightVehicle.CanFight()"));
    // The keys must fire the button that is on the screen, so their target changes with the ride
    // and changes back below.
    EXPECT_EQ(UI_FightProxy::ButtonsForKeys().fire, Window(RideButtons + "Weapon"));

    Press(RideButtons + "Weapon");
    // Holds the button until at least one shot has left the magazine, however long the first one
    // takes.
    ASSERT_TRUE(StepUntil([this] { return mech->AmmoPre() < 1; }, 3));
    StepFrames();
    // The first shots show on Item4 while Item1 is still full.
    EXPECT_LT(Part<UISlider>("UI_Fight/Top/EquipHp/Magazine/Item4/Mask")->Value(), 1);
    EXPECT_EQ(Part<UISlider>("UI_Fight/Top/EquipHp/Magazine/Item1/Mask")->Value(), 1);
    Lift();

    StepSeconds(1);
    const auto reopenScreen = [this] { RunLua("UI.Close('UI_Fight')  UI.Open('UI_Fight')"); }; // as for a comic
    // The new screen starts in the middle of a ride and has to find that out by itself, with no
    // event of getting on to tell it.
    reopenScreen();
    StepFrames(2);
    EXPECT_TRUE(IsShown(RideButtons + "Weapon"));
    EXPECT_TRUE(Eval<bool>("Game.UI_FightVehicle.GetOffVehicle()"));
    EXPECT_TRUE(IsShown("UI_Fight/Content/Shooter/Btns"));
    EXPECT_FALSE(IsShown(RideButtons + "Weapon"));
    EXPECT_EQ(UI_FightProxy::ButtonsForKeys().fire, Window("UI_Fight/Content/Shooter/Btns/Skills/Weapon"));

    // The same on foot: the offer to get on must return although she didn't walk up to the vehicle
    // again.
    reopenScreen();
    EXPECT_TRUE(StepUntil([] { return IsShown(GetOnButton); }, 3)) << "she still stands beside it";
}

TEST_F(VehicleScreenTest, ButtonsAreDraggedToAimAndLetGoWithTheVehicle) {
    const auto button = Part<FightVehicleAim>(RideButtons + "Skill0");
    const auto slot = std::make_shared<GirlSkill>(1005, /*_level=*/1, /*_girlidx=*/0);
    // With no energy to gather and one use left, the skill is ready for the press below.
    slot->maxEnergy = 0;
    slot->maxUseCount = slot->currUseCount = 1;
    button->Object()->SetActive(true);
    button->SetSkillInfo(slot);
    // Keeps the skill's number and the direction in Lua globals, where the checks below read them.
    RunLua("Game.GlobalEvent.AddLuaEvent(Game.eEventName.OnNotifyApplyUseVehicleSkill,"
           " function(used) cast, aim = used[0], used[2] end)");
    Press(RideButtons + "Skill0");
    Drag({0, 80});
    Lift();
    EXPECT_EQ(Eval<int>("cast"), 1005);
    // A drag straight up should give a direction close to (0, 1).
    EXPECT_GT(Eval<float>("aim.y"), 0.9f);
    EXPECT_LT(Part<Image>(RideButtons + "Skill0")->Color().r, 0.5f) << "the button's ground stays dark";

    Vec2 way;
    // Notes the latest direction that the fire button sends, so a zero after a reset means that
    // nothing more was sent.
    FightJoystick::onFight.Add([&](Vec2 dragged) { way = dragged; });
    const Vec2 place = Window(RideButtons + "Weapon")->Get<UiRect>()->AnchoredPosition();
    Press(RideButtons + "Weapon");
    Drag({0, 60});
    EXPECT_GT(way.y, 0);
    EXPECT_NE(Window(RideButtons + "Weapon")->Get<UiRect>()->AnchoredPosition(), place);

    // She gets off while the finger is still on the fire button. Lifting it first would end the
    // drag in the usual way and prove nothing.
    EXPECT_TRUE(Eval<bool>("Game.UI_FightVehicle.GetOffVehicle()"));
    // Cleared after getting off, so that only later reports can change it.
    way = {};
    StepFrames(2);
    // Shows the button again as a next ride would, with the finger still down.
    Window(RideButtons + "Weapon")->SetActive(true);
    StepFrames(2);
    EXPECT_EQ(way, Vec2()) << "the button doesn't fire by itself on the next ride";
    Lift();
}

TEST_F(VehicleScreenTest, AUsedSkillComesBackChargeByCharge) {
    const auto button = Part<FightVehicleAim>(RideButtons + "Skill0");
    const auto slot = std::make_shared<GirlSkill>(1005, /*_level=*/1, /*_girlidx=*/0);
    // Two charges that take two seconds each, so the steps below can tell one from the other.
    slot->maxCD = 2;
    slot->maxEnergy = 0;
    slot->maxUseCount = slot->currUseCount = 2;
    button->Object()->SetActive(true);
    button->SetSkillInfo(slot);

    // Two uses succeed and take both charges. The refused one between them must take none.
    for (const bool hasStarted : {true, false, true})
        GlobalEvent::DispatchLuaEvent(eEventName::OnNotifyUseVehicleSkillRet, {hasStarted, 1005});
    StepSeconds(1.5);
    EXPECT_TRUE(button->IsCD());
    // 1.5 of the 2 seconds are over.
    EXPECT_EQ(TextOf(RideButtons + "Skill0/TxtCD"), "0.5");

    StepSeconds(1);
    // After 2.5 seconds one charge is back. If both were restored together, this would read 2.
    EXPECT_EQ(TextOf(RideButtons + "Skill0/TxtNum"), "1");
    StepSeconds(2);
    // The second charge is due after 4 seconds, and 4.5 have passed.
    EXPECT_TRUE(button->IsMaxUseCount());
}

class MonsterGuideTest : public Testing::HudTest {
  protected:
    void SetUp() override {
        StartFight({.girls = 1});
        Open("UI_MonsterDetailNew");
        guide = Part<UI_MonsterDetailNew>("UI_MonsterDetailNew");
    }

    void Show(int id) {
        // The callback is what lets the level continue; counting its calls shows both a missing
        // and a repeated one.
        guide->SetMsg(id, "shown", /*hightOffset=*/0, {}, [this] { ++completions; });
    }

    Ref<UI_MonsterDetailNew> guide;
    int completions = 0;
};

TEST_F(MonsterGuideTest, RingsTheMonsterAndTakesATapOnlyAfterTheLastText) {
    // The dummy carries the same name that Show passes to the guide, which is how the guide finds
    // it.
    const auto slime = SpawnDummy(101, {2, 0, 3}, "shown");
    Show(3);
    StepSeconds(1.5);
    // The ring is centred on the body and not on the feet, so half the height is added before the
    // point is projected.
    const Vec3 middle = slime->Object()->Position() + Vec3::Up * (slime->CollideHeigh / 2);
    EXPECT_LT(
        Distance(Panels::ScreenPoint(Window("UI_MonsterDetailNew/Panel")), Camera::Main()->WorldToScreen(middle).XY()),
        2);
    EXPECT_EQ(TextOf("UI_MonsterDetailNew/Panel/Name/TxtValue/Text"), "Puddle slime");

    Tap("UI_MonsterDetailNew/PanelMask");
    // The tap came after about 1.5 seconds, too early to close the guide. The next one, after more
    // than 3, does.
    EXPECT_EQ(completions, 0);
    StepSeconds(1.6);
    Tap("UI_MonsterDetailNew/PanelMask");
    EXPECT_FALSE(guide);
    // Waits past the time at which the guide would have closed by itself, to show that the
    // callback doesn't run again.
    StepSeconds(11);
    EXPECT_EQ(completions, 1);
}

TEST_F(MonsterGuideTest, ClosesByItselfAndWhenItIsHidden) {
    Show(3);
    StepSeconds(5);
    // Hiding counts as the end of the guide, and showing the object again must not count once
    // more.
    guide->Object()->SetActive(false);
    guide->Object()->SetActive(true);
    EXPECT_EQ(completions, 1) << "the level goes on";

    Show(3);
    // The first guide's own time would run out during this wait, as it began 5 seconds earlier.
    // The count stays at 1 only if hiding has stopped that timer.
    StepSeconds(12);
    EXPECT_EQ(completions, 1);
    StepSeconds(1.5);
    // The guide closes by itself somewhere between 12 and 13.5 seconds.
    EXPECT_EQ(completions, 2);
}

TEST_F(MonsterGuideTest, WithoutARowItLetsTheLevelGoOn) {
    Testing::ExpectError("can not get MonsterFieldGuideInfo: 77");
    Show(77);
    // The callback doesn't run inside SetMsg but within the next two frames, so the caller can
    // finish first.
    EXPECT_EQ(completions, 0);
    StepFrames(2);
    EXPECT_EQ(completions, 1);
}

using PvpRankTest = Testing::HudTest;

TEST_F(PvpRankTest, ShowsEachPlayersShare) {
    AddFile("Resources/Prefabs/UI/Rank.prefab", R"({"components": [{"type": "Game.UI_PvpRank"}], "children": [
      {"name": "Panel", "children": [{"name": "DamageRank", "children": [
        {"name": "Item", "children": [{"name": "Text", "components": [{"type": "UiText"}]}]}]}]}]})");
    StartFight({.girls = 1});
    Open("Rank");
    EXPECT_THAT(Window("Rank")->AllBelow<UiText>(), testing::IsEmpty()) << "offline";

    const auto panel = Part<UI_PvpRank>("Rank");
    Online::FightConfig::_isOnline = true;
    // The first start ran offline and listed nobody, so it is repeated by hand with the flag on.
    // The flag is static and is put back at once, before the fight goes on.
    panel->Started();
    Online::FightConfig::_isOnline = false;
    // The share is already in percent; 12.345 is shown with one decimal.
    Fight::GetLocalTeam()->damageRank = {12.345f};
    StepFrames();
    EXPECT_EQ(Window("Rank")->AllBelow<UiText>().at(0)->Text(), "玩家0 伤害占比：12.3%");
}

using RoyaleWeaponsTest = Testing::HudTest;

TEST_F(RoyaleWeaponsTest, TheSwapListsTheWeaponInHandFirstAndCoolsDown) {
    // The pictures take no hits, so a tap meant for the button can't end on one of them.
    AddFile("Resources/Prefabs/UI/Arms.prefab", R"({
      "components": [{"type": "UiRect"}, {"type": "Canvas", "sortingOrder": 20},
                     {"type": "WeaponSwap", "btn": "Swap", "Pressed": "Pressed", "weaponIcons": ["A", "B", "C"]}],
      "children": [
        {"name": "Swap", "components": [{"type": "UiRect"}, {"type": "HitArea"}, {"type": "Button"}]},
        {"name": "Pressed", "components": [{"type": "Image", "takesHits": false}]},
        {"name": "A", "components": [{"type": "Image", "takesHits": false}]},
        {"name": "B", "components": [{"type": "Image", "takesHits": false}]},
        {"name": "C", "components": [{"type": "Image", "takesHits": false}]}]})");
    // Sets the swap's cooldown to the two seconds that the taps below are timed against.
    AddFile("Setting/config.txt", "[Online]\nECWeaponSwapCD=2\n");
    StartFight({.girls = 1});
    Open("Arms");

    std::vector<std::shared_ptr<WeaponItem>> weapons;
    for (const int kind : {1, 2}) {
        weapons.push_back(ItemMgr::CreateItemAs<WeaponItem>(2, kind, 1, 1));
        // Each weapon gets a picture of its own, so that the order of the icons can be read from
        // their names.
        weapons.back()->TemplateInfo()->IconId = Text::Format("Num/no1_0{0}.png", kind);
    }
    // The weapon in hand is the second of the list, so its picture moves to the front. The third
    // icon has no weapon and is switched off.
    Part<WeaponSwap>("Arms")->Show(weapons, /*inHand=*/1);
    EXPECT_EQ(PictureOf("Arms/A"), "no1_02");
    EXPECT_EQ(PictureOf("Arms/B"), "no1_01");
    EXPECT_FALSE(Part<Image>("Arms/C")->IsEnabled());

    const auto swapsAfter = [this](float seconds) {
        StepSeconds(seconds);
        Tap("Arms/Swap");
        // The picture for the pressed state tells whether the tap was accepted.
        return Part<Image>("Arms/Pressed")->IsEnabled();
    };
    EXPECT_TRUE(swapsAfter(0));
    EXPECT_FALSE(swapsAfter(1));
    // This tap comes 2.5 seconds after the accepted one but only 1.5 after the refused one, so a
    // refused tap must not start the cooldown again.
    EXPECT_TRUE(swapsAfter(1.5f));
}

TEST_F(RoyaleWeaponsTest, TheGaugeIsFullAtAHundredBullets) {
    AddFile("Resources/Prefabs/UI/Gauge.prefab", R"({"children": [
      {"name": "Txt", "components": [{"type": "UiText"}]},
      {"name": "Mask", "children": [{"name": "Hp", "children": [{"name": "Icon", "components": [{"type": "Image"}]}]}]}]})");
    StartFight({.girls = 1});
    Open("Gauge");

    WeaponHp(Window("Gauge")).Show(37);
    EXPECT_EQ(TextOf("Gauge/Txt"), "37");
    // 37 of 100 bullets fill 0.37 of the gauge.
    EXPECT_FLOAT_EQ(FillOf("Gauge/Mask/Hp/Icon"), 0.37f);
}
} // namespace
