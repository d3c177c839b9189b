#pragma once
#include "engine/Object.h"
#include "game/combat/casts/ShotOrigin.h"
#include "game/config/records/Types.h"
#include <optional>
#include <string>
#include <vector>

class SchoolBaseController;

namespace Game {
class DamageCompent;
}

struct SkillInfo {
    int Id = 0;
    int Level = 0;

    bool operator==(const SkillInfo&) const = default;

    DESCRIBE_CLASS(SkillInfo, ()) {
        MEMBERS(SkillInfo, Id, Level)
        d.Constructor(Engine::Takes<int, int>{});
    }

    SkillInfo() = default;

    SkillInfo(int id, int level) : Id(id), Level(level) {}
};

// The further shots of a skill that is cast several times in a row.
struct CastMulSKillInfo {
    int SKillId = -1;
    int SkillLevel = 0;
    int AtkTimes = 0;     // shots left
    float DelayTime = 0;  // seconds between two
    float TimeCount = -1; // seconds until the next
    bool IsStopOnDeath = false;
    Engine::Ref<SchoolBaseController> Target;
    std::optional<Engine::Vec3> TargetPos;
    std::optional<Game::ShotPose> pose; // of bullets: where the first one started
    int angleAdd = 0;                   // degrees from one shot index to the next
    bool bRandom = false;
    std::vector<bool> RanSave; // the shot indexes that are used up
    int nextInd = -1;

    // Chooses the next shot index: the following one, or with `bRandom` an unused one.
    void SetNextIndx(Game::DamageCompent& launcher);
};

// A range of health, both ends included.
struct FHealthRange {
    float up = 0;
    float bellow = 0;

    DESCRIBE(FHealthRange, (), up, bellow)
};

// Where a stage of a monster's skill goes: nowhere, to the target or a scene point, or onto the monster itself.
DEFINE_ENUM(ESkillTargetPosition, int, ERS_Default, ERS_PassPos, ERS_BUFF)

// One stage of a monster's staged skill.
struct FSkillStageInfo {
    ESkillTargetPosition destination{};
    std::string animStateName = "attack";
    float loops = 1;
    float advancePer = 0.04f;
    bool bFirstLookTarget = true;
    bool bLookTarget = false;
    bool bMomentLook = false;
    bool bCanMove = false;
    float moveSpeedPre = 1;
    float moveStopDistance = -1;
    bool bStopForMoveNear = false;
    std::string targetPointName;
    bool EndWithCollision = false;

    DESCRIBE(FSkillStageInfo, (), destination, animStateName, loops, advancePer, bFirstLookTarget, bLookTarget,
             bMomentLook, bCanMove, moveSpeedPre, moveStopDistance, bStopForMoveNear, targetPointName, EndWithCollision)
};

// Feature/FakeMotion.txt by Id: the motion blur of a skill.
struct FakeMotionInfo {
    int Id = 0;
    bool NeedHit = false; // plays on a hit instead of at the cast
    int sampleNum = 0;
    float offset = 0;
    float disScale = 0;
    float centerX = 0;
    float centerY = 0;
    float fadeInTime = 0;  // seconds
    float fadeOutTime = 0; // seconds
    float ShowTime = 0;    // seconds

    DESCRIBE(FakeMotionInfo, (), Id, NeedHit, sampleNum, offset, disScale, centerX, centerY, fadeInTime, fadeOutTime,
             ShowTime)
};

// Feature/CameraShake.txt by Id
struct CameraShakeInfo {
    int Id = 0;
    bool NeedHit = false; // plays on a hit instead of at the cast
    float Strength = 0;
    float ShakeTime = 0; // seconds
    int Vibrato = 0;     // vibrations a second; 0 takes the usual number
    int Randomness = 0;  // degrees
    bool CloseFadeOut = false;
    bool WorldShake = false; // felt at any distance

    DESCRIBE(CameraShakeInfo, (), Id, NeedHit, Strength, ShakeTime, Vibrato, Randomness, CloseFadeOut, WorldShake)
};

namespace Game {
// The stats of a mask, by Level.
struct MaskAttribute {
    int Level = 0;
    int Exp = 0;
    int Hp = 0;
    int Dfc = 0;
    int Atk = 0;
    std::string NameIndex; // text keys
    std::string DescIndex;
    std::string Icon;
    std::string Image;

    std::string Name() const;
    std::string Desc() const;

    DESCRIBE_CLASS(MaskAttribute, ()) {
        MEMBERS(MaskAttribute, Level, Exp, Hp, Dfc, Atk, NameIndex, DescIndex, Icon, Image)
        d.Property("Name", &MaskAttribute::Name);
        d.Property("Desc", &MaskAttribute::Desc);
    }
};

// What a unit's buffs and items add to the skills of one group (Skill/Group.txt).
struct GroupEnhance {
    float AttackRate = 0;
    float AddBulletLifeTime = 0;
    float CdRate = 0;
    // The rest protects the unit from other units' skills of the group.
    int DodgeRate = 0;
    float DefenceRate = 0;
    int IgnoreRate = 0; // chance to ignore a hit
    float AntiRate = 0; // share off the chance of special states and damage over time
};

// A task variable for the game server.
struct TaskVar {
    int group = 0;
    int id = 0;
    int value = 0;

    DESCRIBE(TaskVar, (), group, id, value)
};
} // namespace Game
