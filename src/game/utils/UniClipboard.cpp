/*
 * Writes and reads the device's clipboard. `UniClipboard` makes a temporary `IBoard` for each
 * call, which is enough because the text is kept by the device.
 */
#include "game/utils/UniClipboard.h"
#include "core/Logger.h"
#include "engine/device/Device.h"
#include "engine/reflect/Alias.h"
#include "engine/reflect/Register.h"

namespace Game {
// The aliases below lead both other board names to this same `IBoard`.
REGISTER(IBoard, UniClipboard)
[[maybe_unused]] static const bool boardAliases = Engine::AddAlias("Game.EditorBoard", Engine::TypeOf<IBoard>()) &&
                                                  Engine::AddAlias("Game.AndroidBoard", Engine::TypeOf<IBoard>());

void IBoard::SetText(const std::string& str) { Engine::Device::SetClipboard(str); }

std::string IBoard::GetText() const { return Engine::Device::Clipboard(); }

void UniClipboard::SetText(const std::string& str) {
    // Logs that a copy was made, but not its text.
    Logger::Info("SetText");
    IBoard().SetText(str);
}

std::string UniClipboard::GetText() { return IBoard().GetText(); }
} // namespace Game
