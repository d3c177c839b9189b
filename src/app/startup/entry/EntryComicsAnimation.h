#pragma once
#include "engine/scene/Component.h"
#include "engine/tween/Tween.h"
#include <array>

namespace Engine {
class UiRect;
}

namespace Game::Update {
// Pages round and round through the intro pictures, which slide through its children "ImgPre", "Img" and "ImgNext".
// Left alone, it turns on in the direction of the last turn.
class EntryComicsAnimation : public Engine::Component {
  public:
    float MoveSpeed = 1500; // canvas units a second

    static int MaxIdx();

    // Returns the page that is shown, from 1; 0 before the first.
    int CurIdx() const { return curIdx; }

    // Shows the first page unless one is shown, and begins to turn pages.
    void GotoFirst();
    // Both are ignored while a page slides.
    void GotoNext();
    void GotoPre();
    void Close();

    // Shows the page `forward` steps from `idx`.
    void ChangeToPic(int idx, int forward, bool showAnim);
    // Shows a page in a slot, if its picture has arrived.
    static void UpdatePic(int idx, Engine::UiRect& rect);
    void SetOffset(float offset_x, float offset_y);
    void BeginTimer(const Engine::Callback<void()>& pCall);
    void KillTimer();

    void Created() override;

    void Destroyed() override { Close(); }

    DESCRIBE(EntryComicsAnimation, (Engine::Component), MoveSpeed)

  private:
    void Settle();

    std::array<Engine::Ref<Engine::UiRect>, 3> lstImgs; // from left to right
    Engine::Vec2 size;                                  // of a page
    int curIdx = 0;
    std::uint32_t timerId = 0;
    Engine::Tween tween;
};
} // namespace Game::Update
