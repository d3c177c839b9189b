/*
 * Keeps what a player has reached in a team fight: for each level the offers and the choice made,
 * besides her weapon and ammunition. The room server draws the offers, judges choices and grants
 * them; the client asks for offers and repeats its choice on a timer until an answer changes the
 * level's state. Skill rows are looked up by weapon, so levels reached without one wait until it
 * is given. A level's value is negative until its choice is made.
 */
#include "game/online/team/GrowUpData.h"
#include "core/events/Timer.h"
#include "engine/random/Random.h"
#include "engine/reflect/Register.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/skills/SkillData.h"
#include "game/config/records/Items.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/items/catalogue/ItemMgr.h"
#include "game/items/kinds/WeaponItem.h"
#include "game/online/FightConfig.h"
#include "game/online/commands/GrowthCommands.h"
#include "game/online/link/Complaints.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/status/PlayerStatus.h"
#include "game/online/team/KillData.h"
#include "game/online/team/Leaders.h"
#include "game/online/team/TeamFightConfig.h"

namespace Online {
using namespace Engine;
using Game::Timer;
using SkillCfg = TeamFightConfig::SkillCfg;

namespace {
constexpr float RobotReachRate = 0.8f;
constexpr float FirstCheckSeconds = 0.1f;
constexpr float CheckPeriodSeconds = 0.65f;
constexpr int MaxLevel = 30;

void RemoveOne(std::vector<int>& list, int value) {
    if (const auto found = std::ranges::find(list, value); found != list.end()) list.erase(found);
}

// The offers must not be empty; both callers check that. Draws from all of them, not just from the
// ones in Shown.
int RandomOffer(const GrowUpData::Data& offers) {
    return offers.lstRandom[Engine::Random::Int(0, static_cast<int>(offers.lstRandom.size()))];
}
} // namespace

template <class Reader>
void GrowUpData::DescribeMembers(Reader& d) {
    MEMBERS(GrowUpData, player, datas, weaponIndex, curAmmo, curAmmoPer, curLevel, maxLevel, lstSelectedSkills)
    MEMBERS(GrowUpData, OnLevelUp, OnReviveComplete, GetData, SwitchWeapon, GetSkillName, GetSkillIconPath,
            ServerWeaponShot, OnChangeBulletEnd, OnReviveEndClient, OnReviveEnd)
    d.Constant("Limit", Limit);
}

REGISTER(GrowUpData, GrowUpData::Data, GrowUpClient, GrowUpServer)

// ---- Both sides

void GrowUpData::Data::DoRandom() {
    const int count = static_cast<int>(lstRandom.size());
    // Shown takes the front of the list, so this order decides what a player gets to see. An empty
    // list draws no number.
    for (int& offer : lstRandom) std::swap(offer, lstRandom[Engine::Random::Int(0, count)]);
}

std::span<const int> GrowUpData::Data::Shown() const {
    return std::span(lstRandom).first(std::min<std::size_t>(lstRandom.size(), Limit));
}

std::shared_ptr<GrowUpData> GrowUpData::Create(std::weak_ptr<RoomPlayer> owner) {
    if (FightConfig::IsServer()) return std::make_shared<GrowUpServer>(std::move(owner));
    return std::make_shared<GrowUpClient>(std::move(owner));
}

// Entry 0 of the ammunition table applies until a weapon is given, which is why GiveWeapon reads
// entry index + 1.
GrowUpData::GrowUpData(std::weak_ptr<RoomPlayer> owner)
    : player(std::move(owner)), curAmmo(TeamFightConfig::cfg_total_ammo),
      curAmmoPer(TeamFightConfig::cfg_weapon_ammo[0]) {}

std::shared_ptr<RoomPlayer> GrowUpData::Owner() const {
    auto owner = player.lock();
    if (!owner) throw Error("the fight of this growth is over");
    return owner;
}

Ref<SchoolPlayerController> GrowUpData::Leader() const {
    const auto owner = player.lock();
    return owner ? LeaderOf(*owner) : nullptr;
}

GrowUpData::Data& GrowUpData::GetOrAddData(int level) {
    std::shared_ptr<Data>& entry = datas[level];
    if (!entry) entry = std::make_shared<Data>();
    return *entry;
}

void GrowUpData::SwitchWeapon() {
    const auto gdpl = TeamFightConfig::Ins().GetWeaponGDPL(weaponIndex);
    const auto weapon =
        gdpl ? Game::ItemMgr::CreateItemAs<Game::WeaponItem>((*gdpl)[0], (*gdpl)[1], (*gdpl)[2], (*gdpl)[3]) : nullptr;
    if (!weapon) {
        Complain("SwitchWeapon error: {0}", weaponIndex);
        return;
    }

    const auto leader = Leader();
    if (!leader) return;
    weapon->SetLevel(1);
    leader->fightingData->ChangeWeapon(weapon);

    // A weapon without radii leaves the leader's reach as it was. Robots get 0.8 of the first
    // radius: 500 becomes 400.
    const std::vector<int>& reach = weapon->TemplateInfo()->AutoAttackRadius;
    if (reach.empty()) return;
    leader->SetAutoAttackRadius(static_cast<float>(reach[0]) * (Owner()->isRobot ? RobotReachRate : 1));
}

std::string GrowUpData::GetSkillName(int info) const {
    if (weaponIndex == NotChosen) return TeamFightConfig::Ins().GetWeaponName(info);

    int id = 0;
    int level = 0;
    SkillCfg::GetSkillIdAndLevel(info, id, level);
    const std::string name = SkillData::GetSkillName(id);
    return name.empty() ? Text::Format("skill{0}-{1}", id, level) : name;
}

std::string GrowUpData::GetSkillIconPath(int info) const {
    if (weaponIndex == NotChosen) return TeamFightConfig::Ins().GetWeaponIcon(info);

    int id = 0;
    int level = 0;
    SkillCfg::GetSkillIdAndLevel(info, id, level);
    return SkillData::GetSkillIcon(id);
}

// Returns whether ammunition is left after the shot. With 10 rounds and 5 per shot, the first call
// leaves 5 and returns true; the second leaves 0, starts the reload if the leader can act, and
// returns false. An uneven rest can go below 0, which counts as empty, and OnChangeBulletEnd sets
// the full amount instead of adding to it.
bool GrowUpData::ServerWeaponShot() {
    const bool hadAmmo = curAmmo > 0;
    if (hadAmmo) curAmmo -= curAmmoPer;
    if (curAmmo > 0) return true;

    const auto leader = Leader();
    if (!leader || !leader->CanControllerPlayer()) return false;

    // She may have been stunned when the magazine ran empty, and would else never fire again.
    const bool isReloadMissing = !leader->isChangeBullet && TeamFightConfig::cfg_total_ammo > 0;
    if (hadAmmo || isReloadMissing) {
        leader->ChangeBullet();
        // whoId serves as a counter here: each reload changes the record, so that the clients get
        // it with the next sync.
        PlayerStatusLook& reloads = Owner()->playerStatus->PlayerLook();
        reloads.Update(reloads.whoId + 1);
    }
    return false;
}

void GrowUpData::OnChangeBulletEnd() { curAmmo = TeamFightConfig::cfg_total_ammo; }

void GrowUpData::OnReviveEndClient() {
    // A flag left set would make ServerWeaponShot take a reload for still running.
    if (const auto leader = Leader(); leader && FightConfig::isTeamFight()) leader->isChangeBullet = false;
}

void GrowUpData::OnReviveEnd() {
    OnReviveEndClient();
    OnChangeBulletEnd();
}

// ---- The client

void GrowUpClient::OnLevelUp(int level) {
    if (datas.contains(level)) return;

    // Fills in levels that were skipped, such as 3 and 4 on a jump from 2 to 5; CheckState then
    // asks for each.
    for (int reached = WeaponLevel; reached <= level; ++reached)
        if (!datas.contains(reached)) GetOrAddData(reached).state = EState::ApplyData;

    if (updaterTimer != 0) return;
    updaterTimer = Timer::Add(FirstCheckSeconds, CheckPeriodSeconds, {weak_from_this(), [this] { CheckState(); }},
                              /*bUseRealtime=*/true, /*dontDestroyOnLoad=*/true);
}

void GrowUpClient::CheckState() {
    const auto leader = Leader();
    if (Game::GameMode::IsEnd() || !leader) {
        Timer::Delete(std::exchange(updaterTimer, 0));
        return;
    }
    if (leader->IsDead()) return;

    // Requests are repeated in each round until OnReceiveData changes the state. The first choice
    // still waiting for its answer ends the round, so at most one choice is sent per round.
    for (const auto& [level, entry] : datas) {
        if (entry->state == EState::ApplyData) MessageGrowupReq::SendToServer(static_cast<std::uint8_t>(level));
        if (entry->state != EState::WaitSync) continue;

        MessageGrowupSelectReq::SendToServer(static_cast<std::uint8_t>(level), entry->value);
        return;
    }
}

void GrowUpClient::OnReceiveData(std::uint8_t level, int value, std::vector<int> offers) {
    Data& entry = GetOrAddData(level);
    entry.lstRandom = std::move(offers);
    // Negative means that nothing is chosen yet. Otherwise the server has decided already, and the
    // result is applied without asking the player.
    if (value < 0) {
        entry.state = EState::WaitChoose;
        KillData::Current().OnLevelUp(shared_from_this(), level);
        return;
    }

    entry.state = EState::Complete;
    entry.value = value;
    if (level == WeaponLevel) {
        OnSelectWeaponByServer(static_cast<std::uint8_t>(value));
    } else if (const auto leader = Leader()) {
        int skillId = 0;
        int skillLevel = 0;
        SkillCfg::GetSkillIdAndLevel(value, skillId, skillLevel);
        leader->AddSkillState(skillId, skillLevel);
    }
}

void GrowUpClient::OnClientSelect(std::uint8_t level, int value) {
    const auto entry = GetData(level);
    if (!entry) return;

    entry->value = value;
    entry->state = EState::WaitSync;
    if (level != WeaponLevel) return;

    // The weapon is switched before the server answers; OnWaitSyncEnd replaces it if another was
    // granted. A skill isn't added here.
    weaponIndex = value;
    SwitchWeapon();
}

void GrowUpClient::OnWaitSyncEnd(std::uint8_t level) {
    if (const auto entry = GetData(level)) entry->state = EState::Complete;
    if (level != WeaponLevel) return;

    // The answer doesn't tell whether the server had given her another weapon before.
    const std::uint8_t granted = Owner()->playerStatus->PlayerExp().weaponIdx;
    if (granted != PlayerStatusExp::NoWeapon) OnSelectWeaponByServer(granted);
}

void GrowUpClient::OnSelectRefused(std::uint8_t level) {
    // Makes CheckState ask for the offers anew. A refusal that comes after the level was completed
    // changes nothing.
    if (const auto entry = GetData(level); entry && entry->state == EState::WaitSync) entry->state = EState::ApplyData;
}

void GrowUpClient::OnSelectWeaponByServer(std::uint8_t index) {
    if (weaponIndex == index) return;

    weaponIndex = index;
    SwitchWeapon();
}

int GrowUpClient::GetSkillInfo(int level, int i) const {
    const auto entry = GetData(level);
    // 0 stands for no such offer, but is also a valid index among weapons.
    return entry && i >= 0 && i < std::ssize(entry->lstRandom) ? entry->lstRandom[i] : 0;
}

// ---- The room server

void GrowUpServer::OnLevelUp(int level) {
    if (datas.contains(level)) return;
    // Remembered even if nothing is prepared below: a player without a weapon who reaches level 3
    // gets her offers up to 3 once GiveWeapon runs. If she is offline, a random weapon is given at
    // once instead of waiting for her choice.
    maxLevel = std::max(level, maxLevel);

    const auto owner = Owner();
    if (level == WeaponLevel) {
        OfferWeapons();
        if (owner->isRobot) GiveRandomWeapon();
    } else if (weaponIndex != NotChosen) {
        PrepareReachedLevels();
    } else if (owner->onlineState() == OnlineState::Offline) {
        OfferWeapons();
        GiveRandomWeapon();
    }
}

void GrowUpServer::OfferWeapons() {
    Data& entry = GetOrAddData(WeaponLevel);
    entry = {};
    for (int index = 0; index < TeamFightConfig::Ins().WeaponCount(); ++index) entry.lstRandom.push_back(index);
    entry.DoRandom();
    curLevel = WeaponLevel;
}

bool GrowUpServer::MayChoose(int level, int value) const {
    const auto entry = GetData(level);
    // A value of 0 or more is a choice already made, so a repeated request is refused. Players may
    // take only what Shown returns; robots draw from the full list.
    if (!entry || entry->value >= 0) return false;

    const std::span<const int> offers = Owner()->isRobot ? std::span<const int>(entry->lstRandom) : entry->Shown();
    return std::ranges::count(offers, value) > 0;
}

bool GrowUpServer::OnSelectWeapon(int index) {
    const bool isNew = MayChoose(WeaponLevel, index);
    if (isNew) GiveWeapon(index);
    return isNew;
}

void GrowUpServer::GiveRandomWeapon() {
    // OfferWeapons has to come first, as the entry isn't checked for null.
    if (const auto entry = GetData(WeaponLevel); !entry->lstRandom.empty()) GiveWeapon(RandomOffer(*entry));
}

void GrowUpServer::GiveWeapon(int index) {
    // Has to be set before PrepareReachedLevels, which looks up the skill rows by it.
    weaponIndex = index;
    curAmmoPer = TeamFightConfig::cfg_weapon_ammo.at(index + 1);
    GetData(WeaponLevel)->value = index;

    PrepareReachedLevels();
    SwitchWeapon();
    Owner()->playerStatus->PlayerExp().SetWeaponIdx(static_cast<std::uint8_t>(index));
}

void GrowUpServer::PrepareReachedLevels() {
    for (int level = curLevel; level <= maxLevel; ++level) InitLevelData(level);
}

void GrowUpServer::InitLevelData(int level) {
    curLevel = std::max(level, curLevel);
    const auto row = TeamFightConfig::Ins().GetSkillCfg(weaponIndex, level);
    if (!row || row->GetSkillCount() == 0) return;

    // Read before GetOrAddData creates the entry. A level visited again keeps its drawn offers and
    // loses only unique skills chosen since.
    const bool isNew = !datas.contains(level);
    Data& entry = GetOrAddData(level);
    if (isNew) {
        row->AddSkillToList(entry.lstRandom, allUniqueSkill);
        entry.lstRandom.insert(entry.lstRandom.end(), globalSkill.begin(), globalSkill.end());
        entry.DoRandom();
    }
    RemoveChosenUnique(entry);

    const auto owner = Owner();
    if (!owner->isRobot || entry.lstRandom.empty()) return;

    int skillId = 0;
    int skillLevel = 0;
    OnServerSelect(static_cast<std::uint8_t>(level), RandomOffer(entry), skillId, skillLevel);
    MessageGrowupSelectRsp::SendToAllClient(owner->index, static_cast<std::uint8_t>(level), skillId, skillLevel);
}

void GrowUpServer::RemoveChosenUnique(Data& offers) const {
    for (const int chosen : uniqueSkill) RemoveOne(offers.lstRandom, chosen);
}

void GrowUpServer::OnServerSelect(std::uint8_t level, int value, int& skillId, int& skillLevel) {
    // Stays 0 if the choice is refused, which is how the caller can tell.
    skillId = 0;
    skillLevel = 0;
    if (level == WeaponLevel || !MayChoose(level, value)) return;

    if (const auto row = TeamFightConfig::Ins().GetSkillCfg(weaponIndex, level)) row->AddCarriedToList(globalSkill);
    if (allUniqueSkill.contains(value)) {
        // Kept for levels prepared later; the loop takes it out of those prepared already, up to
        // the first gap.
        uniqueSkill.push_back(value);
        for (int later = level + 1; later <= MaxLevel && datas.contains(later); ++later)
            RemoveChosenUnique(*GetData(later));
    }

    GetData(level)->value = value;
    // Comes after AddCarriedToList, so that the choice is removed even if this call has just added
    // it. What is left in globalSkill joins the offers of levels first prepared later.
    RemoveOne(globalSkill, value);
    SkillCfg::GetSkillIdAndLevel(value, skillId, skillLevel);
    lstSelectedSkills.push_back(std::to_string(skillId));

    if (const auto leader = Leader()) {
        leader->AddSkillState(skillId, skillLevel);
        ReplayCastOnClients(leader, skillId, skillLevel);
    }
}
} // namespace Online
