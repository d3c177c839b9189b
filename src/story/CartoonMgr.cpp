/*
 * Answers a settings lookup with what NOT_BUILT yields, whatever the key.
 */
#include "story/CartoonMgr.h"
#include "engine/NotBuilt.h"

namespace Game {
int CartoonMgr::GetCartoonTempConfig(std::string_view) { return NOT_BUILT("looks the comic's own settings up"); }
} // namespace Game
