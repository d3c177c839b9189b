#pragma once
#include "engine/math/Vec.h"
#include "engine/scene/Component.h"
#include <memory>
#include <string>
#include <vector>

namespace Game {
class DamageCompent;
}

// What BulletNumTest creates.
DEFINE_ENUM(BulletNumTestPath, int, Custom, SimpleBullet, ParticleSystem, TestMonster)

// Fills the field around the leader with copies of a bullet or monster, to find out how many a device can take.
class BulletNumTest : public Engine::Component {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    static Engine::Ref<BulletNumTest> Instance() { return _instance; } // the newest; null if there is none

    int creatNum = 0; // for each test
    BulletNumTestPath Type = BulletNumTestPath::Custom;
    std::string customPath; // the bullet's name for Custom
    std::vector<ObjectPtr> testObjs;

    void DoTest();
    void Clear();
    std::string GetTestBulletPath() const;
    // Returns a point up to `maxRange` metres away, raised by `height`. The fight's own draws stay as they are.
    static Engine::Vec3 RandomPos(const std::shared_ptr<Game::DamageCompent>& unit, Engine::Vec3 position,
                                  float maxRange, float height);

    void Created() override;

    DESCRIBE_CLASS(BulletNumTest, (Engine::Component)) {
        MEMBERS(BulletNumTest, creatNum, Type, customPath, DoTest, Clear, GetTestBulletPath, RandomPos)
        d.Member("testObjs", &BulletNumTest::testObjs, Engine::NotSaved);
        d.Property("Instance", &BulletNumTest::Instance);
    }

  private:
    static inline Engine::Ref<BulletNumTest> _instance;
};
