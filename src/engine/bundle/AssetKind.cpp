/*
 * Keeps the list of kinds that static objects enter as they are built, and picks from it the
 * reader for a file. The choice goes by the file's ending and by whether the kind's class fits the
 * wanted one.
 */
#include "engine/bundle/AssetKind.h"
#include "engine/bundle/AssetStore.h"
#include "engine/io/File.h"
#include "engine/reflect/Type.h"
#include "engine/text/Text.h"
#include <algorithm>

namespace Engine {
// Built on first use and never freed, so static kinds can enter in whatever order their files are
// initialised.
static std::vector<const AssetKind*>& Kinds() {
    static auto& kinds = *new std::vector<const AssetKind*>;
    return kinds;
}

AssetKind::AssetKind(std::initializer_list<std::string_view> e, const Type& (*t)(), Reader r)
    : endings(e), type(t), read(r) {
    Kinds().push_back(this);
}

// Data assets and controllers are known by their base class; which one it is shows when it has been read.
bool AssetKind::Gives(const Type& wanted) const { return type().Is(wanted) || wanted.Is(type()); }

const AssetKind* AssetKind::For(std::string_view path, const Type& wanted) {
    const std::string ending(Path::EndingOf(path));
    const auto isMeant = [&](std::string_view one) { return Text::EqualInAnyCase(one, ending); };
    const AssetKind* rest = nullptr;
    bool known = false;
    for (const AssetKind* kind : Kinds()) {
        const bool takes = std::ranges::any_of(kind->endings, isMeant);
        if (takes && kind->Gives(wanted)) return kind;
        known |= takes;
        if (std::ranges::find(kind->endings, "") != kind->endings.end() && kind->Gives(wanted)) rest = kind;
    }
    // A catch-all kind steps in only when no kind lists the ending; a known ending asked for as an
    // unfit class gives null.
    return known ? nullptr : rest;
}

std::vector<std::string_view> AssetKind::EndingsOf(const Type& wanted) {
    std::vector<std::string_view> all;
    for (const AssetKind* kind : Kinds())
        if (kind->Gives(wanted)) all.insert(all.end(), kind->endings.begin(), kind->endings.end());
    return all;
}

Bytes AssetFile::Beside(std::string_view ending) const {
    return store.BytesOf(std::string(path).append(ending)).value_or(Bytes());
}
} // namespace Engine
