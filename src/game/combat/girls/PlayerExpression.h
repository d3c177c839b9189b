#pragma once
#include "engine/routine/Routine.h"
#include "engine/scene/Component.h"
#include <array>
#include <memory>
#include <string>
#include <vector>

namespace Engine {
class Animator;
class Material;
class SkinnedMeshRenderer;
} // namespace Engine

class SchoolPlayerCharacter;

namespace Game {
struct ItemExpressionInfo;

// The face of a girl's model outside fights. An expression is a row of the expression table, chosen by its type: a
// looping sequence of up to three face textures, and another of mouth textures. Type 1 is the resting face.
class PlayerExpression : public Engine::Component {
  public:
    using Row = std::shared_ptr<ItemExpressionInfo>;

    static constexpr int Max_Expression_Count = 3; // steps of a sequence

    void Created() override;
    void Enabled() override;
    void Frame() override;
    void Disabled() override;

    // Returns the player's current girl unless another was set.
    int GirlIndex() const;

    void SetGirlIndex(int girlId) { girlIndex = girlId; }

    void SetSkinnedMeshRenderer(const Engine::Ref<Engine::SkinnedMeshRenderer>& headMesh) { _renderer = headMesh; }

    Engine::Ref<Engine::Animator> animator() const;

    void SetAnimator(const Engine::Ref<Engine::Animator>& value) { _animator = value; }

    int CurrentType() const { return currentExpressionType; }

    // Shows an expression for `seconds`, or with 0 for its row's time, if it may replace the current one.
    void ConditionChangeExpression(int expressionType, float seconds = 0);
    // Starts the current expression over.
    void ResetExpression();
    // Starts its sequences over.
    void ChangeExpression();
    // Waits out the current row's time, then returns to the resting face.
    Engine::Routine ResumeExpression();
    // Put one picture of an expression on the head mesh.
    void FaceExpression(int faceId, int expressionType);
    void MouthExpression(int mouthId, int expressionType);

    // The rows are shared by all girls; the cafe's scripts add their own.
    bool ContianType(int expressionType) const;
    // Returns the girl's row of that type, or else the first of that type, or else the last one found.
    Row GetExpression(int expressionType);
    int GetNewExpressionID() const;
    void AddOneExpression(const Row& row);
    bool DeleteOneExpression(const Row& row);

    DESCRIBE_CLASS(PlayerExpression, (Engine::Component)) {
        using Face = PlayerExpression;
        MEMBERS(Face, SetSkinnedMeshRenderer, ResetExpression, ChangeExpression, ResumeExpression, FaceExpression,
                MouthExpression, ContianType, GetExpression, GetNewExpressionID, AddOneExpression, DeleteOneExpression)
        d.Member("ConditionChangeExpression", &Face::ConditionChangeExpression, Engine::Defaults(0.0f));
        d.Property("GirlIndex", &Face::GirlIndex, &Face::SetGirlIndex);
        d.Property("animator", &Face::animator, &Face::SetAnimator);
    }

  private:
    // Pictures that follow each other, each for its time.
    struct Sequence {
        std::array<int, Max_Expression_Count> ids{};
        std::array<float, Max_Expression_Count> secondsLeft{};
        int started = 0; // steps

        bool HasRunOut() const;
        // Returns the step that begins in this frame, or -1.
        int Advance();
    };

    void AnimationTriigerExpression();
    void FollowClip(const std::string& clip);
    void FaceExpressionChange();
    void MouthExpressionChange();
    void ShowPicture(std::string_view materialName, int pictureId, int expressionType);
    void PlayParticle(int step);
    void StopTimer();

    Engine::Ref<SchoolPlayerCharacter> playerCharacter;
    Engine::Ref<Engine::Animator> _animator;
    Engine::Ref<Engine::SkinnedMeshRenderer> _renderer;
    Engine::Ref<Engine::SceneObject> headBone;
    int girlIndex = 0;
    Row localFindedItem;
    int currentExpressionType = 0;
    int lastExpressionType = 1;        // comes back when the component is enabled again
    int lastAnimatorExpression = 0;    // the last one that a clip began
    std::pair<int, int> lastSeenState; // the ids of controller and state
    std::string currentPlayClipName;
    std::uint32_t timer = 0;
    Sequence face;
    Sequence mouth;
};
} // namespace Game
