// One step of a battle (0.05 s, nothing drawn). It shall cost at most twice as much as the same bodies, agents and
// animators in the bare engine, and from 15 to 240 monsters the cost of each shall grow by at most half.
#include "engine/animation/Animator.h"
#include "engine/navigation/NavigationAgent.h"
#include "engine/physics/CharacterMover.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/combat/bullets/SchoolBulletBase.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "testing/Memory.h"
#include "testing/fight/BulletTest.h"
#include <benchmark/benchmark.h>

using namespace Engine;

namespace {
constexpr double StepSeconds = 0.05;
constexpr int Slime = 101;
constexpr int Boss = 110;
constexpr int Steps = 200;

Vec3 OnRing(int index, float radius, float height) {
    const float angle = float(index) * 2.4f;
    return {Sin(angle) * radius, height, Cos(angle) * radius};
}

// Three girls who can't fall, monsters that close in on them and bite, and bullets in flight above their heads.
class Arena : public Testing::BulletTest {
  public:
    static Arena& Get() {
        static Arena& arena = *new Arena;
        return arena;
    }

    void Fill(int monsters, int bullets, bool hasBoss, float nearestMetres = 8) {
        StartBattle();
        for (int i = 0; i < 3; ++i) CountHitsOn(Girl(i));
        if (hasBoss) SpawnMonster(Boss, {0, 0, 8});
        for (int i = 0; i < monsters; ++i)
            SpawnMonster(Slime, OnRing(i, Lerp(nearestMetres, 28.0f, float(i % 20) / 20), 0));
        for (int i = 0; i < bullets; ++i) FireFrom(Girl(), shot, OnRing(i, 2 + float(i % 25), 4), OnRing(i, 1, 0));
        Testing::StepSeconds(2, StepSeconds);
        for (const Ref<Camera>& camera : Scene::All<Camera>()) camera->SetEnabled(false);
    }

  private:
    Arena() : shot(AddShot({.life = 1000, .move = "1"})) {}

    void TestBody() override {}

    int shot;
};

void Measure(benchmark::State& state) {
    const std::size_t before = Testing::Allocations();
    for (auto _ : state) App::Step(StepSeconds);
    state.counters["allocations"] = {double(Testing::Allocations() - before), benchmark::Counter::kAvgIterations};
}

void Battle(benchmark::State& state) {
    Arena::Get().Fill(int(state.range(0)), int(state.range(1)), state.range(2));
    Measure(state);
}

// Monsters on their way to the girls. Once 240 of them jostle around the squad, avoiding each other costs more.
void Approach(benchmark::State& state) {
    Arena::Get().Fill(int(state.range(0)), /*bullets=*/0, /*hasBoss=*/false, /*nearestMetres=*/18);
    Measure(state);
}

// Moves its object as a bullet does.
struct Drift : Component {
    void Frame() override { Object()->Move(Vec3::Forward * Time::Delta()); }

    DESCRIBE(Drift, (Component))
};
REGISTER(Drift)

// The same scene with every component of the game switched off; the monsters' agents walk to the girls by themselves.
void BareEngine(benchmark::State& state) {
    Arena::Get().Fill(int(state.range(0)), int(state.range(1)), state.range(2));
    for (const auto& bullet : Scene::All<Game::SchoolBulletBase>())
        if (bullet->IsActive()) {
            const Ref<SceneObject> copy = Scene::New("Bullet");
            copy->SetPosition(bullet->Object()->Position());
            copy->Add<SphereCollider>()->SetTrigger(true);
            copy->Add<Drift>();
            Scene::DestroyNow(bullet->Object());
        }
    for (const auto& monster : Scene::All<SchoolAIController>()) {
        for (const auto& part : monster->Object()->AllBelow<Component>()) {
            const std::string& name = part ? part->DynamicType().FullName() : "";
            if (part && (!name.starts_with("Engine.") || name == "Engine.StateMachine")) part->SetEnabled(false);
        }
        const auto agent = monster->Object()->Get<NavigationAgent>();
        agent->SetEnabled(true);
        agent->SetDestination({});
    }
    Measure(state);
}

BENCHMARK(Battle)
    ->ArgNames({"monsters", "bullets", "boss"})
    ->Iterations(Steps)
    ->Unit(benchmark::kMicrosecond)
    ->Args({60, 300, 0})
    ->Args({60, 1000, 1})
    ->Args({0, 0, 0})
    ->Args({15, 0, 0})
    ->Args({240, 0, 0});
BENCHMARK(Approach)->ArgName("monsters")->Iterations(40)->Unit(benchmark::kMicrosecond)->Arg(15)->Arg(240);
BENCHMARK(BareEngine)
    ->ArgNames({"monsters", "bullets", "boss"})
    ->Iterations(Steps)
    ->Unit(benchmark::kMicrosecond)
    ->Args({60, 300, 0})
    ->Args({60, 1000, 1});
} // namespace
