/*
 * Sets up a fight with fixed numbers, so that a test can work out the damage by hand. The Add
 * methods for skills write table rows at once but gather the attributes in one string, which
 * StartDuel writes to a file; skills must therefore be added before it. StartDuel then overwrites
 * the units' stats and stores the squad, the first girl and the monster, on which SetShield and
 * DamageOf work.
 */
#include "testing/fight/DuelTest.h"
#include "game/fight/level/Fight.h"
#include "game/fight/squad/TeamMember.h"

namespace Testing {
using namespace Game;

namespace {
using Cells = std::vector<std::pair<std::string, std::string>>;

// Removes the cells of a changed column before it appends the new one, so a changed column occurs
// once and the last change wins. {A: 1, B: 2} with {A: 3} gives {B: 2, A: 3}.
Cells Overlaid(Cells row, const Cells& changes) {
    for (const auto& [column, text] : changes) {
        std::erase_if(row, [&](const auto& cell) { return cell.first == column; });
        row.emplace_back(column, text);
    }
    return row;
}

void SetNumbers(DamageCompent& unit, const UnitStats& numbers) {
    // Assigns only the UnitStats part of the component. Numbers that the caller leaves out return
    // to their defaults instead of keeping what the tables gave. The hit points are filled last,
    // from the new maximum.
    static_cast<UnitStats&>(unit) = numbers;
    unit.myAttributeType = emAttributeType::Body;
    unit.SetCurrHitPoint(unit.MaxHitPoint());
}
} // namespace

int DuelTest::AddSkill(std::string_view magic, const Cells& cells) {
    const std::string id = std::to_string(++lastId), name = "Test" + id;
    const Cells row{
        {"SkillId", id}, {"ClassName", name}, {"SkillType", "2"}, {"SourceType", "1"}, {"Relation", "Enemy"}};
    AddRow("Skill/FightSkill.txt", Overlaid(row, cells));
    // Collects members such as "Test1": {…}, "Test2": {…} with commas only between them; StartDuel
    // adds the outer braces.
    magics += (magics.empty() ? "\"" : ", \"") + name + "\": {" + std::string(magic) + "}";
    return lastId;
}

int DuelTest::AddBuff(std::string_view magic, const Cells& cells) {
    // Overlaid twice: the buff's cells replace those of a plain skill, and the caller's cells
    // replace both.
    return AddSkill(magic, Overlaid({{"SkillType", "1"}, {"SourceType", "2"}, {"Relation", "Self"}}, cells));
}

int DuelTest::AddAutoSkill(int kind, int skillId, const Cells& cells) {
    // Takes its id from the same counter as the skills, so the two kinds never share a number.
    const Cells row{{"AutoId", std::to_string(++lastId)},
                    {"AutoType", std::to_string(kind)},
                    {"CastSkillId", std::to_string(skillId)},
                    {"CastPercent", "1000"}};
    AddRow("Skill/AutoSkill.txt", Overlaid(row, cells));
    return lastId;
}

void DuelTest::StartDuel(int monsterTemplate, int girls) {
    const Cells body{{"StrengthID", "101"},           {"CampType", "1"},    {"ModelScale", "1"},
                     {"PrefabPath", "Monster/Slime"}, {"MoveSpeed", "200"}, {"skeletalPath", "Monster/Models/Slime"}};
    const Cells gauge{{"Break", "100"}, {"BreakPauseTime", "3"}, {"BreakRecoverTime", "2"}, {"BreakSafeTime", "1"}};
    AddRow("Npc/MonsterTemplate.txt", Overlaid({{"ID", std::to_string(PlainMonster)}}, body));
    // The same body with the break columns on top, so the two templates differ only in id and
    // gauge.
    AddRow("Npc/MonsterTemplate.txt", Overlaid(Overlaid({{"ID", std::to_string(GaugeMonster)}}, body), gauge));
    AddFile("Setting/Skill/Json/Test.json", "{" + magics + "}");
    StartBattle({.girls = girls, .screen = hasScreen, .seconds = 3600, .scenery = scenery});

    squad = Fight::GetLocalTeam();
    // Clears, for each girl, the states tied to each member including herself: 3 girls make 9
    // calls. The stats are set further down, so they overwrite whatever this changes.
    for (int index = 0; index < girls; ++index)
        for (int other = 0; other < girls; ++other)
            Girl(index)->DamageCom()->RemoveAllSkillState(Girl(other)->DamageCom().get());
    monster = AddMonster(0, monsterTemplate);

    for (int index = 0; index < girls; ++index)
        SetNumbers(*Girl(index)->DamageCom(),
                   {.BaseHitPoint = 1000, .nAllWeaponDamage = 1000, .weaponBreakRate = 1, .baseSpeed = 5});
    // Takes the girl at index 0, so a duel needs at least one.
    girl = Girl()->DamageCom();
    SetShield(0);
}

DuelTest::Unit DuelTest::AddMonster(float metres, int templateId) {
    // SpawnDummy returns after waiting for the birth, so the birth doesn't overwrite the numbers
    // set next. Monsters stand in a row at z = 25, and `metres` moves them sideways.
    const Unit unit = SpawnDummy(templateId, {metres, 0, 25})->DamageCom();
    SetNumbers(*unit, {.BaseHitPoint = 100'000, .nAllWeaponDamage = 100, .DefenceValue = 250, .baseSpeed = 2});
    return unit;
}

void DuelTest::SetShield(int points) {
    // The leader carries the whole shield: with 300 points she has 300, the others 0, and the
    // squad 300 of 300.
    for (const auto& member : squad->members) member->ActualShield = member->IsLeader() ? points : 0;
    squad->maxShield = squad->initMaxShield = points;
    squad->SetCurrShield(static_cast<float>(points));
}

int DuelTest::DamageOf(int skillId) {
    // No frame runs between the two readings, so the difference comes from this cast alone. It is
    // negative if the skill heals the monster.
    const int before = monster->currHitPoint();
    girl->CastDamageSkill(skillId, 1, monster.get());
    return before - monster->currHitPoint();
}
} // namespace Testing
