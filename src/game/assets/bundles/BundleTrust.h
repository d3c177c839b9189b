#pragma once
#include "engine/Error.h"
#include "engine/io/Hash.h"
#include <memory>

namespace Engine {
class Bundle;
}

// Proves that files come from the game's maker. The file "bundles.signed" of a package or patch server is a 64-byte
// Ed25519 signature and the text that it signs:
//
//     serial 1798296999000          larger with each release of the same package
//     package 10123 new             the version code and style of the package that the files are for
//     9f86d081…0f00a08 lua.u        the SHA-256 and name of each file, as it is served
//
// A patcher fetches this list first and accepts the `Offer`, `Check`s each download before it replaces a file, and
// `Commit`s when it has all. The asset loader asks again whenever it opens a bundle. Folders end in "/". Any thread may
// call.
namespace Game::BundleTrust {
inline constexpr std::string_view FileName = "bundles.signed";

// Sets the maker's public key. Unless set, it is the one that the package ships in the file "bundles.key", in hex.
void SetKey(Engine::BytesView publicKey);
Engine::Bytes Key();

// The server has gone back to an earlier release.
class OutdatedList : public Engine::Error {
  public:
    using Engine::Error::Error;
};

// A downloaded list that isn't stored yet. It can prove what came with it before the device commits itself to it:
//
//     const Offer offer(list, folder);
//     offer.Check("version.data", manifest);
//     offer.Accept();
class Offer {
  public:
    // Throws if the maker hasn't signed the list, and an OutdatedList if it is older than the stored or the shipped one
    // of the same package.
    Offer(Engine::BytesView signedList, const std::string& folder);
    ~Offer();

    // Throws unless the list has this name with the digest of these bytes.
    void Check(std::string_view name, Engine::BytesView bytes) const;
    // Stores the list as the folder's newest. Throws, and changes nothing, if it is for another package than the
    // shipped list. Bundles of earlier lists still open, so half a patch leaves a game that starts.
    void Accept() const;

  private:
    struct Content;

    const std::unique_ptr<const Content> content;
};

// Forgets all lists of the folder but the newest.
void Commit(const std::string& folder);

// Returns true if the folder has a list that can be read.
bool HasList(const std::string& folder);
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
// Returns true if a file of the folder can't be what the maker has signed for, here or in the package. Without any list
// that can be read nobody can tell, and it returns false.
bool IsDamaged(std::string_view name, const std::string& folder);
} // namespace Game::BundleTrust
