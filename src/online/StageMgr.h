#pragma once
#include "assets/AssetPreloadScheme.h"

namespace Online {
// The stages of a battle-royale room.
class StageMgr {
  public:
    Game::AssetPreloadScheme::Resource PreloadList; // it preloads these by itself
};
} // namespace Online
