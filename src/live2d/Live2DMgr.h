#pragma once
#include <string>

namespace Game {
class Live2DMgr {
  public:
    static std::string GetName(int girlId, int suitId);
    static std::string GetPath(int girlId, int suitId, const std::string& name); // of the model's template
    static void PreloadHidden(int girlId, int suitId);
};
} // namespace Game
