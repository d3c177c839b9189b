// What each line of the attribute panel shows.
#include "app/devtools/panels/AttributeLines.h"
#include "app/devtools/gm/NewGM.h"
#include "app/devtools/panels/UI_Attribute.h"
#include "engine/time/Time.h"
#include "engine/ui/UiText.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/skills/SkillData.h"
#include "game/combat/skills/SkillDescription.h"
#include "game/config/records/Items.h"
#include "game/config/records/Units.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/level/SingleFighting.h"
#include "game/fight/monsters/SchoolAICharacter.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/screen/UIFightInterface.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/items/kinds/WeaponItem.h"
#include "game/online/FightConfig.h"

namespace Game {
using namespace Engine;

namespace {
std::string L(const char* key) { return AttributeLines::Label(key); }

// The card and the weapon both go through here, so that their keys read alike on the panel.
std::string KeyOf(const BaseItem& item) {
    return Text::Format("{0}, {1}, {2}, {3}", item.G(), item.D(), item.P(), item.L());
}

// After current and maximum come base, rate and addition, set out as a sum such as 500*1.20+30.
// The sum is only printed, not worked out or compared with the maximum.
void AddHitPoints(AttributeLines& lines, const SchoolBaseController& unit) {
    lines.Add("{0}：{1:N0}/{2:N0} {3:N0}*{4:0.00}+{5}", L("Life"), unit.CurrHitPoint(), unit.MaxHitPoint(),
              unit.BaseHitPoint(), unit.HitPointRate(), unit.AddUltHitPoint());
}

// Both units need their scene object, as its position is read without a check.
float DistanceBetween(const SchoolBaseController& a, const SchoolBaseController& b) {
    return Distance(a.Object()->Position(), b.Object()->Position());
}
} // namespace

std::string AttributeLines::Label(const char* key) { return NewGM::GetLang(key); }

// The count goes on even when no text is left, so that line numbers given to GoTo keep their
// meaning. With 30 texts, a 31st line is dropped, but next still becomes 31.
void AttributeLines::Write(const std::string& text) {
    if (next < texts.size()) texts[next]->SetText(text);
    ++next;
}

void AttributeLines::GoTo(int line) {
    const auto place = static_cast<std::size_t>(line);
    while (next < place) Write("");
    // Matters only on the way back, as the loop has already reached the place otherwise. What is
    // added next then overwrites lines written before.
    next = place;
}

void AttributeLines::AddStates(const SchoolBaseController& unit) {
    for (const KUIBuffNode& buff : unit.GetBuffLst()) {
        // A TrueTime above zero is a moment on the clock of Time::Now, so 105 at second 100 shows
        // 5 left. Zero and negative values don't count down and are shown as they are.
        const float left = buff.TrueTime > 0 ? buff.TrueTime - Time::Now() : buff.TrueTime;
        Add("{0}  {1}  {2}  {3}  {4}", buff.SkillId, SkillData::GetSkillName(buff.SkillId), buff.SkillLevel, buff.Super,
            left);
    }

    AddTitle("SpecialState");
    const auto com = unit.DamageCom();
    // The loop takes the states as numbered from 0 up to this one. A state placed behind it in the
    // enumeration would not be listed.
    constexpr int LastState = static_cast<int>(emSpecialState::ForbiddenWeapon);
    // Without a damage component the title stands alone. States whose last total time is zero take
    // no line.
    for (int state = 0; com && state <= LastState; ++state)
        if (const float total = com->GetLastSpstTotalTime(state); total != 0)
            Add("{0}:{1}  /  {2}", SkillDescription::GetSpstNameForEditor(static_cast<emSpecialState>(state)),
                com->GetSpstTime(state), total);
}

// The sections follow each other by count, while skills, neighbours and states start at fixed
// lines. Hence the order of the calls matters: a later section overwrites whatever an earlier one
// has written beyond its start.
void UI_Attribute::WriteGirl(Lines& lines) {
    constexpr int StatesLine = 64;
    if (con->CurrHitPoint() < 1) title->SetText("Death");
    WriteOverview(lines);
    WriteRates(lines);
    WriteSquad(lines);
    lines.AddTitle("WeaponInformation");

    if (con->PlayerController) {
        WriteWeapon(lines);
        WriteSkills(lines);
        if (Online::FightConfig::isEC()) WriteNeighbours(lines);
    }
    // Keeps the states in one place, whether or not there was a weapon, skills or neighbours to
    // show. Unused lines before it are emptied.
    lines.GoTo(StatesLine);
    lines.AddStates(*con);
}

// Expects con, data and the main card to be set, as they are followed without a check. A line
// added here, or in the sections up to the weapon's, moves all that follow and must fit in before
// the fixed line of the skills.
void UI_Attribute::WriteOverview(Lines& lines) const {
    const SchoolBaseController& unit = *con;
    const PlayerFightingData& girl = *data;
    lines.AddFigure("mainCard", KeyOf(*girl.mainCard));
    lines.AddFigure("Rarity", girl.mainCard->Rarity());
    lines.AddFigure("mainCard.Level", girl.mainCard->Level());
    // The first string is the key of the label, the second the name of the field asked for. They
    // look alike but serve two separate lookups.
    lines.AddFigure("myAttributeType", unit.GetDamageFieldInfo("myAttributeType"));
    lines.AddFigure("CombatEffectiveness", girl.ZDL);
    AddHitPoints(lines, unit);
    lines.AddFigure("baseShield", girl.baseShield);
    lines.AddFigure("DefenceValue", unit.DefenceValue());
    lines.AddFigure("CurrWeaponAllDamage", unit.CurrWeaponAllDamage());
    lines.AddFigure("Power", unit.CurrWeaponPowerStr());
    lines.AddFigure("Speed", unit.MoveSpeed());
    lines.AddFigure("BaseZDL", GameMode::BaseZDL);
    lines.AddFigure("monsterDamageAddRate", girl.monsterDamageAddRate);
    lines.AddFigure("breakDamageAddRate", girl.breakDamageAddRate);
    lines.AddFigure("playerDamageAddRate", girl.playerDamageAddRate);
}

void UI_Attribute::WriteRates(Lines& lines) const {
    const auto field = [&](const char* name) { return con->GetDamageFieldInfo(name); };
    // A unit without a player controller gets an empty map, so that its rune figures all show 0
    // and the lines keep their number.
    const auto runes = con->PlayerController ? con->PlayerController->GetRuneAttrDic() : std::map<std::string, float>();
    const auto rune = [&](const char* name) { return runes.contains(name) ? runes.at(name) : 0; };

    lines.AddTitle("AttributeAddition");
    lines.AddFigure("AddCritRate", rune("CritRate"));
    lines.AddFigure("AddCritDamageRate", rune("CritDamageRate"));
    lines.AddFigure("AddHitRate", rune("HitRate"));
    lines.AddFigure("AddRestrainRate", rune("RestrainRate"));
    lines.AddFigure("AddResistRate", rune("ResistRate"));
    lines.AddFigure("AddDodgeRate", rune("DodgeRate"));
    lines.Add("====================");
    lines.Add("{0}：{1}：{2} {3}：{4}", L("BreakRate"), L("Equi"), field("weaponBreakRate"), L("Role"),
              field("cardBreakRate"));
    // The unit's own rate and that of the runes stand side by side and are not added up: 50 and 20
    // read as 50 + 20‰.
    lines.Add("{0}：{1} + {2}‰ ", L("critRate"), field("critRate"), rune("CritRate"));
    lines.AddFigure("critDamageRate", field("critDamageRate"));
    lines.AddFigure("minusUltDamage", field("minusUltDamage"));
    // Without a weapon the line is still written, with an empty value, so that those below stay
    // where they are.
    lines.AddFigure("Equi", data->Weapon ? KeyOf(*data->Weapon) : "");

    lines.AddTitle("Other");
    lines.Add("{0}： Other {1} * Weapon {2}", L("AtkRateOther"), field("AtkRateOther"), field("AtkRateWeapon"));
    lines.AddFigure("TakeDamageRate", field("TakeDamageRate"));
    lines.AddFigure("MinusDamageRate", field("MinusDamageRate"));
    lines.Add("{0}：{1} + {2}‰", L("dodgeRate"), field("dodgeRate"), rune("DodgeRate"));
    lines.Add("{0}：{1}‰", L("antiCritRate"), field("antiCritRate"));
    lines.AddFigure("antiCritDamage", field("antiCritDamage"));
}

void UI_Attribute::WriteSquad(Lines& lines) const {
    constexpr float PerHundred = 100;
    lines.Add("{0}:{1}/{2}", L("CurEnergy"), team->CurEnergy, SingleFighting::TeamMaxEnergy);
    lines.Add("{0}:{1}/s({2}{3}/s)", L("EnergyRecoverySpeed"), team->GetEnergyRecoverySpeed(), L("TimeChargeEnergy"),
              SingleFighting::TimeChargeEnergy);
    // The share is scaled and rounded down before it is shown, so 0.456 reads 45. The figure after
    // the slash is rounded down without scaling.
    lines.Add("{0}:{1}/{2}", L("hitEnergy"), std::floor(team->hitEnergy * PerHundred),
              std::floor(SingleFighting::HitChargeEnergy));

    lines.AddTitle("currShield");
    lines.AddFigure("initMaxShield", team->initMaxShield);
    lines.AddFigure("ShieldRate", team->ShieldRate);
    lines.Add("{0}：{1}s", L("ShieldRecInterval"), TeamFighting::ShieldTickSeconds);
    lines.AddFigure("ShieldPre", team->_ShieldPre);
    lines.Add("{0}：{1}/{2}", L("currShield"), team->currShield(), team->maxShield);
}

void UI_Attribute::WriteSkills(Lines& lines) const {
    constexpr int SkillLine = 57;
    // Turns EnergyRate into the figure before the percent sign: a rate of 2.5 reads 50%.
    constexpr int EnergyScale = 20;
    lines.GoTo(SkillLine);
    lines.Add("========Skill Info========");
    // Outside a fight interface, or if it doesn't know this girl, only the title is shown.
    const auto hud = UIFightInterface::Current ? UIFightInterface::Current->GetGirlInfo(girlidx) : nullptr;
    if (!hud) return;

    // Empty places among the skills take no line, so those behind them move up.
    for (const auto& skill : hud->skills)
        if (skill)
            lines.Add("skillID:{0} 名称:{1} CD:{2:0.##}/{3} Eng:{4:0.##}% {5}", skill->skillId,
                      SkillData::GetSkillName(skill->skillId), skill->curCD, skill->maxCD,
                      skill->EnergyRate() * EnergyScale, skill->maxEnergy);
}

void UI_Attribute::WriteWeapon(Lines& lines) const {
    if (!data->Weapon) return;

    constexpr float PerHundred = 100;
    const WeaponItem& weapon = *data->Weapon;
    lines.Add("{0}:{1}", L("SkilName"), weapon.Name());
    lines.Add("{0}:{1}", L("SkillLevel"), weapon.SkillLevel());
    // The first figure is worked out from the unit's present rate: 1.5 with 0.5 between shots
    // gives 3. The second is what the weapon itself reports.
    lines.Add("{0}:{1}/{2}", L("AtkSpeed"), con->AtkSpeedRate() / weapon.TimeBetweenShots, weapon.ATKSpeed());
    lines.AddFigure("WeaponPower", weapon.GetWeaponPower(0));
    // Multiplies power and break rate: 200 with a rate of 0.3 gives 6000. The rate is the weapon's
    // own, whereas the next line shows that of its template.
    lines.AddFigure("BulletDepletion", weapon.GetWeaponPower(0) * weapon.BreakRate() * PerHundred);
    lines.AddFigure("BreakRate", weapon.TemplateInfo()->BreakRate);
    lines.Add("{0}:{1}/{2}", L("MaxAmmo"), weapon.CurrentAmmo, weapon.MaxAmmo);
    lines.Add("{0}:{1}%/s", L("RecoverBulletTime"), weapon.RecoverBulletTime(con));
    lines.Add("{0}:{1}", L("StopFireTime"), weapon.StopFireTime);
    lines.Add("{0}:{1}", L("delayReduceAmmoElapseTime"), weapon.delayReduceAmmoElapseTime);
    lines.Add("{0}:{1}", L("ChangeBulletTime"), weapon.ChangeBulletTime(con));
    lines.Add("{0}:{1}", L("overElapsTime"), weapon.overElapsTime);
}

void UI_Attribute::WriteNeighbours(Lines& lines) {
    // Lies within the skills, whose title is on 57: the first two keep 58 and 59, and the
    // neighbours take the place of any from the third on. Behind the title, three neighbours fit
    // in before the states at 64.
    constexpr int NeighboursLine = 60;
    constexpr int FramesBetweenSearches = 20;
    // The search goes through the team, so it runs on every 20th call only. The distances below
    // are still measured on each call, from the neighbours found last.
    if (++framesToSearch >= FramesBetweenSearches) {
        framesToSearch = 0;
        FindNeighbours();
    }

    lines.GoTo(NeighboursLine);
    lines.Add("========Distance from nearby players========");
    for (int i = 0; i < std::ssize(neighbours); ++i) {
        // A place may be empty, or its girl may have died since the search. Either shows "--" and
        // keeps its line, so the numbering stays steady.
        const auto& girl = neighbours[i] ? neighbours[i]->playerController : nullptr;
        const std::string distance = girl && girl->IsAlive() ? Text::Of(DistanceBetween(*con, *girl)) : "--";
        lines.Add("Distance from nearby player{0}：{1}", i + 1, distance);
    }
}

// A nearer girl takes the place of the farthest. Nobody leaves otherwise, not even the dead.
void UI_Attribute::FindNeighbours() {
    // Someone without a controller counts as farthest away, and is therefore the first to give up
    // her place.
    const auto distanceTo = [this](const Ref<TeamMember>& girl) {
        return girl && girl->playerController ? DistanceBetween(*con, *girl->playerController)
                                              : std::numeric_limits<float>::max();
    };
    Fight::Ins->ForeachTeamMember(
        [&](TeamMember& girl) {
            const Ref<TeamMember> other(girl);
            // Leaves out the girl shown herself, and those who already have a place, or one girl
            // could fill several.
            if (girl.playerController == con || std::ranges::find(neighbours, other) != neighbours.end()) return;

            // An empty place is filled whatever the distance. Only when all are taken does the
            // farthest have to give way.
            auto place = std::ranges::find(neighbours, Ref<TeamMember>());
            if (place == neighbours.end()) {
                place = std::ranges::max_element(neighbours, std::less(), distanceTo);
                // With neighbours at 3, 8 and 5 metres, a girl at 6 replaces the one at 8, while
                // one at 8 or more changes nothing. She takes over that very place, so the lines
                // are not sorted by distance.
                if (distanceTo(other) >= distanceTo(*place)) return;
            }
            *place = other;
        },
        /*onlyAlive=*/true);
}

void UI_Attribute::WriteMonster(Lines& lines) const {
    constexpr int StatesLine = 26;
    const SchoolBaseController& unit = *con;
    // Null for a unit that is no monster, such as another player. The common figures are written
    // all the same.
    const auto monster = con.As<SchoolAIController>();
    const auto field = [&](const char* name) { return unit.GetDamageFieldInfo(name); };
    const auto row = monster ? monster->GetMonsterTemplate() : nullptr;

    lines.Add(" I D  ：{0}", monster ? std::to_string(monster->TemplateId) : "Player");
    lines.Add("{0}：{1} Template: {2} Type：{3}", L("Level"), unit.StrengthLevel(),
              row ? std::to_string(row->StrengthID) : "null", field("myAttributeType"));
    AddHitPoints(lines, unit);
    lines.AddFigure("DefenceValue", unit.DefenceValue());
    lines.AddFigure("CurrWeaponAllDamage", unit.CurrWeaponAllDamage());
    lines.AddFigure("Power", unit.CurrWeaponPowerStr());
    lines.AddFigure("Speed", unit.MoveSpeed());
    lines.Add("{0}：{1}：{2} {3}：{4}", L("BreakRate"), L("Equi"), field("weaponBreakRate"), L("mainCard"),
              field("cardBreakRate"));
    lines.Add("{0}：{1}‰", L("critRate"), field("critRate"));
    lines.AddFigure("critDamageRate", field("critDamageRate"));
    lines.AddFigure("minusUltDamage", field("minusUltDamage"));
    lines.Add("{0}： Other {1} * Weapon {2}", L("AtkRateOther"), field("AtkRateOther"), field("AtkRateWeapon"));
    lines.AddFigure("TakeDamageRate", field("TakeDamageRate"));
    lines.AddFigure("MinusDamageRate", field("MinusDamageRate"));
    lines.Add("Break ：{0:0.00}/{1:0.00}", unit.currBreak(), unit.maxBreak());
    // The reduction is asked for only if there is a damage component. Otherwise the line shows 0
    // and keeps its place.
    lines.AddFigure("BreakDamageReduce", unit.HasDamageCom() ? unit.GetBreakDamageReduce() : 0);
    lines.Add("{0}：{1}‰", L("dodgeRate"), field("dodgeRate"));
    lines.Add("{0}：{1}‰", L("antiCritRate"), field("antiCritRate"));
    lines.AddFigure("antiCritDamage", field("antiCritDamage"));
    lines.AddFigure("numShield", field("numShield"));
    lines.Add("==================");
    // For a player the panel ends here, without skill, distances and states.
    if (!monster) return;

    lines.Add("Skill Id：{0}", monster->character() ? monster->character()->randomSkillId : "");
    // Empty places in the team get a line too, so that each number matches the member's index. It
    // counts from 0, unlike the list of neighbours.
    for (std::size_t i = 0; i < team->members.size(); ++i) {
        const auto& girl = team->members[i] ? team->members[i]->playerController : nullptr;
        lines.Add("Distance from member{0}：{1}", i,
                  girl ? Text::Of(DistanceBetween(unit, *girl)) : "无法获取怪物与玩家的距离");
    }
    lines.GoTo(StatesLine);
    lines.AddStates(unit);
}
} // namespace Game
