#pragma once

namespace Engine {
// Facts about the device. Whoever drives the app may change them at any time.
class Device {
  public:
    enum class Network { None, Carrier, Local };
    static inline Network network = Network::Local;
};
} // namespace Engine
