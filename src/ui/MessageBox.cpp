#include "ui/MessageBox.h"
#include "engine/NotBuilt.h"

namespace Game {
void MessageBox::Dialog(std::string_view, std::string_view, std::string_view, const Engine::Callback<void()>&) {
    NOT_BUILT("shows a text with one button");
}

void MessageBox::Simple(std::string_view) { NOT_BUILT("shows a text for a moment"); }

void MessageBox::ShowOrHideReconnect(bool) { NOT_BUILT("shows or hides the reconnect box"); }

bool MessageBox::IsReconnectShow() { return NOT_BUILT("whether the reconnect box is shown"); }

void MessageBox::SetIsReconnBox(bool) { NOT_BUILT("marks a reconnection that the player asked for"); }

void MessageBoxCommunication::ShowReconnectSafe() { NOT_BUILT("shows the reconnect box"); }
} // namespace Game
