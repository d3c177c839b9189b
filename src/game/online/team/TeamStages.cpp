/*
 * Runs a team fight from the countdown to the drops on the map. The ready stage places the squads,
 * holds them with a skill state and, once its timer ends, asks the stage manager for the fighting
 * stage, whose OnEnter lifts that state. From then on OnSecond advances a counter on the room
 * server, which selects the items and skills that fall due. A drop changes both the places on the
 * map and the room's shared record, and clients rebuild their places from such records in the
 * OnReceive methods. Picks are settled on the server, which takes the object, updates the record
 * and serves the squad's leader.
 */
#include "game/online/team/TeamStages.h"
#include "core/events/Timer.h"
#include "engine/random/Random.h"
#include "engine/reflect/Register.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/monsters/Headings.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/online/FightConfig.h"
#include "game/online/commands/GrowthCommands.h"
#include "game/online/room/BaseRoom.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/status/RoomStatus.h"
#include "game/online/team/KillData.h"
#include "game/online/team/Leaders.h"
#include "game/online/team/OccupyData.h"
#include "game/online/team/OccupyPoint.h"
#include "game/online/units/DamageStatus.h"
#include <numeric>

namespace Online {
using namespace Engine;
using Game::Fight;
using Game::GameMode;
using Game::Timer;
using DroppedSkill = TeamFightConfig::RandomSkill::SkillData;

REGISTER(BattleTeamReadyStage, BattleTeamFightingStage, BattleTeamEndStage)

namespace {
// Both JoinPlayer methods must use this same id: the ready stage adds the state, and the fighting
// stage removes it.
constexpr int WaitingSkill = 90018;
constexpr int ReadySeconds = 10;
constexpr int FightingSeconds = 300;
constexpr int SkillItemType = 1;        // the one kind of item that has an effect
constexpr float MaxPickDistance = 4.5f; // metres; a client's girl runs ahead of the server's

// Needs a running fight that already has its room and room status, since no pointer on the way is
// checked.
RoomStatusGlobalSkill& DropRecord() { return Fight::Ins->room->roomStatus->RoomGlobalSkill(); }

int DrawCount(const TeamFightConfig::DropItemData& row) {
    if (row.Num.empty()) return 0;
    // One number is a fixed count, two are a range with both ends included. Random::Int leaves out
    // its upper bound, hence the + 1: {2, 4} draws from Int(2, 5) and gives 2, 3 or 4.
    return row.Num.size() < 2 ? row.Num[0] : Engine::Random::Int(row.Num[0], row.Num[1] + 1);
}

// Removes one of the places at random, and returns it.
std::uint8_t DrawPlace(std::vector<std::uint8_t>& places) {
    // The list must not be empty, or there would be no element to read and erase. Callers check
    // this first.
    const auto drawn = places.begin() + Engine::Random::Int(0, static_cast<int>(places.size()));
    const std::uint8_t place = *drawn;
    places.erase(drawn);
    return place;
}

// Removes one of the skills by weight, and returns it. The first has one chance more than its weight, the last one
// less.
DroppedSkill DrawSkill(std::vector<DroppedSkill>& skills) {
    int total = 0;
    for (const DroppedSkill& skill : skills) total += skill.weight;

    // With weights 30, 50 and 20, rest runs from 0 to 99. 0 to 30 take the first skill, 31 to 80
    // the second and 81 to 99 the last. The test against end() keeps the walk on the last skill
    // whatever the weights are.
    int rest = Engine::Random::Int(0, total);
    auto drawn = skills.begin();
    while (rest > drawn->weight && drawn + 1 != skills.end()) {
        rest -= drawn->weight;
        ++drawn;
    }

    const DroppedSkill skill = *drawn;
    skills.erase(drawn);
    return skill;
}
} // namespace

// ---- Waiting

std::vector<Ref<SceneObject>> BattleTeamReadyStage::GetChilds(const ObjectRef& parent) {
    return parent ? parent->Children() : std::vector<ObjectRef>();
}

void BattleTeamReadyStage::SpawnPlayer(const ObjectRef& bronPlace) {
    const std::array groups{GetChilds(bronPlace->Child("Group1")), GetChilds(bronPlace->Child("Group2"))};
    // Counts the places used up in each group, so the two teams fill their groups independently,
    // whatever the order of the players.
    std::array<std::size_t, 2> used{};

    int spawnIndex = 0;
    for (const auto& player : Fight::Players()) {
        const std::size_t team = TeamSlot(player->teamId);
        // A squad that finds its group full, or the group missing, spawns at the parent place
        // itself. With two children in a group, the third squad of that team lands there.
        const ObjectRef place = used[team] < groups[team].size() ? groups[team][used[team]++] : bronPlace;
        player->team->SpawnPlayer(player->fightData, place, spawnIndex++);
    }
}

void BattleTeamReadyStage::OccupySpawnPlayer(const ObjectRef&) {
    const auto point = OccupyData::Current().GetCurOccupyPoint();
    if (!point) throw Error("the level has no capture point with index 0");

    for (const auto& player : Fight::Players())
        player->team->SpawnPlayer(player->fightData, point->GetBornPoint(player->teamId, player->index), /*idx=*/-1);
}

void BattleTeamReadyStage::JoinPlayer(RoomPlayer& player) {
    if (!FightConfig::IsServer()) return;
    for (const auto& member : player.team->members) member->playerController->AddSkillState(WaitingSkill, 1);
}

void BattleTeamReadyStage::OnFightStart() {
    if (!FightConfig::IsServer()) return;

    GameMode::pauseTime = false;
    // The clock on show and the timer below take the same constant, so they run out together.
    GameMode::instance->SetGameTime(ReadySeconds);
    // The timer gets a weak pointer, so a pending countdown does not keep the stage alive.
    Timer::Add(ReadySeconds, {weak_from_this(), &BattleTeamReadyStage::OnCountdownOver});
}

void BattleTeamReadyStage::OnCountdownOver() {
    const auto stages = Fight::Ins->stageMgr;
    // Ten seconds have passed since the timer was set. The fight may have ended or moved to
    // another stage by now, and must not be thrown back into fighting.
    if (stages && stages->curStage.get() == this && !GameMode::IsEnd()) stages->Goto(EStageType::BattleTeamFighting);
}

// ---- Fighting

std::shared_ptr<BattleTeamFightingStage> BattleTeamFightingStage::Current() {
    const auto& stages = Fight::Ins->stageMgr;
    return stages ? std::dynamic_pointer_cast<BattleTeamFightingStage>(stages->curStage) : nullptr;
}

void BattleTeamFightingStage::OnEnter() {
    // Both sets of places are looked up before the server check, because clients also need them to
    // show the drops they receive.
    skillPlaces.FindInMap("SkillPlace");
    itemPlaces.FindInMap("ItemPlace");
    if (GameMode::instance) GameMode::instance->SetGameTime(FightingSeconds);
    OccupyData::Current().BeginTimer();
    KillData::Current().BeginTimer();
    if (!FightConfig::IsServer()) return;

    // Frees the squads that were already here during the countdown. One that joins later comes
    // through JoinPlayer by itself.
    for (const auto& player : Fight::Players()) JoinPlayer(*player);
    secondTimer = Timer::Add(/*delay=*/1, /*loop=*/1, {weak_from_this(), &BattleTeamFightingStage::OnSecond});
    // Counts the first second at once, so second is 1 on entry and a row due at 60 drops 59
    // seconds later. The counter goes up before the rows are checked, so the clock does not reach
    // a skill row with Time 0.
    OnSecond();
}

// The id is zeroed as it is handed over, so a second call does not pass the id of a timer that is
// already deleted.
void BattleTeamFightingStage::OnQuit() { Timer::Delete(std::exchange(secondTimer, 0)); }

void BattleTeamFightingStage::JoinPlayer(RoomPlayer& player) {
    if (!FightConfig::IsServer()) return;
    for (const auto& member : player.team->members) member->playerController->RemoveStateSkillEffect(WaitingSkill);
}

void BattleTeamFightingStage::OnSecond() {
    // The timer goes on until OnQuit, but after the end of the game the counter stands still and
    // nothing more drops.
    if (GameMode::IsEnd()) return;

    for (const auto& player : Fight::Players()) player->AddExp(FightConfig::AddExpByTime);
    ++second;
    TryDropItem(second);
    TryDropSkillByTime(second);
}

// ---- Items

void BattleTeamFightingStage::TryDropItem(int dueSecond) {
    TeamFightConfig::GetDropItemConfig(dueSecond, tempDropItems);
    // A second with no items due leaves the earlier ones lying. Only a new drop replaces them.
    if (tempDropItems.empty()) return;

    RoomStatusGlobalSkill& record = DropRecord();
    record.items.clear();
    itemPlaces.HideAll();

    // Places are drawn without return, so no two items share one. With five places and rows that
    // ask for 3 and 4 items, the second row gets the two places left and the rest of its count
    // lapses.
    std::vector<std::uint8_t> freePlaces(itemPlaces.Count());
    std::iota(freePlaces.begin(), freePlaces.end(), 0);
    for (const auto& row : tempDropItems) {
        for (int left = DrawCount(*row); left > 0 && !freePlaces.empty(); --left) {
            const std::uint8_t place = DrawPlace(freePlaces);
            SpawnItem(place, row->Type);
            record.items[place] = static_cast<std::uint8_t>(row->Type);
        }
    }
    record.Update();
}

void BattleTeamFightingStage::SpawnItem(std::uint8_t place, int type) {
    auto object = itemPlaces.ObjectAt(place);
    if (const auto row = TeamFightConfig::GetItemTypeData(type); row && !object) {
        object = itemPlaces.Create(place, row->Path);
        if (!object) return;
        // The place and the callback are bound once, when the object is created. Later drops at
        // this place reuse the object, so they need not register again.
        object->Add<OnlinePickItem>()->SetData(place, {weak_from_this(), &BattleTeamFightingStage::OnPickItem});
    }
    if (!object) return;

    // Set on each drop, because a reused object still has the type of the item before it.
    object->Get<OnlinePickItem>()->itemType = type;
    itemPlaces.Show(place);
}

void BattleTeamFightingStage::OnReceiveDropItemData(const Drops& items) {
    itemPlaces.HideUnless([&](std::uint8_t place) { return items.contains(place); });
    for (const auto& [place, type] : items) SpawnItem(place, type);
}

void BattleTeamFightingStage::OnPickItem(std::uint8_t place, SchoolPlayerController& girl) {
    // A client does nothing here. Unlike with skills, it sends no report, and the server acts on
    // the contact it sees itself.
    if (const auto player = girl.RoomPlayer(); player && FightConfig::IsServer()) C2S_OnPickItem(*player, place);
}

void BattleTeamFightingStage::C2S_OnPickItem(RoomPlayer& player, std::uint8_t place) {
    // Taking the object comes first and settles the pick. The item is used up even if its type has
    // no effect or the squad has no leader.
    const auto object = itemPlaces.Take(place);
    if (!object) return;
    DropRecord().RemoveItem(place);

    const auto row = TeamFightConfig::GetItemTypeData(object->Get<OnlinePickItem>()->itemType);
    const auto leader = LeaderOf(player);
    if (!row || row->Type != SkillItemType || !leader) return;

    leader->CastSkill(row->ID, 1);
    ReplayCastOnClients(leader, row->ID, 1);
}

// ---- Skills

void BattleTeamFightingStage::TryDropSkillByTime(int dueSecond) {
    for (const auto& [key, row] : TeamFightConfig::Ins().GetAllRandomSkill()) {
        if (row->Time != dueSecond) continue;

        TryDropSkill(static_cast<std::uint16_t>(key));
        // At most one row drops in a second: the first in the map's order with this time, even if
        // TryDropSkill then turns it down as already dropped.
        return;
    }
}

void BattleTeamFightingStage::TryDropSkill(std::uint16_t key) {
    const auto row = TeamFightConfig::Ins().GetRandomSkill(key);
    // A key is marked as dropped only after these checks, so a call that fails for want of places
    // or of the row can be repeated later.
    if (skillPlaces.Count() == 0 || !row || lstRefreshSkills.contains(int{key})) return;
    lstRefreshSkills.insert(int{key});

    RoomStatusGlobalSkill& record = DropRecord();
    record.skills.clear();
    ++record.refeshSkillIndex;
    // Holds the key of the row and not a second.
    record.time = key;
    skillPlaces.HideAll();

    // Works on a copy, because DrawSkill removes what it draws. Places are filled from 0 upwards:
    // with three places and five skills, two skills stay undrawn, and with two skills the third
    // place stays hidden.
    std::vector<DroppedSkill> undrawn = row->GetSkills();
    for (std::uint8_t place = 0; place < skillPlaces.Count() && !undrawn.empty(); ++place) {
        const DroppedSkill skill = DrawSkill(undrawn);
        // Only the index travels. OnReceiveDropSkillData uses it as a position in the same row's
        // skills, so both peers need the same table.
        record.skills[place] = skill.index;
        OnSpawnSkillObject(place, skill);
    }
    record.Update();
}

void BattleTeamFightingStage::OnSpawnSkillObject(std::uint8_t place, const DroppedSkill& skill) {
    auto object = skillPlaces.ObjectAt(place);
    if (!object) {
        object = skillPlaces.Create(place, TeamFightConfig::cfg_skill_model);
        if (!object) return;
        object->Add<OnlinePickSkill>()->SetData(place, {weak_from_this(), &BattleTeamFightingStage::OnPickSkill});
    }

    object->Get<OnlinePickSkill>()->skillData = skill.skillId;
    skillPlaces.Show(place);
}

void BattleTeamFightingStage::OnReceiveDropSkillData(std::uint16_t key, const Drops& skills) {
    const auto row = TeamFightConfig::Ins().GetRandomSkill(key);
    if (!row) return;

    skillPlaces.HideUnless([&](std::uint8_t place) { return skills.contains(place); });
    for (const auto& [place, entry] : skills)
        if (entry < row->skills.size()) OnSpawnSkillObject(place, row->skills[entry]);
}

void BattleTeamFightingStage::OnPickSkill(std::uint8_t place, SchoolPlayerController& girl) {
    const auto player = girl.RoomPlayer();
    if (!player) return;

    // The server settles its own contacts. A client reports only those of its own squad, so one
    // pick is not reported by every client that sees it.
    if (FightConfig::IsServer())
        C2S_OnPickSkill(*player, place);
    else if (player->team->IsLocalTeam())
        MessagePickSkill::SendToServer(place);
}

void BattleTeamFightingStage::OnPickSkillRequest(RoomPlayer& player, std::uint8_t place) {
    const auto object = skillPlaces.ObjectAt(place);
    const auto leader = LeaderOf(player);
    if (!object || !leader || leader->IsDead()) return;

    const Vec3 way = Headings::Flat(object->Position() - leader->Object()->Position());
    if (way.Length() <= MaxPickDistance) C2S_OnPickSkill(player, place);
}

void BattleTeamFightingStage::C2S_OnPickSkill(RoomPlayer& player, std::uint8_t place) {
    const auto leader = LeaderOf(player);
    // Without a leader the object is not taken and stays for others. Distance and death are not
    // checked here, so a client's report has to come through OnPickSkillRequest.
    const auto object = leader ? skillPlaces.Take(place) : nullptr;
    if (!object) return;
    DropRecord().RemoveSkill(place);

    DamageStatusSkills& picked = leader->DamageCom()->damageStatus->DamageStatusSkills();
    // A squad holds one picked skill at a time, so the new one replaces the old.
    picked.Clear();
    if (const int skillId = object->Get<OnlinePickSkill>()->skillData; skillId > 0) picked.Add(skillId);
}
} // namespace Online
