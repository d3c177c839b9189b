/*
 * Logs tracking events and passes them as JSON to the channel's SDK through Login::CallNRVMethod.
 * The language in use stands for the country. The methods with one field check it before they call
 * Report, so in other languages they don't even log.
 */
#include "game/account/channel/Attribution.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"
#include "engine/text/Json.h"
#include "game/account/Login.h"
#include "game/config/settings/Localization.h"

REGISTER_AS(Game::Attribution::Event, "Game.App.NRVAFParams")

namespace Game {
void Attribution::Report(Text eventname, const Fields& eventfields) {
    Logger::Info("AppFlysEvent Name : {0}", eventname);
    for (const auto& [key, value] : eventfields) Logger::Info("AppFlysEvent List : {0} - {1}", key, value);

    const LangType language = Localization::GetLang();
    // The log lines above are written in every language; this return holds back the SDK call
    // alone.
    if (language != LangType::zh_TC && language != LangType::ko_KR && language != LangType::en_US) return;

    const std::string json = Engine::Json::Write(Event{eventname, eventfields});
    Logger::Info("call CallNRVMethod addTrackEvent params : {0}", json);
    Login::CallNRVMethod(std::string(SdkMethod), json, "");
}

void Attribution::ReportKR(Text eventname, Text field) {
    // The event's name also serves as the key of its one field.
    if (Localization::GetLang() == LangType::ko_KR)
        Report(eventname, {{eventname, field}});
    else
        ReportUS(eventname, field);
}

void Attribution::ReportUS(Text eventname, Text field) {
    if (Localization::GetLang() == LangType::en_US) Report(eventname, {{eventname, field}});
}
} // namespace Game
