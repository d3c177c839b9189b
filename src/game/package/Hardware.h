#pragma once
#include "engine/containers/OrderedMap.h"
#include "game/config/records/System.h"
#include <memory>

namespace Game {
// What a device needs for some features: memory, and not to be one of certain models.
class Hardware {
  public:
    Engine::OrderedMap<std::string, std::shared_ptr<HardwareData>> datas; // by feature
    bool IsOpen = true;                                                   // otherwise every device has all features

    static std::shared_ptr<Hardware> Get();
    void LoadConfig();
    int GetMemorySize() const; // the device's, in megabytes
    static bool IsSupport(const std::string& feature);

    std::shared_ptr<HardwareData> GetData(const std::string& feature); // a missing one is made

    void SetMomory(const std::string& feature, int megabytes) { GetData(feature)->Momory = megabytes; }

    void SetPhone(const std::string& feature, const std::string& models) { GetData(feature)->Phone = models; }

    void AddPhone(const std::string& feature, const std::string& model);
    void RemovePhone(const std::string& feature, const std::string& model);

    DESCRIBE(Hardware, (), datas, IsOpen, Get, LoadConfig, GetMemorySize, IsSupport, GetData, SetMomory, SetPhone,
             AddPhone, RemovePhone)
};
} // namespace Game
