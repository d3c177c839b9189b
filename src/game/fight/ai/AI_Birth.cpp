/*
 * Brings a monster into the fight: entry picks a motion from the birth way, starts the animation
 * and shows the effects, and updates then advance the motion until the monster stands. A climb
 * turns into a jump through NotifyDoJump, and a jump ends in CheckGround, which sets the motion
 * back to None. Standing alone doesn't end the action, as the character's IsBornedStartAi must be
 * set too. FinishAction then marks the birth as complete.
 */
#include "game/fight/ai/AI_Birth.h"
#include "engine/animation/Animator.h"
#include "engine/navigation/Navigation.h"
#include "engine/physics/CharacterMover.h"
#include "engine/reflect/Register.h"
#include "engine/routine/Routine.h"
#include "engine/time/Time.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/combat/skills/Tags.h"
#include "game/config/records/Units.h"
#include "game/effects/EffectPool.h"
#include "game/fight/monsters/SchoolAICharacter.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/ui/widgets/followers/Followers.h"

using namespace Engine;
using enum AIData::EEnemyBirthWay;
using Game::DamageConfig;
using Game::MonsterTemplateInfo;
namespace Tags = Game::Tags;

REGISTER(AI_Birth)

namespace {
constexpr float Gravity = -10;
constexpr float GroundSearchMetres = 30;
// Must stay below LandingHeight: a falling monster is held 0.1 m above the ground, and CheckGround
// counts it as landed from 0.2 m down.
constexpr float LowestJumpHeight = 0.1f; // above the ground
constexpr float LandingHeight = 0.2f;
constexpr float EffectSeconds = 5;

std::string_view AnimationOf(AIData::EEnemyBirthWay way) {
    static constexpr std::string_view Names[] = {Tags::BIRTH_NORMAL, Tags::BIRTH_BURROW,  Tags::BIRTH_METEORITE,
                                                 Tags::BIRTH_JUMP,   Tags::BIRTH_CLAMBER, Tags::BIRTH_CONVEY};
    // The value of the enum is the index, so the table must keep the order of EEnemyBirthWay.
    const auto index = static_cast<std::size_t>(way);
    return index < std::size(Names) ? Names[index] : Tags::BIRTH_NORMAL;
}

// Returns the entry of `effects` at the place where `keys` holds `key`, or an empty path.
std::string EffectFor(int key, const std::vector<int>& keys, const std::vector<std::string>& effects) {
    // A key that isn't found gives the size of `keys` and fails the first test. The second covers
    // a shorter effect list: with three keys and two effects, the third key gets an empty path.
    const auto index = std::ranges::find(keys, key) - keys.begin();
    return index < std::ssize(keys) && index < std::ssize(effects) ? effects[index] : "";
}

bool HasAttributeEffect(const MonsterTemplateInfo& row) {
    const DamageConfig& config = *DamageConfig::Instance;
    return std::ranges::count(config.EliteBirthEffectType, static_cast<int>(row.Type)) &&
           std::ranges::count(config.EliteBirthEffectAttribute, row.AttributeType);
}

void ShowOn(const Ref<SceneObject>& monster, const std::string& path) {
    const auto effect =
        path.empty() ? nullptr : Game::EffectPool::Spawn(path, monster->Position(), monster->Rotation());
    if (!effect) return;

    effect->GetOrAdd<FreezeRotate>();
    effect->SetParent(monster);
    Game::EffectPool::Free(effect, EffectSeconds);
}

// Takes its arguments by value, since the routine goes on after the caller's local path is gone.
Routine ShowLater(Ref<SceneObject> monster, std::string path, float delay) {
    if (delay > 0) co_await Seconds(delay);
    ShowOn(monster, path);
}
} // namespace

std::vector<std::string> AI_Birth::GetBirthEff(const MonsterTemplateInfo& row) {
    if (!HasAttributeEffect(row)) return {};

    const DamageConfig& config = *DamageConfig::Instance;
    std::vector<std::string> paths{
        EffectFor(row.AttributeType, config.EliteBirthEffectAttribute, config.EliteBirthEffect),
        config.EliteAllBirthEffect,
        EffectFor(static_cast<int>(row.Type), config.EliteBirthEffectType, config.EliteDeadEffect),
        EffectFor(row.AttributeType, config.EliteBirthEffectAttribute, config.EliteDeadEffect),
    };
    std::erase(paths, "");
    return paths;
}

void AI_Birth::Enter() {
    if (!CheckLogic()) return;

    birthWay = character()->BitrhWay;
    motion = birthWay == EEBW_Clamber ? Motion::Climbing : birthWay == EEBW_Jump ? Motion::Jumping : Motion::None;
    vertVelocity = motion == Motion::Climbing ? character()->BirthMovements.vertVelocity : 0;
    if (motion == Motion::Jumping) groundPosition = Navigation::Nearest(Position(), GroundSearchMetres).point;
    elapseTime = 0;
    isStanding = false;

    character()->PlayAnimation(std::string(AnimationOf(birthWay)));
    watch.Start();
    ShowEffects();
}

void AI_Birth::ShowEffects() {
    const auto row = controller()->GetMonsterTemplate();
    if (!row) return;

    const DamageConfig& config = *DamageConfig::Instance;
    if (HasAttributeEffect(*row)) {
        const auto path = EffectFor(row->AttributeType, config.EliteBirthEffectAttribute, config.EliteBirthEffect);
        character()->Start(ShowLater(Object(), path, character()->birthEffectDelay));
    }
    if (row->BirthEff > 0) character()->BeginBirthEff(row->BirthEff);
    if (std::ranges::count(config.EliteAllBirthEffectType, static_cast<int>(row->Type)))
        ShowOn(Object(), config.EliteAllBirthEffect);
}

void AI_Birth::OnUpdate() {
    if (!isStanding) WatchAnimation();
    if (isStanding && character()->IsBornedStartAi) {
        FinishAction();
        return;
    }

    if (motion == Motion::Jumping) {
        JumpStep();
        CheckGround();
    } else if (motion == Motion::Climbing && characterController()) {
        characterController()->Move(Vec3::Up * (vertVelocity * Time::Delta()));
    }
}

void AI_Birth::WatchAnimation() {
    elapseTime += Time::Delta();
    if (elapseTime > limitBirthTime) {
        // Past the limit, a climb is pushed into its jump and a jump is left to fall. Once
        // CheckGround has set the motion to None, the next update comes here again and lets the
        // monster stand.
        isStanding = motion == Motion::None; // a jump must land first
        NotifyDoJump();
    }

    const StateInfo playing = CurrentAnimation();
    // HasBegun is needed because the animator may still show "stand" from before the birth
    // animation, which must not count as its end.
    if (watch.HasBegun(playing, AnimationOf(birthWay)) && playing.Is(Tags::STAND)) isStanding = true;
}

void AI_Birth::NotifyDoJump() {
    if (motion != Motion::Climbing) return;
    character()->SetTrigger(Tags::ANIM_clamberend);
    // vertVelocity isn't reset, so the jump goes on with the climbing speed. Further calls do
    // nothing, as the motion is no longer Climbing.
    motion = Motion::Jumping;
}

void AI_Birth::JumpStep() {
    const AIData::FBirthMoveVelocity& launch = character()->BirthMovements;
    // The speed changes before the step is taken: from rest, with a gravityScale of 2 and a frame
    // of 0.1 s, it becomes -2 m/s and the monster drops 0.2 m.
    vertVelocity += Time::Delta() * Gravity * launch.gravityScale;
    const Vec3 step = (Object()->Forward() * launch.horiVelocity + Vec3::Up * vertVelocity) * Time::Delta();

    const Ref<CharacterMover> mover = characterController();
    if (!mover || !mover->IsEnabled()) return;
    if (birthWay == EEBW_Clamber) {
        mover->Move(step);
        return;
    }

    Vec3 next = Position() + step;
    next.y = std::max(next.y, groundPosition.y + LowestJumpHeight);
    Object()->SetPosition(next);
}

void AI_Birth::CheckGround() {
    // A jump after a climb goes through the mover, which reports the ground itself. The plain jump
    // sets positions directly, so its height is compared with groundPosition.
    if (birthWay == EEBW_Clamber) {
        if (!characterController() || !characterController()->Grounded()) return;
    } else {
        const Vec3 position = Position();
        if (position.y > groundPosition.y + LandingHeight) return;
        Object()->SetPosition({position.x, groundPosition.y, position.z});
    }

    motion = Motion::None;
    character()->SetTrigger(Tags::ANIM_Landed);
}

void AI_Birth::FinishAction() {
    Finish();
    motion = Motion::None;
    character()->isBirthComplete = true;
    // Records where the entrance ended, not where it began.
    character()->BirthPosition = Position();
}
