/*
 * Runs the small effect components in a bare scene, stepping time by hand, and reads the results
 * from materials, textures and global light. Each test builds its own objects and relies on the
 * components' default settings unless it sets them.
 */
#include "core/events/Events.h"
#include "engine/render/Camera.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ReadyMade.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/effects/props/RoleCanYing.h"
#include "game/effects/props/SceneLighting.h"
#include "game/effects/props/SmallBehaviours.h"
#include "game/effects/props/StaticRefWater.h"
#include "testing/GameTest.h"

using namespace Engine;
using Testing::StepFrames;
using Testing::StepSeconds;

namespace {
using Props = Testing::GameTest;

Ref<SkinnedMeshRenderer> NewFigure() {
    const auto figure = Scene::New("Figure")->Add<SkinnedMeshRenderer>();
    figure->mesh = MeshOf(ReadyMade::Cube);
    figure->SetSharedMaterial(Material::Default());
    return figure;
}

TEST_F(Props, AfterimagesComeAtIntervalsFadeAndLeaveNothing) {
    const auto trail = NewFigure()->Object()->Add<RoleCanYing>();
    trail->material = Material::Default();
    const std::size_t meshes = Scene::AllLive<Mesh>().size();
    trail->NotifyEnableCanYing();
    StepSeconds(1);
    const auto images = Scene::All<CanYingFadeOut>();
    // An image needs more than 0.2 seconds since the last and so comes on the first frame past
    // that. The overshoot adds up, and a fifth no longer fits into the second.
    EXPECT_EQ(images.size(), 4u);
    EXPECT_NEAR(images.back()->mat->GetFloat("_alpha_scale"), 1 - (Time::Now() - images.back()->startTime) / 2, 1e-4f);

    trail->NotifyDisableCanYing();
    // Longer than the life of 2 seconds, so that even the youngest image is gone and the mesh
    // count is back where it began.
    StepSeconds(2.1);
    EXPECT_EQ(Scene::AllLive<Mesh>().size(), meshes);
}

TEST_F(Props, WaterReflectsOnceForEachTimeItIsEnabled) {
    const auto eye = Scene::New("Eye");
    eye->SetTag("MainCamera");
    eye->SetPosition({0, 1, -3});
    eye->Add<Camera>();
    const Ref<Material> material = new Material(new Shader("Water", {"_ReflectionTex"}));
    const auto pond = Scene::New("Pond");
    pond->Add<MeshRenderer>()->SetSharedMaterial(material);
    const auto water = pond->Add<StaticRefWater>();
    water->mReflectionTexSize = water->mDepthTexSize = 4;

    StepFrames();
    const Ref<Texture> first = material->GetTexture("_ReflectionTex");
    ASSERT_TRUE(first);
    StepFrames();
    EXPECT_EQ(material->GetTexture("_ReflectionTex"), first);

    water->SetEnabled(false);
    water->SetEnabled(true);
    StepFrames();
    // The reference turns false because the old texture was destroyed, not merely replaced in the
    // material.
    EXPECT_FALSE(first);
    EXPECT_TRUE(material->GetTexture("_ReflectionTex"));
}

TEST_F(Props, AFlashLightsUpAVehicleUntilItIsOver) {
    using Game::Events;
    const auto figure = NewFigure();
    figure->Object()->Add<Game::VehicleRenderManager>();
    // The manager gathers its materials in its frame hook; a flash sent before that would reach
    // none.
    StepFrames();
    Events::Dispatch(Events::Type::RoleOnFireFlashLightEnable, Vec3{1, 2, 3}, Color::White);
    EXPECT_EQ(figure->OwnMaterial()->GetVector("_PointLightPosXYZRangeW"), (Vec4{1, 2, 3, 1.5f}));
    Events::Dispatch(Events::Type::RoleOnFireFlashLightDisable);
    EXPECT_EQ(figure->OwnMaterial()->GetVector("_PointLightPosXYZRangeW"), Vec4{});
}

TEST_F(Props, ASheetRunsRowByRowFromTheTopAndBearsAnEmptyGrid) {
    const auto figure = NewFigure();
    const auto sheet = figure->Object()->Add<AnimationSpriteSheet>();
    StepFrames(1, 0.3 - Time::Now()); // frame 7 of 4 by 2
    // Frame 7 lies in row 1, column 3: 3 * 0.25 = 0.75 across, and 1 - 0.5 - 0.5 = 0 up.
    EXPECT_EQ(figure->OwnMaterial()->GetOffset("_MainTex"), (Vec2{0.75f, 0}));
    // A grid without columns would mean a division by zero; the step passes if the component
    // leaves it alone.
    sheet->uvX = 0;
    StepFrames();
}

TEST_F(Props, APrefabBringsBackItsBakedLight) {
    const auto wall = NewReadyMade(ReadyMade::Cube);
    const auto data = wall->Add<PrefabLightmapData>();
    wall->Get<Renderer>()->lightmap = 3;
    SceneLight::fog.end = 40;
    data->SaveLightmap();

    // The live values are spoiled first, so that 3 and 40 can only come from the saved fields,
    // which the copy applies as it is created.
    wall->Get<Renderer>()->lightmap = -1;
    SceneLight::fog.end = 0;
    const auto copy = Scene::Copy(wall);
    EXPECT_EQ(copy->Get<Renderer>()->lightmap, 3);
    EXPECT_EQ(SceneLight::fog.end, 40);
}
} // namespace
