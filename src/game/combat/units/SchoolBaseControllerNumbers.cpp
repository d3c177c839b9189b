// What the controller reads from its combat component, and what equipment writes into it.
#include "game/combat/casts/AutoCast.h"
#include "game/combat/casts/SkillEnergyInfo.h"
#include "game/combat/damage/BreakState.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/skills/SchoolTools.h"
#include "game/combat/units/SchoolBaseController.h"
#include "game/online/FightConfig.h"

using namespace Engine;
using namespace Game;

namespace {
// Null when there is no component or when it has no gauge, so the getters below need a single
// check. The component still owns the result.
const BreakState* GaugeOf(const std::shared_ptr<DamageCompent>& com) { return com ? com->breakState.get() : nullptr; }

// Floats get two decimals, and each element of a list a blank behind it.
std::string FieldText(const Type& type, const void* address) {
    // Type descriptions are compared by address, so this catches plain floats before the general
    // case formats them.
    if (&type == &TypeOf<float>()) return Text::Format("{0:0.00}", *static_cast<const float*>(address));
    if (!type.list) return Value::Copy(type, address).Text();

    std::string text;
    // Calls itself for the elements, so floats in a list are rounded too: 1 and 2.5 become "1.00
    // 2.50 ". The cast is needed because `at` takes a mutable address; the element is only read.
    for (std::size_t i = 0; i < type.list->size(address); ++i)
        text += FieldText(type.list->element(), type.list->at(const_cast<void*>(address), i)) + ' ';
    return text;
}
} // namespace

// Being alive implies having a component, which the equipment methods below rely on when they use
// damageCom unchecked.
bool SchoolBaseController::IsAlive() const { return damageCom && damageCom->IsAlive(); }

// A unit without a component counts as destructible, although it is not alive either.
bool SchoolBaseController::IsDestructible() const { return !damageCom || damageCom->IsDestructible(); }

ECharacterCamp SchoolBaseController::CharacterCamp() const {
    return damageCom ? damageCom->CharacterCamp : ECharacterCamp::ECP_Neutrally;
}

void SchoolBaseController::SetCharacterCamp(ECharacterCamp camp) {
    // Without a component the camp is dropped, and CharacterCamp goes on answering neutral.
    if (damageCom) damageCom->CharacterCamp = camp;
}

int SchoolBaseController::MaxHitPoint() const { return damageCom ? damageCom->MaxHitPoint() : 0; }

int SchoolBaseController::CurrHitPoint() const { return damageCom ? damageCom->currHitPoint() : 0; }

int SchoolBaseController::BaseHitPoint() const { return damageCom ? damageCom->BaseHitPoint : 0; }

int SchoolBaseController::AddUltHitPoint() const { return damageCom ? damageCom->AddUltHitPoint : 0; }

float SchoolBaseController::HitPointRate() const { return damageCom ? damageCom->HitPointRate : 0; }

int SchoolBaseController::CurrHpRate() const { return damageCom ? damageCom->currHpRate() : 0; }

// Returns a share from 0 to 1, not a percentage: 150 of 200 gives 0.75.
float SchoolBaseController::GetHealthPercent() const {
    const int maximum = MaxHitPoint();
    // Besides a division by zero, this covers a missing component, whose maximum reads as 0, so
    // the next line may use damageCom.
    if (maximum == 0) return 0;

    // An online client shows the value the server has reported and not its own.
    const int current = Online::FightConfig::IsOnlineClient() ? damageCom->ServerHitPoint : CurrHitPoint();
    return Clamp01(static_cast<float>(current) / static_cast<float>(maximum));
}

float SchoolBaseController::MoveSpeed() const { return damageCom ? damageCom->MoveSpeed() : 0; }

// The answer without a component is -1, because 0 could be a real time.
float SchoolBaseController::BeginFireTime() const { return damageCom ? damageCom->beginFireTime : -1; }

void SchoolBaseController::SetBeginFireTime(float time) {
    if (damageCom) damageCom->beginFireTime = time;
}

void SchoolBaseController::SetStandTime(float seconds) {
    if (damageCom) damageCom->standTime = seconds;
}

EPawnMeshMaterialType SchoolBaseController::PawnMeshMaterialType() const {
    return damageCom ? damageCom->MeshMaterialType : EPawnMeshMaterialType::EPMMT_EARTH;
}

EPawnMeshMaterialType SchoolBaseController::WeaponShieldMeshMaterialType() const {
    // A unit without a weapon shield reports the same material as one without a component.
    if (!damageCom || !damageCom->weaponShieldInfo) return EPawnMeshMaterialType::EPMMT_EARTH;
    return damageCom->weaponShieldInfo->MeshType;
}

std::uint32_t SchoolBaseController::CurrWeaponGuid() const { return damageCom ? damageCom->currWeaponGuid : 0; }

emWeaponType SchoolBaseController::CurrWeaponType() const {
    return damageCom ? damageCom->currWeaponType : emWeaponType::Null;
}

int SchoolBaseController::CurrWeaponAllDamage() const { return damageCom ? damageCom->nAllWeaponDamage : 0; }

int SchoolBaseController::CurrAtkAddVal() const { return damageCom ? damageCom->AtkAddVal : 0; }

int SchoolBaseController::DefenceValue() const { return damageCom ? damageCom->DefenceValue : 0; }

int SchoolBaseController::StrengthLevel() const { return damageCom ? damageCom->strengthLevel : 0; }

// The stored value is a bonus on top of 1. Without a component the result is 1 and not 0, so it
// stays neutral as a factor.
float SchoolBaseController::AtkSpeedRate() const {
    return damageCom ? 1 + SchoolTools::Int2Rate(damageCom->AtkAddSpeedRate) : 1;
}

float SchoolBaseController::AmmoPackageRate() const { return damageCom ? damageCom->AmmoPackageRate : 0; }

float SchoolBaseController::HpPackageRate() const { return damageCom ? damageCom->HpPackageRate : 0; }

float SchoolBaseController::DropHpPro() const { return damageCom ? damageCom->dropHpPro : 0; }

bool SchoolBaseController::IsSpiritLink() const { return damageCom && damageCom->SpiritLinkSkillId > 0; }

// Unlike most getters here, the fallback is true: without a component there is nothing that a
// taunt could steer.
bool SchoolBaseController::IgnoreTaunt() const { return !damageCom || damageCom->bIgnoreTaunt; }

bool SchoolBaseController::bUnlimitAmmo() const { return damageCom && damageCom->bUnlimitAmmo; }

// The fallback is true here as well, so a unit without a component cannot evade.
bool SchoolBaseController::NoEvade() const { return !damageCom || damageCom->NoEvade; }

float SchoolBaseController::EvadeRecoverRate() const { return damageCom ? damageCom->evadeRecoverRate : 0; }

float SchoolBaseController::currBreak() const { return GaugeOf(damageCom) ? damageCom->breakState->currBreak : 0; }

float SchoolBaseController::maxBreak() const {
    return GaugeOf(damageCom) ? static_cast<float>(damageCom->breakState->maxBreak) : 0;
}

float SchoolBaseController::addBreakRate() const {
    return GaugeOf(damageCom) ? damageCom->breakState->addBreakRate() : 0;
}

bool SchoolBaseController::isBreak() const { return GaugeOf(damageCom) && damageCom->breakState->isBreakPause; }

// The reduction holds while something is left in the gauge and ends when it reaches 0. A unit
// without a gauge gets none.
float SchoolBaseController::GetBreakDamageReduce() const { return currBreak() > 0 ? BreakState::DamageReduce : 0; }

float SchoolBaseController::GetSkillEnergyRate() const {
    return damageCom && damageCom->skillEnergyInfo ? damageCom->skillEnergyInfo->EnergePre() : 0;
}

void SchoolBaseController::UseSkillEnergy(int energy) {
    if (damageCom && damageCom->skillEnergyInfo) damageCom->skillEnergyInfo->UseCharge(energy);
}

// The pointer is borrowed from the list and does not keep the girl alive, so use it at once.
// Callers must expect null.
DamageCompent* SchoolBaseController::GirlAt(int index) const { return damageComs.Get(index).get(); }

// Not the opposite of AliveGirl: for an index without a girl, both are false.
bool SchoolBaseController::CheckGirlDead(int index) const {
    const DamageCompent* girl = GirlAt(index);
    return girl && girl->IsDead();
}

bool SchoolBaseController::AliveGirl(int index) const { return GetCurrHp(index) > 0; }

int SchoolBaseController::GetMaxHp(int index) const {
    const DamageCompent* girl = GirlAt(index);
    return girl ? girl->MaxHitPoint() : 0;
}

int SchoolBaseController::GetCurrHp(int index) const {
    const DamageCompent* girl = GirlAt(index);
    return girl ? girl->currHitPoint() : 0;
}

float SchoolBaseController::GetGirlHpPer(int index) const {
    const DamageCompent* girl = GirlAt(index);
    // A dead girl reads as 0, whatever rate her component would still report.
    return girl && girl->IsAlive() ? girl->currHpRateF() : 0;
}

// A dead girl's bar reads as empty, even if her component still holds energy.
float SchoolBaseController::GetGirlSkillEnergyPer(int index) const {
    DamageCompent* girl = GirlAt(index);
    return girl && girl->IsAlive() ? girl->GetSkillEnergyPre() : 0;
}

std::vector<KUIBuffNode> SchoolBaseController::GetBuffLst() const {
    return damageCom ? damageCom->GetBuffLst() : std::vector<KUIBuffNode>();
}

// Maps the enchantment's id to its level as text, so level 3 of enchantment 7 gives the entry 7
// with "Lv.3".
std::map<int, std::string> SchoolBaseController::GetUIEnchantLst() const {
    if (!damageCom) return {};

    std::map<int, std::string> texts;
    for (const auto& [enchantId, level] : damageCom->SkillEnchants) texts[enchantId] = Text::Format("Lv.{0}", level);
    return texts;
}

std::vector<std::string> SchoolBaseController::GetUIAutoSkillLst() const {
    if (!damageCom) return {};

    std::vector<std::string> lines;
    // One line per skill, grouped by the kind that triggers it: skill 12 at level 1 begins with
    // "12 Lv.1 trigger", followed by the kind.
    for (const auto& [kind, skills] : damageCom->GetAutoCastList())
        for (const auto& skill : skills->lstSkills)
            lines.push_back(Text::Format("{0} Lv.{1} trigger {2}", skill->AutoSkillId, skill->AutoSkillLevel, kind));
    return lines;
}

std::string SchoolBaseController::GetSpstUiInfo(int stateIndex) const {
    // Has the same form as the real answer, two numbers with three blanks between them, so a
    // reader can split both alike.
    if (!damageCom) return "0   0";
    return Text::Format("{0}   {1}", damageCom->GetSpstTime(stateIndex), damageCom->GetLastSpstTotalTime(stateIndex));
}

// Looks the field up by its name at run time, so renaming a field of DamageCompent changes what
// callers get. "Err" stands for an unknown name and for a missing component alike.
std::string SchoolBaseController::GetDamageFieldInfo(std::string_view fieldName) const {
    const Type& type = TypeOf<DamageCompent>();
    const Field* field = damageCom ? type.FindField(fieldName) : nullptr;
    if (!field) return "Err";
    // The field may be declared in a base class. The component's address is therefore converted to
    // that class first, because the field's position is counted from there.
    return FieldText(field->type(), field->At(type.As(damageCom.get(), *field->owner)));
}

// To take a weapon off, callers pass both numbers negated, since they are added either way.
void SchoolBaseController::UseWeaponCritInfo(int critRate, float critDamage, bool takeOff) {
    if (!damageCom) return;

    // A weapon's factor counts by what it exceeds 1.
    damageCom->critRate += critRate;
    // A factor of 1.5 adds 0.5 when put on. Taken off it arrives as -1.5, and adding 1 gives -0.5,
    // which cancels it.
    damageCom->critDamageRate += takeOff ? critDamage + 1 : critDamage - 1;
    damageCom->critDamageRate = std::max(damageCom->critDamageRate, 0.0f);
}

void SchoolBaseController::SetWeaponInfo(float power, emWeaponType weaponType, std::uint32_t weaponGuid) {
    // Holds the component for the whole call, even if the check at the end makes the unit let go
    // of it.
    const auto com = damageCom;
    if (!com) return;

    com->currWeaponPower = power;
    com->currWeaponType = weaponType;
    com->currWeaponGuid = weaponGuid;
    // Comes last, so that the states are checked against the new weapon and not the old one.
    com->CheckAllStateNode();
}

void SchoolBaseController::SetMoveSpeedPercent(int percent, bool isFire) {
    if (!damageCom) return;

    // Replaces the earlier rate instead of adding to it: 80 gives 0.8, and while firing that is
    // multiplied by the weapon's firing factor.
    damageCom->wpnSeepRate = static_cast<float>(percent) * 0.01f;
    if (isFire) damageCom->wpnSeepRate *= damageCom->wpnFireSeepR;
}

void SchoolBaseController::AddWeaponAttribute(int skillId, int level) {
    if (IsAlive()) damageCom->AddWeaponAttribute(skillId, level, /*bWeaponOnly=*/true);
}

void SchoolBaseController::AddItemAttribute(int skillId, int level) {
    if (IsAlive()) damageCom->UseItemAttribute(skillId, level, /*IsEnd=*/false);
}

void SchoolBaseController::RemoveItemAttribute(int skillId, int level) {
    // Does nothing for a dead unit, just as adding does.
    if (IsAlive()) damageCom->UseItemAttribute(skillId, level, /*IsEnd=*/true);
}

void SchoolBaseController::AddSkillEnchant(int enchantId, int level) {
    if (IsAlive()) damageCom->AddSkillEnchant(enchantId, level);
}

void SchoolBaseController::RemoveSkillEnchant(int enchantId) {
    // IsAlive also stands in for the null check here.
    if (IsAlive()) damageCom->RemoveSkillEnchant(enchantId);
}
