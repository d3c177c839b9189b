// A girl's weapon and her place in the squad.
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerCharacter.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/weapons/SchoolWeaponBase.h"
#include "game/config/records/Skills.h"
#include "game/fight/level/Fight.h"
#include "game/fight/preload/AssetPreload.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/controls/FightSkillAim.h"
#include "game/hud/screen/UIFightInterface.h"
#include "game/items/formations/CardGroup.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/items/kinds/WeaponItem.h"

using namespace Engine;
using namespace Game;
using CheckType = CastLimit_TeamCheckType;

namespace {
// Entries of a team check at or below this are optional: 2 and -3 are required, -1000 is not.
// GetCheckTeamValue also returns it for an unknown type, which then matches no girl, since Meets
// compares only with values of zero or more.
constexpr int HighestOptionalValue = -1000;

// Returns true if a weapon's record begins with these codes and this level.
bool IsWeapon(const std::vector<std::uint32_t>& record, const std::array<int, 5>& wanted) {
    // The size is tested first, so the empty record of a girl without a weapon is simply no match.
    // Entries after the fifth, such as the breakthrough level, are ignored. std::cmp_equal
    // compares by value, so -1 never equals a large unsigned code.
    return record.size() >= wanted.size() &&
           std::equal(wanted.begin(), wanted.end(), record.begin(), [](int a, auto b) { return std::cmp_equal(a, b); });
}

int GetCheckTeamValue(CheckType type, const PlayerFightingData& girl) {
    switch (type) {
    case CheckType::Class:
        return girl.mainCard->RoleType();
    case CheckType::Attribute:
        return static_cast<int>(girl.attributeType);
    case CheckType::Weapon:
        return girl.mainCard->WeaponType();
    case CheckType::Girl:
        return girl.GirlID;
    }
    return HighestOptionalValue;
}

bool HasDeputyWith(CheckType type, const CardGroup& cards, int value) {
    switch (type) {
    case CheckType::Class:
        return cards.ProTypeIsInDeputyCards(value);
    case CheckType::Attribute:
        return cards.AttributeTypeIsInDeputyCards(static_cast<emAttributeType>(value));
    case CheckType::Weapon:
        return cards.WeaponTypeIsInDeputyCards(value);
    case CheckType::Girl:
        return cards.GirlIsInDeputyCards(value);
    }
    return false;
}

// A positive value must be the girl's own; a negative one may also come from her deputies. So 3
// needs a girl whose own value is 3, while -3 also accepts one who has a deputy with 3.
bool Meets(CheckType type, const PlayerFightingData& girl, int wanted) {
    const int own = GetCheckTeamValue(type, girl);
    if (wanted >= 1) return own == wanted;
    return own == -wanted || (girl.card && HasDeputyWith(type, *girl.card, -wanted));
}

// The leader's passive skill may summon a helper whenever a girl comes in.
void CastLeadersSummon(SchoolPlayerController& caster) {
    const auto team = Fight::GetLocalTeam();
    const auto leader = team && team->leader ? team->leader->data : nullptr;
    if (!leader || leader->PassiveSkillType != EPassiveSkillType::Summon || !leader->girlInfo) return;
    // The waiting time is kept with the leader, whichever girl comes in. It starts anew below only
    // if the cast succeeds, so after a failed cast the next change of girl can try again.
    if (leader->girlInfo->nextSkillTime > Time::Now()) return;

    const auto aim = FightSkillAim::GetCfg(leader->PassiveSkillId);
    if (aim && caster.StartTacticsSkill(leader->PassiveSkillId, leader->mainCard->PassiveSkillLevel, /*dir=*/{},
                                        aim->Radius(), aim, /*moveDir=*/{}, /*girlIndex=*/0))
        leader->girlInfo->nextSkillTime = Time::Now() + leader->girlInfo->maxSkillTime;
}
} // namespace

Ref<SchoolWeaponBase> SchoolPlayerController::CurrentWeapon() const {
    return character ? character->CurrentWeapon() : nullptr;
}

std::shared_ptr<WeaponItem> SchoolPlayerController::CurrWeapon() const {
    const auto weapon = CurrentWeapon();
    return weapon ? weapon->CurrWeapon() : nullptr;
}

std::string SchoolPlayerController::CurrWeaponPowerStr() const {
    const auto item = CurrWeapon();
    return item ? Text::Format("{0:0.###}", item->Power()) : "N";
}

// A result of -1 means that there is no weapon item, as distinct from 0 for an empty one.
int SchoolPlayerController::GetCurrentAmmo() const {
    const auto item = CurrWeapon();
    return item ? item->CurrentAmmo : -1;
}

int SchoolPlayerController::GetMaxAmmo() const {
    const auto item = CurrWeapon();
    return item ? item->MaxAmmo : -1;
}

void SchoolPlayerController::SetAmmoRate(int rate) {
    if (const auto item = CurrWeapon()) item->SetAmmoRate(rate);
}

void SchoolPlayerController::AddAmmo(float rate) {
    if (const auto item = CurrWeapon()) item->AddAmmo(rate);
}

void SchoolPlayerController::AddCurrWeaponAmmo(int count, float rate) {
    if (const auto item = CurrWeapon()) item->AddAmmo(count);
    AddAmmo(rate);
}

void SchoolPlayerController::SealWeaponSkill(int) {
    if (const auto item = CurrWeapon()) item->Seal(this);
}

void SchoolPlayerController::UnsealWeaponSkill() {
    if (const auto item = CurrWeapon()) item->Unseal(this);
}

void SchoolPlayerController::AddSkillEnergy(int energy, float rate) {
    if (DamageCom()) DamageCom()->AddSkillEnergy(energy, rate);
}

std::string SchoolPlayerController::CastSpecialSkillErrMsg() const {
    const auto weapon = CurrentWeapon();
    return weapon ? weapon->CastSpecialSkillErrMsg() : "No Weapon !!!";
}

void SchoolPlayerController::AnimatorEventCastSpecialSkill() {
    if (const auto weapon = CurrentWeapon()) weapon->CastSpecialSkill();
}

// Takes the weapon from her fighting data, not from her character's hands. The order of the
// entries is what IsWeapon relies on: four codes, then the level, then the breakthrough level.
std::vector<std::uint32_t> SchoolPlayerController::GetCurrentWeaponGDPL() const {
    const auto item = fightingData ? fightingData->Weapon : nullptr;
    if (!item) return {};

    const auto level = static_cast<std::uint32_t>(item->Level());
    const auto breakthrough = static_cast<std::uint32_t>(item->BreakthroughLevel());
    return {item->G(), item->D(), item->P(), item->L(), level, breakthrough};
}

bool SchoolPlayerController::CheckRepeatChangeWeapon(int genre, int detail, int particular, int grade,
                                                     int level) const {
    return IsWeapon(soonWeaponGDPL, {genre, detail, particular, grade, level});
}

bool SchoolPlayerController::ChangeHasWeapon(int genre, int detail, int particular, int grade, int level) const {
    return IsWeapon(GetCurrentWeaponGDPL(), {genre, detail, particular, grade, level});
}

// Strikes out the wanted values that the squad meets, girl by girl, and compares the number struck
// out with the number required. With {2, -3} both values are required, so both must go.
bool SchoolPlayerController::CheckTeamAtt(CheckType type, const std::vector<int>& checkVals) const {
    const auto required = std::ranges::count_if(checkVals, [](int value) { return value > HighestOptionalValue; });
    const auto team = Team();
    // Without a squad nothing can be met, so only a check without required values passes.
    if (!team) return required == 0;

    std::vector<int> open = checkVals;
    for (const Ref<TeamMember>& mate : team->members) {
        if (!mate || !mate->data || mate->data->IsAssist || !mate->data->mainCard) continue;

        // A girl can meet several negative values but only one that isn't negative. Given {-3, 2},
        // a girl of value 2 with a deputy of value 3 strikes out -3, goes on, strikes out 2 and is
        // done.
        for (auto wanted = open.begin(); wanted != open.end();) {
            if (!Meets(type, *mate->data, *wanted)) {
                ++wanted;
                continue;
            }
            // This must be read before the erase, which invalidates the iterator.
            const bool takesTheGirl = *wanted >= 0;
            wanted = open.erase(wanted);
            if (takesTheGirl) break;
        }
    }
    return std::ssize(checkVals) - std::ssize(open) >= required;
}

void SchoolPlayerController::CallFriend(int index, const std::shared_ptr<PlayerFightingData>& data) {
    RemoveControlStates();
    // ResetState shows the weapon again and may swap animators, so it has to come before the
    // weapon and the model are hidden below.
    ResetState();
    GirlTransformersOver();
    EndMoveController();

    character->PlayAnimation("stand");
    character->HidenWeapon(true, /*isKeepHide=*/true);
    if (const auto weapon = CurrentWeapon()) {
        weapon->SetEnabled(false);
        weapon->ShowTargetEffect(nullptr, nullptr, /*isShow=*/false);
    }
    character->Model()->SetActive(false);

    ChangeGirl(index);
    AssetPreload::OnChangeGirl(index);
    character->CallFirnd(index);
    // The radius comes from the current weapon's item, so this waits until the new girl has taken
    // over.
    UpdateAttackRadius(data);

    RefreshAllEffect();
    // Takes back the lasting hide from the start of the change.
    character->HidenWeapon(false);
    CastLeadersSummon(*this);
}
