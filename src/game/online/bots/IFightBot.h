#pragma once
#include "engine/navigation/Navigation.h"
#include "engine/scene/Component.h"
#include <vector>

namespace Engine {
class NavigationAgent;
}

namespace Online {
class RoomPlayer;
}

namespace Game {
class TeamMember;

// Plays a girl on the room server, for a robot or for a player who is offline. It sits beside her TeamMember.
class IFightBot : public Engine::Component {
  public:
    using Vec3 = Engine::Vec3;
    using Member = Engine::Ref<TeamMember>;

    // Adds the bot of the room's mode to a girl. Returns null in modes without bots.
    static Engine::Ref<IFightBot> AddTo(Engine::SceneObject& girl);

    // Binds the bot to its girl, when she is created.
    virtual void SetMember(const Member& girl);

    // Sets a robot of a battle royale up. `ValidSkill` are the skill items that she may get, `id` is her room index.
    virtual void SetMember(const Member& girl, const std::vector<int>& ValidSkill, int id) {}

    // The squad calls this in each physics step while the girl lives and the bot is enabled.
    virtual void OnFixedUpdate() {}

    virtual void OnRevive() {}

    bool IsPlayerOffline() const;

    bool PathFindMove = false; // set by the match's stages, for scripts

    DESCRIBE_CLASS(IFightBot, (Engine::Component));

  protected:
    // Returns the player of the girl's squad; throws if she has left the room.
    std::shared_ptr<Online::RoomPlayer> Player() const;

    // Returns true while there is a path to walk.
    bool IsOnPath() const;
    // Steers the girl to the next corner. She gives the path up when she is stuck.
    void FollowPath();
    // Starts on `path`, which has just been computed.
    void BeginPath();
    void DropPath();

    Member member;
    Engine::Ref<Engine::NavigationAgent> agent;
    Engine::NavigationPath path;
    Vec3 PrePos; // where she last followed a path, or was created

  private:
    std::size_t NowMoveId = 0; // the corner ahead
    bool NowMoveEnd = false;
    Vec3 lastProgressPos;       // renewed whenever she has got some way from it
    float HasAtSamePosTime = 0; // seconds since then
};
} // namespace Game
