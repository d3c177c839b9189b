// Acting on the local squad during a level.
#include "game/combat/damage/DamageTypes.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/weapons/SchoolWeaponBase.h"
#include "game/config/settings/GameSetting.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/SingleFighting.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/notices/FightKill.h"
#include "game/hud/screen/UIFightInterface.h"
#include "game/hud/screen/UI_FightProxy.h"
#include "game/items/kinds/WeaponItem.h"
#include "game/online/room/RoomPlayer.h"

namespace Game {
using namespace Engine;

namespace {
// Both return copies, and nothing without a local player.
std::vector<std::shared_ptr<PlayerFightingData>> LocalData() {
    // The copied list holds shared pointers, so writing through an entry changes the player's own
    // record, while adding to or removing from the copy would change nothing outside.
    const auto player = Fight::GetLocalPlayer();
    return player ? player->fightData : std::vector<std::shared_ptr<PlayerFightingData>>();
}

std::vector<Ref<TeamMember>> LocalMembers() {
    const auto team = Fight::GetLocalTeam();
    return team ? team->members : std::vector<Ref<TeamMember>>();
}

// The product is formed in 64 bits, so a large `whole` cannot overflow before the division. The
// result is cut towards zero: 33 per cent of 250 is 8250 / 100, which gives 82.
int PerCentOf(int whole, int perCent) { return static_cast<int>(std::int64_t{whole} * perCent / 100); }
} // namespace

std::uint32_t SingleFighting::AutoSkill() { return GameSetting::Instance().AutoSkill(); }

// The team holds its own copy of the setting, so a running fight has to be told as well. Without a
// team only the stored setting changes.
void SingleFighting::SetAutoSkill(std::uint32_t value) {
    GameSetting::Instance().SetAutoSkill(value);
    if (const auto team = Fight::GetLocalTeam()) team->bAutoSkill = value;
}

bool SingleFighting::TankMode() { return GameSetting::Instance().TankMode(); }

void SingleFighting::SetTankMode(bool value) {
    GameSetting::Instance().SetTankMode(value);
    if (const auto team = Fight::GetLocalTeam()) team->bTankMode = value;
}

void SingleFighting::SetIsSkillPointDown(bool value) {
    // std::exchange stores the new value and hands back the old one, so a repeated value ends
    // here. The flag is kept even when there is no leader or weapon to pass it on to.
    if (std::exchange(skillPointDown, value) == value) return;

    const auto leader = Fight::GetLocalLeader();
    if (const auto weapon = leader ? leader->CurrentWeapon() : nullptr) weapon->ShowTargetEffect({}, {}, !value);
}

float SingleFighting::GetSkillEnergyRate() {
    const auto leader = Fight::GetLocalLeader();
    return leader ? leader->GetSkillEnergyRate() : 0;
}

void SingleFighting::UseSkillEnergy(int spendEnergy) {
    if (const auto leader = Fight::GetLocalLeader()) leader->UseSkillEnergy(spendEnergy);
}

void SingleFighting::AddSkillEnergy(int nEnergy, float energyRate) {
    // The energy goes to the leader alone, while each living member gets the ammo package.
    if (const auto leader = Fight::GetLocalLeader()) leader->AddSkillEnergy(nEnergy, energyRate);
    for (const auto& girl : LocalMembers())
        if (girl->IsAlive()) girl->playerController->OnGetAmmoPackage();
}

void SingleFighting::AddHPByPer(int perHP) {
    if (const auto team = Fight::GetLocalTeam()) team->TakeHealthPack(perHP);
}

int SingleFighting::GetKillCount() { return FightKillAni::GetSkillCount(); }

// Counts the dead and assist girls too, unlike PlayerDeadCount, which filters by member.
int SingleFighting::RealFightingCount() const { return static_cast<int>(LocalMembers().size()); }

// Picks the first living, active girl whose switch cooldown is over, or else the first living,
// active one. With girl 0 dead, girl 1 at cdTime 3 and girl 2 at 0, it switches to 2; were girl 2
// cooling down as well, it would switch to 1.
bool SingleFighting::AutoChangePlayer() {
    const auto screen = UIFightInterface::Current;
    if (!screen) return false;

    std::optional<int> firstLiving;
    std::optional<int> firstReady;
    const auto girls = LocalData();
    for (int i = 0; i < std::ssize(girls); ++i) {
        // The same index addresses the data list, the screen's records and OnSwitchGirl, so the
        // three must stay in the same order.
        const auto record = girls[i] && girls[i]->controller ? screen->GetGirlInfo(i) : nullptr;
        if (!record) continue;

        // The loop does not stop at the first ready girl, because this also refreshes the dead
        // flag of each later record.
        record->dead = girls[i]->controller->IsDead();
        if (record->dead || !record->active) continue;
        if (!firstLiving) firstLiving = i;
        if (!firstReady && record->cdTime <= 0) firstReady = i;
    }

    if (!firstLiving) return false;
    screen->OnSwitchGirl(firstReady.value_or(*firstLiving), /*isAuto=*/true);
    return true;
}

bool SingleFighting::HavePlayerDead() const { return PlayerDeadCount() > 0; }

int SingleFighting::PlayerDeadCount() const {
    const auto isDead = [](const Ref<TeamMember>& girl) { return !girl->data->IsAssist && girl->IsDead(); };
    return static_cast<int>(std::ranges::count_if(LocalMembers(), isDead));
}

void SingleFighting::AddPassiveSkills(int _id, int _level) {
    // Nothing looks for an existing entry, so a second call with the same id appends it again.
    for (const auto& girl : LocalData()) girl->PassiveSkills.push_back({_id, _level});
}

void SingleFighting::AddPassiveSkillsToGirl(int _id, int _level, int girlId) {
    for (const auto& girl : LocalData())
        if (girl->GirlID == girlId) girl->PassiveSkills.push_back({_id, _level});
}

// Values pair with girls by position, and the shorter list sets the limit. With bPre a value is a
// percentage of that girl's maximum: 50 for a maximum of 250 sets 125. A girl without a controller
// uses up her value, so those behind her keep theirs.
void SingleFighting::SetHitPoint(const std::vector<int>& points, bool bPre) {
    const auto girls = LocalData();
    for (std::size_t i = 0; i < std::min(points.size(), girls.size()); ++i)
        if (const auto controller = girls[i] ? girls[i]->controller : nullptr)
            controller->SetCurrHitPoint(bPre ? PerCentOf(controller->MaxHitPoint(), points[i]) : points[i]);
}

void SingleFighting::SetHitShield(int shield, bool bPre) {
    // With bPre the shield is worked out in whole numbers before it becomes a float: 30 per cent
    // of 250 gives 75.
    if (const auto team = UI_FightProxy::GetUILocalTeam())
        team->SetCurrShield(static_cast<float>(bPre ? PerCentOf(team->maxShield, shield) : shield));
}

void SingleFighting::ResetWeaponAttack() {
    for (const auto& girl : LocalData())
        if (girl && girl->Weapon) girl->Weapon->everAttack = false;
}

void SingleFighting::BindController(const Ref<SchoolPlayerController>& contro) {
    const auto girls = LocalData();
    // Each entry within the limit is offered the same controller; nothing here picks out the girl
    // it belongs to.
    for (int i = 0; i < std::ssize(girls) && i < MaxFightingDataCount(); ++i)
        if (girls[i]) girls[i]->BindController(contro);
}
} // namespace Game
