/*
 * Runs the song's clock, and passes time, taps and held buttons to two lanes, whose markers come
 * from one shared pool. InitArgs sets the lanes up and must come before Begin, which starts the
 * music and the clock. Frame then reads the keys, moves both lanes on, fires the stage events that
 * are due, and calls Complete when the time is up. A lane's reports go to the scripts, which may
 * end the song in the middle of a frame, so `isBegin` is checked again after the lanes. End clears
 * the field without calling the completion callback.
 */
#include "features/cafe/rhythm/UI_GMiniMusic.h"
#include "core/Logger.h"
#include "core/Lua.h"
#include "engine/input/Input.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"
#include "engine/time/Time.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiText.h"
#include "features/cafe/rhythm/GMiniMusicMgr.h"
#include "features/cafe/rhythm/GMusicSceneRoot.h"
#include "game/assets/Pool.h"
#include "game/audio/Audio.h"
#include "game/audio/SoundManager.h"
#include "game/scripting/LuaUtils.h"
#include <algorithm>
#include <cmath>

using namespace Engine;

template <class Reader>
void UI_GMiniMusic::DescribeMembers(Reader& d) {
    MEMBERS(UI_GMiniMusic, tap, templatePoint, initPosition, moveSpeed, yelloLogic, blueLogic, pool, totalTime,
            pUpdateState, gameTime, MaxValidCheckTime, InitArgs, Begin, End, Complete, StopMusic, OnTap, OnBtnClickTap,
            SetState, UpdateEvent)
    d.Property("isPause", &UI_GMiniMusic::IsPause, &UI_GMiniMusic::SetIsPause);
}

REGISTER(UI_GMiniMusic)

namespace {
// The values are the note types of the charts. White has no lane, so LaneOf returns null for it.
enum NoteType { White, Yellow, Red };

struct LaneKeys {
    int tap;
    int hold;
};

constexpr LaneKeys YellowKeys{'f', 'v'};
constexpr LaneKeys RedKeys{'k', 'm'};

Ref<UiRect> RectOf(const Ref<SceneObject>& object) { return object ? object->Get<UiRect>() : Ref<UiRect>(); }

void Paint(const Ref<SceneObject>& object, const char* picture) {
    const auto image = object ? object->Get<Image>() : Ref<Image>();
    if (image) image->SetSprite(Game::LuaUtils::LoadSprite(std::string("UI/UI_GMiniMusic/") + picture));
}
} // namespace

void UI_GMiniMusic::Created() {
    tapDown = tap ? tap->Child("Down") : Node();
    if (tapDown) tapDown->SetActive(false);
    pool = Game::Pool::Create("music game", templatePoint);
    const Node time = Object()->Child("PnlMain/Time");
    txtTime = time ? time->Get<UiText>() : Ref<UiText>();
    if (txtTime) txtTime->SetText("");
    const Node bar = Object()->Child("PnlMain/Rhythm/MusicBar/Bar");
    progressBar = bar ? bar->Get<ScrollBar>() : Ref<ScrollBar>();
}

void UI_GMiniMusic::Destroyed() {
    // The markers go back to the pool before the pool itself is taken down.
    End();
    if (pool) pool->Destroyed();
}

void UI_GMiniMusic::InitArgs() {
    // Written this way round, the test catches NaN as well as zero and negative speeds. The speed
    // is a divisor in InitLane.
    if (!(moveSpeed > 0)) {
        Game::Logger::Error("【MusicGame】the notes' speed is {0}.", moveSpeed);
        moveSpeed = 1;
    }
    InitLane(*yelloLogic, Yellow, /*side=*/-1);
    InitLane(*blueLogic, Red, /*side=*/1);
}

void UI_GMiniMusic::InitLane(Game::GMusicLogic& lane, int type, float side) {
    const auto rect = RectOf(templatePoint);
    const float height = rect ? rect->AnchoredPosition().y : 0;
    const LaneKeys keys = type == Yellow ? YellowKeys : RedKeys;
    lane.owner = this;
    lane.type = type;
    lane.InLeft = side < 0;
    // Both lanes run towards x = 0: with an initPosition of 600, one starts at -600 and the other
    // at 600, at the height of the template marker.
    lane.startPosition = {initPosition * side, height};
    lane.tapPosition = {0, height};
    lane.moveSpeed = moveSpeed;
    // For example, 600 units at 300 a second take 2 seconds. This is worked out only here, so a
    // new speed or position needs another InitArgs.
    lane.moveTime = std::abs(initPosition) / moveSpeed;
    lane.keyCode = keys.tap;
    lane.keyCodeLong = keys.hold;
}

void UI_GMiniMusic::Begin(const Callback<void()>& onComplete) {
    // The old song is cleared even if there is no new one to play.
    End();
    const auto manager = Game::GMiniMusicMgr::Get();
    if (!manager->curConfig) return;
    pComplete = onComplete;
    isBegin = true;
    curConfig = manager->curConfig;
    SetIsPause(false);
    if (progressBar) progressBar->SetSize(0);
    sceneRoot = manager->sceneRoot;
    audioId = Game::Lua::Call<std::uint32_t>("UI.Call", "UI_GMiniMusic", "PlayMusic");

    const float travelTime = Game::GMiniMusicMgr::IsRecord ? 0 : yelloLogic->moveTime;
    // The clock starts early by the time a marker travels, so that the first notes can come in
    // from the edge: a start at 10 s with 2 s of travel gives 8, and a start at 1 s gives 0.
    // Recording shows no approach and needs no lead.
    gameTime = std::max(0.0f, Game::GMiniMusicMgr::StartPlayTime - travelTime);
    yelloLogic->Init(curConfig, gameTime);
    blueLogic->Init(curConfig, gameTime);
    // Events from before the starting time aren't skipped; they all fire in the first frame.
    curEventIndex = 0;
    lstEvents = manager->loader->EventsOf(curConfig->Id);
}

void UI_GMiniMusic::Frame() {
    if (!isBegin || _isPause) return;
    // The keys are read before the clock moves on, so a press is judged at the time of the
    // previous frame.
    if (!Game::GMiniMusicMgr::IsRecord) UseKeys();

    const float step = Time::Delta();
    gameTime += step;
    const auto judgement = Judgement();
    yelloLogic->Update(gameTime, step, judgement);
    blueLogic->Update(gameTime, step, judgement);
    if (!isBegin) return; // the scripts have ended it
    UpdateEvent(gameTime);
    // `totalTime` has to be set by now: at 0 the song would be complete in its first frame. A
    // recording goes on until it is ended from outside.
    if (!Game::GMiniMusicMgr::IsRecord && gameTime >= static_cast<float>(totalTime)) Complete();
    if (sceneRoot) sceneRoot->OnUpdate(gameTime);
    if (progressBar && totalTime > 0) progressBar->SetSize(std::min(1.0f, gameTime / static_cast<float>(totalTime)));
}

// In play, the key of a lane is its button.
void UI_GMiniMusic::UseKeys() {
    for (const Lane& lane : {yelloLogic, blueLogic}) {
        const bool isDown = Input::KeyHeld(lane->keyCode);
        if (Input::KeyDown(lane->keyCode)) SetState(lane->type, true);
        // The lane remembers whether its key was down, so a button held on the screen isn't let go
        // just because the key is up.
        if (!isDown && lane->isKeyHeld) SetState(lane->type, false);
        lane->isKeyHeld = isDown;
    }
}

void UI_GMiniMusic::UpdateEvent(float time) {
    // The loop stops at the first event that isn't due, so the list must be in order of time, and
    // every event in it needs at least one time.
    while (curEventIndex < lstEvents.size() && time >= lstEvents[curEventIndex]->Time.front()) {
        // The index moves on before the event fires, so one that fails isn't tried again in the
        // next frame.
        const auto event = lstEvents[curEventIndex++];
        Log::Guard("a stage event", [&] { Fire(*event); });
    }
}

void UI_GMiniMusic::Fire(const Game::GMusicLoaderEvent& event) const {
    enum Kind { CutScene = 1, Dance, Sound };

    // A sound needs no stage and is played even without one. Its name is the sound's number.
    if (event.Type == Sound) Game::Audio::PlaySound(Text::To<int>(event.Name));
    if (!sceneRoot) return;
    // A second time is the end of the dance; 0 tells PlayAnimation that there is none.
    if (event.Type == Dance)
        sceneRoot->PlayAnimation(event.GirlId, event.Controller, event.Name, event.Time.size() > 1 ? event.Time[1] : 0);
    if (event.Type == CutScene) sceneRoot->PlayCG(event.Controller, event.Name);
}

void UI_GMiniMusic::Complete() {
    // The flag falls before the callback is called, so completion happens once for each Begin, and
    // the callback may itself begin another song.
    if (!std::exchange(isBegin, false)) return;
    StopMusic();
    if (sceneRoot) sceneRoot->OnComplete();
    if (pComplete) pComplete();
}

void UI_GMiniMusic::End() {
    isBegin = false;
    if (tapDown) tapDown->SetActive(false);
    if (pool) pool->FreeAll();
    // The points still refer to markers that the pool has just taken back, so they mustn't outlive
    // this call.
    yelloLogic->points.clear();
    blueLogic->points.clear();
    StopMusic();
}

void UI_GMiniMusic::StopMusic() {
    const std::uint32_t id = std::exchange(audioId, 0);
    // Other music may have replaced the song already.
    if (std::ranges::count(Game::SoundManager::GetPlayingIdsFromMusic(), id)) Game::Audio::StopMusic(id);
}

void UI_GMiniMusic::SetIsPause(bool value) {
    // Frame stops the clock while this is set. The music stops without a fade, to keep in step
    // with it.
    _isPause = value;
    if (sceneRoot) sceneRoot->SetPaused(value);
    if (value)
        Game::Audio::PauseMusic({}, /*fadeTime=*/0);
    else
        Game::Audio::ResumeMusic({}, /*fadeTime=*/0);
}

Game::GMusicLogic* UI_GMiniMusic::LaneOf(int type) const {
    if (type == Yellow) return yelloLogic.get();
    return type == Red ? blueLogic.get() : nullptr;
}

void UI_GMiniMusic::OnTap(int type) {
    Game::GMusicLogic* lane = LaneOf(type);
    if (lane && isBegin) lane->OnTap(gameTime, Judgement());
}

void UI_GMiniMusic::OnBtnClickTap(int type) {
    OnTap(type);
    if (tapDown) tapDown->SetActive(true);
}

void UI_GMiniMusic::SetState(int type, bool isDown) {
    Game::GMusicLogic* lane = LaneOf(type);
    if (!lane) return;
    if (isDown) {
        // The tap is judged first, and only then does the button count as held, which lets the
        // lane score the rest of a long note.
        OnBtnClickTap(type);
        lane->Press(gameTime);
        return;
    }
    if (tapDown) tapDown->SetActive(false);
    lane->Release();
}

void UI_GMiniMusic::TakeMarker(Game::GMusicPoint& point, Vec2 position, bool isTailTurned) const {
    // If the pool gives no marker, the point has no rect. It can still be judged, and GiveBack
    // passes over it.
    const Node marker = pool ? pool->Spawn() : Node();
    if (!marker) return;
    marker->SetActive(true);
    point.rect = RectOf(marker);
    if (point.rect) point.rect->SetAnchoredPosition(position);
    const Node line = marker->Child("line");
    point.rectLine = RectOf(line);
    if (line) line->SetLocalAngles({0, 0, isTailTurned ? 180.0f : 0.0f});

    // Both lanes draw from the same pool, so a marker may come back with the other lane's pictures
    // and must be painted each time.
    const bool isYellow = point.type == Yellow;
    Paint(line, isYellow ? "music_line_star.png" : "music_line_fly.png");
    Paint(marker->Child("Icon"), isYellow ? "music_judge_star.png" : "music_judge_fly.png");
}

void UI_GMiniMusic::GiveBack(const Game::GMusicPoint& point) const {
    if (pool && point.rect) pool->Free(point.rect->Object());
}
