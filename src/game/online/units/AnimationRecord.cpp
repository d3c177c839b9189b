// DamageStatusMosPosAndAnim: a monster's pose and animator.
#include "core/Logger.h"
#include "core/SimpleDictionary.h"
#include "engine/animation/Animator.h"
#include "engine/time/Time.h"
#include "game/assets/Assets.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/units/SchoolCharacterBase.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/online/link/Plausible.h"
#include "game/online/status/Entries.h"
#include "game/online/units/PoseRecords.h"

namespace Online {
using namespace Engine;
using AnimInfo = DamageStatusMosPosAndAnim::AnimInfo;
using enum DamageStatusMosPosAndAnim::AnimType;

namespace {
// A key is one byte and 0 stands for an unknown name, which leaves 1 to 255.
constexpr int MaxAnimationNames = 255;
constexpr float MaxGlideMetres = 2;      // a monster that is farther off is placed at once
constexpr float GlideSpeedFactor = 15;   // metres a second, for each square metre of the distance
constexpr float MaxRepeatSeconds = 0.3f; // between two bodies that repeat an entry

// Shared by all monsters. Only keys are sent, so server and clients must load the same names in
// the same order.
std::vector<std::string> animationNames; // by key - 1
SimpleDictionary<std::string, std::uint8_t> animationKeys;

// A pose and the animator's speed belong to no named parameter, so their entries travel without a
// key byte.
bool HasName(const AnimInfo& entry) { return entry.type != TypePos && entry.type != TypeSpeed; }

// ReadEntry must take the fields in exactly this order, as no lengths are sent. An animation goes
// out as type, key, layer and start time, a speed as type and one float.
void WriteEntry(MemWrite& write, const AnimInfo& entry) {
    write.WriteByte(static_cast<std::uint8_t>(entry.type));
    if (entry.type == TypePos) {
        write.WriteVec3(entry.pos);
        write.WriteVec3(entry.forward);
        return;
    }

    if (HasName(entry)) write.WriteByte(entry.key);
    if (entry.type == TypeAnim || entry.type == TypeInt) write.WriteInt(entry.intValue);
    if (entry.type == TypeBool) write.WriteBool(entry.boolValue);
    if (entry.type == TypeAnim || entry.type == TypeFloat || entry.type == TypeSpeed)
        write.WriteFloat(entry.floatValue);
}

float ReadStart(MemReader& reader) {
    const float start = reader.ReadFloat();
    // NoStart is a marker and not a time, so it must arrive unchanged.
    return start == Animator::NoStart ? start : Plausible(start);
}

// Returns nothing for an unknown type.
std::optional<AnimInfo> ReadEntry(MemReader& reader) {
    AnimInfo entry{.type = static_cast<DamageStatusMosPosAndAnim::AnimType>(reader.ReadByte())};
    // Checked before anything else is read, because the type decides which fields follow.
    if (entry.type >= Max) return std::nullopt;
    if (entry.type == TypePos) {
        entry.pos = Plausible(reader.ReadVec3());
        entry.forward = Plausible(reader.ReadVec3());
        return entry;
    }

    if (HasName(entry)) entry.key = reader.ReadByte();
    if (entry.type == TypeAnim) entry.intValue = Plausible(reader.ReadInt()); // the layer
    if (entry.type == TypeInt) entry.intValue = reader.ReadInt();
    if (entry.type == TypeBool) entry.boolValue = reader.ReadBool();
    if (entry.type == TypeAnim) entry.floatValue = ReadStart(reader);
    if (entry.type == TypeFloat || entry.type == TypeSpeed) entry.floatValue = Plausible(reader.ReadFloat());
    return entry;
}

// Only animations and triggers count as events, since replaying one would start it again, while
// setting a parameter to the value it has changes nothing. Version 0 marks an entry that was only
// just created.
bool IsSameEvent(const AnimInfo& held, const AnimInfo& received) {
    return held.Version != 0 && (held.type == TypeAnim || held.type == TypeTrigger) && held.key == received.key &&
           held.intValue == received.intValue && held.floatValue == received.floatValue;
}

// Returns null unless the unit has an animator that can play now.
Ref<Animator> RunningAnimator(const Game::DamageCompent& unit) {
    const auto body = unit.Controller ? unit.Controller->baseCharacter() : nullptr;
    const auto animator = body ? body->animator() : nullptr;
    return animator && animator->IsEnabled() && animator->Controller() ? animator : nullptr;
}

void Replay(const AnimInfo& entry, Animator& animator) {
    const std::string_view name = DamageStatusMosPosAndAnim::GetName(entry.key);
    // A key outside the list has no name and is skipped. A speed has none either, but must pass.
    if (HasName(entry) && name.empty()) return;

    switch (entry.type) {
    case TypeAnim:
        animator.Play(name, entry.intValue, entry.floatValue);
        break;
    case TypeInt:
        animator.SetInt(name, entry.intValue);
        break;
    case TypeBool:
        animator.SetBool(name, entry.boolValue);
        break;
    case TypeTrigger:
        animator.SetTrigger(name);
        break;
    case TypeFloat:
        animator.SetFloat(name, entry.floatValue);
        break;
    case TypeSpeed:
        animator.SetSpeed(entry.floatValue);
        break;
    case TypePos:
    case Max:
        break;
    }
}
} // namespace

// Has to run before the first update. Until then GetKey returns 0 for each name, and the named
// updates are dropped.
void DamageStatusMosPosAndAnim::Init() {
    if (!animationNames.empty()) return;

    animationNames = Text::SplitAtAny(Game::Assets::LoadText("Pvp/AnimNameList.txt"), "\r\n", Text::Empty::Drop);
    if (animationNames.size() > MaxAnimationNames) {
        Game::Logger::Error("AnimNameList out of range: {0} max:{1}", MaxAnimationNames, MaxAnimationNames);
        // Without the cut, the counter below would wrap from 255 to 0, the key for an unknown
        // name.
        animationNames.resize(MaxAnimationNames);
    }

    std::uint8_t key = 0;
    // A name listed twice keeps its last key. If it stands second and fifth, GetKey gives 5, and
    // GetName returns the same name for 2 and 5.
    for (const std::string& name : animationNames) animationKeys.GetOrAdd(name) = ++key;
}

std::uint8_t DamageStatusMosPosAndAnim::GetKey(std::string_view name) {
    const std::uint8_t* key = animationKeys.Find(name);
    return key ? *key : 0;
}

std::string_view DamageStatusMosPosAndAnim::GetName(std::uint8_t key) {
    // Key 1 is the first name. 0 and keys past the end give an empty view, which Replay takes as
    // unknown.
    return key >= 1 && key <= animationNames.size() ? animationNames[key - 1] : std::string_view();
}

// Each parameter has an entry of its own, so that two of one kind that change in the same step both reach the clients.
AnimInfo& DamageStatusMosPosAndAnim::Entry(AnimType type, std::uint8_t key) {
    // The key is ignored for TypeAnim, so a monster has one such entry and a new state replaces
    // the last.
    const auto found = std::ranges::find_if(
        anims, [&](const AnimInfo& entry) { return entry.type == type && (entry.key == key || type == TypeAnim); });
    if (found != anims.end()) return *found;
    // Inserts behind the entries of the same type. This keeps the list sorted by type, which
    // upper_bound relies on.
    return *anims.insert(std::ranges::upper_bound(anims, type, {}, &AnimInfo::type), {.type = type, .key = key});
}

// Call after each change that clients must see. The entry takes the record's new version, which is
// what sets it apart from changes already acknowledged.
void DamageStatusMosPosAndAnim::Stamp(AnimInfo& entry) {
    UpdateVersion();
    entry.Version = Version;
}

void DamageStatusMosPosAndAnim::UpdatePos(Vec3 pos, Vec3 forward) {
    AnimInfo& entry = Entry(TypePos, 0);
    // Compares with the last pose that was stamped, not with the last call. Small steps therefore
    // add up until they no longer count as near, and then go out as one change.
    if (Near(entry.pos, pos) && Near(entry.forward, forward)) return;

    entry.pos = pos;
    entry.forward = forward;
    Stamp(entry);
}

// Stamps even when nothing differs, because playing the same state again is a new event.
void DamageStatusMosPosAndAnim::UpdateAnim(std::string_view name, int layer, float normalizeTime) {
    const std::uint8_t key = GetKey(name);
    if (key == 0) return;

    AnimInfo& entry = Entry(TypeAnim, key);
    // The single animation entry may still hold the key of the state before.
    entry.key = key;
    entry.intValue = layer;
    entry.floatValue = normalizeTime;
    Stamp(entry);
}

template <class T>
void DamageStatusMosPosAndAnim::UpdateParameter(AnimType type, std::string_view name, T AnimInfo::*field, T value) {
    const std::uint8_t key = GetKey(name);
    if (key == 0) return;

    AnimInfo& entry = Entry(type, key);
    // A new entry already holds a default value. The version test lets a first update to 0 or
    // false go out although it equals that default.
    if (entry.Version != 0 && entry.*field == value) return;
    entry.*field = value;
    Stamp(entry);
}

void DamageStatusMosPosAndAnim::UpdateInt(std::string_view name, int value) {
    UpdateParameter(TypeInt, name, &AnimInfo::intValue, value);
}

void DamageStatusMosPosAndAnim::UpdateBool(std::string_view name, bool value) {
    UpdateParameter(TypeBool, name, &AnimInfo::boolValue, value);
}

void DamageStatusMosPosAndAnim::UpdateFloat(std::string_view name, float value) {
    UpdateParameter(TypeFloat, name, &AnimInfo::floatValue, value);
}

// Old triggers go, or a client that rejoins would set off every one that the monster has ever had.
void DamageStatusMosPosAndAnim::UpdateTrigger(std::string_view name) {
    const std::uint8_t key = GetKey(name);
    if (key == 0) return;

    const float now = Game::GameMode::GameTime;
    // Runs before Entry is called. An expired entry of this same trigger goes too, and would
    // otherwise be erased while the reference to it is in use.
    std::erase_if(anims, [now](const AnimInfo& entry) { return entry.type == TypeTrigger && entry.EndTime < now; });

    AnimInfo& entry = Entry(TypeTrigger, key);
    entry.EndTime = now + EventLifeSeconds;
    Stamp(entry);
}

void DamageStatusMosPosAndAnim::UpdateSpeed(float value) {
    AnimInfo& entry = Entry(TypeSpeed, 0);
    if (entry.Version != 0 && entry.floatValue == value) return;
    entry.floatValue = value;
    Stamp(entry);
}

void DamageStatusMosPosAndAnim::WriteSince(std::uint32_t acknowledged, MemWrite& write) {
    WritePendingEntries(write, acknowledged, anims, [&write](const AnimInfo& entry) { WriteEntry(write, entry); });
}

// Until the server has the acknowledgement, each new pose brings the last state and triggers along again. They carry no
// number, so one that the body just before had too counts as repeated, unless it is all that this body has to say.
void DamageStatusMosPosAndAnim::Read(MemReader& reader) {
    const int count = reader.ReadByte();
    // Must be worked out before lastReadTime is overwritten below.
    const bool mayRepeat = count > 1 && Time::Now() - lastReadTime < MaxRepeatSeconds;
    // Keeps the version of the body before and stores that of this one. An entry that still has
    // the former version was part of the previous body.
    const std::uint32_t versionBefore = std::exchange(lastReadVersion, Version);
    lastReadTime = Time::Now();

    for (int i = 0; i < count; ++i) {
        const auto entry = ReadEntry(reader);
        if (!entry) {
            Game::Logger::Error("failed to reader PosAndAnim.");
            // The length of an unknown entry is unknown too, so the rest of the body cannot be
            // read. Entries before it stay applied.
            return;
        }

        AnimInfo& held = Entry(entry->type, entry->key);
        // Compared before held is overwritten. If body 5 brought a trigger and body 6 brings it
        // again with a pose 0.1 seconds later, held has version 5 and it is not replayed. Had body
        // 6 brought the trigger alone, it would be.
        const bool isRepeated = mayRepeat && held.Version == versionBefore && IsSameEvent(held, *entry);
        held = *entry;
        // The copy above also overwrote the version. Repeated entries get the new one as well, so
        // that the next body can recognise them.
        held.Version = Version;
        if (entry->type == TypePos)
            PlaceAtFirstPose(*entry);
        else if (const auto animator = isRepeated ? nullptr : RunningAnimator(*Unit()))
            Replay(*entry, *animator);
    }
}

// The body glides to the later ones.
void DamageStatusMosPosAndAnim::PlaceAtFirstPose(const AnimInfo& pose) {
    if (std::exchange(hasUpdate, true)) return;

    const Ref<SchoolBaseController> controller = Unit()->Controller;
    // Stays null for a unit that no SchoolAIController drives, and SlerpMove then leaves its body
    // alone.
    character = controller.As<SchoolAIController>();
    controller->Object()->SetPosition(pose.pos);
    controller->Object()->SetRotation(Rotation::Along(pose.forward));
}

void DamageStatusMosPosAndAnim::SlerpMove() {
    if (!character) return;

    // The entry exists by now, because character is set only after a first pose was read, and
    // Reset clears both together.
    const AnimInfo& pose = Entry(TypePos, 0);
    SceneObject& body = *character->Object();
    body.SetRotation(Rotation::Along(pose.forward));

    const Vec3 offset = pose.pos - body.Position();
    // The speed grows with the square of the distance, so the body slows as it arrives. In a frame
    // of 0.02 seconds it moves 0.3 metres from 1 metre away, but 0.075 from half a metre.
    const float step = Time::Delta() * (offset.SquaredLength() * GlideSpeedFactor);
    // A step as long as the distance would overshoot, so the body is placed instead. At distance 0
    // this branch is taken too, and no zero vector is normalized.
    if (offset.Length() > MaxGlideMetres || step >= offset.Length())
        body.SetPosition(pose.pos);
    else
        body.SetPosition(body.Position() + offset.Normalized() * step);
}

void DamageStatusMosPosAndAnim::Reset() {
    anims.clear();
    // Makes the next pose place the body at once instead of letting it glide there from its old
    // position.
    hasUpdate = false;
    character = nullptr;
    lastReadVersion = 0;
}
} // namespace Online
