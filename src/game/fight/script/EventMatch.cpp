/*
 * Splits one comma-separated text into an event's weight and required characters, then tracks
 * which of these have been found.
 */
#include "game/fight/script/EventMatch.h"
#include "core/Logger.h"
#include <algorithm>

using namespace Engine;

void EventMatch::SetValue(MachineEvent event, std::string_view text) {
    eventid = std::move(event);
    matches.clear();

    const std::vector<std::string> pieces = Text::Split(text, ",");
    // A missing or unreadable weight becomes 0 and is not logged.
    rate = pieces.empty() ? 0 : Text::Try<std::uint32_t>(pieces[0]).value_or(0);
    for (std::size_t i = 1; i < pieces.size(); ++i) {
        if (const auto id = Text::Try<std::uint32_t>(pieces[i]))
            matches.push_back({.girlid = *id});
        else
            Game::Logger::Error("events {0}is wrong :{1}", eventid.name, text);
    }
}

void EventMatch::SetGirlID(std::uint32_t id, int index) {
    for (GirlMatch& girl : matches)
        if (girl.girlid == id) girl = {.girlid = id, .isMatch = true, .girlIndex = index};
}

// An event that requires no characters matches at once, since all_of is true for an empty list.
bool EventMatch::isMatch() const { return std::ranges::all_of(matches, &GirlMatch::isMatch); }

void EventMatch::ClearMatch() {
    // girlIndex keeps its old value, so it counts only while isMatch is set.
    for (GirlMatch& girl : matches) girl.isMatch = false;
}
