/*
 * Looks up `key` with "ui." before it and writes the result into the object's text; without a text
 * or a key nothing happens.
 */
#include "game/ui/widgets/text/Label.h"
#include "engine/reflect/Register.h"
#include "engine/ui/UiText.h"
#include "game/config/settings/Localization.h"

REGISTER(Game::Label)

namespace Game {
void Label::Created() {
    const auto text = Object()->Get<Engine::UiText>();
    if (text && !key.empty()) text->SetText(Localization::Get("ui." + key));
}
} // namespace Game
