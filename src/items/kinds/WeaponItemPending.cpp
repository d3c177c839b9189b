/*
 * Defines the members of WeaponItem. All but the constructor hand their name to NOT_BUILT; those
 * with a result then return the default of its type, and the others change nothing. No method
 * calls another, so firing, reloading, sealing and putting on are not linked here, and ammo and
 * seals stay as they were. Several methods come as overloads or near twins whose argument types
 * decide which one is called, so changing a signature can redirect a call without an error.
 */
#include "engine/NotBuilt.h"
#include "engine/reflect/Register.h"
#include "items/kinds/WeaponItem.h"

// The only parameter with a name, as it is the only one used: it goes on to the EquipItem base.
// The body sets nothing, so the weapon's own fields have just their default initialisers until
// something else fills them.
Game::WeaponItem::WeaponItem(std::shared_ptr<Game::ItemBaseInfo> i) : EquipItem(i) {}

auto Game::WeaponItem::Init(unsigned int, unsigned int, unsigned int, unsigned int) -> void { NOT_BUILT("Init"); }

auto Game::WeaponItem::RefreshLevelInfo() -> void { NOT_BUILT("RefreshLevelInfo"); }

auto Game::WeaponItem::UseEquipMagic(int, int, const std::map<int, int>&) -> void { NOT_BUILT("UseEquipMagic"); }

// Returned by value, so writing to the result does not alter the weapon.
auto Game::WeaponItem::GetLevelInfo() const -> Game::EquipLevelInfo {
    NOT_BUILT("GetLevelInfo");
    return {};
}

auto Game::WeaponItem::TemplateInfo() const -> std::shared_ptr<Game::WeaponItemBaseInfo> {
    NOT_BUILT("TemplateInfo");
    return {};
}

auto Game::WeaponItem::SetMoveSpeedPer(int) -> void { NOT_BUILT("SetMoveSpeedPer"); }

auto Game::WeaponItem::SetFireSpeedPer(int) -> void { NOT_BUILT("SetFireSpeedPer"); }

auto Game::WeaponItem::ItemBlueprint() const -> std::basic_string<char> {
    NOT_BUILT("ItemBlueprint");
    return {};
}

// 0.0f for every argument, while GetWeaponPowerStr returns an empty string and not "0", so the two
// can't be compared as text.
auto Game::WeaponItem::GetWeaponPower(int) const -> float {
    NOT_BUILT("GetWeaponPower");
    return {};
}

auto Game::WeaponItem::AttackDamage() const -> int {
    NOT_BUILT("AttackDamage");
    return {};
}

auto Game::WeaponItem::AddHp() const -> int {
    NOT_BUILT("AddHp");
    return {};
}

auto Game::WeaponItem::AddDef() const -> int {
    NOT_BUILT("AddDef");
    return {};
}

auto Game::WeaponItem::shield() const -> int {
    NOT_BUILT("shield");
    return {};
}

// An int, whereas CritDamage and BreakRate are float; dividing it by another int drops the
// fraction, so 5 / 100 is 0.
auto Game::WeaponItem::CritRate() const -> int {
    NOT_BUILT("CritRate");
    return {};
}

auto Game::WeaponItem::CritDamage() const -> float {
    NOT_BUILT("CritDamage");
    return {};
}

auto Game::WeaponItem::BreakRate() const -> float {
    NOT_BUILT("BreakRate");
    return {};
}

// 0.0f, so an interval taken as 1 / speed would be infinite in IEEE arithmetic, while ShotInterval
// itself returns 0.
auto Game::WeaponItem::ATKSpeed() const -> float {
    NOT_BUILT("ATKSpeed");
    return {};
}

auto Game::WeaponItem::ScatterBulletNum() const -> int {
    NOT_BUILT("ScatterBulletNum");
    return {};
}

auto Game::WeaponItem::RefreshParts() -> void { NOT_BUILT("RefreshParts"); }

auto Game::WeaponItem::InitAffixSkill() -> void { NOT_BUILT("InitAffixSkill"); }

// Independent of PartsRate, as are the three getters for parts that follow. Each returns 0.0f by
// itself.
auto Game::WeaponItem::GetPartsAttack() const -> float {
    NOT_BUILT("GetPartsAttack");
    return {};
}

auto Game::WeaponItem::GetPartsCritRate() const -> float {
    NOT_BUILT("GetPartsCritRate");
    return {};
}

auto Game::WeaponItem::GetPartsAttSpeed() const -> float {
    NOT_BUILT("GetPartsAttSpeed");
    return {};
}

auto Game::WeaponItem::GetPartsBreakRate() const -> float {
    NOT_BUILT("GetPartsBreakRate");
    return {};
}

auto Game::WeaponItem::CheckOriginalIn(unsigned int) const -> bool {
    NOT_BUILT("CheckOriginalIn");
    return {};
}

// Null for every type, which fits the false from CheckOriginalIn. Test the pointer before reading
// the part.
auto Game::WeaponItem::GetOriginalByType(int) const -> std::shared_ptr<Game::OriginalItem> {
    NOT_BUILT("GetOriginalByType");
    return {};
}

auto Game::WeaponItem::GetAffixPoint() const -> std::vector<std::vector<int>> {
    NOT_BUILT("GetAffixPoint");
    return {};
}

// The list has no fixed length in its type and is empty here, so check the size before reading a
// value by position.
auto Game::WeaponItem::GetPreviewInfo(const std::shared_ptr<Game::OriginalItem>&) -> std::vector<float> {
    NOT_BUILT("GetPreviewInfo");
    return {};
}

auto Game::WeaponItem::GetPreviewAffix(const std::shared_ptr<Game::OriginalItem>&) -> std::vector<std::vector<int>> {
    NOT_BUILT("GetPreviewAffix");
    return {};
}

auto Game::WeaponItem::GetPreviewSpSkill(const std::shared_ptr<Game::OriginalItem>&) -> std::vector<int> {
    NOT_BUILT("GetPreviewSpSkill");
    return {};
}

// Stores nothing: after SetEquipRune(1, 7), GetEquipRune(1) still returns 0.
auto Game::WeaponItem::SetEquipRune(int, unsigned int) -> void { NOT_BUILT("SetEquipRune"); }

auto Game::WeaponItem::GetEquipRune(int) -> unsigned int {
    NOT_BUILT("GetEquipRune");
    return {};
}

// The arguments arrive as one list of Engine::Value, so the compiler checks neither how many there
// are nor their kinds.
auto Game::WeaponItem::TestEquipRune(const std::vector<Engine::Value>&) -> void { NOT_BUILT("TestEquipRune"); }

// Takes the type as an argument, while WeaponTypeName takes none. The two don't call each other,
// so a change to one leaves the other as it was.
auto Game::WeaponItem::GetWeaponTypeName(emWeaponType) -> std::basic_string<char> {
    NOT_BUILT("GetWeaponTypeName");
    return {};
}

auto Game::WeaponItem::WeaponTypeName() const -> std::basic_string<char> {
    NOT_BUILT("WeaponTypeName");
    return {};
}

auto Game::WeaponItem::AttributeTypeName() const -> std::basic_string<char> {
    NOT_BUILT("AttributeTypeName");
    return {};
}

auto Game::WeaponItem::AttributeTypeIcon() const -> std::basic_string<char> {
    NOT_BUILT("AttributeTypeIcon");
    return {};
}

auto Game::WeaponItem::GetWeaponPowerStr(int) const -> std::basic_string<char> {
    NOT_BUILT("GetWeaponPowerStr");
    return {};
}

auto Game::WeaponItem::GetSkillDescription() -> std::vector<Game::SkillDesc> {
    NOT_BUILT("GetSkillDescription");
    return {};
}

// Three ints in a row: swapped arguments compile, so check the order at each call.
auto Game::WeaponItem::GetSkillDescriptionBySkill(int, int, int) const -> std::vector<Game::SkillDesc> {
    NOT_BUILT("GetSkillDescriptionBySkill");
    return {};
}

auto Game::WeaponItem::GetSkillDescriptionCreateWeapon(int, int) const -> std::vector<Game::SkillDesc> {
    NOT_BUILT("GetSkillDescriptionCreateWeapon");
    return {};
}

auto Game::WeaponItem::GetEquipAttribute() -> Game::EquipAttribute {
    NOT_BUILT("GetEquipAttribute");
    return {};
}

// False for every name, so a caller that splits attributes by this test puts all of them on the
// same side.
auto Game::WeaponItem::IsUISubAttribute(std::basic_string_view<char>) const -> bool {
    NOT_BUILT("IsUISubAttribute");
    return {};
}

auto Game::WeaponItem::OnPutOn(const Engine::Ref<SchoolBaseController>&, bool) -> void { NOT_BUILT("OnPutOn"); }

auto Game::WeaponItem::OnTakeOff(const Engine::Ref<SchoolBaseController>&) -> void { NOT_BUILT("OnTakeOff"); }

auto Game::WeaponItem::AddWeaponAttribute(const Engine::Ref<SchoolBaseController>&) -> void {
    NOT_BUILT("AddWeaponAttribute");
}

// Two bools stand side by side here, and OnTakeOffWeapon has just one. The compiler can't tell
// them apart if they are swapped.
auto Game::WeaponItem::OnPutOnWeapon(const Engine::Ref<SchoolBaseController>&, bool, bool) -> void {
    NOT_BUILT("OnPutOnWeapon");
}

auto Game::WeaponItem::OnTakeOffWeapon(const Engine::Ref<SchoolBaseController>&, bool) -> void {
    NOT_BUILT("OnTakeOffWeapon");
}

// Unseal is the counterpart. The battle test holds the pair to a count: after two Seals, one
// Unseal must leave the skill sealed and a second must free it.
auto Game::WeaponItem::Seal(const Engine::Ref<SchoolBaseController>&) -> void { NOT_BUILT("Seal"); }

auto Game::WeaponItem::Unseal(const Engine::Ref<SchoolBaseController>&) -> void { NOT_BUILT("Unseal"); }

// A negative name again: the false given here means sealed, for any skill id.
auto Game::WeaponItem::IsNotSealSkill(int) const -> bool {
    NOT_BUILT("IsNotSealSkill");
    return {};
}

auto Game::WeaponItem::ResetCurrAmmo() -> void { NOT_BUILT("ResetCurrAmmo"); }

auto Game::WeaponItem::SetAmmoRate(int) -> void { NOT_BUILT("SetAmmoRate"); }

// The argument type picks the overload: AddAmmo(1.0f) comes here and AddAmmo(1) goes to the int
// one. AddAmmo(1.0) doesn't compile, as a double converts equally well to both.
auto Game::WeaponItem::AddAmmo(float) -> void { NOT_BUILT("AddAmmo"); }

auto Game::WeaponItem::AddAmmo(int) -> void { NOT_BUILT("AddAmmo"); }

// Takes a float, so the cost may have a fraction; the battle test passes 1.2f and then 99, more
// than the magazine holds.
auto Game::WeaponItem::SubAmmo(float, const Engine::Ref<SchoolBaseController>&) -> void { NOT_BUILT("SubAmmo"); }

auto Game::WeaponItem::SetOverAmmo(const Engine::Ref<SchoolBaseController>&) -> void { NOT_BUILT("SetOverAmmo"); }

auto Game::WeaponItem::ChangeBullet(const Engine::Ref<SchoolBaseController>&) -> void { NOT_BUILT("ChangeBullet"); }

// False whatever the count is, so a caller that fires only on true never fires.
auto Game::WeaponItem::CheckHaveAmmo(const Engine::Ref<SchoolBaseController>&) const -> bool {
    NOT_BUILT("CheckHaveAmmo");
    return {};
}

// The battle test halves this to get its time step. At 0 the step is 0 too, and elapsed time
// divided by it has no finite value.
auto Game::WeaponItem::ChangeBulletTime(const Engine::Ref<SchoolBaseController>&) const -> float {
    NOT_BUILT("ChangeBulletTime");
    return {};
}

auto Game::WeaponItem::RecoverBulletTime(const Engine::Ref<SchoolBaseController>&) const -> float {
    NOT_BUILT("RecoverBulletTime");
    return {};
}

auto Game::WeaponItem::BegFire(const Engine::Ref<SchoolBaseController>&) -> void { NOT_BUILT("BegFire"); }

auto Game::WeaponItem::EndFire(const Engine::Ref<SchoolBaseController>&) -> void { NOT_BUILT("EndFire"); }

auto Game::WeaponItem::FireSetSpeed(const Engine::Ref<SchoolBaseController>&, bool) const -> void {
    NOT_BUILT("FireSetSpeed");
}

// The float is the time step; the battle test calls this twice with half the reload time and
// expects the magazine to fill in between. Nothing is advanced here, and StepReload,
// StepRecoveryDelay and StepRecovery are not called.
auto Game::WeaponItem::FixedUpdateReduceHeat(float, const Engine::Ref<SchoolBaseController>&) -> void {
    NOT_BUILT("FixedUpdateReduceHeat");
}

auto Game::WeaponItem::LeavePlaying() -> void { NOT_BUILT("LeavePlaying"); }

auto Game::WeaponItem::ResetSkillEffects() -> void { NOT_BUILT("ResetSkillEffects"); }

auto Game::WeaponItem::CollectSkills() -> void { NOT_BUILT("CollectSkills"); }

auto Game::WeaponItem::AddAffixSkills() -> void { NOT_BUILT("AddAffixSkills"); }

auto Game::WeaponItem::ReadTemplateValues() -> void { NOT_BUILT("ReadTemplateValues"); }

auto Game::WeaponItem::ShotInterval() const -> float {
    NOT_BUILT("ShotInterval");
    return {};
}

// The parameter is a pointer to an int member of OriginalItem: the caller names which field is
// wanted and not a value. Only int fields fit.
auto Game::WeaponItem::PartsRate(int Game::OriginalItem::*) const -> float {
    NOT_BUILT("PartsRate");
    return {};
}

// Empty braces fill the array with four zeros. Unlike an empty vector, its size is always 4, so a
// loop over it still runs four times and must expect 0 as an entry.
auto Game::WeaponItem::PartGuids() const -> std::array<int, 4> {
    NOT_BUILT("PartGuids");
    return {};
}

auto Game::WeaponItem::PassiveSkills() const -> std::vector<SkillInfo> {
    NOT_BUILT("PassiveSkills");
    return {};
}

// 0 and not 1: multiplied into a step, it stops time, as 0.5 * 0 is 0.
auto Game::WeaponItem::TimeFactor(const Engine::Ref<SchoolBaseController>&) const -> float {
    NOT_BUILT("TimeFactor");
    return {};
}

// Needs the controller besides the time, as StepRecovery does; StepRecoveryDelay gets by on the
// time alone.
auto Game::WeaponItem::StepReload(float, const Engine::Ref<SchoolBaseController>&) -> void { NOT_BUILT("StepReload"); }

auto Game::WeaponItem::StepRecoveryDelay(float) -> void { NOT_BUILT("StepRecoveryDelay"); }

auto Game::WeaponItem::StepRecovery(float, const Engine::Ref<SchoolBaseController>&) -> void {
    NOT_BUILT("StepRecovery");
}

// One method for both directions, with the bool to choose between them. Seal and Unseal do not
// call it here.
auto Game::WeaponItem::SwitchPassives(const Engine::Ref<SchoolBaseController>&, bool) -> void {
    NOT_BUILT("SwitchPassives");
}
