#pragma once
#include "engine/reflect/Describe.h"
#include <string>

namespace Morvane::test::autotest {
// The recorder's native library, which measures on Android. Elsewhere nothing here does anything.
class QtrayNativeInterface {
  public:
    enum Channel {
        PERFORMANCE_CQTRAY_HOOK = 128,
        PERFORMANCE_CQTRAY_BASIC = 256,
        PERFORMANCE_CQTRAY_MEMORY = 512,
        PERFORMANCE_CQTRAY_WWISE = 1024,
        PERFORMANCE_CQTRAY_STACK = 2048,
        PERFORMANCE_CQTRAY_ALL = 3968
    };

    // Measures into a recording's folder. The first start loads the library on another thread, and measuring begins
    // when that is done, unless it was stopped meanwhile.
    static void Start(const std::string& report_output_path, bool resource, bool basic, bool memory, bool wwise,
                      bool stack);
    static void Stop();

    static void OnStart();
    static void OnUpdate(int frameIndex);
    static void OnLevelWasLoaded(int level);

    static std::string GetAppPackageName();
    static std::string GetCurrentLevelName();

    DESCRIBE(QtrayNativeInterface, (), Start, Stop, OnStart, OnUpdate, OnLevelWasLoaded, GetAppPackageName,
             GetCurrentLevelName)
};
} // namespace Morvane::test::autotest
