#pragma once
#include "engine/Object.h"
#include <memory>
#include <span>
#include <vector>

namespace Game {
class TeamFighting;
class TeamMember;
} // namespace Game

namespace Online {
class RoomPlayer;

// The room server's rescue of fallen girls in a co-operative fight. Any living girl who stays near the place where one
// fell revives her. A squad whose girls are all down has a limited time for that; afterwards only a paid revive helps.
class FightRevive {
  public:
    using Member = Engine::Ref<Game::TeamMember>;
    using Players = std::span<const std::shared_ptr<RoomPlayer>>;

    static std::shared_ptr<FightRevive> Ins; // never null

    FightRevive();

    // Starts afresh, for another fight.
    static void Reset();

    // Advances all rescues and countdowns by one physics step.
    void Update(float deltaTime, Players players);
    // Returns the living girls of these players. The list is valid until the next call or step.
    const std::vector<Member>& GetAliveMemberPos(Players players);

    std::vector<Member>& GetDeadList() { return deadList; }

    // Lets a girl wait for her rescue at `DeathPos`, unless she does already.
    void Add(const Member& girl);
    void Remove(const Member& girl);

    // Stops the squad's countdown for a moment, in which a payment can be settled. Returns false, and does nothing,
    // while an earlier hold lasts.
    bool HoldCountdown(const std::shared_ptr<Game::TeamFighting>& team);

    float MemberRescueRange; // metres
    float TeamRescueRange;   // while the whole squad is down

  private:
    void Step(const Member& girl, float deltaTime);
    void GoOnRescuing(const Member& girl, float deltaTime);
    void CompleteRescue(const Member& girl);
    void FindRescuer(const Member& girl, float range);
    void CountDown(Game::TeamFighting& team, float deltaTime);

    std::vector<Member> deadList;   // in order of death
    std::vector<Member> RemoveList; // who leaves deadList at the end of the step
    std::vector<Member> aliveMembers;
    std::vector<std::shared_ptr<Game::TeamFighting>> heldTeams;
};
} // namespace Online
