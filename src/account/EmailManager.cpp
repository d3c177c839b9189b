/*
 * Defines the handlers for mail messages: the list, new mails, taken items, read marks and
 * removal. Each body is a NOT_BUILT note alone, so neither the code nor the message is read and no
 * mail is kept here.
 */
#include "account/EmailManager.h"
#include "engine/NotBuilt.h"

namespace Game {
void EmailManager::LoadMailInfo(std::uint16_t, const gsproto::GetMailListRsp&) {
    NOT_BUILT("takes the list of mails over");
}

void EmailManager::AddMailInfo(std::uint16_t, const gsproto::AddMailNtf&) { NOT_BUILT("adds a new mail"); }

void EmailManager::GetMailItem(std::uint16_t, const gsproto::GetMailItemsRsp&) {
    NOT_BUILT("marks what was taken out of mails");
}

void EmailManager::SetMailRead(std::uint16_t, const gsproto::SetReadFlagRsp&) { NOT_BUILT("marks mails as read"); }

void EmailManager::DelMail(std::uint16_t, const gsproto::DelMailRsp&) { NOT_BUILT("removes mails"); }
} // namespace Game
