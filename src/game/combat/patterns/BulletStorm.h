#pragma once
#include "core/ObjectPool.h"
#include "engine/Object.h"
#include "engine/math/Rotation.h"
#include "game/combat/patterns/BulletStormEvent.h"
#include "game/config/records/Types.h"

class SchoolBaseController;
struct BulletStormCfg;

namespace Engine {
class SceneObject;
}

namespace Game {
class DamageCompent;
struct BulletBaseInfo;
} // namespace Game

// One running bullet pattern: it casts a bullet skill in groups, from spots around an origin that may travel and spin.
// It has a clock of its own, advanced in steps of 0.01 s, so that it plays out the same at any frame rate.
// BulletStormMgr starts, updates and ends it.
class BulletStorm : public Online::PObject, public std::enable_shared_from_this<BulletStorm> {
  public:
    using Vec3 = Engine::Vec3;
    using Rotation = Engine::Rotation;
    using ObjectRef = Engine::Ref<Engine::SceneObject>;

    // Where one bullet appears, and which way it faces.
    struct CastEffctPosQua {
        Vec3 pos;
        Rotation qua;
    };

    void OnStart(const Engine::Ref<SchoolBaseController>& laun, std::shared_ptr<const BulletStormCfg> cfg,
                 std::span<const BulletStormEvent> events, int lv, const ObjectRef& bindTar, std::optional<Vec3> pos);
    // Runs the steps that are due on the game clock.
    void Update();

    // Ends the run. The manager frees the object later, so this is safe from within one of its own casts.
    void Stop() { run = nullptr; }

    bool IsRunning() const { return run != nullptr; }

    void OnFree() override;

    // Returns a reference that expires when this pattern ends, although its object is used again.
    std::weak_ptr<BulletStorm> ThisRun() const { return run; }

    const Engine::Ref<SchoolBaseController>& Launcher() const { return launcher; }

    int skillId() const;

    int Level() const { return level; }

    double CurrentTime() const { return currentTime; } // the pattern's clock, just behind the game's

    bool isNeedDel() const { return !IsRunning() || currentTime > endTime; }

    bool isCanCastGroup() const;
    // Return how the pattern's bullets follow it.
    bool isBindChildren() const;
    BsBindChildRotaType BindChilRotaType() const;

    // The base is what the pattern starts from and may stay bound to: the bind target, or the launcher's spawn point.
    Vec3 GetBasePosition() const;
    Rotation GetBaseRotation() const;
    ObjectRef GetBindSocket() const;

    // Returns the spot of the bullet `idx` of a group. With AngleRandom, each call draws a direction.
    CastEffctPosQua GetBulletPosQua(int idx) const;
    // Turns the heading about the world's up axis, by degrees.
    void AddMoveAngle(float addVal);
    // Brings an angle into -360 to 360 degrees.
    static float AngleNormalized(float oriAngle);

    // Events change these. Distances are in metres, angles in degrees, times in seconds.
    float lifeTime = 0; // the age
    Vec3 position;
    Rotation moveRotation = Rotation::Identity; // the heading
    float moveSpeed = 0;
    float moveAcc = 0;
    float moveAngleSpeed = 0;
    float moveAngleAcc = 0;
    float selfRotaAngle = 0; // the spin, added to every bullet's direction
    float selfRotaSpeed = 0;
    float selfRotaAcc = 0;
    int stopSpawnNum = 0; // coming groups to skip
    std::optional<float> lineBulletSpeed;
    std::optional<float> lineBulletAcc;

    int syncIndex = -1;            // by which cast records name it in an online fight
    bool isIndexConfirmed = false; // a record of the server has named that index

  private:
    // The base at one moment.
    struct BaseSample {
        double time = 0;
        Vec3 position;
        Rotation rotation = Rotation::Identity;
    };

    // A bullet whose effects are still announcing it.
    struct WaitingSpot {
        CastEffctPosQua spot;
        std::optional<double> castEffectTime; // nothing once that effect is shown
        double castTime = 0;
    };

    BaseSample SampleBase() const;
    void OnFixedUpdate();
    void UpdateSpeed();

    float CastGroupBullet();
    void LaunchGroup(bool waitedForStartEffect);
    void UpdateWaitingSpots();
    void CastSKill(CastEffctPosQua spot);
    void ShowNoDamageEffect(const std::string& path, const CastEffctPosQua& spot, bool mayFollow) const;

    std::shared_ptr<BulletStorm> run; // points at this object without owning it; see ThisRun
    Engine::Ref<SchoolBaseController> launcher;
    std::weak_ptr<Game::DamageCompent> launcherLife; // a pooled launcher may come back as another monster
    std::shared_ptr<const BulletStormCfg> baseInfo;
    std::shared_ptr<Game::BulletBaseInfo> bulletCfg; // null unless the skill is a bullet skill
    ObjectRef bindTarget;
    int level = 0;
    std::vector<BulletStormEventRInfo> AllRunningEvent;

    // Doubles, because a float that has counted hours can no longer add a step.
    double currentTime = -1;
    double endTime = 0;
    double nextGroupTime = 0;
    BaseSample lastBase; // in the previous frame
    BaseSample currBase;

    bool isFirstCast = false;
    std::optional<double> DelaySkillsCastTime; // when the first group has waited for the start effect
    std::vector<WaitingSpot> CElist;           // oldest first

    DESCRIBE_CLASS(BulletStorm, ()) {
        MEMBERS(BulletStorm, lifeTime, position, moveRotation, moveSpeed, selfRotaAngle, selfRotaSpeed, stopSpawnNum,
                AddMoveAngle)
        d.Property("Launcher", &BulletStorm::Launcher);
        d.Property("skillId", &BulletStorm::skillId);
        d.Property("CurrentTime", &BulletStorm::CurrentTime);
        d.Property("isNeedDel", &BulletStorm::isNeedDel);
    }
};
