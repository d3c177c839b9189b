#pragma once
#include "engine/math/Vec.h"
#include "engine/routine/Callback.h"
#include "engine/ui/UiRect.h"
#include "features/cafe/rhythm/GMusicLoader.h"

class UI_GMiniMusic;

namespace Game {
// A note on the screen. Without a screen it has no marker.
struct GMusicPoint {
    int type = 0;
    Engine::Ref<Engine::UiRect> rect;     // the marker
    Engine::Ref<Engine::UiRect> rectLine; // the tail of a hold
    float duration = 0;                   // of the tail, in seconds; 0 for a tap
    float time = 0;                       // when it reaches the tap line
    float endTime = 0;
    float wholeDuration = 0; // as the chart has it: the times' difference may be a little more or less

    void UpdateLineSize(float moveSpeed) const;

    DESCRIBE(GMusicPoint, (), type, rect, rectLine, duration, time, endTime, UpdateLineSize)
};

// One lane: its notes fly to the tap line, where the player taps or holds them. It tells how well:
//
//     0 up to the window    seconds between the press and the note, or the next tick of a hold
//     0.001                 a tick during a hold
//     -1                    a miss
class GMusicLogic {
  public:
    using Music = std::shared_ptr<GMusicLoader::Music>;

    // What all lanes share.
    struct Settings {
        float moveSpeed = 1; // canvas units a second
        float window = 0;    // seconds by which a press may be off
        Engine::Callback<void(float)> report;
    };

    std::vector<Music> lstMusic; // its notes
    Music lastMusic;             // the note being recorded
    int type = 1;
    std::size_t curSpawnIdx = 0;      // the next note to appear
    std::vector<GMusicPoint> points;  // on the screen, oldest first
    int curLongPressType = 0;         // of the hold whose ticks run; 0 for none
    bool isLongPressMode = false;     // it is being held
    float moveTime = 1;               // seconds that a note takes to the tap line
    Engine::Ref<UI_GMiniMusic> owner; // makes the markers
    Engine::Vec2 startPosition;
    Engine::Vec2 tapPosition;
    float moveSpeed = 1;
    bool InLeft = false;     // notes come from the left
    float typePressTime = 0; // when its button went down
    int keyCode = 0;         // records a tap; in play it is the lane's button
    int keyCodeLong = 0;     // records a hold
    float pressDownTime = 0; // seconds, of that
    bool isKeyHeld = false;  // in play

    // `startTime` is that of the song's clock; earlier notes are left out.
    void Init(const GMusicLoader::Song& config, float startTime);
    void OnBegin();

    void OnEnd() {}

    void Update(float gameTime, float deltaTime, const Settings& settings);
    void UpdatePoints(float gameTime, const Settings& settings);
    void UpdateRecord(float time, float deltaTime);

    void OnTap(float gameTime, const Settings& settings);
    void Press(float gameTime);
    void Release();

    GMusicPoint& NewPoint(int noteType, float time, float duration, bool isRecord);

    DESCRIBE(GMusicLogic, (), lstMusic, lastMusic, type, curSpawnIdx, points, curLongPressType, isLongPressMode,
             moveTime, owner, startPosition, tapPosition, moveSpeed, InLeft, typePressTime, keyCode, keyCodeLong,
             pressDownTime)

  private:
    void Spawn(float gameTime);
    void QueueTicks(const GMusicPoint& hold);
    void ForgetTicks();
    void JudgeTick(float gameTime, const Settings& settings);
    void Move(float gameTime, const Settings& settings);
    void Remove(std::size_t index);

    float Direction() const { return InLeft ? 1.0f : -1.0f; }

    std::vector<float> longPressPoints; // when the ticks of the present hold are due
    std::size_t nextTick = 0;
    bool isPressed = false;
};
} // namespace Game
