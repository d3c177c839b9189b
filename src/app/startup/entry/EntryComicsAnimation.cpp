/*
 * Moves a strip of three pictures sideways, with the current page in the middle slot and its
 * neighbours on either side. A turn sets the new page number at once and slides the strip by one
 * page width. Settle then puts the strip back and gives each slot its new picture, so the return
 * shows the same page in the middle. Each turn also restarts one repeating timer, which turns on
 * in the same direction until Close stops it.
 */
#include "app/startup/entry/EntryComicsAnimation.h"
#include "app/startup/patcher/UpdaterIntroduce.h"
#include "core/events/Timer.h"
#include "engine/reflect/Register.h"
#include "engine/ui/Image.h"
#include "game/ui/widgets/Panels.h"

REGISTER(Game::Update::EntryComicsAnimation)

namespace Game::Update {
using namespace Engine;

namespace {
constexpr float PageSeconds = 20;
constexpr int MiddleSlot = 1;

// Joins both ends of the comic: of 4 pages, 5 becomes 1 and 0 becomes 4. It suits single steps
// only, as larger overshoots are not carried over.
int Wrapped(int page) {
    const int last = EntryComicsAnimation::MaxIdx();
    if (page > last) return 1;
    return page < 1 ? last : page;
}
} // namespace

int EntryComicsAnimation::MaxIdx() { return UpdaterIntroduce::PicCount(); }

void EntryComicsAnimation::Created() {
    lstImgs = {Panels::Part<UiRect>(Object(), "ImgPre"), Panels::Part<UiRect>(Object(), "Img"),
               Panels::Part<UiRect>(Object(), "ImgNext")};
    size = lstImgs[MiddleSlot]->Size();
}

void EntryComicsAnimation::GotoFirst() {
    if (curIdx < 1) ChangeToPic(1, /*forward=*/0, /*showAnim=*/false);
    BeginTimer({this, &EntryComicsAnimation::GotoNext});
}

void EntryComicsAnimation::GotoNext() {
    if (tween.IsPlaying()) return;
    ChangeToPic(curIdx, /*forward=*/1, /*showAnim=*/true);
    BeginTimer({this, &EntryComicsAnimation::GotoNext});
}

void EntryComicsAnimation::GotoPre() {
    if (tween.IsPlaying()) return;
    ChangeToPic(curIdx, /*forward=*/-1, /*showAnim=*/true);
    BeginTimer({this, &EntryComicsAnimation::GotoPre});
}

// A slide is completed, so that the comic doesn't open between two pages next time.
void EntryComicsAnimation::Close() {
    KillTimer();
    tween.Kill(/*complete=*/lstImgs[MiddleSlot] && !IsPendingDestroy());
}

void EntryComicsAnimation::ChangeToPic(int idx, int forward, bool showAnim) {
    curIdx = Wrapped(idx + forward);
    tween.Kill();
    if (!showAnim) {
        Settle();
        return;
    }

    const Callback<void(float)> slide{this, [this](float offset) { SetOffset(offset, 0); }};
    // A step forward moves the strip left, which brings the right slot to the middle. The time
    // grows with the width: 1500 units at the default speed take one second.
    tween = Tween::Run(0.0f, forward > 0 ? -size.x : size.x, size.x / MoveSpeed, slide)
                .OnComplete({this, &EntryComicsAnimation::Settle});
}

void EntryComicsAnimation::Settle() {
    SetOffset(0, 0);
    // On page 1 of 4 the slots get 4, 1 and 2.
    for (int slot = 0; slot < std::ssize(lstImgs); ++slot) UpdatePic(curIdx + slot - MiddleSlot, *lstImgs[slot]);
}

void EntryComicsAnimation::UpdatePic(int idx, UiRect& rect) {
    if (const auto picture = UpdaterIntroduce::LoadTextureByIndex(Wrapped(idx)))
        rect.Object()->Get<RawImage>()->SetTexture(picture);
}

void EntryComicsAnimation::SetOffset(float offset_x, float offset_y) {
    for (int slot = 0; slot < std::ssize(lstImgs); ++slot)
        lstImgs[slot]->SetAnchoredPosition({offset_x + static_cast<float>(slot - MiddleSlot) * size.x, offset_y});
}

void EntryComicsAnimation::BeginTimer(const Callback<void()>& pCall) {
    // Without this the old timer would go on beside the new one, and its id would be lost. It also
    // gives a page turned by hand its full time.
    KillTimer();
    timerId = Timer::Add(PageSeconds, PageSeconds, pCall);
}

void EntryComicsAnimation::KillTimer() {
    if (timerId != 0) Timer::Delete(std::exchange(timerId, 0));
}
} // namespace Game::Update
