/*
 * Exercises the pool through its static functions, with game time stepped by hand. The setup
 * provides one effect with two particle systems, one that plays for 4 seconds and one without
 * particles. An idle instance is recognised by being inactive if it went to the AssetCache, and by
 * lying at resetPos without particles if it is in the own store. Comparing references tells
 * whether a spawn reused an instance.
 */
#include "engine/render/ParticleSystem.h"
#include "engine/scene/Scene.h"
#include "game/assets/AssetCache.h"
#include "game/effects/EffectPool.h"
#include "game/effects/GameQualityManager.h"
#include "testing/GameTest.h"
#include "testing/Near.h"

using namespace Engine;
using namespace Game;
using Testing::IsNear;
using Testing::StepFrames;
using Testing::StepSeconds;

namespace {
class EffectPoolTest : public Testing::GameTest {
  protected:
    void SetUp() override {
        // The root plays out after 0.2 + 0.3 = 0.5 seconds and the child after 1.2, so only a
        // search of the whole hierarchy finds the longer time.
        AddEffect("Spark", R"({"components": [{"type": "ParticleSystem", "duration": 0.3, "startDelay": 0.2}],
                               "children": [{"components": [{"type": "ParticleSystem", "duration": 1.2}]}]})");
        AddEffect("Smoke", R"({"components": [{"type": "ParticleSystem", "duration": 4}]})");
        AddEffect("Plain", "{}");
        StartServices();
        AssetCache::Init();
        EffectPool::InitEffectPool();
    }

    void AddEffect(const std::string& name, std::string_view json) {
        AddFile("Resources/Prefabs/Particle/" + name + ".prefab", json);
    }

    static Ref<SceneObject> Spawn(const std::string& name = "Spark", Vec3 position = {}) {
        return EffectPool::Spawn("Particle/" + name, position, Rotation::Identity);
    }

    static void Hit(float x) {
        EffectPool::AddHitEffQueue("Particle/Spark", {x, 0, 0}, Rotation::Identity, Vec3::Forward, nullptr, {});
    }

    // Suits instances that go back to the AssetCache, since those of the own store stay active.
    // The limit of 1000 frames ends the wait for an effect that is not freed.
    static float SecondsUntilIdle(const Ref<SceneObject>& effect) {
        int frames = 0;
        for (; effect->IsActive() && frames < 1000; ++frames) StepFrames();
        return frames * Testing::FrameSeconds;
    }
};

// Due times are checked once a frame, so a measured time may be off by whole frames.
constexpr float Tolerance = 2.5f * Testing::FrameSeconds;

TEST_F(EffectPoolTest, ReusesAFreedInstanceAndTellsItsPath) {
    std::string told;
    EffectPool::EventEffectPoolSpawn.Add([&](const std::string& path, const Ref<SceneObject>&) { told = path; });
    const auto first = Spawn();
    EXPECT_EQ(told, "Particle/Spark.prefab");

    EffectPool::Free(first);
    EffectPool::Free(first);
    EXPECT_FALSE(first->IsActive());

    // With the ending in the name, the same idle instance has to be found.
    EXPECT_EQ(Spawn("Spark.prefab", {1, 2, 3}), first);
    EXPECT_THAT(first->Position(), IsNear({1, 2, 3}));
    EXPECT_NE(Spawn(), first) << "freeing twice has not stored it twice";
}

TEST_F(EffectPoolTest, FreesAfterTheDelayOrAfterTheLoopsHaveEnded) {
    const struct {
        float delay, loopEnd, seconds;
        bool loops;
    } cases[] = {{2, 0, 2, true}, {0, 3, 3, false}, {1, 3, 1, true}};

    for (const auto& [delay, loopEnd, seconds, loops] : cases) {
        const auto effect = EffectPool::Spawn("Particle/Spark", {}, Rotation::Identity, true, /*loopDesTime=*/1);
        EffectPool::Free(effect, delay, loopEnd);
        EffectPool::Free(effect, /*delayTime=*/5); // the first due time holds
        EXPECT_EQ(effect->Get<ParticleSystem>()->loops, loops);
        EXPECT_NEAR(SecondsUntilIdle(effect), seconds, Tolerance);
    }
}

TEST_F(EffectPoolTest, AutoFreeWaitsForTheParticlesButTwoSecondsAtMost) {
    for (const auto& [name, seconds] : {std::pair{"Spark", 1.2f}, {"Smoke", 2}, {"Plain", 2}}) {
        const auto effect = Spawn(name);
        EffectPool::AutoFree(effect);
        EXPECT_NEAR(SecondsUntilIdle(effect), seconds, Tolerance) << name;
    }
}

TEST_F(EffectPoolTest, AnOldDelayedFreeSparesTheNextUser) {
    const auto effect = Spawn();
    EffectPool::Free(effect, /*delayTime=*/1);
    EffectPool::Free(effect);
    // The rest tests something only if the same instance comes back: the 2 seconds then run past
    // its old due time of 1.
    ASSERT_EQ(Spawn(), effect);

    StepSeconds(2);
    EXPECT_TRUE(effect->IsActive());
}

TEST_F(EffectPoolTest, LeavesForeignAndDestroyedObjectsAlone) {
    const auto foreign = Scene::New("Foreign");
    EffectPool::Free(foreign);
    const auto effect = Spawn();
    EffectPool::Free(effect, /*delayTime=*/0.1f);
    // The object goes while its free is pending, so Frame meets a dead entry after 0.1 seconds.
    // The last spawn shows that the pool still works.
    Scene::DestroyNow(effect);

    StepSeconds(0.2);
    EXPECT_TRUE(foreign->IsActive());
    EXPECT_THAT(foreign->Position(), IsNear({}));
    EXPECT_TRUE(Spawn());
}

TEST_F(EffectPoolTest, TheOwnStoreParksInstancesAndRestartsThem) {
    EffectPool::OpenStatisticsMode();
    const auto effect = Spawn("Smoke");
    const auto particles = effect->Get<ParticleSystem>();
    // Gives the smoke time to emit, so that the count and the time of 0 below prove a clearing and
    // a restart.
    StepSeconds(1);

    EffectPool::Free(effect);
    EXPECT_TRUE(effect->IsActive());
    EXPECT_THAT(effect->Position(), IsNear(EffectPool::resetPos));
    EXPECT_EQ(particles->Count(), 0);

    EXPECT_EQ(Spawn("Smoke", {5, 0, 0}), effect);
    EXPECT_TRUE(particles->IsPlaying());
    EXPECT_EQ(particles->Now(), 0);
}

TEST_F(EffectPoolTest, AtLowQualityOnlyTheLastTwentyHitsOfAFrameShow) {
    GameQualityManager::_configQualityLevel = GameQualityManager::QualityLevel::Low;
    std::vector<float> places;
    // The event fires inside the spawn, so the list shows the order in which the queued hits
    // appear.
    EffectPool::EventEffectPoolSpawn.Add(
        [&](const std::string&, const Ref<SceneObject>& effect) { places.push_back(effect->Position().x); });

    for (int x = 1; x <= 25; ++x) Hit(x);
    EXPECT_THAT(places, testing::IsEmpty());

    StepFrames();
    ASSERT_THAT(places, testing::SizeIs(20));
    EXPECT_EQ(places.front(), 6);
}

// The first three hits are due at 1 second. The fourth, at 0.6, restarts the oldest, which is now
// due at 1.6, so three are live. At 1.2 only that one is left, and at 1.8 none.
TEST_F(EffectPoolTest, BeyondTheLimitTheOldestHitStartsOver) {
    GameQualityManager::_activeHitEffectLimit = 3;
    for (int x = 0; x < 3; ++x) Hit(x);
    StepSeconds(0.6);
    Hit(9);
    EXPECT_EQ(EffectPool::GetCurrHitEffCount(), 3);

    StepSeconds(0.6);
    EXPECT_EQ(EffectPool::GetCurrHitEffCount(), 1) << "only the restarted one has time left";
    StepSeconds(0.6);
    EXPECT_EQ(EffectPool::GetCurrHitEffCount(), 0);
}

TEST_F(EffectPoolTest, EachKindOfBulletHasAPool) {
    const auto bullet = EffectPool::SpawnBullet(emBulletMoveType::Line, "Particle/Plain", {}, Rotation::Identity);
    EXPECT_EQ(bullet->Parent(), Scene::Find("EffectPool/pool_Line"));

    EffectPool::FreeBullet(bullet, emBulletMoveType::Line, /*delayTime=*/0.5f);
    EXPECT_NEAR(SecondsUntilIdle(bullet), 0.5f, Tolerance);
}

TEST_F(EffectPoolTest, ScriptsSpawnAndFree) {
    RunLua("pool = Game.EffectPool  effect = pool.Spawn('Particle/Spark', Engine.Vec3(1, 0, 0), Engine.Rotation())");
    EXPECT_TRUE(Eval<bool>("pool.IsSpawned(effect)"));

    // The free is called off before its 0.1 seconds are over, so the effect is still in use after
    // 0.2. The argument left out relies on the defaults in the class description.
    RunLua("pool.Free(effect, 0.1)  pool.CancelFree(effect)");
    StepSeconds(0.2);
    EXPECT_TRUE(Eval<Ref<SceneObject>>("effect")->IsActive());
}
} // namespace
