/*
 * Fires animation messages at units in a running battle and checks what they do in the game. Each
 * test starts a battle, finds or builds what its messages act on, and hands Check a list of
 * messages with their arguments and expected effects. Check passes them to Send, which loads and
 * fires a real AnimatorMsgEvent, so the lookup by name, the reading of arguments and the
 * forwarding to components are all covered. The cases of a list share one unit and run in order,
 * so later ones start from the state that earlier ones left.
 */
#include "engine/animation/Animator.h"
#include "engine/machine/StateMachine.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/ReadyMade.h"
#include "engine/scene/Scene.h"
#include "engine/sound/Banks.h"
#include "game/combat/bullets/SchoolLightning.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerCharacter.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/machinery/VehicleBase.h"
#include "game/effects/events/AnimatorEventHandler.h"
#include "game/effects/events/AnimatorEvents.h"
#include "game/effects/props/RoleCanYing.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/utils/Utils.h"
#include "testing/fight/BattleTest.h"

using namespace Engine;

namespace {
// What an animation's message makes a real unit do.
class AnimatorMessages : public Testing::BattleTest {
  protected:
    struct Case {
        const char* message;
        const char* arguments;
        std::function<bool()> hasEffect;
    };

    static void Send(const Ref<SceneObject>& unit, const std::string& message, const std::string& arguments) {
        auto handler = unit->Below<AnimatorEventHandler>();
        // A unit without a handler gets one on the object of its Animator, so it needs an Animator
        // at least.
        if (!handler) handler = unit->Below<Animator>()->Object()->Add<AnimatorEventHandler>();
        const auto event = std::make_shared<AnimatorMsgEvent>();
        event->msgFunction = message;
        event->msgParams = arguments;
        // Loading comes after the text is set, since it derives the method and the arguments from
        // it.
        event->OnLoad();
        // A misspelt message fails here by name. The assertion leaves only Send, so Check still
        // goes on to wait for the effect.
        ASSERT_TRUE(event->useInvoke) << message;
        event->OnFire(*handler, 0, 0, 0);
    }

    static void Check(const Ref<SceneObject>& unit, const std::vector<Case>& cases) {
        for (const auto& [message, arguments, hasEffect] : cases) {
            Send(unit, message, arguments);
            // The effect may take some frames, so the game is stepped until it shows or the limit
            // is reached.
            EXPECT_TRUE(Testing::StepUntil(hasEffect, 1)) << message << "(" << arguments << ")";
        }
    }
};

TEST_F(AnimatorMessages, ReachAGirl) {
    // The same number stands in the text of NotifyRemoveStateSkillEffect below, and both have to
    // change together.
    constexpr int Shield = 72001;
    StartBattle({.girls = 1, .screen = true});
    const auto slime = SpawnDummy(101, {0, 0, 4});
    const auto girl = Girl();
    int casts = 0;
    girl->OnCastSkill.Add([&](int) { ++casts; });
    // Reading the count also sets it back to 0, so a cast that satisfied one case can't satisfy a
    // later one.
    const auto hasCast = [&] { return std::exchange(casts, 0) > 0; };
    // The state is added beforehand so that the message has something to remove.
    girl->AddSkillState(Shield, 1);

    Check(girl->Object(),
          {{"NotifyLockMove", "1", [&] { return !girl->IsCanMove(); }},
           {"NotifyLockMove", "0", [&] { return girl->IsCanMove(); }},
           {"NotifyAnimtorHitSelf", "true", [&] { return girl->isHideRender; }},
           {"NotifyAnimtorHitSelf", "false", [&] { return !girl->isHideRender; }},
           {"NotifyRemoveStateSkillEffect", "x,72001", [&] { return !girl->DamageCom()->HasBuff(Shield); }},
           {"AnimEventSetRTPC", "Speed;4;4", [] { return Sound::Parameter("Speed") == 4; }},
           {"CastEvadeSkill", "1008", hasCast},
           {"AnimatorNotifyFiringAtSkill", "1001", [&] { return slime->CurrHitPoint() < slime->MaxHitPoint(); }}});

    // A cast that is cut off must not leave her running after an enemy.
    Send(girl->Object(), "NotifyFollowTarget", "1");
    // Stands for the cut: the follow order was given just before, and the direction set next has
    // to survive it.
    girl->ResetState();
    girl->SetMoveDirection(Vec3::Right);
    EXPECT_EQ(girl->moveDirection, Vec3::Right);
}

TEST_F(AnimatorMessages, ReachAMonster) {
    // The level's machine gets an event "Roar" that leads to "Loud", so the last case can tell by
    // the active state that the message arrived.
    StartBattle(
        {.girls = 1, .machine = R"({"states": [{"name": "Quiet"}, {"name": "Loud"}], "on": {"Roar": "Loud"}})"});
    const auto boss = SpawnDummy(110, {0, 0, 4});
    const auto part = Game::Utils::SearchHierarchyForBone(boss->Object(), "Window");
    const auto mesh = part->Get<SkinnedMeshRenderer>();
    // The inner lambda copies what it uses, because `scale` is gone by the time Check runs it.
    const auto isScaled = [&](float scale) { return [=] { return part->LocalScale() == Vec3::One * scale; }; };

    // The cases come in pairs that undo each other, so the part is visible again before the next
    // pair. "Window" alone hides the part, and "Window:1" shows it.
    Check(boss->Object(), {{"NotifyShowMesh", "false", [&] { return !mesh->IsEnabled(); }},
                           {"NotifyShowMesh", "true", [&] { return mesh->IsEnabled(); }},
                           {"NotifyHidenWeapon", "Window", isScaled(0)},
                           {"NotifyShowWeapon", "Window", isScaled(1)},
                           {"NotifyEffectHideOrShow", "Window", [&] { return !part->IsActive(); }},
                           {"NotifyEffectHideOrShow", "Window:1", [&] { return part->IsActive(); }},
                           {"NotifyGameModeFsmEvent", "Roar",
                            [] { return Game::GameMode::instance->gameFsm.at(0)->ActiveName() == "Loud"; }}});
}

TEST_F(AnimatorMessages, ReachABeamAndATrailOfAfterimages) {
    // The arguments below name this skill in their text, as "1001".
    constexpr int Ray = 1001;
    StartBattle({.girls = 1});
    const auto slime = SpawnDummy(101, {0, 0, 4});
    const auto beam = Scene::New("Beam", slime->Object())->Add<Game::SchoolLightning>();
    beam->line = Scene::New("Line", beam->Object())->Add<LineRenderer>();
    beam->SkillID = Ray;
    slime->baseCharacter()->ClearLighting();
    const auto isShown = [&] { return beam->bShow; };
    const auto isHidden = [&] { return !beam->bShow; };
    // The beam is hidden in between, so that the second NotifyShowLighting has to bring it back
    // before the hiding by skill is tried.
    Check(slime->Object(), {{"NotifyShowLighting", "1001,0.1", isShown},
                            {"NotifyChangeLightingWidthBySkillID", "1001;0.5", isShown},
                            {"NotifyHideLighting", "", isHidden},
                            {"NotifyShowLighting", "1001", isShown},
                            {"NotifyHideLightingBySkillID", "1001", isHidden}});

    const auto figure = slime->Object()->Below<Animator>()->Object();
    figure->GetOrAdd<SkinnedMeshRenderer>()->mesh = MeshOf(ReadyMade::Cube);
    figure->Add<RoleCanYing>()->material = Material::Default();
    const auto countImages = [] { return Scene::All<CanYingFadeOut>().size(); };
    // More than one image is asked for, as a trail has to keep producing them.
    Check(slime->Object(), {{"NotifyEnableCanYing", "", [&] { return countImages() > 1; }}});
    Send(slime->Object(), "NotifyDisableCanYing", "");
    // No new images should start after the message, so this wait lets those already there fade out
    // before they are counted.
    Testing::StepSeconds(2.1);
    EXPECT_EQ(countImages(), 0u);
}

TEST_F(AnimatorMessages, ReachAMech) {
    StartBattle(
        {.girls = 1, .scenery = R"({"name": "Vehicle", "template": "Prefabs/Machinery/Mech", "position": [0, 0, 6]})"});
    const auto mech = Find("Vehicle");
    const auto vehicle = mech->Get<VehicleBase>();
    MoveGirl(0, vehicle->getOffSeatTrans->Position());
    Testing::StepSeconds(0.1);
    // The sprint needs a mounted mech, so the test ends here if boarding fails.
    ASSERT_TRUE(vehicle->GetOnVehicle() && Testing::StepUntil([&] { return vehicle->isOnVehicle; }, 2));

    // The mech starts at z = 6, so passing 7 means that it has moved forward by more than a metre.
    const auto isFurther = [&](float metres) { return [=] { return mech->Position().z > metres; }; };
    Check(mech, {{"NotifyStartSprint", "", isFurther(7)}});
    Send(mech, "NotifyEndSprint", "");
    // Taken after the end of the sprint: in the next half second the mech may drift by 0.5 at
    // most, which a sprint that went on would exceed.
    const float place = mech->Position().z;
    Testing::StepSeconds(0.5);
    EXPECT_NEAR(mech->Position().z, place, 0.5f);
}
} // namespace
