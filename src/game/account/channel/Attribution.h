#pragma once
#include "engine/reflect/Describe.h"
#include <map>
#include <string>
#include <string_view>

namespace Game {
// Tells advertisers through which advertisement a player came, and how far she gets. Scripts know these methods as
// those of Game.App.
class Attribution {
  public:
    using Text = const std::string&;
    using Fields = std::map<std::string, std::string>;

    // An event, as the channel's SDK takes it.
    struct Event {
        std::string eventName;
        Fields eventValue;

        DESCRIBE(Event, (), eventName, eventValue)
    };

    static constexpr std::string_view SdkMethod = "addTrackEvent";

    // Logs an event. In Taiwan, Korea and the USA the channel's SDK gets it, too.
    static void Report(Text eventname, const Fields& eventfields);
    // The same with one field: in Korea and the USA, and in the USA alone.
    static void ReportKR(Text eventname, Text field);
    static void ReportUS(Text eventname, Text field);
};
} // namespace Game
