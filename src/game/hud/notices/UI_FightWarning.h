#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/tween/Tween.h"

namespace Game {
// Announces a danger with a banner, or a wave with its number. The static methods do nothing without the screen.
class UI_FightWarning : public Engine::Component {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    static inline Engine::Ref<UI_FightWarning> ins;

    static void ShowWarning();
    static void ShowWave(int nWave, int MaxWave);

    void StartWarning();
    void StartWave(int nWave, int MaxWave);

    void Created() override;
    void Destroyed() override;

    // Set on the prefab.
    ObjectPtr objWarning;
    std::vector<ObjectPtr> objs; // whose tweens start over with the banner
    ObjectPtr warnUI;            // pops up and pulses
    ObjectPtr objWave;
    ObjectPtr objWaveJP; // in its place, in Japanese

    DESCRIBE(UI_FightWarning, (Engine::Component), ins, ShowWarning, ShowWave, StartWarning, StartWave, objWarning,
             objs, warnUI, objWave, objWaveJP)

  private:
    void Pulse();

    Engine::Tween pop;
    Engine::Tween pulse;
};
} // namespace Game
