// The small components that hang on units: sockets, laser sights, link lines and chains.
#include "engine/render/LineRenderer.h"
#include "engine/render/MeshRenderer.h"
#include "game/combat/units/LaserScope.h"
#include "game/combat/units/LinkMgr.h"
#include "game/combat/units/SchoolBulletSocketControl.h"
#include "game/combat/units/SchoolChain2.h"
#include "game/fight/monsters/SchoolAICharacter.h"
#include "testing/fight/UnitsTest.h"

using namespace Engine;
using namespace Game;
using namespace Testing;

namespace {
using AttachmentsTest = UnitsTest;

// Fires nine shots and compares each pose with a table, then pauses for longer than resetTime to
// see the sweep begin again.
TEST_F(AttachmentsTest, ASocketSweepsBetweenItsBoundsAndStartsOverAfterAPause) {
    const auto socket = Scene::New("Socket");
    socket->SetActive(false);
    socket->SetAngles({0, 350, 0});
    const auto control = socket->Add<SchoolBulletSocketControl>();
    control->resetTime = 1;
    control->r = {.bRotation = true, .maxRotation = 20.2f, .minRotation = -10.1f, .rotationPerBullet = 10.1f};
    control->x = {.bMove = true, .max = 0.1f, .min = -0.3f, .bStartMovePositive = false, .movePerBullet = 0.1f};
    socket->SetActive(true);
    StepSeconds(2);

    // Turns are in steps of 10.1 degrees and slides in steps of 0.1. The turn reverses at 2 and
    // -1, the slide at -3 and 1, so the two drift out of step and each bound is checked on its
    // own. The first shot is fired from the starting pose.
    const std::pair<int, int> steps[] = {{0, 0}, {1, -1}, {2, -2}, {1, -3}, {0, -2}, {-1, -1}, {0, 0}, {1, 1}, {2, 0}};
    for (const auto& [turns, slides] : steps) {
        control->Fire();
        // Compares directions because the angle passes a full circle: one turn from 350 is 360.1,
        // the same as 0.1.
        EXPECT_THAT(socket->Forward(), IsNear(Rotation::FromAngles(0, 350 + 10.1f * float(turns), 0) * Vec3::Forward));
        EXPECT_THAT(socket->Position(), IsNear({0.1f * float(slides), 0, 0}));
        StepFrames();
    }

    // Just over the resetTime of 1. The last shot stood two turns away from 350, so only a restart
    // brings the angle back.
    StepSeconds(1.1);
    control->Fire();
    EXPECT_NEAR(socket->Angles().y, 350, 0.01f);
}

TEST_F(AttachmentsTest, ALaserSightPassesMonstersAndPutsItsDotOnTheWall) {
    StartBattle({.girls = 1, .scenery = WallAt(12.1f)});
    SpawnDummy(Slime, {0, 0, 5});

    const auto sight = Scene::New("Sight");
    sight->SetPosition({0, 0.6f, 1});
    const auto line = sight->Add<LineRenderer>();
    const auto scope = sight->Add<LaserScope>();
    scope->pointer = Scene::New("Dot");
    const auto dot = scope->pointer->Add<MeshRenderer>();

    Scripts().SetGlobal("scope", scope);
    // Goes through Lua to cover the scripted call as well; nil means no weapon, so the sight
    // doesn't stop at the slime.
    RunLua("scope:StartLaser(true, nil)");
    StepFrames(2);
    EXPECT_THAT(line->points.at(1), IsNear({0, 0.6f, 12}, 0.01f));
    // The dot lies 1% of the way back to the sight: 11 metres from z 1 to z 12 give 0.11, hence
    // 11.89.
    EXPECT_THAT(scope->pointer->Position(), IsNear({0, 0.6f, 11.89f}, 0.01f));

    sight->SetForward(Vec3::Right);
    StepFrames();
    // Nothing stands to the right, so the line gets its free length of 10 and the dot goes out.
    EXPECT_THAT(line->points.at(1), IsNear({10, 0.6f, 1}));
    EXPECT_FALSE(dot->IsEnabled());

    scope->StartLaser(false, nullptr);
    // Switching off hides the line at once, without another frame.
    EXPECT_FALSE(line->IsEnabled());
}

TEST_F(AttachmentsTest, ALinkLineSpansTwoUnitsUntilOneDies) {
    AddRow("GSetting/GPrefabs.txt", {{"Id", "50"}, {"Path", "Link"}});
    AddPrefab("Link", R"({"components": [{"type": "SchoolEffLine", "BaseLenght": 2, "CenterPos": 1}]})");
    StartBattle({.girls = 1});
    WatchEffect("Link");
    const auto left = SpawnDummy(Slime, {-3, 0, 20});
    const auto right = SpawnDummy(Slime, {3, 0, 20});

    LinkMgr::AddLine(left->DamageCom().get(), right->DamageCom().get());
    // The same pair in reverse order must not produce a second effect.
    LinkMgr::AddLine(right->DamageCom().get(), left->DamageCom().get());
    StepFrames(2);
    ASSERT_EQ(spawned.size(), 1u);
    EXPECT_THAT(spawned[0]->Position(), IsNear({0, 0.6f, 20}, 0.15f));
    // The units are 6 apart and the effect is 2 long, so it is stretched by 3; CenterPos 1 then
    // puts it 3 from the left unit, at x 0.
    EXPECT_THAT(spawned[0]->LocalScale(), IsNear({1, 1, 3}, 0.05f));

    Kill(right);
    EXPECT_FALSE(spawned[0]->IsActive());
    EXPECT_FALSE(LinkMgr::IsHaveLine(left->DamageCom().get(), right->DamageCom().get()));
}

TEST_F(AttachmentsTest, AChainIsPulledUpAfterTheBirth) {
    StartBattle({.girls = 1});
    const auto slime = SpawnDummy(Slime, {0, 0, 20});
    const auto body = slime->baseCharacter().As<SchoolAICharacter>();
    // Holds the chain down: it may only be pulled up once the birth is complete.
    body->isBirthComplete = false;

    const auto chain = slime->Object()->Add<SchoolChain2>();
    chain->StartObject = chain->LinkObject = Scene::New("Link");
    chain->ObjLen = 0.5f;
    chain->Length = 2;
    chain->Socket = Scene::New("Hook", slime->Object())->Name();
    chain->BackTIme = 1;
    StepSeconds(0.5);
    const auto pieces = Find("SchoolChain2")->Children();
    ASSERT_EQ(pieces.size(), 5u);
    EXPECT_NEAR(pieces[4]->Position().y - pieces[0]->Position().y, 1.5f, 0.01f);

    body->isBirthComplete = true;
    StepFrames();
    const float start = pieces[0]->Position().y;
    StepSeconds(0.5);
    // A Length of 2 in a BackTIme of 1 is a speed of 2, so half a second lifts the pieces by 1.
    EXPECT_NEAR(pieces[0]->Position().y - start, 1, 0.05f);

    // Together with the half second before, this exceeds BackTIme, so the pieces are gone and the
    // component has switched itself off.
    StepSeconds(0.6);
    EXPECT_FALSE(pieces[0]);
    EXPECT_FALSE(chain->IsEnabled());
}
} // namespace
