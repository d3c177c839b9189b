/*
 * Adds the extras of an online room to the fight. Created looks up the prefab's parts and hides
 * the patterns and pop-ups; Started then clones and fills them from FightConfig and the fight's
 * players, so both have to be ready by then. Each physics step refreshes the team-mates' panels
 * and clears expired messages. Chat goes out through SendMsg and SendEmoji, while GetMsg and
 * GetEmoji show what players said by their room index.
 */
#include "game/hud/modes/UI_FightPvp.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiText.h"
#include "game/config/records/Online.h"
#include "game/config/settings/Localization.h"
#include "game/fight/level/Fight.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/hud/modes/PvpPlayerPanel.h"
#include "game/hud/modes/Voice.h"
#include "game/hud/screen/HudTools.h"
#include "game/online/FightConfig.h"
#include "game/online/FightInterface.h"
#include "game/online/commands/ChatCommands.h"
#include "game/online/room/BaseRoom.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/status/PlayerStatus.h"
#include "game/utils/Utils.h"

namespace Game {
using namespace Engine;
using Hud::Part;
using Online::FightConfig, Online::MessageSendFightEmoji, Online::MessageSendFightMsg;
REGISTER(UI_FightPvp)

namespace {
constexpr float MessageSeconds = 3;

// For the difficulties from 1; the last one also marks every challenge.
constexpr std::array DiffColors{"<color=#FFFFFF>[{0}]</color>", "<color=#AAAAAA>[{0}]</color>",
                                "<color=#0096ff>[{0}]</color>", "<color=#952BDD>[{0}]</color>",
                                "<color=#F45EBD>[{0}]</color>"};

// The names of challenges are numbered from 11: a challenge of Diff 2 is looked up as
// Difficulty12, a normal level of Diff 2 as Difficulty2.
std::string DifficultyLabel(const Online::PvpLevelInfo& level) {
    constexpr int ChallengeTextOffset = 10;
    const int number = level.IsChallenge ? level.Diff + ChallengeTextOffset : level.Diff;
    const std::string name = Localization::Get(Text::Format("ui.UI_Level.Difficulty{0}", number));

    if (level.IsChallenge) return Text::Format(DiffColors.back(), name);
    // The range is checked before indexing because Diff - 1 would lie outside the array for 0 or
    // for 6. Such levels get plain brackets without a colour.
    const bool hasColor = level.Diff >= 1 && level.Diff <= std::ssize(DiffColors);
    return Text::Format(hasColor ? DiffColors[level.Diff - 1] : "[{0}]", name);
}

// Dsc is a localization key, not the text itself. The number of values varies with the condition,
// so they are passed as a list rather than as separate arguments.
std::string MissionText(const Online::PvpLevelCondition& condition) {
    const std::vector<std::string> values = condition.DscArg();
    return Text::FormatList(Localization::Get(condition.Dsc),
                            std::vector<Text::Argument>(values.begin(), values.end()));
}

// Switches the part off whatever its state on the prefab, so that patterns and pop-ups start
// hidden.
Ref<SceneObject> HiddenPart(const Ref<SceneObject>& root, std::string_view path) {
    const auto part = Part(root, path);
    part->SetActive(false);
    return part;
}

void Flip(const Ref<SceneObject>& marker) { marker->SetActive(!marker->IsSwitchedOn()); }
} // namespace

// Index 1 gives the first colour, 3 the last, and 4 the first again. The clamp sends 0 and below
// to the first colour; a negative number would turn into a huge one in the unsigned remainder.
Color32 UI_FightPvp::NameColor(int index) { return NameColors[std::max(index - 1, 0) % NameColors.size()]; }

// ---- Building

void UI_FightPvp::Created() {
    // The first screen keeps Ins while it lives. Destroyed compares before clearing, so a second
    // screen that closes doesn't take Ins away from the first.
    if (!Ins) Ins = this;

    BindMissions();
    BindChat();
    playerTpl = HiddenPart(Object(), "Panel/Player/Player");
    autoFight = HiddenPart(Object(), "Panel/Auto");
    topInfo = HiddenPart(Object(), "Panel/TopInfo");
    voiceCom = Object()->Add<Voice>();
}

void UI_FightPvp::BindMissions() {
    const auto target = Part(Object(), "Panel/Target");
    levelName = Part<UiText>(target, "TxtName");
    // The prefab counts rows and stars from 1 and the array from 0: missions[0] is List1 with
    // Star1.
    for (int i = 0; i < MissionCount; ++i) {
        const auto row = Part(target, Text::Format("MissionMask/Mission/List{0}", i + 1));
        missions[i] = {row, Part(target, Text::Format("BtnStar/Star{0}", i + 1)), Part<UiText>(row, "Text")};
    }
}

void UI_FightPvp::BindChat() {
    btnChat = Part(Object(), "Panel/BtnChat");
    btnChat->SetActive(true);
    chatPanel = HiddenPart(Object(), "Panel/ChatList");
    messageTpl = HiddenPart(chatPanel, "Grid/Text");
    emojiList = HiddenPart(Object(), "Panel/EmotionList");
    EmotionMask = HiddenPart(emojiList, "mask");
    SelfChatPop = HiddenPart(Object(), "Panel/ChatPop");

    msgPanel = Part(Object(), "Panel/Message");
    // The children are bound once, in prefab order. GetMsg reorders them later, so msgs[i] is not
    // child i for long and has to keep its own references.
    for (int i = 0; i < std::ssize(msgs); ++i) {
        const auto slot = msgPanel->Child(i);
        msgs[i] = {slot, Part<UiText>(slot, "Text"), Part<UiText>(slot, "TxtName")};
        slot->SetActive(false);
    }

    // The number of quick messages is itself a localized text. If it can't be read as a number,
    // the list stays empty. The keys are padded to two digits, as in pvpMessage.message01.
    const int count = Text::Try<int>(Localization::Get("pvpMessage.Count")).value_or(0);
    for (int i = 1; i <= count; ++i)
        messageLst.push_back(Localization::Get(Text::Format("pvpMessage.message{0:00}", i)));
}

void UI_FightPvp::Started() {
    const auto [level, difficulty] = Online::LevelKey::Of(FightConfig::MapId);

    AddTeamMates();
    AddQuickMessages();
    AddEmojis();
    ShowLevelName(level, difficulty);
    JoinVoiceRoom();
    InitMissions(level, difficulty);
}

void UI_FightPvp::AddTeamMates() {
    // Hiding the pattern's parent removes the whole list. No panels are made, so FindPanel returns
    // null for everyone in a team fight.
    if (FightConfig::isTeamFight()) {
        playerTpl->Parent()->SetActive(false);
        return;
    }

    const auto local = Fight::GetLocalPlayer();
    for (const auto& player : Fight::Players()) {
        // Without a local player there is no team to compare with, and everybody is skipped.
        if (!local || player == local || player->teamId != local->teamId) continue;
        // The pattern stays in the list as a hidden child, with the clones beside it.
        const auto panel = Utils::Clone(playerTpl, playerTpl->Parent(), /*active=*/true);
        players.push_back(std::make_shared<PvpPlayerPanel>(panel, player));
    }
}

void UI_FightPvp::AddQuickMessages() {
    for (const std::string& text : messageLst) {
        const auto entry = Utils::Clone(messageTpl, messageTpl->Parent(), /*active=*/true);
        // The chat list is still hidden at this point, so the search has to include inactive
        // objects. The click handler below holds its own copy of the text.
        entry->Below<UiText>(Include::Inactive)->SetText(text);
        entry->Below<Button>(Include::Inactive)->OnClick().Add(this, [this, text] { SendMsg(text); });
    }
}

void UI_FightPvp::AddEmojis() {
    for (int idx = 0; idx < MessageSendFightEmoji::EmojiCount; ++idx) {
        // Emojis are sent by an index from 0 but named from 1: em01 sends 0 and em10 sends 9. The
        // sprites are collected in the same order, so GetEmoji can use the received index
        // directly.
        const auto button = Part<Button>(emojiList, Text::Format("ListBg/List/em{0:00}", idx + 1));
        button->OnClick().Add(this, [this, idx] { SendEmoji(idx); });
        EmojiSpriteList.push_back(Part<Image>(button->Object(), "icon")->Sprite());
    }

    const auto chatButton = btnChat->Get<Button>();
    chatButton->OnClick().Add(this, &UI_FightPvp::ToggleEmojiList);
    // A tap on the mask counts as a tap on the chat button, which closes the open list.
    Part<Button>(emojiList, "mask")->ShareClicks(chatButton);
}

void UI_FightPvp::ShowLevelName(int id, int diff) {
    if (const auto level = FightConfig::GetPvpLevelInfoById(id, diff))
        levelName->SetText(Localization::Get("ui." + level->Name) + " " + DifficultyLabel(*level));
}

void UI_FightPvp::InitMissions(int id, int diff) {
    const auto conditions = FightConfig::GetPvpLevelConditionsById(id, diff);
    // Runs over the rows, not the conditions, so conditions beyond MissionCount are left out.
    for (std::size_t i = 0; i < missions.size(); ++i) {
        const bool isUsed = i < conditions.size();
        missions[i].text->SetText(isUsed ? MissionText(*conditions[i]) : "");
        if (isUsed) continue;

        missions[i].row->SetActive(false);
        missions[i].star->SetActive(false);
    }
}

// ---- The voice chat

void UI_FightPvp::JoinVoiceRoom() {
    // Disabled leaves the room by the same id, written the same way.
    voiceCom->JoinRoom(std::to_string(FightConfig::RoomId));
    BindVoiceSwitch("Panel/BtnVoice", &Voice::ActiveMic);
    BindVoiceSwitch("Panel/BtnSpeaker", &Voice::ActiveSpeaker);
}

// Makes a switch that starts off, with "Img" as its on marker and "Disable" as its off marker. One
// is hidden and the other shown here, so flipping both on each click keeps them opposite.
void UI_FightPvp::BindVoiceSwitch(std::string_view path, void (Voice::*activate)(bool)) {
    const auto button = Part<Button>(Object(), path);
    const auto on = HiddenPart(button->Object(), "Img");
    const auto off = Part(button->Object(), "Disable");
    off->SetActive(true);

    // The off marker is the switch's state: if it is showing, the click turns the function on. It
    // has to be read before the flips, or the wrong value would be passed.
    button->OnClick().Add(this, [=, this] {
        (*voiceCom.*activate)(off->IsSwitchedOn());
        Flip(on);
        Flip(off);
    });
}

void UI_FightPvp::Disabled() {
    if (voiceCom) voiceCom->ExitRoom(std::to_string(FightConfig::RoomId));
}

void UI_FightPvp::Destroyed() {
    if (Ins == this) Ins = nullptr;
}

// ---- The fight

void UI_FightPvp::PhysicsStep() {
    for (const auto& panel : players) panel->Refresh();
    // A hidden slot counts as free for TakeMessageSlot. Slots that were not used yet have time 0
    // and just stay hidden.
    for (const Msg& slot : msgs)
        if (slot.dispearTime < Time::Now()) slot.obj->SetActive(false);

    const auto local = Fight::GetLocalPlayer();
    const bool isAuto = local && local->playerStatus->PlayerAutoController().open && local->team->AliveGirlCount > 0;
    UpdateAutoFight(isAuto, /*timeUp=*/false);
}

// The flag is only ever set here, so the call from PhysicsStep, which passes false for timeUp,
// can't bring the marker back.
void UI_FightPvp::UpdateAutoFight(bool isAuto, bool timeUp) {
    isTimeUp = isTimeUp || timeUp;
    autoFight->SetActive(isAuto && !isTimeUp);
}

void UI_FightPvp::OpenOccupyUI() { topInfo->SetActive(true); }

void UI_FightPvp::UpdateLookStatus(std::pair<std::uint8_t, std::uint8_t> look) {
    if (const PvpPlayerPanel* panel = FindPanel(look.first)) panel->Select->SetActive(look.second != 0);
}

// Only team-mates have panels. The local player's index, a rival's or an unknown one gives null,
// which callers have to check.
PvpPlayerPanel* UI_FightPvp::FindPanel(int index) const {
    for (const auto& panel : players)
        if (panel->player->index == index) return panel.get();
    return nullptr;
}

// ---- Chat

void UI_FightPvp::ToggleEmojiList() {
    // The mask lies inside the list but has its own switch. Both start hidden and change together,
    // here and in SendEmoji, so they stay in step.
    Flip(emojiList);
    Flip(EmotionMask);
}

// Only sends and closes the list; a message appears on this screen through GetMsg.
void UI_FightPvp::SendMsg(const std::string& msg) {
    MessageSendFightMsg::SendToServer(msg);
    chatPanel->SetActive(false);
}

void UI_FightPvp::SendEmoji(int idx) {
    MessageSendFightEmoji::SendToServer(idx);
    emojiList->SetActive(false);
    EmotionMask->SetActive(false);
}

void UI_FightPvp::GetMsg(int index, const std::string& msg) {
    const auto sender = Fight::Ins->room ? Fight::Ins->room->FindPlayerByIndex(index) : nullptr;
    // Leaves before a slot is taken, so a message from an unknown player doesn't push out one that
    // is showing.
    if (!sender) return;

    Msg& slot = TakeMessageSlot();
    Hud::ShowPlayerText(*slot.msg, msg, MessageSendFightMsg::MaxCharacters);
    Hud::ShowPlayerText(*slot.name, sender->Name, Hud::MaxNameCharacters);
    slot.name->SetColor(NameColor(index));
    slot.dispearTime = Time::Now() + MessageSeconds;
    slot.obj->SetActive(true);
    // The newest message becomes the last child. TakeMessageSlot reads the age of messages from
    // this order.
    slot.obj->SetIndex(msgPanel->ChildCount() - 1);
}

// Returns a free slot, or else the one with the oldest message.
UI_FightPvp::Msg& UI_FightPvp::TakeMessageSlot() {
    for (Msg& slot : msgs)
        if (!slot.obj->IsSwitchedOn()) return slot;
    // With "a" and "b" showing, "a" has the lower child index and is overwritten; GetMsg then
    // moves its slot behind "b".
    return *std::ranges::min_element(msgs, {}, [](const Msg& slot) { return slot.obj->Index(); });
}

void UI_FightPvp::GetEmoji(int index, int idx) {
    if (idx < 0 || idx >= std::ssize(EmojiSpriteList)) return;

    // The local player has no panel in the list, so her emoji goes to a bubble of its own.
    if (index == Fight::Ins->LocalPlayerIndex) {
        SelfChatPop->SetActive(false); // restarts the bubble's animation
        SelfChatPop->SetActive(true);
        Part<Image>(SelfChatPop, "Emoji")->SetSprite(EmojiSpriteList[idx]);
    } else if (PvpPlayerPanel* panel = FindPanel(index)) {
        panel->ShowEmoji(EmojiSpriteList[idx]);
    }
}

void UI_FightPvp::ClearEmoji() {
    if (!Ins) return;

    for (const auto& panel : Ins->players) panel->ChatPop->SetActive(false);
    Ins->SelfChatPop->SetActive(false);
}
} // namespace Game
