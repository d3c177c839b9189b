#pragma once
#include "engine/device/Phone.h"
#include "engine/scene/Component.h"

// Receives the messages of the channel's SDK, takes their texts apart and tells NRVSDKCallback. The messages are not
// described, so neither a script nor a debug tool can fake a login or a payment.
class NRVSDKCallbackWrapper : public Engine::Component, public Engine::PhoneReceiver {
  public:
    static constexpr const char* ObjectName = "NRVSDKCallbackWrapper"; // the SDK's address for its messages

    // Creates the receiver's object, unless it exists. It survives scene loads.
    static void CreateSDKManager();

    DESCRIBE_CLASS(NRVSDKCallbackWrapper, (Engine::Component)) {}

  private:
    void Receive(std::string_view message, const std::string& text) override;
};
