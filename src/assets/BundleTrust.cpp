/*
 * Decides whether a bundle may be opened, by looking up its hash and name in a signed list beside
 * it. NeedsTrust tells whether the question arises, and IsTrusted answers it. ListOf builds the
 * text for signing from the same LineOf that IsTrusted looks for, so a change to that format makes
 * every list signed before useless.
 */
#include "assets/BundleTrust.h"
#include "engine/io/File.h"
#include "engine/io/Signature.h"
#include "engine/text/Text.h"
#include <algorithm>

namespace Game::BundleTrust {
using namespace Engine;
// Empty means that none was set, and Key then turns to the shipped file.
static Bytes key;

void SetKey(BytesView publicKey) { key.assign(publicKey.begin(), publicKey.end()); }

// Reads the shipped file anew at each call while no key is set. With neither source the result is
// empty.
static Bytes Key() {
    const std::string shipped = Path::AppFolder() + "/bundles.key";
    return key.empty() && File::Exists(shipped) ? Text::FromHex(Text::Trim(File::ReadText(shipped))) : key;
}

// The folder is joined to the file name as it stands, so it must end in a separator: "data" would
// give "databundles.signed".
bool NeedsTrust(const Bundle& bundle, const std::string& folder) {
    return File::Exists(folder + std::string(FileName)) ||
           std::ranges::any_of(bundle.Paths(), [](const std::string& path) {
               return path.starts_with("assets/_game/luagen/") || path.find(".lua") != path.npos;
           });
}

static std::string LineOf(const Bundle& bundle) { return Text::HexLower(bundle.Sha256()) + " " + bundle.Name(); }

// A missing file, or one of fewer than 64 bytes, gives false; the size check must come before
// first() and subspan(), which have undefined behaviour beyond the end.
bool IsTrusted(const Bundle& bundle, const std::string& folder) {
    constexpr std::size_t signature = 64;
    const std::string file = folder + std::string(FileName);
    if (!File::Exists(file)) return false;
    const Bytes signedList = File::ReadBytes(file);
    if (signedList.size() < signature) return false;
    const BytesView all = signedList, list = all.subspan(signature);
    // The signature covers the bytes after the first 64 exactly as stored, so even a changed line
    // ending breaks it. The text is searched only once this holds.
    if (!IsSigned(list, all.first(signature), Key())) return false;
    const std::string text = Text::FromBytes(list);
    // Whole lines are compared, hash and name together, so a renamed bundle fails even with its
    // content unchanged.
    return std::ranges::count(Text::Pieces(text, "\n"), std::string_view(LineOf(bundle))) > 0;
}

std::string ListOf(std::span<const Ref<Bundle>> bundles) {
    std::string text;
    for (auto& bundle : bundles) text += LineOf(*bundle) + "\n";
    return text;
}
} // namespace Game::BundleTrust
