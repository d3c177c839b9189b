#include "core/Logger.h"
#include "core/Lua.h"
#include "core/events/GameEvent.h"
#include "engine/reflect/Register.h"
#include "game/account/Player.h"
#include "game/account/social/TextFilter.h"
#include "game/net/KeptRequests.h"
#include "game/utils/Utils.h"
#include "protocol/gsproto/Ids.h"
#include "protocol/gsproto/Login.h"
#include "protocol/gsproto/Player.h"
#include "protocol/gsproto/Social.h"
#include <random>

namespace Game {
using UNet::Net;

namespace {
constexpr std::string_view LinkKeys[] = {
    "CardInfo=",  "WeaponInfo=",  "ClubInfo=",    "PvpInfo=",     "CafeVisitInfo=", "PlayerInfo=",
    "BoundInfo=", "FilterAInfo=", "FilterBInfo=", "FilterCInfo=", "FilterDInfo=",   "FilterEInfo="};

// A call to the server carries a filler of random length, if that comes to at least the minimum.
constexpr int MinFillerLength = 6;
constexpr int MaxFillerLength = 19;

// A line of chat around its link: three digits of length, a key, and a payload, as in "014CardInfo=12345".
struct LinkedLine {
    std::string head;
    std::string link;
    std::string end;
};

std::optional<LinkedLine> SplitAtLink(std::string_view line) {
    LinkedLine parts;
    for (const std::string_view key : LinkKeys)
        if (Utils::GetByteArrayFromChatMsg(line, key, parts.head, parts.link, parts.end)) return parts;
    return std::nullopt;
}

std::string MaskOutsideLink(const std::string& line) {
    const TextFilter& filter = TextFilter::Instance();
    const auto parts = SplitAtLink(line);
    return parts ? filter.Filter(parts->head) + parts->link + filter.Filter(parts->end) : filter.Filter(line);
}

// Returns random letters and digits, or nothing. It leaves the engine's generator alone, which a run may have seeded.
std::string MakeFiller() {
    constexpr std::string_view Characters = "abcdefghijklmnopqrstuvwxyz0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ";
    std::minstd_rand random(std::random_device{}());
    const int length = std::uniform_int_distribution(0, MaxFillerLength)(random);
    if (length < MinFillerLength) return "";

    std::uniform_int_distribution<std::size_t> place(0, Characters.size() - 1);
    std::string filler(length, ' ');
    for (char& character : filler) character = Characters[place(random)];
    return filler;
}
} // namespace

void Player::SendChatMessage(const std::string& strMessage, std::uint32_t nType, std::uint64_t uId,
                             const std::string& uName) const {
    if (strMessage.empty()) return;

    gsproto::ChattingReq request;
    request.set_type(nType);
    request.set_target_id(uId);
    request.set_target_name(uName);
    request.set_message(strMessage);
    Net::Send(gsproto::CMD_CHATTING_REQ, request);
}

bool Player::DoFilterMessage(const std::string& msg) { return SplitAtLink(msg).has_value(); }

void Player::OnReciveChatMessage(std::uint16_t code, const gsproto::NoticeChattingMsg& message) {
    if (code != 0) return;

    Lua::Call("PlayerLogic.AddNewChatMessage", message.type(), message.sender_id(), message.sender_name(),
              message.receiver_id(), message.receiver_name(), MaskOutsideLink(message.message()), message.time(),
              message.sender_level(), message.girlid(), message.headframe());
    GlobalEvent::DispatchLuaEvent(eEventName::OnNotifyChatChange);
}

void Player::SendRename(const std::string& strName) const {
    if (strName.empty()) return;

    gsproto::RenameReq request;
    request.set_strName(strName);
    Net::Send<gsproto::RenameRsp>(gsproto::CMD_RENAME_REQ, request,
                                  [strName](std::uint16_t code, const gsproto::RenameRsp&) {
                                      if (code == 0 && me) me->name = strName;
                                      GlobalEvent::DispatchLuaEvent(eEventName::OnNotifyPlayerDataChange, {code});
                                  });
}

static gsproto::C2SCallReq MakeCall(const std::string& func, const std::string& param) {
    gsproto::C2SCallReq request;
    request.set_sFunction(func);
    request.set_sJsonParam(param);
    request.set_roleid(Player::me->id);
    if (std::string filler = MakeFiller(); !filler.empty()) request.set_sParamStr(std::move(filler));
    return request;
}

void Player::CallServer(const std::string& func, const std::string& param) {
    if (func.empty() || !me) return;

    // Scripts pass payment results and tokens this way, so the log gets only the length.
    if (!Net::Send(gsproto::CMD_C2S_CALL_REQ, MakeCall(func, param)))
        Logger::Error("failed to call server: function: {0} json:<{1} bytes>", func, param.size());
}

namespace {
using CallHandler = Engine::Callback<void(int retCode)>;

// As CallServer; the handler gets the return code, unless the answer is lost.
void AskServer(const std::string& func, const std::string& param, const CallHandler& handler) {
    if (func.empty() || !Player::me) return;
    Net::Send<gsproto::C2SCallRsp>(gsproto::CMD_C2S_CALL_REQ, MakeCall(func, param),
                                   [handler](std::uint16_t code, const gsproto::C2SCallRsp&) { handler(code); });
}

// As AskServer, again after each login until the server has answered. The function has to bear being called twice.
void TellServer(const std::string& func, const std::string& param, const CallHandler& handler) {
    if (func.empty() || !Player::me) return;
    UNet::KeptRequests::Send<gsproto::C2SCallRsp>(
        gsproto::CMD_C2S_CALL_REQ, MakeCall(func, param),
        [handler](std::uint16_t code, const gsproto::C2SCallRsp&) { handler(code); });
}
} // namespace

EXTEND_CLASS(Player) {
    MEMBERS(Game, AskServer)
    d.Member("TellServer", &TellServer, Engine::Defaults(CallHandler()));
}

// The name is only data here: the scripts look it up in their table of commands.
void Player::OnCallClient(std::uint16_t code, const gsproto::NtfS2CCall& message) {
    if (code == 0 && !message.sFunction().empty()) Lua::Call("S2C.ProcCmd", message.sFunction(), message.sJsonParam());
}
} // namespace Game
