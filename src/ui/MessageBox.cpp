#include "ui/MessageBox.h"
#include "engine/NotBuilt.h"

namespace Game {
void MessageBox::Dialog(std::string_view, std::string_view, std::string_view, const Engine::Callback<void()>&) {
    NOT_BUILT("shows a text with one button");
}
} // namespace Game
