/*
 * Loads the prefab that Type selects and sets copies of it at random points around the leader of
 * the local team. The copies of repeated tests add up in testObjs, under one common limit, until
 * Clear destroys them. Without a leader or a prefab a test does nothing.
 */
#include "app/devtools/panels/BulletNumTest.h"
#include "app/devtools/Gate.h"
#include "engine/math/Rotation.h"
#include "engine/random/Random.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "game/assets/Assets.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/fight/level/Fight.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include <algorithm>

REGISTER(BulletNumTest)

using namespace Engine;

void BulletNumTest::Created() {
    // A component that is refused leaves the present instance in place.
    if (Game::DevTools::Admit(*this)) _instance = this;
}

std::string BulletNumTest::GetTestBulletPath() const {
    using enum BulletNumTestPath;
    if (Type == TestMonster) return "Monster/Model/mon_001/mon_002_mesh.prefab";
    const std::string bullet = Type == ParticleSystem ? "Bullet_bq"
                               : Type == SimpleBullet ? "simple/M_ball_red"
                                                      : customPath;
    return Text::Format("Bullet/{0}.prefab", bullet);
}

void BulletNumTest::DoTest() {
    constexpr float MaxMetres = 8;
    constexpr float Height = 0.5f;
    constexpr int MaxObjects = 10'000; // a slip of the keyboard must not end the game
    const auto squad = Game::Fight::GetLocalTeam();
    const auto leader = squad ? squad->leader : nullptr;
    if (!leader) return;

    const auto prefab = Game::Assets::Load<SceneObject>(GetTestBulletPath(), Game::Assets::Way::Temp10);
    if (!prefab) return;
    // Counts all copies still listed: with 9,900 of them and a creatNum of 500, only 100 are
    // added. A negative creatNum adds none.
    const int room = MaxObjects - static_cast<int>(testObjs.size());
    for (int i = 0; i < std::min(creatNum, room); ++i)
        testObjs.push_back(Scene::Copy(prefab, {.position = RandomPos(nullptr, leader->Position(), MaxMetres, Height),
                                                .rotation = Rotation::Identity}));
}

void BulletNumTest::Clear() {
    // The list is emptied before the first copy is destroyed, so it doesn't refer to objects on
    // their way out.
    for (const ObjectPtr& object : std::exchange(testObjs, {}))
        if (object) Scene::Destroy(object);
}

Vec3 BulletNumTest::RandomPos(const std::shared_ptr<Game::DamageCompent>&, Vec3 position, float maxRange,
                              float height) {
    // Drawing the distance evenly crowds the points towards the middle: half of them lie within
    // half the range, which is a quarter of the area.
    const float distance = Random::Float(0, maxRange);
    const auto angle = static_cast<float>(Random::Int(0, 360));
    return position + Rotation::About(Vec3::Up, angle) * Vec3::Forward * distance + Vec3::Up * height;
}
