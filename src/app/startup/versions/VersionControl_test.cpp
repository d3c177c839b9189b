/*
 * Checks the manifest's binary format, its conversion from the older archive and its lookups, then
 * the update code that compares two manifests, the updater's saved settings and the checksum
 * cache. The format tests share byte strings put together from Head, Packs, Names, Assets and
 * Records, so a mistake made alike in reader and writer still shows. Tests of failures look at the
 * result, at the logged errors and at the state left behind. Several tests write real files to the
 * storage folder and load them again through the code under test.
 */
#include "app/startup/versions/CRCCache.h"
#include "app/startup/versions/UpdaterCommon.h"
#include "app/startup/versions/UpdaterDB.h"
#include "app/startup/versions/VersionControl.h"
#include "engine/io/Compress.h"
#include "engine/io/File.h"
#include "engine/io/Settings.h"
#include "engine/text/Text.h"
#include "game/package/Dir.h"
#include "game/package/PackageInfo.h"
#include "testing/FullDisk.h"
#include "testing/Log.h"
#include <filesystem>
#include <gmock/gmock.h>

namespace {
using namespace Engine;
using namespace Game;
using testing::ElementsAre, testing::IsEmpty, testing::SizeIs;

// Written out by hand.
const std::string Head = "03000000 39000000";                           // version 3, build 57
const std::string Packs = "00000000 01000000"                           // packs 0 to 0, one record
                          "01 70  10000000 02000000 01  02 3737";       // "p": 16 bytes, 2 bundles, voice, hash "77"
// Their places give the indexes used below: "a.u" is 0 and "b.u" is 1.
const std::string Names = "02000000  03 612E75  03 622E75";             // "a.u", "b.u"
// The bytes are little-endian, so C2 41 C2 35 is the number 0x35C241C2, or 901923266 in decimal,
// as the JSON of the conversion test has it.
const std::string Assets = "01000000  C241C235 01000000";               // id 0x35C241C2 is in bundle 1
// The size is above 32 bits on purpose: a reader or writer that handled 4 bytes of it would lose
// the upper half.
const std::string Records = "01000000  03 612E75  0001000001000000"     // one record, "a.u", 2^32 + 256 bytes
                            "01 39  01000000 01000000  05000000 01 00"; // hash "9", needs bundle 1, flag 5, updated

// The spaces just group the digits for the eye and are dropped before decoding.
Bytes BytesOf(const std::string& hex) { return Text::FromHex(Text::Replace(hex, " ", "")); }

// Enters one asset, "Assets/" and the name, and then the record. A new name is appended to the
// manifest's list, so the order of these calls decides the indexes that `deps` must use.
void Add(VersionControl& manifest, const std::string& name, BundleNode node) {
    manifest.AddBundle("Assets/" + name, name);
    manifest.abinfo.Add(name, std::move(node));
}

TEST(VersionControl, ReadsAndWritesTheFile) {
    const Bytes file = BytesOf(Head + Packs + Names + Assets + Records);
    const auto manifest = VersionControl::FromBytes(file);
    ASSERT_TRUE(manifest);

    EXPECT_EQ(manifest->version, 3);
    EXPECT_EQ(manifest->buildVersion, 57);
    const PackFileInfo& pack = manifest->packInfo->files.at("p");
    EXPECT_EQ(std::tie(pack.size, pack.count, pack.isVoice, pack.hash), std::tuple(16, 2, true, "77"));
    // The asset holds index 1, which the list of names turns into "b.u".
    EXPECT_EQ(manifest->GetFileBundleName(0x35C241C2u), "b.u");
    const BundleNode& node = manifest->abinfo["a.u"];
    EXPECT_EQ(std::tie(node.size, node.hash, node.flag, node.updated, node.instream),
              std::tuple(0x1'0000'0100, "9", 5, true, false));
    // The record needs index 1. The bundle itself isn't part of this list, unlike that of
    // GetBundleDependAll.
    EXPECT_THAT(manifest->GetBundleDependList("a.u", ""), ElementsAre("b.u"));
    // Comparing whole files covers the order and width of each field, including those not looked
    // at above.
    EXPECT_EQ(manifest->ToBytes(), file);

    // The mark -1 replaces the entire pack part, with no list after it.
    const Bytes withoutPacks = BytesOf(Head + "FFFFFFFF" + Names + Assets + Records);
    EXPECT_FALSE(VersionControl::FromBytes(withoutPacks)->packInfo);
    EXPECT_EQ(VersionControl::FromBytes(withoutPacks)->ToBytes(), withoutPacks);
    // No bytes at all are a valid, empty manifest; a null result would crash here.
    EXPECT_EQ(VersionControl::FromBytes({})->GetBundleCount(), 0);
}

TEST(VersionControl, ADamagedFileChangesNothing) {
    const Bytes whole = BytesOf(Head + Packs + Names + Assets + Records);
    // Each of these breaks one rule while the rest stays well-formed. The two billion packs come
    // with an empty list, so just the limit on the number can refuse them. The names are replaced
    // in the hex text, spaces included, and thus before BytesOf removes those.
    std::vector<Bytes> files = {
        BytesOf(Head + Packs + "FFFFFF7F"),                               // more names than there is room for
        BytesOf(Head + Packs + "FFFFFFFF"),                               // a negative count
        BytesOf(Head + "FFFFFF7F 00000000" + Names + Assets + Records),   // two billion packs
        BytesOf(Head + Packs + "01000000 01 FF" + Assets + Records),      // no UTF-8
        BytesOf(Head + Packs + "01000000 FFFFFFFFFF" + Assets + Records), // an endless length
        BytesOf(Head + Packs + Names + Assets + Text::Replace(Records, "03 612E75", "04 2E2E2F75")), // "../u"
        BytesOf(Head + Packs + Names + Assets + Text::Replace(Records, "612E75", "2F2E75")),         // "/.u"
    };
    // Adds each proper beginning of the file, from 1 byte to 85 of its 86. Length 0 is left out
    // because an empty file is accepted.
    for (std::size_t length = 1; length < whole.size(); ++length) files.emplace_back(&whole[0], &whole[length]);

    VersionControl manifest;
    // The manifest must own something, or a load that wrongly cleared it would go unnoticed.
    Add(manifest, "own.u", {.hash = "5"});
    const Bytes before = manifest.ToBytes();
    for (const Bytes& file : files) {
        EXPECT_FALSE(manifest.InitFrom(file)) << Text::Hex(file);
        // Exactly one error for each file: neither a silent refusal nor the same failure logged
        // twice.
        EXPECT_THAT(Testing::TakeErrors(), SizeIs(1));
        EXPECT_EQ(manifest.ToBytes(), before);
    }
}

TEST(VersionControl, AFailedSaveKeepsTheOldFile) {
    VersionControl manifest;
    manifest.buildVersion = 1;
    ASSERT_TRUE(manifest.SaveToStorage());

    manifest.buildVersion = 2;
    {
        // Even an empty manifest takes 24 bytes, six numbers of 4, so a limit of 8 makes the write
        // fail. The inner block ends the limit before the checks below.
        const Testing::FullDisk disk(/*maxFileBytes=*/8);
        EXPECT_FALSE(manifest.SaveToStorage());
    }
    Testing::ExpectError("can't write");
    EXPECT_EQ(VersionControl::LoadFromDir(Dir::storage())->buildVersion, 1);
    // The failed attempt must not leave a partial or temporary file beside the old one.
    EXPECT_THAT(Folder::Files(Path::DataFolder()), SizeIs(1));
}

TEST(VersionControl, ConvertsTheOlderFile) {
    const std::string zip = Dir::storage() + "version.zip";
    // A file that can't be inflated must be logged and kept.
    File::Write(zip, "no zlib stream");
    VersionControl::CheckOldVersion();
    EXPECT_THAT(Testing::TakeErrors(), SizeIs(1));
    EXPECT_TRUE(File::Exists(zip)) << "the next start tries again";

    // The same manifest as the bytes above, as JSON. "instream" is left out and keeps its default,
    // false, which matches the final 00 of Records.
    File::Write(zip, Compress(Text::BytesOf(R"({"version": 3, "buildVersion": 57,
        "packInfo": {"count": 0, "files": {"p": {"size": 16, "count": 2, "isVoice": true, "hash": "77"}}},
        "bundles": ["a.u", "b.u"], "a2b": {"901923266": 1},
        "abinfo": {"a.u": {"size": 4294967552, "hash": "9", "deps": [1], "flag": 5, "updated": true}}})")));
    VersionControl::CheckOldVersion();
    EXPECT_FALSE(File::Exists(zip));
    EXPECT_EQ(File::ReadBytes(Dir::storage() + "version.data"), BytesOf(Head + Packs + Names + Assets + Records));
}

TEST(VersionControl, FindsAssetsAndTheirDependencies) {
    VersionControl manifest;
    // The indexes will be a.u 0, b.u 1, c.u 2 and d.u 3, so this record names bundles that are
    // added later.
    Add(manifest, "a.u", {.deps = {1, 3}});
    Add(manifest, "b.u", {.deps = {2, 0}}); // a cycle
    manifest.AddBundle("c.u");              // without a record
    Add(manifest, "d.u", {});
    // The asset belongs to a.u already, so this call must not move it.
    manifest.AddBundle("Assets/a.u", "d.u");
    // Source art gets no entry in `a2b`, yet its bundle's name is still appended, as index 4.
    manifest.AddBundle("Assets/_Game/ArtWork/sketch.png", "art.u");

    EXPECT_EQ(manifest.GetFileId("123456789", /*record=*/false), 0xCBF43926) << "the check value of CRC-32";
    EXPECT_EQ(manifest.GetBundleNameByFileName("Assets/a.u"), "a.u") << "an asset keeps its first bundle";
    EXPECT_EQ(manifest.GetBundleNameByFileName("Assets/_Game/ArtWork/sketch.png"), "");
    EXPECT_EQ(manifest.GetBundleIdxByName("art.u"), 4);
    // Depth first: a.u leads to b.u, that one to c.u and back to a.u, which is already listed, and
    // then comes d.u. Breadth first would put d.u before c.u. A bundle without a record is listed
    // when another needs it, but has no list of its own.
    EXPECT_THAT(manifest.GetBundleDependAll("a.u", ""), ElementsAre("a.u", "b.u", "c.u", "d.u"));
    EXPECT_THAT(manifest.GetBundleDependAll("c.u", ""), IsEmpty());

    VersionControl reordered;
    reordered.bundles = {"d.u", "new.u", "b.u", "a.u"};
    manifest.TakeIndexesOf(reordered);
    // Dependencies must be renumbered from 1 and 3 to 2 and 0. Had they stayed as they were, the
    // new list would make them "new.u" and "a.u".
    EXPECT_THAT(manifest.GetBundleDependList("a.u", ""), ElementsAre("b.u", "d.u"));
}

TEST(UpdaterCommon, ABundleIsOptionalUntilThePlayerHasHadIt) {
    enum Outcome { Same, Needed, Optional };

    // The server's checksum is "7" throughout. No local hash means no local record, while "" and
    // "0" are records of an absent file. With flag 3 these three are optional, but "1" and the
    // outdated "6" are needed: the first is marked for fetching, the second shows that the player
    // had the bundle.
    const struct {
        std::optional<std::string> localHash;
        int flag;
        bool ignoreUpdateFlag;
        Outcome outcome;
    } cases[] = {
        {"7", 0, false, Same},    {"6", 0, false, Needed}, {{}, 0, false, Needed},
        {{}, 3, false, Optional}, {{}, 3, true, Needed},   {"0", 3, false, Optional},
        {"", 3, false, Optional}, {"1", 3, false, Needed}, {"6", 3, false, Needed},
    };

    for (const auto& one : cases) {
        // Names the failing row by its index, counted from 0.
        SCOPED_TRACE(&one - cases);
        VersionControl local;
        VersionControl remote;
        if (one.localHash) Add(local, "a.u", {.hash = *one.localHash});
        Add(remote, "a.u", {.size = 100, .hash = "7", .flag = one.flag});

        const auto difference = UpdaterCommon::GetVersionDifferent(local, remote, one.ignoreUpdateFlag, false);
        // The comparison gives 1 or 0, so this asks for one bundle or none.
        EXPECT_EQ(difference.needUpdate.size(), one.outcome == Needed);
        EXPECT_EQ(difference.needDownload, one.outcome == Needed ? 100 : 0);
        // Also asked for rows without the flag, where group 3 must come out empty.
        EXPECT_EQ(difference.dicUpdateFlag.Get(3).size(), one.outcome == Optional);
        EXPECT_EQ(difference.dicUpdateSize.Get(3), one.outcome == Optional ? 100 : 0);
    }
}

TEST(UpdaterCommon, DeclinedBundlesKeepTheirLocalState) {
    VersionControl local;
    VersionControl remote;
    // The local manifest knows known.u by another asset than the server's does, which shows whose
    // assets are kept. It doesn't know new.u at all.
    local.AddBundle("Assets/old line", "known.u");
    local.abinfo.Add("known.u", {.hash = "0"});
    for (const char* name : {"new.u", "known.u", "other.u"}) Add(remote, name, {.hash = "7"});

    // With nothing declined there is nothing to restore, and the result says so.
    EXPECT_FALSE(UpdaterCommon::RestoreNoUpdateInfoFromVersion(local, remote, {}));
    EXPECT_TRUE(UpdaterCommon::RestoreNoUpdateInfoFromVersion(local, remote, {"new.u", "known.u"}));
    // A declined bundle without a local record is removed from the remote manifest; one with a
    // record, as below, gets its local hash and assets back.
    EXPECT_FALSE(remote.ExistsBundle("new.u"));
    EXPECT_EQ(remote.GetBundleHash("known.u"), "0");
    EXPECT_EQ(remote.GetBundleNameByFileName("Assets/old line"), "known.u");
    EXPECT_EQ(remote.GetBundleCount(), 2) << "that line, and the asset of other.u";
}

TEST(UpdaterDB, TheFileTakesOverTheSettingsOnce) {
    const std::string file = Dir::storage() + "updatersave.data";
    UpdaterDB::Initialize();
    EXPECT_EQ(UpdaterDB::GetPackVoice(), 1);
    UpdaterDB::SetPackValue(3, 2);
    // Goes into the settings like pack 3, but is not among the lines that the file takes over
    // below.
    UpdaterDB::SetPackValue(200, 2);
    UpdaterDB::SetUnpacked("unpack");
    EXPECT_EQ(Settings::GetInt("pack_3.pack"), 2);
    // Up to here the values live in the settings alone.
    EXPECT_FALSE(File::Exists(file));

    PackageInfo::Instance = std::make_shared<PackageInfo>();
    PackageInfo::Instance->langType = LangType::en_US;
    PackageInfo::Instance->enableUpdate = true;
    // Now that a package with updates enabled is present, initializing again moves the database to
    // the file and copies the earlier values there.
    UpdaterDB::Initialize();
    UpdaterDB::SetCheckCRCOK(true);
    EXPECT_EQ(File::ReadText(file), "is_init_data#true\npack_3.pack#2\nunpacked#unpack\nupdater_check_crc_flag#1\n");

    // The first line marks the takeover as done, so pack 3 reads as 0 although the settings still
    // say 2. A value that isn't a number and a line with two separators fall back to the defaults,
    // and the later of two lines for one key counts.
    File::Write(file, "is_init_data#true\nPackVoice#many\nbuildversion#1#2\nunpacked#no\nunpacked#unpack\n");
    UpdaterDB::Initialize();
    EXPECT_EQ(UpdaterDB::GetPackValue(3), 0);
    EXPECT_EQ(UpdaterDB::GetPackVoice(), 1);
    EXPECT_EQ(UpdaterDB::GetBuildVersion(), "");
    EXPECT_TRUE(UpdaterDB::IsUnpacked());
}

TEST(CRCCache, KnowsAChecksumUntilTheFileIsWritten) {
    const std::string path = Dir::storage() + "a.u";
    File::Write(path, "a");
    const std::string time = Update::CRCCache::GetFileLastModifyTime(path);
    // An entry is three lines: name, time and checksum. The one with an empty name and the one cut
    // off after its name must be dropped, while old.u stays.
    File::Write(Dir::storage() + "file_cache.txt", "\n1\n2\nold.u\n" + time + "\n5\nincomplete.u\n");

    Update::CRCCache cache;
    cache.OnInit(Dir::storage());
    cache.SaveFileCrc("a.u", path, "7");
    // A file that doesn't exist has no time to compare with later, so nothing may be stored for
    // it.
    cache.SaveFileCrc("missing.u", path + ".none", "8");
    cache.OnSave();
    EXPECT_THAT(File::ReadLines(Dir::storage() + "file_cache.txt"), ElementsAre("old.u", time, "5", "a.u", time, "7"));
    EXPECT_EQ(cache.GetLastCrc("a.u", path), "7");

    // The contents stay the same; the changed time alone must make the stored checksum unusable.
    std::filesystem::last_write_time(path, std::filesystem::last_write_time(path) + std::chrono::seconds(1));
    EXPECT_EQ(cache.GetLastCrc("a.u", path), "");
}
} // namespace
