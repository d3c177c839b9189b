#include "game/config/settings/TextFilterTb.h"
#include "core/text/TableText.h"
#include "engine/text/Text.h"
#include "game/account/social/TextFilter.h"
#include <algorithm>

namespace Game {
void DoTextFilterTb::ToObject(Lengths& indexes, Words& words) {
    const std::string text = TableText::Load("Language/ignore/textfilter.txt");
    for (const std::string& line : Engine::Text::SplitAtAny(text, "\r\n", Engine::Text::Empty::Drop)) {
        const auto plain = TextFilter::ToDBC(Engine::Text::Units(Engine::Text::Lower(line)));
        for (const std::u16string& word : subStrOver32(plain)) {
            indexes.GetOrAdd(word[0]) |= 1u << (word.size() - 1);
            auto& list = words.GetOrAdd(static_cast<int>(word.size())).GetOrAdd(word[0]);
            if (std::ranges::find(list, word) == list.end()) list.push_back(word);
        }
    }
}

std::vector<std::u16string> DoTextFilterTb::subStrOver32(const std::u16string& text) {
    constexpr std::size_t Most = 32;
    const std::size_t count = std::max<std::size_t>((text.size() + Most - 1) / Most, 1);
    std::size_t size = text.size() / count;
    if (text.size() - size * (count - 1) > Most) ++size; // the last piece takes the rest
    std::vector<std::u16string> pieces;
    for (std::size_t i = 0; i + 1 < count; ++i) pieces.push_back(text.substr(i * size, size));
    pieces.push_back(text.substr((count - 1) * size));
    return pieces;
}
} // namespace Game
