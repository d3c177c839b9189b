/*
 * Checks that monsters which chase or look for a target allocate no more than an idle battle does.
 * The global operator new is replaced by one that counts, and two-second spans are compared with a
 * baseline from the same battle.
 */
#include "game/fight/level/LevelGuider.h"
#include "testing/fight/MonsterTest.h"
#include <cstdlib>

namespace {
// Counted per thread, so the work of other threads can't disturb the result.
thread_local std::size_t allocations = 0;

struct MonsterAllocation : Testing::MonsterTest {
    static std::size_t AllocationsInTwoSeconds() {
        const std::size_t before = allocations;
        Testing::StepSeconds(2);
        return allocations - before;
    }
};
} // namespace

// These count for the whole test program.
void* operator new(std::size_t bytes) {
    ++allocations;
    if (void* block = std::malloc(bytes)) return block;
    throw std::bad_alloc();
}

void* operator new(std::size_t bytes, const std::nothrow_t&) noexcept { return std::malloc(bytes); }

// Must match the malloc in the replaced operator new.
void operator delete(void* block) noexcept { std::free(block); }

void operator delete(void* block, std::size_t) noexcept { std::free(block); }

TEST_F(MonsterAllocation, ThinkingAndWalkingAllocateNothing) {
    constexpr int Slime = 101;
    StartBattle({.girls = 1});
    MoveGirl(0, {0, 0, -25});
    Game::LevelGuider::Instance->Object()->SetActive(false); // drawing its arrows allocates
    Spawn();
    // Lets the allocations of the spawn itself pass before the baseline is taken.
    Testing::StepSeconds(1);
    const std::size_t idle = AllocationsInTwoSeconds();

    std::vector<Engine::Ref<SchoolAIController>> slimes;
    // Twenty slimes, at x from -20 to 18.
    for (float x = -20; x < 20; x += 2) slimes.push_back(SpawnMonster(Slime, {x, 0, 20}));
    Testing::StepSeconds(3);
    EXPECT_LE(AllocationsInTwoSeconds(), idle) << "chasing";

    for (const auto& slime : slimes) {
        slime->SightRange = 1;
        slime->SetCurrentTarget(nullptr);
    }
    Testing::StepSeconds(2);
    EXPECT_LE(AllocationsInTwoSeconds(), idle) << "going round the states in search of a target";
}
