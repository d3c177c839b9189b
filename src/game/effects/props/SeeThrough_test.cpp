/*
 * Moves a cube with the component about in a running battle and reads the alpha of its material,
 * once between camera and squad and once beyond the squad.
 */
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "game/fight/squad/TeamFighting.h"
#include "testing/fight/BattleTest.h"

using namespace Engine;

using SeeThroughTest = Testing::BattleTest;

TEST_F(SeeThroughTest, AUnitIsTranslucentWhileItHidesTheSquad) {
    StartBattle({.girls = 1, .scenery = R"({"name": "Tower", "components": [{"type": "SeeThrough"},
        {"type": "SkinnedMeshRenderer", "mesh": "Meshes/Cube", "sharedMaterial": "Materials/Monster/Steel"}]})"});
    const auto tower = Find("Tower");
    const auto alphaAt = [&](Vec3 place) {
        tower->SetPosition(place);
        Testing::StepFrames(2);
        return tower->Get<SkinnedMeshRenderer>()->OwnMaterial()->MainColor().a;
    };

    const Vec3 eye = Camera::Main()->Object()->Position();
    const Vec3 squad = Game::TeamFighting::GetLocalTeam()->CenterPosition();
    // The component looks 1.5 above the origin, so lowering the tower by 1 leaves its middle
    // within 0.5 of the line of sight.
    EXPECT_LT(alphaAt(Lerp(eye, squad, 0.6f) - Vec3::Up), 1);
    EXPECT_EQ(alphaAt(squad + (squad - eye)), 1) << "behind the squad";
}
