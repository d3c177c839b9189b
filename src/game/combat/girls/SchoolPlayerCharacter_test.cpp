/*
 * Checks how a girl's body looks through hiding, transformations, weapon changes, cloaks and hits,
 * and how her face changes its expression. The body tests add their table rows, prefabs and files
 * first, call Start to begin a fight, and then act through the girl's controller, her fight data
 * or her body. The expression tests need no fight: their constructor builds a bare model with a
 * face and hands it to the scripts. Both kinds move time on in steps and then read renderers,
 * materials or animator values, so the lengths of the steps have to fit the durations under test.
 */
#include "engine/image/Png.h"
#include "engine/render/Material.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Texture.h"
#include "game/assets/AssetCache.h"
#include "game/assets/Assets.h"
#include "game/combat/girls/PlayerExpression.h"
#include "game/combat/weapons/SchoolWeaponBase.h"
#include "game/utils/Layers.h"
#include "testing/fight/GirlTest.h"

using namespace Engine;
using namespace Game;
using namespace Testing;

namespace {
class GirlBodyTest : public GirlTest {
  protected:
    // Returns the renderers of her model that are drawn.
    std::size_t VisibleParts() const {
        return std::ranges::count_if(body->Model()->AllBelow<Renderer>(),
                                     [](const auto& part) { return part->IsEnabled(); });
    }

    // Reads the shared materials in matInfos, which BuildCharacterMaterials fills from the
    // renderers of the shown look, so another look shows up as other names.
    std::vector<std::string> MaterialNames() const {
        std::vector<std::string> names;
        for (const auto& slot : body->matInfos) names.push_back(slot.sharedMat->Name());
        return names;
    }
};

// The second hide, with weight 0, must not take the place of the first: a show with weight 1
// changes nothing, and one with the CG weight is enough to bring her back.
TEST_F(GirlBodyTest, OnlyARequestOfTheSameWeightShowsHerAgain) {
    Start();
    const std::size_t parts = VisibleParts();
    const auto hide = [&](bool isHidden, int weight) { body->HidenSelf(isHidden, true, /*isAllRender=*/true, weight); };

    hide(true, SchoolPlayerCharacter::HideSelfWeightCG);
    hide(true, 0);
    hide(false, 1);
    EXPECT_EQ(VisibleParts(), 0u);

    hide(false, SchoolPlayerCharacter::HideSelfWeightCG);
    EXPECT_EQ(VisibleParts(), parts);

    // She is fully shown again by now, so the count of 0 that follows is the work of the merge
    // alone.
    girl->OnMerge(true);
    EXPECT_EQ(VisibleParts(), 0u) << "hair and weapon go with the model";
    girl->OnMerge(false);
    EXPECT_EQ(VisibleParts(), parts);
}

TEST_F(GirlBodyTest, ALaterTransformationOutlastsAnEarlierOneAndEndsInHerOwnLook) {
    AddRow("Feature/GirlTransformer.txt", {{"Id", "900"},
                                           {"Face", "Character/Girl02/head/head.prefab"},
                                           {"Body", "Character/Girl02/body/body.prefab"},
                                           {"Hair", "Character/Girl02/hair/hair.prefab"}});
    Start();
    const auto own = MaterialNames();

    // The first change would end at 1.0 s. The second is asked for at 0.6 s and ends at 1.6 s, so
    // the look at 1.2 s must still be the borrowed one, and the look at 1.8 s her own.
    girl->GirlTransformers(900, 1);
    StepSeconds(0.6);
    girl->GirlTransformers(900, 1);
    StepSeconds(0.6);
    EXPECT_NE(MaterialNames(), own);

    StepSeconds(0.6);
    EXPECT_EQ(MaterialNames(), own);
    EXPECT_TRUE(ShowsWeapon());
}

TEST_F(GirlBodyTest, ANewWeaponBringsItsModelAndAnimatorAndLeavesNothingBehind) {
    Start({.girls = 2});
    // Kept so that the test can still ask for the old model after Weapons[0] has been replaced.
    const ObjectRef pistol = girl->Weapons[0];

    // The change is made on the fight data alone; model, animator and layer have to follow from it
    // by themselves.
    girl->fightingData->ChangeWeapon(Girl(1)->fightingData->Weapon);
    StepFrames();

    EXPECT_EQ(body->animatorName, "Weapon_Rifle");
    EXPECT_FALSE(body->Model()->IsOrIsAbove(pistol));
    EXPECT_EQ(girl->Weapons[0]->Layer(), Game::Layers::Pawn);
    // A single child means that the old model has left the socket and the new one wasn't attached
    // twice.
    EXPECT_EQ(girl->Weapons[0]->Parent()->Children().size(), 1u);
    EXPECT_THAT(body->Model()->All<SchoolWeaponBase>(), testing::ElementsAre(girl->CurrentWeapon()));
}

TEST_F(GirlBodyTest, HerCloakFollowsHerAnimatorAndHerPendantHangsInHerHair) {
    // The socket belongs to the hair prefab, so the pendant can only be found there if it was hung
    // up after the hair was built.
    AddPrefab("Character/Girl01/hair/hair", R"({"children": [{"name": "pendant_socket"}]})");
    AddPrefab("Pendant");
    AddPrefab("Cloak", R"({"components": [{"type": "Animator"}]})");
    // The parameters are the three that SyncAnim copies to any follower; the combo ones are needed
    // only with a multi-operation weapon.
    AddFile("Resources/Prefabs/Cloak.controller", R"({"parameters": {"speed": 0.0, "valX": 0.0, "valY": 0.0},
      "layers": [{"name": "Base Layer", "start": "hang", "states": [{"name": "hang"}]}]})");
    AddRow("Feature/ModelList.txt", {{"Id", "900"}, {"ModelName", "Cloak.prefab"}});
    Start();

    // Scripts choose the cloak; the pendant is the second model of her body's slot.
    RunLua("GirlCommon.GirlCloakModelId = function() return 900 end");
    // Runs after the script function is replaced, so that the look can take in model 900, which
    // the ModelList row turns into Cloak.prefab.
    girl->fightingData->RefreshFeature();
    auto& look = const_cast<PlayerFightingData::Feature&>(girl->fightingData->FeatureInfo());
    look[emEquipType::Body]["Spine"] = "Pendant.prefab";

    // The second round rebuilds a girl who wears both already; a count of 2 would mean that the
    // old ones were left hanging.
    for (int round = 0; round < 2; ++round) {
        body->ChangePlayer(/*resetWeapon=*/false);
        for (const char* socket : {"CloakSocket", "pendant_socket"})
            EXPECT_EQ(girl->GetEffParentSoceket(socket)->Children().size(), 1u) << socket;
    }

    ASSERT_TRUE(body->CloakAnimator());
    body->ChangeCloakAnimatorController("Cloak.controller");
    Walk(Vec3::Forward, 0.2f);
    // Nothing here sets the cloak's speed directly: it has to arrive from the head animator while
    // she walks.
    EXPECT_EQ(body->CloakAnimator()->Float("speed"), 5);
}

TEST_F(GirlBodyTest, AHitFlashesHerBodyButNotHerWeapon) {
    // Both materials start with a black emissive value, so red can only come from the flash.
    AddFile("Resources/Materials/Skin.mat", R"({"shader": "Standard", "values": {"_Emissive": [0, 0, 0, 1]}})");
    // The weapon has a skinned mesh, the kind that AppendWeaponSlots looks for first.
    AddPrefab("Weapon/pistol", R"({"children": [{"name": "bulletSocket"}], "components": [
      {"type": "SkinnedMeshRenderer", "mesh": "Meshes/Cube", "sharedMaterial": "Steel"}]})");
    AddFile("Resources/Steel.mat", R"({"shader": "Standard", "values": {"_Emissive": [0, 0, 0, 1]}})");
    Start();

    const auto redSlots = [&] {
        return std::ranges::count_if(body->matInfos, [](const auto& slot) {
            ShaderValues values;
            // Reads the override of this one slot, not the material, because the flash is written
            // per renderer and slot.
            slot.render->ReadOverrides(values, slot.matId);
            return values.GetColor("_Emissive").r == 1;
        });
    };

    Hit(girl, 10, SpawnDummy(Slime, {0, 0, 20}));
    EXPECT_GT(redSlots(), 0);
    // Asks for no override at all, which is stricter than not red: even the black of ResetColor
    // would fail it.
    EXPECT_FALSE(girl->Weapons[0]->Get<Renderer>()->HasOverrides());
    StepSeconds(0.3);
    EXPECT_EQ(redSlots(), 0);
}

class ExpressionTest : public GameTest {
  protected:
    static constexpr int Resting = 1;
    static constexpr int Smile = 70; // two pictures, for half a second each
    static constexpr int Shock = 71; // nothing but the resting face may cover it

    ExpressionTest() {
        // Face 71 comes first and face 70 second, so "glad" is shown before "calm". The whole
        // expression lasts 3 seconds.
        AddRow("Feature/ExpressionList.txt", {{"Id", "70"},
                                              {"Type", "70"},
                                              {"IsCover", "1"},
                                              {"continueTime", "3"},
                                              {"ActionName", "climb"},
                                              {"FaceId1", "71"},
                                              {"faceTime1", "0.5"},
                                              {"FaceId2", "70"},
                                              {"faceTime2", "0.5"}});
        AddRow("Feature/ExpressionList.txt", {{"Id", "71"}, {"Type", "71"}});
        // Gives girl 3 her normal state with type 1, the value of Resting to which the tests
        // expect her to return.
        AddRow("Feature/ExpressionList.txt",
               {{"Id", "72"}, {"Type", "1"}, {"GirlIds", "3"}, {"IsNormalState", "1"}, {"IsCover", "1"}});
        AddRow("Feature/ExpressionPathList.txt", {{"Id", "70"}, {"ExpressionPath3", "calm"}});
        AddRow("Feature/ExpressionPathList.txt", {{"Id", "71"}, {"ExpressionPath3", "glad"}});

        AddFile("Resources/Prefabs/face.mat", R"({"shader": "Standard"})");
        // One pixel of four bytes will do, since the tests compare the pictures only by name.
        const Bytes picture = WritePng({.width = 1, .height = 1, .pixels = Bytes(4)});
        for (const std::string name : {"calm", "glad"})
            AddFile("Resources/Textures/Biaoqing/" + name + ".png", std::string(picture.begin(), picture.end()));
        StartServices();
        AssetCache::Init();

        const auto model = Scene::New("Model");
        head = model->Add<SkinnedMeshRenderer>();
        head->SetSharedMaterial(Assets::Load<Material>("face.mat", Assets::Way::Temp10));
        face = model->Add<PlayerExpression>();
        face->SetGirlIndex(3);
        face->SetSkinnedMeshRenderer(head);
        // Makes the component reachable as `face` in the scripts that the tests run.
        Scripts().SetGlobal("face", face);
    }

    std::string Picture() const { return head->OwnMaterial()->GetTexture("_Diffuse")->Name(); }

    Ref<SkinnedMeshRenderer> head;
    Ref<PlayerExpression> face;
};

TEST_F(ExpressionTest, LoopsItsPicturesAndReturnsToRest) {
    RunLua("face:ConditionChangeExpression(70)");
    // Moves to the middle of the first half second. The checks then fall at 0.25, 0.75, 1.25 and
    // 1.75 s, well away from the changes at 0.5, 1.0 and 1.5 s.
    StepSeconds(0.25);

    for (const char* picture : {"glad", "calm", "glad", "calm"}) {
        EXPECT_EQ(Picture(), picture);
        StepSeconds(0.5);
    }

    EXPECT_EQ(face->CurrentType(), Smile);
    // From 2.25 s to 3.25 s, past the 3 seconds of the row.
    StepSeconds(1);
    EXPECT_EQ(face->CurrentType(), Resting);
}

TEST_F(ExpressionTest, OneThatAllowsNoCoverStaysForItsTime) {
    // Shock is asked for with 2 seconds. Neither Smile nor 99, for which no row was added here,
    // may replace it: it still shows at 1.5 s and is over at 2.1 s.
    RunLua(
        "face:ConditionChangeExpression(71, 2) face:ConditionChangeExpression(70) face:ConditionChangeExpression(99)");
    StepSeconds(1.5);
    EXPECT_EQ(face->CurrentType(), Shock);

    StepSeconds(0.6);
    EXPECT_EQ(face->CurrentType(), Resting);
}

TEST_F(ExpressionTest, AClipChoosesAnExpressionForItsLength) {
    const auto animator = face->Object()->Add<Animator>();
    animator->SetController(Assets::Load<AnimatorController>(
        "Character/Player/AnimatorController/Player_Body/VehicleRider.controller", Assets::Way::Temp10));

    // Row 70 names the action "climb", not this state, so the match has to come from the clip that
    // the state plays.
    animator->Play("mech_off");
    StepFrames(3);
    EXPECT_EQ(face->CurrentType(), Smile);

    // Only a few frames have passed, far fewer than the row's 3 seconds, so it is the change of
    // clip that ends the smile.
    animator->Play("seated");
    StepFrames(3);
    EXPECT_EQ(face->CurrentType(), Resting);
}

TEST_F(ExpressionTest, ScriptsAddAndDeleteRows) {
    // One more than 72, the highest id that the constructor adds.
    EXPECT_EQ(Eval<int>("face:GetNewExpressionID()"), 73);

    // The row is kept in a script variable, so it can be added again after its deletion. Deleting
    // nil must return false, and adding nil must do no harm.
    RunLua("row = face:GetExpression(71) assert(face:DeleteOneExpression(row) and not face:DeleteOneExpression(nil))");
    EXPECT_FALSE(Eval<bool>("face:ContianType(71)"));

    RunLua("face:AddOneExpression(nil) face:AddOneExpression(row)");
    EXPECT_TRUE(Eval<bool>("face:ContianType(71)"));
}
} // namespace
