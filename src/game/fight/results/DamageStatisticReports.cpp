// The texts and figures that are made of the fight statistics.
#include "core/Capped.h"
#include "engine/text/Text.h"
#include "game/fight/results/DamageStatistic.h"

namespace Game {
namespace {
using Engine::Text::Format;
using SkillInfo = PlayerStatisticInfo::SkillInfo;

// Leaves out the weapon's own attack and skills that dealt nothing, such as pure heals.
// GetSkillDamageDataStr and GetSPower both filter with it, so the listed skills are the ones whose
// power is averaged.
bool IsDamageSkill(const SkillInfo& skill) {
    return skill.totalDamage != 0 && skill.skillType != PlayerStatisticInfo::Label::Weapon;
}

void Append(std::string& list, const std::string& entry) { list += list.empty() ? entry : "|" + entry; }
} // namespace

// Hands out a copy, so changing the result doesn't change her record.
std::optional<SkillInfo> PlayerStatisticInfo::GetSkillInfo(int skillid) const {
    const SkillInfo* skill = skills.Find(skillid);
    return skill ? std::optional(*skill) : std::nullopt;
}

std::string PlayerStatisticInfo::toStr() const {
    std::string text =
        Format("{0}\r\n角色伤害总量\t{1}\r\n普攻伤害总量\t{2}\r\n武器被动伤害\t{3}\r\n技能伤害总量\t{4}\r\n", girlName,
               totalDamage, weaponDamage, weaponPassiveDamage, skillDamage);
    text += Format("角色受到伤害总量\t{0}\r\n角色受到治疗总量\t{1}\r\n角色受到精英怪的伤害\t{2}\r\n", totalInjured,
                   totalHpRecover, jyInjured);
    text += "技能Id\t类别\t总伤害\t释放次数\t平均单次伤害\t伤害占比\r\n";

    // The shares are taken of this sum over the skills, not of the member `totalDamage`: skills
    // with 300 and 100 damage show 75% and 25%. A double also holds sums beyond the range of int.
    double sum = 0;
    for (const auto& [skillId, skill] : skills) sum += skill.totalDamage;
    for (const auto& [skillId, skill] : skills) {
        const double damage = skill.totalDamage;
        text +=
            Format("{0}\t{1}\t{2}\t{3}\t{4}\t{5}%\r\n", skillId, skill.skillType, skill.totalDamage, skill.castCount,
                   static_cast<float>(damage / skill.castCount), static_cast<float>(damage * 100 / sum));
    }
    return text;
}

std::string PlayerStatisticInfo::GetSkillDamageDataStr() const {
    std::string list;
    for (const auto& [skillId, skill] : skills)
        if (IsDamageSkill(skill))
            Append(list, Format("{0}-{1}-{2}-{3}-{4}‰", skillId, skill.skillName, skill.totalDamage, skill.castCount,
                                skill.totalPower));
    return list;
}

std::string PlayerStatisticInfo::GetSkillHealDataStr(const std::vector<std::shared_ptr<PlayerStatisticInfo>>& infos) {
    Engine::OrderedMap<int, SkillInfo> sums;
    for (const auto& girl : infos) {
        if (!girl) continue;

        for (const auto& [skillId, skill] : girl->skills) {
            if (skill.totalHeal == 0) continue;

            // The first girl with a skill gives the whole record, name included; later girls add
            // only healing and casts. 200 healed in 2 casts and 100 in 1 become 300 in 3.
            if (SkillInfo* sum = sums.Find(skillId)) {
                sum->totalHeal += skill.totalHeal;
                sum->castCount += skill.castCount;
            } else {
                sums[skillId] = skill;
            }
        }
    }

    std::string list;
    // A skill without a name is written as "lack", so that its entry still has four fields.
    for (const auto& [skillId, sum] : sums)
        Append(list, Format("{0}-{1}-{2}-{3}", skillId, sum.skillName.empty() ? "lack" : sum.skillName, sum.totalHeal,
                            sum.castCount));
    return list;
}

// Thousandths divided by 10 are percent: a power of 4500 over 30 seconds gives 4500 / 300 = 15.
// `time` must be above zero.
float PlayerStatisticInfo::GetSPower(float time) const {
    int power = 0;
    for (const auto& [skillId, skill] : skills)
        if (IsDamageSkill(skill)) power += skill.totalPower;
    return static_cast<float>(power) / (time * 10);
}

int PlayerStatisticInfo::GetTacticalSkillDamage() const {
    int damage = 0;
    // Tactical skills are recognised by the text in `skillType`, so records must carry exactly
    // this label.
    for (const auto& [skillId, skill] : skills)
        if (skill.skillType == Label::Tactical) AddCapped(damage, skill.totalDamage);
    return damage;
}

std::string AllPlayersInfo::toStr() const {
    return Format("所有角色伤害总量\t{0}\r\n普攻伤害总量\t{1}\r\n武器被动伤害总量\t{2}\r\n", totalDamage(),
                  weaponDamage(), weaponPassiveDamage()) +
           Format("技能伤害总量\t{0}\r\n所有角色受到伤害总量\t{1}\r\n所有角色收到治疗总量\t{2}", skillDamage(),
                  totalInjured(), totalHeal());
}

std::vector<MonsterStatisticInfo::StateData>
MonsterStatisticInfo::GetPersonal(std::string_view gdpl, const std::vector<MonsterStatisticInfo>& infos) {
    // Counts the lives of all monsters, even those never under the state. With lives of 10 and 30
    // seconds and a state put on twice for 8 seconds in all, `avgTime` is 4 and `rate` 0.2.
    float lifeTime = 0;
    Engine::OrderedMap<emSpecialState, SpecalStateInfo> sums;
    for (const MonsterStatisticInfo& monster : infos) {
        lifeTime += monster.GetLiveTime();
        for (const auto& [skillId, state] : monster.stateInfo) {
            // An empty launcher means that no girl put the state on; without the first test, an
            // empty `gdpl` would match those records.
            if (state.launcherGDPL.empty() || state.launcherGDPL != gdpl) continue;

            // Records are kept by skill but summed by state, so two skills that put on the same
            // state share one result.
            sums[state.stateType].time += state.time;
            sums[state.stateType].count += state.count;
        }
    }

    std::vector<StateData> states;
    for (const auto& [type, sum] : sums)
        states.push_back({type, sum.time / static_cast<float>(sum.count), sum.time / lifeTime});
    return states;
}
} // namespace Game
