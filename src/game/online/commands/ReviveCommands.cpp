/*
 * Spreads the news of girls who fall, are rescued and return, and handles two requests from
 * clients: the paid revive and the developers' kill or revive. A notification goes from
 * SendToAllPlayer through Sending::ToAll to SendToClient for each player of the room; its Process
 * finds the unit or player by index and updates the girl or the marker above her. Markers are made
 * and destroyed by HUD_Hp and reached through the girl's DeadSave. The debug command sends no
 * notification: it changes the girl and her squad directly, then writes her revive record, in that
 * order.
 */
#include "game/online/commands/ReviveCommands.h"
#include "core/Lua.h"
#include "engine/ui/Image.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/overlay/HUD_Hp.h"
#include "game/hud/screen/HudTools.h"
#include "game/online/FightConfig.h"
#include "game/online/OnlineProto.h"
#include "game/online/commands/Sending.h"
#include "game/online/coop/FightRevive.h"
#include "game/online/link/Plausible.h"
#include "game/online/room/BaseRoom.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/units/DamageStatus.h"
#include "game/utils/Utils.h"

namespace Online {
using namespace Engine;
using Game::Fight, Game::HUD_Hp, Game::TeamFighting, Game::TeamMember;

namespace {
constexpr int ReviveSkill = 400001;

// The index travels as an int but is looked up by its low 16 bits. The result can be null, so
// callers test it before use.
std::shared_ptr<Game::DamageCompent> ReadUnit(MemReader& reader) {
    return Game::DamageCompentList::Instance().FindByIndex(static_cast<std::uint16_t>(reader.ReadInt()));
}

// Gives null both for an unknown unit and for one that has no PlayerController, so handlers need a
// single test.
Ref<SchoolPlayerController> ReadGirl(MemReader& reader) {
    const auto unit = ReadUnit(reader);
    return unit ? unit->PlayerController : nullptr;
}

// ---- The markers over fallen girls

enum class Marker { Rescue, Danger };

// A marker that she has already stays where it is.
void ShowMarker(SchoolPlayerController& girl, Vec3 position, Marker kind, float seconds) {
    // Without a HUD no marker can be made, which is why DeadSave is tested again on the next line.
    if (!girl.DeadSave && HUD_Hp::ins) HUD_Hp::ins->InstantiateGirlSave(girl, position);
    if (!girl.DeadSave) return;

    Game::DeadSave& marker = *girl.DeadSave;
    // Exactly one of the two children is shown. A marker that stood for danger thus turns into a
    // rescue marker, or back, without being made anew.
    Game::Hud::Show(marker.save->Child("Add"), kind == Marker::Rescue);
    Game::Hud::Show(marker.save->Child("Danger"), kind == Marker::Danger);
    marker.InitAdd(kind == Marker::Rescue);
    marker.nowTime = seconds;
    marker.fill->SetFillShare(Game::Hud::Share(seconds, marker.allTime));
}

void RemoveMarker(SchoolPlayerController& girl) {
    if (HUD_Hp::ins) HUD_Hp::ins->DestroyDeadSave(girl);
}

// The marker, its `save` object and the child are tested in turn, since a girl who isn't down has
// no marker at all.
bool ShowsDanger(const SchoolPlayerController& girl) {
    const auto danger = girl.DeadSave && girl.DeadSave->save ? girl.DeadSave->save->Child("Danger") : nullptr;
    return danger && danger->IsActive();
}

// ---- The developers' command

DamageStatusRevive& RecordOf(const TeamMember& girl) {
    return girl.playerController->DamageCom()->damageStatus->GetStatusRevive();
}

void DebugKill(const Ref<TeamMember>& girl, bool withSquad) {
    if (!girl->IsAlive()) return;
    TeamFighting& team = *girl->teamFighting;
    // Counted while she still lives. If two girls are alive and both are killed, the first call
    // sees 2 and the second sees 1, so only the second marks the squad as dead.
    const bool isLast = team.AliveGirlCount == 1;

    girl->playerController->DamageCom()->SetCurrHitPoint(0);
    girl->playerController->DealDie();
    girl->playerController->DeadSave = nullptr;
    FightRevive::Ins->Add(girl);
    girl->DeathPos = girl->lastPosition;
    girl->NextSendRescueTime = 0;

    team.NextSendRemainTime = TeamFighting::MaxTeamRemainTime();
    if (isLast) {
        team.IsTeamDead = true;
        team.TeamRemainTime = TeamFighting::MaxTeamRemainTime();
    }
    // The state follows the command, not the count: with the whole squad chosen, even the first
    // girl is recorded as TeamDead while the others still stand.
    RecordOf(*girl).OnDeath();
    RecordOf(*girl).Update(withSquad ? ReviveState::TeamDead : ReviveState::Dead, /*rescueTime=*/0, /*remainTime=*/0);
}

// Undoes DebugKill. The squad's flags are cleared even when a single girl returns, because one
// living girl is enough for the squad not to be dead.
void DebugRevive(const Ref<TeamMember>& girl, bool withSquad) {
    if (girl->IsAlive()) return;

    girl->Object()->SetActive(true); // a lost squad is hidden
    girl->OnlineRevive(withSquad);
    girl->ReviveClear();
    FightRevive::Ins->Remove(girl);
    girl->teamFighting->IsTeamDead = false;
    girl->teamFighting->NeedMoneyForLive = false;
    RecordOf(*girl).Update(ReviveState::Alive, /*rescueTime=*/0, /*remainTime=*/0);
}

// Casts the revive skill and records DebugEffect, without touching her hit points or the squad's
// flags.
void PreviewRevive(const TeamMember& girl) {
    girl.playerController->CastSkill(ReviveSkill, /*level=*/1);
    RecordOf(girl).Update(ReviveState::DebugEffect, /*rescueTime=*/0, /*remainTime=*/0);
}
} // namespace

void MessageNotifyDeath::SendToAllPlayer(const OnTakeDamageInfo& killer, int unitIndex) {
    Sending::ToAll<MessageNotifyDeath>(killer, unitIndex);
}

void MessageNotifyDeath::SendToClient(RoomPlayer& player, const OnTakeDamageInfo& killer, int unitIndex) {
    // A death without a launcher is sent with index 0. Process doesn't need the killer: if none is
    // found, the launcher it passes on is null.
    const int killerIndex = killer.Launcher ? killer.Launcher->Index() : 0;
    Sending::ToClient(player, Command::NotifyDeath, killer.SkillId, killerIndex, unitIndex);
}

bool MessageNotifyDeath::Process(RoomPlayer&, MemReader& reader) {
    const int skillId = reader.ReadInt();
    const auto killer = ReadUnit(reader);
    const auto dead = ReadUnit(reader);

    if (dead && dead->Controller)
        dead->Controller->NotifyDeath({.SkillId = skillId, .Launcher = killer ? killer->Controller : nullptr});
    return true;
}

void MessageNotifyRevive::SendToAllPlayer(int unitIndex) { Sending::ToAll<MessageNotifyRevive>(unitIndex); }

void MessageNotifyRevive::SendToClient(RoomPlayer& player, int unitIndex) {
    Sending::ToClient(player, Command::NotifyRevive, unitIndex);
}

bool MessageNotifyRevive::Process(RoomPlayer&, MemReader& reader) {
    const auto girl = ReadGirl(reader);
    if (!girl) return true;

    girl->member->OnlineRevive(/*IsTeam=*/false);
    RemoveMarker(*girl);
    // With one girl standing the squad is no longer lost, so the danger markers of the others go
    // too. A marker that shows a rescue stays, because that girl's rescue is a matter of its own.
    for (const auto& other : girl->member->teamFighting->members)
        if (ShowsDanger(*other->playerController)) RemoveMarker(*other->playerController);
    return true;
}

void MessageNotifyIsInRevive::SendToAllPlayer(int unitIndex, float time, Vec3 position) {
    Sending::ToAll<MessageNotifyIsInRevive>(unitIndex, time, position);
}

void MessageNotifyIsInRevive::SendToClient(RoomPlayer& player, int unitIndex, float time, Vec3 position) {
    // The types of these values choose the format in Sending::Put, so they must match the ReadInt,
    // ReadFloat and ReadVec3 of Process, in that order.
    Sending::ToClient(player, Command::NotifyStartRevive, unitIndex, time, position);
}

bool MessageNotifyIsInRevive::Process(RoomPlayer&, MemReader& reader) {
    const auto girl = ReadGirl(reader);
    const float time = Plausible(reader.ReadFloat());
    const Vec3 position = Plausible(reader.ReadVec3());

    if (girl) ShowMarker(*girl, position, Marker::Rescue, time);
    return true;
}

void MessageNotifyEndRevive::SendToAllPlayer(int unitIndex) { Sending::ToAll<MessageNotifyEndRevive>(unitIndex); }

void MessageNotifyEndRevive::SendToClient(RoomPlayer& player, int unitIndex) {
    Sending::ToClient(player, Command::NotifyEndRevive, unitIndex);
}

bool MessageNotifyEndRevive::Process(RoomPlayer&, MemReader& reader) {
    if (const auto girl = ReadGirl(reader)) RemoveMarker(*girl);
    return true;
}

void MessageNotifyTeamDead::SendToAllPlayer(int playerIndex, float remainTime) {
    Sending::ToAll<MessageNotifyTeamDead>(playerIndex, remainTime);
}

void MessageNotifyTeamDead::SendToClient(RoomPlayer& player, int playerIndex, float remainTime) {
    Sending::ToClient(player, Command::NotifyTeamDead, playerIndex, remainTime);
}

bool MessageNotifyTeamDead::Process(RoomPlayer&, MemReader& reader) {
    const auto fallen = Fight::Ins->room->FindPlayerByIndex(reader.ReadInt());
    const float remainTime = Plausible(reader.ReadFloat());
    if (!fallen) return true;

    // Each girl of the squad gets the same remaining time. The position matters only for those who
    // have no marker yet.
    for (const auto& girl : fallen->team->members)
        ShowMarker(*girl->playerController, girl->lastPosition, Marker::Danger, remainTime);
    return true;
}

void MessageNotifyTeamAlreadyDead::SendToAllPlayer(int playerIndex) {
    Sending::ToAll<MessageNotifyTeamAlreadyDead>(playerIndex);
}

void MessageNotifyTeamAlreadyDead::SendToClient(RoomPlayer& player, int playerIndex) {
    Sending::ToClient(player, Command::NotifyTeamAlreadyDead, playerIndex);
}

bool MessageNotifyTeamAlreadyDead::Process(RoomPlayer&, MemReader& reader) {
    const auto lost = Fight::Ins->room->FindPlayerByIndex(reader.ReadInt());
    if (!lost) return false;

    for (const auto& girl : lost->team->members) RemoveMarker(*girl->playerController);
    // Everyone removes the lost squad's markers, but only the client whose own squad it was tells
    // the Lua side.
    if (lost == Fight::GetLocalPlayer()) Game::Lua::Call("PvpClient.TeamAlreadyDead");
    return true;
}

void MessageNotifyTeamRevive::SendToServer() { Sending::ToServer(Command::NotifyTeamRevive); }

bool MessageNotifyTeamRevive::Process(RoomPlayer& player, MemReader&) {
    if (!Game::Utils::CanRevive()) return false;
    // Comes before the test for a running request, so a repeated request holds the countdown again
    // although it doesn't apply for a second payment.
    if (!FightRevive::Ins->HoldCountdown(player.team)) return true;
    if (player.IsInMoneyRevive || !player.team->IsTeamDead) return true;

    // The count includes this request: the first revive is priced with GetReviveCost(1), the next
    // with GetReviveCost(2). IsInMoneyRevive is set along with it, so a repeat of the request
    // can't raise the count and the price.
    const int count = ++player.MoneyReviveCount;
    player.IsInMoneyRevive = true;
    Game::OnlineProto::ApplyRevive(player.RoleId(), FightConfig::GetReviveCost(count), count);
    return true;
}

void MessageDebugDeathAndRevive::SendToServer(int memberIndex, int action) {
    Sending::ToServer(Command::DebugOnlineDead, memberIndex, action);
}

bool MessageDebugDeathAndRevive::Process(RoomPlayer& player, MemReader& reader) {
    const int memberIndex = reader.ReadInt();
    const int action = reader.ReadInt();
    // The action must be valid even for PreviewEffects, which then makes no use of it.
    if (!FightConfig::IsOpenGM || (action != Kill && action != Revive)) return true;

    const auto act = action == Kill ? DebugKill : DebugRevive;
    const auto members = player.team->members;
    // The index is tried as AllMembers, then as a girl, and last as PreviewEffects, so 10 means
    // the preview only while the squad has no member 10. With AllMembers, girls who are already in
    // the wanted state are passed over by the action itself.
    if (memberIndex == AllMembers) {
        for (const auto& girl : members) act(girl, /*withSquad=*/true);
    } else if (const auto girl = player.team->GetMember(memberIndex)) {
        act(girl, /*withSquad=*/false);
    } else if (memberIndex == PreviewEffects) {
        for (const auto& member : members) PreviewRevive(*member);
    }
    return true;
}
} // namespace Online
