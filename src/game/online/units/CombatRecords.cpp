/*
 * Carries a unit's hit points, break gauge, picked skills, hurt animation and special states from
 * the server to the clients. A change on the sending side sets the fields and raises the record's
 * version; Write puts the fields into a body, and Read takes them out in the same order and
 * applies them to the unit. The two must therefore be changed together. The special states go out
 * one by one through WriteSince, and an order number for each tells a new change from one that was
 * already applied.
 */
#include "game/online/units/CombatRecords.h"
#include "core/Logger.h"
#include "game/combat/damage/BreakState.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/units/SchoolCharacterBase.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/hud/screen/UI_FightProxy.h"
#include "game/online/link/Plausible.h"
#include "game/online/status/Entries.h"

namespace Online {
using namespace Engine;
using Game::GameMode;

namespace {
// Does nothing for a unit without a SchoolAIController, so the callers need not tell monsters from
// girls.
void ShowMonsterBar(const Game::DamageCompent& unit) {
    const auto monster = unit.Controller.As<SchoolAIController>();
    if (monster && monster->IsShowBlood) monster->baseCharacter()->RegisterBloodIcon(true);
}

// Sets the gauge to 0 after Read has copied the received value into it, so this must run second.
void BreakDown(Game::BreakState& gauge, SchoolBaseController& unit) {
    gauge.currBreak = 0;
    gauge.SetElapesTime(0);
    gauge.isBreakPause = true;
    unit.OnBreakDown();
}

void Recover(Game::BreakState& gauge, SchoolBaseController& unit) {
    gauge.SetIsBreakRecover(true);
    gauge.isBreakPause = false;
    unit.OnBreakRecover();
    unit.OnBreadDownOver();
}
} // namespace

void DamageStatusHP::Write(MemWrite& write) { write.WriteInt(current); }

void DamageStatusHP::Read(MemReader& reader) {
    current = reader.ReadInt();

    const auto unit = Unit();
    if (unit->PlayerController || current < 0) current = Plausible(current); // a boss may have more
    unit->ServerHitPoint = current;
    unit->ServerHpSync(current);
    ShowMonsterBar(*unit);
}

void DamageStatusBreak::Update(float value, bool isDown) {
    // An unchanged gauge raises no version.
    if (breakVal == value && isBreakDown == isDown) return;
    breakVal = value;
    isBreakDown = isDown;
    UpdateVersion();
}

void DamageStatusBreak::Write(MemWrite& write) {
    write.WriteFloat(breakVal);
    write.WriteBool(isBreakDown);
}

void DamageStatusBreak::Read(MemReader& reader) {
    breakVal = Plausible(reader.ReadFloat());
    // Keeps the former flag, so that going down and recovering are each played once, on the
    // change. Bodies with true, true and false give one BreakDown, then nothing, then one Recover.
    const bool wasDown = std::exchange(isBreakDown, reader.ReadBool());

    const auto unit = Unit();
    // The values are taken in before this test, so the record stays up to date for a unit without
    // a gauge too.
    if (!unit->breakState) return;
    unit->breakState->currBreak = breakVal;
    if (isBreakDown && !wasDown) BreakDown(*unit->breakState, *unit->Controller);
    if (!isBreakDown && wasDown) Recover(*unit->breakState, *unit->Controller);
    ShowMonsterBar(*unit);
}

void DamageStatusBreak::Reset() {
    breakVal = 0;
    // The next body that says down then counts as a change and plays the break again.
    isBreakDown = false;
}

void DamageStatusSkills::Add(int skillId) {
    skills.push_back(skillId);
    // Equips the skill on this side at once. The other side does the same when it reads the list.
    SetSkill(skillId);
    UpdateVersion();
}

void DamageStatusSkills::Write(MemWrite& write) {
    const auto count = static_cast<std::uint8_t>(skills.size());
    write.WriteByte(count);
    // Writes exactly as many ids as the count byte says, so the reader stays in step with the
    // body.
    for (const int skillId : std::span(skills).first(count)) write.WriteInt(skillId);
}

void DamageStatusSkills::Read(MemReader& reader) {
    skills.clear();
    // All ids go into the same slot, so the last one in the list is the one that stays equipped.
    for (int count = reader.ReadByte(); count > 0; --count) SetSkill(skills.emplace_back(reader.ReadInt()));
}

void DamageStatusSkills::SetSkill(int skillId) {
    const auto girl = Girl();
    if (!girl) return;

    const Game::PlayerFightingData& data = *girl->fightingData;
    data.tacticalSkill1->SetSkill(skillId, 1);
    // A newly picked skill can be used at once, even if it was still cooling down from earlier
    // use.
    if (skillId > 0) girl->RemoveSkillCD(skillId);
    if (data.girlInfo) Game::UI_FightProxy::SetSkill(data.girlInfo);
}

void DamageStatusSpecialAni::Write(MemWrite& write) { write.WriteByte(static_cast<std::uint8_t>(curState)); }

void DamageStatusSpecialAni::Read(MemReader& reader) {
    curState = static_cast<State>(reader.ReadByte());

    // The server forgets a hurt only when she has recovered from it, which a fallen girl never does.
    const auto girl = Girl();
    if (!girl || girl->isDealDead) return;
    if (curState == State::PlayerHurt) girl->OnPlayerHurt();
    if (curState == State::PlayerHurtFly) girl->OnPlayerHurtFly();
}

// A time above 0 opens the state, and 0 or less closes it. Only a switch counts: a state with 5
// seconds left does not get 8 by another call, but must be closed first.
void DamageStatusSpecialState::Update(emSpecialState type, float secondsLeft, int skillId, std::uint16_t launcher) {
    StateInfo& state = states.at(static_cast<std::size_t>(type));
    const bool isOpen = secondsLeft > 0;
    if (state.open == isOpen) return;

    UpdateVersion();
    UpdateOrder(0);
    // Replaces the whole entry, so a closed state keeps no end time, skill or launcher from
    // before.
    state = {.Version = Version, .order = Order, .open = isOpen};
    if (!isOpen) return;
    // An end on the game clock stays right however late the body arrives. Opened at 100 for 5
    // seconds it ends at 105, and a client that applies it at 102 gets the remaining 3.
    state.endTime = GameMode::GameTime + secondsLeft;
    state.skillId = skillId;
    state.launcher = launcher;
}

void DamageStatusSpecialState::WriteSince(std::uint32_t acknowledged, MemWrite& write) {
    WritePendingEntries(write, acknowledged, states, [&](const StateInfo& state) {
        write.WriteUShort(state.order);
        // The type is the entry's position in the array, found from its address, so the callback
        // must receive the elements themselves and not copies.
        write.WriteByte(static_cast<std::uint8_t>(&state - states.data()));
        write.WriteBool(state.open);
        // A closed state ends here, and Read skips the same three fields when open is false.
        if (!state.open) return;

        write.WriteFloat(state.endTime);
        write.WriteInt(state.skillId);
        write.WriteUShort(state.launcher);
    });
}

// A body lists the states by type, not by order, so each is compared with its own last change.
void DamageStatusSpecialState::Read(MemReader& reader) {
    for (int count = reader.ReadByte(); count > 0; --count) {
        StateInfo received{.Version = Version, .order = reader.ReadUShort()};
        const std::size_t type = reader.ReadByte();
        received.open = reader.ReadBool();
        // The type is used as an index below, so an unknown one ends the reading. States before it
        // stay applied.
        if (type >= states.size()) {
            Game::Logger::Error("failed to reader Special State.");
            return;
        }
        if (received.open) {
            received.endTime = Plausible(reader.ReadFloat());
            received.skillId = reader.ReadInt();
            received.launcher = reader.ReadUShort();
        }

        StateInfo& held = states[type];
        // The same order number means that this change was applied before, and applying it again
        // would add the state twice. Version 0 marks a type not yet received, whose order says
        // nothing.
        if (held.Version != 0 && held.order == received.order) continue;
        held = received;
        Apply(static_cast<emSpecialState>(type), received);
    }
}

void DamageStatusSpecialState::Apply(emSpecialState type, const StateInfo& state) {
    const auto unit = Unit();
    if (!state.open) {
        unit->RemoveSpecialState(type, /*serverCall=*/true);
        return;
    }
    // Only opening needs a living unit. Removal comes before this test, so a fallen unit still
    // loses its states.
    if (unit->currHitPoint() <= 0) return;

    const auto launcher = Game::DamageCompentList::Instance().FindByIndex(state.launcher);
    unit->DoAddSpecialState(type, state.endTime - GameMode::GameTime, launcher.get(), state.skillId,
                            /*serverCall=*/true);
}
} // namespace Online
