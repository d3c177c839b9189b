/*
 * Rebuilds the static story message table from a text file, grouping the rows by key and replacing
 * each row's Content with its localized text.
 */
#include "ui/notices/FightStoryMsg.h"
#include "config/settings/Localization.h"
#include "config/tables/CsvFile.h"

namespace Game {
decltype(FightStoryMsg::messages) FightStoryMsg::messages;

void FightStoryMsg::LoadStoryMsg(const std::string& root) {
    // Without this, a second load would append every message to its key again.
    messages.clear();
    for (auto& message : CsvFile::Load<FightStoryMsgMsgInfo>(root + "StoryMsg.txt", 2)) {
        // Rows without a key are dropped before the localization lookup.
        if (message->Key.empty()) continue;
        // Content holds only the tail of a localization key: a row with "hello" is looked up as
        // "_StoryMsg.hello", and the result overwrites the row. Messages therefore keep the
        // language of the load until the next one.
        message->Content = Localization::Get("_StoryMsg." + message->Content);
        // Indexing creates the list on first use, so rows that share a key stay together in
        // loading order.
        messages[message->Key].push_back(message);
    }
}
} // namespace Game
