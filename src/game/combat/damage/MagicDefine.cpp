/*
 * Splits the enumeration's own source text into names and numbers once, on first use, and then
 * answers lookups both ways by searching the list from its start.
 */
#include "game/combat/damage/MagicDefine.h"
#include "engine/text/Text.h"
#include <algorithm>

namespace Game {
MagicDefine::MagicDefine() {
    using namespace Engine::Text;
    constexpr std::string_view Prefix = "magic_";

    int id = -1;
    for (const std::string_view enumerator : Pieces(MagicAttributeSource, ",")) {
        const auto nameAndId = Pieces(enumerator, "=");
        // Counts as the compiler does: after 402 an enumerator without a number gets 403, and
        // starting from -1 would give a first one 0.
        id = nameAndId.size() > 1 ? To<int>(nameAndId[1]) : id + 1;
        // Cuts off six characters without looking, so every enumerator must begin with the prefix.
        entries.push_back({id, TrimmedPart(nameAndId[0]).substr(Prefix.size())});
    }
}

const MagicDefine& MagicDefine::Instance() {
    static const MagicDefine instance;
    return instance;
}

int MagicDefine::GetIdFormString(std::string_view MagicName) const {
    const auto found = std::ranges::find(entries, MagicName, &Entry::name);
    return found == entries.end() ? -1 : found->id;
}

std::string_view MagicDefine::GetStringFromId(int ID) const {
    const auto found = std::ranges::find(entries, ID, &Entry::id);
    return found == entries.end() ? "" : found->name;
}
} // namespace Game
