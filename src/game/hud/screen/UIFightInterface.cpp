/*
 * Holds the HUD's picture of the local squad and forwards the fight's calls to bars, warnings and
 * scripts. A skill slot reads its limits from the skill tables when a skill is put in, and then
 * counts charges and cool-down itself. The interface keeps the girls by squad index; the hit
 * points it is given are stored both for itself and as a share on the current girl, where GetHpPer
 * finds them. Calls for monsters pass through only while Current is set.
 */
#include "game/hud/screen/UIFightInterface.h"
#include "core/Logger.h"
#include "core/Lua.h"
#include "core/events/GameEvent.h"
#include "engine/reflect/Register.h"
#include "engine/render/Sprite.h"
#include "game/assets/AssetCache.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/combat/skills/FightSkillMagic.h"
#include "game/combat/skills/SkillData.h"
#include "game/config/records/Skills.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/hud/controls/AimArea.h"
#include "game/hud/controls/FightSkillAim.h"
#include "game/hud/modes/UI_FightPvp.h"
#include "game/hud/notices/UI_FightWarning.h"
#include "game/hud/overlay/HUD.h"
#include "game/hud/screen/FightBar.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/items/kinds/WeaponItem.h"
#include "game/online/FightConfig.h"

namespace Game {
using namespace Engine;
REGISTER(UIFightInterface)
REGISTER_AS(GirlSkill, "Game.UIFightInterface.GirlSkill")
REGISTER_AS(GirlInfo, "Game.UIFightInterface.GirlInfo")

// Skill slots

GirlSkill::GirlSkill(int _skillId, int _level, int _girlidx, std::shared_ptr<GirlSkill> _orgSkill)
    : girlidx(_girlidx), orgSkill(std::move(_orgSkill)) {
    SetSkill(_skillId, _level);
}

void GirlSkill::SetSkill(int _skillId, int _level) {
    skillId = _skillId;
    // A level below 1 is raised to 1 before the lookups below, which use the stored level and not
    // the argument.
    skillLevel = std::max(_level, 1);

    const auto magic = DamageConfig::Instance->GetSkillMagic(skillId, skillLevel);
    const bool hasOwnCooldown = magic && magic->CDTime() > 0;
    // The cool-down of the skill's magic wins if it is above zero; without a magic, or with none
    // set there, the skill table decides.
    maxCD = hasOwnCooldown ? magic->CDTime() : SkillData::GetSkillCD(skillId, skillLevel, nullptr, /*bRealCD=*/true);
    curCD = 0;
    maxUseCount = SkillData::GetSkillUseCount(skillId);
    currUseCount = maxUseCount;

    const auto row = DamageConfig::Instance->GetSkillBaseInfo(skillId);
    maxEnergy = row ? row->SkillEnergy : 0;
    aimCfg = FightSkillAim::GetCfg(skillId);
}

// The test looks at charges and not at curCD, so a skill with a charge left can be used while its
// cool-down runs. A skill that costs energy is also blocked while its slot has no living team,
// which is the state of a new slot until team is set.
bool GirlSkill::IsCDTime() const { return currUseCount < 1 || (maxEnergy >= 1 && team.expired()); }

float GirlSkill::EnergyRate() const {
    // The rate belongs to the fight and not to the slot, so slots with different costs get the
    // same number.
    return UIFightInterface::Current ? UIFightInterface::Current->GetSkillEnergyRate() : 0;
}

void GirlSkill::EnterCD() {
    // With 3 charges, 2 of them left, and 4 of 10 seconds to go, a cast leaves the 4 seconds
    // running and one charge. Restarting at 10 would throw away the progress towards the next
    // charge. With a single charge the cool-down starts over.
    if (maxUseCount < 2 || curCD < SmallestFloat) curCD = maxCD;
    if (maxUseCount > 0 && currUseCount > 0) --currUseCount;
}

void GirlSkill::OnlineEnterCD(bool IsTeam) {
    curCD = IsTeam ? 0 : maxCD;
    currUseCount = IsTeam ? maxUseCount : 0;
}

// Other screens

void UIFightInterface::ShowWarning(float time) {
    if (Online::FightConfig::IsServer()) return;

    Lua::Call("UI.Open", "UI_FightWarning", time);
    UI_FightWarning::ShowWarning();
}

void UIFightInterface::ShowWave(int wave, int MaxWave, float time) {
    if (Online::FightConfig::IsServer()) return;

    Lua::Call("UI.Open", "UI_FightWarning", time);
    UI_FightWarning::ShowWave(wave, MaxWave);
}

void UIFightInterface::SetMaxPrepareTime(float maxTime, float preTime) { FightBar::SetPrepareTime(maxTime, preTime); }

void UIFightInterface::UpdateLookStatus(std::pair<std::uint8_t, std::uint8_t> look) {
    if (UI_FightPvp::Ins) UI_FightPvp::Ins->UpdateLookStatus(look);
}

Ref<Sprite> UIFightInterface::LoadSprite(const std::string& path) {
    return AssetCache::LoadObject<Sprite>(path, AssetCache::ObjectRef::Always);
}

// The girls

std::shared_ptr<GirlInfo> UIFightInterface::GetGirlInfo(int idx) const {
    // The result can be null for a valid index too, since a girl who has left keeps an empty
    // place, so callers have to check it.
    return idx >= 0 && idx < GetGirlsCount() ? girls[idx] : nullptr;
}

void UIFightInterface::SetCurFightGirlIdx(int idx) {
    const auto girl = GetGirlInfo(idx);
    if (!girl) return;

    girl->cdTime = girl->maxCdTime;
    // The old index is kept for the event, which reports both; it is -1 on the first call.
    const int previous = std::exchange(curGirlIdx, idx);
    GlobalEvent::DispatchLuaEvent(eEventName::OnNotifySwitchGirlSuccess, {previous, curGirlIdx, girl->girlId});
}

void UIFightInterface::ApplySwitchGirl(int idx) {
    if (idx != curGirlIdx && !isSwitching) OnSwitchGirl(idx, /*isAuto=*/false);
}

// The girls fight together, so no kind of fight switches between them.
void UIFightInterface::OnSwitchGirl(int, bool) { Logger::Error("OnSwitchGirl"); }

void UIFightInterface::SetPlayer(const ObjectPtr& trans, std::uint32_t id) {
    me = trans;
    AimArea::SetPlayer(trans, id);
}

void UIFightInterface::SetHpInfo(int cur, int max) {
    if (cur == curHp && max == maxHp) return;

    curHp = cur;
    maxHp = max;
    hpDirty = true;
    if (const auto girl = GetGirlInfo(curGirlIdx))
        girl->hp = max < 1 ? 1 : static_cast<float>(cur) / static_cast<float>(max);
}

int UIFightInterface::GetCurHp() {
    // Reading clears the mark, so a second reader that asks IsHpDirty afterwards no longer learns
    // of the change.
    hpDirty = false;
    return curHp;
}

float UIFightInterface::GetHpPer(int index) {
    const auto girl = GetGirlInfo(index);
    // Death is checked here because a dead girl's stored share may still be above zero.
    return girl && !girl->dead ? girl->hp : 0;
}

float UIFightInterface::GetMpPer(int index) {
    const auto girl = GetGirlInfo(index);
    return girl && !girl->dead ? girl->mp : 0;
}

// Bars

void UIFightInterface::RegisterMonster(const ObjectPtr& trans, int id, int currLayer, int layerCount,
                                       const std::string& icon, float offset, bool HasBreak) {
    if (Current) HUD::RegisterMonster(trans, id, currLayer, layerCount, icon, offset, HasBreak);
}

void UIFightInterface::UpdateMonsterHp(int id, float rate, int currLayer, int maxLayer, float mpRate) {
    if (Current) HUD::UpdateMonsterHp(id, rate, currLayer, maxLayer, mpRate);
}

void UIFightInterface::RemoveMonster(int id) {
    if (Current) HUD::RemoveMonster(id);
}

void UIFightInterface::UpdateMonsterSkills(int id, const std::vector<int>& skills) {
    if (Current) HUD::UpdateMonsterSkills(id, skills);
}

void UIFightInterface::SetBossHpActive(bool active, int layer, const std::string& iconPath, int layerCount,
                                       const std::string& iconHead, const std::string& bossName) {
    HUD::SetBossHpActive(active, layer, iconPath, layerCount, iconHead, bossName);
}

void UIFightInterface::UpdateBossHp(float rate, int currLayer, int maxLayer, float mp, bool infiniteHp) {
    HUD::UpdateBossHp(rate, currLayer, maxLayer, mp, infiniteHp);
}
} // namespace Game
