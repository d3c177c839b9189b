/*
 * Moves a card between poses and fades it, frame by frame. Each move goes through Prepare, which
 * makes sure of a resting pose, resets scale and alpha and stores the callback. BeginMove then
 * keeps both ends, and UpdateMove blends between them until EndMove calls back. A click has its
 * own flag and update, but shares the clock and the callback with the moves.
 */
#include "game/ui/widgets/cards/UI_RoguelikeCardAnim.h"
#include "engine/random/Random.h"
#include "engine/reflect/Register.h"
#include "engine/render/Renderer.h"
#include "engine/time/Time.h"
#include "engine/ui/Graphic.h"
#include "game/ui/widgets/Panels.h"

REGISTER(Game::UI_RoguelikeCardAnim)

using namespace Engine;

namespace Game {
void UI_RoguelikeCardAnim::Init() {
    if (!resting) resting = Look{Object()->Position(), Object()->Rotation()};
}

void UI_RoguelikeCardAnim::Reset() const {
    Object()->SetLocalScale(Vec3::One);
    SetRenderAlpha(1);
}

void UI_RoguelikeCardAnim::SetRenderAlpha(float a) const {
    ShaderValues prop;
    for (const Ref<Renderer>& renderer : renders) {
        if (!renderer) continue;
        // The block is shared by the whole loop, so each renderer's own values are read before
        // only the alpha is changed and all are written back.
        renderer->ReadOverrides(prop);
        prop.SetFloat(alphaName, a);
        renderer->SetOverrides(prop);
    }
    for (const Ref<Graphic>& graphic : uiGraphic)
        if (graphic) Panels::SetAlpha(*graphic, a);
}

void UI_RoguelikeCardAnim::Frame() {
    // The exchange clears the flag, so one tick in the inspector gives one flight.
    if (std::exchange(isTestIn, false)) PlayIn(nullptr, false);
    if (std::exchange(isTestOut, false)) PlayOut(nullptr, false);
    UpdateClick();
    if (isPlaying) UpdateMove();
}

void UI_RoguelikeCardAnim::Disabled() {
    // The callback of an interrupted move is dropped without being called.
    fnCallBack = nullptr;
    elapesTime = 0;
    isPlaying = false;
}

// Moves

void UI_RoguelikeCardAnim::PlayIn(const Action& callBack, bool Complate) {
    Prepare(callBack);
    // Prepare has to come first, because both ends read the resting pose that Init sets.
    BeginMove(DrawOutside(), *resting, Complate);
}

void UI_RoguelikeCardAnim::PlayOut(const Action& callBack, bool Complate) {
    Prepare(callBack);
    BeginMove(*resting, DrawOutside(), Complate);
}

void UI_RoguelikeCardAnim::MoveToCenter(const Action& callBack, bool Complate) {
    Prepare(callBack);
    if (centerPos) BeginMove(*resting, {centerPos->Position(), centerPos->Rotation()}, Complate);
}

void UI_RoguelikeCardAnim::Prepare(const Action& callBack) {
    Init();
    Reset();
    fnCallBack = callBack;
}

// Without start points the card fades where it rests.
UI_RoguelikeCardAnim::Look UI_RoguelikeCardAnim::DrawOutside() const {
    const Ref<SceneObject> point =
        startPos.empty() ? nullptr : startPos[Random::Int(0, static_cast<int>(startPos.size()))];
    // An empty entry in startPos counts like an empty list. Both looks have alpha 0, so a flight
    // in fades up and a flight out fades away.
    return point ? Look{point->Position(), point->Rotation(), 0} : Look{resting->position, resting->rotation, 0};
}

void UI_RoguelikeCardAnim::BeginMove(const Look& from, const Look& to, bool complete) {
    curStart = from;
    curEnd = to;
    if (complete) {
        // The callback then runs before the calling method returns.
        EndMove();
        return;
    }

    Show(from);
    elapesTime = 0;
    isPlaying = true;
}

void UI_RoguelikeCardAnim::UpdateMove() {
    elapesTime += Time::Delta();
    // The time is capped so that the curve is not read beyond its end. The curve's value decides
    // the finish, so one that reaches 1 early ends the move early.
    const float progress = curve.At(std::min(Panels::Share(elapesTime, inTime), 1.0f));
    if (progress >= 1) {
        EndMove();
        return;
    }

    Show({Lerp(curStart.position, curEnd.position, progress), Lerp(curStart.rotation, curEnd.rotation, progress),
          Lerp(curStart.alpha, curEnd.alpha, progress)});
}

void UI_RoguelikeCardAnim::EndMove() {
    // Sets the exact end, which the last blended step may have fallen short of.
    Show(curEnd);
    isPlaying = false;
    // The flag and the callback are cleared before the call, so the callback can start another
    // move without losing its state.
    std::exchange(fnCallBack, nullptr)();
}

void UI_RoguelikeCardAnim::Show(const Look& look) const {
    Object()->SetPosition(look.position);
    Object()->SetRotation(look.rotation);
    SetRenderAlpha(look.alpha);
}

// The click

void UI_RoguelikeCardAnim::ClickCard(const Action& callBack, bool /*Complate*/) {
    // There is no Prepare here, so the click starts from the pose that the card has now.
    elapesTime = 0;
    fnCallBack = callBack;
    isClick = true;
}

void UI_RoguelikeCardAnim::UpdateClick() {
    if (!isClick) return;
    elapesTime += Time::Delta();
    if (elapesTime > fadeTime) {
        isClick = false;
        std::exchange(fnCallBack, nullptr)();
        return;
    }

    if (elapesTime <= bigTime)
        Object()->SetLocalScale(Vec3::One * Lerp(1.0f, scale, Panels::Share(elapesTime, bigTime)));
    // With a fadeTime of 0.5, the alpha is 0.8 after 0.1 seconds.
    SetRenderAlpha(1 - Panels::Share(elapesTime, fadeTime));
}
} // namespace Game
