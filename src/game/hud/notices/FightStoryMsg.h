#pragma once
#include "engine/containers/OrderedMap.h"
#include "game/config/records/Texts.h"
#include "game/hud/notices/FightMsg.h"
#include <memory>

namespace Game {
// Plays the rows of a key of "StoryMsg.txt" one after another, each for as long as it takes to read.
class FightStoryMsg : public FightDialogue {
  public:
    using MsgInfo = FightStoryMsgMsgInfo;

    // By key, in the order of the file and in the player's language.
    static inline Engine::OrderedMap<std::string, std::vector<std::shared_ptr<MsgInfo>>> content;

    // Reads the table from the folder `root`.
    static void LoadStoryMsg(const std::string& root);

    // Returns the seconds for which a text shows.
    static float ReadingTime(std::string_view text);

    void ShowStroyMsg(const std::string& k);

    // Shows the next row that has a text, or closes after the last.
    void ShowMsg();
    void Close();

    void Delete() { CancelTimer(); }

    // Shows or hides the portrait and the text.
    void SetUIState(bool bView);

    void Created() override;

    DESCRIBE(FightStoryMsg, (FightDialogue), LoadStoryMsg, ShowStroyMsg, ShowMsg, Close, Delete, SetUIState)

  private:
    std::string key;
    std::size_t id = 0; // the next row
};
} // namespace Game
