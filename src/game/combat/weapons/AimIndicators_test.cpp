/*
 * Plays the aim indicators, a ring of arrows and a pair of closing lines in a battle, and reads
 * back what they show. The first test sets the numbers from Lua, steps the scene and measures the
 * meshes in world space. The second casts skills and counts the arrows that stay active, going
 * through the whole use twice. The third follows the distance between the ends of two lines as
 * time passes, so its steps add up and their order matters.
 */
#include "engine/render/LineRenderer.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/weapons/AimIndicators.h"
#include "game/combat/weapons/ArrowRingEff.h"
#include "game/fight/level/GameMode.h"
#include "game/hud/controls/AimLines.h"
#include "game/ui/widgets/followers/TrackTransform.h"
#include "testing/Near.h"
#include "testing/fight/BulletTest.h"

using Engine::Scene;
using Engine::Vec3;
using Testing::IsNear;
using Testing::StepFrames;
using Testing::StepSeconds;

namespace {
struct AimIndicators : Testing::BulletTest {
    // Returns the greatest x and z that the shown part covers.
    static Vec3 FarCorner(const ObjectRef& part) {
        // A hidden part returns this untouched corner, which is what the case with 400 degrees
        // expects.
        Vec3 corner;
        if (!part->IsActive()) return corner;

        for (const Vec3 vertex : part->Get<Engine::MeshHolder>()->SharedMesh()->Vertices()) {
            const Vec3 point = part->ToWorld(vertex);
            corner = {std::max(corner.x, point.x), 0, std::max(corner.z, point.z)};
        }
        return corner;
    }
};
} // namespace

TEST_F(AimIndicators, FollowTheNumbersThatScriptsSet) {
    StartBattle({.girls = 0});
    Scripts().SetGlobal("sector", Scene::New("Fan")->Add<SectorAimEff>());
    Scripts().SetGlobal("lane", Scene::New("Lane")->Add<LineAimEff>());
    Scripts().SetGlobal("range", Scene::New("Ring")->Add<RangeAimEff>());

    // The cases run in order on the same three objects, so numbers carry over, and an empty
    // statement looks at another part after the same change. A radius of 4 and an angle of 60
    // reach 4 * sin 30 = 2 to the side. A lane 4.5 wide lies halfway between the widths 1 and 8,
    // so its arrows are halfway between 1 and 9.5, which is 5.25, and reach 2.625.
    const struct {
        const char* statements;
        const char* part;
        Vec3 corner;
    } cases[] = {
        {"sector.OutRadius = 4; sector.Angle = 60", "Fan/Sector", {2, 0, 4}},
        {"sector.Angle = 180", "Fan/FadeOut", {4, 0, 4}},
        {"", "Fan/RightLine", {4, 0, 0}},
        {"sector.Angle = 400", "Fan/RightLine", {}},
        {"lane.Length = 9; lane.Width = 4.5", "Lane/RightLine", {2.25f, 0, 9}},
        {"", "Lane/ArrowLine", {2.625f, 0, 9}},
        {"range.Radius = 3", "Ring/Range", {3, 0, 3}},
        {"range.Radius = 5; range.CustomWidth = 1", "Ring/Range", {5, 0, 5}},
    };

    for (const auto& one : cases) {
        RunLua(one.statements);
        // The indicators compare their numbers in Frame, so a change shows only after a step.
        StepFrames();
        EXPECT_THAT(FarCorner(Find(one.part)), IsNear(one.corner, 0.03f)) << one.statements << ": " << one.part;
    }

    RunLua("range:SetShowColor(false)");
    Engine::ShaderValues values;
    Find("Ring/Range")->Get<Engine::Renderer>()->ReadOverrides(values);
    EXPECT_EQ(values.GetColor("_eissian_color").r, 1.5f);

    Game::GameMode::instance->isEnd = true;
    StepFrames();
    EXPECT_FALSE(Find("Lane")->IsActive() || Find("Ring")->IsActive());
}

TEST_F(AimIndicators, ARingOfArrowsLosesOneAtEachCastAndIsWholeAtItsNextUse) {
    // Both skills are cast later, but the ring is given only the number of the first.
    const int counted = AddShot({.move = "10"});
    const int other = AddShot({.move = "10"});
    StartBattle({.girls = 1,
                 .scenery = R"({"name": "Arrow"}, {"name": "Ring", "active": false, "components": [
        {"type": "ArrowRingEff", "nNum": 4, "bClockwise": true, "nSpeed": 900, "showDelay": 0.1, "effObj": "../Arrow",
         "nArrowSkillId": )" +
                            Engine::Text::Of(counted) + "}]}"});
    const ObjectRef ring = Find("Ring");
    const auto shown = [&] {
        return std::ranges::count_if(ring->Children(), [](auto arrow) { return arrow->IsActive(); });
    };

    for (const int use : {1, 2}) {
        SCOPED_TRACE(use);
        ring->SetActive(true);
        TrackTransform::SetParticleTrack(ring, Girl()->Object());
        // With a delay of 0.1 the arrows are due at 0, 0.1, 0.2 and 0.3 seconds, so two are out by
        // now.
        StepSeconds(0.16);
        EXPECT_EQ(shown(), 2);

        for (const int skill : {counted, other}) Fire(skill);
        // Long enough for the last arrows to appear and for the quarter turn, which takes 0.1
        // seconds at 900 degrees a second and waits until all are out.
        StepSeconds(0.5);
        EXPECT_EQ(shown(), 3);
        EXPECT_THAT(ring->Children()[1]->Forward(), IsNear(ring->Forward())) << "the next one has closed the gap";
        ring->SetActive(false);
    }
}

TEST_F(AimIndicators, TwoLinesCloseInUntilTheShot) {
    StartBattle({.girls = 0, .scenery = R"({"name": "Sniper", "children": [
      {"name": "L", "components": [{"type": "LineRenderer"}]}, {"name": "R", "components": [{"type": "LineRenderer"}]}],
      "components": [{"type": "Game.AimLines", "leftLineMain": "L", "rightLineMain": "R", "maxDistance": 10}]})"});
    const ObjectRef weapon = Find("Sniper");
    const auto lines = weapon->Get<Game::AimLines>();
    // Measures between the far ends of the two lines.
    const auto opening = [&] {
        return Distance(lines->leftLineMain->points.at(1), lines->rightLineMain->points.at(1));
    };
    EXPECT_FALSE(lines->leftLineMain->Object()->IsActive());

    lines->BeginPlay(weapon, /*time=*/1.15f);
    StepFrames();
    const float first = opening();
    EXPECT_GT(first, 15) << "60 degrees to each side";
    StepSeconds(0.5);
    // Two lines of length 10 at 30 degrees to each side end 2 * 10 * sin 30 = 10 apart.
    EXPECT_NEAR(opening(), 10, 1);
    StepSeconds(0.6);
    EXPECT_NEAR(opening(), 0, 0.1f);
    // The steps now add up to more than the 1.15 seconds asked for, so the lines are gone.
    StepSeconds(0.2);
    EXPECT_FALSE(lines->leftLineMain->Object()->IsActive());

    // Ending early hides the lines at once, without a frame in between.
    lines->BeginPlay(weapon, 1);
    lines->EndPlay();
    EXPECT_FALSE(lines->rightLineMain->Object()->IsActive());
}
