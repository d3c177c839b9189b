/*
 * Checks how an effect row picks its effect and sound by surface, and how a bombing row reads its
 * fixed targets from text.
 */
#include "game/config/records/Bullets.h"
#include <gtest/gtest.h>

using namespace Game;

namespace {
TEST(BulletEffectInfo, PicksByTheSurfaceThatWasHit) {
    BulletEffectInfo info;
    info.Effect0 = "life";
    info.Effect4 = "clean";
    info.Audio1 = "metal";
    EXPECT_EQ(info.GetEffect(EPawnMeshMaterialType::EPMMT_LIFE), "life");
    EXPECT_EQ(info.GetEffect(EPawnMeshMaterialType::EPMMT_INVALID), "life");
    // A negative value falls back to Effect0 as well.
    EXPECT_EQ(info.GetEffect(EPawnMeshMaterialType(-3)), "life");
    EXPECT_EQ(info.GetEffect(EPawnMeshMaterialType::EPMMT_CLEAN), "clean");
    EXPECT_EQ(info.GetAudio(EPawnMeshMaterialType::EPMMT_META), "metal");
}

TEST(BombingBaseInfo, ReadsItsTargetsOnDemand) {
    BombingBaseInfo bombing;
    // An empty first result must not be kept for good, as the text is set afterwards.
    EXPECT_TRUE(bombing.GetCustomCoordinate().empty());
    bombing.CustomCoordinate = "1,-2;3,4.5";
    EXPECT_EQ(bombing.GetCustomCoordinate(), (std::vector<std::vector<float>>{{1, -2}, {3, 4.5f}}));
}
} // namespace
