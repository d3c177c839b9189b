/*
 * Switches a shield between its two models as its health falls, and plays the effects that go with
 * each step. Init puts the intact model on show and hands the renderers of both models to the
 * body, while Started gathers their materials so that the body's flash can leave them out. After
 * that ShowHit drives everything: it shows the hit, then calls Break or Shatter depending on the
 * health left. isBroken remembers between hits that the break has been passed, and Init clears it.
 */
#include "game/fight/monsters/SchoolAICharacter_Shield.h"
#include "core/events/Timer.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "game/camera/CameraEffects.h"
#include "game/camera/FightingCamera.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/effects/EffectPool.h"
#include "game/effects/screen/CameraInverseRender.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/monsters/SchoolAICharacter.h"
#include "game/fight/monsters/SchoolAIController.h"

using namespace Engine;
REGISTER(SchoolAICharacter_Shield)

namespace {
// The comparison is strict, so a shield at exactly half its health is still intact.
constexpr float BreakHealth = 0.5f;
constexpr float ShieldEffectSeconds = 2;
constexpr float HeadEffectSeconds = 5;

void Show(const Ref<SceneObject>& object, bool isShown) {
    if (object) object->SetActive(isShown);
}

// Goes off first, because an effect still on from the last hit would not be activated anew.
void Replay(const Ref<SceneObject>& effect) {
    Show(effect, false);
    Show(effect, true);
}

// The effect gets the place's position and rotation as they are now, and doesn't follow it
// afterwards.
void PlayEffect(const std::string& path, const Ref<SceneObject>& place, float seconds) {
    if (path.empty() || !place) return;
    if (const auto effect = Game::EffectPool::Spawn(path, place->Position(), place->Rotation()))
        Game::EffectPool::Free(effect, seconds);
}

void InvertColours(float seconds) {
    const auto& level = Game::GameMode::instance;
    if (!level || !level->fightCamera || !level->fightCamera->GetCamera()) return;

    const auto inversion = level->fightCamera->GetCamera()->Object()->Add<CameraInverseRender>();
    Game::Timer::Add(seconds, {inversion, [inversion] {
                                   // Ends the inversion now, whenever the destruction takes hold.
                                   inversion->SetEnabled(false);
                                   Scene::Destroy(inversion);
                               }});
}
} // namespace

void SchoolAICharacter_Shield::Started() {
    for (const ObjectRef& model : {OriginalShield, BrokenShield}) {
        if (!model) continue;
        // The broken model may be hidden, so inactive renderers count too.
        for (const auto& renderer : model->AllBelow<SkinnedMeshRenderer>(Include::Inactive))
            std::ranges::copy(renderer->SharedMaterials(), std::back_inserter(mats));
    }
}

void SchoolAICharacter_Shield::Init(SchoolAICharacter& aicharacter, Vec3) {
    isBroken = false;
    Show(OriginalShield, true);
    Show(BrokenShield, false);

    for (const ObjectRef& model : {OriginalShield, BrokenShield}) {
        if (!model) continue;
        // Init can run again for the same body, so renderers already listed are not added twice.
        for (const auto& renderer : model->AllBelow<SkinnedMeshRenderer>(Include::Inactive))
            if (!std::ranges::count(aicharacter.renderers, renderer)) aicharacter.renderers.push_back(renderer);
    }
}

// The hit effect depends on the state before this hit. From intact, 0.6 replays the intact effect;
// 0.4 replays it too, and Break then hides it; a further 0.3 replays the broken one. A hit that
// leaves 0 shatters the shield, even if it never broke before.
void SchoolAICharacter_Shield::ShowHit(SchoolAICharacter& body, float hpRate) {
    if (!isBroken) {
        Replay(OriginalShieldHitEffect);
    } else if (hpRate > 0) {
        ShowOriginalShieldHitEffect(false);
        Replay(BrokenShieldHitEffect);
    }

    if (hpRate <= 0)
        Shatter(body);
    else if (hpRate < BreakHealth && !isBroken)
        Break(body);
}

void SchoolAICharacter_Shield::Break(SchoolAICharacter& body) {
    // Set before the check for a model, so the break is handled once even without one.
    isBroken = true;
    if (!BrokenShield) return;

    ShowOriginalShieldHitEffect(false);
    Show(BrokenShield, true);
    PlayBrokenShieldEffect();
    PlayHeadBrokenShieldEffect(body.Object());
    Show(OriginalShield, false);
    PlayBrokenEff();
}

void SchoolAICharacter_Shield::Shatter(SchoolAICharacter& body) {
    // The intact model can still be on show here, when one hit takes the shield from above half to
    // nothing.
    Show(OriginalShield, false);
    if (!BrokenShield) return;

    PlayDeathShieldEffect();
    PlayHeadDeathShieldEffect(body.Object());
    ShowOriginalShieldHitEffect(false);
    ShowBrokenShieldHitEffect(false);
    Show(BrokenShield, false);
    PlayDestroyEff();
    if (const auto unit = body.Controller()->DamageCom()) BrokenAddAndRemoveBuff(*unit);
}

void SchoolAICharacter_Shield::ShowOriginalShieldHitEffect(bool bActive) { Show(OriginalShieldHitEffect, bActive); }

void SchoolAICharacter_Shield::ShowBrokenShieldHitEffect(bool bActive) { Show(BrokenShieldHitEffect, bActive); }

void SchoolAICharacter_Shield::PlayBrokenShieldEffect() {
    PlayEffect(BrokenShieldEffectPath, Object(), ShieldEffectSeconds);
}

void SchoolAICharacter_Shield::PlayDeathShieldEffect() {
    PlayEffect(DeathShieldEffectPath, Object(), ShieldEffectSeconds);
}

void SchoolAICharacter_Shield::PlayHeadBrokenShieldEffect(const ObjectRef& t) {
    PlayEffect(head_BrokenShieldEffectPath, t, HeadEffectSeconds);
}

void SchoolAICharacter_Shield::PlayHeadDeathShieldEffect(const ObjectRef& t) {
    PlayEffect(head_DeathShieldEffectPath, t, HeadEffectSeconds);
}

void SchoolAICharacter_Shield::PlayBrokenEff() {
    InvertColours(EffentTime1);
    // Real time matters while the clock is slowed: at a scale of 0.1, 0.4 s of game time would
    // last 4 real seconds.
    Game::Timer::SetTimeScale(TimeScale1, TimeScaleTime1, bLerp1, TimeScaleChangeRatio1, /*IsUseRealTime=*/true);
    Game::KillMonsterAnimation::Play(ShakeTime1, ShakeRange1);
}

void SchoolAICharacter_Shield::PlayDestroyEff() {
    InvertColours(EffentTime2);
    Game::Timer::SetTimeScale(TimeScale2, TimeScaleTime2, bLerp2, TimeScaleChangeRatio2, /*IsUseRealTime=*/true);
    Game::KillMonsterAnimation::Play(ShakeTime2, ShakeRange2);
}

void SchoolAICharacter_Shield::BrokenAddAndRemoveBuff(Game::DamageCompent& self) {
    // Additions come before removals, so an id in both lists is added and then removed.
    for (const int skillId : Broken_AddBuff) self.AddSkillState(skillId, 1, &self);
    for (const int skillId : Broken_DelBuff) self.RemoveStateSkillEffect(skillId, /*isFloating=*/true);
}
