// Puts another girl into a slot of the local squad, or empties the slot, while an offline fight runs.
#include "core/Logger.h"
#include "core/events/Timer.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/skills/SkillCDDebuger.h"
#include "game/fight/auto/AutoController.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/SingleFighting.h"
#include "game/fight/level/SingleUIInterface.h"
#include "game/fight/sound/LevelSound.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/screen/UI_Fight.h"
#include "game/online/FightConfig.h"
#include "game/online/room/RoomPlayer.h"
#include "game/utils/Utils.h"

namespace Game {
using namespace Engine;
using Online::RoomPlayer;
using Data = std::shared_ptr<PlayerFightingData>;

namespace {
// Slots run from 0 to 2, so a squad holds at most three girls.
constexpr int LastSlot = 2;
constexpr float SelectDelaySeconds = 0.1f;

// Returns null when there is no screen, or when the current one is of another kind.
std::shared_ptr<SingleUIInterface> ScreenRecords() {
    return std::dynamic_pointer_cast<SingleUIInterface>(UIFightInterface::Current);
}

// Adds a girl's share to the maximum, or takes it off when `change` is negative. The current
// shield is cut down to the new maximum but not raised: from 700 of 700, -200 gives 500 of 500,
// and +300 then gives 500 of 800.
void GrowShield(TeamFighting& team, int change) {
    team.initMaxShield += change;
    team.maxShield = team.initMaxShield;
    if (const auto capacity = static_cast<float>(team.maxShield); team.currShield() > capacity)
        team.SetCurrShield(capacity);
}

// Runs from a timer, so it looks up the squad and the girl afresh: either may be gone, or the girl
// dead, by then.
void Select(int slot) {
    const auto team = Fight::GetLocalTeam();
    const auto member = team ? team->GetMember(slot) : nullptr;
    if (member && member->IsAlive() && UIFightInterface::Current) UIFightInterface::Current->SetCurFightGirlIdx(slot);
}

void ShowOnScreen(const TeamMember& member, int slot) {
    const PlayerFightingData& data = *member.data;
    if (const auto records = ScreenRecords()) records->SetPlayer(member.Object(), member.playerController->Index());
    if (!UI_Fight::Ins) return;

    UI_Fight::Ins->SetSkill(data.girlInfo, slot);
    UI_Fight::Ins->ChangeGirl(data.GirlID, static_cast<int>(data.attributeType), slot);
}

// Fills a slot, whether it is taken or is the next free one. The data goes into the player's list
// and the member before ChangeModel runs, and the shield and skills are set up after it, from the
// member as she then is.
void Join(RoomPlayer& player, const Data& data, int slot) {
    TeamFighting& team = *player.team;
    if (SkillCDDebuger::IsShortCD() && data->tacticalSkill1) data->tacticalSkill1->maxCD = SkillCDDebuger::ShortCDTime;
    // Makes the list long enough for the slot; the new places are filled with this girl's data.
    if (std::ssize(player.fightData) <= slot) player.fightData.resize(static_cast<std::size_t>(slot) + 1, data);
    player.fightData[static_cast<std::size_t>(slot)] = data;

    // A slot equal to the member count is new, so a member is added. Below that, the member
    // already there is kept and given new data.
    const auto outgoing = slot < team.memberCount() ? team.GetMember(slot) : team.AddMember(data);
    outgoing->data = data;
    data->tacticalSkill2 = team.TeamMoveSkill;
    if (const auto records = ScreenRecords()) records->ReflashGirlInfo(slot, data);
    team.ChangeModel(outgoing, /*clear=*/false, /*isAssist=*/false);

    ShowOnScreen(*team.GetMember(slot), slot);
    GrowShield(team, team.GetMember(slot)->ActualShield);
    // The whole squad gets its skills set up again, not just the newcomer.
    for (const auto& member : team.members) {
        member->playerController->DoInitGirlSkill(player.team, member->data);
        member->autoController->SetSkill();
    }
    Timer::Add(SelectDelaySeconds, [slot] { Select(slot); });
}

void Leave(RoomPlayer& player, int slot) {
    const auto member = player.team->GetMember(slot);
    // The player's list may be shorter than the squad, and erasing past its end would be
    // undefined.
    if (!member || slot >= std::ssize(player.fightData)) return;

    player.team->ChangeModel(member, /*clear=*/true, /*isAssist=*/false);
    // Later entries move down by one: with slot 0 of three emptied, slots 1 and 2 become 0 and 1.
    player.fightData.erase(player.fightData.begin() + slot);
    SingleUIInterface::CloseGaps();
}

// Brings the whole squad to full, not only the girl who joined.
void Restore(TeamFighting& team, bool startsCooldowns) {
    for (const auto& member : team.members) {
        SchoolPlayerController& girl = *member->playerController;
        if (girl.IsDead()) girl.Resurrection(/*hpPercent=*/100);
        girl.SetCurrHitPoint(girl.MaxHitPoint());
        girl.ClearCD();
        // This has to follow ClearCD, which would otherwise wipe the cooldown just started.
        if (startsCooldowns && member->data->tacticalSkill1) member->data->tacticalSkill1->EnterCD();
    }
    team.ShareMoveSkillCharges(); // ClearCD has dropped them
    // Comes last, so that the shield is filled to the maximum that holds once the fallen are up
    // again.
    team.SetCurrShield(static_cast<float>(team.maxShield));
}
} // namespace

// Null `data` empties the slot. Slots must stay without gaps, so the index may be at most the
// member count: in a squad of one, 0 replaces, 1 adds and 2 is logged as an error. An online
// fight, or an index above LastSlot, is ignored silently. `skillEnterCD` matters only together
// with Recover.
void Utils::ChangeGirl(const Data& data, int changeIndex, bool Recover, bool skillEnterCD) {
    const auto player = Fight::GetLocalPlayer();
    if (!player || !player->team || Online::FightConfig::IsOnline() || changeIndex > LastSlot) return;
    TeamFighting& team = *player->team;
    if (changeIndex < 0 || changeIndex > team.memberCount()) {
        Logger::Error("ChangeGirl: a squad of {0} has no slot {1}", team.memberCount(), changeIndex);
        return;
    }

    // The share of a fallen girl has left the shield already.
    KillGirlSummon(changeIndex);
    // A slot that is about to be added has no outgoing girl, and nothing is taken off the shield.
    if (const auto outgoing = team.GetMember(changeIndex); outgoing && outgoing->IsAlive())
        GrowShield(team, -outgoing->ActualShield);

    if (data)
        Join(*player, data, changeIndex);
    else
        Leave(*player, changeIndex);
    if (data && Recover) Restore(team, skillEnterCD);

    // Members may have been replaced or moved by now, so the squad's automatic control, its count
    // of the living and the automatic skills are applied again.
    for (const auto& member : team.members)
        if (member->IsOnField()) member->SetAutoController(team.bAutoController);
    team.CountAliveGirls();
    player->SetAutoSkill(SingleFighting::AutoSkill());
    LevelSound::Ins().InitGirlSequence();
}
} // namespace Game
