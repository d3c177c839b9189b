#pragma once
#include "engine/tween/Tween.h"
#include "engine/ui/UiEvents.h"
#include "engine/ui/UiPart.h"
#include "game/audio/Audio.h"

namespace Engine {
class Image;
}

namespace Game {
// Opens the door of a draw by dragging across it. Letting go too early lets the door fall shut.
class GachaOpener : public Engine::UiPart,
                    public Engine::HandlesBeginDrag,
                    public Engine::HandlesDrag,
                    public Engine::HandlesEndDrag {
  public:
    DEFINE_NESTED_ENUM(Direction, int, RightToLeft = -1, LeftToRight = 1)

    Engine::Ref<Engine::SceneObject> disableOnFinish; // is hidden when the door opens
    Direction direction = Direction::LeftToRight;
    float DragRange = 0.7f; // of `delta`, at which the door opens
    int needDrag = 500;     // pixels for a `delta` of 1
    int dragMultiple = 1;
    float delta = 0; // how far the door has been drawn

    float GetDelta() const { return delta; }

    int GetNeedDrag() const { return needDrag; }

    void OnBeginDrag(const std::shared_ptr<Engine::PointerData>& data) override;
    void OnDrag(const std::shared_ptr<Engine::PointerData>& data) override;
    void OnEndDrag(const std::shared_ptr<Engine::PointerData>& data) override;

    void Enabled() override;
    void Frame() override;
    void Disabled() override;

    DESCRIBE(GachaOpener, (Engine::UiPart), disableOnFinish, direction, DragRange, needDrag, dragMultiple, delta,
             GetDelta, GetNeedDrag)

  private:
    void Forget();
    void FallBack();
    void StopOpeningSound();

    Engine::Tween playback;
    Audio::PlayingId openDoorAudioId = 0;
    Audio::PlayingId closeDoorAudioId = 0;
    float cur_stop_time = 0; // how long the door has stood still
    float last_delta = 0;
};

// Fades the pictures that explain the gesture, as the door is drawn.
class GachaHint : public Engine::Component {
  public:
    Engine::Ref<GachaOpener> openLeft;
    Engine::Ref<GachaOpener> openRight;
    std::vector<Engine::Ref<Engine::Image>> hints;
    int initFade = 227; // the opacity at rest, of 255
    float hintFade = 0.01f;

    void Created() override;
    void Frame() override;

    DESCRIBE_CLASS(GachaHint, (Engine::Component));

  private:
    void Show(float alpha) const;

    float fInitFade = 0;
    int needDrag = 0;
};
} // namespace Game
