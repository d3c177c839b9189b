/*
 * Draws a girl's constellation: a line through her stars, their glow, her icon and the size of the
 * pictures. PromiseLine is the centre: callers change its progress, and its Frame moves the points
 * to the stars, drains the progress unless paused, and shows the result as a texture offset and as
 * a step for PromiseStar. How many stars the line joins is a separate matter, set by the stage
 * through Join.
 */
#include "features/live2d/pledge/PromiseSky.h"
#include "core/Lua.h"
#include "engine/math/Arithmetic.h"
#include "engine/reflect/Register.h"
#include "engine/render/LineRenderer.h"
#include "engine/scene/Scene.h"
#include "game/ui/widgets/Panels.h"
#include "game/utils/Utils.h"

using namespace Engine;

REGISTER(Star, PromiseStar, PromiseLine, PromiseIcon, ResolutionSelfAdaption)

void PromiseStar::SetGirlStep(int step, bool) {
    constexpr int allSteps = 7;
    if (step == allSteps) {
        // The first entry is kept for the complete constellation. Below that, step 3 lights
        // entries 1 to 3 and darkens the rest.
        if (!starsMaterital.empty()) Game::Panels::Show(starsMaterital.front().particleSystem, true);
        return;
    }
    for (std::size_t i = 1; i < starsMaterital.size(); ++i)
        Game::Panels::Show(starsMaterital[i].particleSystem, step >= static_cast<int>(i));
}

void PromiseStar::Started() {
    for (const Star& star : starsMaterital)
        if (star.e_promise_staronly && star.particleSystem)
            Scene::Copy(star.e_promise_staronly,
                        {.parent = star.particleSystem->Parent(), .position = star.particleSystem->Position()});
}

void PromiseLine::Created() {
    progress = 0;
    SetStarsPosition();
}

void PromiseLine::Join(std::size_t count) {
    if (!line) return;
    line->SetPointCount(static_cast<int>(count));
    UpdateLinePosition();
}

void PromiseLine::SetStarsPosition() { Join(stars.size()); }

void PromiseLine::UpdateLinePosition() {
    if (!line) return;
    // The line may join fewer stars than there are, so its point count is kept here and a stage
    // set by SetLineStage survives each frame.
    const int count = std::min(line->PointCount(), static_cast<int>(stars.size()));
    for (int i = 0; i < count; ++i)
        if (const auto& star = stars[std::size_t(i)]) line->SetPoint(i, star->Position());
}

void PromiseLine::Frame() {
    constexpr float drainPerFrame = 0.05f;
    UpdateLinePosition();
    // A full line is empty after about 20 frames.
    if (isPlay) SetProgress(progress - drainPerFrame);
    SetLineProgress();
}

void PromiseLine::SetProgress(float value) { progress = Clamp01(value); }

int PromiseLine::Step() const {
    const int count = static_cast<int>(stars.size());
    // Whole percents are used: 6 stars give 16 each, so a progress of 0.5 is 50 / 16, step 3, and
    // a full line is 100 / 16, step 6. With more than 100 stars the share is 0, and so is the
    // step.
    const int percentPerStar = count > 0 ? 100 / count : 0;
    return percentPerStar > 0 ? Cut(progress * 100 / static_cast<float>(percentPerStar)) : 0;
}

void PromiseLine::SetStep(int value) {
    const int count = static_cast<int>(stars.size());
    if (count == 0) return;
    value = Clamp(value, 0, count);
    // Step 0 gives a negative share, which SetProgress raises to 0.
    SetProgress(value == count ? 1 : static_cast<float>(value - 1) / static_cast<float>(count));
}

void PromiseLine::SetLineProgress() {
    constexpr float emptyOffset = 0.88f; // of the line's texture
    constexpr float wholeWay = -1.08f;
    // The texture slides from 0.88 when empty through 0.34 at half to -0.2 when full.
    if (const auto material = line ? line->OwnMaterial() : nullptr)
        material->SetOffset("_MainTex", {progress * wholeWay + emptyOffset, 0});
    if (promiseStar) promiseStar->SetGirlStep(Step(), /*playSound=*/false);
}

void PromiseLine::SetMaterials(int type) {
    if (line && (type == 1 || type == 2)) line->SetSharedMaterials({type == 1 ? material1 : material2});
}

void PromiseLine::SetLineStage(int girlID, int stageIndex) {
    constexpr int lastStage = 6;
    // Before the pledge the line keeps the points it has, which after Created is one for each
    // star.
    if (stageIndex == 0) return;
    if (stageIndex == lastStage && Game::Lua::Call<bool>("GirlPromise.IsStageRewardHasGet", girlID, lastStage))
        ++stageIndex;
    // Kept between 1 and the number of stars: stage 7 on a line of 6 stars joins all 6.
    Join(static_cast<std::size_t>(std::max(1, std::min(stageIndex, static_cast<int>(stars.size())))));
}

void PromiseLine::SetLineReset() {
    isPlay = true;
    progress = 0;
}

void PromiseIcon::Started() { oldScale = Object()->LocalScale(); }

void PromiseIcon::StartTranslateBig() {
    // While a change runs the state is Translateing, so both starts are ignored until it has
    // ended.
    if (state == State::Small) Translate(0, 1, State::Big);
}

void PromiseIcon::StartTranslateSmall() {
    if (state == State::Big) Translate(1, 0, State::Small);
}

void PromiseIcon::Translate(float from, float to, State end) {
    state = State::Translateing;
    // The curve multiplies the scale found at the start, so repeated changes do not add up.
    const auto show = [this](float share) { Object()->SetLocalScale(oldScale * curve.At(share)); };
    Tween::Run(from, to, playTime, Callback<void(float)>(this, show)).For(Ref(this)).OnComplete({this, [this, end] {
                                                                                                     state = end;
                                                                                                 }});
}

void ResolutionSelfAdaption::Started() {
    const Vec2 screen = Game::Utils::GetScreenSize();
    // A 4:3 screen has 1.33 and is enlarged; 1920 by 1080 equals the limit and is not. The size is
    // read only once, at the start.
    if (Images && double{screen.x} / double{screen.y} < 16.0 / 9) Images->SetLocalScale({1.2f, 1.2f, 1});
}
