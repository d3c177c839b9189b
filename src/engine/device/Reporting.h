/*
 * Turns typed calls about crashes and advertising into plain strings: a service, what it is told,
 * and a list of details. CrashReporter and AdTracking pass these to Reporting::Tell, which raises
 * the event that WhenTold returns. Listeners can tell reports apart only by these texts and the
 * details by their position, so changing a text or an order changes what listeners see.
 */
#pragma once
#include "engine/routine/Event.h"
#include <string>
#include <vector>

namespace Engine {
// What the game tells the services that watch crashes, advertising and use. None of them exists here, so it only
// reaches who listens. Main thread only.
class Reporting {
  public:
    // The service, what it is told, and the details.
    static Event<void(std::string, std::string, std::vector<std::string>)>& WhenTold();
    static void Tell(std::string service, std::string what, std::vector<std::string> details = {});
    DESCRIBE(Reporting, (), Tell)
};

struct CrashReporter {
    static void Start(const std::string& key, const std::string& channel, const std::string& region) {
        Tell("start", {key, channel, region});
    }

    static void SetUser(const std::string& user) { Tell("user", {user}); }

    static void SetValue(const std::string& key, const std::string& value) { Tell("value", {key, value}); }

    static void RemoveValue(const std::string& key) { Tell("remove value", {key}); }

    static void LeaveBreadcrumb(const std::string& text) { Tell("breadcrumb", {text}); }

    // Numbers travel as decimal text: 200 becomes "200".
    static void SetLogLines(int count) { Tell("log lines", {std::to_string(count)}); }

    static void Report(const std::string& error, const std::string& stackTrace) { Tell("error", {error, stackTrace}); }

  private:
    // Adds the service's name, so that every report from this struct goes out under "crashes".
    static void Tell(std::string what, std::vector<std::string> details) {
        Reporting::Tell("crashes", std::move(what), std::move(details));
    }
    DESCRIBE(CrashReporter, (), Start, SetUser, SetValue, RemoveValue, LeaveBreadcrumb, SetLogLines)
};

struct AdTracking {
    // The flag travels as the word "on" or "off".
    static void SetTracksInBackground(bool isOn) { Reporting::Tell("ads", "background", {isOn ? "on" : "off"}); }

    static void Start(const std::string& key, const std::string& channel) {
        Reporting::Tell("ads", "start", {key, channel});
    }

    static void Register(const std::string& account) { Reporting::Tell("ads", "register", {account}); }

    static void Login(const std::string& account) { Reporting::Tell("ads", "login", {account}); }

    // An amount of 600 gives the details {account, order, "600", currency}, always in this order.
    static void Pay(const std::string& account, const std::string& order, int amount, const std::string& currency) {
        Reporting::Tell("ads", "pay", {account, order, std::to_string(amount), currency});
    }
    DESCRIBE(AdTracking, (), Register, Login, Pay)
};
} // namespace Engine
