#pragma once
#include "engine/containers/OrderedMap.h"
#include "features/cafe/room/girls/RoomDiyGirl.h"
#include "features/cafe/room/pieces/DiyObjData.h"

namespace Game {
// The girls of the shown room. Each chooses something to do, alone or with others, walks to the piece that it needs,
// plays its animations and chooses anew.
class RoomDiyGirlController {
  public:
    using GirlPtr = Engine::Ref<RoomDiyGirl>;

    // Shows a girl, who is loaded if need be. Nothing happens if the player doesn't own her.
    void Init(int girlId);
    void OnDestroy();

    GirlPtr GetDiyGirl(int girlId) const { return dicGirls.Get(girlId); } // or null

    void HideAll();
    void InitAction(); // after each change of the room: all girls begin anew
    void Update();

  private:
    struct ActionPoint {
        std::string name;
        SVector2 cell;
        Engine::Vec3 position;
    };

    // Something that can be done in the shown room.
    struct Action {
        std::shared_ptr<DiyGirlActionCfg> cfg;
        std::vector<DiyActionAnimator> animations;
        DiyObjData::Ptr piece; // null if it needs none
        std::vector<ActionPoint> points;
        std::optional<float> lastPlayTime; // real time
    };

    using ActionPtr = std::shared_ptr<Action>;

    // Where a girl does it.
    struct Place {
        std::string point; // of the piece; empty for none
        SVector2 cell;
        std::optional<Engine::Vec3> position; // else the middle of the cell
        std::optional<Engine::Rotation> facing;
    };

    // A girl who does it. Groups begin together.
    struct ActionStatus {
        GirlPtr girl;
        ActionPtr action;
        std::string curAnimation;
        std::string point; // of the piece, reserved for her; empty for none
        int group = 0;     // 0 for nobody else
    };

    GirlPtr LoadGirl(int girlId);
    void BeginAction();
    void PutInRoom(const GirlPtr& girl);
    std::vector<SVector2> OthersCells(const RoomDiyGirl& girl) const;
    SVector2 GetFreeGrid(const RoomDiyGirl& girl) const;
    ActionPtr Prepare(const std::shared_ptr<DiyGirlActionCfg>& cfg) const;
    ActionPtr GetRandomAction(const RoomDiyGirl& girl) const;
    std::vector<const ActionPoint*> FreePoints(const Action& action, const RoomDiyGirl& girl) const;
    std::optional<Place> ChoosePlace(const Action& action, const RoomDiyGirl& girl, bool isInGroup) const;
    bool AddAction(const ActionPtr& action, const GirlPtr& girl, int group);
    bool BeginGroup(const ActionPtr& action, const GirlPtr& leader);
    bool Think(const GirlPtr& girl);
    void GiveWay() const;
    bool Step(ActionStatus& state); // false when she is done
    void PlayState(ActionStatus& state, RoomDiyGirlFsmStatus fsm, int index) const;
    bool IsGroupWaiting(int group) const;

    Engine::OrderedMap<int, GirlPtr> dicGirls;
    std::vector<ActionPtr> lstActions; // that the room allows
    std::vector<ActionStatus> curStates;
    std::vector<GirlPtr> thinkQuery; // who waits for something to do
    int lastGroup = 0;
};
} // namespace Game
