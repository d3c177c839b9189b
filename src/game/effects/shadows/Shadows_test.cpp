/*
 * Runs battles for some frames and checks the meshes, counts and shader values that the shadow
 * components leave behind. The tests read the managers' meshes directly, so they depend on four
 * vertices per quad and on the order of quads and parts. They also cover what happens when a unit,
 * guide or light camera is destroyed.
 */
#include "core/events/Events.h"
#include "engine/render/Camera.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/effects/shadows/FastGuideManager.h"
#include "game/effects/shadows/FastShadowManager.h"
#include "game/effects/shadows/SimpleShadowMap.h"
#include "game/fight/level/LevelGuider.h"
#include "testing/fight/BattleTest.h"

using namespace Engine;
using Testing::StepFrames;

namespace {
using Shadows = Testing::BattleTest;

const Mesh& MeshOf(const Component& manager) { return *manager.Object()->Get<MeshHolder>()->SharedMesh(); }

TEST_F(Shadows, LieOnTheGroundUnderTheirUnitsUntilThoseAreGone) {
    StartBattle({.girls = 1});
    const auto prop = Scene::New("Prop");
    // The prop has no unit controller, so it is registered directly under an index of its own.
    FastShadowManager::Manager()->AddShadowSimple(999, *prop->Add<FastShadowComponent>());
    MoveGirl(0, {2, 0, 1});
    StepFrames(5);

    const Mesh& mesh = MeshOf(*FastShadowManager::Manager());
    ASSERT_EQ(mesh.Vertices().size(), 8u);
    // Opposite corners of the first quad, the girl's, have the square's centre between them. Its
    // height is the 0.05 of the raised plane plus the lift of 0.01.
    const Vec3 centre = (mesh.Vertices()[0] + mesh.Vertices()[2]) / 2;
    EXPECT_LT(Distance(centre, {2, 0.06f, 1}), 0.05f);

    FastShadowManager::DisEnableShadowSimple(Girl()->Index());
    Scene::DestroyNow(prop);
    StepFrames(2);
    // The prop's quad is dropped with its object, while the hidden girl's stays with all corners
    // at zero: one quad, four vertices.
    EXPECT_THAT(mesh.Vertices(), testing::AllOf(testing::SizeIs(4), testing::Each(Vec3{})));
}

TEST_F(Shadows, TheGuideTellsEnemiesFromFriendsAndGoesWithItsObject) {
    StartBattle({.girls = 0});
    const auto guide = Scene::New("Guide")->Add<FastShadowComponent>();
    // Enabled() registers the event only for a guide, so the component is switched off and on
    // around the change of type.
    guide->SetEnabled(false);
    guide->m_isGuideType = true;
    guide->SetEnabled(true);
    const auto markers = std::make_shared<Game::GuideMarkers>();
    for (int i = 0; i < 8; ++i) markers->all.push_back(Scene::New("Marker"));
    // Index 5 is the last of the six places, so this marker takes a place without being shown; the
    // two after it are past the limit.
    markers->all[5]->SetActive(false);
    Game::Events::Dispatch(Game::Events::Type::OnUpdateFbGuideEnemy, markers, /*friends=*/2);
    StepFrames(3);

    const Mesh& mesh = MeshOf(*FastGuideManager::Manager());
    // Each quad has two triangles and so six indices.
    EXPECT_EQ(mesh.Triangles(2).size(), 3 * 6u) << "five of the first six are shown, and three of them are enemies";
    // The corner lies at about 0.7 * 2.7 * 1.41 = 2.67 metres from the guide.
    EXPECT_LT(guide->corners_guide_compass_ext[0].x, -2) << "the ring's first corner points to -x";

    Scene::DestroyNow(guide->Object());
    StepFrames();
    EXPECT_TRUE(mesh.Vertices().empty());
}

TEST_F(Shadows, TheSquadBringsAGuideThatPointsAtADistantMonster) {
    StartBattle({.girls = 1});
    SpawnDummy(/*slime*/ 101, {12, 0, 0});
    StepFrames(5);

    // Reading the count from a script also checks that the member is described under this name.
    Scripts().SetGlobal("guide", Game::LevelGuider::Instance->Object()->Get<FastShadowComponent>());
    EXPECT_EQ(Eval("tostring(guide.corners_guide_enemy_count)"), "1");
    const Mesh& mesh = MeshOf(*FastGuideManager::Manager());
    EXPECT_GT(mesh.Vertices()[8].x, 2) << "the first marker comes after the compass and the ring";
}

TEST_F(Shadows, TheShadowMapIsCentredOnTheSquad) {
    StartBattle({.girls = 1});
    const auto map = Camera::Main()->Object()->Add<SimpleShadowMap>();
    StepFrames(2);
    EXPECT_TRUE(Shader::HasKeyword("_ReceiveShadow"));
    // The matrix maps the light's view to coordinates around zero, so a lone girl, who is the
    // squad's centre, must come out near (0, 0).
    const Vec3 inMap = Shader::Globals().GetMatrix("_WorldToShadow").Point(Girl()->Object()->Position());
    EXPECT_LT(Vec2(inMap.x, inMap.y).Length(), 0.2f);

    const Ref<Texture> first = Shader::Globals().GetTexture("_ShadowTexture");
    Scene::DestroyNow(Scene::Find("Shadow Camera")); // as when a skill's camera takes it along
    // LateFrame finds its camera gone and makes a new one without a target, which leads to a new
    // texture and the end of the old one.
    StepFrames();
    EXPECT_FALSE(first) << "the new light camera's texture replaces it";
    EXPECT_TRUE(Shader::Globals().GetTexture("_ShadowTexture"));

    Scene::DestroyNow(map);
    StepFrames();
    EXPECT_FALSE(Shader::HasKeyword("_ReceiveShadow") || Scene::Find("Shadow Camera"));
}
} // namespace
