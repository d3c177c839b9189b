/*
 * Brings a skill cast from a player to the whole room, and carries the notices for reloading and
 * for an NPC's AI state. On the server SendToServer casts at once; elsewhere it sends the request,
 * whose Process leads to the same CastSkill. After a successful cast the server sends
 * MessageNotifyCastSkill, and its Process repeats the cast on the receiver's copy of the girl.
 * Both messages are read with ReadCast, so their senders must write the six values of a cast in
 * one order.
 */
#include "game/online/commands/SkillCommands.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/controls/FightSkillAim.h"
#include "game/online/FightConfig.h"
#include "game/online/commands/Sending.h"
#include "game/online/coop/NpcAISync.h"
#include "game/online/link/Plausible.h"
#include "game/online/room/BaseRoom.h"
#include "game/online/room/RoomPlayer.h"
#include <cmath>

namespace Online {
using namespace Engine;
using Game::Fight, Game::FightSkillAim, Game::TeamFighting;

namespace {
// Braced initializers are evaluated from left to right, so the order of the fields here is the
// order of the reads. Only the level is bounded at this point; callers check the rest.
SkillCastRequest ReadCast(MemReader& reader) {
    return {.skillId = reader.ReadInt(),
            .level = PlausibleLevel(reader.ReadInt()),
            .aimDirection = reader.ReadVec2(),
            .range = reader.ReadFloat(),
            .moveDirection = reader.ReadVec2(),
            .girlIndex = reader.ReadInt()};
}

// One sum tests everything: a NaN or an infinity in any part carries through to the result, and
// even two opposite infinities add up to NaN.
bool IsFinite(const SkillCastRequest& cast) {
    return std::isfinite(cast.aimDirection.Length() + cast.range + cast.moveDirection.Length());
}

bool Cast(SchoolPlayerController& girl, const SkillCastRequest& cast, const std::shared_ptr<SkillAimCfg>& aimCfg,
          bool isLocalCast) {
    return girl.RealCastSkill(cast.skillId, cast.level, cast.aimDirection, cast.range, aimCfg, cast.moveDirection,
                              cast.girlIndex, isLocalCast, /*notDealDir=*/false);
}

// Takes the cast by value, because the level is replaced before the others are told. A cast that
// fails a check or is refused by the girl sends nothing.
void CastByOneGirl(const RoomPlayer& player, SkillCastRequest cast, const std::shared_ptr<SkillAimCfg>& aimCfg) {
    const auto member = player.team->GetMember(cast.girlIndex);
    if (!member) return;

    SchoolPlayerController& girl = *member->playerController;
    if (cast.skillId == TeamFighting::MoveSkillId && !girl.CheckSkillUseCount(cast.skillId)) return;
    if (!girl.CheckTacticsSkill(aimCfg) || !Cast(girl, cast, aimCfg, /*isLocalCast=*/true)) return;

    cast.level = girl.tacticsSkillLevel; // the room server goes by its own
    // Her direction is read after the cast, so any turn that the cast has made is included.
    if (FightConfig::IsServer()) MessageNotifyCastSkill::SendToVisiblePlayer(player, cast, girl.Object()->Forward());
}
} // namespace

void MessageCastSkill::SendToServer(const SkillCastRequest& cast, RoomPlayer& player) {
    if (FightConfig::IsServer())
        CastSkill(player, cast);
    else
        Sending::ToServer(Command::CastSkill, cast.skillId, cast.level, cast.aimDirection, cast.range,
                          cast.moveDirection, cast.girlIndex);
}

void MessageCastSkill::CastSkill(RoomPlayer& player, const SkillCastRequest& cast) {
    const auto aimCfg = FightSkillAim::GetCfg(cast.skillId);
    if (!aimCfg) return;
    if (cast.skillId != TeamFighting::MoveSkillId) {
        CastByOneGirl(player, cast, aimCfg);
        return;
    }

    // The move skill is cast by the whole squad, whatever girl the request names. With three
    // members the indices 0, 1 and 2 are tried, each with its own checks and notice, and a girl
    // who can't cast doesn't stop the rest.
    SkillCastRequest move = cast;
    for (move.girlIndex = 0; move.girlIndex < player.team->memberCount(); ++move.girlIndex)
        CastByOneGirl(player, move, aimCfg);
}

bool MessageCastSkill::Process(RoomPlayer& player, MemReader& reader) {
    const SkillCastRequest cast = ReadCast(reader);
    // An unknown skill in a request is dropped without a log entry. CastSkill looks the skill up
    // again, since a cast made on the server itself doesn't pass through here.
    if (IsFinite(cast) && FightSkillAim::GetCfg(cast.skillId, /*isLogError=*/false)) CastSkill(player, cast);
    return true;
}

// Goes to every player of the room, the caster included.
void MessageNotifyCastSkill::SendToVisiblePlayer(const RoomPlayer& caster, const SkillCastRequest& cast, Vec3 forward) {
    Sending::ToAll<MessageNotifyCastSkill>(caster, cast, forward);
}

void MessageNotifyCastSkill::SendToClient(RoomPlayer& player, const RoomPlayer& caster, const SkillCastRequest& cast,
                                          Vec3 forward) {
    // The index is widened to an int because Process reads it with ReadInt; Sending::Put would
    // write a byte type as one byte and shift all that follows.
    Sending::ToClient(player, Command::NotifyCastSkill, int{caster.index}, cast.skillId, cast.level, cast.aimDirection,
                      cast.range, cast.moveDirection, cast.girlIndex, forward);
}

bool MessageNotifyCastSkill::Process(RoomPlayer&, MemReader& reader) {
    const auto caster = Fight::Ins->room->FindPlayerByIndex(reader.ReadInt());
    SkillCastRequest cast = ReadCast(reader);
    const Vec3 forward = Plausible(reader.ReadVec3());

    const auto aimCfg = FightSkillAim::GetCfg(cast.skillId);
    const auto member = caster ? caster->team->GetMember(cast.girlIndex) : nullptr;
    // Tests the values as they were received; they are bounded only afterwards.
    if (!member || !aimCfg || !IsFinite(cast)) return true;

    cast.aimDirection = Plausible(cast.aimDirection);
    cast.range = PlausibleLength(cast.range);
    cast.moveDirection = Plausible(cast.moveDirection);
    // She is turned before the cast, so that it starts from the direction the server sent. The use
    // count and the tactics check aren't repeated here, as the server has already decided.
    member->Object()->SetForward(forward);
    Cast(*member->playerController, cast, aimCfg, caster->IsLocalPlayer());
    return true;
}

void MessageNotifyReload::SendToClient(RoomPlayer& player, float NextReloadTime, int memberIndex) {
    Sending::ToClient(player, Command::ReloadAmmo, NextReloadTime, memberIndex);
}

bool MessageNotifyReload::Process(RoomPlayer& player, MemReader& reader) {
    const float nextReloadTime = Plausible(reader.ReadFloat());
    const int memberIndex = reader.ReadInt();
    // The body names no player: the squad is that of the player handed to Process.
    player.team->ChangeBullet(nextReloadTime, memberIndex);
    return true;
}

void MessageNotifyFixAI::SendToAllPlayer(int unitIndex, int stateId, int randomOffset, Vec3 position,
                                         Rotation rotation) {
    Sending::ToAll<MessageNotifyFixAI>(unitIndex, stateId, randomOffset, position, rotation);
}

void MessageNotifyFixAI::SendToClient(RoomPlayer& player, int unitIndex, int stateId, int randomOffset, Vec3 position,
                                      Rotation rotation) {
    Sending::ToClient(player, Command::NotifyFixAI, unitIndex, stateId, randomOffset, position, rotation);
}

bool MessageNotifyFixAI::Process(RoomPlayer&, MemReader& reader) {
    const auto unit = Game::DamageCompentList::Instance().FindByIndex(static_cast<std::uint16_t>(reader.ReadInt()));
    const int stateId = reader.ReadInt();
    const int randomOffset = reader.ReadInt();
    const Vec3 position = Plausible(reader.ReadVec3());
    const Rotation rotation = Plausible(reader.ReadQuaternion());

    // A unit that isn't found, or that has no npcAISync, is passed over.
    if (unit && unit->npcAISync) unit->npcAISync->GotoState(stateId, randomOffset, position, rotation);
    return true;
}
} // namespace Online
