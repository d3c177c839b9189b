/*
 * Reads settings text in one pass into sections of keys and values, and answers lookups from them.
 * Load takes the text from TableText, and so from whichever source is set there. A missing section
 * or key is no error: it gives the default or an empty list.
 */
#include "core/text/IniFile.h"
#include "core/text/TableText.h"
#include "engine/text/Text.h"

namespace Text = Engine::Text;

IniFile IniFile::Load(std::string szPath) {
    if (szPath.find(".json") == szPath.npos && szPath.find(".bytes") == szPath.npos) szPath += ".txt";
    return IniFile(Game::TableText::Load(szPath));
}

// "a==b=c" is the value "b=c" under "a".
static std::pair<std::string_view, std::string_view> SplitAtEquals(std::string_view line) {
    // Each std::min turns "not found" into the line's length, so the cuts stay in range. "=e"
    // becomes the key "e" without a value.
    line.remove_prefix(std::min(line.find_first_not_of('='), line.size()));
    const std::size_t end = std::min(line.find('='), line.size());
    const std::size_t value = std::min(line.find_first_not_of('=', end), line.size());
    return {line.substr(0, end), line.substr(value)};
}

IniFile::IniFile(std::string_view text) {
    // Null until the first section line, so lines above it are dropped. It points into m_DicData,
    // which grows only where this pointer is set anew.
    Section* section = nullptr;
    for (const std::string& piece : Text::SplitAtAny(text, "\r\n", Text::Empty::Drop)) {
        const std::string_view line = Text::TrimmedPart(piece);
        if (line.starts_with('[')) {
            // Drops the first and the last character without looking at the last: "[abc" is named
            // "ab". A lone "[" gives an empty name.
            const std::string name(line.substr(1, line.size() > 2 ? line.size() - 2 : 0));
            section = &(m_DicData[name] = {}); // a repeated section starts anew
        } else if (section) {
            const auto [key, value] = SplitAtEquals(line);
            // A line without a value changes nothing, so "a=" leaves an earlier "a = 1" as it is.
            if (!key.empty() && !value.empty())
                (*section)[std::string(Text::TrimmedPart(key))] = Text::TrimmedPart(value);
        }
    }
}

std::string IniFile::GetString(std::string_view szSec, std::string_view szKey, std::string_view szDefault) const {
    const Section* section = m_DicData.Find(szSec);
    const std::string* value = section ? section->Find(szKey) : nullptr;
    return std::string(value ? *value : szDefault);
}

std::vector<std::string> IniFile::GetKeys(std::string_view szSec) const {
    std::vector<std::string> keys;
    if (const Section* section = m_DicData.Find(szSec))
        for (auto& [key, value] : *section) keys.push_back(key);
    return keys;
}

// Goes through the section in the same order as GetKeys, so equal indexes belong together.
std::vector<std::string> IniFile::GetValues(std::string_view szSec) const {
    std::vector<std::string> values;
    if (const Section* section = m_DicData.Find(szSec))
        for (auto& [key, value] : *section) values.push_back(value);
    return values;
}
