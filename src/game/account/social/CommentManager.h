#pragma once
#include "core/SimpleDictionary.h"
#include "engine/reflect/Describe.h"
#include <cstdint>
#include <memory>
#include <optional>
#include <string>

namespace gsproto {
struct CommentList;
struct CommentRsp;
} // namespace gsproto

namespace Game {
// The threads of players' comments that have been fetched from the game server.
class CommentManager {
  public:
    static CommentManager& Instance();

    // Returns null for a thread that has not been fetched.
    static std::shared_ptr<gsproto::CommentList> GetCommentList(std::uint64_t commentId);
    // Returns true while the thread is fresh enough to be shown without asking again.
    static bool CheckCommentTime(std::uint64_t commentId);
    // Sends an operation of type 0 to 3 on a thread. The answer raises OnNotifyCommentDataChange with the type.
    static void SendGetCommentDB(std::uint64_t commentId, std::uint32_t opType,
                                 const std::optional<std::string>& commentInfo, std::uint32_t commentUnique);
    static void LoadCommentDB(std::uint16_t code, const gsproto::CommentRsp& message);

    DESCRIBE_CLASS(CommentManager, ()) {
        MEMBERS(CommentManager, GetCommentList, CheckCommentTime, LoadCommentDB)
        d.Member("SendGetCommentDB", &CommentManager::SendGetCommentDB, Engine::Defaults(nullptr, 0));
        d.Property("Instance", &CommentManager::Instance);
    }

  private:
    struct Thread {
        std::shared_ptr<gsproto::CommentList> comments;
        std::optional<std::uint64_t> freshUntil; // server seconds; nothing once the player has changed the thread
    };

    SimpleDictionary<std::uint64_t, Thread> threads;
};
} // namespace Game
