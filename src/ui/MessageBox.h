#pragma once
#include "engine/routine/Callback.h"
#include <string_view>

namespace Game {
class MessageBox {
  public:
    static void Dialog(std::string_view title, std::string_view content, std::string_view button,
                       const Engine::Callback<void()>& then);
    static void Simple(std::string_view message); // shows a text for a moment

    // The box that offers to connect again.
    static void ShowOrHideReconnect(bool isShow);
    static bool IsReconnectShow();
    static void SetIsReconnBox(bool value); // a reconnection that the player asked for
};

class MessageBoxCommunication {
  public:
    static void ShowReconnectSafe(); // shows the reconnect box unless it was closed just now
};
} // namespace Game
