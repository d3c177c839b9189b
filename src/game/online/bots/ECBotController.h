#pragma once
#include "game/fight/auto/Sidestep.h"
#include "game/online/bots/IFightBot.h"
#include <optional>

class SchoolBaseController;

namespace Game {
class PlanMap;

// The bot of the battle royale. A robot wanders between the map's path points within the safe circle, attacks a girl
// who comes near for a while, and then keeps the peace for longer. The girl of an offline player only defends herself.
class ECBotController : public IFightBot {
  public:
    static constexpr float distance = 8; // metres within which it finds and attacks girls
    static constexpr float sqrDis = distance * distance;

    ECBotController();

    // Returns the planner that all bots share, built at the first call. They walk by the navigation mesh themselves.
    static std::shared_ptr<PlanMap> plan();

    // A human's bot starts disabled; the room enables it while she is offline.
    void SetMember(const Member& girl) override;
    void SetMember(const Member& girl, const std::vector<int>& ValidSkill, int id) override;
    void OnFixedUpdate() override;
    void Disabled() override;

    // What a robot starts with.
    int BulletCount;
    int SkillCount;
    int DPSRate; // per cent

    // In seconds.
    float MaxAttackTime = 10;
    float AttackCDTime = 20;
    float NowAttackCD = 0;
    float NowFindTargetCD = 0;
    float AIBeginDelay = 0;
    float HasAttackTime = 0;

    Engine::Ref<SchoolBaseController> curTarget;

    DESCRIBE_CLASS(ECBotController, (IFightBot));

  private:
    void TakeRobotName(int id);
    void GiveLoadout(const std::vector<int>& validSkills);

    bool MayAct() const;
    void UpdateMove();
    Vec3 FindRoadPos();

    void UpdateAttack();
    bool CheckCanAttack() const;
    void EndAttack();
    void FindTarget();

    std::optional<std::vector<Vec3>> AllPathFindPos; // a robot's, once she is set up
    std::vector<Vec3> AllValidPos;
    std::vector<Engine::Ref<SchoolBaseController>> TargetList;
    Sidestep sidestep;
    std::optional<Vec3> NextMovePos; // of the sidestep
};
} // namespace Game
