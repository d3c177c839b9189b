/*
 * Plays or records the notes of one lane. Init copies the lane's notes from the song; then each
 * Update either records the keys, or spawns points, judges a hold at the front and moves the
 * markers. OnTap judges a tap at once, whereas Press and Release just store a state that JudgeTick
 * reads in the next Update. Results leave through Settings::report, whose listener may end the
 * song and clear the points, so the lane's own state is changed before each report.
 */
#include "features/cafe/rhythm/GMusicLogic.h"
#include "engine/input/Input.h"
#include "engine/reflect/Register.h"
#include "features/cafe/rhythm/GMiniMusicMgr.h"
#include "features/cafe/rhythm/UI_GMiniMusic.h"
#include <algorithm>
#include <cmath>

using Engine::Vec2;

REGISTER_AS(Game::GMusicPoint, "UI_GMiniMusic.Point")

namespace Game {
REGISTER(GMusicLogic)

namespace {
constexpr float Miss = -1;
constexpr float HeldTick = 0.001f;

void Report(const GMusicLogic::Settings& settings, float value) {
    if (settings.report) settings.report(value);
}
} // namespace

void GMusicPoint::UpdateLineSize(float moveSpeed) const {
    if (!rectLine) return;
    // The tail's length is time turned into distance: 0.5 s at 400 units a second is 200 units.
    rectLine->SetSize({duration * moveSpeed, rectLine->Size().y});
    rectLine->Object()->SetActive(duration > 0);
}

void GMusicLogic::Init(const GMusicLoader::Song& config, float startTime) {
    lstMusic.clear();
    for (const Music& note : config->LstMusic())
        if (note->Type == type) lstMusic.push_back(note->Clone());
    // Resets curSpawnIdx, so it has to run before notes are skipped below.
    OnBegin();
    // From a later start, notes that no longer have their full flight are skipped: with a start at
    // 10 and a moveTime of 2, the first to appear is one at 12 or later. A recording skips none.
    if (GMiniMusicMgr::IsRecord || startTime <= 0) return;
    while (curSpawnIdx < lstMusic.size() && lstMusic[curSpawnIdx]->Time < startTime + moveTime) ++curSpawnIdx;
}

void GMusicLogic::OnBegin() {
    lastMusic = nullptr;
    points.clear();
    ForgetTicks();
    Release();
    curSpawnIdx = 0;
}

void GMusicLogic::ForgetTicks() {
    longPressPoints.clear();
    nextTick = 0;
    // Zero tells JudgeTick to queue the ticks of the next hold.
    curLongPressType = 0;
    isLongPressMode = false;
}

void GMusicLogic::Press(float gameTime) {
    isPressed = true;
    typePressTime = gameTime;
}

void GMusicLogic::Release() {
    isPressed = false;
    typePressTime = 0;
}

void GMusicLogic::Update(float gameTime, float deltaTime, const Settings& settings) {
    if (GMiniMusicMgr::IsRecord)
        UpdateRecord(gameTime, deltaTime);
    else
        UpdatePoints(gameTime, settings);
}

void GMusicLogic::UpdatePoints(float gameTime, const Settings& settings) {
    Spawn(gameTime);
    // Just the oldest point is judged as a hold; one behind a tap waits until that tap has gone.
    if (!points.empty() && points.front().duration > 0)
        JudgeTick(gameTime, settings);
    else
        ForgetTicks();
    // Comes last, because it removes a finished hold together with its ticks; a tick due in this
    // frame has to be judged before.
    Move(gameTime, settings);
}

void GMusicLogic::Spawn(float gameTime) {
    for (; curSpawnIdx < lstMusic.size(); ++curSpawnIdx) {
        const Music& note = lstMusic[curSpawnIdx];
        // With a moveTime of 2, at 8 s the note at 10 appears and one at 10.1 waits. Stopping here
        // needs notes sorted by time.
        if (note->Time > gameTime + moveTime) return;
        NewPoint(note->Type, note->Time, note->Duration, /*isRecord=*/false);
    }
}

void GMusicLogic::QueueTicks(const GMusicPoint& hold) {
    curLongPressType = hold.type;
    // Uses the whole duration, since Move shortens the other one, and so agrees with GetTapCount.
    // A hold at 10 of 0.5 s, with an interval of 0.15, is due at 10, 10.15, 10.3 and 10.45.
    const int ticks = GMiniMusicMgr::TicksOf(hold.wholeDuration);
    for (int i = 0; i < ticks; ++i) {
        const float due = hold.time + GMiniMusicMgr::LongpressInterval * static_cast<float>(i);
        longPressPoints.push_back(std::min(due, hold.endTime)); // later, the hold has gone
    }
}

void GMusicLogic::JudgeTick(float gameTime, const Settings& settings) {
    if (curLongPressType == 0) QueueTicks(points.front());
    // Every tick is judged; the hold stays until Move removes it at its end.
    if (nextTick == longPressPoints.size()) return;

    if (!isPressed) isLongPressMode = false;
    const float due = longPressPoints[nextTick];
    // Measured from the moment of the press, not from now, so a button that has been down since
    // long before the hold doesn't catch it.
    const float offset = std::abs(due - typePressTime);
    // At most one tick is judged per call. With a window of 0.2 and a first tick at 10, a press at
    // 9.9 reports 0.1 at once and starts the hold; the tick at 10.15 then reports 0.001 when its
    // time comes. Without a press, the first is a miss once 10.2 has passed. After a release, the
    // remaining ticks are missed one by one unless a new press catches one.
    if (isLongPressMode && due <= gameTime) {
        ++nextTick;
        Report(settings, HeldTick);
    } else if (!isLongPressMode && gameTime - due > settings.window) {
        ++nextTick;
        Report(settings, Miss);
    } else if (!isLongPressMode && isPressed && offset <= settings.window) {
        isLongPressMode = true;
        ++nextTick;
        Report(settings, offset);
    }
}

// Markers stand where the clock says, so that a long frame doesn't carry them past the line too early.
void GMusicLogic::Move(float gameTime, const Settings& settings) {
    // Backwards, so that removing a point doesn't shift those still to be visited.
    for (std::size_t i = points.size(); i-- > 0;) {
        if (i >= points.size()) continue; // whoever heard of a miss has ended the song
        GMusicPoint& point = points[i];
        const float left = point.time - gameTime; // seconds to the line
        const bool isHold = point.duration > 0;
        // The head of a hold stops at the tap line while its tail runs out.
        const float way = isHold ? std::max(left, 0.0f) : left;
        if (point.rect)
            point.rect->SetAnchoredPosition(
                {tapPosition.x - Direction() * way * moveSpeed, point.rect->AnchoredPosition().y});
        if (left >= 0) continue;

        if (!isHold) {
            // Leaves `point` dangling, so it must not be used from here on.
            Remove(i);
            Report(settings, Miss);
        } else if (gameTime >= point.endTime) {
            Remove(i);
            ForgetTicks();
        } else {
            // Stays above 0 until endTime, so the point goes on counting as a hold.
            point.duration = point.endTime - gameTime;
            point.UpdateLineSize(moveSpeed);
        }
    }
}

void GMusicLogic::Remove(std::size_t index) {
    if (owner) owner->GiveBack(points[index]);
    points.erase(points.begin() + static_cast<std::ptrdiff_t>(index));
}

void GMusicLogic::OnTap(float gameTime, const Settings& settings) {
    if (points.empty()) return;
    const GMusicPoint& oldest = points.front();
    const float early = oldest.time - gameTime;
    // With a window of 0.2 and a note at 10, a tap at 9.7 is ignored and one at 9.9 reports 0.1.
    // Holds are left to JudgeTick.
    if (early > settings.window || oldest.duration > 0) return;
    // Read before Remove, which invalidates `oldest`.
    const bool isRight = oldest.type == type;
    Remove(0);
    Report(settings, isRight ? std::abs(early) : Miss);
}

GMusicPoint& GMusicLogic::NewPoint(int noteType, float time, float duration, bool isRecord) {
    GMusicPoint point;
    point.type = noteType;
    point.time = time;
    point.endTime = time + duration;
    point.wholeDuration = duration;
    // A note shorter than one interval becomes a tap: 0.1 s at 0.15. A recorded point starts
    // without a tail, and UpdateRecord lets it grow.
    point.duration = !isRecord && GMiniMusicMgr::IsHold(duration) ? duration : 0;
    // While recording, markers fly from the tap line back towards the start, so their tail points
    // the other way.
    if (owner) owner->TakeMarker(point, startPosition, /*isTailTurned=*/InLeft != isRecord);
    point.UpdateLineSize(moveSpeed);
    return points.emplace_back(point);
}

void GMusicLogic::UpdateRecord(float time, float deltaTime) {
    const bool isHoldBegun = Engine::Input::KeyDown(keyCodeLong);
    if (isHoldBegun) pressDownTime = 0;
    if (isHoldBegun || Engine::Input::KeyDown(keyCode)) {
        const GMusicPoint& point = NewPoint(type, time, /*duration=*/0, /*isRecord=*/true);
        if (point.rect) point.rect->SetAnchoredPosition(tapPosition);
        lastMusic = std::make_shared<GMusicLoader::Music>(GMusicLoader::Music{time, type, 0});
        // The list shares this note with lastMusic, so the duration that grows below ends up in
        // the recording.
        GMiniMusicMgr::Get()->loader->LstRecordMusic.push_back(lastMusic);
    }

    if (lastMusic && Engine::Input::KeyHeld(keyCodeLong)) {
        pressDownTime += deltaTime;
        lastMusic->Duration = pressDownTime;
        if (!points.empty()) {
            points.back().duration = pressDownTime;
            points.back().UpdateLineSize(moveSpeed);
        }
    }

    for (std::size_t i = points.size(); i-- > 0;) { // away from the line
        const float way = (time - points[i].time) * moveSpeed;
        if (points[i].rect) points[i].rect->SetAnchoredPosition(tapPosition - Vec2(Direction() * way, 0));
        // Gone after the distance between start and tap line: 800 units at 400 a second take 2 s.
        if (way > std::abs(startPosition.x - tapPosition.x)) Remove(i);
    }
}
} // namespace Game
