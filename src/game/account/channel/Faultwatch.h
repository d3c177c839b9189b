#pragma once
#include "engine/scene/Component.h"
#include <string>

// The crash reporter, which exists on Android only. Empty user ids, keys to remove and breadcrumbs are ignored.
class Faultwatch {
  public:
    // Starts to report exceptions. The key comes from the build's settings.
    static void StartInitFaultwatch(const std::string& appKey);
    // Selects, before the start, where reports go: "internal_us" or "internal_cn".
    static void SetURL(const std::string& url);
    static void SetUserIdentifier(const std::string& userIdentifier);
    // The value goes with every report from now on.
    static void AddExtraData(const std::string& key, const std::string& value);
    static void RemoveExtraData(const std::string& key);
    static void LeaveBreadcrumb(const std::string& breadcrumb);
    // Sets how many lines of the log a report carries.
    static void SetLogging(int lines);

    static inline std::string YourChannelId;
};

// Scenes of the iOS build name it; it does nothing.
class FaultwatchForIOS : public Engine::Component {
    DESCRIBE_CLASS(FaultwatchForIOS, (Engine::Component)) {}
};
