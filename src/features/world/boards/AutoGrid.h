#pragma once
#include "engine/math/Vec.h"
#include "engine/scene/SceneObject.h"
#include <string>
#include <vector>

namespace Game {
// Sits on the map of a grid board and names its road, which has one child at the centre of each cell that can be
// walked on.
class AutoGrid : public Engine::Component {
  public:
    std::string customPath = "TestMapCfg.txt";
    Engine::Ref<Engine::SceneObject> road;
    std::vector<Engine::Int2> poslst;

    void Generate();  // lists the road's cells on the active board
    void Writefile(); // completes the file's name; writes nothing

    DESCRIBE(AutoGrid, (Engine::Component), customPath, road, poslst, Generate, Writefile)
};
} // namespace Game
