#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/scene/SceneObject.h"
#include <array>
#include <memory>
#include <vector>

namespace Engine {
class Material;
}

namespace Game {
struct GachaCatRate;

// Up to three cats before the door of a draw. Their number hints at the rarity: Gacha/GachaCatRate.txt has the chances.
// Two or three run away when the door is touched; a single one comes out when it opens.
class GachaCat : public Engine::Component {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;

    ObjectPtr Cat_1;
    ObjectPtr Cat_2;
    ObjectPtr Cat_3;
    Engine::OrderedMap<int, std::shared_ptr<GachaCatRate>> catRate; // by rarity
    int catCount = 0;
    std::vector<int> rateLst; // the weights of the latest roll, by the number of cats

    void ShowCat(int MaxLevel);
    void CatMove();
    void CloseCat();

    void Created() override;

    DESCRIBE_CLASS(GachaCat, (Engine::Component));

  private:
    enum class Act { Idle, Move };

    const ObjectPtr& Group() const; // of the present number of cats
    void Roll(int rarity);
    void Paint() const;
    void Play(Act act) const;

    Engine::Ref<Engine::Material> yellowCatMat; // own copies
    Engine::Ref<Engine::Material> greyCatMat;
};
} // namespace Game
