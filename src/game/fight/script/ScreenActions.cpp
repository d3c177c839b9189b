// The level actions that put something in front of the player.
#include "core/Lua.h"
#include "core/events/GameEvent.h"
#include "engine/machine/StateMachine.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "game/account/Player.h"
#include "game/audio/Audio.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/skills/NpcDataMgr.h"
#include "game/config/records/Units.h"
#include "game/config/settings/Localization.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/script/Game_Base.h"
#include "game/hud/modes/UI_MonsterDetailNew.h"
#include "game/hud/notices/FightPop.h"
#include "game/hud/notices/UI_FightChoices.h"
#include "game/hud/screen/UIFightInterface.h"
#include "game/hud/screen/UI_FightProxy.h"
#include "game/net/Connection.h"
#include "game/ui/widgets/bars/UI_CustomTextureButton.h"

using namespace Engine;
using namespace Game;

namespace {
// Has the scripts open a window, and returns its component; null if they don't.
template <class Window>
Ref<Window> OpenWindow(const char* name) {
    Game::Lua::Call("UI.Open", name);
    const auto object = Game::Lua::Call<Ref<SceneObject>>("UI.GetWindowGameObject", name);
    return object ? object->Get<Window>() : nullptr;
}

void CloseWindow(const char* name) { Game::Lua::Call("UI.Close", name); }
} // namespace

DEFINE_ENUM(emMsgPositon, int, screenUp, screenBellow, NpcTitle, NpcTitleImage, Point)

// Shows a text on the screen's message line, over units, or over a point.
class Game_ShowMessage final : public Game_InstantAction {
  public:
    emMsgPositon position = emMsgPositon::screenBellow; // screenUp and NpcTitleImage show nothing
    std::string msgId;                                  // a row of GirlMsg.txt for the line, else a text key
    int time = 0;                                       // seconds
    bool IsPlayer = false;                              // over the leader, not over the batch
    std::string BatchId;
    float heighOffset = 0; // metres above a unit's head
    ObjectParameter point;
    int ShowNPCCount = 0; // not read

    DESCRIBE(Game_ShowMessage, (Game_InstantAction), position, heighOffset, BatchId, IsPlayer, point, time, msgId,
             ShowNPCCount)

  private:
    void Run() override {
        if (position == emMsgPositon::screenBellow) {
            UI_FightProxy::ShowMsg(msgId, static_cast<float>(time));
        } else if (position == emMsgPositon::Point) {
            if (point.Get()) PopUp(point.Get(), 0);
        } else if (position == emMsgPositon::NpcTitle && IsPlayer) {
            if (const auto leader = playerController()) PopUp(leader->Object(), heighOffset + leader->CollideHeigh);
        } else if (position == emMsgPositon::NpcTitle) {
            for (const auto& monster : LivingMonsters(BatchId))
                PopUp(monster->Object(), heighOffset + monster->CollideHeigh);
        }
    }

    void PopUp(const Ref<SceneObject>& object, float height) const {
        FightPop::ShowPopInfo(object, Localization::Get(msgId), height, static_cast<float>(time));
    }
};

// Announces a wave with a banner.
class Game_ShowWave final : public Game_InstantAction {
  public:
    int wave = 1;
    int MaxWave = 1;
    float time = 2; // seconds

    DESCRIBE(Game_ShowWave, (Game_InstantAction), wave, MaxWave, time)

  private:
    void Run() override {
        if (!UI_FightProxy::IsServer()) UIFightInterface::ShowWave(wave, MaxWave, time);
    }
};

// Points the level's guide at one or two targets. A batch's first living monster goes before the object.
class Game_ShowTipsStart final : public Game_InstantAction {
  public:
    std::string EnemyId;
    std::string EnemyId2;
    ObjectParameter NeedShowTarget;
    ObjectParameter NeedShowTarget2;

    DESCRIBE(Game_ShowTipsStart, (Game_InstantAction), EnemyId, EnemyId2, NeedShowTarget, NeedShowTarget2)

  private:
    static Ref<SceneObject> Target(const std::string& batchId, const ObjectParameter& otherwise) {
        const Monsters batch = batchId.empty() ? Monsters() : LivingMonsters(batchId);
        return batch.empty() ? otherwise.Get() : batch[0]->Object();
    }

    void Run() override {
        const auto first = Target(EnemyId, NeedShowTarget);
        if (!first) return;

        EventArguments targets{first};
        if (const auto second = Target(EnemyId2, NeedShowTarget2)) targets.emplace_back(second);
        GlobalEvent::dispatch(eEventName::OnShowFbGuideIcon, targets);
    }
};

// Shows the fight screen's warning for some seconds, with a sound.
class Game_WarningUi final : public Game_Base {
  public:
    float ShowTime = 3;
    int SoundPath = 9; // a sound id; 0 or less is none
    bool IsStopSoundOnExit = false;
    ObjectParameter soundTarget;

    void OnEnter() override {
        if (CheckOnlineLevel()) return;
        Game_Base::OnEnter();
        delTime = 0;
        isShown = true;

        UI_FightProxy::WarnStart();
        const auto target = soundTarget.Get();
        if (SoundPath > 0) soundId = Audio::PlaySound(SoundPath, target && target->IsActive() ? target : nullptr);
        UI_FightProxy::Warning();
    }

    void OnUpdate() override {
        delTime += Time::Delta();
        if (delTime >= ShowTime) FinishAction();
    }

    void FinishAction() override {
        Game_Base::FinishAction();
        OnExit();
    }

    void OnExit() override {
        if (!std::exchange(isShown, false)) return;
        UI_FightProxy::WarnStop();
        if (IsStopSoundOnExit && Audio::IsPlaying(soundId)) Audio::StopSound(soundId);
    }

    DESCRIBE(Game_WarningUi, (Game_Base), ShowTime, SoundPath, IsStopSoundOnExit, soundTarget)

  private:
    bool isShown = false;
    float delTime = 0; // seconds shown
    Audio::PlayingId soundId = 0;
};

// Shows a button over an object. When it is pressed, the leader works on the object for a while, and `sendEvent` is
// sent; that goes on even when the state is left meanwhile.
class Game_CustomGuiButton final : public Game_Base {
  public:
    MachineEvent sendEvent;
    ObjectParameter go;
    Bindable<Vec2> ScreenOffset;
    float AnimationTime = 1; // seconds

    void OnEnter() override {
        Game_Base::OnEnter();
        bBottenDown = false;
        Open();
    }

    // The button is gone while the leader is dead.
    void OnUpdate() override {
        const auto leader = playerController();
        if (leader && leader->IsDead())
            Interrupt();
        else if (!custom)
            Open();
    }

    void OnExit() override {
        if (!bBottenDown) Close();
    }

    DESCRIBE(Game_CustomGuiButton, (Game_Base), sendEvent, ScreenOffset, go, AnimationTime)

  private:
    static constexpr const char* Window = "UI_CustomTextureButton";

    void Open() {
        custom = OpenWindow<UI_CustomTextureButton>(Window);
        if (!custom) {
            Complete();
            return;
        }
        custom->onComplete.Add(this, &Game_CustomGuiButton::Complete);
        custom->onClickEvent.Add(this, &Game_CustomGuiButton::Press);
        custom->SetGameObject(go.Get(), ScreenOffset.Get());
    }

    void Close() {
        const auto button = std::exchange(custom, nullptr);
        if (!button) return;
        button->onComplete.Remove(this, &Game_CustomGuiButton::Complete);
        button->onClickEvent.Remove(this, &Game_CustomGuiButton::Press);
        CloseWindow(Window);
    }

    bool Press() {
        const auto leader = playerController();
        if (bBottenDown || (leader && !leader->NotifyPlayQTEStart())) return false;
        player = leader;
        bBottenDown = true;

        for (const auto& action : State()->Actions()) {
            if (action.Get() == this || !action->IsEnabled()) continue;
            action->SetEnabled(false);
            silenced.push_back(action);
        }

        if (AnimationTime > 0)
            custom->SetTime(AnimationTime);
        else
            Complete();
        return true;
    }

    void Interrupt() {
        bBottenDown = false;
        if (const auto worker = std::exchange(player, nullptr)) worker->NotifyPlayQTEEnd();
        for (const auto& action : std::exchange(silenced, {})) action->SetEnabled(true);
        Close();
    }

    bool Complete() {
        Interrupt();
        FinishAction();
        Send(sendEvent);
        return true;
    }

    Ref<UI_CustomTextureButton> custom;
    Ref<SchoolPlayerController> player; // who works on the object
    bool bBottenDown = false;
    std::vector<Ref<Action>> silenced; // the state's other actions, while she works
};

// Asks a question; answer i sends event i.
class Game_FightChoices final : public Game_Base {
  public:
    std::string title; // a text key
    std::string iconPath;
    std::vector<MachineEvent> events;
    std::vector<Bindable<std::string>> textKeys;

    void OnEnter() override {
        if (events.empty()) return;

        std::vector<std::string> texts;
        std::vector<Callback<void()>> answers;
        for (std::size_t i = 0; i < std::min(events.size(), textKeys.size()); ++i) {
            texts.push_back(textKeys[i].Get());
            answers.emplace_back(this, [this, i] {
                isAsking = false;
                FinishAction();
                Send(events[i]);
            });
        }
        isAsking = true;
        Game::Lua::Call("UI.Open", Window);
        UI_FightChoices::ShowChoices(texts, answers, title, iconPath);
    }

    // The level goes on without an answer.
    void OnExit() override {
        if (std::exchange(isAsking, false)) CloseWindow(Window);
    }

    DESCRIBE(Game_FightChoices, (Game_Base), title, iconPath, events, textKeys)

  private:
    static constexpr const char* Window = "UI_FightChoices";

    bool isAsking = false;
};

// Shows a monster's card the first time that the player meets it, and pauses the level meanwhile. Sends `no` if the
// player knows the monster, and otherwise `yes` when the card is closed.
class Game_OpenMonsterDetail final : public Game_Base {
  public:
    int ID = 0;
    bool isCheck = false; // only sends the event
    std::string MonsterTag;
    float HightOffset = 0;
    Vec2 planeOffset;
    MachineEvent yes;
    MachineEvent no;
    bool bHideFightUI = false; // not read
    bool bShowFightUI = false; // not read

    void OnEnter() override {
        Game_Base::OnEnter();
        const auto guide = NpcDataMgr::Loaded().GetMonsterFieldGuideInfo(ID);
        const int taskId = guide && guide->TaskId >= 1 ? guide->TaskId : ID;
        const bool isSeen = Player::me && Player::me->GetTask(SeenTaskGroup, taskId) > 0;
        if (isSeen || isCheck) {
            Answer(isSeen ? no : yes);
            return;
        }

        const bool isConnected = UNet::Connection::ins && UNet::Connection::ins->IsConnected();
        if (Player::me && isConnected) Player::me->SetTask(SeenTaskGroup, taskId, 1);
        const auto card = guide ? OpenWindow<UI_MonsterDetailNew>(Window) : nullptr;
        if (!card) {
            Answer(yes);
            return;
        }
        isShown = true;
        GameMode::SetPause(true);
        card->SetMsg(ID, MonsterTag, HightOffset, planeOffset, {this, [this] {
                                                                    if (isShown) Answer(yes);
                                                                }});
    }

    void OnExit() override {
        if (!std::exchange(isShown, false)) return;
        GameMode::SetPause(false);
        CloseWindow(Window);
    }

    void FinishAction() override {
        Game_Base::FinishAction();
        GameMode::SetPause(false);
    }

    DESCRIBE(Game_OpenMonsterDetail, (Game_Base), ID, isCheck, MonsterTag, HightOffset, planeOffset, yes, no,
             bHideFightUI, bShowFightUI)

  private:
    static constexpr int SeenTaskGroup = 12;
    static constexpr const char* Window = "UI_MonsterDetailNew";

    void Answer(const MachineEvent& event) {
        isShown = false;
        FinishAction();
        Send(event);
    }

    bool isShown = false;
};

REGISTER(Game_ShowMessage, Game_ShowWave, Game_ShowTipsStart, Game_WarningUi, Game_CustomGuiButton, Game_FightChoices,
         Game_OpenMonsterDetail)
