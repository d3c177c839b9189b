#pragma once
#include "features/cafe/ai/NCafeAiChar.h"
#include "features/cafe/characters/NCafePlayerModel.h"
#include "features/cafe/data/NCafeHouseInfo.h"

namespace Engine {
class NavigationAgent;
}

namespace Game {
class NCafeGuest;
class TrainBaseController;
class TrainJiPPController;

// A girl in the cafe: the player's own, or another player's. She works, rests, or trains outdoors.
class NCafeGirl : public NCafeAiChar {
  public:
    using SeatPtr = std::shared_ptr<NCafeGuestSeat>;
    using Done = Engine::Callback<void()>;

    std::shared_ptr<NCafeTrainInfo> TrainInfo;               // null while she doesn't train
    Engine::Ref<NCafeGuest> gs;                              // the customer whom she serves
    std::uint32_t ItemEventGuid = 0;                         // the furniture that she uses; 0 for none
    Node BindTrans;                                          // whose place she keeps to
    bool IsStateControling = false;                          // the player goes on steering her in another state
    float talkWaitTime = 0;                                  // seconds
    NCafeAreaType ControlInAreaType = NCafeAreaType::Player; // for scripts

    NCafeAIType Type() const override { return NCafeAIType::CafeGirl; }

    std::uint64_t OwnerId() const { return ownerId; }

    int ModelId() const { return modelId; } // 0 for her current outfit

    void InitGirl(int id, std::uint64_t newOwnerId, int newModelId);
    void RefreshGirl(NCafeAreaType type);
    void RefreshModel();
    void SetNavmeshWalkArea(); // where she may walk

    // Free places on the floor of her area. If there is none, she stays where she is.
    Engine::Vec3 RandomWalkPoint() const;
    Engine::Vec3 RandomCleanWallPoint();    // also notes which wall it is
    bool IsGirlPos(Engine::Vec3 pos) const; // a girl stands there, or is on her way there

    // The cheapest point to serve a seat from. Without one it logs an error, and gives the origin.
    void RandomSeatTrans(const SeatPtr& seat, Engine::Vec3& pos, Rotation& qua) const;

    using NCafeAiChar::SetSetPos;
    void SetSetPos(const Node& node) override;

    Node GetDropTransform() override;

    // Training
    void UpdateTrainInfo(int pos, std::uint64_t endtime, std::uint64_t totaltime);
    std::shared_ptr<NCafeItem> GetTrainItem() const;
    Engine::Ref<TrainBaseController> GetTrainController() const;
    Engine::Ref<TrainJiPPController> TryGetJipp() const; // if it is the ball game
    Node GetTrainStartPoint() const;

    void DartsInit(const std::string& data) override; // takes one into her hand: a bone and a resource
    void DartsThrow() override;
    void DartsTake() override; // gives hers back

    void StopInteractiveItem(); // puts the furniture's animation back to its start

    // Animation
    AnimatorList Animators() const override;
    void BackToIdle() override;
    void SetAnimVigor(float v);
    // Calls back when the state has been played and left. A new call replaces the old one.
    void PlayAnimator(const std::string& name, const Done& finished);
    void ChangeAnimatorCondition(const std::string& Condition, bool value);
    void ChangeAnimatorCondition(const std::string& Condition, float value);
    void ChangeAnimatorCondition(const std::string& Condition, int value);
    void ChangeAnimatorCondition(const std::string& Condition); // a trigger
    float GetGirlMove() const;

    void OnObjectDestroy() override;
    void Frame() override;

    DESCRIBE_CLASS(NCafeGirl, (NCafeAiChar)); // in the source

  private:
    std::shared_ptr<NCafeItem> OutDoorOfTraining() const;
    int TrainingModel() const;
    void FitCollider() const;
    void WatchAnimation();

    std::uint64_t ownerId = 0;
    int modelId = 0;
    int lastTrainModel = -1;
    NCafePlayerModel model;

    Node HandDarts;
    std::vector<Node> Darts; // hers, in her hand and in the board

    std::string targetAnimName;
    bool isTargetAnimPlaying = false;
    Done onFinished;
};

// A dart: it flies to the board, and stays there.
class NCafeItemDarts : public Engine::Component {
  public:
    float FlyTime = 0.25f; // seconds
    Engine::Vec3 Targetos;

    void StarMove(float time);

    DESCRIBE(NCafeItemDarts, (Engine::Component), FlyTime, Targetos, StarMove)
};
} // namespace Game
