/*
 * Follows a parent and a child system through playing, running out, stopping, simulating and being
 * switched on again.
 */
#include "engine/render/ParticleSystem.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "testing/Step.h"
#include <gtest/gtest.h>

using namespace Engine;

namespace {
TEST(ParticleSystem, PlaysItsRunningCycleToTheEnd) {
    auto parent = Scene::New("effect")->Add<ParticleSystem>();
    auto child = Scene::New("sparks", parent->Object())->Add<ParticleSystem>();
    parent->duration = 1;
    parent->lifetime = 0.5f;
    EXPECT_TRUE(parent->IsPlaying());
    // The clock reaches 1.4, which is 0.4 into the second cycle; numbers 10 to 14 are in the air.
    Testing::StepFrames(14, 0.1);
    EXPECT_NEAR(parent->Now(), 0.4f, 0.01f);
    EXPECT_EQ(parent->Count(), 5);
    parent->loops = false;
    // The running cycle ends at 2, but its last particles live until about 2.5, so the parent
    // still plays here.
    Testing::StepFrames(6, 0.1);
    EXPECT_TRUE(parent->IsPlaying());
    Testing::StepFrames(6, 0.1);
    EXPECT_FALSE(parent->IsPlaying());
    EXPECT_EQ(parent->Count(), 0);
    EXPECT_TRUE(child->IsPlaying());

    // Called on a parent that has already run out, and still reaches the child.
    parent->Stop(true, true);
    EXPECT_FALSE(child->IsPlaying());
    EXPECT_EQ(child->Count(), 0);
    // Numbers 0 to 3 have started by then, at 0, 0.1, 0.2 and 0.3 seconds.
    parent->Simulate(0.35f);
    EXPECT_EQ(parent->Count(), 4);
    EXPECT_EQ(child->Count(), 4);
    EXPECT_FALSE(child->IsPlaying());
    child->Object()->SetActive(false);
    child->Object()->SetActive(true); // starts anew
    EXPECT_TRUE(child->IsPlaying());
    EXPECT_EQ(child->Now(), 0);
}
} // namespace
