#pragma once
#include <algorithm>
#include <string>
#include <string_view>

namespace Engine::Text {
// Returns in how many places the words differ, whatever their case: by a letter too many, too few or wrong, or by two
// neighbours that have changed places.
int Distance(std::string_view a, std::string_view b);

// Returns the word that the wrong one was most likely meant to be, or nothing if none resembles it.
template <class Words>
std::string_view Nearest(const Words& words, std::string_view wrong) {
    const int length = static_cast<int>(wrong.size());
    int best = std::min(std::max(2, length / 3) + 1, length); // one letter in common at least
    std::string_view nearest;
    for (const std::string_view word : words) {
        const int distance = Distance(wrong, word);
        if (distance >= best) continue;
        best = distance;
        nearest = word;
    }
    return nearest;
}

// Returns "; did you mean …?" with that word, or nothing.
template <class Words>
std::string Suggestion(const Words& words, std::string_view wrong) {
    const std::string_view nearest = Nearest(words, wrong);
    return nearest.empty() ? "" : "; did you mean \"" + std::string(nearest) + "\"?";
}
} // namespace Engine::Text
