/*
 * Runs signed lists through their life on real files: a release is signed in a server folder,
 * offered to a device folder, and then texts are checked against what the device has stored. The
 * fixture sets the maker's key and the app folder, and each test places a shipped list first if it
 * needs one. The device folder gets only lists, since the checks hash the texts directly and no
 * bundle is opened.
 */
#include "app/devtools/build/Signing.h"
#include "engine/Error.h"
#include "engine/io/File.h"
#include "engine/text/Text.h"
#include "game/assets/bundles/BundleTrust.h"
#include "game/package/Dir.h"
#include <gtest/gtest.h>

using namespace Engine;
using namespace Game;

namespace {
struct BundleTrustTest : testing::Test {
    const std::string base = Path::DataFolder();
    const std::string device = base + "/device/";
    const SigningKey maker{Bytes(32, 1)};

    BundleTrustTest() {
        Path::SetFolders({.app = base + "/app"});
        // This also empties the cache of parsed lists, which outlives a single test.
        BundleTrust::SetKey(maker.Public());
    }

    // Returns the list of a release whose "lua.u" has this text.
    static Bytes Sign(const SigningKey& key, int serial, std::string_view text, const std::string& folder) {
        // Releases share the server folder, so each one overwrites the file and list of the last;
        // the returned bytes are what remains of it.
        Folder::Create(folder);
        File::Write(folder + "lua.u", text);
        key.SignFolder(folder, {serial});
        return File::ReadBytes(folder + "bundles.signed");
    }

    Bytes Release(int serial, std::string_view text) const { return Sign(maker, serial, text, base + "/server/"); }

    bool Opens(std::string_view text) const {
        return BundleTrust::IsTrusted("lua.u", Sha256(Text::BytesOf(text)), device);
    }
};

TEST_F(BundleTrustTest, RefusesForgedAndOlderLists) {
    // With serial 2 shipped, release 1 is refused although the device has no list yet. The second
    // offer of release 4 takes the early return for an identical list.
    Sign(maker, 2, "shipped", Dir::GetStreamingAssetsPath());
    EXPECT_THROW(BundleTrust::Offer(Release(1, "older than the package"), device).Accept(), Error);
    BundleTrust::Offer(Release(4, "four"), device).Accept();
    BundleTrust::Offer(Release(4, "four"), device).Accept();

    Bytes changed = Release(5, "five");
    // The last byte belongs to the signed text, so the signature no longer fits it.
    changed.back() ^= 1;
    const Bytes foreign = Sign(SigningKey(Bytes(32, 2)), 5, "five", base + "/thief/");
    // In turn: older than the stored 4, altered, signed with another key, too short for a
    // signature, and a signature's length without any text.
    for (const Bytes& list : {Release(3, "three"), changed, foreign, Bytes(), Bytes(64)})
        EXPECT_THROW(BundleTrust::Offer(list, device).Accept(), Error);

    EXPECT_NO_THROW(BundleTrust::Check("lua.u", Text::BytesOf("four"), device));
    EXPECT_THROW(BundleTrust::Check("setting.u", Text::BytesOf("four"), device), Error) << "under another name";
}

TEST_F(BundleTrustTest, AListForAnotherPackageDoesntLockTheDeviceOut) {
    const auto list = [&](int serial, const std::string& package, const std::string& folder) {
        // Sign writes "lua.u" with the package's name as its text; the second signing adds the
        // package to the list.
        Sign(maker, serial, package, folder);
        maker.SignFolder(folder, {serial, package});
        return File::ReadBytes(folder + "bundles.signed");
    };
    list(1, "10123 local new", Dir::GetStreamingAssetsPath());

    for (const std::string foreign : {"10123 local old", ""}) {
        const BundleTrust::Offer offer(list(9, foreign, base + "/server/"), device);
        EXPECT_NO_THROW(offer.Check("lua.u", Text::BytesOf(foreign))) << "it is the maker's all the same";
        EXPECT_THROW(offer.Accept(), Error);
    }
    // Serial 5 passes after the refused 9, which shows that a refused Accept stores nothing.
    EXPECT_NO_THROW(BundleTrust::Offer(list(5, "10123 local new", base + "/server/"), device).Accept());

    list(2, "10124 local new", Dir::GetStreamingAssetsPath()); // the next app is installed over it
    // The stored list has serial 5 but is for 10123, so only the shipped serial 2 counts: 1 is too
    // old and 3 is accepted.
    EXPECT_THROW(BundleTrust::Offer(list(1, "10124 local new", base + "/server/"), device), BundleTrust::OutdatedList);
    EXPECT_NO_THROW(BundleTrust::Offer(list(3, "10124 local new", base + "/server/"), device).Accept());
}

TEST_F(BundleTrustTest, OpensEarlierBundlesUntilThePatchIsWhole) {
    BundleTrust::Offer(Release(1, "one"), device).Accept();
    BundleTrust::Offer(Release(2, "two"), device).Accept();
    BundleTrust::Offer(Release(3, "new"), device).Accept();
    // The lists 1 and 2 are now among the earlier ones, which IsTrusted searches but Check does
    // not.
    EXPECT_TRUE(Opens("one") && Opens("two") && Opens("new"));
    EXPECT_THROW(BundleTrust::Check("lua.u", Text::BytesOf("two"), device), Error) << "no download of an earlier one";

    BundleTrust::Commit(device);
    EXPECT_FALSE(Opens("one") || Opens("two"));
    EXPECT_TRUE(Opens("new"));
}
} // namespace
