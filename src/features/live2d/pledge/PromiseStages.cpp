/*
 * Plays lists of timed steps for a pledge: those for a stage that is entered or completed, and
 * stories told again. The public methods that start a list check their index, store a callback if
 * they take one, and hand the list to Play; it starts Run, which awaits RunUnit step by step and
 * then calls End. listNumber tells the lists apart, so a new list, or disabling the component,
 * makes the running one stop without reaching End. Meanwhile the shared PromiseTasks::isAllowClick
 * is false, which blocks taps on the tasks.
 */
#include "features/live2d/pledge/PromiseStages.h"
#include "core/Lua.h"
#include "engine/animation/Animator.h"
#include "engine/reflect/Register.h"
#include "engine/render/ParticleSystem.h"
#include "engine/tween/Tween.h"
#include "engine/ui/Image.h"
#include "features/live2d/model/Comics.h"
#include "features/live2d/pledge/PromiseCamera.h"
#include "game/audio/Audio.h"
#include "game/ui/animation/UIMultipleAnimation.h"
#include "game/ui/widgets/Panels.h"
#include <algorithm>

namespace VantroEditor::UI {
using namespace Engine;
using Game::Lua;
using Game::PromiseTargetControl;

template <class Reader>
void PromiseTranslateControl::DescribeMembers(Reader& d) {
    using Self = PromiseTranslateControl;
    MEMBERS(Self, Stages, plots, stageIndexNow, isPlaying, promiseTargetControl, PlayNormalStage, PlaySpecialStage,
            ClickPlaySpecialStage, StartPlayOneStagePlot, FinishThisStage, IsPlaying)
}

REGISTER(PromiseUnit, PromiseStage, PromisePlot, PromiseTranslateControl)

static void CallTargets(const auto&... arguments) { Lua::Call("UI.Call", "UI_PromiseTarget", arguments...); }

void PromiseTranslateControl::Created() { promiseTargetControl = Object()->Get<PromiseTargetControl>(); }

// A screen that closes in the middle of a list ends it.
void PromiseTranslateControl::Disabled() {
    // The new number keeps the running list from reaching End, so what End would reset is reset
    // here. The stored callbacks are dropped without being called.
    ++listNumber;
    isPlaying = false;
    specialCallBack = plotCallBack = {};
    Game::PromiseTasks::isAllowClick = true;
}

// The lists

void PromiseTranslateControl::PlayNormalStage(int stageIndex) {
    // The index counts from 0 while PromiseTargetControl counts stages from 1, so its stage 3
    // arrives as 2. A wrong index returns before anything changes, and a list already playing goes
    // on.
    if (stageIndex < 0 || stageIndex >= std::ssize(Stages)) {
        Log::Warning("错误：播放某个阶段的日常切换 下标错误！");
        return;
    }
    CallTargets("ShowPlot", false);
    Play(stageIndex, Stages[std::size_t(stageIndex)].normalUnits);
}

void PromiseTranslateControl::PlaySpecialStage(int stageIndex, const Action& callback) {
    if (stageIndex < 0 || stageIndex >= std::ssize(Stages)) {
        Log::Warning("错误：播放某个阶段的完成切换 下标错误！");
        return;
    }
    Lua::Call("GirlPromise.SetBack", false);
    CallTargets("ShowPlot", false);
    CallTargets("ShowProgress", false);
    // Stored before Play, since End takes it from here and an empty list reaches End without
    // waiting.
    specialCallBack = callback;
    if (promiseTargetControl) promiseTargetControl->HideMarkers();
    Play(stageIndex, Stages[std::size_t(stageIndex)].specialUnits);
}

void PromiseTranslateControl::StartPlayOneStagePlot(int stageIndex, const Action& callback) {
    if (stageIndex < 0 || stageIndex >= std::ssize(plots)) {
        Log::Error("错误：播放回顾剧情 下标错误:" + std::to_string(stageIndex));
        return;
    }
    plotCallBack = callback;
    if (promiseTargetControl) promiseTargetControl->HideMarkers();
    Play(stageIndex, plots[std::size_t(stageIndex)].plotUnits);
}

void PromiseTranslateControl::FinishThisStage() {
    Lua::Call("GirlPromise.CallPromiseStepUpGirl", PromiseTargetControl::girlID);
}

void PromiseTranslateControl::Play(int stageIndex, const std::vector<PromiseUnit>& units) {
    stageIndexNow = stageIndex;
    isPlaying = true;
    Game::PromiseTasks::isAllowClick = false;
    // Run has its own copy of the steps, so its loop stays valid across waits even if Stages or
    // plots change. With listNumber at 3 the new list gets 4, and the older one, still holding 3,
    // leaves after its current step.
    Start(Run(units, ++listNumber));
}

Routine PromiseTranslateControl::Run(std::vector<PromiseUnit> units, int number) {
    for (const PromiseUnit& unit : units) {
        co_await RunUnit(unit, number);
        if (number != listNumber) co_return;
    }
    End();
}

// The callbacks may start another list.
void PromiseTranslateControl::End() {
    isPlaying = false;
    Game::PromiseTasks::isAllowClick = true;
    if (!Game::Comics::IsAutoPlaying()) Lua::Call("GirlPromise.SetBack", true);
    CallTargets("UpdatePlotShow");
    CallTargets("ShowProgress", true);
    // Both callbacks are moved out before the first one runs, so one that starts a new list can
    // store its own without having it cleared or called here.
    for (const Action& callback : {std::exchange(specialCallBack, {}), std::exchange(plotCallBack, {})})
        if (callback) callback();
}

// The steps

Routine PromiseTranslateControl::Fade(float from, float to, float seconds) {
    const auto mask = promiseTargetControl ? promiseTargetControl->GetWhiteMask() : nullptr;
    // The mask is inactive between fades, so the search has to include inactive objects.
    const auto image = mask ? mask->Below<Image>(Include::Inactive) : nullptr;
    if (image) {
        Game::Panels::Show(mask, true);
        const auto show = [image](float alpha) { Game::Panels::SetAlpha(*image, alpha); };
        show(from);
        Tween::Run(from, to, seconds, Callback<void(float)>(image, show)).For(image);
    }
    // Waits even without an image, so the list keeps its timing.
    co_await Seconds(seconds);
    Game::Panels::Show(mask, false);
}

Routine PromiseTranslateControl::RunUnit(PromiseUnit unit, int number) {
    constexpr int whiteSound = 115;
    // A script's answer, which may also come late or twice.
    const auto answered = std::make_shared<bool>(false);
    // The flag is shared, so an answer that comes after this routine has ended still writes to
    // living memory, and a second one changes nothing.
    const Action done(this, [answered] { *answered = true; });
    // The number is part of the test because an answer may never come, and a replaced list would
    // then wait here for good.
    const auto isOver = [this, answered, number] { return *answered || number != listNumber; };
    const Seconds time(unit.playTime);

    switch (unit.translateType) {
    case TranslateType::Animator:
        co_await Seconds(0.01f);
        if (unit.animator) unit.animator->SetBool("Play", true);
        co_await time;
        if (unit.animator) unit.animator->SetBool("Play", false);
        break;
    case TranslateType::UIAnimation:
        if (unit.uIMultipleAnimation) unit.uIMultipleAnimation->RestartGroup(0, false);
        co_await time;
        break;
    case TranslateType::Effect:
        if (unit.effect) unit.effect->Play();
        co_await time;
        if (unit.effect) unit.effect->Stop();
        break;
    case TranslateType::SetActive:
        Game::Panels::Show(unit.activeObj, unit.parameter == "1");
        if (unit.playTime != 0) co_await time;
        break;
    case TranslateType::Plot:
        Lua::Call("GirlPromise.PlayPlot",
                  Text::Replace(unit.plot, "?", Game::PromiseNumber(PromiseTargetControl::girlID)), done);
        co_await Until(isOver);
        break;
    case TranslateType::UI:
        Lua::Call("UI.Open", unit.ui, PromiseTargetControl::girlID, PromiseTargetControl::stageIndexNow, done);
        co_await Until(isOver);
        break;
    case TranslateType::WhiteMaskIn:
        Game::Audio::PlaySound(whiteSound);
        co_await Fade(0, 1, unit.playTime);
        break;
    case TranslateType::WhiteMaskOut:
        co_await Fade(1, 0, unit.playTime);
        break;
    case TranslateType::PlaySound:
        // A parameter that is no number plays nothing, but the step still takes its time.
        if (const auto sound = Text::Try<int>(unit.parameter)) Game::Audio::PlaySound(*sound);
        co_await time;
        break;
    case TranslateType::Sleep:
        co_await time;
        break;
    }
}
} // namespace VantroEditor::UI
