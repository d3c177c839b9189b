#pragma once
#include "engine/math/Color32.h"
#include "engine/scene/SceneObject.h"
#include <array>
#include <memory>
#include <utility>
#include <vector>

namespace Engine {
class Sprite;
class UiText;
} // namespace Engine

namespace Game {
class PvpPlayerPanel;
class Voice;

// The screen of an online room, beside UI_Fight: the level's name and missions, a panel for each team-mate, chat and
// emojis, and the voice chat's buttons. Players are named by their room index, from 1.
class UI_FightPvp : public Engine::Component {
  public:
    using ObjectRef = Engine::Ref<Engine::SceneObject>;

    // The colours of the players, in room order.
    static constexpr std::array<Engine::Color32, 3> NameColors{{{0, 191, 0}, {191, 96, 3}, {191, 16, 152}}};

    static inline Engine::Ref<UI_FightPvp> Ins;

    // Returns a player's colour. They repeat in rooms of more than three.
    static Engine::Color32 NameColor(int index);

    // Fills the mission rows with the conditions of a level, and hides the rows that are left over.
    void InitMissions(int id, int diff);
    // Shows or hides the local player's marker. Once the time has been up, it stays hidden.
    void UpdateAutoFight(bool isAuto, bool timeUp);
    // Shows the score of the capture points.
    void OpenOccupyUI();
    // Marks the team-mate `look.first` unless `look.second` is 0.
    void UpdateLookStatus(std::pair<std::uint8_t, std::uint8_t> look);

    // Show a player's text for a few seconds, and her emoji. Unknown players and emojis are ignored.
    void GetMsg(int index, const std::string& msg);
    void GetEmoji(int index, int idx);
    // Hides all emojis on the current screen.
    static void ClearEmoji();

    void Created() override;
    void Started() override;
    void PhysicsStep() override;
    void Disabled() override;
    void Destroyed() override;

    Engine::Ref<Voice> voiceCom;

  private:
    static constexpr int MissionCount = 4;

    struct Mission {
        ObjectRef row;
        ObjectRef star;
        Engine::Ref<Engine::UiText> text;
    };

    // A place for one chat message.
    struct Msg {
        ObjectRef obj;
        Engine::Ref<Engine::UiText> msg;
        Engine::Ref<Engine::UiText> name;
        float dispearTime = 0; // game time
    };

    void BindMissions();
    void BindChat();
    void AddTeamMates();
    void AddQuickMessages();
    void AddEmojis();
    void ShowLevelName(int id, int diff);
    void JoinVoiceRoom();
    void BindVoiceSwitch(std::string_view path, void (Voice::*activate)(bool));
    void ToggleEmojiList();
    void SendMsg(const std::string& msg);
    void SendEmoji(int idx);
    Msg& TakeMessageSlot();
    PvpPlayerPanel* FindPanel(int index) const;

    Engine::Ref<Engine::UiText> levelName;
    std::array<Mission, MissionCount> missions;
    ObjectRef playerTpl;
    std::vector<std::shared_ptr<PvpPlayerPanel>> players;
    ObjectRef autoFight;
    ObjectRef topInfo;
    bool isTimeUp = false;

    ObjectRef msgPanel;
    std::array<Msg, 2> msgs;
    ObjectRef btnChat;
    ObjectRef chatPanel; // lists the quick messages
    ObjectRef messageTpl;
    std::vector<std::string> messageLst;
    ObjectRef emojiList;
    ObjectRef EmotionMask;
    ObjectRef SelfChatPop;
    std::vector<Engine::Ref<Engine::Sprite>> EmojiSpriteList;

    DESCRIBE_CLASS(UI_FightPvp, (Engine::Component)) {
        MEMBERS(UI_FightPvp, Ins, InitMissions, GetMsg, GetEmoji, ClearEmoji, UpdateAutoFight, OpenOccupyUI,
                UpdateLookStatus)
        d.Member("voiceCom", &UI_FightPvp::voiceCom, Engine::NotSaved);
    }
};
} // namespace Game
