/*
 * Counts what each girl deals, suffers, heals and kills in a level, and which states monsters
 * receive. Combat events arrive in the On… methods, and Update applies each girl's change to her
 * record in `players` and, between Begin and End, to a second one in `limits`. Init and Begin
 * build empty records from the squads as they are at that moment, so the squads must be there
 * first. The getters add one counter over a squad or all squads. The static lookups and
 * AllPlayersInfo find the statistics through GameMode, and give null or 0 without a game mode.
 */
#include "game/fight/results/DamageStatistic.h"
#include "core/Capped.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"
#include "engine/time/Time.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/combat/skills/SkillData.h"
#include "game/config/records/Skills.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/results/Kills.h"
#include "game/fight/results/LevelLog.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/online/FightConfig.h"
#include "game/online/room/RoomPlayer.h"

REGISTER(Game::DamageStatistic, Game::AllPlayersInfo, Game::PlayerStatisticInfo, Game::MonsterStatisticInfo,
         Game::MonsterStatisticInfo::SpecalStateInfo, Game::MonsterStatisticInfo::StateData)
REGISTER_AS(Game::PlayerStatisticInfo::SkillInfo, "Game.PlayerStatisticInfo.SkillInfo")

namespace Game {
namespace {
using Online::FightConfig;
using Record = PlayerStatisticInfo;
using Label = Record::Label;
using Squad = DamageStatistic::Squad;
using Squads = DamageStatistic::Squads;
using enum emSkillSourceType;

Squad RecordsOf(const TeamFighting* team) {
    Squad records;
    if (!team) return records;

    for (const auto& member : team->members) {
        // A member that is missing still gets a record, so that positions in the list match those
        // in the team. GetGirlInfoByIdx relies on this.
        Record& record = *records.emplace_back(std::make_shared<Record>());
        if (member && member->playerController) record.id = member->playerController->Index();
        if (member && member->data && member->data->mainCard) record.girlName = member->data->mainCard->Name();
    }
    return records;
}

Squads RecordsOfAllSquads() {
    // Offline there is one squad, at place 0. Online there is one for each player, in the order of
    // Fight::Players.
    if (!FightConfig::IsOnline()) return {RecordsOf(Fight::GetLocalTeam().get())};

    Squads squads;
    for (const auto& player : Fight::Players()) squads.push_back(RecordsOf(player->team.get()));
    return squads;
}

Record::SkillInfo& SkillRecord(Record& girl, int skillId) {
    // The index operator creates the record at the first use, so asking for a skill here is enough
    // to list it.
    Record::SkillInfo& skill = girl.skills[skillId];
    skill.skillId = skillId;
    return skill;
}

void CountDealt(Record& girl, int skillId, emSkillSourceType source, int damage) {
    Record::SkillInfo& skill = SkillRecord(girl, skillId);
    AddCapped(girl.totalDamage, damage);
    AddCapped(skill.totalDamage, damage);
    // The power is that of the latest cast and is added for each hit: a cast with power 2 that
    // hits three times adds 6.
    AddCapped(skill.totalPower, skill.currPower);

    // Rebounds share one record and count as skill damage. Each hit also raises the cast count,
    // and the switch on the source is skipped.
    if (skillId == DamageStatistic::ReboundSkillId) {
        AddCapped(girl.skillDamage, damage);
        skill.skillName = skill.skillType = Label::Rebound;
        ++skill.castCount;
        return;
    }

    if (skill.skillName.empty()) skill.skillName = SkillData::GetSkillName(skillId);
    // Damage from any other source goes into the totals only, so the parts for weapon, passive and
    // skills may add up to less than `totalDamage`.
    switch (source) {
    case emKSKILL_SOURCE_WEAPONMAIN:
        AddCapped(girl.weaponDamage, damage);
        // The largest single hit, not a sum.
        girl.maxWeaponDamage = std::max(girl.maxWeaponDamage, damage);
        ++girl.fireCount;
        skill.skillType = Label::Weapon;
        break;
    case emKSKILL_SOURCE_WEAPONPASSIVE:
        AddCapped(girl.weaponPassiveDamage, damage);
        skill.skillType = Label::WeaponPassive;
        break;
    case emKSKILL_SOURCE_TACTICAL:
        AddCapped(girl.skillDamage, damage);
        skill.skillType = Label::Tactical;
        break;
    default:
        skill.skillType = Label::Other;
    }
}

// `label` is for a skill that has no record yet.
void CountHealing(Record& girl, int value, int overflow, int skillId, std::string_view label) {
    AddCapped(girl.totalHeal, value);
    AddCapped(girl.totalOverflowHeal, overflow);
    // Healing without a skill counts for the girl alone.
    if (skillId == 0) return;

    // Has to be asked before SkillRecord, which creates the record. A skill that is already
    // listed, for its damage for instance, keeps its name and type.
    const bool isNew = !girl.skills.Find(skillId);
    Record::SkillInfo& skill = SkillRecord(girl, skillId);
    if (isNew) {
        skill.skillType = label;
        skill.skillName = SkillData::GetSkillName(skillId);
    }
    ++skill.castCount;
    AddCapped(skill.totalHeal, value);
}

// Feeds the automatic skills that wait for an amount of damage.
void GatherDamage(DamageCompent& launcher, emSkillSourceType source, int damage) {
    // Each waiting skill has its own sums. A weapon hit of 40 adds 40 to Dealt and to
    // DealtByWeapon; a hit from another source than weapon, passive or tactical adds to Dealt
    // alone.
    for (auto& [autoSkillId, gathered] : launcher.DoDamageTypeDic) {
        AddCapped(gathered[DamageCompent::Dealt], damage);
        if (source == emKSKILL_SOURCE_WEAPONMAIN) AddCapped(gathered[DamageCompent::DealtByWeapon], damage);
        if (source == emKSKILL_SOURCE_WEAPONPASSIVE || source == emKSKILL_SOURCE_TACTICAL)
            AddCapped(gathered[DamageCompent::DealtBySkills], damage);
    }
}

std::string MainCardGdplOf(const DamageCompent& unit) {
    const auto data = unit.PlayerController ? unit.PlayerController->fightingData : nullptr;
    const auto card = data ? data->mainCard : nullptr;
    return card ? Engine::Text::Format("{0}-{1}-{2}-{3}", card->G(), card->D(), card->P(), card->L()) : "";
}

int Sum(const Squad& list, int Record::*counter) {
    // Added in 64 bits, since two girls with 1.5 billion each already pass the largest int; the
    // result is capped only at the end.
    std::int64_t sum = 0;
    for (const auto& girl : list)
        if (girl) sum += (*girl).*counter;
    return Capped(sum);
}

int Sum(const Squads& lists, int Record::*counter) {
    std::int64_t sum = 0;
    // The squads' sums come here already capped, and their total is capped once more.
    for (const Squad& list : lists) sum += Sum(list, counter);
    return Capped(sum);
}

int SumOfLevel(int Record::*counter) {
    const auto statistics = DamageStatistic::Ins();
    return statistics ? Sum(statistics->players, counter) : 0;
}

DamageStatistic::Girl FindRecord(const Squad& list, int unitIndex) {
    // Empty places in the list are passed over, and a unit without a record gives null.
    const auto found = std::ranges::find_if(list, [&](const auto& girl) { return girl && girl->id == unitIndex; });
    return found == list.end() ? nullptr : *found;
}
} // namespace

std::shared_ptr<DamageStatistic> DamageStatistic::Ins() {
    return GameMode::instance ? GameMode::instance->damageStatistic : nullptr;
}

float DamageStatistic::gameUsedTime() const { return GameMode::instance ? GameMode::instance->GameUsedTime() : 0; }

void DamageStatistic::Init() {
    players = RecordsOfAllSquads();
    monsters.clear();
    // Stops the recording into `limits` but leaves what is in there; Begin replaces it.
    isEnableLimit = false;
}

void DamageStatistic::ResetPlayerByIdx(int index) {
    Squads fresh = RecordsOfAllSquads();
    // `index` counts from 0, unlike in GetTotalDamage. An index outside the old or the new squads
    // changes nothing, and the other squads keep their counters.
    if (index >= 0 && index < std::min(std::ssize(players), std::ssize(fresh)))
        players[index] = std::move(fresh[index]);
}

void DamageStatistic::Begin() {
    limits = RecordsOfAllSquads();
    monsters.clear();
    limitBegin = limitEnd = std::nullopt;
    // End takes back only `isEnableLimit`. `isLimited` and the records stay, so the stretch can
    // still be read afterwards.
    isEnableLimit = isLimited = true;
}

void DamageStatistic::End() { isEnableLimit = false; }

template <class Change>
void DamageStatistic::Update(int unitIndex, const Change& change) {
    // The lists are const, but they hold shared pointers, so the records themselves can change.
    // Units that are in no squad, such as monsters, are passed over without an error.
    const auto changeIn = [&](const Squads& lists) {
        for (const Squad& list : lists)
            if (const Girl girl = FindRecord(list, unitIndex)) change(*girl);
    };
    changeIn(players);
    if (isEnableLimit) changeIn(limits);
}

void DamageStatistic::OnCastSkill(SchoolBaseController* player, int skillId, int power) {
    if (!player || !player->PlayerController) return;

    Update(player->Index(), [&](Record& girl) {
        Record::SkillInfo& skill = SkillRecord(girl, skillId);
        ++skill.castCount;
        // Kept for CountDealt, which adds it at each hit that follows.
        skill.currPower = power;
    });
}

void DamageStatistic::OnTakeDamage(SchoolBaseController* launcher, SchoolBaseController* target, int skillId,
                                   const OnTakeDamageInfo& info) {
    if (players.empty() || skillId == 0 || !launcher || !launcher->DamageCom()) return;

    // Must come before the lookup and the records, which then all work with the replaced id.
    if (info.Result == emAtcResult::Rebound) skillId = ReboundSkillId;
    const auto row = skillId > 0 ? DamageConfig::Instance->GetSkillBaseInfo(skillId) : nullptr;
    // A skill without a row counts as having no source, which CountDealt lists under Label::Other.
    const emSkillSourceType source = row ? row->SourceType : emKSKILL_SOURCE_NONE;
    // What a shield takes counts as damage too: 30 to health and 20 to the shield make 50.
    const int damage = info.Damage + info.ShieldDamage;

    // The stretch begins with the first hit after Begin, not with Begin itself, and its end moves
    // on with each hit. After a single hit both times are equal.
    if (isEnableLimit) {
        limitEnd = Engine::Time::Now();
        if (!limitBegin) limitBegin = limitEnd;
    }
    GatherDamage(*launcher->DamageCom(), source, damage);

    // A hit by a girl counts only as dealt, whoever it strikes. Hits by others count as injuries
    // of the target, if it has a record.
    if (launcher->PlayerController) {
        Update(launcher->Index(), [&](Record& girl) { CountDealt(girl, skillId, source, damage); });
    } else if (target) {
        Update(target->Index(), [&](Record& girl) {
            AddCapped(girl.totalInjured, damage);
            // This part is already in `totalInjured`, so the two must not be added together.
            AddCapped(girl.totalShieldInjured, info.ShieldDamage);
            if (Kills::IsElite(info.monsterType)) AddCapped(girl.jyInjured, damage);
        });
    }
}

void DamageStatistic::OnTakeBreakDamage(SchoolBaseController* launcher, int value) {
    if (launcher && launcher->PlayerController)
        Update(launcher->Index(), [&](Record& girl) { AddCapped(girl.breakDamage, value); });
}

void DamageStatistic::OnAddHp(SchoolPlayerController* player, int value, int overflow, int skillId) {
    if (!player) return;

    Update(player->Index(), [&](Record& girl) {
        // These two are for health alone, while CountHealing adds the same value to `totalHeal`,
        // where shields go as well.
        AddCapped(girl.totalHpRecover, value);
        AddCapped(girl.totalHpOverflow, overflow);
        CountHealing(girl, value, overflow, skillId, Label::Heal);
    });
}

void DamageStatistic::OnAddShield(TeamFighting& team, int value, int overflow, int skillId, bool isAuto) {
    const auto player = team.roomPlayer.lock();
    if (!FightConfig::IsOnline() && player && team.leader && team.leader->data)
        LevelLog::OnShieldRecover(player->index, value, team.leader->data->Index, isAuto);

    // The shield belongs to the whole team, so each member is credited with the full value: 100
    // for three girls raises each `totalHeal` by 100, and the squad's sum by 300.
    for (const auto& member : team.members) {
        if (!member || !member->playerController) continue;

        Update(member->playerController->Index(), [&](Record& girl) {
            // Automatic recovery has no overflow counter of its own; its overflow goes only into
            // `totalOverflowHeal`, through CountHealing.
            if (isAuto) {
                AddCapped(girl.totalAuShield, value);
            } else {
                AddCapped(girl.totalShieldEcAutoRecover, value);
                AddCapped(girl.totalShieldEcAutoOverflow, overflow);
            }
            CountHealing(girl, value, overflow, skillId, isAuto ? Label::AutoShield : Label::Shield);
        });
    }
}

void DamageStatistic::OnDeath(SchoolPlayerController* player) {
    if (player) Update(player->Index(), [](Record& girl) { ++girl.DeathNum; });
}

void DamageStatistic::OnKillMonster(SchoolPlayerController* player) {
    if (player) Update(player->Index(), [](Record& girl) { ++girl.killMonsters; });
}

void DamageStatistic::OnMonsterAddSpecalState(const DamageCompent& one, emSpecialState stateType, float time,
                                              int skillId, const DamageCompent* launcher) {
    // Monsters are told apart by their damage component. One that no longer exists locks to null
    // and so can't match.
    const auto monster =
        std::ranges::find(monsters, &one, [](const MonsterStatisticInfo& info) { return info.dmgCom.lock().get(); });
    if (monster == monsters.end()) return;

    if (auto* state = monster->stateInfo.Find(skillId)) {
        // A call with a time of 0 reports a further application, and one with a time only
        // lengthens the state. A launcher is needed just for the first entry, which starts with a
        // count of 1.
        if (time == 0) ++state->count;
        state->time += time;
    } else if (launcher) {
        monster->stateInfo[skillId] = {skillId, time, 1, stateType, MainCardGdplOf(*launcher)};
    }
}

void DamageStatistic::FindMonsterSetDie(const DamageCompent& dmg) {
    for (MonsterStatisticInfo& monster : monsters)
        if (monster.dmgCom.lock().get() == &dmg) monster.dieTime = Engine::Time::Now();
}

int DamageStatistic::GetTotalDamage(int index) const {
    // `index` counts from 1, so 1 reads the first squad, and 0 or a number past the last gives 0.
    return index >= 1 && index <= std::ssize(players) ? GetTotalDamage(players[index - 1]) : 0;
}

// Returns each squad's share in percent: 300 and 100 damage give 75 and 25. Without any damage the
// list is empty, which avoids a division by zero, so callers can't count on one entry per squad.
std::vector<float> DamageStatistic::GetDamageRank() const {
    std::vector<float> shares;
    const double total = GetAllTotalDamage(players);
    if (total > 0)
        for (const Squad& list : players) shares.push_back(static_cast<float>(100.0 * GetTotalDamage(list) / total));
    return shares;
}

// Adds the casts of all girls, except for the dash, where the highest count stands for the squad:
// 3, 5 and 2 give 5 for the dash and 10 for another skill.
int DamageStatistic::GetSkillCastCount(const Squad& list, int skillId) {
    int casts = 0;
    for (const auto& girl : list)
        if (const auto* skill = girl ? girl->skills.Find(skillId) : nullptr)
            casts =
                skillId == DamageCompent::DashSkillId ? std::max(casts, skill->castCount) : casts + skill->castCount;
    return casts;
}

DamageStatistic::Girl DamageStatistic::GetGirlInfoByIdx(int idx) {
    const auto squad = Fight::GetLocalTeam();
    // The place counts from 0 in the team as it is now, while the record is then found by the
    // unit's index.
    const auto member = squad && idx >= 0 && idx < std::ssize(squad->members) ? squad->members[idx] : nullptr;
    return member && member->playerController ? GetGirlInfoById(member->playerController->Index()) : nullptr;
}

DamageStatistic::Girl DamageStatistic::GetGirlInfoById(int id) {
    const auto statistics = Ins();
    // Looks only in the first squad, which offline is the local one.
    return statistics && !statistics->players.empty() ? FindRecord(statistics->players.front(), id) : nullptr;
}

DamageStatistic::Girl DamageStatistic::GetGirlInfoByIdx(std::uint8_t playerIdx, int girlIdx) {
    const auto statistics = Ins();
    // The player counts from 1 but the girl from 0, so (1, 0) is the first girl of the first
    // player.
    if (!statistics || playerIdx < 1 || playerIdx > statistics->players.size()) return nullptr;

    const Squad& list = statistics->players[playerIdx - 1];
    return girlIdx >= 0 && girlIdx < std::ssize(list) ? list[girlIdx] : nullptr;
}

// Each of these names its counter by a pointer to member, so a further total needs only a field in
// the record and a line like this.
int DamageStatistic::GetTotalDamage(const Squad& list) { return Sum(list, &Record::totalDamage); }

int DamageStatistic::GetWeaponDamage(const Squad& list) { return Sum(list, &Record::weaponDamage); }

int DamageStatistic::GetWeaponPassiveDamage(const Squad& list) { return Sum(list, &Record::weaponPassiveDamage); }

int DamageStatistic::GetSkillDamage(const Squad& list) { return Sum(list, &Record::skillDamage); }

int DamageStatistic::GetTotalInjured(const Squad& list) { return Sum(list, &Record::totalInjured); }

int DamageStatistic::GetTotalHeal(const Squad& list) { return Sum(list, &Record::totalHeal); }

int DamageStatistic::GetJyInjured(const Squad& list) { return Sum(list, &Record::jyInjured); }

int DamageStatistic::GetTotalMonsterKillCount(const Squad& list) { return Sum(list, &Record::killMonsters); }

int DamageStatistic::GetAllTotalDamage(const Squads& lists) { return Sum(lists, &Record::totalDamage); }

int DamageStatistic::GetAllWeaponDamage(const Squads& lists) { return Sum(lists, &Record::weaponDamage); }

int DamageStatistic::GetAllWeaponPassiveDamage(const Squads& lists) { return Sum(lists, &Record::weaponPassiveDamage); }

int DamageStatistic::GetAllSkillDamage(const Squads& lists) { return Sum(lists, &Record::skillDamage); }

int DamageStatistic::GetAllTotalInjured(const Squads& lists) { return Sum(lists, &Record::totalInjured); }

int DamageStatistic::GetAllTotalHeal(const Squads& lists) { return Sum(lists, &Record::totalHeal); }

int DamageStatistic::GetAllTotalJyInjured(const Squads& lists) { return Sum(lists, &Record::jyInjured); }

int DamageStatistic::GetAllTotalMonsterKillCount(const Squads& lists) { return Sum(lists, &Record::killMonsters); }

// These read `players`, the whole level, and not `limits`.
int AllPlayersInfo::totalDamage() const { return SumOfLevel(&Record::totalDamage); }

int AllPlayersInfo::weaponDamage() const { return SumOfLevel(&Record::weaponDamage); }

int AllPlayersInfo::weaponPassiveDamage() const { return SumOfLevel(&Record::weaponPassiveDamage); }

int AllPlayersInfo::skillDamage() const { return SumOfLevel(&Record::skillDamage); }

int AllPlayersInfo::totalInjured() const { return SumOfLevel(&Record::totalInjured); }

int AllPlayersInfo::totalHeal() const { return SumOfLevel(&Record::totalHeal); }

int AllPlayersInfo::totalJyInjured() const { return SumOfLevel(&Record::jyInjured); }

} // namespace Game
