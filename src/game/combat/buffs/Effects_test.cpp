// Each attribute shows what it does on real units: what is measured without it, with it, and again when it has ended.
// Those that shape bullets are tested in combat/bullets/, and those with rules of their own beside these.
#include "engine/animation/Animator.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/Scene.h"
#include "game/combat/damage/BreakState.h"
#include "game/combat/skills/SkillData.h"
#include "game/combat/units/SchoolCharacterBase.h"
#include "game/combat/weapons/SchoolWeaponBase.h"
#include "game/fight/drops/DropMgr.h"
#include "game/fight/drops/DropObject.h"
#include "game/fight/drops/DropOthers.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/SingleFighting.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamMember.h"
#include "game/items/catalogue/ItemMgr.h"
#include "game/items/kinds/WeaponItem.h"
#include "testing/fight/DuelTest.h"

using namespace Game;
using Testing::StepSeconds;

namespace {
// Holds what the tests share: the skills and the marker buff, added while the fixture is built and
// so before a duel starts, and measurements that set up their own starting values so that they can
// be repeated. Rates in the attributes count in thousandths, so 500 is a half, and times in ticks
// of which 20 make a second.
class EffectTest : public Testing::DuelTest {
  protected:
    // One row of a table: the value that measure gives before the attribute or state is on the
    // holder, and the value while it is.
    struct Effect {
        std::string attributes; // as the members of a JSON object
        // A reference, because the tables are built before StartDuel runs; a copy would keep
        // whatever the fixture held at that time.
        const Unit& holder;
        std::function<float()> measure;
        float without;
        float with;
    };

    void Check(std::vector<Effect> effects, int monsterTemplate = PlainMonster);

    // Refills the monster first, so that earlier hits neither kill it nor leave less to take away.
    float Damage() {
        monster->SetCurrHitPoint(monster->MaxHitPoint());
        return static_cast<float>(DamageOf(shot));
    }

    // Forces a critical hit for one shot by raising the rate by 1000 and the critical damage by 1,
    // which turns 400 into 800. The pair holds copies of the old values, so std::tie can write
    // them back and the raise doesn't reach other measurements.
    float CriticalDamage() {
        const auto before = std::pair(girl->critRate, girl->critDamageRate);
        girl->critRate += 1000;
        girl->critDamageRate += 1;
        const float damage = Damage();
        std::tie(girl->critRate, girl->critDamageRate) = before;
        return damage;
    }

    // The same shot the other way round. She starts from 1000 hit points, so what is missing
    // afterwards is the damage: 950 left gives 50.
    float DamageTaken() {
        girl->SetCurrHitPoint(1000);
        monster->CastDamageSkill(shot, 1, girl.get());
        return static_cast<float>(1000 - girl->currHitPoint());
    }

    // The hit points that she gains from a low level while something happens.
    float Healed(const std::function<void()>& event) {
        // A low start leaves room for the whole gain; near the maximum a heal could be cut short.
        girl->SetCurrHitPoint(100);
        event();
        return static_cast<float>(girl->currHitPoint() - 100);
    }

    const int shot = AddSkill(R"("Weapon": [500])", {{"Relation", ""}});
    const int heal = AddSkill(R"("RecoverHP": [0, 100])", {{"Relation", ""}});
    // A buff that serves as a mark: attributes that depend on a buff being held name its id.
    const int mark = AddBuff(R"("DamageAnimTime": [0])");
};

// Runs the rows one after another in a single duel. A row is measured without its attribute, with
// it and after its removal, so the last check also shows that the next row starts from a clean
// state.
void EffectTest::Check(std::vector<Effect> effects, int monsterTemplate) {
    std::vector<int> buffs;
    // The buffs have to be in the tables before the duel starts, hence a loop of its own; buffs[i]
    // belongs to effects[i].
    for (const Effect& effect : effects) buffs.push_back(AddBuff(effect.attributes));
    StartDuel(monsterTemplate);
    // Both sides carry the mark, since AddATKBySelfBuff looks for it on the attacker and
    // MinusDamBySelfBuff on the target.
    for (const Unit& unit : {girl, monster}) unit->AddSkillState(mark, 1, unit.get());

    for (std::size_t i = 0; i < effects.size(); ++i) {
        const auto& [attributes, holder, measure, without, with] = effects[i];
        EXPECT_NEAR(measure(), without, 0.01f) << "without " << attributes;
        // The holder is its own launcher, so the attribute doesn't depend on the other unit.
        holder->AddSkillState(buffs[i], 1, holder.get());
        EXPECT_NEAR(measure(), with, 0.01f) << "with " << attributes;
        holder->RemoveStateSkillEffect(buffs[i], /*isFloating=*/false);
        EXPECT_NEAR(measure(), without, 0.01f) << "after " << attributes;
    }
}
} // namespace

TEST_F(EffectTest, AttributesEnterTheDamage) {
    // The ids go into the JSON as text, so the rows follow the enum and the id that AddBuff gave
    // out.
    const std::string body = std::to_string(static_cast<int>(emAttributeType::Body));
    const std::string marked = std::to_string(mark);
    const auto damage = [this] { return Damage(); };
    const auto critical = [this] { return CriticalDamage(); };
    const auto taken = [this] { return DamageTaken(); };
    // Tells the girl a mine time of 5 for this one shot and sets it back to 0, so that the other
    // rows fire with none. With 100 in the attribute, 5 × 100 makes 500 thousandths, and 400 grows
    // to 600.
    const auto oldMine = [this] {
        monster->SetCurrHitPoint(monster->MaxHitPoint());
        girl->AddMineExplodeDamByTime(5);
        girl->CastSkill(shot, 1, monster.get());
        girl->AddMineExplodeDamByTime(0);
        return static_cast<float>(monster->MaxHitPoint() - monster->currHitPoint());
    };
    // The plain shot does 400. A rate of 500 makes 600 where it adds and 200 where it takes away,
    // while minusUltDamage takes a flat 100 and leaves 300. Critical damage adds to the factor:
    // the forced 2 becomes 2.5 with AddCritDamage, which gives 1000, and 1.5 with AntiCritDamage,
    // which gives 600.
    Check({
        {R"("AtkAddVal": [250])", girl, damage, 400, 500},
        {R"("AddDamage_r": [250])", girl, damage, 400, 500},
        {R"("AddOneRestraint": [)" + body + ", 500]", girl, damage, 400, 600},
        {R"("AddATKBySelfBuff": [)" + marked + ", 500]", girl, damage, 400, 600},
        {R"("AddCritRate": [1000], "AddCritDamage": [500])", girl, damage, 400, 600},
        {R"("AddCritDamage": [500])", girl, critical, 800, 1000},
        {R"("MineDamageByTime": [100, 1000])", girl, oldMine, 400, 600},
        {R"("AntiOneRestraint": [)" + body + ", 500]", monster, damage, 400, 200},
        {R"("MinusDamBySelfBuff": [)" + marked + ", 500, 1000]", monster, damage, 400, 200},
        {R"("DefenceValue": [750])", monster, damage, 400, 250},
        {R"("TakeDamageRate": [500])", monster, damage, 400, 600},
        {R"("MinusDamageRate": [500])", monster, damage, 400, 200},
        {R"("minusUltDamage": [100])", monster, damage, 400, 300},
        {R"("AddDodgeRate": [1000])", monster, damage, 400, 0},
        {R"("Weapon_AddDodgeRate": [1000])", monster, damage, 400, 0},
        {R"("AddAntiCritRate": [1000])", monster, critical, 800, 400},
        {R"("Weapon_AddAntiCritRate": [1000])", monster, critical, 800, 400},
        {R"("AntiCritDamage": [500])", monster, critical, 800, 600},
        {R"("Weapon_AntiCritDamage": [500])", monster, critical, 800, 600},
        {R"("Invincible": [1])", girl, taken, 50, 0},
        {R"("WeaponShield": [1000, 360, 0, 0, 0, 0])", girl, taken, 50, 0},
    });
}

TEST_F(EffectTest, AttributesChangeHealsShieldsAndPickUps) {
    const auto healed = [this] { return Healed([this] { girl->CastDamageSkill(heal, 1, girl.get()); }); };
    const auto pack = [this] { return Healed([this] { squad->TakeHealthPack(20); }); };
    // Nothing but time passes here, so the result is what she recovers by herself in ten seconds:
    // 0 without an attribute.
    const auto rest = [this] { return Healed([] { StepSeconds(10); }); };
    // Drops at her own position without an offset and waits four seconds, so that she collects it
    // without having to move.
    const auto pickUp = [](int drop) {
        DropMgr::Drop(Girl()->Object()->Position(), drop, 1, /*useOffset=*/false);
        StepSeconds(4);
    };
    // Starts at 100 of 1000 to leave room for the pack. Only whole hundreds count: 6 stands for
    // 600 to 699, which swallows the points recovered during the wait.
    const auto shieldPack = [this, pickUp] {
        SetShield(1000);
        squad->SetCurrShield(100);
        pickUp(5);
        return std::floor(squad->currShield() / 100); // it recovers meanwhile
    };
    // Counts in tens of points: 3 means that about 30 came back in two seconds. Rounding absorbs
    // the part of a step by which the start of recovery may differ.
    const auto shieldRecovery = [this] {
        SetShield(1000);
        squad->SetCurrShield(100);
        StepSeconds(2);
        return std::round((squad->currShield() - 100) / 10);
    };
    // AddHpRecover1 and AddHpRecover10 carry the same 7 but differ in how often they give it. Over
    // the ten seconds of rest the first gives it ten times, which makes 70, and the second once.
    Check({
        {R"("AddTreatment": [500])", girl, healed, 100, 150},
        {R"("HpPackageRate": [500])", girl, pack, 200, 300},
        {R"("AddHpRecover1": [7])", girl, rest, 0, 70},
        {R"("AddHpRecover10": [7])", girl, rest, 0, 7},
        {R"("AddShieldPackageRate": [500])", girl, shieldPack, 6, 9},
        {R"("shieldRecoverRate": [1000])", girl, shieldRecovery, 3, 5},
        {R"("shieldRecoverRate_Ex": [1000])", girl, shieldRecovery, 3, 5},
    });
}

TEST_F(EffectTest, AttributesChangeHowSheMovesAndShoots) {
    // The answer is whether the roll was accepted; the two seconds after it keep one roll from
    // running into the next measurement.
    const auto roll = [] {
        const bool hasRolled = Girl()->EvadeHandler();
        StepSeconds(2);
        return static_cast<float>(hasRolled);
    };
    // The cooldown is read straight after the cast, before it can run down, and old cooldowns are
    // cleared first because they could refuse the cast. The two rates reach 2 in different ways: 4
    // / (1 + 1) when recovery is doubled, and 4 × (1 - 0.5) when the time is cut.
    const auto dash = [this] {
        Girl()->ClearCD();
        girl->CastSkill(DamageCompent::DashSkillId, 1);
        const float seconds = Girl()->GetCurrCD(DamageCompent::DashSkillId);
        StepSeconds(1);
        return std::round(seconds);
    };
    // The speed has to be read while the attack is still held, for the attribute works on the
    // slowdown of firing. The second wait lets her stop before the next measurement.
    const auto speedWhileFiring = [this] {
        squad->SetAttackStart(Engine::Vec3::Forward);
        StepSeconds(1);
        const float speed = girl->MoveSpeed();
        squad->SetAttackEnd({});
        StepSeconds(1);
        return speed;
    };
    const auto magazine = [] { return static_cast<float>(Girl()->GetMaxAmmo()); };
    const auto cost = [] { return Girl()->GetSkillCostAmmo(Girl()->CurrWeapon()->MainSkill(), /*level=*/1); };
    // Gives 1 when two seconds of fire have used up ammunition and 0 when the magazine is still
    // full. It is refilled first, or shots from an earlier measurement would count.
    const auto usesAmmo = [this] {
        Girl()->CurrWeapon()->ResetCurrAmmo();
        squad->SetAttackStart(Engine::Vec3::Forward);
        StepSeconds(2);
        squad->SetAttackEnd({});
        return static_cast<float>(Girl()->GetMaxAmmo() > Girl()->GetCurrentAmmo());
    };
    const auto reload = [] { return Girl()->CurrWeapon()->ChangeBulletTime(Girl()); };
    Check({
        {R"("NoEvade": [1])", girl, roll, 1, 0},
        {R"("evadeRecoverRate": [1000])", girl, dash, 4, 2},
        {R"("MinusEvadeRecoverRate": [500])", girl, dash, 4, 2},
        {R"("wpnFireSeepR": [-500])", girl, speedWhileFiring, 4.25f, 2.125f},
        {R"("AddMaxAmmo": [1000])", girl, magazine, 30, 60},
        {R"("notCostAmmoRate": [1000])", girl, usesAmmo, 1, 0},
        {R"("bUnlimitAmmo": [1])", girl, usesAmmo, 1, 0},
        {R"("extraAmmoCostRate": [1000])", girl, cost, 1, 2},
        {R"("recoverBulletTimeDiff": [500])", girl, reload, 1, 0.5f},
    });
}

TEST_F(EffectTest, AttributesChangeSkillsAndLooks) {
    constexpr int Tactical = 1007;
    AddFile("Resources/Assets/Materials/soaked.mat", R"({"shader": "Standard"})");
    // A cooldown of 100 ticks is 5 seconds, and the 40 ticks that SubAutoSkillCD takes off leave
    // 3.
    const int automatic = AddAutoSkill(101, shot, {{"MinPerCastTime", "100"}});

    const auto autoCooldown = [this, automatic] { return girl->GetAutoSKillCD(automatic, 1); };
    // The attribute applies to the tactical skill, so the id is made hers before the cooldown is
    // asked for. Of 10 seconds the rate of 500 leaves 5, and the 20 ticks take off one more, which
    // makes 4.
    const auto tacticalCooldown = [this] {
        girl->tacticalSkill1Id = Tactical;
        return SkillData::GetSkillCD(Tactical, 1, girl->Controller.Get());
    };
    const auto energyGain = [this] {
        squad->CurEnergy = 0;
        StepSeconds(10);
        return static_cast<float>(squad->CurEnergy);
    };
    // Counts the drops that three kills add, as a difference because those of earlier measurements
    // may still lie in the scene. The chance is a static shared with the rest of the program, so
    // it is raised just for the kills and then put back.
    const auto healthDrops = [this] {
        const std::size_t before = Engine::Scene::All<DropObject>().size();
        const float chance = std::exchange(DropOthers::drophprate, DropOthers::drophprate + 1);
        for (int kill = 0; kill < 3; ++kill) {
            const Unit victim = AddMonster(3);
            victim->Controller.As<SchoolAIController>()->bDontDropHE = false;
            // Far more damage than the victim has hit points, so that one blow kills it.
            victim->DoTakeDamage(girl.get(), 0, emAtcResult::Hit, 1'000'000);
        }
        StepSeconds(0.1);
        DropOthers::drophprate = chance;
        return static_cast<float>(Engine::Scene::All<DropObject>().size() - before);
    };
    const auto soaked = [this] {
        const auto renderer = monster->Controller->Object()->Below<Engine::SkinnedMeshRenderer>();
        return static_cast<float>(renderer->SharedMaterial()->Name() == "soaked");
    };
    // Fills the gauge to 100 and gives what one shot takes from it: 50, or 75 with a rate of 500.
    // This needs a monster with a breakState, hence GaugeMonster for the whole table.
    const auto breakLoss = [this] {
        monster->breakState->currBreak = 100;
        DamageOf(shot);
        return std::round(100 - monster->breakState->currBreak);
    };
    // A maximum of 100 leaves room for the pack. Rounding down to fives hides the charge during
    // the wait: energyGain finds 4 in ten seconds, so four seconds add less than one step.
    const auto energyPack = [this] {
        squad->CurEnergy = 0;
        SingleFighting::TeamMaxEnergy = 100;
        DropMgr::Drop(Girl()->Object()->Position(), /*dropId=*/4, 1, /*useOffset=*/false);
        StepSeconds(4);
        return std::floor(static_cast<float>(squad->CurEnergy) / 5) * 5; // it charges meanwhile
    };
    const auto capacity = [this] { return static_cast<float>(squad->maxShield); };
    // Reads the overrides on the renderer and not the material, because the glow is laid over it;
    // half a second passes first so that the colour has time to arrive.
    const auto glow = [this] {
        StepSeconds(0.5);
        const auto renderer = monster->Controller->Object()->Below<Engine::SkinnedMeshRenderer>();
        Engine::ShaderValues values;
        renderer->ReadOverrides(values, 0);
        return std::round(values.GetColor("_Emissive").r);
    };
    // A template of camp 3, the camp that ChangePriorityAttackCamp names in the table below.
    constexpr int Pet = 992;
    AddRow("Npc/MonsterTemplate.txt", {{"ID", std::to_string(Pet)},
                                       {"StrengthID", "101"},
                                       {"CampType", "3"},
                                       {"ModelScale", "1"},
                                       {"PrefabPath", "Monster/Slime"},
                                       {"skeletalPath", "Monster/Models/Slime"}});
    // The lambda is mutable so that it can keep its pet. The first call adds it, when the duel is
    // already running, and later calls find the same one, so the count stays at 1 at most instead
    // of growing with each measurement. The first result of 0 shows that its presence alone
    // doesn't make it a preferred target.
    const auto preferred = [this, pet = Unit()]() mutable {
        if (!pet) pet = AddMonster(3, Pet);
        SchoolAIController::Units targets;
        monster->Controller.As<SchoolAIController>()->FindPriorityAttackObject(targets);
        return static_cast<float>(targets.size());
    };
    // Makes a measurement for one animator flag. The small controller declares the three flags
    // that the attributes set, and it is put in before the buff arrives. The name check keeps
    // later calls from replacing it, which would start the flags afresh and lose what the buff has
    // set.
    const auto flag = [this](const char* name) {
        return [this, name] {
            const auto animator = monster->Controller->baseCharacter()->animator();
            if (animator->Controller()->Name() != "flags")
                animator->SetController(Engine::AnimatorController::Read(
                    R"({"parameters": {"AnimatorMagicVal1": false, "AnimatorMagicVal2": false, "AnimatorMagicVal3": false},
                        "layers": [{"name": "Base", "start": "a", "states": [{"name": "a"}]}]})",
                    "flags"));
            return static_cast<float>(animator->Bool(name));
        };
    };
    Check(
        {
            {R"("ChangePriorityAttackCamp": [3, 0])", monster, preferred, 0, 1},
            {R"("AnimatorMagicVal1": [1])", monster, flag("AnimatorMagicVal1"), 0, 1},
            {R"("AnimatorMagicVal2": [1])", monster, flag("AnimatorMagicVal2"), 0, 1},
            {R"("AnimatorMagicVal3": [1])", monster, flag("AnimatorMagicVal3"), 0, 1},
            {R"("SubAutoSkillCD": [)" + std::to_string(automatic) + ", 40]", girl, autoCooldown, 5, 3},
            {R"("MinusTacticalSkillCD": [500, 20])", girl, tacticalCooldown, 10, 4},
            {R"("ChangeSkillEnergeRate": [1, 1000])", girl, energyGain, 4, 8},
            {R"("AddDropHpRate": [10000])", girl, healthDrops, 0, 3},
            {R"("killMonsterRanSr": [1000000])", girl, healthDrops, 0, 3},
            {R"("dropHpPro": [1000000])", girl, healthDrops, 0, 3},
            {R"("ChangeMaterial": [1])", monster, soaked, 0, 1},
            {R"("ChangeAmientEmissive": [1, 255, 0, 0, 255, 0])", monster, glow, 0, 1},
            {R"("addBreakRate": [500])", girl, breakLoss, 50, 75},
            {R"("AmmoPackageRate": [500])", girl, energyPack, 30, 45},
            {R"("AddSingleShieldMax": [50])", girl, capacity, 0, 50},
        },
        GaugeMonster);
}

// Here the attributes sit on weapons as passive skills, so a change of weapon takes the place of
// adding and removing a buff.
TEST_F(EffectTest, AWeaponsOwnAttributesChangeIt) {
    constexpr int Rifle = 2;
    constexpr int Melee = static_cast<int>(emWeaponControllerType::MeleeStyle);
    using Measure = float (*)(WeaponItem& weapon);

    // Measure is a plain function pointer, so these lambdas can't capture the fixture and reach
    // the girl and her team through static calls instead. The cap of 9 stands for a storage time
    // of 9 seconds or more; with the attribute, 40 ticks are 2 seconds and the rate of 500 halves
    // them to 1.
    const struct {
        const char* attributes;
        Measure measure;
        float without;
        float with;
    } effects[] = {
        {R"("Weapon_SetStorageTime": [40], "Weapon_MinusStorageRate": [500])",
         [](WeaponItem& weapon) { return std::min(weapon.StorageTime(), 9.0f); }, 9, 1},
        {R"("AddBulletLimitNum": [1001, 2])", [](WeaponItem& weapon) { return float(weapon.bulletLimitNum); }, 0, 2},
        {R"("Weapon_AddMaxAmmo": [500])", [](WeaponItem&) { return float(Girl()->GetMaxAmmo()); }, 30, 45},
        {R"("Weapon_MinusPrepareTime": [500])", [](WeaponItem& weapon) { return weapon.AttackPrepareTime; }, 2, 1},
        {R"("Weapon_AddMeleeSpeed": [1000])", [](WeaponItem&) { return Girl()->CurrentWeapon()->BetweenFireTime(); },
         0.2f, 0.1f},
        {R"("Weapon_AddAmmoByMove": [200, 3])",
         [](WeaponItem& weapon) {
             // Starts low so that the magazine of 30 has room for what walking adds. The 100
             // frames of movement bring five portions of 3, so 5 becomes 20.
             weapon.CurrentAmmo = 5;
             for (int frame = 0; frame < 100; ++frame) {
                 Fight::GetLocalTeam()->SetMoveDirection(Engine::Vec3::Right);
                 Testing::StepFrames();
             }
             // She has to stand still again, or the walk would go on into the next measurement.
             Fight::GetLocalTeam()->SetMoveDirection({});
             return float(weapon.CurrentAmmo);
         },
         5, 20},
        {R"("Weapon_AddAtkValue": [7])", [](WeaponItem& weapon) { return float(weapon.baseAddAtk); }, 0, 7},
        {R"("Weapon_AddHpValue": [7])", [](WeaponItem& weapon) { return float(weapon.baseAddHp); }, 0, 7},
        {R"("Weapon_AddHpRate": [500])", [](WeaponItem& weapon) { return weapon.addHpRate; }, 1, 1.5f},
    };

    // Numbers the rows in the order in which they are added; measure finds a weapon again as 90
    // plus its place in that order.
    int particular = 90;
    const auto addWeapon = [&](int passive) {
        AddRow("Item/Weapon.txt", {{"Genre", "2"},
                                   {"Detail", std::to_string(Rifle)},
                                   {"Particular", std::to_string(particular++)},
                                   {"Level", "1"},
                                   {"Rarity", "2"},
                                   {"SKills", "1001"},
                                   {"PassiveSkill1", std::to_string(passive)},
                                   {"SocketModel1", "102"},
                                   {"MoveSpeedPer", "100"},
                                   {"MaxAmmo", "30"},
                                   {"AttackPrepareTime", "40"},
                                   {"TimeBetweenShots", "40"},
                                   {"WeaponControllerType", std::to_string(Melee)}});
    };
    // Weapon 0 carries just the mark and serves as the one without an effect, so it has to be
    // added first. Effect i then gets weapon i + 1.
    addWeapon(mark);
    for (const auto& effect : effects) addWeapon(AddBuff(effect.attributes));
    const int ofThisWeapon = AddBuff(R"("AtkAddVal": [1], "EndOnChangeWeapon": [1])");
    StartDuel();
    girl->AddSkillState(ofThisWeapon, 1, girl.get());
    // Without this check the last line of the test would also pass if the buff had never taken
    // hold.
    EXPECT_TRUE(girl->HasBuff(ofThisWeapon));

    // Puts a fresh item into her hands before reading, since some measurements ask the girl and
    // not the item. The short wait lets the change take effect.
    const auto measure = [&](int weapon, Measure read) {
        const auto item = ItemMgr::CreateItemAs<WeaponItem>(2, Rifle, 90 + weapon, 1);
        Girl()->fightingData->ChangeWeapon(item);
        StepSeconds(0.2);
        return read(*item);
    };
    // Going back to weapon 0 before each effect also shows that nothing of the previous weapon's
    // passive has stayed on her.
    for (int i = 0; i < static_cast<int>(std::size(effects)); ++i) {
        EXPECT_NEAR(measure(0, effects[i].measure), effects[i].without, 0.01f) << "without " << effects[i].attributes;
        EXPECT_NEAR(measure(i + 1, effects[i].measure), effects[i].with, 0.01f) << "with " << effects[i].attributes;
    }
    // The weapon has changed many times by now, and the first change should have ended this buff.
    EXPECT_FALSE(girl->HasBuff(ofThisWeapon));
}

// What is measured before a skill lands, after that, and once its state and the immunity to it have ended.
TEST_F(EffectTest, StatesHinderAUnitUntilTheyEnd) {
    const auto damage = [this] { return Damage(); };
    // Blind turns 20 hits into exactly 7. The tolerance is too small for any other count, so the
    // misses have to fall the same way in each run, and new casts earlier in the test may change
    // the number.
    const auto hitsOf20 = [this] {
        int hits = 0;
        for (int cast = 0; cast < 20; ++cast) hits += Damage() > 0;
        return static_cast<float>(hits);
    };
    const auto speed = [this] { return monster->MoveSpeed(); };
    const auto healed = [this] { return Healed([this] { girl->CastDamageSkill(heal, 1, girl.get()); }); };
    const auto cost = [] { return Girl()->GetSkillCostAmmo(Girl()->CurrWeapon()->MainSkill(), /*level=*/1); };
    // One second of fire fits into the two seconds that a state lasts; a longer one could see it
    // end and count shots fired afterwards.
    const auto shoots = [this] {
        Girl()->CurrWeapon()->ResetCurrAmmo();
        squad->SetAttackStart(Engine::Vec3::Forward);
        StepSeconds(1);
        squad->SetAttackEnd({});
        return static_cast<float>(Girl()->GetMaxAmmo() > Girl()->GetCurrentAmmo());
    };
    // In this table the text is the name of a state, not JSON; it becomes an attribute when the
    // skills are made below.
    const Effect effects[] = {
        {"Paralysis", monster, speed, 2, 0},    {"Lock", monster, speed, 2, 0},
        {"Stun", monster, speed, 2, 0},         {"Slow", monster, speed, 2, 1},
        {"Blind", girl, hitsOf20, 20, 7},       {"Weak", girl, damage, 400, 280},
        {"Fragile", monster, damage, 400, 500}, {"ForbiddenHP", girl, healed, 100, 0},
        {"ForbiddenSkill", girl, shoots, 1, 0}, {"ForbiddenWeapon", girl, shoots, 1, 0},
        {"Overload", girl, cost, 1, 3},
    };
    std::vector<int> skills;
    // 1000 makes the state certain to take hold and 40 ticks keep it for two seconds.
    for (const Effect& effect : effects)
        skills.push_back(AddSkill("\"" + effect.attributes + "\": [1000, 40]", {{"Relation", ""}}));
    StartDuel();

    for (std::size_t i = 0; i < std::size(effects); ++i) {
        const auto& [state, holder, measure, without, with] = effects[i];
        // The opponent of the holder casts the skill in the next step, because these states come
        // from being hit.
        EXPECT_NEAR(measure(), without, 0.01f) << "without " << state;
        (holder == girl ? monster : girl)->CastDamageSkill(skills[i], 1, holder.get());
        EXPECT_NEAR(measure(), with, 0.01f) << "with " << state;
        // Five seconds outlast the state and the immunity that follows it, so the last check sees
        // the unit free.
        StepSeconds(5);
        EXPECT_NEAR(measure(), without, 0.01f) << "after " << state;
    }
}

TEST_F(EffectTest, SkillsGiveWhatTheyPromiseWhenTheyLand) {
    const auto shield = [this] { return std::round(squad->currShield() / 50) * 50; }; // it recovers meanwhile
    const auto energy = [this] { return static_cast<float>(squad->CurEnergy); };
    const auto ammo = [] { return static_cast<float>(Girl()->GetCurrentAmmo()); };
    const auto gauge = [this] { return monster->breakState->currBreak; };
    const auto cooldown = [this] { return std::round(Girl()->GetCurrCD(girl->tacticalSkill1Id)); };
    const auto health = [this] { return static_cast<float>(girl->currHitPoint()); };

    // A row gives the change that one cast makes, read after the given seconds. The damage over
    // time lasts 30 ticks, which holds one beat at tick 20, so 1.2 seconds is late enough to see
    // its 100. Bleeding and Emp take it from the shield, Pollute from the hit points; the rows
    // with 0 show that the other value stays untouched. AddAmmo with 500 gives half of the
    // magazine of 30, and ReduceSkillCD takes 40 ticks, or two seconds.
    const struct {
        const char* attributes;
        const Unit& target;
        std::function<float()> measure;
        float change;
        float seconds;
    } gifts[] = {
        {R"("AddShield": [50])", girl, shield, 50, 0},
        {R"("AddSkillEnergy": [7, 0])", girl, energy, 7, 0},
        {R"("AddAmmo": [5, 0])", girl, ammo, 5, 0},
        {R"("AddAmmo": [0, 500])", girl, ammo, 15, 0},
        {R"("ReduceSkillCD": [0, 40, 0])", girl, cooldown, -2, 0},
        {R"("RecoverBreak": [500])", monster, gauge, 50, 0},
        {R"("DOT_Bleeding": [1000, 30, 1000])", girl, shield, -100, 1.2f},
        {R"("DOT_Emp": [1000, 30, 1000])", girl, shield, -100, 1.2f},
        {R"("DOT_Emp": [1000, 30, 1000])", girl, health, 0, 1.2f},
        {R"("DOT_Pollute": [1000, 30, 1000])", girl, health, -100, 1.2f},
        {R"("DOT_Pollute": [1000, 30, 1000])", girl, shield, 0, 1.2f},
    };

    std::vector<int> skills;
    for (const auto& gift : gifts) skills.push_back(AddSkill(gift.attributes, {{"Relation", ""}}));
    StartDuel(GaugeMonster);
    // Starts the gauge low so that the 50 from RecoverBreak fit in whole.
    monster->breakState->currBreak = 20;

    // Sets her values anew for each gift, at levels from which they can move either way: half a
    // shield can lose or gain 100, and 5 rounds leave room for 15 more.
    for (std::size_t i = 0; i < std::size(gifts); ++i) {
        const auto& [attributes, target, measure, change, seconds] = gifts[i];
        girl->SetCurrHitPoint(1000);
        SetShield(1000);
        squad->SetCurrShield(500);
        squad->CurEnergy = 10;
        Girl()->CurrWeapon()->CurrentAmmo = 5;
        Girl()->ClearCD();
        // Starts a cooldown for ReduceSkillCD to shorten. It has to follow ClearCD, which would
        // wipe it out.
        Girl()->RecordSkillUseCount(girl->tacticalSkill1Id, 10);
        StepSeconds(0.1);

        const float before = measure();
        (target == girl ? monster : girl)->CastDamageSkill(skills[i], 1, target.get());
        StepSeconds(seconds);
        EXPECT_NEAR(measure() - before, change, 0.5f) << attributes;
        // Lets damage over time run out before the next gift: of its 1.5 seconds 0.3 are left at
        // this point.
        StepSeconds(2);
    }
}
