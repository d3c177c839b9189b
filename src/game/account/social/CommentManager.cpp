/*
 * Caches threads of comments by their id and carries requests and answers about them between
 * scripts and the game server. SendGetCommentDB only sends; the cache changes when LoadCommentDB
 * takes an answer, which then raises an event so that listeners can read the thread again. A
 * thread's list and its freshness are kept apart, so a stale thread can still be read.
 */
#include "game/account/social/CommentManager.h"
#include "core/events/GameEvent.h"
#include "engine/reflect/Register.h"
#include "game/account/ServerError.h"
#include "game/net/Net.h"
#include "game/net/ServerStatus.h"
#include "game/ui/dialogs/MessageBox.h"
#include "protocol/gsproto/Ids.h"
#include "protocol/gsproto/Social.h"

namespace Game {
REGISTER(CommentManager)

namespace {
constexpr std::uint32_t LastOperation = 3; // 0 only reads a thread; the others change it
constexpr std::uint64_t FreshSeconds = 60;
} // namespace

CommentManager& CommentManager::Instance() {
    static CommentManager instance;
    return instance;
}

std::shared_ptr<gsproto::CommentList> CommentManager::GetCommentList(std::uint64_t commentId) {
    const Thread* thread = Instance().threads.Find(commentId);
    return thread ? thread->comments : nullptr;
}

bool CommentManager::CheckCommentTime(std::uint64_t commentId) {
    const Thread* thread = Instance().threads.Find(commentId);
    // An empty freshUntil compares as less than a time, so a changed thread is stale at once. The
    // last second still counts as fresh.
    return thread && thread->freshUntil >= ServerStatus::Timestamp();
}

void CommentManager::SendGetCommentDB(std::uint64_t commentId, std::uint32_t opType,
                                      const std::optional<std::string>& commentInfo, std::uint32_t commentUnique) {
    // Thread 0 and operations above 3 are dropped silently: nothing is sent, so no event follows
    // from the call.
    if (commentId == 0 || opType > LastOperation) return;

    gsproto::CommentReq request;
    request.set_commentid(commentId);
    request.set_optiontype(opType);
    if (commentInfo) request.set_commentinfo(*commentInfo);
    if (commentUnique != 0) request.set_commentunique(commentUnique);
    UNet::Net::Send(gsproto::CMD_COMMENT_REQ, request);
}

void CommentManager::LoadCommentDB(std::uint16_t code, const gsproto::CommentRsp& message) {
    if (code != 0) {
        MessageBox::Simple(ServerErrorText(code));
        return;
    }

    auto& threads = Instance().threads;
    const bool isChange = message.optiontype() >= 1 && message.optiontype() <= LastOperation;
    // An answer with a list stores it with 60 seconds of freshness. A change answered without a
    // list ends the freshness but keeps the old list, and a read answered without one leaves the
    // thread as it is.
    if (message.commentinfo())
        threads.Add(message.commentid(), {message.commentinfo(), ServerStatus::Timestamp() + FreshSeconds});
    else if (isChange)
        threads.GetOrAdd(message.commentid()).freshUntil.reset();
    GlobalEvent::DispatchLuaEvent(eEventName::OnNotifyCommentDataChange, {message.optiontype()});
}
} // namespace Game
