#include "app/localserver/LocalAccounts.h"
#include "app/localserver/StartingSquad.h"
#include "engine/text/Json.h"
#include "engine/time/Date.h"
#include "game/account/Login.h"
#include "game/items/formations/CardGroup.h"
#include "game/items/formations/EquipSolution.h"
#include "game/items/inventory/ItemRecords.h"
#include "protocol/gsproto/Ids.h"
#include "protocol/gsproto/Login.h"
#include "protocol/gsproto/Player.h"
#include "protocol/gsproto/Social.h"
#include <map>

namespace Game {
using namespace gsproto;
using Session = LocalServer::Session;
using Frame = LocalServer::Frame;

namespace {
constexpr std::uint32_t FoodGenre = 5;

constexpr std::uint32_t RoleCreatedTask = 1 << 16 | 15; // without it the client reports a new role to its channel

constexpr std::size_t ItemsPerPage = 200;
constexpr int WholeMailList = 3; // the flags of a page that is both the first and the last

// Appends a new message to a repeated field, and returns it.
template <class Message>
Message& AddTo(std::vector<std::shared_ptr<Message>>& list) {
    return *list.emplace_back(std::make_shared<Message>());
}

// What the server knows of a player besides his record.
struct Account {
    // Adds an item of the template genre-detail-1-1.
    ItemInfo& Give(std::uint32_t genre, std::uint32_t detail, std::uint32_t count = 1) {
        ItemInfo& item = AddTo(items);
        item.set_guid(static_cast<std::uint32_t>(items.size()));
        item.set_genre(genre);
        item.set_detail(detail);
        item.set_particular(1);
        item.set_level(1);
        item.set_count(count);
        item.set_createtime(static_cast<std::uint32_t>(Engine::Date::UnixNow()));
        return item;
    }

    bool Owns(std::uint32_t guid, std::uint32_t genre) const {
        return guid >= 1 && guid <= items.size() && items[guid - 1]->genre() == genre;
    }

    std::vector<std::shared_ptr<ItemInfo>> items; // by guid, from 1
    std::map<int, CMailInfo> mails;
    std::map<std::uint32_t, int> tasks;
};

void Teach(ItemInfo& item, std::uint32_t skillId) {
    MiniSkill& skill = AddTo(item.skillinfo());
    skill.set_skillid(skillId);
    skill.set_skilllevel(1);
}

// Names every slot, since the client keeps those that a record leaves out.
void AddGroup(FormationInfo& formation, std::uint32_t card, std::uint32_t weapon) {
    FightCard& group = AddTo(formation.fightcard());
    group.set_maincardguid(card);
    group.set_usedcardguid(card);
    group.set_weaponguid(weapon);
    for (int slot = 0; slot < CardGroup::DeputyCardNum; ++slot) group.add_secondarycardguid(0);
    for (int slot = 0; slot < CardGroup::RuneNum; ++slot) group.add_runeitem(0);
}

void GiveStartingSquad(Account& account, PlayerNtf& player) {
    FormationInfo& formation = AddTo(player.formationlist());
    formation.set_id(1);
    player.set_girllist(std::make_shared<GirlList>());

    for (std::uint32_t id = 1; id <= StartingSquad::Girls; ++id) {
        GirlInfo& girl = AddTo(player.girllist()->girls());
        girl.set_girlid(id);
        girl.set_level(1);
        girl.set_exp(0);
        girl.set_modelid(1);

        ItemInfo& card = account.Give(ItemGenre::Card, id);
        card.set_enhancelevel(StartingSquad::Level);
        Teach(card, StartingSquad::TacticalSkills[id - 1]);
        Teach(card, StartingSquad::PassiveSkills[id - 1]);
        ItemInfo& weapon = account.Give(ItemGenre::Weapon, id);
        weapon.set_enhancelevel(StartingSquad::Level);
        AddGroup(formation, card.guid(), weapon.guid());
    }
}

CMailInfo WelcomeMail(const std::string& name) {
    CMailInfo mail;
    mail.set_id(1);
    mail.set_readflag(0);
    mail.set_color(0);
    mail.set_recvtime(static_cast<std::int64_t>(Engine::Date::UnixNow()));
    mail.set_title("Welcome, " + name);
    mail.set_sender("The student council");
    mail.set_content("Here is something for the break.");

    CMailItem& bread = AddTo(mail.itemlist());
    bread.set_g(FoodGenre);
    bread.set_d(1);
    bread.set_p(1);
    bread.set_l(1);
    bread.set_count(3);
    return mail;
}

void SendItems(Session& session, const Account& account) {
    for (std::size_t first = 0; first < account.items.size(); first += ItemsPerPage) {
        ItemNtf page;
        page.set_itemnum(static_cast<int>(account.items.size()));
        for (std::size_t i = first; i < std::min(first + ItemsPerPage, account.items.size()); ++i)
            page.add_items(account.items[i]);
        session.Send(CMD_ITEM_NTF, page);
    }
}

void SendTasks(Session& session, const Account& account) {
    TaskValueSyncRsp list;
    for (const auto& [id, value] : account.tasks) {
        TaskInt& task = AddTo(list.arr());
        task.set_id(id);
        task.set_value(value);
    }
    session.Send(CMD_TASK_VALUE_RSP, list);
}

void SendMails(Session& session, const Account& account) {
    GetMailListRsp list;
    list.set_flag(WholeMailList);
    list.set_mail(std::make_shared<CMailList>());
    for (const auto& [id, mail] : account.mails) AddTo(list.mail()->maillist()) = mail;
    session.Send(CMD_GET_MAIL_RSP, list);
}

// Returns null if the JSON names an item that the player doesn't have, or too many groups.
std::shared_ptr<FormationInfo> ReadFormation(const Engine::Json::Node& json, const Account& account) {
    if (json["groups"].Size() > EquipSolution::GROUP_SIZE) return nullptr;

    auto formation = std::make_shared<FormationInfo>();
    formation->set_id(json["id"].As<std::uint32_t>());
    for (std::size_t i = 0; i < EquipSolution::GROUP_SIZE; ++i) {
        const auto card = json["groups"][i]["card"].Or(0u);
        const auto weapon = json["groups"][i]["weapon"].Or(0u);
        if (card != 0 && !account.Owns(card, ItemGenre::Card)) return nullptr;
        if (weapon != 0 && !account.Owns(weapon, ItemGenre::Weapon)) return nullptr;
        AddGroup(*formation, card, weapon);
    }
    return formation;
}
} // namespace

// All of it is used under the server's lock.
class LocalAccounts::State {
  public:
    using Answering = void (State::*)(Session&, const Frame&);

    explicit State(LocalServer& server) : server(server) {}

    void LogIn(Session& session, const Frame& request);
    void ListMails(Session& session, const Frame& request);
    void TakeAttachments(Session& session, const Frame& request);
    void MarkMailsRead(Session& session, const Frame& request);
    void DeleteMails(Session& session, const Frame& request);
    void ChangeTasks(Session& session, const Frame& request);
    void Rename(Session& session, const Frame& request);
    void Chat(Session& session, const Frame& request);
    void Comment(Session& session, const Frame& request);
    void ListBestTeams(Session& session, const Frame& request);
    void Call(Session& session, const Frame& request);

    LocalServer& server;
    int version = Login::version;
    std::map<std::string, LoginRsp> bans;

  private:
    Account& AccountOf(const Session& session);

    std::map<std::string, Account> accounts;
    std::map<std::uint64_t, CommentList> threads;
};

Account& LocalAccounts::State::AccountOf(const Session& session) {
    const auto [entry, isNew] = accounts.try_emplace(session.account);
    Account& account = entry->second;
    if (isNew) {
        GiveStartingSquad(account, server.Player(session.account));
        account.mails[1] = WelcomeMail(session.account);
    }
    return account;
}

void LocalAccounts::State::LogIn(Session& session, const Frame& request) {
    const auto answer = [&](int code, const LoginRsp& reasons = {}) {
        session.Answer(request, CMD_LOGIN_RSP, reasons, code);
    };

    if (session.account.empty()) {
        answer(ERR_INVALID_STATE);
    } else if (request.As<LoginReq>().version() != version) {
        answer(WrongVersion);
    } else if (bans.contains(session.account)) {
        answer(Banned, bans[session.account]);
    } else {
        Account& account = AccountOf(session);
        server.Admit(session);
        SendItems(session, account);
        SendTasks(session, account);
        SendMails(session, account);
        answer(0);
        account.tasks[RoleCreatedTask] = 1;
    }
}

void LocalAccounts::State::ListMails(Session& session, const Frame&) { SendMails(session, AccountOf(session)); }

void LocalAccounts::State::TakeAttachments(Session& session, const Frame& request) {
    const auto wanted = request.As<GetMailItemsRsp>(); // the request has the same fields
    Account& account = AccountOf(session);
    ItemUpdateNtf gifts;
    for (const int id : wanted.mailidlist()) {
        if (!account.mails.contains(id)) continue;

        CMailInfo& mail = account.mails[id];
        for (const auto& item : mail.itemlist())
            AddTo(gifts.items()) = account.Give(item->g(), item->d(), item->count());
        mail.clear_itemlist();
        mail.set_readflag(1);
        if (wanted.autodel() > 0) account.mails.erase(id);
    }
    session.Send(CMD_ITEM_UPDATE_NTF, gifts);
    session.Answer(request, CMD_GET_MAIL_ITEM_RSP, wanted);
}

void LocalAccounts::State::MarkMailsRead(Session& session, const Frame& request) {
    const auto wanted = request.As<SetReadFlagRsp>(); // the request has the same fields
    auto& mails = AccountOf(session).mails;
    for (const int id : wanted.mailidlist()) {
        if (wanted.autodel() == 1) mails.erase(id);
        if (mails.contains(id)) mails[id].set_readflag(1);
    }
    session.Answer(request, CMD_SET_MAIL_READ_RSP, wanted);
}

void LocalAccounts::State::DeleteMails(Session& session, const Frame& request) {
    const auto wanted = request.As<DelMailRsp>(); // the request has the same fields
    for (const int id : wanted.mailidlist()) AccountOf(session).mails.erase(id);
    session.Answer(request, CMD_DEL_MAIL_RSP, wanted);
}

void LocalAccounts::State::ChangeTasks(Session& session, const Frame& request) {
    const auto wanted = request.As<TaskValueChangeRsp>(); // the request has the same fields
    for (const auto& task : wanted.task()) AccountOf(session).tasks[task->id()] = task->value();
    session.Answer(request, CMD_TASK_CHANGE_RSP, wanted);
}

void LocalAccounts::State::Rename(Session& session, const Frame& request) {
    const std::string name = request.As<RenameReq>().strName();
    const bool isTaken =
        std::ranges::any_of(accounts, [&](const auto& other) { return server.Player(other.first).name() == name; });
    if (!isTaken) server.Player(session.account).set_name(name);
    session.Answer(request, CMD_RENAME_RSP, RenameRsp(), isTaken ? ERR_NAMEUSED : 0);
}

// Only the sender hears his line.
void LocalAccounts::State::Chat(Session& session, const Frame& request) {
    const auto said = request.As<ChattingReq>();
    const PlayerNtf& sender = server.Player(session.account);
    NoticeChattingMsg line;
    line.set_type(said.type());
    line.set_sender_id(static_cast<std::uint32_t>(sender.roleid()));
    line.set_sender_name(sender.name());
    line.set_sender_level(sender.level());
    line.set_receiver_id(static_cast<std::uint32_t>(said.target_id()));
    line.set_receiver_name(said.target_name());
    line.set_message(said.message());
    line.set_time(static_cast<std::uint32_t>(Engine::Date::UnixNow()));
    session.Answer(request, CMD_CHATTING_RSP, ChattingRsp());
    session.Send(NTF_CHATTING_MSG, line);
}

// Operation 0 reads a thread; any other adds its text, if it has one.
void LocalAccounts::State::Comment(Session& session, const Frame& request) {
    const auto wanted = request.As<CommentReq>();
    CommentList& thread = threads[wanted.commentid()];
    CommentRsp answer;
    answer.set_commentid(wanted.commentid());
    answer.set_optiontype(wanted.optiontype());

    if (wanted.optiontype() == 0) {
        answer.set_commentinfo(std::make_shared<CommentList>(thread));
    } else if (wanted.has_commentinfo()) {
        CommentItem& comment = AddTo(thread.itemlist());
        comment.set_unique(thread.itemlist_size());
        comment.set_rolename(server.Player(session.account).name());
        comment.set_comment(wanted.commentinfo());
    }
    session.Answer(request, CMD_COMMENT_RSP, answer);
}

// Nobody has cleared a level yet.
void LocalAccounts::State::ListBestTeams(Session& session, const Frame& request) {
    LvFirstSnapRsp answer;
    answer.set_lvid(request.As<LvFirstSnapReq>().lvid());
    answer.set_version(1);
    session.Answer(request, CMD_LV_FIRST_SNAP_RSP, answer);
}

void LocalAccounts::State::Call(Session& session, const Frame& request) {
    const auto call = request.As<C2SCallReq>();
    const bool isKnown = call.sFunction() == "UpdateFormation";
    const auto formation =
        isKnown ? ReadFormation(Engine::Json::Parse(call.sJsonParam()), AccountOf(session)) : nullptr;
    session.Answer(request, CMD_C2S_CALL_RSP, C2SCallRsp(), formation ? 0 : ERR_PERMISION_DENIED);
    if (!formation) return;

    auto& formations = server.Player(session.account).formationlist();
    std::erase_if(formations, [&](const auto& old) { return old->id() == formation->id(); });
    formations.push_back(formation);

    FormationInfoUpdateNtf notice;
    notice.set_info(formation);
    session.Send(CMD_FORMATIONINFO_UPDATE_NTF, notice);
}

LocalAccounts::LocalAccounts(LocalServer& server) : state(std::make_shared<State>(server)) {
    constexpr std::pair<int, State::Answering> Requests[] = {
        {CMD_LOGIN_REQ, &State::LogIn},
        {CMD_GET_MAIL_REQ, &State::ListMails},
        {CMD_GET_MAIL_ITEM_REQ, &State::TakeAttachments},
        {CMD_SET_MAIL_READ_REQ, &State::MarkMailsRead},
        {CMD_DEL_MAIL_REQ, &State::DeleteMails},
        {CMD_TASK_CHANGE_REQ, &State::ChangeTasks},
        {CMD_RENAME_REQ, &State::Rename},
        {CMD_CHATTING_REQ, &State::Chat},
        {CMD_COMMENT_REQ, &State::Comment},
        {CMD_LV_FIRST_SNAP_REQ, &State::ListBestTeams},
        {CMD_C2S_CALL_REQ, &State::Call},
    };
    for (const auto& entry : Requests) {
        server.On(entry.first, [state = state, answer = entry.second](Session& session, const Frame& request) {
            if (session.isLoggedIn || request.id == CMD_LOGIN_REQ) ((*state).*answer)(session, request);
        });
    }
}

void LocalAccounts::Ban(const std::string& account, const LoginRsp& reasons) {
    state->server.Do([&] { state->bans[account] = reasons; });
}

void LocalAccounts::RequireVersion(int version) {
    state->server.Do([&] { state->version = version; });
}
} // namespace Game
