#pragma once
#include <string_view>

namespace Game {
class ImageStatistic {
  public:
    // Records the use of a picture, and answers whether it is reported. Never while the statistics are off.
    static bool CheckAllImages(std::string_view atlas, std::string_view picture);
};
} // namespace Game
