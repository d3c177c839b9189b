#include "features/story/CartoonMgr.h"
#include "engine/NotBuilt.h"

namespace Game {
int CartoonMgr::GetCartoonTempConfig(std::string_view) { return NOT_BUILT("looks the comic's own settings up"); }

void CartoonMgr::CleanData() { NOT_BUILT("empties the cache of comics"); }

bool CartoonMgr::IsPlaying() { return NOT_BUILT("whether a comic is playing"); }
} // namespace Game
