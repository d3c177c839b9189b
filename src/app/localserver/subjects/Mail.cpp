// Mails and what is attached to them.
#include "app/localserver/subjects/Mail.h"
#include "app/localserver/LocalSubject.h"
#include "engine/time/Date.h"
#include "game/assets/Assets.h"
#include "game/config/tables/CsvFile.h"
#include "protocol/gsproto/Ids.h"
#include "protocol/gsproto/Social.h"

namespace Game {
using namespace gsproto;
using Frame = LocalServer::Frame;

namespace {
constexpr int WholeMailList = 3; // the flags of a page that is both the first and the last

// Returns the kept list itself, so handlers change it in place.
auto& MailsOf(LocalPlayer& player) { return player.Kept<CMailList>("mails").maillist(); }

// An id that no mail has removes nothing. It erases from the kept list, so it must not be called
// while looping over that list.
void Delete(LocalPlayer& player, int id) {
    std::erase_if(MailsOf(player), [&](const auto& mail) { return mail->id() == id; });
}

void SendFirstMails(LocalPlayer& player) {
    if (!Assets::IsInit()) return;
    const CsvFile table = CsvFile::Load("start_mails.txt", 2);
    for (int row = 0; row < table.Count(); ++row) {
        const auto cell = [&](std::string_view name) { return table.Get(row, name, 0u); };
        std::vector<MailGift> gifts;
        // A row whose count is 0 or absent makes a mail without a gift.
        if (cell("Count") > 0)
            gifts.push_back({{cell("Genre"), cell("Detail"), cell("Particular"), cell("Level")}, cell("Count")});
        SendMail(player, table.Get<std::string>(row, "Mail"), gifts);
    }
}

void SendMails(LocalPlayer& player) {
    GetMailListRsp list;
    list.set_flag(WholeMailList);
    // The answer gets a list object of its own, made from the kept one.
    list.set_mail(std::make_shared<CMailList>(player.Kept<CMailList>("mails")));
    player.Send(CMD_GET_MAIL_RSP, list);
}

void ListMails(LocalPlayer& player, const Frame&) { SendMails(player); }

void TakeAttachments(LocalPlayer& player, const Frame& request) {
    const auto wanted = request.As<GetMailItemsRsp>(); // the request has the same fields
    std::vector<LocalPlayer::Item> gifts;
    // Loops over a copy of the list, because Delete erases from the kept one. The copy holds the
    // same mails by pointer, so clearing and marking them changes the kept ones.
    for (const auto& mail : std::vector(MailsOf(player))) {
        if (std::ranges::count(wanted.mailidlist(), mail->id()) == 0) continue;

        for (const auto& item : mail->itemlist())
            gifts.push_back(player.Give({item->g(), item->d(), item->p(), item->l()}, item->count()));
        // Without this, asking again for a mail that wasn't deleted would give its items again.
        mail->clear_itemlist();
        mail->set_readflag(1);
        if (wanted.autodel() > 0) Delete(player, mail->id());
    }
    // The items of all mails go out together, before the answer.
    player.SendItems(gifts);
    player.Answer(request, CMD_GET_MAIL_ITEM_RSP, wanted);
}

void MarkMailsRead(LocalPlayer& player, const Frame& request) {
    const auto wanted = request.As<SetReadFlagRsp>(); // the request has the same fields
    for (const int id : wanted.mailidlist()) {
        // Comes before the inner loop starts, as it changes the list. The loop then finds no mail
        // with that id.
        if (wanted.autodel() == 1) Delete(player, id);
        for (const auto& mail : MailsOf(player))
            if (mail->id() == id) mail->set_readflag(1);
    }
    player.Answer(request, CMD_SET_MAIL_READ_RSP, wanted);
}

void DeleteMails(LocalPlayer& player, const Frame& request) {
    const auto wanted = request.As<DelMailRsp>(); // the request has the same fields
    for (const int id : wanted.mailidlist()) Delete(player, id);
    player.Answer(request, CMD_DEL_MAIL_RSP, wanted);
}

const bool isMailAdded = LocalSubject::Add({.requests = {{CMD_GET_MAIL_REQ, &ListMails},
                                                         {CMD_GET_MAIL_ITEM_REQ, &TakeAttachments},
                                                         {CMD_SET_MAIL_READ_REQ, &MarkMailsRead},
                                                         {CMD_DEL_MAIL_REQ, &DeleteMails}},
                                            .begin = &SendFirstMails,
                                            .greet = &SendMails});
} // namespace

// Adds a mail to the kept list and tells the client at once. The key isn't shown as it is:
// "welcome" would give "welcome.title", "welcome.sender" and "welcome.text".
void SendMail(LocalPlayer& player, const std::string& key, const std::vector<MailGift>& gifts) {
    auto& mails = MailsOf(player);
    int id = 1;
    // One above the highest id in the list: with mails 2 and 5 left, the next is 6, and the first
    // of all is 1.
    for (const auto& other : mails) id = std::max(id, other->id() + 1);
    // Copies the pointer, so the list and the notice share one mail, and gifts added below are in
    // both.
    const auto mail = mails.emplace_back(std::make_shared<CMailInfo>());
    mail->set_id(id);
    mail->set_readflag(0);
    mail->set_color(0);
    mail->set_recvtime(static_cast<std::int64_t>(Engine::Date::UnixNow()));
    mail->set_title(key + ".title");
    mail->set_sender(key + ".sender");
    mail->set_content(key + ".text");
    for (const auto& [kind, count] : gifts) {
        CMailItem& item = AddTo(mail->itemlist());
        item.set_g(kind.genre);
        item.set_d(kind.detail);
        item.set_p(kind.particular);
        item.set_l(kind.level);
        item.set_count(count);
    }

    AddMailNtf notice;
    notice.set_mail(mail);
    // Sent last, when the gifts are attached.
    player.Send(CMD_ADD_MAIL_NTF, notice);
}
} // namespace Game
