/*
 * Plays a story message row by row. LoadStoryMsg has to run first and groups the translated rows
 * by key. ShowStroyMsg starts at the first row of a key, and ShowMsg shows the next row with
 * content and schedules itself for the one after. When no row is left, or the key is unknown,
 * Close hides everything.
 */
#include "game/hud/notices/FightStoryMsg.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"
#include "game/config/settings/Localization.h"
#include "game/config/tables/CsvFile.h"
#include "game/hud/screen/HudTools.h"
#include "game/ui/widgets/materials/UIScanlineImage.h"

namespace Game {
using namespace Engine;
REGISTER(FightStoryMsg)

constexpr float MinReadingSeconds = 2.25f;
constexpr int ShortTextLength = 25; // characters that are read in that time
constexpr float SecondsPerCharacter = 0.04f;

void FightStoryMsg::LoadStoryMsg(const std::string& root) {
    content.clear();
    for (auto& message : CsvFile::Load<MsgInfo>(root + "StoryMsg.txt", /*header=*/2)) {
        if (message->Key.empty()) continue;

        if (!message->Content.empty()) message->Content = Localization::Get("_StoryMsg." + message->Content);
        content[message->Key].push_back(message);
    }
}

// A text of 25 characters or fewer gets 2.25 seconds, one of 50 gets 2.25 + 25 * 0.04 = 3.25.
float FightStoryMsg::ReadingTime(std::string_view text) {
    const int beyond = std::max(static_cast<int>(Text::Length(text)) - ShortTextLength, 0);
    return MinReadingSeconds + beyond * SecondsPerCharacter;
}

void FightStoryMsg::Created() {
    FightDialogue::Created();
    // ShowStroyMsg sets the key before anything is activated, so a story that is starting is not
    // hidden here.
    if (key.empty()) Object()->SetActive(false);
}

void FightStoryMsg::ShowStroyMsg(const std::string& k) {
    if (!content.contains(k)) Logger::Error("策划同学请注意，找不到Story Message: {0}", k);

    key = k;
    id = 0;
    ShowMsg();
}

void FightStoryMsg::ShowMsg() {
    const auto* rows = content.Find(key);
    while (rows && id < rows->size()) {
        // The id moves on even for a skipped row, so the next call from the timer continues behind
        // the row shown now.
        const MsgInfo& row = *(*rows)[id++];
        if (row.Content.empty()) continue;

        SetUIState(true);
        const std::string text = Text::Replace(Text::Replace(row.Content, "\\n", "\n"), "\\t", "\t");
        Say(text, row.Picture, /*isDisturbed=*/!row.Shake.empty());
        // Measured on the raw content, in which an escaped line break counts as two characters.
        Schedule(ReadingTime(row.Content), {this, &FightStoryMsg::ShowMsg});
        return;
    }
    Close();
}

void FightStoryMsg::Close() {
    HangUp();
    if (dianbo) dianbo->SetEnabled(false);
    SetUIState(false);
    Object()->SetActive(false);
}

void FightStoryMsg::SetUIState(bool bView) {
    for (const char* part : {"ImgHead", "Text"}) Hud::Show(Object()->Child(part), bView);
}
} // namespace Game
