/*
 * Runs small scene components through real frames and checks the traces they leave: positions,
 * sprites, trail points, shader values and quality switches. The fixture gives each test a fresh
 * prop with the services started; the tests add components to it, set their fields and step time.
 * Where a component acts on being enabled, the test switches it off and on again after setting its
 * fields. Several tests keep adding to the same prop, so components from an earlier step go on
 * running beside the later ones.
 */
#include "engine/animation/SpringBones.h"
#include "engine/render/Camera.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ReadyMade.h"
#include "engine/render/SceneLight.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Image.h"
#include "game/effects/GameQualityManager.h"
#include "game/effects/props/ParticleLOD.h"
#include "game/effects/props/SceneLighting.h"
#include "game/effects/props/SmallBehaviours.h"
#include "testing/GameTest.h"
#include "testing/Near.h"

using namespace Engine;
using Game::GameQualityManager;
using Testing::IsNear;
using Testing::StepFrames;
using Testing::StepSeconds;

namespace {
// Each component alone on an object, as content places it.
struct SmallBehaviours : Testing::GameTest {
    SmallBehaviours() { StartServices(); }

    // The renderer shares the caller's material instead of copying it, so a test can read a
    // component's changes from its own reference.
    static Ref<MeshRenderer> AddCube(const Ref<SceneObject>& object, const Ref<Material>& material) {
        object->Add<MeshHolder>()->SetSharedMesh(MeshOf(ReadyMade::Cube));
        const auto renderer = object->Add<MeshRenderer>();
        renderer->SetSharedMaterial(material);
        return renderer;
    }

    // Cuts a 4 by 4 pixel piece that begins at `left`. In the 8 by 4 atlas below, 0 and 4 give its
    // two halves.
    static Ref<Sprite> NewSprite(const Ref<Texture>& atlas, float left) {
        return new Sprite(atlas, Rect{left, 0, 4, 4}, {0.5f, 0.5f});
    }

    const Ref<SceneObject> object = Scene::New("Prop");
};
} // namespace

TEST_F(SmallBehaviours, TurnAndMoveTheirObject) {
    const auto camera = Scene::New("Camera");
    camera->Add<Camera>();
    camera->SetPosition({0, 0, -5});
    AddCube(object, Material::Default());
    object->Add<MyBillBoard>();
    StepFrames();
    // The camera looks along +z from z = -5. With bTurnOver off the prop looks back at it, so its
    // forward is -z.
    EXPECT_THAT(object->Forward(), IsNear(-Vec3::Forward, 0.01f));

    const auto moon = Scene::New("Moon");
    moon->SetPosition({1, 0, 0});
    const auto orbit = moon->Add<RotateAroundUp>();
    orbit->cube = object;
    // Half a turn a second carries the moon from x = 1 to x = -1. The tolerance of 0.1 forgives
    // about 6 degrees, which is a thirtieth of a second at this speed.
    orbit->H = 180;
    StepSeconds(1);
    EXPECT_THAT(moon->Position(), IsNear({-1, 0, 0}, 0.1f));
}

TEST_F(SmallBehaviours, ActEachTimeTheyAreEnabled) {
    const auto spark = Scene::New("Spark");
    const auto starter = object->Add<ObjStartEff>();
    starter->EffectObject = spark;
    starter->DeleteDelay = 0.5f;
    // EffectObject and DeleteDelay are set only after Add, so the object goes off and on to enable
    // the component again with both in place.
    object->SetActive(false);
    object->SetActive(true);
    StepFrames(3);
    EXPECT_TRUE(Scene::Find("Spark(Clone)"));
    // 0.6 seconds outlast the DeleteDelay of 0.5, so the copy must be gone.
    StepSeconds(0.6);
    EXPECT_FALSE(Scene::Find("Spark(Clone)"));

    // The trail comes before TrailRenderClear, because GetTrailRenderers keeps the set that was
    // active at its first call.
    const auto trail = object->Add<TrailRenderer>();
    object->Add<TrailRenderClear>();
    for (int metre = 0; metre < 5; ++metre) {
        object->SetPosition({static_cast<float>(metre), 0, 0});
        StepFrames();
    }
    EXPECT_GE(trail->PointCount(), 4);
    // No frame passes between the switch and the check, so the wipe has to happen within Enabled.
    object->Get<TrailRenderClear>()->SetEnabled(false);
    object->Get<TrailRenderClear>()->SetEnabled(true);
    EXPECT_EQ(trail->PointCount(), 0);

    const auto lightmaps = object->Add<Game::LightingMap>();
    lightmaps->lightmaps = {new Texture(4, 4)};
    lightmaps->Change();
    EXPECT_EQ(SceneLight::lightmaps.size(), 1u);
}

TEST_F(SmallBehaviours, FollowTheQuality) {
    const auto bones = object->Add<SpringBones>();
    object->Add<DynamicBoneChecker>()->dynamicBone = bones;
    const auto parts = object->Add<ParticleLOD>();
    parts->LOD_M = Scene::New("Middle");
    parts->LOD_H = Scene::New("High");

    using enum GameQualityManager::QualityEffect;
    // Enabled is called by hand to apply each level. LOW hides both objects, MIDDLE shows only
    // LOD_M, and HIGH shows both.
    for (const auto effect : {LOW, MIDDLE, HIGH}) {
        GameQualityManager::_Effect = effect;
        parts->Enabled();
        EXPECT_EQ(parts->LOD_M->IsActive(), effect != LOW);
        EXPECT_EQ(parts->LOD_H->IsActive(), effect == HIGH);
    }
    // The loop ends with HIGH, so the springs are compared with the manager's answer for that
    // level.
    StepFrames();
    EXPECT_EQ(bones->IsEnabled(), GameQualityManager::IsDynamicBoneEnable());
}

TEST_F(SmallBehaviours, HoldAShadersDetail) {
    const Ref<Shader> shader = new Shader("Morvane/Character/CharacterHighTransparency", {});
    object->Add<SkinnedMeshRenderer>()->SetSharedMaterial(new Material(shader));
    const auto control = object->Add<TranspanceLodControl>();
    // No frame has run yet, so the default of 400 must be applied while the component is added.
    // The later change to 200 gets a frame to take effect.
    EXPECT_EQ(shader->highestDetail, 400);
    control->mLod = 200;
    StepFrames();
    EXPECT_EQ(shader->highestDetail, 200);
}

TEST_F(SmallBehaviours, DriveShadersAndImages) {
    const Ref<Material> glossy = new Material(new Shader("Glossy", {"_View"}));
    AddCube(object, glossy);
    const auto sweep = object->Add<RollSpecularControl>();
    sweep->mSwapTime = 1;
    StepSeconds(0.5);
    EXPECT_THAT(glossy->GetVector("_View").x, testing::FloatNear(0, 0.1f)) << "halfway from -1 to 1";

    const Ref<Texture> atlas = new Texture(8, 4);
    const auto image = object->Add<Image>();
    const auto film = object->Add<AnimationSprite>();
    film->sprites = {NewSprite(atlas, 0), NewSprite(atlas, 4)};
    film->fps = 10;
    StepFrames();
    // The film follows the game's clock, which has already run for the sweep. The test therefore
    // remembers whichever sprite shows instead of expecting the first one.
    const Ref<Sprite> first = image->Sprite();
    // At 10 pictures a second, 0.1 seconds is one picture, which with two sprites means the other
    // one.
    StepSeconds(0.1);
    EXPECT_NE(image->Sprite(), first);

    // The film would put its own sprite back each frame, so it has to stop before the image gets a
    // fixed one.
    film->SetEnabled(false);
    object->Add<Spriteuvinatlas>();
    image->SetSprite(film->sprites[1]);
    StepFrames();
    // The sprite starts at pixel 4 of 8 and is 4 wide and 4 of 4 high: 0.5, 0, 0.5 and 1. Binary
    // fractions hold these exactly, so plain equality will do.
    EXPECT_EQ(Shader::Globals().GetVector("_Rect"), (Vec4{0.5f, 0, 0.5f, 1}));
}
