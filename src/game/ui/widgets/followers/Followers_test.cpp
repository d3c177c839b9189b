/*
 * Steps a scene through frames and checks where the dependent objects end up. Each test builds its
 * objects, from code or from JSON, changes the thing that is followed or the multiplier, and
 * compares positions, directions or scales. Following happens in frame callbacks, so those tests
 * must step before they look, while the scaler acts at once.
 */
#include "engine/render/ParticleSystem.h"
#include "engine/scene/Scene.h"
#include "game/assets/AssetCache.h"
#include "game/effects/EffectPool.h"
#include "game/ui/widgets/followers/TrackTransform.h"
#include "testing/UiTest.h"

using namespace Engine;
using namespace Testing;

using FollowerTest = UiTest;

TEST_F(FollowerTest, AnEffectFollowsItsTargetUntilThatIsHidden) {
    Game::AssetCache::Init();
    const ObjectPtr target = Scene::New("Target");
    const ObjectPtr effect =
        Game::EffectPool::Spawn("Particle/Environment/E_scene_zhiying.prefab", {}, Rotation::Identity);
    int hidden = 0;
    TrackTransform::SetParticleTrack(effect, target, {0, 1, 0}, PoolType::Effect, [&] { ++hidden; });
    target->SetPosition({3, 0, 0});
    StepFrames();
    EXPECT_THAT(effect->Position(), IsAt(3, 1, 0));
    EXPECT_EQ(TrackTransform::GetParticleTrack(effect), target);

    target->SetAngles({0, 90, 0});
    // Has to come after the target's turn, because the correction is measured from the direction
    // that the target has at the time of the call.
    effect->Get<TrackTransform>()->SetLocalForward(Vec3::Forward);
    StepFrames();
    EXPECT_THAT(effect->Forward(), IsAt(0, 0, 1)) << "turned back by what the target was turned";

    target->SetActive(false);
    // The first of these frames already frees the effect. The other two would reveal a second call
    // of the callback.
    StepFrames(3);
    EXPECT_EQ(hidden, 1);
    EXPECT_EQ(effect->Position(), Game::EffectPool::resetPos);
}

TEST_F(FollowerTest, APointStaysOnItsSegment) {
    Add(R"({"name": "River", "children": [{"name": "A"}, {"name": "B", "position": [10, 0, 0]}, {"name": "Ear"},
        {"name": "Sound", "components": [{"type": "PointLine", "transSource": "../Ear", "tranLine0": "../A",
                                          "tranLine1": "../B"}]}]})");
    // The height of 7 must not matter, as only the part along the segment counts. The shares are
    // 0.4, -0.5 and 5, and the last two end at A and B.
    for (const auto& [ear, sound] : {std::pair{4.0f, 4.0f}, {-5.0f, 0.0f}, {50.0f, 10.0f}}) {
        Find("Ear")->SetLocalPosition({ear, 7, 0});
        StepSeconds(0.2);
        EXPECT_THAT(Find("Sound")->LocalPosition(), IsAt(sound, 0, 0));
    }
    // Both ends now coincide, so there is no length to divide by.
    Find("B")->SetLocalPosition({});
    StepSeconds(0.2);
    EXPECT_THAT(Find("Sound")->LocalPosition(), IsAt(0, 0, 0));
}

TEST_F(FollowerTest, ParticlesComeBackFromAnyScale) {
    const ObjectPtr sparks =
        Add(R"({"name": "Sparks", "components": [{"type": "ParticleSystem"}, {"type": "Game.ParticleScaler"}]})");
    RunLua("it = find('Sparks'):Get('Game.ParticleScaler')  it.ScaleMultiplier = 2");
    EXPECT_THAT(sparks->LocalScale(), IsAt(2, 2, 2));
    // The 0 is stored as 0.0001, so the way back to 1 multiplies by 10000.
    RunLua("it.ScaleMultiplier = 0  it.ScaleMultiplier = 1");
    EXPECT_THAT(sparks->LocalScale(), IsAt(1, 1, 1));
}
