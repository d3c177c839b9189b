#pragma once
#include <memory>

namespace Engine {
class PhoneStandIn;
}

namespace Game {
// Adds what an Android phone offers beside the channel's SDK: the counters of its traffic, and the screenshots that the
// app's activity takes.
void AddPhoneServices(Engine::PhoneStandIn& phone);
} // namespace Game
