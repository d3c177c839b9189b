#pragma once
#include "engine/device/PhoneStandIn.h"

namespace Game {
// Stands in for the channel's SDK, on the phone's side of the bridge, for as long as it lives.
class LocalChannel {
  public:
    enum class Outcome { Success, Failure, Cancel, Silence };

    LocalChannel();
    ~LocalChannel();
    LocalChannel(const LocalChannel&) = delete;

    // Sends a message to the game, as the SDK would.
    static void Tell(std::string message, std::string text);

    // How the next start, login and payment end. A start can't be cancelled, and fails instead.
    Outcome start = Outcome::Success;
    Outcome login = Outcome::Success;
    Outcome payment = Outcome::Success;
    std::string proof; // of the latest login; each has a new one

    const std::shared_ptr<Engine::PhoneStandIn> phone = std::make_shared<Engine::PhoneStandIn>(); // records all calls

  private:
    void On(const std::string& method, std::function<void()> answer);
    void AnswerStart() const;
    void AnswerLogin();
    void AnswerPayment() const;
};
} // namespace Game
