/*
 * Publishes the live panel in Ins, through which a static call writes to its label.
 */
#include "game/hud/modes/UI_PvpRevive.h"
#include "engine/reflect/Register.h"
#include "engine/ui/UiText.h"
#include "game/ui/widgets/Panels.h"

namespace Game {
REGISTER(UI_PvpRevive)

void UI_PvpRevive::SetTime(float) {
    if (Ins) Ins->txtTime->SetText("下次加油哦");
}

void UI_PvpRevive::Created() {
    txtTime = Panels::Part<Engine::UiText>(Object(), "Panel/TxtTime");
    Ins = this;
}

void UI_PvpRevive::Destroyed() {
    // A newer panel may already have taken Ins.
    if (Ins == this) Ins = nullptr;
}
} // namespace Game
