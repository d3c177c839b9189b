/*
 * Checks the single aim line and the tracers on a bare weapon at a height of 1 metre. Shown lines
 * are counted as the active line renderers in the scene, and inactive ones are included where
 * reuse and clean-up matter.
 */
#include "engine/render/LineRenderer.h"
#include "engine/scene/Scene.h"
#include "game/combat/weapons/SQAimLine.h"
#include "testing/GameTest.h"
#include "testing/Near.h"

using namespace Engine;
using testing::ElementsAre;
using testing::IsEmpty;
using Testing::IsNear;
using testing::SizeIs;
using Testing::StepSeconds;

namespace {
// Returns an aim line on a weapon that points along z from the height of 1 m.
template <class Kind>
Ref<Kind> NewAimLine() {
    const auto weapon = Scene::New("Weapon");
    weapon->SetPosition({0, 1, 0});
    // Kept inactive until `line` is set, because Created can hide the line only if it is already
    // there.
    weapon->SetActive(false);

    const auto aim = weapon->Add<Kind>();
    aim->line = Scene::New("Line", weapon)->template Add<LineRenderer>();
    aim->Init(weapon);
    weapon->SetActive(true);
    return aim;
}

std::vector<Ref<LineRenderer>> ShownLines() { return Scene::All<LineRenderer>(); }

struct AimLine : Testing::GameTest {};
} // namespace

TEST_F(AimLine, RunsForwardAsFarAsTheTargetIsAway) {
    const auto aim = NewAimLine<Game::SQAimLine>();
    EXPECT_THAT(ShownLines(), IsEmpty());

    aim->BeginPlay(Vec3{6, 1, 0}, 20);
    // The target is 6 metres to the side, yet the line runs 6 metres forward.
    EXPECT_THAT(aim->line->points, ElementsAre(IsNear({0, 1, 0}), IsNear({0, 1, 6})));
    aim->BeginPlay(std::nullopt, 20);
    EXPECT_THAT(aim->line->Point(1), IsNear({0, 1, 20}));

    StepSeconds(aim->maxShowTime + 0.1);
    EXPECT_THAT(ShownLines(), IsEmpty());
}

TEST_F(AimLine, TracersShrinkAreReusedAndEndWithTheirWeapon) {
    const auto aim = NewAimLine<Game::SQAimLineMulti>();
    aim->endCurve = Curve::Straight();
    aim->BeginPlay(Vec3{6, 3, 0}, 20);
    aim->BeginPlay(std::nullopt, 20);

    StepSeconds(0.5);
    // Does nothing to tracers, so both must still be shown.
    aim->EndPlay();
    ASSERT_THAT(ShownLines(), SizeIs(2));
    EXPECT_THAT(ShownLines()[0]->Point(1), IsNear({6, 1, 0})) << "a hit keeps its end";
    // Half of the one second has passed, so the end has come back 20 * 0.5 = 10 metres.
    EXPECT_THAT(ShownLines()[1]->Point(1), IsNear({0, 1, 10}, 0.01f)) << "a miss pulls it back";

    aim->Clear();
    // Must take one of the two cleared copies instead of making a third.
    aim->BeginPlay(std::nullopt, 20);
    EXPECT_THAT(ShownLines(), SizeIs(1));
    EXPECT_THAT(Scene::All<LineRenderer>(Include::Inactive), SizeIs(3)) << "the prefab and two copies";

    Scene::Destroy(aim->Object());
    Testing::StepFrames(2);
    EXPECT_THAT(Scene::All<LineRenderer>(Include::Inactive), IsEmpty());
}
