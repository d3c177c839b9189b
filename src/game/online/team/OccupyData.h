#pragma once
#include "engine/Object.h"
#include "engine/math/Vec.h"
#include "game/online/team/KillData.h"

namespace Online {
class OccupyPoint;

// The state of a team fight for capture points; each room has one. The points count one after another, and the team
// that takes most of them wins. The room server decides, and clients receive the state in a room record.
class OccupyData : public std::enable_shared_from_this<OccupyData> {
  public:
    using Point = Engine::Ref<OccupyPoint>;

    // Returns that of the running fight's room; throws without a room.
    static OccupyData& Current();

    // Takes the players' records from the room's kill data, which must have made them.
    void Init(const BaseRoom& room);
    // Lets the points count. The room server then publishes the state twice a second.
    void BeginTimer();

    // These return null if there is no such point.
    Point GetCurOccupyPoint() const;
    Point GetPreOccupyPoint() const;
    Point GetNextOccupyPoint() const;

    // Returns the number of points with which a team wins at once.
    int Require() const { return static_cast<int>(points.size()) / 2 + 1; }

    // On the room server. Gives the current point to a team, and passes on to the next one or ends the level.
    void OnPointTaken(int teamId);
    // Decides the winner by points; a draw goes to team 2.
    void UpdateSuccess();
    // Takes a fallen player off the point.
    void OnPlayerDeath(const RoomPlayer& player);

    std::shared_ptr<KillData::Data> GetPlayerData(std::uint8_t index) const { return players.Get(index); }

    int GetTeamScore(int teamId) const;
    int GetTeamPointCount(int teamId) const;
    // Returns where a player is revived: around her team's place at the current point.
    Engine::Vec3 GetBronPos(std::uint8_t playerIndex) const;
    // Returns how fast each point was taken, such as "1.5-0.8-0", for the result log.
    std::string GetOccupyEfficiency() const;

    // On that player's client, hides her guide or points it at the current point.
    void RefreshGuider(bool hide, std::uint8_t index) const;
    void ShowGuider() const;
    // Moves the effect on to the current point.
    void RefreshEff() const;
    // Calls onUpdate a moment later.
    void OnChange();

    KillData::Records players;
    Engine::OrderedMap<int, Point> points; // by their index; they enter themselves
    bool IsBegin = false;
    int curOccupyPointIndex = 0;
    std::array<int, 2> OccupyNum{}; // points taken by each team
    Engine::Callback<void()> onUpdate;

    DESCRIBE_CLASS(OccupyData, ());

  private:
    void Publish();
    void OnPublishTimer();

    std::uint32_t publishTimer = 0;
};
} // namespace Online
