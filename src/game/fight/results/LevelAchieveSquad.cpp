// What LevelAchieve tells about the local squad and the hostages.
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/level/Fight.h"
#include "game/fight/results/LevelAchieve.h"
#include "game/fight/results/LevelCounters.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/screen/UI_FightProxy.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/items/kinds/WeaponItem.h"

namespace Game {
namespace {
// Both references hold for the length of one visit, so a visitor must copy what it wants to keep.
struct SquadGirl {
    const PlayerFightingData& data;
    const DamageCompent& unit;
};

// Visits the squad's girls but the assist girl. Without a squad it takes the local one.
template <class Visit>
void ForEachGirl(Visit visit, const TeamFighting* team = nullptr) {
    if (!team) team = Fight::GetLocalTeam().get();
    // Without any squad nothing is visited. Sums are then 0 and Any is false, which makes the "all
    // girls" questions below true.
    if (!team) return;

    for (const auto& member : team->members) {
        // Empty slots and members without a controller are passed over too, so GetGirlNum can be
        // less than the number of members.
        if (!member || !member->data || member->data->IsAssist || !member->playerController) continue;
        if (const auto unit = member->playerController->DamageCom()) visit(SquadGirl{*member->data, *unit});
    }
}

// The value is added to an int, so a test that returns bool counts the girls that pass it.
template <class Value>
int Sum(Value value, const TeamFighting* team = nullptr) {
    int sum = 0;
    ForEachGirl([&](const SquadGirl& girl) { sum += value(girl); }, team);
    return sum;
}

// Visits the whole squad even after a match. The test must not return negative numbers, since they
// could cancel a match.
template <class Test>
bool Any(Test test, const TeamFighting* team = nullptr) {
    return Sum(test, team) > 0;
}

// A girl without a weapon carries no type at all, so one such girl makes IsAllHaveWeapon false.
bool Carries(const SquadGirl& girl, int weaponType) {
    return girl.data.Weapon && static_cast<int>(girl.data.Weapon->WeaponType()) == weaponType;
}

bool HasAttribute(const SquadGirl& girl, int attribute) {
    return static_cast<int>(girl.unit.myAttributeType) == attribute;
}

bool IsLivingPet(const SquadGirl& girl) { return girl.data.IsPet && girl.unit.IsAlive(); }

// The first series of cards is two suits, told apart by their rarity.
bool WearsSuit(const CharacterCard& card, int suit) {
    // With P() 4 a card fits suit 4, whatever L() is. With P() 1 it fits suit 0 if L() is 1 and
    // suit 1 if L() is 3; any other L() fits neither.
    if (card.P() != 1) return static_cast<int>(card.P()) == suit;
    return (suit == 0 && card.L() == 1) || (suit == 1 && card.L() == 3);
}

// Builds a new list on each call, in the order of ComList, so its front is the first hostage still
// alive.
DamageComs LivingHostages() {
    DamageComs hostages;
    for (const auto& unit : DamageCompentList::Instance().ComList)
        if (unit->CharacterCamp == ECharacterCamp::ECP_Hostage && unit->IsAlive()) hostages.push_back(unit);
    return hostages;
}
} // namespace

std::shared_ptr<TeamFighting> LevelAchieve::GetLocalTeam() { return Fight::GetLocalTeam(); }

// The shield figures come from the squad that the HUD shows, not from ForEachGirl.
int LevelAchieve::GetTeamMaxShield() {
    const auto squad = UI_FightProxy::GetUILocalTeam();
    return squad ? squad->maxShield : 0;
}

int LevelAchieve::GetTeamCurrShield() {
    const auto squad = UI_FightProxy::GetUILocalTeam();
    return squad ? static_cast<int>(squad->currShield()) : 0;
}

// The value can only fall, and healing does not raise it again. Without a squad it stays as it
// was.
void LevelAchieve::LowestHp() {
    float& lowest = LevelCounters::running.lowestGirlHealth;
    ForEachGirl([&](const SquadGirl& girl) { lowest = std::min(lowest, girl.unit.currHpRateF()); });
}

// Makes no test for life, so the maximum of a dead girl still counts.
int LevelAchieve::MaxHp() {
    return Sum([](const SquadGirl& girl) { return girl.unit.MaxHitPoint(); });
}

int LevelAchieve::CurrHp() {
    return Sum([](const SquadGirl& girl) { return girl.unit.currHitPoint(); });
}

int LevelAchieve::GetGirlNum() {
    return Sum([](const SquadGirl&) { return 1; });
}

int LevelAchieve::AliveGirl() {
    return Sum([](const SquadGirl& girl) { return girl.unit.IsAlive(); });
}

bool LevelAchieve::AlivePet() { return Any(IsLivingPet); }

// Stays 0 without a living pet. With several, the last one visited decides.
float LevelAchieve::PetHPRate() {
    int rate = 0;
    ForEachGirl([&](const SquadGirl& girl) {
        if (IsLivingPet(girl)) rate = girl.unit.currHpRate();
    });
    return static_cast<float>(rate);
}

// Asks whether no girl lacks the weapon, which also holds for an empty squad.
bool LevelAchieve::IsAllHaveWeapon(int WeaponType) {
    return !Any([&](const SquadGirl& girl) { return !Carries(girl, WeaponType); });
}

bool LevelAchieve::IsHaveWeapon(int WeaponType) {
    return Any([&](const SquadGirl& girl) { return Carries(girl, WeaponType); });
}

// A weapon of the given type does not count, even if it has attacked.
bool LevelAchieve::WeaponEverFire(int WeaponType) {
    return Any([&](const SquadGirl& girl) {
        return girl.data.Weapon && girl.data.Weapon->everAttack && !Carries(girl, WeaponType);
    });
}

bool LevelAchieve::AllIsAttributeType(int AttributeType, TeamFighting* team) {
    return !Any([&](const SquadGirl& girl) { return !HasAttribute(girl, AttributeType); }, team);
}

bool LevelAchieve::IsAttributeType(int AttributeType, TeamFighting* team) {
    return Any([&](const SquadGirl& girl) { return HasAttribute(girl, AttributeType); }, team);
}

// A girl without a main card is ignored here, whereas a girl without a weapon fails
// IsAllHaveWeapon.
bool LevelAchieve::AllIsProType(int proType) {
    return !Any([&](const SquadGirl& girl) { return girl.data.mainCard && girl.data.mainCard->RoleType() != proType; });
}

bool LevelAchieve::IsProType(int proType) {
    return Any([&](const SquadGirl& girl) { return girl.data.mainCard && girl.data.mainCard->RoleType() == proType; });
}

// With `num` at 0 or below this holds for any squad.
bool LevelAchieve::CheckGirlSuit(int num, int type) {
    return Sum([&](const SquadGirl& girl) { return girl.data.mainCard && WearsSuit(*girl.data.mainCard, type); }) >=
           num;
}

int LevelAchieve::GetHostage() { return static_cast<int>(LivingHostages().size()); }

std::uint32_t LevelAchieve::GetHostageLeftHP() {
    std::uint32_t sum = 0;
    for (const auto& hostage : LivingHostages()) sum += static_cast<std::uint32_t>(hostage->currHitPoint());
    return sum;
}

float LevelAchieve::GetHostageHpper() {
    if (const DamageComs living = LivingHostages(); !living.empty())
        return static_cast<float>(living.front()->currHpRate());
    // No hostage is alive here. The total of hit points tells whether there have been any: above 0
    // they have died, at 0 the level had none.
    return GetHostageTotalHp() > 0 ? 0 : 1000;
}
} // namespace Game
