#pragma once
#include "engine/scene/SceneObject.h"
#include "engine/tween/Tween.h"
#include <optional>

namespace Engine {
class UiRect;
class UiText;
} // namespace Engine

namespace Game {
class FightHp;

// The bar of the local squad's shield. A loss shows at once; a gain creeps up behind a marker. It is red while the
// shield is broken.
class FightShieldEnergy : public Engine::Component {
  public:
    static std::string shieldBreakEffPath1(); // on the bar, as it breaks
    static std::string shieldBreakEffPath2(); // over the whole screen
    static std::string shieldResetEffPath();  // on the bar, as it comes back

    // Follows the shield. The screen calls it in every frame.
    void _FixedUpdate();

    // Moves one frame towards a value.
    void ShieldProgress(float currShield, int maxShield);

    // Shakes the bar by a hit that took this share of the shield.
    void ShieldShake(float rate);

    // Plays the great effect of a break, with its sound and a shake of the camera.
    void ShieldBreak(std::uint32_t leaderID);
    void OnPickShield(int add);
    void OnResurrection();

    void Created() override;
    void Started() override;

    Engine::Ref<Engine::SceneObject> shieldRoot; // needed only if the bar has none of the usual ones
    std::optional<Engine::Vec2> orgPos;          // of that root, from the first frame on
    int CurEnergy = 0;

    DESCRIBE_CLASS(FightShieldEnergy, (Engine::Component)) {
        using Self = FightShieldEnergy;
        MEMBERS(Self, _FixedUpdate, ShieldProgress, ShieldShake, ShieldBreak, OnPickShield, OnResurrection, shieldRoot,
                orgPos, CurEnergy)
        d.Member("pvpCurEnergy", &Self::CurEnergy, Engine::ReadOnly, Engine::NotSaved);
        d.Property("shieldBreakEffPath1", &Self::shieldBreakEffPath1);
        d.Property("shieldBreakEffPath2", &Self::shieldBreakEffPath2);
        d.Property("shieldResetEffPath", &Self::shieldResetEffPath);
    }

  private:
    void ShowBroken(bool broken);
    void ShowNumber(float shield);
    void PlaceMarker(float rate);

    Engine::Ref<Engine::SceneObject> objRed;
    Engine::Ref<FightHp> shield;
    Engine::Ref<Engine::UiText> ShieldText;
    Engine::Ref<Engine::UiRect> floatAnchor;
    Engine::Ref<Engine::UiRect> shieldEff; // the marker; a bar without one doesn't move
    float orgX2 = 0;                       // its place at the empty end

    float currRate = 1;   // where the marker is
    float lastEnergy = 0; // the shield as the bar last showed it
    std::optional<int> shownNumber;
    Engine::Tween shake;
};
} // namespace Game
