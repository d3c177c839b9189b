#pragma once
#include <memory>

namespace Game {
struct BulletEffectInfo;

// The combat tables.
class GameConfig {
  public:
    static std::shared_ptr<BulletEffectInfo> GetBulletEffectInfo(int id); // none, with a log line, when it is missing
};
} // namespace Game
