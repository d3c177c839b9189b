/*
 * Spawns a slime or a boss in a small battle and checks what a player would see of its body: glow,
 * beams, animation and the layered bar. UnitBodyTest sets up its battle in the constructor, so its
 * tests start with a unit ready to hit. BossBarTest leaves the spawn to each test, because the
 * spawn parameters differ. Fades, flashes and beams move on only when a test steps the time, so
 * most checks follow a step.
 */
#include "engine/animation/Animator.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/Material.h"
#include "engine/render/MeshRenderer.h"
#include "engine/ui/UiText.h"
#include "game/combat/bullets/SchoolLightning.h"
#include "game/combat/units/SchoolCharacterBase.h"
#include "game/ui/widgets/bars/UISlider.h"
#include "testing/fight/UnitsTest.h"

using namespace Engine;
using namespace Game;
using namespace Testing;

namespace {
constexpr int Beam = 900;
constexpr int OtherRay = 901;
constexpr Color Blue{0, 0, 1, 1};
constexpr Color Green{0, 1, 0, 1};
constexpr Color Red{1, 0, 0, 1};

class UnitBodyTest : public UnitsTest {
  protected:
    UnitBodyTest() {
        // The jelly's own glow equals Blue, the colour that the tests expect once a flash or a
        // fade is over.
        AddFile("Resources/Materials/Monster/Jelly.mat",
                R"({"shader": "Standard", "values": {"_Emissive": [0, 0, 1, 1]}})");
        for (const int id : {Beam, OtherRay})
            AddSkill(id, {{"SkillType", "4"}, {"ChildID", "3"}, {"Relation", "Enemy"}});

        // The slime stands at z = 20 and the wall near 14.9, so a beam from the slime should stop
        // close to z = 15.
        StartBattle({.girls = 1, .scenery = WallAt(14.9f)});
        unit = SpawnDummy(Slime, {0, 0, 20});
        body = unit->baseCharacter();
        jelly = unit->GetEffParentSoceket("Blob")->Get<Renderer>();
    }

    // Reads the values laid over the first material slot, not the shared material, which must stay
    // blue throughout.
    Color Glow() const {
        ShaderValues values;
        jelly->ReadOverrides(values, 0);
        return values.GetColor("_Emissive");
    }

    // Starts a buff's fade of the jelly from blue to green.
    SchoolCharacterBase::MatColorChange& FadeToGreen(float seconds) {
        // The returned reference points into mcc, so it must not be used once UpdateColorChanges
        // has erased the fade.
        auto& fade = body->mcc.emplace_back();
        fade.Type = EShaderColorType::_Emissive;
        fade.mc[jelly->SharedMaterial()] = {Blue, Green};
        fade.SetDuration(seconds);
        return fade;
    }

    Ref<SchoolLightning> AddBeam(int skillId) {
        const auto object = Scene::New("Beam", unit->Object());
        const auto beam = object->Add<SchoolLightning>();
        beam->line = Scene::New("Line", object)->Add<LineRenderer>();
        beam->SkillID = skillId;
        return beam;
    }

    UnitRef unit;
    Ref<SchoolCharacterBase> body;
    Ref<Renderer> jelly;
};

TEST_F(UnitBodyTest, AHitFlashesTheBodyAndSparesItsSharedMaterial) {
    Hit(unit, 1, Girl());
    EXPECT_EQ(Glow(), Red);
    EXPECT_EQ(jelly->SharedMaterial()->GetColor("_Emissive"), Blue);

    StepSeconds(0.3);
    EXPECT_EQ(Glow(), Blue);

    // The only band now ends at half health. The slime is still almost full, so the first hit must
    // not flash. The next one takes another half of its maximum and brings it into the band.
    body->EmissiveParam.basic = {{.healthUp = 0.5f, .EmissiveColor = Green}};
    Hit(unit, 1, Girl());
    EXPECT_EQ(Glow(), Blue) << "its health lies in no band";
    Hit(unit, unit->MaxHitPoint() / 2, Girl());
    EXPECT_EQ(Glow(), Green);
}

TEST_F(UnitBodyTest, ABuffsColourFadesInOutlastsFlashesAndFadesOut) {
    auto& fade = FadeToGreen(1);
    // Half of a one-second fade gives a green of about 0.5. The tolerance allows for the length of
    // a frame.
    StepSeconds(0.5);
    EXPECT_NEAR(Glow().g, 0.5f, 0.03f);
    StepSeconds(0.6);
    EXPECT_EQ(Glow(), Green);

    Hit(unit, 1, Girl());
    // The fade has settled by now. If it still wrote its colour each frame, the red would be gone
    // after these frames.
    StepFrames(2);
    EXPECT_EQ(Glow(), Red);
    // When the flash ends, the glow must return to the buff's green and not to the material's
    // blue.
    StepSeconds(0.3);
    EXPECT_EQ(Glow(), Green);

    fade.Restore = true;
    // A duration of 0 makes the next update write the start colour at once and then drop the fade.
    fade.SetDuration(0);
    StepFrames(2);
    EXPECT_EQ(Glow(), Blue);
    EXPECT_TRUE(body->mcc.empty());
}

TEST_F(UnitBodyTest, ASkillGetsItsOwnBeamOrAFreeOneThatEndsAtTheWall) {
    const auto own = AddBeam(Beam);
    const auto free = AddBeam(0);
    body->ClearLighting();

    // No beam carries 901, so the free one takes that number, while the beam of skill 900 must
    // stay dark.
    body->NotifyShowLighting("901");
    StepFrames();
    EXPECT_FALSE(own->bShow);
    ASSERT_TRUE(free->bShow && free->pEnd);
    EXPECT_NEAR(free->pEnd->z, 15, 0.1f);

    body->NotifyShowLighting("900,0.2");
    // Hiding one skill's beam must leave the other one showing.
    body->NotifyHideLightingBySkillID(OtherRay, /*force=*/false);
    EXPECT_TRUE(own->bShow);
    EXPECT_FALSE(free->bShow);

    // A beam may go with the model that carries it.
    Scene::DestroyNow(own->Object());
    // The updates in this step meet a table entry whose beam is gone.
    StepSeconds(0.1);
    EXPECT_FALSE(body->bShowLighting());
}

TEST_F(UnitBodyTest, ScriptsReachABody) {
    Scripts().SetGlobal("body", body);

    RunLua("body:SetAnimtorSpeed(2) body:SetBool('bMove', true)");
    EXPECT_EQ(body->animator()->Speed(), 2);
    EXPECT_TRUE(body->animator()->Bool("bMove"));

    RunLua("body:PlayAnimation('attack')");
    StepFrames();
    EXPECT_EQ(body->animator()->Current().nameHash, Animation::Hash("attack"));

    Scripts().SetGlobal("gear", Scene::New("Gear"));
    // Kept because SwitchParent(nil) must put the body back under this parent.
    const ObjectRef parent = unit->Object()->Parent();
    RunLua("body:SwitchParent(gear)");
    EXPECT_EQ(unit->Object()->Parent(), Find("Gear"));
    RunLua("body:SwitchParent(nil)");
    EXPECT_EQ(unit->Object()->Parent(), parent);

    RunLua("body:DestroySelf()");
    EXPECT_FALSE(unit->HasDamageCom());
}

class BossBarTest : public UnitsTest {
  protected:
    // Spawns a boss with three layers.
    UnitRef Spawn(std::vector<AIData::FSpawnEnemyExtParam> extras = {}) {
        // The bar is drawn on the fight screen, so this battle needs one.
        StartBattle({.girls = 1, .screen = true});
        const auto boss = SpawnMonster({.enemyID = Boss,
                                        .charType = AIData::EAICharType::EACT_Boss,
                                        .IsBornedStartAi = false,
                                        .extParams = extras},
                                       {0, 0, 20});
        EXPECT_TRUE(StepUntil([&] { return !boss->IsInSpawnState(); }, 5));
        return boss;
    }

    static std::string LayersLeft() { return Find("TxtNum")->Get<UiText>()->Text(); }
};

TEST_F(BossBarTest, EmptiesLayerByLayerAndGoesWithTheBoss) {
    const UnitRef boss = Spawn();

    // A layer is 3333 of 10000 units. 90% and 68% hold two whole layers and part of a third, and
    // 50% holds one and a part. The last step heals, so a lost layer must come back.
    for (const auto& [percent, layers] : {std::pair(90, "x3"), {50, "x2"}, {68, "x3"}}) {
        boss->AddHp(boss->MaxHitPoint() * percent / 100 - boss->CurrHitPoint());
        EXPECT_EQ(LayersLeft(), layers) << percent;
    }

    Kill(boss);
    EXPECT_TRUE(StepUntil([] { return !Find("BossHp")->IsActive(); }, 5));
}

TEST_F(BossBarTest, AnEndlessOneRefills) {
    const UnitRef boss = Spawn({{.paramType = AIData::emSpawnExtParamType::InfiniteHpLayer, .paramValue = "110"}});

    // Each hit takes two thirds of a layer.
    for (int hit = 0; hit < 20; ++hit) boss->baseCharacter()->RegisterBloodIcon(true, boss->MaxHitPoint() * 2 / 9);
    StepSeconds(2);

    EXPECT_EQ(LayersLeft(), "∞");
    // Twenty hits take 13 1/3 layers. Refills add whole layers only, so two thirds of a layer must
    // be left.
    EXPECT_NEAR(Find("BossHp")->Child("Blood/Mask")->Get<UISlider>()->Value(), 2 / 3.0f, 0.01f);
}
} // namespace
