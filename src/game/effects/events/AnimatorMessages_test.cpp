#include "engine/animation/Animator.h"
#include "engine/machine/StateMachine.h"
#include "engine/render/MeshRenderer.h"
#include "engine/sound/Banks.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerCharacter.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/effects/events/AnimatorEventHandler.h"
#include "game/effects/events/AnimatorEvents.h"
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
        if (!handler) handler = unit->Below<Animator>()->Object()->Add<AnimatorEventHandler>();
        const auto event = std::make_shared<AnimatorMsgEvent>();
        event->msgFunction = message;
        event->msgParams = arguments;
        event->OnLoad();
        ASSERT_TRUE(event->useInvoke) << message;
        event->OnFire(*handler, 0, 0, 0);
    }

    static void Check(const Ref<SceneObject>& unit, const std::vector<Case>& cases) {
        for (const auto& [message, arguments, hasEffect] : cases) {
            Send(unit, message, arguments);
            EXPECT_TRUE(Testing::StepUntil(hasEffect, 1)) << message << "(" << arguments << ")";
        }
    }
};

TEST_F(AnimatorMessages, ReachAGirl) {
    constexpr int Shield = 72001;
    StartBattle({.girls = 1, .screen = true});
    const auto slime = SpawnDummy(101, {0, 0, 4});
    const auto girl = Girl();
    int casts = 0;
    girl->OnCastSkill.Add([&](int) { ++casts; });
    const auto hasCast = [&] { return std::exchange(casts, 0) > 0; };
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
    girl->ResetState();
    girl->SetMoveDirection(Vec3::Right);
    EXPECT_EQ(girl->moveDirection, Vec3::Right);
}

TEST_F(AnimatorMessages, ReachAMonster) {
    StartBattle(
        {.girls = 1, .machine = R"({"states": [{"name": "Quiet"}, {"name": "Loud"}], "on": {"Roar": "Loud"}})"});
    const auto boss = SpawnDummy(110, {0, 0, 4});
    const auto part = Game::Utils::SearchHierarchyForBone(boss->Object(), "Window");
    const auto mesh = part->Get<SkinnedMeshRenderer>();
    const auto isScaled = [&](float scale) { return [=] { return part->LocalScale() == Vec3::One * scale; }; };

    Check(boss->Object(), {{"NotifyShowMesh", "false", [&] { return !mesh->IsEnabled(); }},
                           {"NotifyShowMesh", "true", [&] { return mesh->IsEnabled(); }},
                           {"NotifyHidenWeapon", "Window", isScaled(0)},
                           {"NotifyShowWeapon", "Window", isScaled(1)},
                           {"NotifyEffectHideOrShow", "Window", [&] { return !part->IsActive(); }},
                           {"NotifyEffectHideOrShow", "Window:1", [&] { return part->IsActive(); }},
                           {"NotifyGameModeFsmEvent", "Roar",
                            [] { return Game::GameMode::instance->gameFsm.at(0)->ActiveName() == "Loud"; }}});
}
} // namespace
