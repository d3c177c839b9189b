/*
 * Steers a girl of the battle royale in each physics step: once the begin delay is over and the
 * match allows it, she is moved first and then attacks. The two halves meet in NextMovePos, which
 * the attack sets and the movement obeys from the next step on, and in PrePos, which following a
 * path renews and around which targets are sought. The list of path points exists only after the
 * three-argument SetMember, and without it the bot attacks but does not walk.
 */
#include "game/online/bots/ECBotController.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/random/Random.h"
#include "engine/reflect/Properties.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "game/combat/damage/DamageTypes.h"
#include "game/combat/girls/ChickenData.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/config/settings/Configure.h"
#include "game/config/settings/Localization.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/online/FightConfig.h"
#include "game/online/bigmap/BigWorldPoints.h"
#include "game/online/bots/PlanMap.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/room/StageMgr.h"

namespace Game {
using namespace Engine;
using Online::EStageType;
using Online::FightConfig;

namespace {
constexpr float MinBeginDelaySeconds = 1.5f;
constexpr float MaxBeginDelaySeconds = 8;
constexpr float SearchPeriodSeconds = 2;
constexpr std::string_view RobotNameKey = "ui.ECRobot.name";

// Never draws the last of several entries.
template <class T>
const T& Draw(const std::vector<T>& list) {
    // The list must not be empty; the callers check that first.
    return list[Random::Int(0, static_cast<int>(list.size()) - 1)];
}

// Takes a physics step off a running wait. Returns true if it is over.
bool CountDown(float& seconds) {
    // A wait that is over is not lowered further. With steps of 0.02, a wait of 0.03 goes to 0.01
    // and then to -0.01, where it returns true.
    if (seconds > 0) seconds -= Time::StepLength();
    return seconds <= 0;
}

std::shared_ptr<Online::BaseStage> CurrentStage() {
    return Fight::Ins->stageMgr ? Fight::Ins->stageMgr->curStage : nullptr;
}

bool IsInSafeArea(Vec3 position) {
    const auto stage = CurrentStage();
    // There is a circle to respect in this one stage; elsewhere every place counts as inside.
    if (!stage || stage->Id != EStageType::BattleGroundChange) return true;
    return Distance(position, stage->GroundCenter) < stage->GroundRange;
}
} // namespace

template <class Reader>
void ECBotController::DescribeMembers(Reader& d) {
    MEMBERS(ECBotController, BulletCount, SkillCount, DPSRate, MaxAttackTime, AttackCDTime, NowAttackCD,
            NowFindTargetCD, AIBeginDelay, HasAttackTime, curTarget)
    PROPERTIES(ECBotController, plan)
}

REGISTER(ECBotController)

// ---- Setting up

ECBotController::ECBotController()
    : BulletCount(Configure::Get("Online", "ECBotBulletCount", 0)),
      SkillCount(Configure::Get("Online", "ECBotSkillCount", 0)), DPSRate(Configure::Get("Online", "ECBotDPSRate", 0)) {
}

std::shared_ptr<PlanMap> ECBotController::plan() {
    // Init runs at the first call alone, so the graph shows the scene of that moment until
    // somebody calls Init again.
    static std::shared_ptr<PlanMap> planner;
    if (!planner) {
        planner = std::make_shared<PlanMap>();
        planner->Init();
    }
    return planner;
}

void ECBotController::SetMember(const Member& girl) {
    const auto player = girl->teamFighting->roomPlayer.lock();
    // A girl whose room player is gone counts as no robot, and her bot stays off.
    SetEnabled(player && player->isRobot);
    IFightBot::SetMember(girl);
}

void ECBotController::SetMember(const Member& girl, const std::vector<int>& ValidSkill, int id) {
    // This does not call the base version, so PrePos keeps the value from the one-argument
    // SetMember, which has to come first.
    member = girl;
    agent = girl->playerController->navAgent;
    AIBeginDelay = Random::Float(MinBeginDelaySeconds, MaxBeginDelaySeconds);
    // A robot starts with a full cooldown, which begins to run after the begin delay: with a delay
    // of 3 seconds and a cooldown of 20 she looks for nobody before second 23.
    NowAttackCD = AttackCDTime;

    TakeRobotName(id);
    GiveLoadout(ValidSkill);
    // Turns per cent into a factor, 80 into 0.8. Without the cast the integer division would give
    // 0.
    Player()->DpsRate = static_cast<float>(DPSRate) / 100;

    // Marks the bot as one that walks, even if the map has no path points, and empties the list of
    // an earlier call.
    AllPathFindPos.emplace();
    for (const auto& point : BigWorldPoints::GetAllPathPoints()) AllPathFindPos->push_back(point->Position());
    DropPath();
}

// The room server has no texts, so it leaves key and number for the clients to put together.
void ECBotController::TakeRobotName(int id) {
    std::string name = Text::Format(Localization::Get(RobotNameKey), id);
    // A missing text comes back as the key itself, which has no placeholder for the number. Robot
    // 2 is then called "ui.ECRobot.name#2".
    if (name == RobotNameKey) name = Text::Format("{0}#{1}", RobotNameKey, id);

    member->playerController->Object()->SetName(name);
    Player()->Name = name;
}

void ECBotController::GiveLoadout(const std::vector<int>& validSkills) {
    const auto& loadout = member->playerController->chickenItemData;
    if (!loadout) return;

    loadout->bulletNumber = BulletCount;
    // If there are fewer slots than skills to give, none is given, rather than some. The draws are
    // independent, so one skill can fill several slots.
    if (validSkills.empty() || SkillCount > std::ssize(loadout->listSkillsPick)) return;
    for (int slot = 0; slot < SkillCount; ++slot) loadout->listSkillsPick[slot] = Draw(validSkills);
}

void ECBotController::Disabled() {
    // Keeps the girl from attacking on after the bot is switched off. The girl can be null here,
    // because SetMember sets the enabled state before it binds her.
    if (member && member->playerController) member->SetAttackEnd({});
}

// ---- Each step

void ECBotController::OnFixedUpdate() {
    if (FightConfig::IsOnlineClient() || !CountDown(AIBeginDelay)) return;
    // The one-argument SetMember leaves the agent unset, so a human's bot fetches it here.
    if (!agent) agent = member->playerController->navAgent;
    if (!MayAct()) return;

    // The girl of an offline player is not walked about; she can still attack.
    if (AllPathFindPos && member->playerController->IsCanMove() && !IsPlayerOffline()) UpdateMove();
    UpdateAttack();
}

bool ECBotController::MayAct() const {
    const auto stage = CurrentStage();
    // Relies on the order of the stage ids: nothing happens up to and including Square.
    if (!agent || !stage || stage->Id <= EStageType::Square) return false;
    return !GameMode::Pause() && !GameMode::IsEnd() && member->playerController->CanControllerPlayer();
}

void ECBotController::UpdateMove() {
    // A sidestep goes before everything else and stays the goal until another replaces it or
    // EndAttack clears it. Without one, a squad that is firing stands still.
    if (NextMovePos) {
        member->SetMoveDirection(*NextMovePos - member->Position());
    } else if (member->teamFighting->isFiring) {
        member->SetMoveDirection({});
    } else if (IsOnPath()) {
        FollowPath();
    } else {
        // If the search yields no corners, IsOnPath stays false and the next step draws another
        // goal.
        DropPath();
        Navigation::FindPath(member->Position(), FindRoadPos(), Navigation::AllAreas, path);
        BeginPath();
    }
}

Vec3 ECBotController::FindRoadPos() {
    // Filters anew for each goal, by the circle as it is now. A path already begun is not checked
    // again.
    AllValidPos.clear();
    std::ranges::copy_if(*AllPathFindPos, std::back_inserter(AllValidPos), IsInSafeArea);
    return AllValidPos.empty() ? member->lastPosition : Draw(AllValidPos);
}

// ---- Attacking

void ECBotController::UpdateAttack() {
    // The target is tested first because CheckCanAttack dereferences it.
    if (curTarget && CheckCanAttack()) {
        member->SetAttackStart((curTarget->Object()->Position() - member->Position()).Normalized());
        HasAttackTime += Time::StepLength();
        if (const auto point = sidestep.Try(*member->playerController, curTarget->Object())) NextMovePos = point;
        return;
    }

    // An attack that has begun must also end when its target has been destroyed.
    if (curTarget || HasAttackTime > 0) {
        EndAttack();
        return;
    }

    // An offline player's girl skips both cooldown and circle. For others the cooldown also runs
    // down outside the circle, since it is counted before the place is checked.
    const bool wantsTarget = IsPlayerOffline() || (CountDown(NowAttackCD) && IsInSafeArea(member->Position()));
    if (wantsTarget && CountDown(NowFindTargetCD)) FindTarget();
}

bool ECBotController::CheckCanAttack() const {
    const SchoolPlayerController& girl = *member->playerController;
    if (FightConfig::isEC() && !girl.GetIsUseDefaultWeapon() && girl.GetBulletNumber() < 1) return false;

    // Compares squares to save the root: a target 5 and 6 metres away along two axes gives 61 and
    // is within 64, one at 6 and 6 gives 72 and is not.
    const float squaredDistance = (curTarget->Object()->Position() - member->Position()).SquaredLength();
    return squaredDistance <= sqrDis && HasAttackTime <= MaxAttackTime && curTarget->IsAlive();
}

void ECBotController::EndAttack() {
    NowAttackCD = AttackCDTime;
    HasAttackTime = 0;
    member->SetAttackEnd({});
    // Otherwise UpdateMove would go on heading for the old sidestep. The path is kept, so she
    // takes it up again.
    NextMovePos.reset();
    curTarget = nullptr;
}

void ECBotController::FindTarget() {
    // Set before the search, so that a fruitless one also has to wait for the next.
    NowFindTargetCD = SearchPeriodSeconds;
    SchoolPlayerController& girl = *member->playerController;

    TargetList.clear();
    for (const auto& unit : girl.FindPawnBySphere(PrePos, distance, emCharacterRelation::Enemy))
        if (unit.As<SchoolPlayerController>()) TargetList.push_back(unit);
    if (TargetList.empty()) return;

    // The upper bound is excluded, so this happens in one of two cases.
    if (Random::Int(0, 2) == 0) girl.ECChangeWeapon();
    // The attack itself starts with the next step's UpdateAttack.
    curTarget = Draw(TargetList);
}
} // namespace Game
