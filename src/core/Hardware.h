#pragma once
#include "config/records/System.h"
#include "engine/text/OrderedMap.h"
#include <memory>

namespace Game {
// What a device needs for some features.
class Hardware {
  public:
    Engine::OrderedMap<std::string, std::shared_ptr<HardwareData>> datas; // by feature
    bool IsOpen = true;                                                   // otherwise every device has all features
    void LoadConfig();
    DESCRIBE(Hardware, (), datas, IsOpen, LoadConfig)
};
} // namespace Game
