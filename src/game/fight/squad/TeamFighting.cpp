/*
 * Builds a player's squad, drives it through the fight and takes it down again. SpawnPlayer
 * creates the center object and the members, adds up their shields and hit points, equips them
 * with one shared move skill and sets up the local player's extras. Update then handles formation,
 * target and movement, FixedUpdate handles skills, attacks and the shield, and LateUpdate the
 * automatic controllers and the shield notice. All of them stop early while there is no leader.
 * End clears the totals that spawning adds to, so it must run between two spawns.
 */
#include "game/fight/squad/TeamFighting.h"
#include "core/Lua.h"
#include "engine/device/Device.h"
#include "engine/physics/CharacterMover.h"
#include "engine/physics/Physics.h"
#include "engine/reflect/Properties.h"
#include "engine/reflect/Register.h"
#include "engine/reflect/ScriptLimits.h"
#include "engine/scene/Scene.h"
#include "game/account/Player.h"
#include "game/assets/Assets.h"
#include "game/camera/FightingCamera.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/skills/SkillData.h"
#include "game/effects/GameQualityManager.h"
#include "game/effects/props/SnowDecal.h"
#include "game/fight/auto/AutoController.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/level/SingleFighting.h"
#include "game/fight/results/LevelAchieve.h"
#include "game/fight/sound/LevelSound.h"
#include "game/fight/squad/PlayerFightingData.h"
#include "game/fight/squad/TeamFormation.h"
#include "game/fight/squad/TeamMember.h"
#include "game/fight/triggers/GameTrigger.h"
#include "game/hud/notices/FightKill.h"
#include "game/hud/overlay/HPComponent.h"
#include "game/hud/screen/UI_FightProxy.h"
#include "game/items/formations/CardGroup.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/items/kinds/WeaponItem.h"
#include "game/online/FightConfig.h"
#include "game/online/bigmap/BigWorldLoader.h"
#include "game/online/bots/IFightBot.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/room/StageMgr.h"
#include "game/online/status/LocalStatus.h"
#include "game/utils/Utils.h"

namespace Game {
using namespace Engine;
using Online::FightConfig;

namespace {
// Returns a copy of the prefab at the origin of `parent`, or null if it can't be loaded.
Ref<SceneObject> Instantiate(std::string_view path, const Ref<SceneObject>& parent) {
    const auto prefab = Assets::Load<SceneObject>(path, Assets::Way::Temp10);
    if (!prefab) return nullptr;

    const auto copy = Scene::Copy(prefab);
    Utils::SetParent(parent, copy, /*bReset=*/true, /*bNotScale=*/false);
    return copy;
}

// The player's cafe pets give buffs to girls of certain attributes and roles.
void AddPetBuffs(PlayerFightingData& data) {
    // Online fights give no pet buffs, and neither does a girl without a main card in her group.
    if (FightConfig::IsOnline() || !data.card || !data.card->MainCharacterCard) return;

    const CharacterCard& card = *data.card->MainCharacterCard;
    const auto buffs = std::make_shared<std::vector<int>>();
    // The script fills the shared vector instead of returning a list. Each id found there becomes
    // a skill of level 1.
    Lua::Call("NCafePetLogic.GetPlayerFightBuffList", buffs, GameMode::levelType, 0, card.AttributeType(),
              card.RoleType());
    for (const int skill : *buffs) data.OtherSkills.emplace_back(skill, 1);
}

// A girl can be on the field and still not be drawn, and then her ring is left alone.
bool IsOnShow(const TeamMember& member) { return member.IsOnField() && !member.playerController->isHideRender; }
} // namespace

template <class Reader>
void TeamFighting::DescribeMembers(Reader& d) {
    MEMBERS(TeamFighting, IsOpen, isPause, MemberRescueRange, TeamRescueRange, roomPlayer, TeamId, members, leader,
            center, InitComplete, AliveGirlCount, maxTeamHp, currTeamHp, fightKill, damageRank, bAutoController,
            bAutoSkill, isFiring, isMoving, bTankMode, target, trigger, TeamMoveSkill, CurEnergy)
    MEMBERS(TeamFighting, initMaxShield, maxShield, ShieldRate, StableShieldPre, InjuredShieldPre, ShieldChillDownTime,
            ShieldBreak, resetShieldTime, resetRate, IsTeamDead, IsBeRescued, NeedMoneyForLive, TeamRemainTime)
    MEMBERS(TeamFighting, GetLocalTeam, IsLocalTeam, GetMember, GetMemberCardGroup, GetAliveMemberList, TelePortation,
            SetMoveDirection, SetAttackStart, SetAttackEnd, AddShield, SetMemberEnabled, ChangeModel, HidenSelf,
            HidenWeapon, GetEnergyRecoverySpeed)
    PROPERTIES(TeamFighting, memberCount, ForbiddenShot, MaxTeamRemainTime)
    d.Property("currShield", &TeamFighting::currShield, &TeamFighting::SetCurrShield);
    // There is also a static version that takes a team, so the overload for scripts has to be
    // picked by its signature.
    d.Member("SetAutoController", Overload<void(bool)>(&TeamFighting::SetAutoController));
    // Scripts may leave out the last argument, which is then null.
    d.Member("FireSkill", &TeamFighting::FireSkill, Defaults(nullptr));
    d.Constant("MoveSkillId", MoveSkillId);
}

REGISTER(TeamFighting)
SCRIPT_LIMITS(TeamFighting).NotNull({"roomPlayer"});

// May be called again: the old display is destroyed before a new one takes its place.
void TeamFighting::Begin() {
    if (fightKill) fightKill->Destroy();
    fightKill = FightKill::Create(weak_from_this());
}

// Returns the center, which the members are placed around. The team must be owned by a shared_ptr,
// since each member is given one.
Ref<PlayerCenter> TeamFighting::SpawnPlayer(const std::vector<std::shared_ptr<PlayerFightingData>>& list,
                                            const ObjectRef& bronPlace, int idx) {
    // The sums for shield and hit points only ever grow during a spawn, so an old squad has to be
    // cleared first.
    if (!members.empty()) End();
    bornPos = bronPlace->Position();
    center = Scene::New("member_center", bronPlace)->Add<PlayerCenter>();
    center->Object()->SetLocalPosition({0, CenterHeight, 0});

    AliveGirlCount = 0;
    // An empty entry is skipped but its slot number stays unused, while members has no gaps. With
    // the second of three entries empty, members[1] is the girl of slot 2. A negative idx is
    // numbered as player 1.
    for (int slot = 0; slot < std::ssize(list); ++slot)
        if (list[slot]) SpawnMember(list[slot], bronPlace, std::max(idx, 0) + 1, slot);

    // Has to wait until all members are spawned, since each adds her share: 200, 200 and 300 make
    // 700.
    maxShield = initMaxShield;
    shield = static_cast<float>(maxShield);
    ShieldPre = StableShieldPre;
    for (const Member& member : members)
        if (const auto& ring = member->playerController->hpComponent) ring->SetColor(TeamId, idx);
    // Works on pairs of members, so it also needs the complete squad.
    IgnoreGirlsCollision(true);
    TelePortation(CenterPosition());

    // Must exist before Equip, which gives this one object to every girl.
    TeamMoveSkill = std::make_shared<GirlSkill>(MoveSkillId, /*level=*/1, /*girlidx=*/0);
    // The link back to the team is weak. The team holds the skill, and a shared pointer would keep
    // both alive.
    TeamMoveSkill->team = weak_from_this();
    for (const Member& member : members) {
        maxTeamHp += member->playerController->MaxHitPoint();
        Equip(*member);
    }

    if (const auto player = roomPlayer.lock(); player && Fight::Ins->stageMgr)
        Fight::Ins->stageMgr->JoinPlayer(*player);
    if (IsLocalTeam()) InitLocalTeam();
    ShareMoveSkillCharges();
    // Set last, when the members, the shield and the shared charges are all in place.
    InitComplete = true;
    return center;
}

TeamFighting::ObjectRef TeamFighting::NewGirlObject(const ObjectRef& parent, int player, int slot) const {
    const ObjectRef girl = Instantiate("Player/Player.prefab", parent);
    // The squad can't do without the girl's body, so a missing prefab throws. The marker under her
    // feet may be missing, and is then null.
    if (!girl) throw Error("a squad can't be spawned without the prefab Player/Player");

    girl->SetName(Text::Format("member_{0}_{1}", player, slot));
    // The girls start one unit apart, in the order of their slots.
    girl->SetLocalPosition({static_cast<float>(slot), CenterHeight, 0});
    return girl;
}

TeamFighting::ObjectRef TeamFighting::NewUnderfooting(const ObjectRef& girl) const {
    const ObjectRef marker = Instantiate("Player/Underfooting.prefab", girl);
    // In a battle royale the markers of other teams stay hidden.
    if (marker && FightConfig::isEC() && !IsLocalTeam()) marker->SetActive(false);
    return marker;
}

void TeamFighting::SpawnMember(const std::shared_ptr<PlayerFightingData>& data, const ObjectRef& bronPlace, int player,
                               int slot) {
    const ObjectRef girl = NewGirlObject(bronPlace, player, slot);
    const ObjectRef marker = NewUnderfooting(girl);
    const Member member = girl->Add<TeamMember>()->Init(shared_from_this(), data, marker);
    AddPetBuffs(*data);
    if (SnowDecal::IsSnowMap()) Utils::CheckandBindComponent<SnowDecal>(girl, /*bEnable=*/true);

    // A hidden girl joins the list and adds to the shield, but isn't counted as alive and can't
    // become leader. The first girl who isn't hidden leads.
    if (data->isHide) {
        member->playerController->IsHide = true;
        girl->SetActive(false);
    } else {
        ++AliveGirlCount;
        if (!leader) leader = member;
    }
    members.push_back(member);
    // An assist girl brings no shield to the squad.
    if (!data->IsAssist) initMaxShield += data->baseShield;
}

// Gives a new body the squad's move skill and her weapon.
void TeamFighting::Equip(TeamMember& member) {
    PlayerFightingData& data = *member.data;
    if (data.tacticalSkill1) GameMode::tacticalSkillIDSet.insert(data.tacticalSkill1->skillId);
    member.playerController->InitComplete = true;
    data.tacticalSkill2 = TeamMoveSkill;
    // OnPutOn takes the controller, so this can happen only after the member has been spawned.
    if (data.Weapon) data.Weapon->OnPutOn(member.playerController, /*bReflash=*/true);
}

// The squad starts with one charge spent, which is back at once.
void TeamFighting::ShareMoveSkillCharges() {
    // Every controller gets the same object, so a dash by any girl uses up a charge for all of
    // them.
    moveSkillCharges = std::make_shared<SchoolBaseController::cUseCount>();
    moveSkillCharges->count = SkillData::GetSkillUseCount(MoveSkillId) - 1;
    moveSkillCharges->cdTime = {0};
    moveSkillCharges->time = Time::Now();
    for (const Member& member : members) member->playerController->SetMoveSkill(moveSkillCharges);
}

// Needs a living roomPlayer, whose status is written to by the methods called here.
void TeamFighting::InitLocalTeam() {
    center->InitLevelGuider();
    InitAutoController();
    InitLocalInfo();
    LevelSound::Init();
    if (!FightConfig::isEC()) return;

    // With this set, FixedUpdate also skips CheckShieldBreak.
    ShieldBreak = true; // a battle royale has no shield
    // The room server draws no world, so only the other machines get a loader, and bigWorldLoader
    // stays null elsewhere.
    if (!FightConfig::IsServer()) SetBattleBornPlace(center->Object());
}

void TeamFighting::SetBattleBornPlace(const ObjectRef& centerObject) {
    bigWorldLoader = centerObject->Add<BigWorldLoader>();
}

// A player who rejoins an online fight comes back under automatic control.
void TeamFighting::InitAutoController() {
    const bool isAuto = FightConfig::IsOnline() ? FightConfig::IsWaitReconnect : GameMode::IsAutoFight();
    // Online, the reconnect flag decides, and it is written back so that the game mode agrees with
    // the squad. Offline the value came from there in the first place.
    if (FightConfig::IsOnline()) GameMode::SetIsAutoFight(isAuto);

    SetAutoController(isAuto);
    bAutoSkill = SingleFighting::AutoSkill();
    UI_FightProxy::UpdateAutoFight(isAuto);
    roomPlayer.lock()->localStatus->LocalAutoController().Update(isAuto);
    bTankMode = SingleFighting::TankMode();
}

void TeamFighting::InitLocalInfo() {
    Online::LocalStatusBaseInfo& info = roomPlayer.lock()->localStatus->LocalBaseInfo();
    // Without an account the equipment group is reported as 0.
    info.UpdateBattleGroup(Player::me ? Player::me->currentEquipSolutionId : 0);
    info.UpdateGraphics(GameQualityManager::GetGraphicsSetting());
    info.UpdateSystemHardware(Device::Facts().model);
}

void TeamFighting::End() {
    // The list is emptied before the first object is destroyed, so code that runs during the
    // destruction finds no half-destroyed squad.
    for (const Member& member : std::exchange(members, {}))
        if (member) Scene::Destroy(member->Object());
    if (center) Scene::Destroy(center->Object());
    if (fightKill) fightKill->Destroy();

    fightKill = nullptr;
    center = nullptr;
    leader = nullptr;
    trigger = nullptr;
    target = nullptr;
    TargetList.clear();
    IsCastMovingSkill = false;
    TimeCount = 0;
    maxTeamHp = 0;

    // SpawnMember adds to this sum. If it kept its value, the next squad would start with the
    // shields of both.
    initMaxShield = 0;
    maxShield = 0;
    ShieldRate = 1;
    runeRecoverRate = 0;
    EnergyCount = 0;
    CurEnergy = 0;
}

// The order matters: the center and the target are brought up to date first, and the members are
// moved last, with the result of the formation step.
void TeamFighting::Update(float deltaTime) {
    if (members.empty() || !leader) return;

    TeamFormation::CheckKeepFormation(*this);
    UpdateCenterPosition();
    UpdateTeamTarget();
    const bool settled = FormationOpenAndClose();
    UpdateHpRings();
    if (DecidesMovement()) MoveMembers(deltaTime, settled);

    if (!FightConfig::IsOnline()) return;
    // Revival is polled only in online fights.
    for (const Member& member : members) member->CheckReviveOver();
}

void TeamFighting::UpdateHpRings() {
    // Two passes are needed, because every ring gets the distance of the girl who is farthest out,
    // and that is known only after all have been visited. The hit points count every member, on
    // show or not.
    float spread = 0;
    currTeamHp = 0;
    for (const Member& member : members) {
        currTeamHp += member->playerController->CurrHitPoint();
        if (IsOnShow(*member)) spread = std::max(spread, member->GetDistance());
    }

    for (const Member& member : members)
        if (const auto& ring = member->playerController->hpComponent; ring && IsOnShow(*member))
            ring->UpdateRot(spread);
}

void TeamFighting::FixedUpdate(float deltaTime) {
    if (isPause || !leader) return;
    // These are collected anew in each step. Without the reset the rates would grow from step to
    // step.
    shieldRecoverRate_Ex = 0;
    shieldRecoverRate = 0;
    runeRecoverRate = 0;

    if (center && !FightConfig::IsServer() && IsLocalTeam())
        roomPlayer.lock()->localStatus->LocalMovePos().Update(CenterPosition());
    // The size is read again in each round, so a squad that shrinks ends the loop early.
    for (int i = 0; i < memberCount(); ++i) // by index, since a skill may change the squad
        if (members[i]->IsAlive()) StepMember(*members[i], deltaTime);

    // Comes after the members, when this step's recovery rates are complete.
    ShieldWork(deltaTime);
    // Keeps the lowest rate of the whole fight for the level's results.
    LevelAchieve::LowestShieldRate = std::min(LevelAchieve::LowestShieldRate, ShieldRate);
    if (!ShieldBreak) CheckShieldBreak();
    // Tested again, since a skill in the loop above may have ended the squad and cleared the
    // leader.
    if (leader) leader->playerController->TeamUpdateSkillCD();
    if (fightKill) fightKill->FixedUpdate(deltaTime);
}

void TeamFighting::StepMember(TeamMember& member, float deltaTime) {
    if (member.ECBotControl && member.ECBotControl->IsEnabled()) member.ECBotControl->OnFixedUpdate();
    // In a battle royale only the bot control steps a girl. Her automatic controller is left out,
    // here and in LateUpdate.
    if (!FightConfig::isEC() && member.autoController) member.autoController->OnFixedUpdate();

    if (const auto& unit = member.playerController->DamageCom()) {
        // Of the extra rates only the highest counts, while the plain ones add up: two girls with
        // 2 and 3 give 3 for the first kind and 5 for the second.
        shieldRecoverRate_Ex = std::max(shieldRecoverRate_Ex, unit->shieldRecoverRate_Ex);
        shieldRecoverRate += unit->shieldRecoverRate;
    }
    member.UpdateSafeState(deltaTime);
    member.UpdateAttack();
}

void TeamFighting::LateUpdate() {
    if (!leader) return;

    if (!FightConfig::isEC())
        for (const Member& member : members)
            if (member->autoController) member->autoController->OnLateUpdate();
    // Gains are gathered and shown as one notice, and the exchange sets the sum back to 0 for the
    // next one.
    if (frameShieldGain > 0) UI_FightProxy::PickShield(this, Cut(std::exchange(frameShieldGain, 0)));
}

std::shared_ptr<TeamFighting> TeamFighting::GetLocalTeam() { return Fight::GetLocalTeam(); }

bool TeamFighting::IsLocalTeam() const { return GetLocalTeam().get() == this; }

TeamFighting::Member TeamFighting::GetMember(int idx) const {
    // An index that is negative or too high gives null, so callers can probe without knowing the
    // size.
    return idx >= 0 && idx < memberCount() ? members[idx] : nullptr;
}

std::shared_ptr<CardGroup> TeamFighting::GetMemberCardGroup(int idx) const {
    const Member member = GetMember(idx);
    return member ? member->data->card : nullptr;
}

// Returns a new list, so the squad may change while a caller walks through it.
std::vector<TeamFighting::Member> TeamFighting::GetAliveMemberList() const {
    std::vector<Member> alive;
    std::ranges::copy_if(members, std::back_inserter(alive), &TeamMember::IsAlive);
    return alive;
}

void TeamFighting::SetAutoController(bool value) {
    // A battle royale has no automatic fighting, so the call does nothing there.
    if (FightConfig::isEC()) return;

    bAutoController = value;
    // Switched on along with automatic control, but not switched off with it.
    if (value) IsOpenTeamVec = true;
    for (const Member& member : members) member->SetAutoController(value);
}

// Accepts a null team and then does nothing.
void TeamFighting::SetAutoController(bool value, const std::shared_ptr<TeamFighting>& team) {
    if (team) team->SetAutoController(value);
}

void TeamFighting::IgnoreGirlsCollision(bool ignore) {
    for (auto first = members.begin(); first != members.end(); ++first) {
        // Starting after the first girl visits each pair once: three girls make three pairs.
        // Passing false lets them collide again.
        for (auto second = first + 1; second != members.end(); ++second) {
            Physics::Ignore((*first)->playerController->characterController(),
                            (*second)->playerController->characterController(), ignore);
        }
    }
}

void TeamFighting::CountAliveGirls() {
    // Goes by who is on the field, unlike the list above, which asks IsAlive.
    AliveGirlCount = static_cast<int>(std::ranges::count_if(members, &TeamMember::IsOnField));
}

void TeamFighting::SetServerSpeed(float speed) {
    for (const Member& member : members) member->playerController->serverSpeed = speed;
}

// Moves the whole squad by its center. The center goes first, because the members are then placed
// by the formation. Before a spawn and after End there is no center, and nothing happens.
void TeamFighting::TelePortation(Vec3 targetPosition) {
    if (!center) return;
    center->Object()->SetPosition(targetPosition);
    TeamFormation::UpdateTeamMemberPosition(*this);

    // Online in a battle royale the camera is moved along at once, as is the world loader below,
    // if there is one.
    if (FightConfig::IsOnlineClient() && FightConfig::isEC() && GameMode::instance && GameMode::instance->fightCamera)
        GameMode::instance->fightCamera->MoveTo(targetPosition);
    if (bigWorldLoader) bigWorldLoader->MoveTo(targetPosition);
}
} // namespace Game
