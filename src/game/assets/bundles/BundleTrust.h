#pragma once
#include "engine/io/Hash.h"

namespace Engine {
class Bundle;
}

// Proves that files come from the game's maker. The file "bundles.signed" of a package or patch server is a 64-byte
// Ed25519 signature and the text that it signs:
//
//     serial 1798296999000          larger with each release
//     9f86d081…0f00a08 lua.u        the SHA-256 and name of each file, as it is served
//
// A patcher fetches this list first and `Accept`s it, `Check`s each download before it replaces a file, and `Commit`s
// when it has all. The asset loader asks again whenever it opens a bundle. Folders end in "/". Any thread may call.
namespace Game::BundleTrust {
inline constexpr std::string_view FileName = "bundles.signed";

// Sets the maker's public key. Unless set, it is the one that the package ships in the file "bundles.key", in hex.
void SetKey(Engine::BytesView publicKey);
Engine::Bytes Key();

// Stores a downloaded list in the folder. Throws, and changes nothing, if the maker hasn't signed it or it is older
// than the stored or the shipped one. Bundles of earlier lists still open, so half a patch leaves a game that starts.
void Accept(Engine::BytesView signedList, const std::string& folder);
// Forgets all lists of the folder but the newest.
void Commit(const std::string& folder);

// Returns true if the folder's newest list has this name; the second asks for this digest too.
bool Lists(std::string_view name, const std::string& folder);
bool IsCurrent(std::string_view name, const Engine::Sha256Digest& digest, const std::string& folder);
// These throw unless that holds for the downloaded bytes, or the file at `path`.
void Check(std::string_view name, Engine::BytesView bytes, const std::string& folder);
void CheckFile(std::string_view name, const std::string& path, const std::string& folder);

// Returns true if the bundle has scripts, or the maker has signed for any bundle of the folder.
bool NeedsTrust(const Engine::Bundle& bundle, const std::string& folder);
// Like IsCurrent, but the earlier lists that have not been forgotten count too.
bool IsTrusted(std::string_view name, const Engine::Sha256Digest& digest, const std::string& folder);
} // namespace Game::BundleTrust
