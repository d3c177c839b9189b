/*
 * Records a unit's directions, pose, targets and animator changes, giving a new version where a
 * value has really changed. Animation names travel as one-byte keys, so Init must load the name
 * list before the Update methods that take a name; until then GetKey yields 0 and those calls do
 * nothing. For animator changes, Entry finds or creates the slot, the caller fills it, and Stamp
 * marks it with the new version.
 */
#include "assets/Assets.h"
#include "core/Logger.h"
#include "core/SimpleDictionary.h"
#include "engine/NotBuilt.h"
#include "online/FightConfig.h"
#include "online/units/DamageStatus.h"

namespace Online {
using namespace Engine;

namespace {
// A key is one byte and 0 means an unknown name, which leaves 1 to 255.
constexpr int MaxAnimationNames = 255;

std::vector<std::string> animationNames; // by key - 1
SimpleDictionary<std::string, std::uint8_t> animationKeys;
} // namespace

void DamageStatusMoveDir::Update(Vec3 value) {
    // An online client leaves the record as it is, so its own movement cannot overwrite the
    // direction held there.
    if (!FightConfig::IsOnlineClient()) Change(dir, value);
}

void DamageStatusAttackDir::Update(std::optional<Vec3> value) {
    // Two directions are compared with a tolerance, two absent ones are equal, and gaining or
    // losing a direction counts as a change.
    const bool isSame = dir && value ? Near(*dir, *value) : !dir && !value;
    if (isSame || FightConfig::IsOnlineClient()) return;

    dir = value;
    UpdateVersion();
}

void DamageStatusAttackDir::Reset() {
    dir.reset();
    isAttack = false;
}

void DamageStatusPosition::Update(Vec3 value) { Change(position, value); }

void DamageStatusPosition::Reset() {
    position = {};
    hasSync = false;
}

void DamageStatusRotation::TryUpdate(Rotation value) { Change(rotation, value); }

void DamageStatusRandom::Update(int value) {
    // Comparing first spares the owner lookup; a unit for which GirlOf finds no girl keeps its old
    // offset.
    if (offset != value && DamageStatus::GirlOf(*this)) Change(offset, value);
}

void DamageStatusTarget::Update(std::uint16_t first, std::uint16_t second) {
    if (target1 == first && target2 == second) return;
    target1 = first;
    target2 = second;
    UpdateVersion();
}

void DamageStatusTarget::Reset() {
    target1 = 0;
    target2 = 0;
    cacheTarget = 0;
}

void DamageStatusMosPosAndAnim::Init() {
    // The list is shared by all units, so later calls keep the keys already given out.
    if (!animationNames.empty()) return;

    animationNames = Text::SplitAtAny(Game::Assets::LoadText("Pvp/AnimNameList.txt"), "\r\n", Text::Empty::Drop);
    if (animationNames.size() > MaxAnimationNames) {
        Game::Logger::Error("AnimNameList out of range: {0} max:{1}", MaxAnimationNames, MaxAnimationNames);
        // More names would carry the one-byte key past 255 and round to 0, the mark of an unknown
        // name.
        animationNames.resize(MaxAnimationNames);
    }

    std::uint8_t key = 0;
    // A key is the name's place in the list, so inserting a line shifts the keys after it. Both
    // ends of a connection need the same list.
    for (const std::string& name : animationNames) animationKeys.GetOrAdd(name) = ++key;
}

std::uint8_t DamageStatusMosPosAndAnim::GetKey(std::string_view name) {
    const std::uint8_t* key = animationKeys.Find(name);
    return key ? *key : 0;
}

std::string DamageStatusMosPosAndAnim::GetName(std::uint8_t key) {
    // Key 1 is element 0; key 0 and keys past the list give an empty name.
    return key >= 1 && key <= animationNames.size() ? animationNames[key - 1] : "";
}

// Each parameter has an entry of its own, so that two of one kind that change in the same step both reach the clients.
DamageStatusMosPosAndAnim::AnimInfo& DamageStatusMosPosAndAnim::Entry(AnimType type, std::uint8_t key) {
    // The key is ignored for TypeAnim, so a unit has one entry for its current animation: playing
    // key 3 and then key 7 reuses it. Other types match on type and key.
    const auto found = std::ranges::find_if(anims, [&](const AnimInfo& entry) {
        return entry.type == type && (entry.key == key || type == AnimType::TypeAnim);
    });
    return found != anims.end() ? *found : anims.emplace_back(AnimInfo{.type = type, .key = key});
}

void DamageStatusMosPosAndAnim::Stamp(AnimInfo& entry) {
    UpdateVersion();
    entry.version = Version;
}

void DamageStatusMosPosAndAnim::UpdatePos(Vec3 pos, Vec3 forward) {
    AnimInfo& entry = Entry(AnimType::TypePos, 0);
    // Compares with the last stored pose, not with the last call, so small steps add up until the
    // pose is no longer near and is stored.
    if (Near(entry.pos, pos) && Near(entry.forward, forward)) return;

    entry.pos = pos;
    entry.forward = forward;
    Stamp(entry);
}

void DamageStatusMosPosAndAnim::UpdateAnim(std::string_view name, int layer, float normalizeTime) {
    const std::uint8_t key = GetKey(name);
    if (key == 0) return;

    AnimInfo& entry = Entry(AnimType::TypeAnim, key);
    // Needed because the entry found may still hold the key of the animation before.
    entry.key = key;
    entry.intValue = layer;
    entry.floatValue = normalizeTime;
    // Stamped without a comparison, so playing the same animation again counts as a new change.
    Stamp(entry);
}

template <class T>
void DamageStatusMosPosAndAnim::UpdateParameter(AnimType type, std::string_view name, T AnimInfo::*field, T value) {
    const std::uint8_t key = GetKey(name);
    if (key == 0) return;

    AnimInfo& entry = Entry(type, key);
    // Version 0 marks an entry that was never stamped. A first false therefore gets a version
    // although it equals the default, while a second false returns here.
    if (entry.version != 0 && entry.*field == value) return;
    entry.*field = value;
    Stamp(entry);
}

void DamageStatusMosPosAndAnim::UpdateInt(std::string_view name, int value) {
    UpdateParameter(AnimType::TypeInt, name, &AnimInfo::intValue, value);
}

void DamageStatusMosPosAndAnim::UpdateBool(std::string_view name, bool value) {
    UpdateParameter(AnimType::TypeBool, name, &AnimInfo::boolValue, value);
}

void DamageStatusMosPosAndAnim::UpdateFloat(std::string_view name, float value) {
    UpdateParameter(AnimType::TypeFloat, name, &AnimInfo::floatValue, value);
}

void DamageStatusMosPosAndAnim::UpdateTrigger(std::string_view name) {
    // A trigger has no value to compare, so each call with a known name gives its entry a new
    // version.
    if (const std::uint8_t key = GetKey(name)) Stamp(Entry(AnimType::TypeTrigger, key));
}

void DamageStatusMosPosAndAnim::UpdateSpeed(float value) {
    AnimInfo& entry = Entry(AnimType::TypeSpeed, 0);
    if (entry.version != 0 && entry.floatValue == value) return;
    entry.floatValue = value;
    Stamp(entry);
}

void DamageStatusMosPosAndAnim::SlerpMove() { NOT_BUILT("moves a client's monster towards the received pose"); }
} // namespace Online
