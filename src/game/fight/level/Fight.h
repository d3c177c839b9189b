#pragma once
#include "engine/routine/Callback.h"
#include "engine/scene/SceneObject.h"
#include <functional>
#include <memory>
#include <span>

class SchoolBaseController;
class SchoolPlayerController;

namespace Online {
class BaseRoom;
class FightInput;
class FightSync;
class PvpServer;
class RegionManager;
class RoomPlayer;
class StageMgr;
} // namespace Online

namespace Game {
class DamageCompent;
class LevelGameObjectSave;
class TeamFighting;
class TeamMember;

// The battle's runtime. Every fight runs through a room: offline one whose server side is in this process, online one
// that is connected to the room server, or the room server's own. The battle reaches room, local player and local
// squad through this object, and the level drives it.
class Fight {
  public:
    static std::shared_ptr<Fight> Ins; // never null

    int LocalPlayerIndex = 1;               // from 1; 0 while there is no local player
    std::shared_ptr<Online::BaseRoom> room; // End empties it, the next set-up replaces it
    std::shared_ptr<Online::FightSync> sync;
    std::shared_ptr<Online::RegionManager> regionManager; // what each player of a battle royale sees

    // These exist from a set-up until End.
    std::shared_ptr<Online::FightInput> fightInput;
    std::shared_ptr<LevelGameObjectSave> ObjestSave;
    std::shared_ptr<Online::StageMgr> stageMgr;
    std::shared_ptr<Online::PvpServer> pvpServer;    // only on a room server that has a manager
    Engine::Callback<void(int time)> fightStartCall; // run once by StartFight

    Fight();

    // Each set-up ends the fight before it.
    void InitLocal();
    void InitOnlineClient();
    // With a manager server, the room is created only when that has answered.
    void InitOnlineServer();
    // Returns true when there is a room with at least one player.
    bool IsInit() const;

    static void Begin();
    // Ends the room and releases the fight's parts. May be called in any state, and repeatedly.
    static void End();
    // Finishes the preload and runs `fightStartCall`.
    void StartFight(int time);
    // Lets every player see every girl.
    void OnSpawnPlayerEnd();
    // On the room server: treats players who are still loading as ready.
    static void ForceLoadingEnd();

    static void ForceQuitGame() {} // has no effect in any mode

    // Connects an online client to the room server again.
    void ReconnectRoom();
    // Lets another device take an online client's place in the room.
    void DisconnectRoom();

    void Update(float time);
    void FixedUpdate(float time);
    void LateUpdate();

    // These return null without a local player, as on the room server.
    static std::shared_ptr<Online::RoomPlayer> GetLocalPlayer();
    static std::shared_ptr<TeamFighting> GetLocalTeam();
    static Engine::Ref<SchoolPlayerController> GetLocalLeader();
    // Returns the room's players in order; empty without a room.
    static std::span<const std::shared_ptr<Online::RoomPlayer>> Players();

    void ForeachPlayer(const std::function<void(Online::RoomPlayer&)>& pCall) const;
    void ForeachTeam(const std::function<void(TeamFighting&)>& pCall) const;
    // With `onlyAlive`, skips girls whose object is inactive.
    void ForeachTeamMember(const std::function<void(TeamMember&)>& pCall, bool onlyAlive = false) const;
    void ForeachDamageCom(const std::function<void(DamageCompent&)>& pCall) const;
    // Visits every player, whoever `me` is; ForeachPlayerInView is the one that looks at visibility.
    void ForeachVisiblePlayer(const SchoolBaseController& me,
                              const std::function<void(Online::RoomPlayer&)>& pCall) const;
    void ForeachPlayerInView(const DamageCompent& me, const std::function<void(Online::RoomPlayer&)>& pCall) const;

    // Returns true when `pCall(eType, p, other)` holds for every other player.
    template <class Kind, class Predicate>
    static bool CompareWithOther(Kind eType, Online::RoomPlayer& p, Predicate pCall) {
        for (const auto& other : Players())
            if (other.get() != &p && !pCall(eType, p, *other)) return false;
        return true;
    }

    // Folds `pCall(eType, other, result)` over every other player, starting from 0.
    template <class Kind, class Fold>
    static int OtherDataCollect(Kind eType, const Online::RoomPlayer& p, int& result, Fold pCall) {
        result = 0;
        for (const auto& other : Players())
            if (other.get() != &p) result = pCall(eType, *other, result);
        return result;
    }

    // Parks or restores a pooled unit without switching it off. Returns false if the caller must switch it itself.
    static bool SetObjState(const Engine::Ref<Engine::SceneObject>& obj, bool IsActive);

    DESCRIBE(Fight, (), Ins, LocalPlayerIndex, room, stageMgr, InitLocal, IsInit, Begin, End, StartFight, ForceQuitGame,
             GetLocalPlayer, GetLocalTeam)

  private:
    void Init();
    void CreateServerRoom();
};
} // namespace Game
