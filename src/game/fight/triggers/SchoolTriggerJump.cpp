/*
 * Runs online jump pads, with separate work for server and client. On the server, a contact leads
 * to Launch, which publishes the jump in the girl's status and queues her flight, and PhysicsStep
 * moves her until she lands. On a client, Started enters the pad in a list by Id, through which
 * ShowCDEff finds the effect to hide or show.
 */
#include "game/fight/triggers/SchoolTriggerJump.h"
#include "core/Logger.h"
#include "core/events/Timer.h"
#include "engine/physics/CharacterMover.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/assets/Assets.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/online/FightConfig.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/status/PlayerStatus.h"

using Engine::Ref;
using Engine::Time;
using Engine::Vec3;
using Online::FightConfig;

REGISTER(SchoolTriggerJump)

namespace {
constexpr std::string_view ReadyEffectPath = "Particle/Environment/G4_wujian/E_wj043_stan.prefab";
constexpr int JumpState = SchoolPlayerController::JumpSkillId;

std::array<Ref<SchoolTriggerJump>, SchoolTriggerJump::MaxPads> ClientJumpList; // by Id

bool IsPadId(int id) { return id >= 0 && id < SchoolTriggerJump::MaxPads; }
} // namespace

Vec3 SchoolTriggerJump::LaunchVelocity(Vec3 from, Vec3 to, float seconds, float gravity) {
    // Solves to = from + v * t + g * t * t / 2 for v. From [5, 0, 0] to [5, 0, 10] in 1 second
    // with a gravity of -10, the result is [0, 5, 10].
    return (to - from - Vec3::Up * (gravity * seconds * seconds / 2)) / seconds;
}

void SchoolTriggerJump::Started() {
    if (!FightConfig::IsOnlineClient()) return;
    if (!IsPadId(Id)) {
        Game::Logger::Error("Jump pad {0} has the Id {1}; it must be from 0 to {2}", Object()->Name(), Id, MaxPads - 1);
        return;
    }

    ClientJumpList[Id] = this;
    const auto prefab = Game::Assets::Load<Engine::SceneObject>(ReadyEffectPath, Game::Assets::Way::Temp10);
    if (prefab) CanJumpEff = Engine::Scene::Copy(prefab, {.parent = Object(), .position = Object()->Position()});
}

void SchoolTriggerJump::ShowCDEff(int Id, bool IsInCD) {
    const Ref<SchoolTriggerJump> pad = IsPadId(Id) ? ClientJumpList[Id] : nullptr;
    if (!pad || !pad->CanJumpEff) return;

    pad->CanJumpEff->SetActive(!IsInCD);
    // The timer's call passes false, so it shows the effect and adds no further timer.
    if (IsInCD) Game::Timer::Add(pad->CDTime, {pad, [Id] { ShowCDEff(Id, /*IsInCD=*/false); }});
}

void SchoolTriggerJump::ContactBegan(Engine::Collider& other) {
    if (!FightConfig::IsServer() || NowCDTime > 0) return;

    const auto girl = other.Object()->Get<SchoolPlayerController>();
    if (girl && girl->RoomPlayer() && girl->Team()->move_sync) Launch(*girl);
}

void SchoolTriggerJump::Launch(SchoolPlayerController& girl) {
    NowCDTime = CDTime;
    girl.RoomPlayer()->playerStatus->PlayerJump().Update(/*isJump=*/true, LandPos, AllJumpTime, Gravity, Id);
    girl.ResetState();
    // Without a flight time LaunchVelocity would divide by zero, so she is put at the landing
    // place at once and never enters `JumpList`.
    if (AllJumpTime <= 0) {
        girl.Object()->SetPosition(LandPos);
        return;
    }

    girl.isJump = true;
    girl.AddSkillState(JumpState, /*level=*/1);
    // The skill state ends after the planned time even if she is still in the air. An earlier
    // landing removes it in UpdateJumpInfo.
    Game::Timer::Add(AllJumpTime, {girl, [girl = Ref(girl)] { girl->RemoveStateSkillEffect(JumpState); }});
    JumpList.push_back({girl, LaunchVelocity(girl.Object()->Position(), LandPos, AllJumpTime, Gravity)});
}

void SchoolTriggerJump::PhysicsStep() {
    if (!FightConfig::IsServer()) return;

    for (JumpInfo& info : JumpList) UpdateJumpInfo(info);
    // Finished jumps are only marked in the loop above, since erasing there would invalidate its
    // iterators.
    std::erase_if(JumpList, [](const JumpInfo& info) { return info.jumpEnd; });
    NowCDTime = std::max(NowCDTime - Time::Delta(), 0.0f);
}

void SchoolTriggerJump::UpdateJumpInfo(JumpInfo& info) const {
    const auto& girl = info.playerController;
    if (!girl) {
        info.jumpEnd = true;
        return;
    }

    const auto& body = girl->characterController();
    // Gravity acts before the move, so the path runs slightly below the exact arc and she can land
    // about one step early.
    info.velocity.y += Gravity * Time::Delta();
    body->Move(info.velocity * Time::Delta());
    // The ground is tested after the move, when the first step has already lifted her off the pad.
    info.jumpEnd = body->Grounded() || !body->IsActive();
    if (!info.jumpEnd) return;

    girl->RemoveStateSkillEffect(JumpState);
    girl->isJump = false;
    // While the team is still being moved by a skill, her movement state is left alone.
    if (const auto team = girl->Team(); team && !team->IsSkillMoving()) girl->ResetMoveSkillState();
}
