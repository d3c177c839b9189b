#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/results/DamageStatistic.h"
#include "game/fight/sound/LevelSound.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/screen/UI_FightProxy.h"
#include "game/online/FightConfig.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/status/PlayerStatus.h"

namespace Game {
using namespace Engine;
using Online::FightConfig;

namespace {
void RecordGain(TeamFighting& team, float value, int overflow, int skillId, bool isAuto) {
    if (const auto statistic = DamageStatistic::Ins())
        statistic->OnAddShield(team, Cut(value), overflow, skillId, isAuto);
}
} // namespace

void TeamFighting::SetCurrShield(float value) {
    if (!InitComplete || !FightConfig::IsOnlineClient()) shield = value;
}

void TeamFighting::ShieldWork(float deltaTime) {
    if (FightConfig::isEC() || GameMode::freezeShield) return;

    const auto isRefilling = [this] { return shield >= 1 && shield < static_cast<float>(maxShield); };
    if (FightConfig::IsOnlineClient()) {
        if (isRefilling() && std::exchange(ShieldBreak, false)) ShieldReset = true;
        return;
    }
    if (ShieldBreak && !TryResetShield()) return;

    if (!ShieldChillDown) {
        WaitChillDownTime -= deltaTime;
        if (WaitChillDownTime < 0) EndChillDown();
    }
    if (isRefilling()) RegenerateShield(deltaTime);
    if (const auto player = roomPlayer.lock()) player->playerStatus->PlayerServerShield().Update(shield, maxShield);
}

// Returns false while a living girl is not safe yet.
bool TeamFighting::TryResetShield() {
    if (std::ranges::any_of(members, [](const Member& member) { return member->IsAlive() && !member->IsSafe; }))
        return false;
    if (std::ranges::none_of(members, &TeamMember::IsAlive)) return true;

    shield = static_cast<float>(Cut(resetRate * static_cast<float>(maxShield)));
    nextShieldTick = -1;
    EndChillDown();
    ShieldReset = true;
    return true;
}

void TeamFighting::EndChillDown() {
    WaitChillDownTime = 0;
    ShieldChillDown = true;
    ShieldPre = StableShieldPre;
}

void TeamFighting::RegenerateShield(float deltaTime) {
    const auto capacity = static_cast<float>(maxShield);
    ShieldBreak = false;
    nextShieldTick -= deltaTime;
    if (nextShieldTick < 0) {
        nextShieldTick = ShieldTickSeconds;
        _ShieldPre =
            GetForbiddenHPArgment() * ShieldPre * (1 + runeRecoverRate + shieldRecoverRate_Ex + shieldRecoverRate);
        AddShieldAuto(_ShieldPre * capacity, 0);
    }
    ShieldRate = shield / capacity;
}

void TeamFighting::CheckShieldBreak() {
    // A squad that has no shield at all never breaks it.
    if (shield < 1 && shield != static_cast<float>(initMaxShield)) {
        ShieldBreak = true;
        for (const Member& member : GetAliveMemberList()) member->ShieldBreak();
        if (IsLocalTeam()) {
            UI_FightProxy::ShieldBreak(this);
            LevelSound::Ins().ShieldBreak();
        }
    }

    // These skills test the shield's level themselves.
    for (int i = 0; i < memberCount(); ++i) {
        if (members[i]->IsDead()) continue;
        const auto unit = members[i]->playerController->DamageCom();
        unit->DoAutoCast(emAutoSKillType::emKAUTOSKILL_TYPE_SHIELDLEVEL_SELF, unit.get());
        unit->DoAutoCast(emAutoSKillType::emKAUTOSKILL_TYPE_SHIELDOVERFLOW_SELF, unit.get());
    }
}

void TeamFighting::ChangeShieldRateByDamage() {
    WaitChillDownTime = ShieldChillDownTime;
    if (std::exchange(ShieldChillDown, false)) ShieldPre = InjuredShieldPre;
}

void TeamFighting::DeathShield(const Ref<SchoolPlayerController>& girl) {
    const auto member = std::ranges::find(members, girl, &TeamMember::playerController);
    if (member == members.end()) return;

    const int share = (*member)->ActualShield;
    initMaxShield = std::max(initMaxShield - share, 0);
    maxShield = std::max(maxShield - share, 0);
    if (maxShield == 0) {
        SetCurrShield(0);
        return;
    }

    // She is dead already, so the living capacity lacks her share.
    const float before = GetTotalLiveActualShield() + static_cast<float>(share);
    float lost = shield;
    if (before > 0 && AliveGirlCount > 0) lost = static_cast<float>(Cut(static_cast<float>(share) / before * shield));
    SetCurrShield(shield - lost);
    ChangeShieldRateByDamage();
    UI_FightProxy::ShieldShake(this, lost / static_cast<float>(maxShield));
}

// Returns what didn't fit.
int TeamFighting::GainShield(float value) {
    const auto capacity = static_cast<float>(maxShield);
    SetCurrShield(shield + value);
    const int overflow = shield > capacity ? Cut(shield) - maxShield : 0;
    SetCurrShield(std::max(std::min(shield, capacity), 0.0f));

    if (shield >= 1 && std::exchange(ShieldBreak, false)) ShieldReset = true;
    return overflow;
}

void TeamFighting::AddShieldAuto(float value, int skillId) {
    if (GameMode::DontAddShieldAuto) return;

    const int overflow = GainShield(value);
    if (value > 0) RecordGain(*this, value, overflow, skillId, /*isAuto=*/true);
}

void TeamFighting::AddShieldEcAuto(float value, int skillId) {
    const float before = shield;
    const int overflow = GainShield(value);
    if (value <= 0) return;

    frameShieldGain += shield - before;
    RecordGain(*this, value, overflow, skillId, /*isAuto=*/false);
}

void TeamFighting::AddShield(float preShield) {
    const float allowed = GetForbiddenHPArgment();
    if (allowed > 0) AddShieldEcAuto(allowed * preShield * 0.01f * static_cast<float>(maxShield), 0);
}

float TeamFighting::GetTotalLiveActualShield() const {
    float total = 0;
    for (const Member& member : members)
        if (member->IsAlive()) total += static_cast<float>(member->ActualShield);
    return total;
}

float TeamFighting::GetForbiddenHPArgment() const {
    if (AliveGirlCount <= 0) return 0;

    const auto forbidden = std::ranges::count_if(members, [](const Member& member) {
        return member->IsOnField() && member->playerController->HasSpecialState(emSpecialState::ForbiddenHP);
    });
    return std::max(static_cast<float>(AliveGirlCount - forbidden) / static_cast<float>(AliveGirlCount), 0.0f);
}
} // namespace Game
