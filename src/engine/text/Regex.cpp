/*
 * Wraps an RE2 expression for tests, searches, splits and replacements. Walk goes from match to
 * match; Find, FindAll and Split collect what they need from it, and Replace joins the pieces of
 * Split again.
 */
#include "engine/text/Regex.h"
#include "engine/Error.h"
#include <re2/re2.h>

namespace Engine::Text {
Regex::Regex(std::string_view text, Case letters) {
    re2::RE2::Options options;
    // RE2 would otherwise also write the error to its log; here it is only thrown.
    options.set_log_errors(false);
    options.set_case_sensitive(letters == Exact);
    expression = std::make_unique<re2::RE2>(re2::StringPiece(text.data(), text.size()), options);
    if (!expression->ok()) throw Error("not a regular expression: " + std::string(text) + ": " + expression->error());
}

// These stand here because the header only declares RE2, and unique_ptr needs the whole class to
// destroy one.
Regex::Regex(Regex&&) noexcept = default;
Regex& Regex::operator=(Regex&&) noexcept = default;
Regex::~Regex() = default;

bool Regex::MatchesWhole(std::string_view text) const {
    return re2::RE2::FullMatch(re2::StringPiece(text.data(), text.size()), *expression);
}

bool Regex::Occurs(std::string_view text) const {
    return re2::RE2::PartialMatch(re2::StringPiece(text.data(), text.size()), *expression);
}

// Calls the function with the groups of each match and the place behind it, until it returns false.
template <class Function>
void Regex::Walk(std::string_view text, Function&& function) const {
    const re2::StringPiece all(text.data(), text.size());
    std::vector<re2::StringPiece> groups(static_cast<std::size_t>(expression->NumberOfCapturingGroups()) + 1);
    // The end of the text is also a place to search from, since an empty match can stand there.
    for (std::size_t from = 0; from <= text.size();) {
        // The whole text is passed along with the place, so that "^" and "\b" still see what
        // stands before it.
        if (!expression->Match(all, from, text.size(), re2::RE2::UNANCHORED, groups.data(),
                               static_cast<int>(groups.size())))
            return;
        const auto start = static_cast<std::size_t>(groups[0].data() - text.data());
        if (!function(groups, start)) return;
        from = start + groups[0].size();
        // Without this step an empty match would be found at the same place for ever. Bytes of the
        // form 10xxxxxx belong to the same UTF-8 character and are skipped with it.
        if (groups[0].empty()) // goes on behind the next character
            do ++from;
            while (from < text.size() && (text[from] & 0xC0) == 0x80);
    }
}

std::vector<Regex::Groups> Regex::FindAll(std::string_view text) const {
    std::vector<Groups> found;
    Walk(text, [&](const auto& groups, std::size_t) {
        Groups& match = found.emplace_back();
        // A group that took no part in the match has no data; it becomes an empty text, so that
        // the later groups keep their numbers.
        for (const re2::StringPiece& group : groups) match.emplace_back(group.data() ? group.as_string() : "");
        return true;
    });
    return found;
}

Regex::Groups Regex::Find(std::string_view text) const {
    Groups found;
    Walk(text, [&](const auto& groups, std::size_t) {
        for (const re2::StringPiece& group : groups) found.emplace_back(group.data() ? group.as_string() : "");
        return false;
    });
    return found;
}

std::vector<std::string> Regex::Split(std::string_view text) const {
    std::vector<std::string> pieces;
    std::size_t from = 0;
    Walk(text, [&](const auto& groups, std::size_t start) {
        pieces.emplace_back(text.substr(from, start - from));
        from = start + groups[0].size();
        return true;
    });
    pieces.emplace_back(text.substr(from));
    return pieces;
}

std::string Regex::Replace(std::string_view text, std::string_view with) const {
    std::string changed;
    const auto pieces = Split(text);
    // There is one piece more than there are matches, so `with` goes in once for each match:
    // replacing "x*" in "ab" with "-" gives "-a-b-".
    for (std::size_t i = 0; i < pieces.size(); ++i) (i ? changed.append(with) : changed) += pieces[i];
    return changed;
}
} // namespace Engine::Text
