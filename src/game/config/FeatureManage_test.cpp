/*
 * Checks that things on the result screen come and go at their times, by stepping frames of a
 * tenth of a second and looking up the clones by name. One girl and one hand serve all three
 * rounds, and GirlID alone picks what Settlement brings in.
 */
#include "core/events/Timer.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "game/combat/girls/SchoolPlayerCharacter.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/config/FeatureManage.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "testing/Step.h"
#include "testing/TestContent.h"
#include <gtest/gtest.h>

using namespace Game;
using Engine::Scene;

namespace {
// Girl 1 gets a trophy into her hand after half a second; confetti falls on girl 2 for as long.
TEST(FeatureManage, ThingsOfTheResultScreenComeInTime) {
    FeatureManage& features = FeatureManage::Instance();
    const std::string folder = "Assets/_Game/AssetBundle/Prefabs/Prop/";
    TestContent::Begin({{"prop.u", {{{folder + "trophy.prefab", "{}"}, {folder + "confetti.prefab", "{}"}}}}});
    Timer::Initialize();

    const auto girl = Scene::New("Girl"), hand = Scene::New("HandR", girl);
    hand->SetPosition({1, 2, 3});
    const auto data = std::make_shared<PlayerFightingData>();
    data->controller = girl->Add<SchoolPlayerController>();
    data->controller->character = girl->Add<SchoolPlayerCharacter>();
    data->controller->character->modelInfos[0].model = hand;
    const auto isThereAfter = [](int tenths, std::string_view name) {
        Testing::StepFrames(tenths, 0.1);
        return static_cast<bool>(Scene::Find(name));
    };
    data->GirlID = 1;
    features.Settlement(data);
    // Three frames make 0.3 s, too early for the half second; four more make 0.7 s, and the trophy
    // is there.
    EXPECT_FALSE(isThereAfter(3, "trophy(Clone)"));
    EXPECT_TRUE(isThereAfter(4, "trophy(Clone)"));
    ASSERT_EQ(hand->ChildCount(), 1);
    EXPECT_EQ(hand->Child(0)->Position(), (Engine::Vec3{1, 2, 3}));

    data->GirlID = 2;
    features.Settlement(data);
    // There at 0.7 s, gone by 1.3 s.
    EXPECT_TRUE(isThereAfter(7, "confetti(Clone)"));
    EXPECT_FALSE(isThereAfter(6, "confetti(Clone)"));

    data->GirlID = 1;
    features.Settlement(data);
    // The first trophy hangs under the hand and goes with the girl, so a clone found afterwards
    // could only be the new one.
    Scene::DestroyNow(girl);
    EXPECT_FALSE(isThereAfter(7, "trophy(Clone)"));
}
} // namespace
