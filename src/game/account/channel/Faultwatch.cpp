/*
 * Passes crash data on to CrashReporter, on Android alone. Exceptions in the log come in through a
 * listener that StartInitFaultwatch sets up, and are reported from the main thread.
 */
#include "game/account/channel/Faultwatch.h"
#include "engine/device/Device.h"
#include "engine/device/Reporting.h"
#include "engine/io/LogListener.h"
#include "engine/reflect/Register.h"
#include "engine/scene/App.h"

using namespace Engine;

REGISTER(FaultwatchForIOS)

namespace {
// Read only when the reporter starts, so SetURL has to come before StartInitFaultwatch.
std::string endpoint;

bool HasReporter() { return Device::Facts().platform == Platform::Android; }

// Errors that nobody caught are logged as exceptions, too. Any thread may log, but only the main one may report.
void OnLogEntry(std::string_view text, std::string_view stackTrace, Log::Kind kind) {
    if (kind != Log::Kind::Exception) return;
    // The views may not outlive this call, so the posted function takes copies. The platform is
    // checked when it runs, not when the entry is logged.
    App::Post([text = std::string(text), stackTrace = std::string(stackTrace)] {
        if (HasReporter()) CrashReporter::Report(text, stackTrace);
    });
}
} // namespace

void Faultwatch::StartInitFaultwatch(const std::string& appKey) {
    // Being static, the listener is made once, however often this is called; a second one would
    // report each exception twice.
    static const Log::Listener listener(OnLogEntry);
    if (HasReporter()) CrashReporter::Start(appKey, YourChannelId, endpoint);
}

void Faultwatch::SetURL(const std::string& url) { endpoint = url; }

void Faultwatch::SetUserIdentifier(const std::string& userIdentifier) {
    if (HasReporter() && !userIdentifier.empty()) CrashReporter::SetUser(userIdentifier);
}

void Faultwatch::AddExtraData(const std::string& key, const std::string& value) {
    if (HasReporter()) CrashReporter::SetValue(key, value);
}

void Faultwatch::RemoveExtraData(const std::string& key) {
    if (HasReporter() && !key.empty()) CrashReporter::RemoveValue(key);
}

void Faultwatch::LeaveBreadcrumb(const std::string& breadcrumb) {
    if (HasReporter() && !breadcrumb.empty()) CrashReporter::LeaveBreadcrumb(breadcrumb);
}

void Faultwatch::SetLogging(int lines) {
    if (HasReporter()) CrashReporter::SetLogLines(lines);
}
