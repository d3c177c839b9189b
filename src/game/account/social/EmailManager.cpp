/*
 * Keeps the player's mailbox in memory and connects the mail screens with the game server. The
 * Click methods only send requests; the box changes later, when the handler of the server's answer
 * runs and then raises an event for the scripts. A refused answer shows its error and leaves the
 * box alone. Pages of a long list are joined before their event goes out. The display order is
 * made on a copy, so the box itself stays in the order of arrival.
 */
#include "game/account/social/EmailManager.h"
#include "core/events/GameEvent.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"
#include "game/account/Player.h"
#include "game/account/ServerError.h"
#include "game/items/inventory/EquipManager.h"
#include "game/items/inventory/ItemRecords.h"
#include "game/net/Net.h"
#include "game/net/ServerStatus.h"
#include "game/ui/dialogs/MessageBox.h"
#include "protocol/ProtoLists.h"
#include "protocol/gsproto/Ids.h"
#include "protocol/gsproto/Social.h"

namespace Game {
using gsproto::CMailInfo;
using gsproto::CMailItem;
using Proto::NonNull;
using UNet::Net;

REGISTER(EmailManager)

namespace {
using Attachments = std::vector<std::shared_ptr<CMailItem>>;

// A long list comes in several messages.
constexpr int FirstPageFlag = 1 << 0;
constexpr int LastPageFlag = 1 << 1;

constexpr std::int64_t EmptyMailSeconds = 24 * 60 * 60; // until a mail that is read and empty expires

// The templates, by genre and detail, that are money.
constexpr std::pair<std::uint32_t, std::uint32_t> GoldTemplates[] = {{15, 1}, {15, 27}};
constexpr std::pair<std::uint32_t, std::uint32_t> DiamondTemplates[] = {{15, 2}, {15, 3}, {15, 26}, {14, 1}};

// Shows the error of a refused request and returns true, or returns false for code 0.
bool ShowsError(std::uint16_t code) {
    if (code != 0) MessageBox::Simple(ServerErrorText(code));
    return code != 0;
}

// The number of the change comes first in the event's arguments, and its details follow.
void Raise(EmailManager::Change change, const auto&... details) {
    GlobalEvent::DispatchLuaEvent(eEventName::OnNotifyMailDataChange, {static_cast<int>(change), details...});
}

// Going by the entry's text lets the number 2 and the text '2' give the same id.
int IdOf(const Engine::Value& entry) { return Engine::Text::To<int>(entry.Text()); }

// The lowest rank is shown first. An unread mail has rank 0 with or without attachments; they only
// matter once it is read.
int DisplayRank(const std::shared_ptr<CMailInfo>& mail) {
    if (mail->readflag() == 0) return 0;
    return mail->itemlist_size() > 0 ? 1 : 2;
}

// A read mail that still has attachments keeps its expiry time; only an empty one gets a new one.
// Read at server second 1000, it expires at 1000 + 86400 = 87400.
void MarkRead(CMailInfo& mail) {
    mail.set_readflag(1);
    if (mail.itemlist_size() == 0)
        mail.set_expirytime(static_cast<std::int64_t>(ServerStatus::Timestamp()) + EmptyMailSeconds);
}

// The box may hold several mails of one id.
Attachments AttachmentsOf(const EmailManager::Mails& mails, int mailId) {
    Attachments items;
    for (const auto& mail : mails)
        if (mail->id() == mailId) std::ranges::copy(NonNull(mail->itemlist()), std::back_inserter(items));
    return items;
}

// Two items are of one kind if g, d, p and l all match. The first of a kind is copied, so adding
// to the sum does not touch the mail's own item.
void AddTo(Attachments& sums, const CMailItem& item) {
    const auto sum = std::ranges::find_if(sums, [&](const auto& other) {
        return other->g() == item.g() && other->d() == item.d() && other->p() == item.p() && other->l() == item.l();
    });
    if (sum == sums.end())
        sums.push_back(std::make_shared<CMailItem>(item));
    else
        (*sum)->set_count((*sum)->count() + item.count());
}

void TakeAttachments(CMailInfo& mail, Attachments& sums) {
    for (const auto& item : NonNull(mail.itemlist())) AddTo(sums, *item);
    // This must come before MarkRead, which sets the expiry time only on a mail without
    // attachments.
    mail.clear_itemlist();
    MarkRead(mail);
}

// The genre alone decides for cards and weapons, while money is recognised by genre and detail
// together. Anything else, such as {14, 2}, has no limit.
EmailManager::Limit LimitOf(const CMailItem& item) {
    const std::pair kind{item.g(), item.d()};
    if (item.g() == ItemGenre::Card) return EmailManager::CardLimit;
    if (item.g() == ItemGenre::Weapon) return EmailManager::WeaponLimit;
    if (std::ranges::count(GoldTemplates, kind) > 0) return EmailManager::GoldLimit;
    if (std::ranges::count(DiamondTemplates, kind) > 0) return EmailManager::DiamondLimit;
    return EmailManager::NoLimit;
}
} // namespace

EmailManager& EmailManager::Instance() {
    static EmailManager instance;
    return instance;
}

std::shared_ptr<CMailInfo> EmailManager::Find(int mailId) const {
    const auto found = std::ranges::find(_maillist, mailId, &CMailInfo::id);
    return found == _maillist.end() ? nullptr : *found;
}

// Takes out the first mail with this id, the same one that Find returns, and ignores an unknown
// id.
void EmailManager::Remove(int mailId) {
    const auto found = std::ranges::find(_maillist, mailId, &CMailInfo::id);
    if (found != _maillist.end()) _maillist.erase(found);
}

void EmailManager::GetAllEmail(Mails& items) {
    // Reading the box backwards puts the latest mail in front, and the stable sort keeps that
    // order within a rank. The list shares its mail objects with the box.
    items.assign(Instance()._maillist.rbegin(), Instance()._maillist.rend());
    std::ranges::stable_sort(items, {}, DisplayRank);
}

int EmailManager::GetUnReadMailNum() {
    return static_cast<int>(std::ranges::count(Instance()._maillist, 0, &CMailInfo::readflag));
}

int EmailManager::CheckMailItemType(const MailIds& mailList, std::int64_t nCardMax, std::int64_t nWeaponMax,
                                    std::int64_t nGoldMax, std::int64_t nDiamondMax) {
    const auto& player = Player::me;
    // How much of each kind still fits. Without a player, the gold and diamond maximums count as
    // wholly free.
    std::map<Limit, std::int64_t> room = {{CardLimit, nCardMax - EquipManager::GetCardCount()},
                                          {WeaponLimit, nWeaponMax - EquipManager::GetWeaponCount()},
                                          {GoldLimit, nGoldMax - (player ? player->gold() : 0)},
                                          {DiamondLimit, nDiamondMax - (player ? player->diamond() : 0)}};

    for (const Engine::Value& entry : mailList) {
        for (const auto& item : AttachmentsOf(Instance()._maillist, IdOf(entry))) {
            const Limit limit = LimitOf(*item);
            if (limit == NoLimit) continue;

            // The room shrinks from mail to mail, so it is the sum that counts: with room for 5
            // cards, two mails of 3 leave 2 and then -1, which returns CardLimit. A rest of
            // exactly 0 still fits.
            room[limit] -= item->count();
            if (room[limit] < 0) return limit;
        }
    }
    return NoLimit;
}

void EmailManager::ClickGetMailItem(const MailIds& mailList, bool autoDel) {
    // An empty selection sends nothing, so no answer and no event follow.
    if (mailList.empty()) return;

    gsproto::GetMailItemsReq request;
    for (const Engine::Value& entry : mailList) request.add_mailidlist(IdOf(entry));
    request.set_autodel(autoDel);
    Net::Send(gsproto::CMD_GET_MAIL_ITEM_REQ, request);
}

void EmailManager::ClickSetMailRead(int mailId, bool autoDel) {
    if (mailId <= 0) return;

    gsproto::SetReadFlagReq request;
    request.add_mailidlist(mailId);
    request.set_autodel(autoDel);
    Net::Send(gsproto::CMD_SET_MAIL_READ_REQ, request);
}

void EmailManager::ClickDeleteMail(const MailIds& mailList) {
    if (mailList.empty()) return;

    gsproto::DelMailReq request;
    for (const Engine::Value& entry : mailList) request.add_mailidlist(IdOf(entry));
    Net::Send(gsproto::CMD_DEL_MAIL_REQ, request);
}

void EmailManager::LoadMailInfo(std::uint16_t code, const gsproto::GetMailListRsp& message) {
    if (ShowsError(code)) return;

    Mails& mails = Instance()._maillist;
    // A first page starts the box anew, even if an earlier list never reached its last page. A
    // list that fits in one message carries both flags, 1 + 2 = 3.
    if (message.flag() & FirstPageFlag) mails.clear();
    if (message.mail()) std::ranges::copy(NonNull(message.mail()->maillist()), std::back_inserter(mails));
    if (message.flag() & LastPageFlag) Raise(Loaded);
}

void EmailManager::AddMailInfo(std::uint16_t code, const gsproto::AddMailNtf& message) {
    // An answer without a mail changes nothing and raises no event.
    if (ShowsError(code) || !message.mail()) return;

    Instance()._maillist.push_back(message.mail());
    Raise(Added, message.mail()->itemlist_size() > 0);
}

void EmailManager::GetMailItem(std::uint16_t code, const gsproto::GetMailItemsRsp& message) {
    if (ShowsError(code)) return;

    // Collects over all mails of the answer, so the event carries one sum for each kind of item.
    Attachments taken;
    for (const int mailId : message.mailidlist()) {
        if (message.autodel() <= 0) {
            for (const auto& mail : Instance()._maillist)
                if (mail->id() == mailId) TakeAttachments(*mail, taken);
        } else if (const auto mail = Instance().Find(mailId)) {
            TakeAttachments(*mail, taken);
            // Find and Remove both go for the first match, so the mail that gave its attachments
            // is the one that leaves the box.
            Instance().Remove(mailId);
        }
    }
    Raise(Taken, taken);
}

void EmailManager::SetMailRead(std::uint16_t code, const gsproto::SetReadFlagRsp& message) {
    if (ShowsError(code)) return;

    // Ids that are not in the box are passed over, and the event is raised even if none was found.
    for (const int mailId : message.mailidlist()) {
        if (message.autodel() == 1)
            Instance().Remove(mailId);
        else if (const auto mail = Instance().Find(mailId))
            MarkRead(*mail);
    }
    Raise(Read);
}

void EmailManager::DelMail(std::uint16_t code, const gsproto::DelMailRsp& message) {
    if (ShowsError(code)) return;

    for (const int mailId : message.mailidlist()) Instance().Remove(mailId);
    Raise(Deleted);
}
} // namespace Game
