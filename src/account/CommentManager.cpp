/*
 * Defines the handler for comment messages, whose whole body is a NOT_BUILT note.
 */
#include "account/CommentManager.h"
#include "engine/NotBuilt.h"

namespace Game {
void CommentManager::LoadCommentDB(std::uint16_t, const gsproto::CommentRsp&) { NOT_BUILT("takes the comments over"); }
} // namespace Game
