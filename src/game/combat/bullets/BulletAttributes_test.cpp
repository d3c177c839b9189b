// The attributes that shape a bullet, and those of buffs that act on the bullets of a unit or on those that reach it.
#include "game/combat/bullets/PlacedBullets.h"
#include "game/combat/bullets/SchoolBulletBase.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/config/records/Skills.h"
#include "game/effects/EffectPool.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "testing/fight/BulletTest.h"

using Engine::Vec3;
using Testing::StepSeconds;
using enum emBulletMoveType;

namespace {
struct BulletAttributes : Testing::BulletTest {
    // An attribute that holds while a buff does, and what a shot shows without it and with it.
    struct Effect {
        // The fixture's code puts this text into a skill as it stands, so it needs its own quotes
        // and brackets but no outer braces.
        std::string attributes; // as members of a JSON object
        bool isOnTarget;
        // Runs three times for a row, so it has to leave the target in place and the line of fire
        // clear for the next run.
        std::function<float()> measure;
        float without;
        float with;
    };

    Engine::Ref<SchoolAIController> target;
};
} // namespace

TEST_F(BulletAttributes, ASkillsOwnShapeItsBullets) {
    // Serves twice: as the yardstick for the size, and as the shot that `aside` fires when it
    // ends.
    const int plain = AddShot({.move = "10", .cells = {{"UseParentRot", "1"}}});
    const int large = AddShot({.move = "10", .magic = R"("AddBulletSize": [1000])"});
    const int askew = AddShot({.move = "10", .magic = R"("BulletRandomAngelOffset": [30, 30])"});
    const int fan = AddShot({.move = "10", .magic = R"("BulletScatter": [30, 3])"});
    const int mines = AddShot({.kind = Stand, .life = 9, .magic = R"("PlacedBulletLimit": [2])"});
    const int aside = AddShot({.life = 0.2f,
                               .move = "10",
                               .magic = R"("BulletDesSkillAngelOffset": [90])",
                               .cells = {{"DestroySkill", std::to_string(plain)}}});
    StartBattle({.girls = 1});

    // The 1000 counts in thousandths on top of the normal size, hence twice the scale.
    EXPECT_FLOAT_EQ(Fire(large)->Object()->LocalScale().x, 2 * Fire(plain)->Object()->LocalScale().x);
    // Thirty degrees off forward leaves a sideways part of sin 30° = 0.5. It may point to either
    // side, so the sign is dropped.
    EXPECT_NEAR(std::abs(Fire(askew)->Object()->Forward().x), 0.5f, 0.01f);
    Fire(fan);
    EXPECT_EQ(BulletsOf(fan).size(), 3u);
    // Four are placed against a limit of two, so two have to go.
    for (int mine = 0; mine < 4; ++mine) Fire(mines, Vec3{static_cast<float>(mine), 0, 3});
    EXPECT_EQ(BulletsOf(mines).size(), 2u);

    // Has to outlast the plain shot fired above, since the count of plain bullets below must be
    // just the one that `aside` leaves behind.
    StepSeconds(3);
    Fire(aside);
    // Longer than the 0.2 seconds that `aside` lives, so its follow-up shot is out by now.
    StepSeconds(0.3);
    ASSERT_EQ(BulletsOf(plain).size(), 1u);
    // Forward turned by 90 degrees points along x.
    EXPECT_NEAR(BulletsOf(plain)[0]->Object()->Forward().x, 1, 0.01f);
}

TEST_F(BulletAttributes, BuffsActOnTheShotsOfTheirHoldersAndAtThem) {
    constexpr int PistolShot = 1001; // of Mira's weapon
    const int shot = AddShot({.move = "10"});
    const int push = AddShot({.move = "10", .magic = R"("BulletRepel": [1000, 100, 4])"});
    const int hole = AddShot({.kind = Stand, .life = 1, .magic = R"("BlackBullet": [600, 200, 0])"});
    // Returns the difference, because the hits on the target add up over the whole test.
    const auto hits = [&] {
        const int before = HitsOn(target, shot);
        Fire(shot);
        StepSeconds(2);
        return static_cast<float>(HitsOn(target, shot) - before);
    };
    // The second unit stands at 2 metres, between the girl and the target at 5, and stops a shot
    // that doesn't pierce. It is moved out of the way afterwards so that later rows hit the target
    // again.
    const auto hitsBehind = [&] {
        const auto front = SpawnTarget({0, 0, 2});
        StepSeconds(0.1);
        const float behind = hits();
        front->Object()->SetPosition({20, 0, 20});
        return behind;
    };
    // Measures between two moments in flight, which leaves the launch out: 0.8 metres in 0.04
    // seconds make 20. The last wait lets the bullet disappear.
    const auto speed = [&] {
        const BulletRef bullet = Fire(PistolShot);
        StepSeconds(0.04);
        const float start = bullet->Object()->Position().z;
        StepSeconds(0.04);
        const float metres = bullet->Object()->Position().z - start;
        StepSeconds(3);
        return std::round(metres / 0.04f);
    };
    // Reads the planned end right after the shot, so nothing that the bullet meets on its way can
    // change the result.
    const auto life = [&] {
        const BulletRef bullet = Fire(PistolShot);
        const float seconds = bullet->delTime - bullet->startTime;
        StepSeconds(5);
        return seconds;
    };
    // Puts the target at `start`, fires, and returns how far it was moved, to the nearest half
    // metre: 1.1 metres give 1. The target then goes back to where the other rows expect it.
    const auto moved = [&](int skill, Vec3 start, std::optional<Vec3> at) {
        target->Object()->SetPosition(start);
        StepSeconds(0.1);
        Fire(skill, at);
        StepSeconds(1.5);
        const float metres = Distance(target->Object()->Position(), start);
        target->Object()->SetPosition({0, 0, 5});
        StepSeconds(0.1);
        return std::round(metres * 2) / 2;
    };
    const auto pushed = [&] { return moved(push, {0, 0, 5}, {}); };
    // The hole opens 5 metres to the side of the target, so the way moved is the pull alone.
    const auto pulled = [&] { return moved(hole, {5, 0, 5}, Vec3{0, 0, 5}); };

    // Rates count in thousandths: 1000 more doubles a speed of 20 to 40, and 500 more turns a life
    // of 0.8 seconds into 1.2.
    const Effect effects[] = {
        {R"("AddBulletPiering": [1])", false, hitsBehind, 0, 1},
        {R"("WpTypeBulletSpeedRateMagic": [1, 1000])", false, speed, 20, 40},
        {R"("WpTypeBulletLifeRateMagic": [1, 500])", false, life, 0.8f, 1.2f},
        {R"("addRepel": [1000])", false, pushed, 1, 2},
        {R"("antiRepel": [1000])", true, pushed, 1, 0},
        {R"("ignoreRepelRate": [1000])", true, pushed, 1, 0},
        {R"("antiBbDrag": [500])", true, pulled, 2, 1},
        {R"("IgnoreMoveBullet": [1])", true, hits, 1, 0},
        {R"("bReboundBullet": [1])", true, hits, 1, 0},
    };
    // Runs parallel to `effects`: the skill at an index carries the attributes of the row at that
    // index.
    std::vector<int> buffs;
    for (const Effect& effect : effects)
        buffs.push_back(AddSkill(emSkillType::emKSKILL_TYPE_PASSIVITYSTATE, effect.attributes, 0, ""));
    StartBattle({.girls = 1});
    target = SpawnTarget({0, 0, 5});

    for (std::size_t i = 0; i < std::size(effects); ++i) {
        const auto& [attributes, isOnTarget, measure, without, with] = effects[i];
        const auto holder = isOnTarget ? target->DamageCom() : Girl()->DamageCom();
        EXPECT_NEAR(measure(), without, 0.01f) << "without " << attributes;
        holder->AddSkillState(buffs[i], 1, holder.get());
        EXPECT_NEAR(measure(), with, 0.01f) << "with " << attributes;
        holder->RemoveStateSkillEffect(buffs[i], /*isFloating=*/false);
        // The third measurement catches a buff that leaves something behind when it is removed.
        EXPECT_NEAR(measure(), without, 0.01f) << "after " << attributes;
    }
}

TEST_F(BulletAttributes, ARayShowsItsSkillsOwnEffectWhereItHits) {
    AddFile("Resources/Prefabs/Glow.prefab", "{}");
    AddRow("Skill/StateEff.txt", {{"StateEffID", "900"}, {"StateEff", "Glow"}});
    const int plain = AddShot({.kind = Raycast});
    const int glowing = AddShot({.kind = Raycast, .magic = R"("UserSkillEffect": [1])"});
    StartBattle({.girls = 1});
    target = SpawnTarget({0, 0, 5});
    // Both skills get the same effect, so that the attribute is the one thing that tells them
    // apart.
    for (const int skill : {plain, glowing}) Game::DamageConfig::Instance->GetSkillBaseInfo(skill)->StateEffID = 900;

    std::vector<Vec3> glows;
    Game::EffectPool::EventEffectPoolSpawn.Add(
        [&](const std::string& path, const Engine::Ref<Engine::SceneObject>& effect) {
            if (path == "Glow.prefab") glows.push_back(effect->Position());
        });
    // The plain ray has to go first: the list isn't cleared in between, so it must still be empty
    // after that one.
    for (const int skill : {plain, glowing}) {
        Fire(skill);
        StepSeconds(0.2);
        EXPECT_EQ(HitsOn(target, skill), 1);
        EXPECT_EQ(glows.size(), skill == glowing ? 1u : 0u);
    }
    ASSERT_FALSE(glows.empty());
    EXPECT_NEAR(glows[0].z, 5, 1);
}
