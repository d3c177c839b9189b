#pragma once
#include "engine/scene/SceneObject.h"
#include <string_view>

namespace Game {
class ImageStatistic {
  public:
    // Records the use of a picture, and returns whether it is reported. Never while the statistics are off.
    static bool CheckAllImages(std::string_view atlas, std::string_view picture);
    static bool CheckAllImages(const Engine::Ref<Engine::SceneObject>& ui); // all that it shows
};

class RaycastTargetStatistic {
  public:
    static void CheckRaycast(const Engine::Ref<Engine::SceneObject>& ui); // lists what takes hits for nothing
};
} // namespace Game
