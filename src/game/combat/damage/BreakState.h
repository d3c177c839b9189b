#pragma once
#include "engine/reflect/Describe.h"
#include <memory>

namespace Game {
class DamageCompent;
struct MonsterTemplateInfo;

// A monster's break gauge. While it holds, the monster takes less damage. Girls' hits empty it; the monster then lies
// broken for a while, the gauge refills, and for a last while it can't be lowered.
class BreakState {
  public:
    static inline float BreakRate = 1;       // factor on all break damage
    static inline float DamageReduce = 0.5f; // share of the damage that a gauge above 0 keeps off

    BreakState(DamageCompent& unit, int maxBreak, const MonsterTemplateInfo& timings);

    // Lowers the gauge and credits the launcher. Returns false if the gauge can't be lowered now.
    bool BreakReduce(float value, DamageCompent* launcher, int sourceSkillID);
    // Refills a share of the gauge, unless the unit is broken.
    void BreakRecoverByRate(float rate);
    void FixedUpdate(float seconds);

    float breakPre() const { return maxBreak > 0 ? currBreak / static_cast<float>(maxBreak) : 0; }

    bool isBreakState() const { return isBreakPause; }

    float addBreakRate() const;

    // For replaying the server's record.
    void SetElapesTime(float val) { elapesTime = val; }

    void SetIsBreakRecover(bool val) { isBreakRecover = val; }

    int maxBreak = 0;
    float currBreak = 0;
    bool isBreakPause = false;
    std::weak_ptr<DamageCompent> lastbreaker;

  private:
    void BreakDown(DamageCompent& launcher);
    void BeginRecovery();
    void Refill();
    void Report() const;

    DamageCompent& unit; // owns this gauge
    float pauseSeconds;
    float recoverSeconds;
    float safeSeconds;

    bool isBreakRecover = false;
    bool isSafe = false;
    float elapesTime = 0; // seconds in the current phase

    DESCRIBE(BreakState, (), BreakRate, DamageReduce)
};
} // namespace Game
