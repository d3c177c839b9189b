#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/tween/Tween.h"
#include <vector>

class SchoolPlayerController;

namespace Engine {
class CanvasGroup;
class UiText;
} // namespace Engine

namespace Online {
struct ChickenCommandData;
}

// The kill feed of the battle royale's screen. Its children are the lines, which slide in from below; two show at a
// time. It also keeps the screen's counts of own kills and of living players.
class KillTips : public Engine::Component {
  public:
    // Returns a player's name as it is shown. That of a robot is a text's key, which may be followed by "#" and an
    // argument.
    static std::string GetName(const std::string& name);

    // Returns the local squad's leader, or null.
    Engine::Ref<SchoolPlayerController> chickenPlayer() const;

    void UpdateKilledCount(int count);
    void UpdateAliveNum(int aliveNumber);
    // Handles the command RoomBeKilled.
    void AddRoomKillTip(const Online::ChickenCommandData& commandData);
    // Adds a line for the victor `leftNmae` and the defeated `rightName`.
    void AddTips(int liveNum, const std::string& leftNmae, const std::string& rightName);
    // Empties the feed.
    void ReStart();
    // Takes all moves and fades to their ends.
    void KillAllAnim();

    void Created() override;
    void Started() override;
    void Enabled() override;
    void Disabled() override;
    void Frame() override;

    int selfKilledCount = 0;
    int alivePlayersCount = 0;

    DESCRIBE_CLASS(KillTips, (Engine::Component)) {
        MEMBERS(KillTips, GetName, UpdateKilledCount, UpdateAliveNum, AddTips, ReStart, KillAllAnim, selfKilledCount,
                alivePlayersCount)
        d.Property("chickenPlayer", &KillTips::chickenPlayer);
    }

  private:
    static constexpr int None = -1;

    struct TipsInfo {
        Engine::Ref<Engine::SceneObject> obj;
        Engine::Ref<Engine::CanvasGroup> canvas;
    };

    const TipsInfo& Line(int number) const;
    float MakeRoom();
    void Slide(const TipsInfo& line, float toY);
    Engine::Tween Fade(const TipsInfo& line, float from, float to);

    Engine::Ref<Engine::UiText> textselfKilledCount;
    Engine::Ref<Engine::UiText> textALiveNum;
    Engine::Ref<SchoolPlayerController> watchedGirl; // whose kills are counted
    int countedAlive = 0;                            // players, in the last frame
    std::vector<TipsInfo> Items;
    std::vector<Engine::Tween> tweens;
    float initY = 0;     // height of the first line
    float Yinterval = 0; // … and from one line down to the next

    // Lines are numbered as they come, and reuse the items in turn.
    int headIndex = None; // the oldest one shown
    int tailIndex = None; // the newest
    int addIndex = 0;
    int time = None; // frames until the feed is emptied
};
