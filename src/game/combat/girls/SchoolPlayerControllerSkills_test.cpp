/*
 * Casts a girl's skills in a small fight and checks aim, cool-down, the room server's limits,
 * interruption and clean-up. The fixture adds two skills that share one animation, one plain and
 * one big, and records in casts what really goes off. Cast() takes the same two steps as a
 * request, the check and then the cast, so a refusal by either shows as false. Many expectations
 * rest on timing: the animation lasts a second and casts the skill at its middle.
 */
#include "engine/scene/App.h"
#include "game/config/GameConfig.h"
#include "game/config/records/Skills.h"
#include "game/hud/screen/UIFightInterface.h"
#include "testing/fight/GirlTest.h"

using namespace Engine;
using namespace Game;
using namespace Testing;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {
constexpr int Throw = 1005; // Mira's own, which has no animation
constexpr int Spin = 900;   // animated for a second, and cast half-way
constexpr int Finale = 901; // the same as a big skill
constexpr int Dash = SchoolBaseController::MoveSkillId;

class GirlSkillTest : public GirlTest {
  protected:
    // Start() comes last, so that the rows, prefabs and animators are in place when the fight
    // begins.
    GirlSkillTest() {
        AddBuff(Spin, {{"SourceType", "3"}, {"AnimStateName", "spin"}});
        AddBuff(Finale, {{"SourceType", "3"}, {"AnimStateName", "spin"}, {"SkillShowType", "1"}});
        AddRow("Skill/FightSkillAim.txt", {{"SkillId", std::to_string(Spin)}});
        AddPrefab("Particle/player/G4_playerskill/e_girlskill_common_light");
        // The rotation of 90 degrees makes her face Right, which the staging test looks for. The
        // delay of -1 leaves out the cut-in picture.
        AddRow("Feature/GirlSkillExpression.txt",
               {{"SkillID", std::to_string(Finale)}, {"GirlRotate", "0,90,0"}, {"DelayShowCutInTime", "-1"}});

        for (const std::string name : {"Skill_Spin", "Big_Spin"}) {
            AddFile("Resources/Prefabs/Character/Player/AnimatorController/Player_Body/" + name + ".controller", R"({
              "clips": [{"name": "stand", "length": 1}, {"name": "spin", "length": 1}],
              "layers": [{"name": "Base Layer", "start": "stand",
                "states": [{"name": "stand", "clip": "stand"}, {"name": "spin", "clip": "spin"}],
                "transitions": [{"from": "spin", "to": "stand", "after": 1}]}]})");
            // At 0.5 of a one-second clip, the event calls the method that casts the skill.
            // Anything that stops her before then must leave casts empty.
            AddFile("Setting/AnimatorEvent/" + name + ".json", R"({"Base Layer.spin": [
              {"type": "Msg", "time": 0.5, "msgFunction": "NotifyAnimtorCastTacticsSkill"}]})");
        }

        Start();
        WatchCasts(girl);
    }

    // The aim is in the world's x and z.
    bool Cast(int skillId, const SkillAimCfg& aim, Vec2 direction = {}, float range = 0) {
        // Passes notDealDir as true, so the direction isn't turned by the camera and the expected
        // places can be written in world coordinates.
        const auto config = std::make_shared<SkillAimCfg>(aim);
        return girl->CheckTacticsSkill(config) &&
               girl->RealCastSkill(skillId, 1, direction, range, config, /*moveDir=*/{}, /*girlIndex=*/0,
                                   /*isLocalCast=*/true, /*notDealDir=*/true);
    }

    // LockMove has no seconds here, so only the end of the animation frees her.
    const SkillAimCfg spin{.AimType = ESkillAimType::Buff, .LockMove = {1}, .Invincible = true, .AnimtorName = "Spin"};
};

TEST_F(GirlSkillTest, ASkillLandsWhereItIsDraggedOrOnTheTargetThatItsRulePicks) {
    const auto near = SpawnDummy(Boss, {0, 0, 4});
    const auto weak = SpawnDummy(Slime, {6, 0, 0});
    const auto strong = SpawnDummy(Boss, {-7, 0, 0});
    // The two bosses would otherwise be equal, and the first found would win. One hit makes the
    // far one the strongest.
    Hit(near, 1);

    struct Case {
        ESkillAimType type;
        int rule;
        Vec2 drag;
        Vec3 place;
        Vec3 facing;
    };

    // The order matters, since she keeps her facing from case to case. The drag (0, -1) with a
    // range of 5 lands at -5; the next three have no drag and take the target of rules 0, 1 and 2.
    // The line turns her Right but starts at her feet. The buff ignores its drag, so she still
    // faces Right from the line.
    const Case cases[] = {
        {ESkillAimType::Throw, 0, {0, -1}, {0, 0, -5}, -Vec3::Forward},
        {ESkillAimType::Throw, 0, {}, PlaceOf(near), Vec3::Forward},
        {ESkillAimType::Throw, 1, {}, PlaceOf(weak), Vec3::Right},
        {ESkillAimType::Throw, 2, {}, PlaceOf(strong), -Vec3::Right},
        {ESkillAimType::Line, 0, {1, 0}, {}, Vec3::Right},
        {ESkillAimType::Buff, 0, {0, -1}, {}, Vec3::Right},
    };
    for (const auto& [type, rule, drag, place, facing] : cases) {
        ASSERT_TRUE(
            Cast(Throw, {.AimType = type, .AimArgs = {10, 3}, .AutoTarget = 1, .AutoTargetRule = rule}, drag, 5));
        EXPECT_THAT(girl->tacticsSkillPos.value(), IsNear(place, 0.2f));
        EXPECT_THAT(girl->Object()->Forward(), IsNear(facing, 0.02f));
    }
}

TEST_F(GirlSkillTest, HerButtonCoolsDownWithHerSkill) {
    const auto button = girl->fightingData->tacticalSkill1;
    ASSERT_TRUE(Cast(Throw, *button->aimCfg, {0, 1}, 5));
    EXPECT_THAT(casts, ElementsAre(Throw));

    StepSeconds(2);
    // 10 left after 2 seconds, so the whole cool-down is 12.
    EXPECT_NEAR(button->curCD, 10, 0.1f);
    EXPECT_EQ(button->currUseCount, 0);

    // Leaves about 1 second, which the 1.2 below outlast; the use then comes back.
    girl->ReduceSkillCD(9);
    StepSeconds(1.2);
    EXPECT_EQ(button->curCD, 0);
    EXPECT_EQ(button->currUseCount, 1);
}

TEST_F(GirlSkillTest, TheRoomServerGoesByItsOwnLevelRangeAndCoolDown) {
    App::SetServer(true);
    const auto aim = girl->fightingData->tacticalSkill1->aimCfg;
    // Asks for more than she has: level 99, a range of 50 and an input 3 long. The server has to
    // answer with level 1 and a landing point exactly one radius away.
    const auto request = [&](int skillId = Throw, Vec2 direction = {0, 3}) {
        return girl->RealCastSkill(skillId, /*level=*/99, direction, /*range=*/50, aim, {}, 0, false,
                                   /*notDealDir=*/true);
    };

    EXPECT_FALSE(request(Spin)) << "it is not hers";
    EXPECT_FALSE(request(Throw, {std::nanf(""), 1}));

    // Succeeds after two refusals, which shows that they started no cool-down. The repeat below is
    // refused because this one did.
    EXPECT_TRUE(request());
    EXPECT_EQ(girl->tacticsSkillLevel, 1);
    EXPECT_THAT(girl->tacticsSkillPos.value(), IsNear({0, 0, aim->Radius()}, 0.2f));
    EXPECT_FALSE(request());
}

TEST_F(GirlSkillTest, AnAnimatedSkillHoldsHerUntilItsAnimationEnds) {
    int deferred = 0;
    ASSERT_TRUE(Cast(Spin, spin));
    // Four deferred jobs, which must wait until the skill has ended.
    girl->DealyPool.assign(4, [&] { ++deferred; });

    // Stops at 0.4 seconds, just before the event, so she is held and nothing has been cast yet.
    EXPECT_THAT(Walk(Vec3::Right, 0.4f), IsNear({}));
    EXPECT_THAT(casts, IsEmpty());
    EXPECT_TRUE(girl->DamageCom()->Invincible());
    EXPECT_FALSE(ShowsWeapon());
    EXPECT_FALSE(Cast(Throw, {})) << "it is not a skill that breaks others";
    EXPECT_EQ(deferred, 0);

    // 0.4 and 0.8 seconds together cover the animation's one second.
    ASSERT_TRUE(StepUntil([&] { return !girl->IsSkill(); }, 0.8));
    StepFrames();
    EXPECT_THAT(casts, ElementsAre(Spin));
    EXPECT_EQ(deferred, 4);
    EXPECT_FALSE(girl->DamageCom()->Invincible());
    EXPECT_TRUE(ShowsWeapon());
    EXPECT_EQ(body->animatorName, "Weapon_Pistol");
    EXPECT_THAT(Walk(Vec3::Right, 0.2f), IsNear({1, 0, 0}, 0.15f));
}

TEST_F(GirlSkillTest, AStunEndsASkillBeforeItIsCast) {
    Cast(Spin, spin);
    // Before the event at 0.5 seconds.
    StepSeconds(0.2);
    girl->Stun();
    // CanBreak lets a skill replace another one, but it doesn't overcome a stun.
    EXPECT_FALSE(Cast(Throw, {.CanBreak = true}));

    // Waits past the moment at which the event would have cast the skill.
    StepSeconds(1);
    girl->RemoveStun();
    EXPECT_THAT(casts, IsEmpty());
    EXPECT_TRUE(girl->CanControllerPlayer());
    EXPECT_FALSE(girl->DamageCom()->Invincible());
}

TEST_F(GirlSkillTest, NothingThatASkillSwitchesOnOutlastsIt) {
    const auto expectFree = [&](const char* when) {
        SCOPED_TRACE(when);
        // Longer than the 1.5 seconds of the late lock and the late hiding, so a timer left over
        // would have struck by now.
        StepSeconds(3);
        EXPECT_FALSE(girl->DamageCom()->Invincible());
        EXPECT_FALSE(girl->DamageCom()->bAniSuperArmor);
        EXPECT_TRUE(ShowsWeapon());
        const Vec3 way = Walk(Vec3::Right, 0.2f);
        // A free walk covers about 1 in this time and a locked one nothing.
        EXPECT_GT(way.x, 0.5f);
    };
    // Both flips come at 1.5 seconds, after the one-second animation, so they fall due when the
    // cast is already over.
    const SkillAimCfg late{.AimType = ESkillAimType::Buff,
                           .LockMove = {0, 1.5f},
                           .ShowWeapon = {1, 1.5f},
                           .Invincible = true,
                           .SuperArmor = true,
                           .AnimtorName = "Spin"};

    ASSERT_TRUE(Cast(Spin, late));
    StepSeconds(0.1);
    girl->ResetState();
    expectFree("it was interrupted before its lock");

    ASSERT_TRUE(Cast(Spin, late));
    expectFree("its animation has ended before its lock");

    SkillAimCfg instant = late;
    // With no animation to end it, a lock without seconds must not be applied at all.
    instant.LockMove = {1};
    ASSERT_TRUE(Cast(Throw, instant));
    expectFree("it has no animation");
}

TEST_F(GirlSkillTest, ABigSkillIsStagedUnlessSheIsInterruptedFirst) {
    ASSERT_TRUE(Cast(Finale, spin));
    // Beyond the 0.2 seconds between the light and the animation.
    StepSeconds(0.4);
    EXPECT_TRUE(Plays("spin"));
    EXPECT_THAT(girl->Object()->Forward(), IsNear(Vec3::Right, 0.02f));

    ASSERT_TRUE(StepUntil([&] { return girl->CanControllerPlayer(); }, 1));
    EXPECT_THAT(casts, ElementsAre(Finale));

    ASSERT_TRUE(Cast(Finale, spin));
    // Interrupts her within that lead time, so the routine finds isSkill false when it wakes and
    // plays nothing. The count of casts therefore stays at 1.
    girl->ResetState();
    StepSeconds(1);
    EXPECT_EQ(casts.size(), 1u);
    EXPECT_TRUE(girl->CanControllerPlayer());
    EXPECT_FALSE(girl->DamageCom()->Invincible());
}

TEST_F(GirlSkillTest, TheDashCarriesHerAlongTheDrag) {
    ASSERT_TRUE(Cast(Dash, *girl->Team()->TeamMoveSkill->aimCfg, {1, 0}, 4));
    EXPECT_FALSE(girl->CanControllerPlayer());

    StepSeconds(0.6);
    // The drag asks for 4; anything from 3.2 to 4 passes.
    EXPECT_NEAR(PlaceOf(girl).Length(), 3.6f, 0.4f);
    EXPECT_TRUE(girl->CanControllerPlayer());
    EXPECT_EQ(girl->GetSkillUseCount(Dash), 1);
}
} // namespace
