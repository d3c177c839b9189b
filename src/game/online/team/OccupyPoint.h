#pragma once
#include "engine/scene/SceneObject.h"
#include "game/online/team/KillData.h"

namespace Online {
class OccupyData;

// A capture point of a map, beside a trigger collider. While it is the current one, each second of each player in it
// adds to her team's value. It goes to the team with the higher value when that is full or the point's time is up.
class OccupyPoint : public Engine::Component {
  public:
    using ObjectRef = Engine::Ref<Engine::SceneObject>;

    static constexpr int secondVal = 3; // for one player's second
    static constexpr int completeScore = 500;
    static constexpr int offsetAngle = 90; // degrees between the birth places of two players
    static constexpr float Radius = 4;     // as bots think of it
    static constexpr float LifeSeconds = 90;

    // Returns its place on the ground, as it was at the first call.
    Engine::Vec3 postion();
    // Shows or hides its effect on a client.
    void OccupyEff(bool show);
    // Throws if the map gives the team none.
    ObjectRef RevivePointOf(int teamId) const;
    // Makes an object beside the team's revive point, for a squad to spawn at.
    ObjectRef GetBornPoint(int teamId, int playerIndex) const;
    bool IsInPoint(std::uint8_t playerIndex) const;
    // Returns the team's value in per cent of the full one.
    int GetOccupyPer(int teamId) const;
    // Returns the taker's value for each second and player of a team of four; "0" while the point is open.
    std::string GetOccupyEfficiency() const;

    void Created() override;
    void PhysicsStep() override;
    void ContactBegan(Engine::Collider& other) override;
    void ContactEnded(Engine::Collider& other) override;

    // Set in the map.
    int index = 0; // its place in the sequence, from 0
    ObjectRef Eff;
    std::vector<ObjectRef> revivePoint; // of each team

    std::shared_ptr<OccupyData> data; // null outside a room
    std::vector<std::shared_ptr<KillData::Data>> players;
    std::array<int, 2> OccupyVal{}; // of each team
    float Life = LifeSeconds;       // seconds left
    bool complete = false;
    int belong = -1; // once it is taken: 0 for team 1, 1 for team 2

    DESCRIBE_CLASS(OccupyPoint, (Engine::Component));

  private:
    bool IsCounting() const;
    std::shared_ptr<KillData::Data> RecordOf(Engine::Collider& visitor) const;
    void CountStays();
    int CheckResult() const;
    void OnComplete();

    std::optional<Engine::Vec3> pos;
};
} // namespace Online
