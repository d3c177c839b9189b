/*
 * Checks that a girl built from a suit becomes one skinned mesh on the head's skeleton, that a
 * build with an unloadable part changes nothing, and that a card's body replaces only the body.
 * The girl's object is created with the fixture, before SetUp starts the services, and the tests
 * then build looks from the game's own tables onto it.
 */
#include "engine/animation/Animator.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "game/config/records/Items.h"
#include "game/effects/CharacterCustomization.h"
#include "game/effects/GirlModel.h"
#include "game/utils/Utils.h"
#include "testing/GameTest.h"

using namespace Engine;
using Game::GirlLook, Game::GirlModel;

namespace {
struct GirlModelTest : Testing::GameTest {
    void SetUp() override { StartServices(); }

    const Ref<SceneObject> girl = Scene::New("Girl");
};

TEST_F(GirlModelTest, IsOneMeshOnTheHeadsSkeletonWithHair) {
    const auto look = GirlLook::OfSuit(/*girlId=*/1, /*suitId=*/0);
    ASSERT_TRUE(look);
    const auto model = GirlModel::Build(girl, *look);
    ASSERT_TRUE(model);

    EXPECT_TRUE(girl->Get<SkinnedMeshRenderer>()->mesh);
    EXPECT_EQ(model->head->Parent(), girl);
    EXPECT_EQ(model->animator, girl->Get<Animator>());
    EXPECT_EQ(Game::Utils::SearchHierarchyForBone(girl, "hair_socket")->ChildCount(), 1);

    // The second build goes onto the same object on purpose: a single child afterwards shows that
    // the first head was replaced, not joined.
    ASSERT_TRUE(GirlModel::Build(girl, *GirlLook::OfSuit(2, 0)));
    EXPECT_EQ(girl->ChildCount(), 1) << "the earlier girl is gone";
}

TEST_F(GirlModelTest, StaysAsItWasWhenAPartIsMissing) {
    auto look = *GirlLook::OfSuit(1, 0);
    ASSERT_TRUE(GirlModel::Build(girl, look));
    const auto head = girl->Child(0);

    look.hair = "Character/Gone.prefab";
    Testing::ExpectError("Gone.prefab");
    EXPECT_FALSE(GirlModel::Build(girl, look));
    // Comparing the object itself shows that the old head was never rebuilt.
    EXPECT_EQ(girl->Child(0), head);
}

TEST_F(GirlModelTest, WearsWhatTheCardBrings) {
    constexpr int BodyOfGirl2 = 21;
    Game::CharacterCardItemBaseInfo card;
    card.BodyModel = BodyOfGirl2;
    const auto look = GirlLook::OfCard(1, &card);
    // The card names only a body, so girl 1 takes the default body of girl 2 and keeps her own
    // hair.
    EXPECT_EQ(look->body, GirlLook::OfCard(2, nullptr)->body);
    EXPECT_EQ(look->hair, GirlLook::OfCard(1, nullptr)->hair);

    Testing::ExpectError("GirlDefaultFeature");
    EXPECT_FALSE(GirlLook::OfCard(777, nullptr));
}
} // namespace
