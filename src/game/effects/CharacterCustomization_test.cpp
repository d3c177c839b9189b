/*
 * Checks how the skinned meshes of separate parts end up in one renderer on a figure, and how
 * static batching and material overrides treat that figure. Each test starts with a new chain of
 * Figure, Spine and Head, and with three part prefabs that hold one mesh on one bone. The bones
 * and materials of the merged renderer therefore tell which parts went in, and in what order.
 */
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "game/effects/CharacterCustomization.h"
#include "game/ui/widgets/Panels.h"
#include "testing/GameTest.h"

using namespace Engine;
using testing::ElementsAre;

namespace {
class CharacterCustomizationTest : public Testing::GameTest {
  protected:
    void SetUp() override {
        AddPart("Head", "Materials/Skin");
        AddPart("Spine", "Materials/Steel");
        AddPart("Tail", "Materials/Skin");
        StartServices();

        figure = Scene::New("Figure");
        spine = Scene::New("Spine", figure);
        head = Scene::New("Head", spine);
    }

    // A part with one mesh on the bone of its name.
    void AddPart(const std::string& bone, const std::string& material) {
        // AddPart fills in BONE and LOOK. The bone path starts at the Mesh object, so it climbs to
        // the part's root and comes down to the bone beside it.
        constexpr std::string_view Part = R"({"children": [{"name": "BONE"}, {"name": "Mesh", "components": [
          {"type": "SkinnedMeshRenderer", "mesh": "Meshes/RigidCube", "bones": ["../BONE"], "sharedMaterial": "LOOK"}]}]})";
        AddFile("Resources/Prefabs/" + bone + ".prefab",
                Text::Replace(Text::Replace(Part, "BONE", bone), "LOOK", material));
    }

    static Ref<SceneObject> Make(const std::string& bone) { return Game::Panels::Instantiate(bone + ".prefab"); }

    Ref<SkinnedMeshRenderer> Merged() const { return figure->Get<SkinnedMeshRenderer>(); }

    Ref<SceneObject> figure;
    Ref<SceneObject> spine;
    Ref<SceneObject> head;
};

TEST_F(CharacterCustomizationTest, BindsThePartsToTheFiguresOwnBones) {
    const auto body = Make("Spine");
    CharacterCustomization::ComineMeshs(figure, Make("Head"), body);
    Testing::StepFrames();

    EXPECT_THAT(Merged()->bones, ElementsAre(head, spine));
    EXPECT_EQ(Merged()->mesh->PartCount(), 2);
    EXPECT_EQ(Merged()->SharedMaterials().at(1)->Name(), "Steel");
    EXPECT_FLOAT_EQ(figure->LocalScale().y, 1.2f);
    EXPECT_FALSE(body->Child("Mesh"));
}

TEST_F(CharacterCustomizationTest, BatchingLeavesTheSceneAsItWas) {
    spine->SetPosition({1, 2, 3});
    const auto lamp = Scene::New("Lamp", figure);
    for (const bool isLate : {false, true}) {
        const auto batching = figure->Add<SceneStaticBatching>();
        // The list mixes a child, an object outside the figure and a null. In the late run the
        // outsider is destroyed before the delay of half a second is over, which the 0.6 seconds
        // outlast.
        batching->exclude = {spine, Scene::New("Gone"), nullptr};
        batching->delay = isLate;
        if (isLate) Scene::DestroyNow(batching->exclude[1]);
        Testing::StepSeconds(0.6);
        EXPECT_THAT(figure->Children(), ElementsAre(spine, lamp)) << isLate;
        EXPECT_EQ(spine->Position(), (Vec3{1, 2, 3}));
    }
}

// A mesh refers to its bones by index, so an unknown bone must keep its slot: the root fills slot
// 0 for Tail, and Spine stays at 1.
TEST_F(CharacterCustomizationTest, AMissingBoneShiftsNoOther) {
    Testing::ExpectError("no bone \"Tail\"");
    CharacterCustomization::ComineMeshs(figure, Make("Tail"), Make("Spine"));
    EXPECT_THAT(Merged()->bones, ElementsAre(figure, spine));
}

TEST_F(CharacterCustomizationTest, AMergedMeshEndsWithItsSuccessorOrItsFigure) {
    CharacterCustomization::ComineMeshs(figure, Make("Head"), {});
    const auto first = Merged()->mesh;
    CharacterCustomization::ComineMeshs(figure, Make("Head"), {});
    const auto second = Merged()->mesh;
    Testing::StepFrames();
    EXPECT_FALSE(first);
    EXPECT_TRUE(second);

    Scene::Destroy(figure);
    Testing::StepFrames(2);
    EXPECT_FALSE(second);
}

TEST_F(CharacterCustomizationTest, OverlappingPartsCountOnce) {
    for (const char* part : {"Head", "Spine"}) Make(part)->SetParent(figure);
    // All four arguments lead to the same two meshes. Two cubes of 24 vertices make 48, and twenty
    // rounds would show a merge that feeds on its own result.
    for (int i = 0; i < 20; ++i) CharacterCustomization::ComineMeshs(figure, figure, figure, figure, figure);
    EXPECT_EQ(Merged()->mesh->PartCount(), 2);
    EXPECT_EQ(Merged()->mesh->Vertices().size(), 48u);
    EXPECT_EQ(Merged()->bones.size(), 2u);
}

TEST_F(CharacterCustomizationTest, OneRestoreUndoesAnyNumberOfOverrides) {
    CharacterCustomization::ComineMeshs(figure, Make("Head"), Make("Spine"));
    const auto own = Merged()->SharedMaterials();
    const Ref<Material> ice = new Material();

    CharactorMaterials::Override(figure, ice);
    // Had this second call saved the materials it found, Restore would bring back the ice instead
    // of the renderer's own.
    CharactorMaterials::Override(figure, new Material());
    EXPECT_THAT(Merged()->SharedMaterials(), ElementsAre(ice, ice));

    CharactorMaterials::Restore(figure);
    EXPECT_EQ(Merged()->SharedMaterials(), own);
}
} // namespace
