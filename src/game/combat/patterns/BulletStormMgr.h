#pragma once
#include "engine/math/Vec.h"
#include "engine/scene/Component.h"
#include <memory>
#include <optional>

class BulletStorm;
class SchoolBaseController;

namespace Game {
class DamageCompent;
}

// Loads the table of bullet patterns, and starts, updates and ends them.
//
// Pattern objects are pooled. Whoever wants to know a pattern later keeps its BulletStorm::ThisRun(), which expires
// when the pattern ends.
class BulletStormMgr {
  public:
    static constexpr float FixedDeltaTime = 0.01f; // one step of a pattern's clock, in seconds
    // The tolerance by which a time that falls on a step is met in that step.
    static constexpr float HalfFixedDeltaTime = 0.005f;

    // Loads "Skill/BulletStorm.txt". A row whose AddArgs cannot be read is logged and left out.
    static void Init();
    static void FInit();
    static bool isInit();

    // Starts the pattern `nId` and returns it; null if there is no such row. It hangs on `bindTarget` if that is set,
    // and starts at `pos` if that is set. With `bSync` it gets a sync index in an online fight.
    static std::shared_ptr<BulletStorm> Creat(const Engine::Ref<SchoolBaseController>& launcher, int nId, int nLevel,
                                              const Engine::Ref<Engine::SceneObject>& bindTarget,
                                              std::optional<Engine::Vec3> pos, bool bSync);
    // The level calls this once a frame.
    static void Update();
    // Ends a pattern. Does nothing for null or one that is not running.
    static void Remove(const std::shared_ptr<BulletStorm>& bs);
    // Ends every pattern that casts this bullet skill.
    static void RemoveBySkillId(int skillId);
    // Ends every pattern and empties the pool, at the end of a level.
    static void Clear();
    static int RunningCount();

    // Returns the index by which cast records name the pattern; -1 for null, offline, or if it has none.
    static int GetSkillStromIdx(const std::shared_ptr<BulletStorm>& bs);
    // Returns this peer's copy of the pattern that a cast record names, or null.
    static std::shared_ptr<BulletStorm> GetStromByIdx(int index, Game::DamageCompent& dmg, int skillid);

    DESCRIBE_CLASS(BulletStormMgr, ()) {
        MEMBERS(BulletStormMgr, Init, FInit, Creat, Remove, RemoveBySkillId, Clear, GetSkillStromIdx)
        d.Property("isInit", &BulletStormMgr::isInit);
        d.Constant("FixedDeltaTime", FixedDeltaTime);
        d.Constant("HalfFixedDeltaTime", HalfFixedDeltaTime);
    }
};

// For authors: plays a pattern from the local squad's leader while it is enabled.
class BulletStormShowCom : public Engine::Component {
  public:
    int Id = 0;
    float lifeTime = 0; // the running pattern's age in seconds
    bool AutoRepeat = true;

    void Enabled() override;
    void PhysicsStep() override;
    void Disabled() override;

  private:
    std::optional<std::weak_ptr<BulletStorm>> bs; // nothing if no pattern could be started

    DESCRIBE(BulletStormShowCom, (Engine::Component), Id, lifeTime, AutoRepeat)
};
