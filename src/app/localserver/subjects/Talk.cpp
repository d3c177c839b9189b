// Names, chat and comments.
#include "app/localserver/LocalSubject.h"
#include "engine/time/Date.h"
#include "protocol/gsproto/Ids.h"
#include "protocol/gsproto/Login.h"
#include "protocol/gsproto/Social.h"

namespace Game {
using namespace gsproto;
using Frame = LocalServer::Frame;

namespace {
// Her own account is left out of the search, so she can send her present name again without an
// error. A taken name leaves the record as it was, and the client gets an answer in both cases.
void Rename(LocalPlayer& player, const Frame& request) {
    const std::string name = request.As<RenameReq>().strName();
    const bool isTaken = std::ranges::any_of(player.all.Accounts(), [&](const auto& other) {
        return other.second.get() != &player && other.second->record.name() == name;
    });
    if (!isTaken) player.record.set_name(name);
    player.Answer(request, CMD_RENAME_RSP, RenameRsp(), isTaken ? ERR_NAMEUSED : 0);
}

// Only the sender hears her line.
void Chat(LocalPlayer& player, const Frame& request) {
    const auto said = request.As<ChattingReq>();
    const PlayerNtf& sender = player.record;
    NoticeChattingMsg line;
    line.set_type(said.type());
    line.set_sender_id(static_cast<std::uint32_t>(sender.roleid()));
    line.set_sender_name(sender.name());
    line.set_sender_level(sender.level());
    line.set_receiver_id(static_cast<std::uint32_t>(said.target_id()));
    line.set_receiver_name(said.target_name());
    line.set_message(said.message());
    line.set_time(static_cast<std::uint32_t>(Engine::Date::UnixNow()));
    // The request gets its empty answer first; the line itself follows as a notice of its own,
    // filled from her record and not from what the client claims about the sender.
    player.Answer(request, CMD_CHATTING_RSP, ChattingRsp());
    player.Send(NTF_CHATTING_MSG, line);
}

// Operation 0 reads a thread; any other adds its text, if it has one.
void Comment(LocalPlayer& player, const Frame& request) {
    const auto wanted = request.As<CommentReq>();
    // Threads are kept with the world and not with a player, so that everyone reads the same ones.
    // Comment id 7 has the key "comments 7".
    auto& thread = player.all.World().Kept<CommentList>("comments " + std::to_string(wanted.commentid()));
    CommentRsp answer;
    answer.set_commentid(wanted.commentid());
    answer.set_optiontype(wanted.optiontype());

    if (wanted.optiontype() == 0) {
        // The answer holds its list by shared pointer, so it gets a list of its own instead of the
        // kept one.
        answer.set_commentinfo(std::make_shared<CommentList>(thread));
    } else if (wanted.has_commentinfo()) {
        CommentItem& comment = AddTo(thread.itemlist());
        // The new item is already in the list and counts: the first comment gets 1, the second 2.
        comment.set_unique(thread.itemlist_size());
        comment.set_rolename(player.record.name());
        comment.set_comment(wanted.commentinfo());
    }
    player.Answer(request, CMD_COMMENT_RSP, answer);
}

const bool isTalkAdded = LocalSubject::Add(
    {.requests = {{CMD_RENAME_REQ, &Rename}, {CMD_CHATTING_REQ, &Chat}, {CMD_COMMENT_REQ, &Comment}}});
} // namespace
} // namespace Game
