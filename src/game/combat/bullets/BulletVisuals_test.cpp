/*
 * Tests fades, render queues, chains of links and lightning beams on small scenes built in code.
 * The tests step simulated time and read back alpha, scale, positions or whether objects are
 * active. The Lightning fixture assembles a beam with its lines, muzzle and start effect before a
 * test begins.
 */
#include "engine/render/LineRenderer.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ParticleSystem.h"
#include "engine/scene/Scene.h"
#include "game/combat/bullets/BulletVisuals.h"
#include "game/combat/bullets/SchoolLightning.h"
#include "testing/GameTest.h"
#include "testing/Near.h"

using namespace Engine;
using Game::SchoolLightning;
using Testing::IsNear;
using Testing::StepFrames;
using Testing::StepSeconds;

namespace {
Ref<SceneObject> NewAt(Vec3 position) {
    const auto object = Scene::New("Point");
    object->SetPosition(position);
    return object;
}

Ref<SimpleBulletFeature> AddFeature(const Ref<SceneObject>& bullet, float fadeSeconds, const Ref<Material>& material) {
    // The mesh has no colours of its own, so its vertices count as opaque and the alpha read back
    // is that of the fade alone.
    const Ref<Mesh> mesh = new Mesh;
    mesh->SetVertices({{0, 0, 0}, {0, 1, 0}, {1, 0, 0}});

    const auto part = Scene::New("Look", bullet);
    part->Add<MeshHolder>()->SetSharedMesh(mesh);
    part->Add<MeshRenderer>()->SetSharedMaterial(material);
    const auto feature = part->Add<SimpleBulletFeature>();
    feature->FadeOutTime = fadeSeconds;
    return feature;
}

float AlphaOf(const Ref<SimpleBulletFeature>& feature) {
    // Throws if nothing has been painted yet, since the colours are created by the first painting.
    return Color(feature->Object()->Get<MeshHolder>()->OwnMesh()->data.colors.at(0)).a;
}

int ShownChildren(const Ref<SceneObject>& object) {
    return static_cast<int>(std::ranges::count_if(object->Children(), &SceneObject::IsActive));
}

struct BulletVisuals : Testing::GameTest {};

struct Lightning : Testing::GameTest {
    void SetUp() override {
        StartServices();

        const auto object = Scene::New("Beam");
        // Stays inactive until its references are filled in, so that nothing that runs on
        // activation finds them unset.
        object->SetActive(false);
        beam = object->Add<SchoolLightning>();
        beam->line = Scene::New("Line", object)->Add<LineRenderer>();
        beam->line->SetSharedMaterial(new Material);
        beam->light = Scene::New("Light", object)->Add<LineRenderer>();
        // The width that the light starts from, and that hiding the beam has to bring back.
        beam->light->startWidth = 0.3f;
        muzzle = Scene::New("Muzzle", object);
        beam->StartEffObj = Scene::New("Glow", muzzle);
        glow = beam->StartEffObj->Add<ParticleSystem>();
        beam->tStart = NewAt({0, 1, 0});
        beam->tEnd = NewAt({10, 1, 0});
        object->SetActive(true);
        StepFrames();
    }

    Ref<SchoolLightning> beam;
    Ref<SceneObject> muzzle;
    Ref<ParticleSystem> glow;
};
} // namespace

TEST_F(BulletVisuals, FadeLastsAsLongAsItsSlowestPartAndIsUndoneForTheNextShot) {
    const auto bullet = Scene::New("Bullet");
    const auto scale = bullet->Add<SimpleBulletScale>();
    // Longer than both features, so the result shows whether the scale took part: 0.5 with it, 0.4
    // without.
    scale->FadeOutTime = 0.5f;
    AddFeature(bullet, 0.25f, nullptr);
    const auto slow = AddFeature(bullet, 0.4f, nullptr);

    EXPECT_EQ(SimpleBulletFeature::GetFadeOutTime(bullet, /*isTimeEnd=*/true), 0.4f) << "it doesn't swell then";
    // This second call starts the fades anew, so the time below counts from here.
    EXPECT_EQ(SimpleBulletFeature::GetFadeOutTime(bullet, /*isTimeEnd=*/false), 0.5f);

    StepSeconds(0.2);
    // 0.2 of 0.4 seconds have passed, which leaves half of the alpha.
    EXPECT_NEAR(AlphaOf(slow), 0.5f, 0.01f);
    EXPECT_NEAR(bullet->LocalScale().x, 1.2f, 0.01f) << "two fifths of the way to 1.5";

    // Enabling calls Show, which has to undo both the fade and the swelling.
    bullet->SetActive(false);
    bullet->SetActive(true);
    StepFrames();
    EXPECT_EQ(AlphaOf(slow), 1);
    EXPECT_EQ(bullet->LocalScale(), Vec3::One);
}

TEST_F(BulletVisuals, EachMaterialKeepsARenderQueueOfItsOwn) {
    const auto bullet = Scene::New("Bullet");
    const Ref<Material> first = new Material;
    const Ref<Material> second = new Material;
    // The first material comes up twice, to show that its second use doesn't give it another
    // number.
    for (const auto& material : {first, second, first}) AddFeature(bullet, 0, material);

    // The numbers are handed out from a static map, so they hold only while no test that ran
    // earlier in the process gives a material to a feature. The fade test passes null for that
    // reason.
    EXPECT_EQ(first->Queue(), 3501);
    EXPECT_EQ(second->Queue(), 3502);
}

TEST_F(BulletVisuals, ChainShowsAsManyLinksAsFit) {
    const auto chain = Scene::New("Chain")->Add<Game::SchoolChain>();
    chain->LinkObject = Scene::New("Link");
    chain->ObjLen = 1;
    chain->ChainStart = NewAt({});
    chain->ChainEnd = NewAt({});

    // Halves go to the even neighbour.
    for (const auto& [metres, links] : {std::pair(2.5f, 2), {3.5f, 4}, {1.2f, 1}, {3.0f, 3}}) {
        chain->ChainEnd->SetPosition({0, 0, metres});
        // The count drops from 4 to 1 along the way, so spare links have to be hidden as well.
        StepFrames();
        EXPECT_EQ(ShownChildren(chain->Object()), links) << metres;
    }
    // Links are laid from the chain's end towards its start: from z = 3, the third one stands two
    // lengths back, at 1.
    EXPECT_THAT(chain->Object()->Child(2)->Position(), IsNear({0, 0, 1}));
}

TEST_F(Lightning, FliesOutAndNarrows) {
    ASSERT_FALSE(beam->IsLineShown());
    beam->Show();
    beam->SetFlyTime(0.2f);
    beam->SetLightWidth(0.4f, 0.1f);
    beam->SetLightWidth(1, 5); // ignored while the first one runs

    StepSeconds(0.1);
    // Half of the flight time covers half of the 10 metres.
    EXPECT_THAT(beam->line->Point(1), IsNear({5, 1, 0}));
    StepSeconds(0.1);
    // Halfway through 0.4 seconds, the width is halfway from 0.3 to 0.1.
    EXPECT_NEAR(beam->light->startWidth, 0.2f, 0.001f);
    StepSeconds(1);
    EXPECT_THAT(beam->line->Point(1), IsNear({10, 1, 0}));
    EXPECT_FLOAT_EQ(beam->light->endWidth, 0.1f);
    EXPECT_EQ(beam->line->OwnMaterial()->GetScale("_MainTex").y, 0.25f) << "one of four stacked pictures";

    beam->Hide();
    EXPECT_FLOAT_EQ(beam->light->startWidth, 0.3f);
}

TEST_F(Lightning, StartEffectLingersAndIsNeverLeftBehind) {
    // A reference of its own, with which the effect can still be checked after the beam is
    // destroyed.
    const auto effect = beam->StartEffObj;
    beam->Show();
    beam->Hide();
    StepSeconds(beam->GradualTime - 0.1);
    EXPECT_TRUE(effect->IsActive());
    // The effect stays visible for now but no longer loops, so its particles can run out.
    EXPECT_FALSE(glow->loops);

    StepSeconds(0.2);
    EXPECT_FALSE(effect->IsActive());
    EXPECT_EQ(effect->Parent(), muzzle);

    beam->Show();
    // Hiding switched the looping off, so showing the beam again has to restore it.
    EXPECT_TRUE(glow->loops);
    Scene::Destroy(beam->Object());
    StepFrames(2);
    // A reference to a destroyed object tests as false, so the effect went along with the beam.
    EXPECT_FALSE(effect);
}

TEST_F(Lightning, EveryLevelEndHidesAPooledBeam) {
    // The second round shows that the beam still responds to the level's end after it was hidden
    // once and reused.
    for (int level = 1; level <= 2; ++level) {
        beam->Show();
        EXPECT_TRUE(muzzle->IsActive()) << level;
        RunLua("Game.SchoolLightning.GameEndHide()");
        EXPECT_FALSE(beam->IsLineShown()) << level;
        EXPECT_FALSE(muzzle->IsActive()) << level;
    }
}
