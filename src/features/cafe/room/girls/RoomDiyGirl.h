#pragma once
#include "core/SVector2.h"
#include "engine/animation/Animator.h"
#include "features/cafe/room/girls/RoomDiyPlayerModel.h"
#include <optional>

namespace Game {
// What a girl in her room is about.
DEFINE_ENUM(RoomDiyGirlFsmStatus, int, Think = 1, Walk, Wait, PreAnimation, PlayAnimation, PostAnimation)

// A girl in her room: she walks along the points that she is given, turning to each first, and plays animations.
class RoomDiyGirl : public Engine::Component {
  public:
    using Points = std::vector<Engine::Vec3>;

    bool active = false; // the room wants her
    RoomDiyGirlFsmStatus fsmStatus = RoomDiyGirlFsmStatus::Think;
    int animationIdx = 0; // of her action

    bool InitGirl(int id); // false if a part of her is missing
    void SetActive(bool isShown);
    void SetPosition(SVector2 cell, Engine::Vec3 position);
    void PlayAnimation(const std::string& state, float passes);
    bool IsPlayingAnimation(const std::string& name) const;

    // Afterwards she waits in that cell, with the given facing, or with her eyes on the middle of the room.
    void BeginWalk(SVector2 cell, Points points, const std::optional<Engine::Rotation>& facing);

    // Moves her away from where she would walk or stand, and a bit back there.
    void StepAside(Engine::Vec3 way);
    void StepBack();

    int GirlId() const { return girlId; }

    SVector2 curPos() const { return _curPos; }

    SVector2 destPos() const { return _destPos; } // of her last walk

    void Frame() override;

    DESCRIBE_CLASS(RoomDiyGirl, (Engine::Component)) {
        MEMBERS(RoomDiyGirl, active, fsmStatus, animationIdx, SetActive, IsPlayingAnimation)
        d.Property("girlId", &RoomDiyGirl::GirlId);
        d.Property("curPos", &RoomDiyGirl::curPos);
    }

  private:
    enum class PathState : std::uint8_t { None, Walk, Rotation, Complete };

    void OnWalk();
    void EndTurn();
    void EndStretch();
    void TurnTo(const Engine::Rotation& rotation);
    void TurnToPoint(Engine::Vec3 point);

    Engine::Ref<Engine::Animator> animator;
    RoomDiyPlayerModel playerModel;
    int girlId = 1;
    float loops = 1; // passes of the animation that she was told to play
    SVector2 _curPos, _destPos;
    Points _paths;
    std::size_t girlPos = 0; // the point to which she goes
    PathState pathState = PathState::None;
    float fPathTime = 0, fMaxTime = 0; // of the present turn or stretch
    Engine::Vec3 startPos;
    Engine::Vec3 aside; // how far she has stepped
    Engine::Rotation startRotation, endRotation;
    std::optional<Engine::Rotation> destRotation;
};
} // namespace Game
