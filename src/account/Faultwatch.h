#pragma once
#include "engine/device/Reporting.h"

// The crash reporter.
class Faultwatch {
  public:
    static void AddExtraData(const std::string& key, const std::string& value) { // goes with every report from now on
        Engine::CrashReporter::SetValue(key, value);
    }

    static void RemoveExtraData(const std::string& key) { Engine::CrashReporter::RemoveValue(key); }

    static void SetUserIdentifier(const std::string& user) { Engine::CrashReporter::SetUser(user); }
};
