/*
 * Builds small scenes from JSON, drives their components through Lua, direct calls and stepped
 * time, and checks the materials, colours, meshes and scales that result. AddRoot gives most tests
 * a root with the component in question above two images, of which only "A" has an authored
 * material; MaterialOf reads what an image holds at that moment. Files and table rows that a
 * component loads are added before its object.
 */
#include "engine/render/MeshRenderer.h"
#include "engine/ui/Image.h"
#include "game/assets/AssetCache.h"
#include "game/config/settings/GSetting.h"
#include "game/ui/widgets/materials/Masks.h"
#include "game/ui/widgets/materials/SubtreeEffects.h"
#include "testing/Log.h"
#include "testing/UiTest.h"

using namespace Engine;
using namespace Testing;

namespace {
struct MaterialTest : UiTest {
    // The images "A" and "B" below a root with one component, which scripts know as `it`.
    ObjectPtr AddRoot(const std::string& type, const std::string& fields) {
        // `fields` is pasted in after a comma, so it must hold at least one JSON member.
        const ObjectPtr root = Add(R"({"name": "Root", "components": [{"type": ")" + type + "\", " + fields + R"(}],
            "children": [{"name": "A", "components": [{"type": "UiRect"}, {"type": "Image", "material": "Materials/Steel"}]},
                         {"name": "B", "components": [{"type": "Image"}]}]})");
        RunLua("it = find('Root'):Get('" + type + "')");
        return root;
    }

    static Ref<Material> MaterialOf(std::string_view image) { return Find<Image>(image)->Material(); }
};
} // namespace

TEST_F(MaterialTest, GreyingSparesExceptionsAndLeavesNothingBehind) {
    const ObjectPtr root = AddRoot("Game.UIGreyEffect", R"("Mat": "Materials/Skin", "GreyException": ["B"])");
    RunLua("it.GreyFactor = 0.25  it.UpdateImmediately = true");
    StepFrames();
    const Ref<Material> grey = MaterialOf("A");
    EXPECT_EQ(grey->GetFloat("_GrayFactor"), 0.25f);
    EXPECT_FALSE(MaterialOf("B"));

    // Destroying the component must put "Steel" back and also end the copy it made, which turns
    // the held reference null.
    Scene::Destroy(root->Get<Game::UIGreyEffect>());
    StepFrames(2);
    EXPECT_EQ(MaterialOf("A")->Name(), "Steel");
    EXPECT_FALSE(grey);
}

TEST_F(MaterialTest, ASecondTintStillRestoresTheFirstColours) {
    const ObjectPtr root = AddRoot("Game.UIColorEffect", R"("_Color": [1, 0, 0, 1])");
    // The second tint must not take the red of the first for the original colour, or disabling
    // would bring back red instead of white.
    RunLua("it._Color = Engine.Color(0, 0, 0, 1)");
    StepFrames();
    EXPECT_EQ(Find<Image>("B")->Color(), Color::Black);
    root->SetActive(false);
    EXPECT_EQ(Find<Image>("B")->Color(), Color::White);
}

TEST_F(MaterialTest, TheScreenMaskKnowsItsPixelsAndItsExceptions) {
    AddRoot("UISpriteMaskAlpha", R"("Mat": "Materials/Skin", "MaskRect": "A")");
    RunLua("it:AddGray(find('B'))");
    StepFrames();
    // A 100 by 100 image centred at (640, 360) has its lower left corner at (590, 310).
    EXPECT_EQ(MaterialOf("A")->GetVector("_MaskRect"), (Vec4{590, 310, 100, 100}));
    EXPECT_EQ(MaterialOf("A")->GetFloat("_UseGray"), 0);
    EXPECT_EQ(MaterialOf("B")->GetFloat("_UseGray"), 1);
}

TEST_F(MaterialTest, AMaskedImageCarriesItsPlaceInTheNearestMask) {
    AddFile("Resources/Materials/Cartoon/UIAlphaMask.mat", R"({"shader": "Standard"})");
    Add(R"({"name": "Outer", "components": [{"type": "Game.AlphaMask"}], "children": [
        {"name": "Inner", "components": [{"type": "UiRect", "size": [200, 400]}, {"type": "Game.AlphaMask"}],
         "children": [{"name": "A", "components": [{"type": "Image"}, {"type": "Game.AlphaMaskableGraphic"}]}]}]})");
    const auto inner = Find<Game::AlphaMask>("Inner");
    // The inner mask has claimed the image, so disabling the outer one must not take its material
    // away.
    Find<Game::AlphaMask>("Outer")->SetEnabled(false);
    ASSERT_TRUE(MaterialOf("A"));
    EXPECT_EQ(MaterialOf("A"), inner->AlphaMaskMaterial());

    Find<UiRect>("A")->SetAnchoredPosition({50, 50});
    StepFrames();
    // Moved by 50, the image's upper right corner lies at (100, 100) from the centre of the 200 by
    // 400 mask: (100 + 100) / 200 = 1 and (100 + 200) / 400 = 0.75.
    EXPECT_THAT(Find<Image>("A")->Mesh().vertices.at(2).uv1, IsAt(1, 0.75f));
    inner->SetEnabled(false);
    EXPECT_FALSE(MaterialOf("A"));
}

TEST_F(MaterialTest, ACutInMaskIsAFanThroughItsChildren) {
    const ObjectPtr root = AddRoot("Game.CutInMask", R"("maskMat": "Materials/Skin")");
    // Two children make no polygon. "C" and "D" bring the corners to four, but only once SetVert
    // has taken them.
    EXPECT_THAT(root->Get<MeshHolder>()->SharedMesh()->Triangles(), testing::IsEmpty());
    for (const char* name : {"C", "D"}) Scene::New(name, root)->Add<UiRect>();
    RunLua("it:SetVert()");
    StepFrames();
    EXPECT_THAT(root->Get<MeshHolder>()->SharedMesh()->Triangles(), testing::ElementsAre(0, 1, 2, 0, 2, 3));
}

TEST_F(MaterialTest, PropertiesGoIntoACopyAndAMissingMaterialWarnsOnce) {
    AddRoot("Game.SetShaderProperty", R"("isUIGraphic": false)");
    // The root has no renderer, so the search for a material fails in each of the frames.
    StepFrames(3);
    EXPECT_THAT(TakeLog(), testing::Contains(testing::HasSubstr("material is null")).Times(1));

    Add(R"({"name": "C", "components": [{"type": "Image", "material": "Materials/Steel"},
        {"type": "Game.SetShaderProperty", "sdPropertys": [{"propType": "Int", "propName": "_N", "number": 2.9}]}]})");
    EXPECT_EQ(MaterialOf("C")->GetFloat("_N"), 2);
    // "A" has the same authored material, which must not have received the value.
    EXPECT_FALSE(MaterialOf("A")->IsSet("_N"));
}

TEST_F(MaterialTest, NoiseStartsOverAtEachShake) {
    AddFile("Resources/Assets/FastShadow/Materials/Unlit-SimpleNoise.mat", R"({"shader": "Standard"})");
    Game::AssetCache::Init();
    AddRoot("Game.Noise_UI", R"("graphic": "B", "shakeIntensity": 3)");
    // The second round starts while the first shake has not been stopped, and must reach the same
    // strength.
    for (int shake = 0; shake < 2; ++shake) {
        RunLua("it:Shake()");
        StepSeconds(0.5);
        EXPECT_NEAR(MaterialOf("B")->GetFloat("_ShakeStrength"), 3, 0.05f);
    }
    RunLua("it:StopShake()");
    EXPECT_FALSE(MaterialOf("B"));
}

TEST_F(MaterialTest, TheCoopScreenRunsOneLoopForEachLine) {
    AddRow("GSetting/GString.txt", {{"Id", "11"}, {"Value", "Assets/_Game/AssetBundle/Materials/Skin.mat"}});
    Game::GSetting::Initialize();
    const ObjectPtr root = AddRoot("Game.CoopEventWhiteMat", R"("objLines": ["A", "B"], "Lines": [{}])");
    const auto offset = [] { return MaterialOf("A")->GetOffset("_Words").y; };
    StepSeconds(1);
    root->SetActive(false);
    root->SetActive(true);
    // Back at its start value after the restart, the offset reaches 0.5 in 0.8 seconds. Below 0.2
    // after 0.8 more, it must have begun another round instead of climbing on.
    EXPECT_EQ(offset(), -0.4f);
    StepSeconds(0.8);
    EXPECT_FLOAT_EQ(offset(), 0.5f);
    StepSeconds(0.8);
    EXPECT_LT(offset(), 0.2f);
}

TEST_F(MaterialTest, AComicsTextHandsItsAlphaToItsOwnMaterial) {
    AddFile("Resources/Materials/Cartoon/MatTextAphlaShader.mat", R"({"shader": "Standard"})");
    Add(R"({"name": "Authored", "components": [{"type": "Game.ColorText", "color": [1, 1, 1, 0.5]}]})");
    Add(R"({"name": "Faded", "components": [{"type": "Game.ColorText"}]})");

    RunLua("find('Faded'):Get('Game.ColorText').color = Engine.Color(1, 1, 1, 0.25)");
    EXPECT_EQ(Find<Graphic>("Faded")->Material()->GetFloat("_Aphla"), 0.25f);
    // Still 0.5 after the other text was set to 0.25, so the two do not share a material.
    EXPECT_EQ(Find<Graphic>("Authored")->Material()->GetFloat("_Aphla"), 0.5f);
}

TEST_F(MaterialTest, ACardsAuthoredTweenRunsOnlyWhileAScriptWantsIt) {
    const ObjectPtr card = Add(R"({"name": "Card", "components": [{"type": "UICardMainEffect"},
        {"type": "TweenAnimation", "kind": "Scale", "end": [3, 3, 3, 0], "seconds": 2, "ease": "Linear"}]})");
    const auto scaleAfter = [&](const std::string& script) {
        RunLua("it = find('Card'):Get('UICardMainEffect')  " + script);
        StepSeconds(0.5);
        return card->LocalScale().x;
    };

    // The scale goes from 1 to 3 in 2 seconds, so half a second adds 0.5. The stop holds 1.5, and
    // the next start goes on from there to 2.
    EXPECT_EQ(scaleAfter(""), 1);
    EXPECT_NEAR(scaleAfter("it:SetTweenStart()"), 1.5f, 0.05f);
    EXPECT_NEAR(scaleAfter("it:SetTweenStop()"), 1.5f, 0.05f);
    EXPECT_NEAR(scaleAfter("it:SetTweenStart()"), 2, 0.1f);
}
