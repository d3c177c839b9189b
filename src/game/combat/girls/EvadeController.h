#pragma once
#include "engine/scene/Component.h"
#include <optional>
#include <string>

class SchoolPlayerController;

// A girl's roll. It swaps in the evade animators, moves her as the animation's events say, and restores everything at
// the end. Rolls in quick succession cycle through the states "Evade1" to "Evade3".
class EvadeController : public Engine::Component {
  public:
    void Created() override;
    void Frame() override;

    // Starts a roll; returns false if she is dead or rolling.
    bool onClickHandler();
    // Ends a roll that was started, also before its time.
    void evadeComHandler();

    // Returns true while the animator plays an evade state.
    bool GetIsInEvade() const { return PlayingEvade() != 0; }

    // Returns true once the roll's move is over, so that input may end it and turn her.
    bool GetIsCanEndEvade() const { return isCanEndEvade; }

    bool GetIsCanRotation() const { return isCanEndEvade; }

    bool IsCanHandleEvade() const;
    // Returns true while the evade state has more than its last tenth to go.
    bool GetIsExitTime() const;
    void cleadEvadeState();

    // Animation events. `speeds` is "start" or "start,end" in metres a second; an empty text keeps the last ones.
    void StartMoveHandler(const std::string& speeds);
    void EndMoveHandler();

    void EvadeStartHandler() { isCanEndEvade = false; }

    void CastEvadeSkill(const std::string& skillId);

    DESCRIBE(EvadeController, (Engine::Component), StartMoveHandler, EndMoveHandler, EvadeStartHandler, CastEvadeSkill)

  private:
    // Returns the number of the evade state that plays, or 0.
    int PlayingEvade() const;
    void ReportProgress(int playing);

    Engine::Ref<SchoolPlayerController> girl;
    std::optional<int> baseLayer; // her layer before the roll; has a value until the roll has ended
    float curTime = 0;            // when the last roll began
    int curEvadeIndex = 1;        // of the last roll that was started
    int currentEvadeID = 1;       // of the roll that is being reported
    bool bEachEvadeStart = true;  // its start is not reported yet
    bool isCanMove = false;
    bool isCanEndEvade = false;
    float startSpeed = 0;
    float endSpeed = 0;
};
