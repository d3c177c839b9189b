#pragma once
#include <cstdint>

namespace gsproto {
struct CommentRsp;
} // namespace gsproto

namespace Game {
// What players say about girls.
class CommentManager {
  public:
    // Handlers of messages.
    static void LoadCommentDB(std::uint16_t code, const gsproto::CommentRsp& message);
};
} // namespace Game
