/*
 * Keeps one coloured overlay and makes it transparent while the time scale is practically zero.
 * UpdateColor and Frame share the remembered colour.
 */
#include "game/ui/animation/UI_Fade.h"
#include "engine/reflect/Register.h"
#include "engine/time/Time.h"
#include "engine/ui/Image.h"
#include "game/ui/CanvasCamera.h"
#include "game/ui/widgets/Panels.h"
#include "game/utils/RunState.h"

REGISTER(Game::UI_Fade)

using namespace Engine;

namespace Game {
void UI_Fade::Init() {
    if (Ins || RunState::IsServer()) return;
    if (const auto overlay = Panels::Instantiate("UI/UI_Fade.prefab")) {
        CanvasCamera::ShowPanel(overlay);
        Ins = overlay->Get<UI_Fade>();
    }
}

void UI_Fade::Display(bool show) { Panels::Show(Ins, show); }

void UI_Fade::UpdateColor(Color color) {
    if (!Ins || !Ins->img) return;
    Ins->c = color;
    // During a pause the new colour stays invisible and waits in c.
    Ins->img->SetColor(Ins->clearColor ? color.WithAlpha(0) : color);
}

void UI_Fade::Frame() {
    const bool isPaused = Time::Scale() < SmallestFloat;
    if (!img || isPaused == clearColor) return;

    clearColor = isPaused;
    // Saved before the alpha is cleared, or the transparent colour would come back after the
    // pause.
    if (isPaused) c = img->Color();
    img->SetColor(isPaused ? c.WithAlpha(0) : c);
}
} // namespace Game
