/*
 * Defines DamageConfig, with its coroutine loaders, lookups by skill and other ids, and JSON
 * methods. The lookups do not consult Tables or wait for a loader, so calling CheckAndInit first
 * does not change what they return. After NOT_BUILT they give zero, false, null or an empty object
 * according to return type, except GetSkillRelation, which returns a reference and throws. Callers
 * have to test pointers and guard divisions themselves.
 */
#include "combat/skills/DamageConfig.h"
#include "engine/NotBuilt.h"

// The nested type is completed here, ahead of the constructor and destructor below. That order
// matters for an owning member such as a std::unique_ptr<Tables>, whose deleter needs the complete
// type where the destructor is defined.
struct Game::DamageConfig::Tables {};

#include "engine/reflect/Register.h"

auto Game::DamageConfig::CheckAndInit() -> Engine::Routine {
    NOT_BUILT("CheckAndInit");
    // Makes this a coroutine. It finishes without awaiting Init or LoadSkillMagic, so completion
    // of this routine says nothing about those two.
    co_return;
}

auto Game::DamageConfig::Destroy() -> void { NOT_BUILT("Destroy"); }

// Starts no loading: CheckAndInit and Init are separate calls that the owner must make.
Game::DamageConfig::DamageConfig() {}

// Must stay below the definition of Tables. The body does not call Destroy, so going out of scope
// and an explicit Destroy are two different paths.
Game::DamageConfig::~DamageConfig() {}

auto Game::DamageConfig::GetSkillBaseInfo(int) const -> std::shared_ptr<Game::FightSkillBaseInfo> {
    NOT_BUILT("GetSkillBaseInfo");
    // Null for each id. IsValidSkill gives false for the same ids, so the two answers agree.
    return {};
}

auto Game::DamageConfig::IsValidSkill(int) const -> bool {
    NOT_BUILT("IsValidSkill");
    return {};
}

auto Game::DamageConfig::GetSkillGenre(int) const -> emSkillGenre {
    NOT_BUILT("GetSkillGenre");
    // Zero for an enum type, whether or not emSkillGenre names an enumerator with that value. The
    // type and damage animation lookups below behave the same way.
    return {};
}

auto Game::DamageConfig::GetSkillType(int) const -> emSkillType {
    NOT_BUILT("GetSkillType");
    return {};
}

auto Game::DamageConfig::GetSkillDamageAnim(int) const -> emDamageAnim {
    NOT_BUILT("GetSkillDamageAnim");
    return {};
}

auto Game::DamageConfig::GetSkillBulletID(int) const -> int {
    NOT_BUILT("GetSkillBulletID");
    return {};
}

auto Game::DamageConfig::GetClassName(int) const -> std::basic_string<char> {
    NOT_BUILT("GetClassName");
    // Returned by value, so the caller owns the string and may keep or change it without touching
    // the configuration.
    return {};
}

auto Game::DamageConfig::GetSkillAnimStateName(int) const -> std::basic_string<char> {
    NOT_BUILT("GetSkillAnimStateName");
    return {};
}

auto Game::DamageConfig::GetSkillCastSound(int) const -> std::basic_string<char> {
    NOT_BUILT("GetSkillCastSound");
    return {};
}

auto Game::DamageConfig::GetSkillGroup(int) const -> std::span<const int> {
    NOT_BUILT("GetSkillGroup");
    // An empty span owns no storage: a range loop over it does nothing, but front() or index 0 is
    // undefined. Where a span does refer to elements, it is valid only as long as their container.
    return {};
}

// Returns a reference to a vector, so it has no cheap way to say "none"; compare
// GetSkillEnchantInfo, which returns a pointer and can be null.
auto Game::DamageConfig::GetSkillRelation(int) const -> const std::vector<bool>& {
    NOT_BUILT("GetSkillRelation");
    // A reference must refer to an object that outlives the call, and a local temporary would not.
    // The exception ends the call without one, so a caller sees std::logic_error rather than an
    // empty relation list.
    throw std::logic_error("Game::DamageConfig::GetSkillRelation is not built");
}

auto Game::DamageConfig::GetSkillCameraShakeID(int) const -> std::shared_ptr<CameraShakeInfo> {
    NOT_BUILT("GetSkillCameraShakeID");
    // Null means that there is no shake to read from, so test it before using its fields.
    return {};
}

auto Game::DamageConfig::GetFakeMotionInfo(int) const -> std::shared_ptr<FakeMotionInfo> {
    NOT_BUILT("GetFakeMotionInfo");
    return {};
}

auto Game::DamageConfig::GetBulletBaseInfo(int, int) const -> std::shared_ptr<Game::BulletBaseInfo> {
    NOT_BUILT("GetBulletBaseInfo");
    // Neither of the two ints is used, so the order they are passed in makes no difference to this
    // result, though it does for the signature.
    return {};
}

auto Game::DamageConfig::GetRangeDamageBaseInfo(int) const -> std::shared_ptr<Game::RangeDamageBaseInfo> {
    NOT_BUILT("GetRangeDamageBaseInfo");
    return {};
}

auto Game::DamageConfig::GetBombingBaseInfo(int) const -> std::shared_ptr<Game::BombingBaseInfo> {
    NOT_BUILT("GetBombingBaseInfo");
    return {};
}

auto Game::DamageConfig::GetBlinkBaseInfo(int) const -> std::shared_ptr<Game::BlinkBaseInfo> {
    NOT_BUILT("GetBlinkBaseInfo");
    return {};
}

auto Game::DamageConfig::GetMoveBaseInfo(int) const -> std::shared_ptr<Game::MoveBaseInfo> {
    NOT_BUILT("GetMoveBaseInfo");
    return {};
}

auto Game::DamageConfig::GetSkillPositionEff(int) const -> std::basic_string<char> {
    NOT_BUILT("GetSkillPositionEff");
    return {};
}

auto Game::DamageConfig::GetSkillDuration(int) const -> float {
    NOT_BUILT("GetSkillDuration");
    // A duration of 0.0f means that a timer set from it is already over when it starts.
    return {};
}

auto Game::DamageConfig::GetSkillPositionOffset(int) const -> Engine::Vec3 {
    NOT_BUILT("GetSkillPositionOffset");
    // A value-initialised offset, the same for each skill id.
    return {};
}

auto Game::DamageConfig::GetSkillEffectScale(int) const -> float {
    NOT_BUILT("GetSkillEffectScale");
    // Zero is not a neutral scale: an effect of size 3 multiplied by it has size 0, whereas 1
    // would leave it unchanged.
    return {};
}

auto Game::DamageConfig::GetSkillGroupInfo(int) const -> std::shared_ptr<Game::FightSkillGroupInfo> {
    NOT_BUILT("GetSkillGroupInfo");
    return {};
}

auto Game::DamageConfig::GetBulletEffectInfo(int) const -> std::shared_ptr<Game::BulletEffectInfo> {
    NOT_BUILT("GetBulletEffectInfo");
    return {};
}

auto Game::DamageConfig::GetMaskAttribute(int) const -> std::shared_ptr<Game::MaskAttribute> {
    NOT_BUILT("GetMaskAttribute");
    return {};
}

// Takes no id, so there is a single answer for the whole configuration, here null.
auto Game::DamageConfig::GetNorMonDeaShakeInfo() const -> std::shared_ptr<CameraShakeInfo> {
    NOT_BUILT("GetNorMonDeaShakeInfo");
    return {};
}

auto Game::DamageConfig::GetFloatingSize(int) const -> float {
    NOT_BUILT("GetFloatingSize");
    return {};
}

auto Game::DamageConfig::GetDestructibleDamage(emWeaponType) const -> int {
    NOT_BUILT("GetDestructibleDamage");
    return {};
}

auto Game::DamageConfig::GetDamageRate(emAttributeType, emAttributeType) const -> float {
    NOT_BUILT("GetDamageRate");
    // Used as a factor this cancels the damage, whichever two attributes are given: 100 * 0.0f is
    // 0. The arguments share one type, so swapping them compiles silently.
    return {};
}

auto Game::DamageConfig::IsSuperIgnore(int, int) const -> bool {
    NOT_BUILT("IsSuperIgnore");
    return {};
}

auto Game::DamageConfig::GetNpcDeathEffKey(int, emAttributeType) const -> int {
    NOT_BUILT("GetNpcDeathEffKey");
    // The key is 0 for each pair of arguments, so it cannot tell one death effect from another.
    // GetNpcDeathEFF and GetNpcDeathAudio do not use it.
    return {};
}

auto Game::DamageConfig::GetNpcDeathEFF(int, emAttributeType) const -> std::basic_string<char> {
    NOT_BUILT("GetNpcDeathEFF");
    return {};
}

auto Game::DamageConfig::GetNpcDeathAudio(int, emAttributeType) const -> std::basic_string<char> {
    NOT_BUILT("GetNpcDeathAudio");
    return {};
}

auto Game::DamageConfig::GetEliteSummonId(int) const -> int {
    NOT_BUILT("GetEliteSummonId");
    return {};
}

auto Game::DamageConfig::GetSummonEff(int) const -> std::basic_string<char> {
    NOT_BUILT("GetSummonEff");
    return {};
}

// The second position is optional, so a caller can leave it out; std::nullopt is not the same as
// passing the origin.
auto Game::DamageConfig::GetCameraShakeScale(Engine::Vec3, std::optional<Engine::Vec3>) const -> float {
    NOT_BUILT("GetCameraShakeScale");
    return {};
}

auto Game::DamageConfig::GetReboundDamageRate(int) const -> float {
    NOT_BUILT("GetReboundDamageRate");
    return {};
}

auto Game::DamageConfig::GetWhiteShieldDamageRate(int, float, emWeaponType) const -> float {
    NOT_BUILT("GetWhiteShieldDamageRate");
    // Like the other rates this is 0.0f, so multiplying by it gives zero rather than leaving the
    // number as it was.
    return {};
}

auto Game::DamageConfig::GetGirlSkillBaseDamage(int) const -> int {
    NOT_BUILT("GetGirlSkillBaseDamage");
    return {};
}

auto Game::DamageConfig::GetEliteSkillBaseDamage(int) const -> int {
    NOT_BUILT("GetEliteSkillBaseDamage");
    return {};
}

// Has no const qualifier, unlike the pool getters below.
auto Game::DamageConfig::GetDamageAnimTime(int) -> float {
    NOT_BUILT("GetDamageAnimTime");
    return {};
}

auto Game::DamageConfig::GetDamageAnimPoolStart(emDamageAnim) const -> float {
    NOT_BUILT("GetDamageAnimPoolStart");
    return {};
}

auto Game::DamageConfig::GetDamageAnimPoolEnd(emDamageAnim) const -> float {
    NOT_BUILT("GetDamageAnimPoolEnd");
    // Start and end are both 0.0f, so the range between them is empty: 0 - 0 = 0. Do not divide by
    // its length.
    return {};
}

auto Game::DamageConfig::IsIgnoreFloatingID(int) const -> bool {
    NOT_BUILT("IsIgnoreFloatingID");
    // False means "not ignored", so a caller goes on to show the floating text.
    return {};
}

auto Game::DamageConfig::IsIgnoreLevelBuffs(int) const -> bool {
    NOT_BUILT("IsIgnoreLevelBuffs");
    return {};
}

auto Game::DamageConfig::IsUseCenterFloating(std::basic_string_view<char>) const -> bool {
    NOT_BUILT("IsUseCenterFloating");
    return {};
}

// This version does not forward to the overload that takes a map, so the two have to be changed
// separately. They also pass the same text to NOT_BUILT.
auto Game::DamageConfig::GetSkillMagic(int, int) -> std::shared_ptr<Game::FightSkillMagic> {
    NOT_BUILT("GetSkillMagic");
    return {};
}

// The map comes by const reference, so it is not copied and cannot be changed through it; note
// that operator[] is not available on a const map, which leaves find or at for lookups.
auto Game::DamageConfig::GetSkillMagic(int, int, const std::map<int, int>&) -> std::shared_ptr<Game::FightSkillMagic> {
    NOT_BUILT("GetSkillMagic");
    return {};
}

auto Game::DamageConfig::CheckEnchant(int, const std::map<int, int>&) const -> bool {
    NOT_BUILT("CheckEnchant");
    return {};
}

auto Game::DamageConfig::GetKeyString(int, int, const std::map<int, int>&) const -> std::basic_string<char> {
    NOT_BUILT("GetKeyString");
    // The same empty string for each combination of arguments, so used as a cache key it would
    // make different skills share one entry.
    return {};
}

// A pointer rather than a reference, so null can stand for "no list". The vector is not owned by
// the caller, who must not delete it.
auto Game::DamageConfig::GetSkillEnchantInfo(int) const -> const std::vector<Game::SkillEnchantBaseInfo>* {
    NOT_BUILT("GetSkillEnchantInfo");
    return {};
}

auto Game::DamageConfig::GetEnchantUiInfo(int) const -> std::basic_string<char> {
    NOT_BUILT("GetEnchantUiInfo");
    return {};
}

auto Game::DamageConfig::GetAutoSkill(int, int) -> std::shared_ptr<Game::AutoSkill> {
    NOT_BUILT("GetAutoSkill");
    // Null for each pair, in line with IsValidAutoSkill, which gives false.
    return {};
}

auto Game::DamageConfig::IsValidAutoSkill(int) const -> bool {
    NOT_BUILT("IsValidAutoSkill");
    return {};
}

// The name comes as a string_view, which need not end in a null character; convert it to a
// std::string before handing it to an API that expects a C string.
auto Game::DamageConfig::LoadJson(std::basic_string_view<char>, bool) -> void { NOT_BUILT("LoadJson"); }

auto Game::DamageConfig::LoadEnchantJson(std::basic_string_view<char>) -> void { NOT_BUILT("LoadEnchantJson"); }

auto Game::DamageConfig::DebugShowJson() const -> void { NOT_BUILT("DebugShowJson"); }

// Keeps no record of the id, so IsPieringReboundSkill still gives false for it afterwards.
auto Game::DamageConfig::AddPieringReboundSkill(int) -> void { NOT_BUILT("AddPieringReboundSkill"); }

auto Game::DamageConfig::IsPieringReboundSkill(int) const -> bool {
    NOT_BUILT("IsPieringReboundSkill");
    return {};
}

auto Game::DamageConfig::Init() -> Engine::Routine {
    NOT_BUILT("Init");
    // Ends the coroutine at once, without starting LoadSkillMagic. As Init takes no arguments, no
    // parameter can dangle if the body runs after the call has returned.
    co_return;
}

auto Game::DamageConfig::LoadSkillMagic() -> Engine::Routine {
    NOT_BUILT("LoadSkillMagic");
    // As in Init, the co_return is what makes this body a coroutine. It fills no cache, so
    // GetSkillMagic gives null both before and after it.
    co_return;
}
