/*
 * Holds the one event that all reports pass through; it is made on first use, so listeners may
 * subscribe before anything is told.
 */
#include "engine/device/Reporting.h"
#include "engine/reflect/Register.h"

namespace Engine {
REGISTER(Reporting, CrashReporter, AdTracking)

Event<void(std::string, std::string, std::vector<std::string>)>& Reporting::WhenTold() {
    static Event<void(std::string, std::string, std::vector<std::string>)> told;
    return told;
}

void Reporting::Tell(std::string service, std::string what, std::vector<std::string> details) {
    WhenTold()(std::move(service), std::move(what), std::move(details));
}
} // namespace Engine
