#pragma once
#include "engine/math/Curve.h"
#include "game/fight/cutscenes/ZvEvent.h"

// Events that steer other cut-scenes, the squads, the scripts and the level.

using CutScenePtr = Engine::Ref<Engine::CutScene>;

// Plays another cut-scene from a time on, for as long as the event lasts.
class ZvPlaySequencePartEvent : public ZvEvent {
  public:
    CutScenePtr sequence;
    float beginTime = 0;
    float endTime = 0.1f; // only kept

    void OnFire() override;
    void OnEnd() override;

  private:
    void Revert() override;

    float preRunningTime = 0;

    DESCRIBE(ZvPlaySequencePartEvent, (ZvEvent), sequence, beginTime, endTime)
};

class ZvSetPlaybackRateEvent : public ZvEvent {
  public:
    CutScenePtr sequence;
    float playbackRate = 1;

    void OnFire() override;

  private:
    void Revert() override;

    float prevPlaybackRate = 1;

    DESCRIBE(ZvSetPlaybackRateEvent, (ZvEvent), sequence, playbackRate)
};

// The rate over the seconds since the event fired. By default the scene slows down for a moment.
class ZvSetPlaybackRateCurveEvent : public ZvEvent {
  public:
    Engine::Curve rateCurve{{{0, 1}, {0.1f, 0.2f}, {2, 1}}};
    CutScenePtr sequence;

    void OnFire() override;
    void OnProcess(float sinceFire) override;
    void OnEnd() override;

  private:
    void SetRate(float rate) const;
    void Revert() override;

    float prevPlaybackRate = 1;

    DESCRIBE(ZvSetPlaybackRateCurveEvent, (ZvEvent), rateCurve, sequence)
};

// Hides the squads: the player's own, or online all of them.
class ZvPlayerVisible : public ZvEvent {
  public:
    bool hidePlayer = false;
    bool influencesGuide = false;
    bool hideWeapon = false;

    void OnFire() override;

    DESCRIBE(ZvPlayerVisible, (ZvEvent), hidePlayer, influencesGuide, hideWeapon)
};

// Calls "luaTable.luaFun" with two strings.
class ZvCallLuaFun : public ZvEvent {
  public:
    std::string luaTable;
    std::string luaFun;
    std::string param1;
    std::string param2;

    void OnFire() override;

    DESCRIBE(ZvCallLuaFun, (ZvEvent), luaTable, luaFun, param1, param2)
};

// Opens a window of the scripts. An argument "SequenceRunnintTime" becomes the cut-scene's time.
class ZvOpenUIEvent : public ZvEvent {
  public:
    static inline const std::string SequenceRunningTime = "SequenceRunnintTime";

    std::string ui;
    std::vector<std::string> args;
    bool isCloseInFinish = false;

    ZvOpenUIEvent() : ZvEvent(Reverts::AtBoth) {}

    void OnFire() override;

  private:
    void Revert() override;

    DESCRIBE(ZvOpenUIEvent, (ZvEvent), ui, args, isCloseInFinish)
};

// Sends an event to every state machine of the level.
class ZvStateMachineEventBroadcastAll : public ZvEvent {
  public:
    std::string eventName;

    void OnFire() override;

    DESCRIBE(ZvStateMachineEventBroadcastAll, (ZvEvent), eventName)
};

// These two are only authored, and do nothing.
class ZvPlayerGetoffVehicle : public ZvEvent {
  public:
    bool hidePlayer = false;
    bool hideWeapon = false;

    DESCRIBE(ZvPlayerGetoffVehicle, (ZvEvent), hidePlayer, hideWeapon)
};

class ZvGuideEvent : public ZvEvent {
  public:
    std::string guide;
    bool bOpenFighting = false;
    std::string ShowList;

    DESCRIBE(ZvGuideEvent, (ZvEvent), guide, bOpenFighting, ShowList)
};
