#pragma once
#include "engine/reflect/Describe.h"
#include "engine/reflect/Value.h"
#include <cstdint>
#include <memory>
#include <vector>

namespace gsproto {
struct AddMailNtf;
struct CMailInfo;
struct DelMailRsp;
struct GetMailItemsRsp;
struct GetMailListRsp;
struct SetReadFlagRsp;
} // namespace gsproto

namespace Game {
// The player's mail. Only the game server's answers change it; each raises OnNotifyMailDataChange with a Change, or
// shows its error.
class EmailManager {
  public:
    using Mails = std::vector<std::shared_ptr<gsproto::CMailInfo>>;
    using MailIds = std::vector<Engine::Value>; // from scripts: numbers, or their texts

    enum Change {
        Loaded = 1,
        Added, // with: whether the mail has attachments
        Taken, // with: the attachments, summed by template
        Read,
        Deleted,
    };

    enum Limit { NoLimit, CardLimit, WeaponLimit, GoldLimit, DiamondLimit };

    static EmailManager& Instance();

    // Returns an empty list that a script can have filled.
    static Mails NewMailList() { return {}; }

    // Replaces the list's content: unread mails, then those with attachments, then the rest; in each the latest first.
    static void GetAllEmail(Mails& items);
    static int GetUnReadMailNum();

    static bool CheckUnReadMail() { return GetUnReadMailNum() > 0; }

    // Returns the first Limit that taking these mails' attachments would pass.
    static int CheckMailItemType(const MailIds& mailList, std::int64_t nCardMax, std::int64_t nWeaponMax,
                                 std::int64_t nGoldMax, std::int64_t nDiamondMax);

    // Requests. With `autoDel` the server deletes the mails afterwards.
    static void ClickGetMailItem(const MailIds& mailList, bool autoDel);
    static void ClickSetMailRead(int mailId, bool autoDel);
    static void ClickDeleteMail(const MailIds& mailList);

    // Handlers of messages.
    static void LoadMailInfo(std::uint16_t code, const gsproto::GetMailListRsp& message);
    static void AddMailInfo(std::uint16_t code, const gsproto::AddMailNtf& message);
    static void GetMailItem(std::uint16_t code, const gsproto::GetMailItemsRsp& message);
    static void SetMailRead(std::uint16_t code, const gsproto::SetReadFlagRsp& message);
    static void DelMail(std::uint16_t code, const gsproto::DelMailRsp& message);

    DESCRIBE_CLASS(EmailManager, ()) {
        MEMBERS(EmailManager, NewMailList, GetAllEmail, GetUnReadMailNum, CheckUnReadMail, CheckMailItemType,
                ClickGetMailItem, ClickSetMailRead, ClickDeleteMail, LoadMailInfo, AddMailInfo, GetMailItem,
                SetMailRead, DelMail)
        d.Property("Instance", &EmailManager::Instance);
    }

  private:
    std::shared_ptr<gsproto::CMailInfo> Find(int mailId) const;
    void Remove(int mailId);

    Mails _maillist; // in the order of arrival
};
} // namespace Game
