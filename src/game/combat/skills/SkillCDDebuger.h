#pragma once
#include "engine/scene/Component.h"

namespace Game {
class TeamFighting;

// A developer's switch for short cool-downs and quick energy. The level adds it where developer commands are allowed;
// the keys K and Q toggle it. Without those commands it stays off, whoever asks.
class SkillCDDebuger : public Engine::Component {
  public:
    static inline Engine::Ref<SkillCDDebuger> Ins;
    static inline float ShortCDTime = 1; // seconds

    static bool IsShortCD() { return Ins && Ins->_isDebug; }

    // Sets the mode without touching running cool-downs.
    static void SetShortCD(bool value);
    // Lets the girls' skills come back at once.
    static void ClearSkillCD();

    bool isDebug() const { return _isDebug; }

    void SetIsDebug(bool value);

    // Toggles the mode; an online client asks the room server instead.
    void TouchSkillCD();
    // Takes over the mode that the room server has announced.
    void TouchSkillCD(bool isShort);
    // Gives the girls' skills the short cool-down, or their own again.
    void ClearSkillCD(bool clear);

    void Created() override;
    void Frame() override;

  private:
    static void Deal(TeamFighting& team, bool clear);
    void Announce();

    bool _isDebug = false;

    DESCRIBE_CLASS(SkillCDDebuger, (Engine::Component)) {
        MEMBERS(SkillCDDebuger, ShortCDTime, IsShortCD, SetShortCD)
        d.Member("Ins", &SkillCDDebuger::Ins, Engine::ReadOnly);
        d.Member("ClearSkillCD", Engine::Overload<void()>(&SkillCDDebuger::ClearSkillCD));
        d.Member("TouchSkillCD", Engine::Overload<void()>(&SkillCDDebuger::TouchSkillCD));
        d.Property("isDebug", &SkillCDDebuger::isDebug, &SkillCDDebuger::SetIsDebug);
    }
};
} // namespace Game
