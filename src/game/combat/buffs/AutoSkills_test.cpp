/*
 * Checks that each listed trigger of an automatic skill is raised by real play and not just by a
 * direct call. Each row of a table pairs a trigger number with an event, such as a pick-up, a roll
 * or a kill. The test gives the girl a skill with that trigger which casts a marking buff, plays
 * the event and looks for the mark. All rows share one duel, so the mark and the skill are cleared
 * between them.
 */
#include "engine/scene/Scene.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/machinery/VehicleBase.h"
#include "game/fight/drops/DropMgr.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/items/kinds/WeaponItem.h"
#include "testing/fight/DuelTest.h"

using namespace Game;
using Testing::StepSeconds;
using Testing::StepUntil;

namespace {
// A unit with an automatic skill, and what has to happen in the level before it answers.
struct AutoSkillTest : Testing::DuelTest {
    // The cells are extra columns for the skill's table row, such as the thresholds that its
    // trigger compares with. The event has to step the game itself where the trigger needs time to
    // be noticed.
    struct Kind {
        int number;
        const char* when;
        Cells cells;
        std::function<void()> event;
    };

    static void PickUp(int dropId) {
        DropMgr::Drop(Girl()->Object()->Position(), dropId, 1, /*useOffset=*/false);
        StepSeconds(4); // coins wait a while
    }

    void Fire(float seconds) const {
        squad->SetAttackStart(Engine::Vec3::Forward);
        StepSeconds(seconds);
        squad->SetAttackEnd({});
    }

    void Board() const {
        const auto mech = Find("Vehicle")->Get<VehicleBase>();
        MoveGirl(0, mech->getOffSeatTrans->Position());
        StepSeconds(0.1);
        ASSERT_TRUE(mech->GetOnVehicle());
        StepSeconds(3);
    }

    // A hit of 150 on a shield of 100 is sure to use it up. The first pause lets the squad see the
    // full shield before it breaks.
    void LoseShield() {
        SetShield(100);
        StepSeconds(0.2);
        girl->DoTakeDamage(monster.get(), 0, emAtcResult::Hit, 150);
        StepSeconds(0.2);
    }
};
} // namespace

TEST_F(AutoSkillTest, EachKindAnswersWhatHappensInTheLevel) {
    const int shot = AddSkill(R"("Weapon": [500])");
    // The mark has no relation set, so it may land on the girl or on a monster, whichever the
    // trigger aims at.
    const int mark = AddBuff(R"("AtkAddVal": [1])", {{"Relation", ""}});
    // Four ticks are 0.2 seconds, so the buff ends by itself well within the second that its event
    // waits.
    const int brief = AddBuff(R"("AtkAddVal": [1], "Statetime": [4])");
    const int summon = AddSkill(R"("DamageAnimTime": [0])", {{"SkillType", "6"}, {"ChildID", "101"}});
    const int lend = AddBuff(R"("ChangeWeapon": [2, 2, 1, 1, 1])");
    AddRow("DropItem/DropItem.txt", {{"id", "90"}, {"type", "6"}, {"effId", "2"}, {"attachment", "0.2"}});
    AddRow("DropItem/DropItem.txt", {{"id", "91"}, {"type", "0"}, {"effId", "2"}, {"attachment", "1,1,1,1"}});

    const auto hit = [this, shot] { DamageOf(shot); };
    const auto kill = [this] {
        AddMonster(3)->DoTakeDamage(girl.get(), 0, emAtcResult::Hit, 1'000'000);
        StepSeconds(0.2);
    };
    // This empties the magazine, starts the reload and then passes 10 seconds of it in one call,
    // so it serves both the row for the empty magazine and the row for the finished reload.
    const auto reload = [] {
        WeaponItem& weapon = *Girl()->CurrWeapon();
        weapon.SubAmmo(999, Girl());
        weapon.ChangeBullet(Girl());
        weapon.FixedUpdateReduceHeat(/*deltaTime=*/10, Girl());
    };
    // Two seconds cover the whole roll, so its beginning and its end are both tested with this
    // event.
    const auto roll = [] {
        Girl()->EvadeHandler();
        StepSeconds(2);
    };
    const auto rest = [] { StepSeconds(1); };
    // The order matters, because the rows run in one level. The row without a streak needs a kill
    // count of zero and comes before the rows that kill. Boarding comes last, so that no other
    // event has to work from inside the vehicle.
    const Kind kinds[] = {
        {107, "no streak", {}, rest},
        {6, "ammunition is used", {}, [this] { Fire(1); }},
        {59, "an attack", {{"ExtParam1", "1"}}, [this] { Fire(1); }},
        {39, "the magazine is empty", {}, reload},
        {49, "a reload ends", {}, reload},
        {10, "ammunition is picked up", {}, [] { PickUp(4); }},
        {11, "health is picked up", {}, [] { PickUp(3); }},
        {71, "a shield is picked up", {}, [] { PickUp(90); }},
        {74, "a coin is picked up", {}, [] { PickUp(1); }},
        {75, "an item is picked up", {}, [] { PickUp(91); }},
        {20,
         "she summons",
         {},
         [this, summon] {
             girl->CastSkill(summon, 1);
             StepSeconds(0.5);
         }},
        {22,
         "she changes her weapon",
         {},
         [this, lend] {
             girl->AddSkillState(lend, 1, girl.get());
             StepSeconds(0.5);
         }},
        {29, "a roll begins", {}, roll},
        {23, "a roll ends", {}, roll},
        {50,
         "the shield is low",
         {{"ExtParam1", "0"}, {"ExtParam2", "1000"}},
         [this, rest] {
             SetShield(100);
             rest();
         }},
        {51,
         "the shield is full",
         {},
         [this] {
             SetShield(100);
             squad->AddShield(100);
             StepSeconds(0.2);
         }},
        {52, "the shield breaks", {}, [this] { LoseShield(); }},
        {101, "she hits", {}, hit},
        {102, "she is hit", {}, [this, shot] { monster->CastDamageSkill(shot, 1, girl.get()); }},
        {103, "a kill", {}, kill},
        {104,
         "a buff ends",
         {},
         [this, brief, rest] {
             girl->AddSkillState(brief, 1, girl.get());
             rest();
         }},
        {105,
         "enough damage",
         {{"ExtParam1", "700"}, {"ExtParam2", "0"}},
         [hit, rest] {
             // One hit of 400 stays below the threshold of 700; the second brings the sum to 800.
             hit();
             hit();
             rest();
         }},
        {106, "a streak", {{"ExtParam1", "1"}}, kill},
        {108, "she stands still", {{"ExtParam1", "10"}}, rest},
        {12, "she boards a vehicle", {}, [this] { Board(); }},
    };

    std::vector<int> ids;
    for (const Kind& kind : kinds) ids.push_back(AddAutoSkill(kind.number, mark, kind.cells));
    hasScreen = true;
    scenery = R"({"name": "Vehicle", "template": "Prefabs/Machinery/Mech", "position": [0, 0, -9]})";
    StartDuel();
    // Several rows need her to be hit, which an invincible girl would not be.
    girl->nInvincible = 0;

    for (std::size_t i = 0; i < std::size(kinds); ++i) {
        SCOPED_TRACE(kinds[i].when);
        const auto& units = DamageCompentList::Instance().ComList;
        // The loop runs over a copy of the list, so it stays valid whatever the removals set off.
        // A mark left by the last row would let this one pass without its trigger.
        for (const Unit& unit : DamageComs(units)) unit->RemoveStateSkillEffect(mark, /*isFloating=*/false);
        girl->SetCurrHitPoint(1000);
        girl->AddAutoSkill(ids[i], 1);
        kinds[i].event();
        EXPECT_TRUE(std::ranges::any_of(units, [&](const Unit& unit) { return unit->HasBuff(mark); }));
        // Without this, the skills of earlier rows could set the mark during a later event.
        girl->RemoveAutoSkill(ids[i]);
    }
}
