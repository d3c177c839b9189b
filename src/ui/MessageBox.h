#pragma once
#include "engine/routine/Callback.h"
#include <string_view>

namespace Game {
class MessageBox {
  public:
    static void Dialog(std::string_view title, std::string_view content, std::string_view button,
                       const Engine::Callback<void()>& then);
};
} // namespace Game
