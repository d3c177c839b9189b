#pragma once
#include "engine/bundle/Bundle.h"
#include <span>

// Bundles with scripts are opened only when the maker has signed for them; where he has signed for any, that holds for
// all. The file "bundles.signed" beside the bundles
// is a 64-byte Ed25519 signature and the text that it signs: a line "SHA-256 name" for each bundle.
namespace Game::BundleTrust {
inline constexpr std::string_view FileName = "bundles.signed";
// The maker's public key. Unless set, it is the one that the package ships in the file "bundles.key", in hex.
void SetKey(Engine::BytesView publicKey);

bool NeedsTrust(const Engine::Bundle& bundle, const std::string& folder);
bool IsTrusted(const Engine::Bundle& bundle, const std::string& folder);
std::string ListOf(std::span<const Engine::Ref<Engine::Bundle>> bundles); // the text to sign
} // namespace Game::BundleTrust
