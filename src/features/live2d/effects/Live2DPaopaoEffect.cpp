/*
 * Shows bubbles in turn while the model goes through Loop motions. BeginPlay starts the round with
 * a Loop motion and ends it with a Normal one; in between, LateFrame hides each bubble when its
 * time is up and asks NewPaopao for the next. Both first call CheckAndDeletePaopao, which ends the
 * round when no bubble may show.
 */
#include "features/live2d/effects/Live2DPaopaoEffect.h"
#include "core/Lua.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "features/live2d/config/Live2DConfig.h"
#include "features/live2d/effects/UILive2DEffect.h"
#include "features/live2d/model/Comics.h"
#include "features/live2d/model/Live2DModel.h"

using namespace Engine;

REGISTER(Game::Live2DPaopaoEffect, Game::Live2DPaopaoEffect::PaopaoEffet)

namespace Game {
void Live2DPaopaoEffect::HideShown() { UILive2DEffect::Hide(Object()->Get<Live2DModel>(), paopao); }

bool Live2DPaopaoEffect::CheckAndDeletePaopao() {
    const auto model = Object()->Get<Live2DModel>();
    if (model && model->showPaopao && !Comics::IsPlaying()) return false;
    // Hiding needs the row, so it comes before the pointer is dropped. Without the pointer,
    // NewPaopao begins again at the first effect, even in the same mood.
    if (paopao) HideShown();
    paopao = nullptr;
    isInLoop = false;
    return true;
}

void Live2DPaopaoEffect::BeginPlay(const std::optional<Live2D::NextMotionCfg>& next) {
    if (!next || CheckAndDeletePaopao()) return;
    if (next->type == Live2D::NextMotionType::Loop && (!isInLoop || !paopao)) {
        NewPaopao();
        if (paopao) UILive2DEffect::Show(Object()->Get<Live2DModel>(), paopao, "", /*destroy=*/false);
        isInLoop = true;
    }
    if (next->type == Live2D::NextMotionType::Normal && isInLoop) {
        HideShown();
        paopao = nullptr;
        isInLoop = false;
    }
}

// Returns the kind of bubble for a mood, or nothing. Patting counts only up to a number a day.
static std::optional<int> TypeFor(int mood) {
    // With 5 of 5 pats used, mood 2 gives 3 and mood 3 gives 2. With 4 of 5, mood 2 gives nothing
    // and mood 3 gives 1.
    if (mood == 1) return 4;
    if (mood != 2 && mood != 3) return std::nullopt;
    const int used = Lua::Call<int>("GirlCommon.CsTouchHeadCount");
    const bool isUsedUp = used >= Lua::Call<int>("GirlCommon.CsMaxTouchHeadCount");
    if (mood == 2) return isUsedUp ? std::optional(3) : std::nullopt;
    return isUsedUp ? 2 : 1;
}

void Live2DPaopaoEffect::ShowNext(int index) {
    const auto& effects = paopao->Cfg->Effect;
    if (effects.empty()) return;
    // The index wraps round: with three effects, 3 becomes 0.
    paopao->Index = index % static_cast<int>(effects.size());
    const auto& [path, seconds] = *std::next(effects.begin(), paopao->Index);
    paopao->Path = path;
    // An effect of 3 seconds shown at 100, with a DeltaTime of 2, hides at 103 and makes way for
    // the next at 105.
    paopao->HideTime = Time::Real() + seconds;
    paopao->NextShowTime = paopao->HideTime + paopao->Cfg->DeltaTime;
}

void Live2DPaopaoEffect::NewPaopao() {
    const auto model = Object()->Get<Live2DModel>();
    const auto facade = model ? model->Interface.lock() : nullptr;
    if (!facade) return;
    // The same mood moves on within its row; another one looks up a new row and starts at its
    // first effect.
    if (facade->Mood == nOldMode && paopao) {
        if (paopao->Cfg) ShowNext(paopao->Index + 1);
        return;
    }

    nOldMode = facade->Mood;
    const auto type = TypeFor(facade->Mood);
    if (!type) return;
    paopao = std::make_shared<PaopaoEffet>();
    paopao->Cfg = Live2DConfig::GetPaopaoEffect(model->girl, model->suit, *type);
    if (!paopao->Cfg) return;
    paopao->Layer = paopao->Cfg->Layer;
    paopao->Position = paopao->Cfg->Position;
    paopao->ResetScale = 1;
    ShowNext(0);
}

void Live2DPaopaoEffect::LateFrame() {
    // Without a DeltaTime above 0 the bubble neither times out nor changes here.
    if (!isInLoop || CheckAndDeletePaopao() || !paopao || !paopao->Cfg || paopao->Cfg->DeltaTime <= 0) return;
    if (paopao->HideTime > 0 && Time::Real() >= paopao->HideTime) {
        HideShown();
        // Marks it as hidden, so that the frames until the next bubble don't hide it again.
        paopao->HideTime = 0;
    }
    const auto model = Object()->Get<Live2DModel>();
    // The model needs no test, since CheckAndDeletePaopao returns false only when there is one.
    const auto facade = model->Interface.lock();
    // While canShowPaopao is off, the next bubble waits; once overdue, it comes in the first frame
    // that allows it.
    if (Time::Real() < paopao->NextShowTime || !facade || !facade->canShowPaopao) return;
    NewPaopao();
    if (paopao) UILive2DEffect::Show(model, paopao, "", /*destroy=*/false);
}
} // namespace Game
