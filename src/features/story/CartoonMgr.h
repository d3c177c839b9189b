#pragma once
#include "core/events/GameEvent.h"
#include "engine/math/Vec.h"
#include "engine/scene/SceneObject.h"
#include "features/story/CartoonAutoPlay.h"
#include "features/story/stage/WorldState.h"
#include <array>

namespace Game {
class AudioPlayer;
class Live2DInterface;
class Pool;

namespace Cartoon {
class Cartoon;
}

// Plays comics, on the comic screen's object:
//
//     Game.CartoonMgr.Ins:Play({'school/intro'}, function(skips) … end)
//
// Each script becomes a document (script/Cartoon.h) and is kept for the next play. The documents run one after the
// other; the world, its sounds and its speed stand aside for that time (stage/WorldState.h).
class CartoonMgr : public Engine::Component {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;
    using Document = std::shared_ptr<Cartoon::Cartoon>;
    using Girl = std::shared_ptr<Live2DInterface>;
    using Names = std::vector<std::string>;
    using Done = Engine::Callback<void()>;

    // A line that the player has read.
    struct History {
        std::string msg;
        std::string name; // of the speaker
        std::string girlId;
        std::string voice;
        std::string choice; // the answer that followed
        DESCRIBE(History, (), msg, name, girlId, voice, choice)
    };

    using Histories = std::vector<History>;

    struct ChoiceInfo {
        std::string msg;
        std::string section; // empty goes on below
        DESCRIBE(ChoiceInfo, (), msg, section)
    };

    static inline Engine::Ref<CartoonMgr> Ins; // from its creation, and while it plays
    static inline Engine::OrderedMap<std::string, Document> cartoons;
    static inline CartoonConfig Config;
    static inline float LastTouchTime = 0; // real time
    static inline bool IsSkipMode = false;
    static inline bool IsAutoNextMode = false;    // the next play turns its pages by itself
    static inline bool IsSyncLoad = false;        // the next play loads its girls over several frames
    static inline bool AutoMode = false;          // pages turn after Config.AutoTouchTime
    static inline bool IgnoreGlobalMusic = false; // comics leave the game's music and sounds alone
    static inline std::string SpeakerName;
    static inline Engine::OrderedMap<std::string, int> cartoonTempConfig; // switches of this play

    // Plays comics (CartoonMgr.cpp). `pTalkEnd` gets the number of times that the player has skipped.
    void Play(const Names& talks, const Engine::Callback<void(int)>& pTalkEnd, const Done& pPreloadEnd, bool force);
    void End();
    void BeginSkipMode();
    void EndSkipMode();
    void GotoSecion(const std::string& name);

    Document GetCartoonNow() const { return cartoon; }

    int CurrStep() const;
    std::string GetCartoonName() const;          // "a-b"
    std::string GetCartoonNameForContro() const; // the folder of the first comic; chooses the girls' animators
    void Replay();                               // the comic that plays, from its start and with its scripts read anew

    static int SkipTimes() { return skipTimes; }

    static void SetSkipTimes(int value) { skipTimes = value; }

    static void CleanData();
    static bool IsPlaying();
    static int GetCartoonTempConfig(std::string_view key); // 0 when it isn't set

    const std::shared_ptr<CartoonAutoPlay>& cartoonAutoPlay() const { return _cartoonAutoPlay; }

    Engine::Callback<void(std::string)> FileChangeCall; // is told of a changed script in place of a replay

    // Choices and history (CartoonMgrChoices.cpp)
    void Choice(int idx);
    void SetChoice(int idx, const std::string& msg, const std::string& section);

    void ClearChoice() { choices.clear(); }

    void AddHistory(const History& info) { lstHistory.push_back(info); }

    void GetHistories(Histories& lst) const { lst = lstHistory; }

    static Histories NewHistories() { return {}; } // for scripts, to be filled

    // The screen (CartoonMgrScreen.cpp). Without a comic screen, nothing happens.
    void ShowAllUI(bool bShow);
    void ShowMenu(bool bShow);

    void SetInputIgnore() { inputIgnore = true; } // drops a tap of this frame

    void RevertCameraMask();
    void DisableCameraMask();
    bool TryGetAudio(const std::string& name, std::uint32_t& id) const;

    bool IsAutoLive2DVoice() const { return true; }

    void Speed2Step(int) {} // only for the scripts

    void Speed2StepComplete() {}

    static void SetApplyMatch(bool apply);
    static float GetMatchWidthOrHeight();
    static std::string GetName(const std::string& key);
    static void StopPlayVoice();
    static void OnUiClosed(const std::string& name, const std::string& arg);
    static void OnAnimationFinished(int id);
    static bool SpeedMode();
    static void SetSpeedMode(bool value);
    static bool ShowLog();
    static void SetShowLog(bool value);
    static bool HasSpeedMode();
    static void SetHasSpeedMode(bool value);
    static bool ShowMousePosition();
    static void SetShowMousePosition(bool value);

    static inline float SpeedModeValue = 5; // the game's speed in speed mode
    static inline bool CanSpeedMode = true;
    static inline bool OpenAutoLive2DVoice = false; // motions bring their own voices
    static inline std::uint32_t CurrVoice = 0;

    // Patting a girl's head (CartoonMgrTouchHead.cpp)
    static void OnLive2DTouchHead(const Girl& model);
    static void OnLive2DHeadTouched();
    static inline Girl currTouchHeadL2D;

    // Authored
    ObjectPtr pnlTitle, pnlMessage, pnlSkipBox, pnlSkip, pnlBlackboard, pnlWhiteboard, pnlChoices, pnlMenu, pnlHistory;
    ObjectPtr touchHead;
    ObjectPtr touchHeadGuide;
    ObjectPtr touchHeadRegion;

    ObjectPtr root;    // of everything that scripts load
    ObjectPtr tplText; // the parent of the texts
    Engine::Ref<Pool> textPool, imagePool, rawImagePool, particlePool, modelPool, emptyPool;
    Engine::Ref<AudioPlayer> musicPlayer;
    std::vector<ObjectPtr> btnChoice;
    CartoonChoose cartoonChoose;
    bool bHideAllUI = false;
    bool bGotoSectionWhenCloseUi = false;
    Engine::Vec2 orgChoiceSize;
    Engine::Vec2 orgChoicePlace;

    void Created() override;
    void Frame() override;
    void Destroyed() override;

  private:
    enum class Ending { ByItself, Replaced };

    void PlayList(const Names& talks, const Engine::Callback<void(int)>& pTalkEnd, const Done& pPreloadEnd, bool force);
    bool ReadAll(bool force);
    void Begin();
    void OnPreloaded(const Done& pPreloadEnd);
    void PlayDocument();
    void OnDocumentEnd();
    void Finish(Ending ending);
    static void ClearStage(const std::vector<Document>& shown, bool isExit);
    void GiveBack();
    void ResetPanels() const;
    void FreePools() const;

    void OnLanguageReload(const EventArguments&) { Replay(); }

    void RegisterModifyListenter();
    void OnScriptChanged(std::string path);
    void AllowPatting(const Girl& model);
    Engine::Ref<Pool> MakePool(const std::string& name, std::string_view path) const;

    std::shared_ptr<CartoonAutoPlay> _cartoonAutoPlay = std::make_shared<CartoonAutoPlay>();
    Document cartoon;
    std::vector<Document> playlist;
    Names playlistNames;
    std::size_t playlistIndex = 0;
    Engine::OrderedMap<int, ChoiceInfo> choices;
    Histories lstHistory; // oldest first
    Engine::Callback<void(int)> talkEndCall;
    bool inputIgnore = false;
    bool isWaitEnd = false;
    unsigned plays = 0; // counts them, so that late answers to an earlier one are dropped
    std::vector<std::pair<ObjectPtr, bool>> isHidePnl; // the panels that ShowAllUI hides, and whether each was shown
    WorldState world;

    static inline int skipTimes = 0;

    DESCRIBE_CLASS(CartoonMgr, (Engine::Component)); // in the source
};
} // namespace Game
