/*
 * Plays the draws of cards and weapons on sample rooms, stepping the time by hand and checking
 * states just before and just after each expected moment. CardStage sets up the screen and the
 * card room and drags the door through its own event handlers. WeaponStage gives the player one
 * weapon, then charges, previews and shows it. Durations in the checks come from the sample rooms
 * and the components' settings, so a change there shifts the expected times.
 */
#include "engine/input/Input.h"
#include "engine/render/Material.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "features/gacha/GachaCamera.h"
#include "features/gacha/GachaCat.h"
#include "features/gacha/GachaLoader.h"
#include "features/gacha/GachaOpener.h"
#include "features/gacha/MaskController.h"
#include "features/gacha/WQGachaCamera.h"
#include "game/assets/AssetCache.h"
#include "game/items/catalogue/ItemMgr.h"
#include "game/items/inventory/EquipManager.h"
#include "game/ui/widgets/Panels.h"
#include "protocol/gsproto/Items.h"
#include "testing/GameTest.h"

using namespace Engine;
using namespace Game;
using Testing::StepFrames, Testing::StepSeconds;

namespace {
constexpr int UsualSuit = 1;

struct CardStage : Testing::GameTest {
    void SetUp() override {
        StartServices();
        ItemMgr::Initialize();
        AssetCache::Init();
        screen = Panels::Instantiate("UI/UI_Gacha.prefab");
        screen->SetName("UI_Gacha");
        screen->Child("Door")->SetActive(true);
        GachaLoader::ins().LoadJSK();
        // The room needs to have come alive before `ins` is read.
        StepFrames(2);
        stage = GachaCamera::ins;
    }

    // Moves the curtain as a drag of so many pixels does.
    void Drag(float pixels) const {
        // One event carries the whole distance, and the release follows at once, so a drag short
        // of DragRange begins to fall back right here.
        const auto data = std::make_shared<PointerData>();
        const auto door = screen->Child("Door")->Get<GachaOpener>();
        door->OnBeginDrag(data);
        data->movement = {pixels, 0};
        door->OnDrag(data);
        door->OnEndDrag(data);
    }

    float Drawn() const { return screen->Child("Door")->Get<GachaOpener>()->delta; }

    Ref<SceneObject> screen;
    Ref<GachaCamera> stage;
};

TEST_F(CardStage, AShortDragFallsBackAndALongOneOpensOnce) {
    constexpr float CameraMove = 1; // seconds, in the sample's start scene
    // The delay is the wait before the camera moves. For the rarity 4 nothing has opened after 3.2
    // seconds, and by 3.4 seconds it has.
    for (const auto& [rarity, delay] : {std::pair(4, 2.3f), {2, 0.8f}}) {
        SCOPED_TRACE(rarity);
        int opened = 0;
        stage->ShowStartSence("SenceStart", rarity, [&] { ++opened; });
        EXPECT_GT(stage->gachaCat->Object()->Position().z, 1) << "the cats sit in front of the curtain";
        // Opening the door may have hidden it in the round before.
        screen->Child("Door")->SetActive(true);

        // 300 of 500 pixels are 0.6, short of the 0.7 that opens the door. The fall takes 0.2
        // seconds, so 0.25 suffice.
        Drag(300);
        EXPECT_FLOAT_EQ(Drawn(), 0.6f);
        StepSeconds(0.25);
        EXPECT_EQ(Drawn(), 0);
        EXPECT_FALSE(stage->isCardAnimating);

        // 360 pixels give 0.72 and open the door. The second drag meets a running animation and
        // must not open it again.
        Drag(360);
        EXPECT_TRUE(stage->isCardAnimating);
        Drag(360);
        StepSeconds(delay + CameraMove - 0.1);
        EXPECT_EQ(opened, 0);
        StepSeconds(0.2);
        EXPECT_EQ(opened, 1);
    }
}

TEST_F(CardStage, ASceneCallsBackBeforeItsCameraStops) {
    constexpr float Clip = 3; // seconds
    stage->ShowStartSence("SenceStart", 1, {});
    stage->SetBathGirl(/*girl=*/1, /*index=*/1, /*soap=*/4, "SenceA4", UsualSuit, /*randomPos=*/false);
    bool isOver = false;
    stage->ShowSence("SenceA4", [&] { isOver = true; });

    // Waits out the wipe, if there is one. With a wipe of 1 second the callback is still due at
    // 1.05 and has come by 2.05, well before the clip of 3 seconds ends.
    StepSeconds(stage->LastPoint && MaskController::ins ? MaskController::ins->allTime + 0.05 : 0);
    EXPECT_EQ(stage->LastPoint->Name(), "SenceA4");
    EXPECT_FALSE(stage->programPoint->Child("SenceStart")->IsActive());
    EXPECT_EQ(stage->LastPoint->Child("Characters/cheer@")->ChildCount(), 1);
    EXPECT_FALSE(isOver);
    StepSeconds(Clip - 2);
    EXPECT_TRUE(isOver);

    // Here the scene to leave and the scene to enter are one, so hiding the old one must not hide
    // the new.
    stage->ShowSence("SenceA4", [] {});
    StepSeconds(1.1);
    EXPECT_TRUE(stage->LastPoint->IsActive()) << "the same scene again";
}

TEST_F(CardStage, RefusesWhatDoesNotExistAndBearsToBeLeft) {
    Testing::ExpectError("can't be drawn with the rarity 5");
    // The place 7 is logged as index 6, since the message counts from 0.
    Testing::ExpectError("SenceA4    index:6  girl:1");
    Testing::ExpectError("子节点的数量不符合");
    Testing::ExpectError("no draw of the rarity 0");
    stage->SetBathGirl(1, 1, 5, "SenceA4", UsualSuit, false);
    stage->SetBathGirl(1, 7, 4, "SenceA4", UsualSuit, false);
    stage->ShowStartSence("SenceStart", 0, {});

    stage->ShowStartSence("SenceStart", 4, {});
    stage->gachaCat->catCount = 7;
    stage->gachaCat->CatMove();
    // 400 pixels open the door, so the scene is left in the middle of the opening. The 5 seconds
    // after it give pending timers the chance to fire without their room.
    Drag(400);
    StepSeconds(0.5);
    Scene::LoadNow("Empty");
    StepSeconds(5);
    EXPECT_FALSE(GachaCamera::ins);
}

struct WeaponStage : Testing::GameTest {
    void SetUp() override {
        StartServices();
        ItemMgr::Initialize();
        gsproto::ItemInfo pistol;
        pistol.set_guid(Pistol);
        pistol.set_genre(2);
        pistol.set_detail(1);
        pistol.set_particular(1);
        pistol.set_level(1);
        pistol.set_count(1);
        EquipManager::Instance().AddWeapon(pistol, /*notify=*/false);

        GachaLoader::ins().LoadWQK();
        StepFrames(2);
        room = WQGachaCamera::ins;
        room->SetWeaponRarity(2);
    }

    // The room writes the share of the charge into each wall, so the first one can stand for all.
    float Lit() const { return room->surface.front()->Get<MeshRenderer>()->OwnMaterial()->GetFloat("_OffOn"); }

    static constexpr std::uint32_t Pistol = 7;
    Ref<WQGachaCamera> room;
};

TEST_F(WeaponStage, AChargeRunsBackOrCompletesOnce) {
    int charged = 0;
    const auto press = [&](double seconds) {
        room->StartPressEffect([&] { ++charged; });
        StepSeconds(seconds);
        room->EndPressEffect();
    };

    // A charge takes 2 seconds in the sample, so 0.3 seconds light the walls to 0.15, give or take
    // a frame. Running back takes as long as the press did.
    press(0.3);
    EXPECT_NEAR(Lit(), 0.15f, 0.011f);
    StepSeconds(0.5);
    EXPECT_EQ(Lit(), 0);
    EXPECT_EQ(charged, 0);

    // This is held long enough to complete after the release: at 1.95 seconds nothing has
    // happened, at 2.05 the callback has run.
    press(1.2);
    StepSeconds(0.75);
    EXPECT_EQ(charged, 0);
    StepSeconds(0.1);
    EXPECT_EQ(charged, 1);
    StepSeconds(3);
    EXPECT_EQ(charged, 1);
}

TEST_F(WeaponStage, ThePreviewSurvivesAScreenThatClosesOnTheWay) {
    // CameraAnimation calls this Lua function and finds the objects below by their paths, so the
    // names must match.
    RunLua("UI = {Call = function() end}");
    const auto window = Scene::New("UI_WeaponSystemNEW", Scene::New("UI"));
    Scene::New("Panel", window);
    const auto anchor = Scene::New("Anchor", Scene::New("CanvasCamera"));
    room->CameraAnimation();
    StepSeconds(0.5);
    EXPECT_GT(anchor->Position().x, 10) << "it slides along with the panel";
    // The panel is gone in mid-slide, yet the anchor must still return to its start.
    Scene::DestroyNow(window);
    StepSeconds(1);
    ASSERT_TRUE(anchor);
    EXPECT_EQ(anchor->Position(), Vec3());
}

TEST_F(WeaponStage, TheWeaponComesWithItsButton) {
    int shown = 0;
    room->ShowWeapon(Pistol, [&] { ++shown; });
    // The callback waits for the dissolve of 2 seconds, while the weapon hangs in its place from
    // the start.
    StepSeconds(1.9);
    EXPECT_EQ(shown, 0);
    EXPECT_EQ(room->weaponPos->ChildCount(), 1);
    StepSeconds(0.2);
    EXPECT_EQ(shown, 1);

    Testing::ExpectError("no weapon 99");
    room->ShowWeapon(99, {});
    // Stored for a single draw, the 4 lies beyond the three effects of a ten draw, so the last of
    // them must be taken.
    room->SetWeaponRarity(4);
    room->isTen = true; // too late for that weapon
    room->ShowWeaponEffect();
    room->SetActive(false);
    EXPECT_EQ(room->weaponPos->ChildCount(), 0);
}
} // namespace
