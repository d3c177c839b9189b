/*
 * Joins a tag, values and the real time into one log line.
 */
#include "features/cafe/grid/TaggedLog.h"
#include <vector>

namespace Game {
std::string TaggedLog::Join(std::string_view tag, std::span<const Engine::Text::Argument> values) {
    std::string line(tag);
    line += '\t';
    for (const Engine::Text::Argument& value : values) line += value.Default() + '\t';
    // The last value's tab and this one leave an empty column before the time.
    return line + '\t' + Engine::Text::Of(Engine::Time::Real());
}

// Drops empty values from the end only: 5, empty, 7, empty becomes 5, empty, 7.
std::string TaggedLog::LineOf(std::string_view tag, std::span<const Engine::Value> values) {
    while (!values.empty() && !values.back().HeldType()) values = values.first(values.size() - 1);
    const std::vector<Engine::Text::Argument> list(values.begin(), values.end());
    return Join(tag, list);
}
} // namespace Game
