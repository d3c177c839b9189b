#pragma once
#include "engine/math/Vec.h"
#include "game/fight/preload/AssetPreloadScheme.h"
#include "game/online/room/StageType.h"
#include <array>
#include <memory>

namespace Online {
class RoomPlayer;
class StageMgr;

// One stage of a match. As it stands, it is the stage in which nothing happens.
class BaseStage {
  public:
    virtual ~BaseStage() = default;

    virtual void OnEnter() {}

    virtual void OnBeginPlay() {}

    virtual void OnUpdate() {} // in each physics step

    virtual void JoinPlayer(RoomPlayer& player) {} // her squad has spawned

    // Returns false if the level neither warns of its time running out nor ends by it.
    virtual bool ShowTimeWarning() const { return true; }

    virtual void OnFightStart() {}

    virtual void OnQuit() {}

    EStageType Id = EStageType::Ready;
    float time = 0; // seconds for which it has been current, in all

    // The battle royale's safe circle, and the one that it shrinks to.
    Engine::Vec3 GroundCenter;
    float GroundRange = 0;
    Engine::Vec3 TargetCenter;
    float TargetRange = 0;
    float ChangeRemainTime = 0; // seconds until the shrinking ends; negative: until it begins

    DESCRIBE(BaseStage, (), Id, time, GroundCenter, GroundRange, TargetCenter, TargetRange, ChangeRemainTime,
             ShowTimeWarning)

  protected:
    StageMgr& Mgr() const { return *mgr; }

  private:
    friend class StageMgr;
    StageMgr* mgr = nullptr; // it owns the stage
};

// Keeps one stage of the match current. The room server publishes it, and clients follow.
class StageMgr {
  public:
    // Enters the first stage, except on the room server, whose level calls Init.
    StageMgr();
    StageMgr(const StageMgr&) = delete;
    StageMgr& operator=(const StageMgr&) = delete;

    void Init();
    // Makes a stage the one of its type.
    void Register(EStageType type, std::shared_ptr<BaseStage> stage);
    // A stage may call this from its OnEnter.
    void Goto(EStageType type);
    void PhysicsStep(float deltaTime);
    void JoinPlayer(RoomPlayer& player);
    void BeginPlay();

    std::shared_ptr<BaseStage> curStage;            // null before Init
    Game::AssetPreloadScheme::Resource PreloadList; // a battle royale loads these while its players wait

    DESCRIBE(StageMgr, (), Goto, curStage)

  private:
    void Publish();

    std::array<std::shared_ptr<BaseStage>, static_cast<std::size_t>(EStageType::Max)> stages;
    bool dirty = false;
    float lastSyncTime = 0; // battle time
};
} // namespace Online
