/*
 * Finds the text for a return code of the server and offers the lookup to scripts through Utils.
 */
#include "game/account/ServerError.h"
#include "engine/reflect/Register.h"
#include "game/config/settings/Localization.h"
#include "game/utils/Utils.h"

namespace Game {
std::string ServerErrorText(int code) {
    // Code 12 is looked up as "ui.Error.12"; an unknown key gives null.
    const std::string* text = Localization::content.Find("ui.Error." + std::to_string(code));
    return text ? *text : Localization::Get("ui.Error.1");
}

EXTEND_CLASS(Utils) { MEMBERS(Game, ServerErrorText) }
} // namespace Game
