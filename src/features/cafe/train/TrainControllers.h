#pragma once
#include "engine/scene/SceneObject.h"
#include <array>
#include <vector>

namespace Game {
class NCafeGirl;

// What girls train on outdoors. A girl's training position is ten times the number of the item, plus her place on it.
class TrainBaseController : public Engine::Component {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;
    using GirlPtr = Engine::Ref<NCafeGirl>;

    std::vector<ObjectPtr> RelativeObjs; // the prop that moves along with each place

    ObjectPtr GetRelativeObj(int index) const;

    virtual void StartTrain(const GirlPtr& girl, const std::string& animName) {}

    virtual void EndTrain(const GirlPtr& girl) {}

    DESCRIBE(TrainBaseController, (Engine::Component), RelativeObjs, GetRelativeObj, StartTrain, EndTrain)
};

// Animates the prop of a girl's place while she trains.
class TrainRelativeController : public TrainBaseController {
  public:
    void StartTrain(const GirlPtr& girl, const std::string& animName) override;
    void EndTrain(const GirlPtr& girl) override;

    DESCRIBE(TrainRelativeController, (TrainBaseController))
};

// The ball game, for up to three girls. Of three, the first and the last play each other; whoever has no girl against
// her plays one of the two opponents that stand there. Rounds are decided by chance.
class TrainJiPPController : public TrainBaseController {
  public:
    using TrainBaseController::StartTrain;

    void AddGirls(const GirlPtr& girl); // she joins, or goes on to her next match
    void EndTrain(const GirlPtr& girl) override;
    void ResetPairGirlState(const GirlPtr& girl); // starts the next match of whoever plays her

    int GetGirlPos(const GirlPtr& girl) const; // 0 to 2; 0 also if she isn't here
    ObjectPtr GetGirlPosTran(const GirlPtr& girl) const;
    ObjectPtr GetPairJiWa(const GirlPtr& girl) const; // her opponent, unless that is a girl

    void NewRound(const GirlPtr& girl);
    int GetRoundWin(const GirlPtr& girl) const; // 1 if she wins the round

    void StartTrain(int num); // sets the game up anew for so many girls
    void ResetGirlState(int index, const std::string& action, bool recordId);

    ObjectPtr LoadObj(const std::string& resName) const;
    void FreeObj(const std::string& resName, const ObjectPtr& obj) const;
    void SetPosRotate(const ObjectPtr& obj, const ObjectPtr& point) const;
    void JiWaPlayIdle(const ObjectPtr& obj) const;

    void Created() override;
    void Enabled() override;
    void Disabled() override;

  private:
    static constexpr int MaxGirls = 3;

    std::optional<int> PlaceOf(const GirlPtr& girl) const;
    bool TrainsHere(const GirlPtr& girl) const;
    void Place(ObjectPtr& opponent, int number);
    void Free(ObjectPtr& opponent);
    void ListChanged();

    std::array<ObjectPtr, 3> girlPos;
    std::array<ObjectPtr, 2> monPos;
    std::array<int, 3> jippResultList{}; // by place
    std::vector<int> girlList;           // ids, by place
    ObjectPtr jiwa1;                     // the opponents, while they are there
    ObjectPtr jiwa2;
    int lastResetPairGirlId = -1;   // whose match was started for her partner's sake
    int startNewRoundPairCount = 0; // how many of the pair have begun the round

    DESCRIBE_CLASS(TrainJiPPController, (TrainBaseController)) {
        MEMBERS(TrainJiPPController, AddGirls, ResetPairGirlState, ResetGirlState, GetGirlPos, GetGirlPosTran,
                GetPairJiWa, NewRound, GetRoundWin, LoadObj, FreeObj, SetPosRotate, JiWaPlayIdle)
        d.Member("StartTrain", Engine::Overload<void(int)>(&TrainJiPPController::StartTrain));
    }
};
} // namespace Game
