// Shortcuts into the running battle, for scripts and the developers' keys.
#include "game/camera/CameraEffects.h"
#include "game/combat/bullets/SchoolLightning.h"
#include "game/combat/damage/BreakState.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/config/records/Levels.h"
#include "game/config/records/Online.h"
#include "game/config/settings/Configure.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/level/LevelChallenge.h"
#include "game/fight/level/SingleFighting.h"
#include "game/fight/monsters/SchoolAICharacter.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/results/DamageStatistic.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/controls/FightAutoCheck.h"
#include "game/hud/screen/UI_FightProxy.h"
#include "game/maps/Map.h"
#include "game/net/ReConnection.h"
#include "game/online/FightConfig.h"
#include "game/online/commands/GmCommands.h"
#include "game/online/commands/ReviveCommands.h"
#include "game/online/room/ClientRoom.h"
#include "game/online/room/RoomPlayer.h"
#include "game/ui/dialogs/MessageBox.h"
#include "game/utils/RunState.h"
#include "game/utils/Utils.h"

namespace Game {
using namespace Engine;
using Online::FightConfig;

namespace {
// Highest id that OnlineReviveDebug accepts, itself included; the lowest is -1.
constexpr int LastDebugReviveId = 10;

// One set of values that Invincible copies into the squad, with the message that announces it.
struct ShieldTuning {
    float stableShare, injuredShare, resetSeconds;
    const char* toast;
};

// Invincible tells which set is in force by stableShare alone, so that field must differ between
// the two.
constexpr ShieldTuning InvincibleShield{1, 1, 0.1f, "开启无敌模式"};
constexpr ShieldTuning MortalShield{0.002f, 0, 8, "关闭无敌模式"};

// Returns null when no fight is running, so callers test one pointer for both the fight and its
// room.
std::shared_ptr<Online::BaseRoom> CurrentRoom() { return Fight::Ins ? Fight::Ins->room : nullptr; }

// Returns null without a local squad; callers must test the result before they use the slot.
Ref<TeamMember> LocalMember(int slot) {
    const auto team = Fight::GetLocalTeam();
    return team ? team->GetMember(slot) : nullptr;
}

// Returns the local squad; the automatic PvP test has none, and takes the first player's.
std::shared_ptr<TeamFighting> SteeredTeam() {
    if (const auto team = Fight::GetLocalTeam()) return team;

    const auto room = CurrentRoom();
    return RunState::isPvpTest && room && !room->players.empty() ? room->players.front()->team : nullptr;
}

// A dead girl is left as she is. Her IsHide isn't set here, so a later Show doesn't activate her
// object either.
void Hide(const TeamMember& member) {
    SchoolPlayerController& girl = *member.playerController;
    if (girl.IsDead()) return;

    girl.IsHide = true;
    member.Object()->SetActive(false);
    girl.HideAllEffect();
}

// Undoes Hide, and so acts just on girls whose IsHide is set. An assist who isn't assisting at the
// moment stays hidden and keeps the flag, which lets a later call bring her back.
void Show(const TeamMember& member) {
    SchoolPlayerController& girl = *member.playerController;
    if (!girl.IsHide || (member.data->IsAssist && !member.isAssisting)) return;

    member.Object()->SetActive(true);
    girl.IsHide = false;
    girl.ShowAllEffect();
    girl.OnlineRecoveryNormalState();
}
} // namespace

// Prefers the unit's own generator and falls back to the room's. `obj` must not be null. It throws
// when the object has no damage component to ask and there is no room either, because no generator
// is left to return.
Online::Random& Utils::GetRandom(const ObjectPtr& obj) {
    if (auto unit = obj->Get<SchoolBaseController>(); unit && unit->DamageCom()) return unit->DamageCom()->random;
    if (!Fight::Ins || !Fight::Ins->room)
        throw Engine::Error(obj->Describe() + " isn't a unit, and there is no fight.");
    return Fight::Ins->room->random;
}

// Kills what the girl in this slot has summoned. ChangeGirl calls it before the slot changes
// hands, while the slot still leads to the outgoing girl.
void Utils::KillGirlSummon(int girlIdx) {
    const auto member = LocalMember(girlIdx);
    if (!member) return;

    // The summons are gathered first and killed afterwards, so the walk over ComList is finished
    // before any death can alter that list.
    std::vector<Ref<SchoolAIController>> summons;
    for (const auto& unit : DamageCompentList::Instance().ComList) {
        const auto monster = unit->Controller.As<SchoolAIController>();
        // The match is on the controller's Index, not on the slot number passed in.
        if (monster && monster->SummonFrom && monster->SummonFrom->Index() == member->playerController->Index())
            summons.push_back(monster);
    }

    // The summon listed last dies first: A, B, C are told in the order C, B, A.
    std::ranges::reverse(summons);
    for (const auto& summon : summons)
        summon->character()->NotifySuicide(/*inSuicide=*/true, /*isDestoryImmediately=*/false, /*forceDestroy=*/true);
}

void Utils::HiddenTeamPlayer(bool flag) {
    const auto team = Fight::GetLocalTeam();
    if (!team) return;
    for (const auto& member : team->members) {
        if (flag)
            Hide(*member);
        else
            Show(*member);
    }
}

// Shifts the squads of all players in the room by `n` along the world's right axis, whichever way
// the girls face; a negative `n` moves them left. Without a room the list is empty and nothing
// moves.
void Utils::PushGirl(float n) {
    for (const auto& player : GetPvpRoomPlayersInfo().value_or(RoomPlayers())) {
        if (!player->team) continue;
        for (const auto& member : player->team->members)
            member->Object()->SetPosition(member->Position() + Vec3::Right * n);
    }
}

Utils::ObjectPtr Utils::GetLevelPlayer() {
    const auto team = Fight::GetLocalTeam();
    return team && team->leader ? team->leader->Object() : nullptr;
}

void Utils::RevivePlayer(int idx) {
    if (const auto member = LocalMember(idx)) member->playerController->Revive(/*isTeam=*/false);
}

void Utils::ReviveTeam() {
    GameMode::SetOnlineLook(false);
    Online::MessageNotifyTeamRevive::SendToServer();
}

// An offline fight leaves `level` null, so the answer there is false and the level's setting isn't
// consulted.
bool Utils::CanRevive() {
    const auto level = FightConfig::IsOnline() ? FightConfig::GetCurrentInfo() : nullptr;
    return level && level->CanPayRevive;
}

// Prices the next revive, hence the + 1: a player who has paid twice is told the cost of the
// third. Without a local player it returns 0, which here doesn't mean a free revive.
int Utils::GetReviveMoney() {
    const auto player = Fight::GetLocalPlayer();
    return player ? FightConfig::GetReviveCost(player->MoneyReviveCount + 1) : 0;
}

// Drops the request silently unless the id is from -1 to 10, the type is 0 or 1, and this is an
// online client.
void Utils::OnlineReviveDebug(int id, int type) {
    if (id < -1 || id > LastDebugReviveId || (type != 0 && type != 1) || !FightConfig::IsOnlineClient()) return;
    Online::MessageDebugDeathAndRevive::SendToServer(id, type);
}

// Switches between the two shield sets. The squad's own StableShieldPre holds the state, so there
// is no separate flag: a value of 1 leads to MortalShield, and any other value to
// InvincibleShield. The exact float comparison works because the 1 was assigned from the same
// constant.
void Utils::Invincible() {
    const auto team = Fight::GetLocalTeam();
    if (!team || !Map::isFight()) return;

    const ShieldTuning& next = team->StableShieldPre == InvincibleShield.stableShare ? MortalShield : InvincibleShield;
    team->StableShieldPre = next.stableShare;
    team->InjuredShieldPre = next.injuredShare;
    team->resetShieldTime = next.resetSeconds;
    MessageBox::Simple(next.toast);
}

// Unlike Invincible, it keeps its state in isOpen, which outlives the call. The flag flips only
// after the check for a running fight, so a refused call changes nothing.
void Utils::NpcInvincible() {
    if (!Fight::GetLocalTeam() || !Map::isFight()) return;

    isOpen = !isOpen;
    // Only monsters listed at this moment are changed. One that joins the list later isn't touched
    // until the next call.
    for (const auto& unit : DamageCompentList::Instance().ComList) {
        if (!unit->Controller.As<SchoolAIController>()) continue;
        unit->nInvincible = isOpen ? 1 : 0;
        unit->bInvincibleHint = !isOpen;
    }
    MessageBox::Simple(isOpen ? "怪物无敌开启" : "怪物无敌关闭");
}

void Utils::GM_KillAllEnemy() { Online::MessageKillAllEnemy::SendToServer(); }

// An online client can only ask the server for the pause; otherwise the pause is toggled here at
// once.
void Utils::PauseGame() {
    if (FightConfig::IsOnlineClient())
        Online::MessagePauseGame::SendToServer();
    else
        Online::MessagePauseGame::Toggle();
}

void Utils::SetForbidEnemy() {
    if (FightConfig::IsOnlineClient()) Online::MessageForbidEnemy::SendToServer();
}

void Utils::KillBattleBot(int count) {
    const auto player = Fight::GetLocalPlayer();
    if (player && FightConfig::IsOnlineClient()) Online::MessageKillBot::SendToServer(player->index, count);
}

// Reads or writes, depending on whether `val` is given. After a write, true means that the value
// was set, not that the automatic control is on: B_AutoController(false) also returns true.
// Without a squad both forms return false.
bool Utils::B_AutoController(std::optional<bool> val) {
    const auto team = SteeredTeam();
    if (!team) return false;
    if (!val) return team->bAutoController;

    team->SetAutoController(*val);
    return true;
}

// Returns -1 when there is no squad. A write goes through SingleFighting instead of straight to
// the squad, and hands back the number it was given; a read takes the squad's own value.
int Utils::B_AutoSkill(std::optional<int> val) {
    const auto team = SteeredTeam();
    if (!team) return -1;
    if (!val) return static_cast<int>(team->bAutoSkill);

    SingleFighting::SetAutoSkill(static_cast<std::uint32_t>(*val));
    return *val;
}

void Utils::OpenAutoFight(bool open) { FightAutoCheck::SetOpen(open); }

void Utils::ShowUIPvpFight(bool val) { UI_FightProxy::ShowUIFightPvp(val); }

// Hands out a copy of the list, so a caller may loop over it while the room's own list changes.
// Without a room the result is empty, and scripts see nil.
std::optional<Utils::RoomPlayers> Utils::GetPvpRoomPlayersInfo() {
    const auto room = CurrentRoom();
    return room ? std::optional(room->players) : std::nullopt;
}

// With Recovery false both numbers are ignored and the usual ones return: (3, 0.2, true) sets 3
// and 0.2, while (3, 0.2, false) sets 1 and 0.5.
void Utils::SetActMonsterParameter(float breakRate, float DamageReduce, bool Recovery) {
    constexpr float UsualDamageReduce = 0.5f;
    BreakState::BreakRate = Recovery ? breakRate : 1;
    BreakState::DamageReduce = Recovery ? DamageReduce : UsualDamageReduce;
}

void Utils::PlayKillMonsterAnimation(float playtime, float strength) { KillMonsterAnimation::Play(playtime, strength); }

int Utils::GetOfflineMonsLevelInConfig() { return Configure::Get("Game", "OfflineMonsLevel", 0); }

std::shared_ptr<ChallengeAttribute> Utils::GetChallengeAttribute(int chapter, int index, int diff) {
    return LevelChallenge::GetChallengeAttribute(chapter, index, diff);
}

// Lists the keys of Attr first and those of Appoint after them. A key that is in both appears
// twice.
std::vector<std::string> Utils::GetChallengeAttributeKeys(const ChallengeAttribute& attr) {
    std::vector<std::string> keys;
    for (const auto& [key, values] : attr.Attr) keys.push_back(key);
    for (const auto& [key, items] : attr.Appoint) keys.push_back(key);
    return keys;
}

std::string Utils::GetFightGirlNameByIdx(int idx) {
    const auto girl = DamageStatistic::GetGirlInfoById(idx);
    return girl ? girl->girlName : "";
}

// A girl without a record yields 0, the same as one who has dealt no damage.
int Utils::GetFightTotalDamageByIdx(int idx) {
    const auto girl = DamageStatistic::GetGirlInfoById(idx);
    return girl ? girl->totalDamage : 0;
}

int Utils::GetFightSkillDamageByIdx(int idx) {
    const auto girl = DamageStatistic::GetGirlInfoById(idx);
    return girl ? girl->skillDamage : 0;
}

// True turns the check off, as the flag it sets says "close".
void Utils::OpenAndCloseLightingCheck(bool bVal) { SchoolLightning::isCloseCheck = bVal; }

bool Utils::IsOffline() { return UNet::ReConnection::IsOffline(); }

// Only a ClientRoom can reconnect. The cast gives null for another kind of room, and also for no
// room, so both cases do nothing.
void Utils::OnReconnetOnline() {
    if (const auto room = std::dynamic_pointer_cast<Online::ClientRoom>(CurrentRoom())) room->Reconnect();
}
} // namespace Game
