#pragma once
#include "engine/scene/SceneObject.h"
#include <array>
#include <vector>

namespace Engine {
class Material;
class Graphic;
class TweenAnimation;
} // namespace Engine

namespace Game {
// Wipes the old picture away at each cut between two scenes of a draw. It sits on the image "RT" of the screen
// "UI_Gacha", whose material shows that picture, and grows the material's cut-out from 0 to 1.
class MaskController : public Engine::Component {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    static inline Engine::Ref<MaskController> ins; // the latest one

    float allTime = 1;   // seconds of a wipe
    float speed = 0.05f; // seconds between two steps of it
    float specialPosY = 0.5f;
    float notSpecialPosY = 0.23f;
    std::vector<ObjectPtr> templates; // decorations, of which one is picked
    ObjectPtr senceEnv;               // stands beside some wipes

    // A wipe of one of three patterns, never the same twice in a row. `istotal` may show the decoration `senceEnv`.
    void StartRoll(bool istotal);
    void RollSpecial();
    void Play(int type); // 0 to 5; another number is logged

    void OnComplete(const ObjectPtr& obj) { obj->SetActive(false); }

    Engine::Ref<Engine::Material> Material() const;

    void Created() override;
    void Enabled() override;
    void Destroyed() override;

    DESCRIBE_CLASS(MaskController, (Engine::Component));

  private:
    static constexpr std::size_t Groups = 6;

    void PrepareGroups();

    Engine::Ref<Engine::Graphic> image;
    std::array<ObjectPtr, Groups> trans;
    std::vector<Engine::Ref<Engine::TweenAnimation>> anims;
    ObjectPtr senceEnvIns;
    int lastType = -1; // the latest pattern of StartRoll
};
} // namespace Game
