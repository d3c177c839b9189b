/*
 * Runs the notice node's start-up work on real files and checks which data ends up in the storage
 * folder after a new package is installed. Each test lays out a shipped and a stored folder, runs
 * OnInit to its end and then reads files, manifests and settings. Fresh nodes are used for
 * repeated starts, so what one start tells the next comes from the disk and the settings. The
 * older packages are described by a version manifest, the new style by a list of bundle states,
 * and both have to spare downloads that are still wanted.
 */
#include "app/startup/App.h"
#include "app/startup/bundles/BuildBundleMgr.h"
#include "app/startup/bundles/BuildBundlePack.h"
#include "app/startup/entry/NoticeNode.h"
#include "app/startup/entry/ResIntroduce.h"
#include "app/startup/patcher/UpdaterTip.h"
#include "app/startup/versions/UpdaterDB.h"
#include "app/startup/versions/VersionControl.h"
#include "core/Logger.h"
#include "engine/io/File.h"
#include "engine/io/Settings.h"
#include "engine/ui/Controls.h"
#include "game/package/Dir.h"
#include "game/package/PackageInfo.h"
#include "testing/GameTest.h"
#include <filesystem>

using namespace Game;
using namespace Game::Update;
using namespace Engine;
using testing::HasSubstr, testing::Not;

namespace {
// The language and build time are set before EntryMgr::Init, and each test may still change the
// package before its first Start.
struct FirstRun : Testing::GameTest {
    FirstRun() {
        Game::App::UseBundle = true;
        PackageInfo::Instance->langType = LangType::zh_TC;
        PackageInfo::Instance->time = "Monday";
        EntryMgr::Init();
    }

    static std::string Shipped(const std::string& name) { return Path::AppFolder() + "/StreamingAssets/" + name; }

    static std::string Stored(const std::string& name) { return Dir::storage() + name; }

    static void Put(const std::string& file, std::string_view text) {
        Folder::Create(Path::FolderOf(file));
        File::Write(file, text);
    }

    // Steps the game until the routine is done. The reference captured by the wait stays valid
    // because this method returns only afterwards.
    static void Run(Routine routine) {
        const auto run = Engine::Start(std::move(routine));
        ASSERT_TRUE(Testing::WaitUntil([&] { return run.Done(); }));
    }

    // The node is a local and must outlive its routine, which holds as Run does not return earlier
    // unless its wait fails.
    static void Start() {
        NoticeNode node;
        Run(node.OnInit());
    }
};

struct OldPackage : FirstRun {
    OldPackage() {
        for (const char* name : {"lua.u", "setting.u"}) Put(Shipped(name), "shipped");
        // Windows line ends and an empty line are part of the test, since the reader has to drop
        // both. shipped.u is listed as part of the package though no such file is written here.
        Put(Shipped("first_files.txt"), "lua.u\r\nsetting.u\r\n\r\nshipped.u\r\n");
        PackageInfo::Instance->packType = EPackType::FirstLevel;
        WriteManifest(Shipped("version.data"), /*changedHash=*/"2");
    }

    // Only shipped.u and changed.u take the given hash; the others have 9 in both manifests and so
    // look unchanged between the two releases.
    static void WriteManifest(const std::string& file, const std::string& changedHash) {
        VersionControl manifest;
        manifest.buildVersion = 57;
        for (const std::string name :
             {"lua.u", "setting.u", "shipped.u", "changed.u", "kept.u", "lost.u", "wwisedata/a.u"}) {
            manifest.AddBundle(name);
            manifest.abinfo.Add(name, {.hash = name == "shipped.u" || name == "changed.u" ? changedHash : "9"});
        }
        ASSERT_TRUE(manifest.SaveTo(file));
    }
};

// The package brings shipped.u, so its download goes and hash 2 stands. changed.u went from 1 to 2
// and lost.u has no file, so both get 0 and no longer match. kept.u has the same hash and its
// file, so 9 stays. wwisedata/a.u keeps 9 even without a file.
TEST_F(OldPackage, KeepsTheDownloadsThatAreStillCurrent) {
    WriteManifest(Stored("version.data"), /*changedHash=*/"1");
    for (const char* name : {"lua.u", "shipped.u", "changed.u", "kept.u"}) Put(Stored(name), "downloaded");
    EXPECT_TRUE(NoticeNode::IsFirstStartup());
    Start();

    const auto local = VersionControl::LoadFromDir(Dir::storage());
    for (const auto& [name, hash] : std::initializer_list<std::pair<std::string, std::string>>{
             {"shipped.u", "2"}, {"changed.u", "0"}, {"kept.u", "9"}, {"lost.u", "0"}, {"wwisedata/a.u", "9"}}) {
        EXPECT_EQ(local->GetBundleHash(name), hash) << name;
        EXPECT_EQ(local->GetBundleNode(name)->updated, name != "shipped.u") << name;
    }
    EXPECT_FALSE(File::Exists(Stored("shipped.u")));
    EXPECT_EQ(File::ReadText(Stored("lua.u")), "shipped");
    EXPECT_EQ(local->buildVersion, 0);
    EXPECT_EQ(UpdaterDB::GetCompletedBuildVersion(), 57);
    EXPECT_FALSE(NoticeNode::IsFirstStartup());

    // The file is altered by hand, so a copy made by the second start would show.
    Put(Stored("lua.u"), "123456789");
    Start();
    EXPECT_EQ(File::ReadText(Stored("lua.u")), "123456789") << "a second start copies nothing";
    NoticeNode node;
    Run(node.CheckCRC(local));
    EXPECT_EQ(local->GetBundleHash("lua.u"), "3421780262"); // CRC-32's check value

    // One missing file makes the whole copying run again, which also overwrites the altered lua.u.
    File::Delete(Stored("setting.u"));
    Start();
    EXPECT_EQ(File::ReadText(Stored("lua.u")), "shipped");
}

// With the source moved away the copy fails, and the setting stays at 0 so that the next start
// tries again. It becomes 1 only after a start in which the copies succeed.
TEST_F(OldPackage, IsRepeatedUntilEveryCopyHasSucceeded) {
    Put(Stored("lua.u"), "of the last package");
    File::Move(Shipped("lua.u"), Shipped("away"));
    Testing::ExpectError("Can't install lua.u from the package");
    Start();
    EXPECT_EQ(Settings::GetInt("Flow_IsFirstEntry"), 0);

    File::Move(Shipped("away"), Shipped("lua.u"));
    Start();
    EXPECT_EQ(File::ReadText(Stored("lua.u")), "shipped");
    EXPECT_EQ(Settings::GetInt("Flow_IsFirstEntry"), 1);
}

TEST_F(OldPackage, AsksThePlayerWhileTheFolderCantBeWritten) {
    Logger::SetLevel(static_cast<int>(Logger::Level::Error));
    // Creates a folder named lua.u with a file in it, so that the bundle can't be written under
    // that name.
    Put(Stored("lua.u/in the way"), "");
    NoticeNode node;
    // Started without Run, because the routine stops at the question and would never finish
    // without the click below.
    const auto run = Engine::Start(node.OnInit());
    ASSERT_TRUE(Testing::WaitUntil(UpdaterTip::IsShow));
    EXPECT_EQ(UpdaterTip::Ins->State(), UpdaterErrorCode::CantWrite);
    EXPECT_THAT(Testing::TakeErrors(),
                testing::ElementsAre(HasSubstr(Stored("lua.u")), HasSubstr("can't write lua.u")));

    // The obstacle has to be gone before the click, as OK makes the same routine try again, with
    // no new start.
    Folder::Delete(Stored("lua.u"));
    UpdaterTip::Ins->btnOK->Click();
    ASSERT_TRUE(Testing::WaitUntil([&] { return run.Done(); }));
    EXPECT_EQ(File::ReadText(Stored("lua.u")), "shipped");
}

TEST_F(FirstRun, ANewStylePackageNeverForgetsTheDownloads) {
    using enum BundleStorePos;
    const auto save = [](const std::string& file, std::initializer_list<BundleState> states) {
        BundleStateAll::States list;
        for (const BundleState& state : states) list.push_back(std::make_shared<BundleState>(state));
        ASSERT_TRUE(BundleStateListSeriallizer::SaveToBinaryFile(list, file));
    };
    const auto crcOf = [](const char* name) {
        const auto state = BuildBundleMgr::LoadBundleStateAll()->GetBundleStateByName(name);
        // A bundle without a state gives 0, which no state in this test uses, so 0 means that it
        // is not listed.
        return state ? state->crc : 0;
    };

    PackageInfo::Instance->isNewPack = true;
    for (const std::string& name : BuildBundleMgr::ConstFiles) Put(Shipped(name), "{}");
    for (const char* name : {"Build/both.u", "Build/downloaded.u"}) Put(Stored(name), "downloaded");
    save(Stored("Build/BundleState.bytes"), {{.bundleID = "both.u", .crc = 1}, {.bundleID = "downloaded.u", .crc = 1}});

    // Without the package's state there is nothing to merge. The player's own state must survive
    // that, and the start stays marked as a first one.
    File::Delete(Shipped("Build/BundleState.bytes"));
    Testing::ExpectError("Can't install Build/BundleState.bytes from the package");
    Start();
    EXPECT_EQ(crcOf("downloaded.u"), 1);
    EXPECT_TRUE(NoticeNode::IsFirstStartup()) << "the merge has failed, and is still due";

    // A state with no storePos stands for a bundle inside the package: both.u goes to 2 and loses
    // its download, and new.u is added. PersistentDataPath means that the package lacks the file,
    // so downloaded.u keeps its own 1 and later.u, never downloaded, stays out.
    save(Shipped("Build/BundleState.bytes"), {{.bundleID = "both.u", .crc = 2},
                                              {.bundleID = "new.u", .crc = 2},
                                              {.bundleID = "downloaded.u", .crc = 2, .storePos = PersistentDataPath},
                                              {.bundleID = "later.u", .crc = 2, .storePos = PersistentDataPath}});
    Start();
    EXPECT_THAT((std::array{crcOf("both.u"), crcOf("new.u"), crcOf("downloaded.u"), crcOf("later.u")}),
                testing::ElementsAre(2, 2, 1, 0));
    EXPECT_FALSE(File::Exists(Stored("Build/both.u")));
    EXPECT_TRUE(File::Exists(Stored("Build/downloaded.u")));
    EXPECT_EQ(Settings::GetInt("Flow_IsUnpackAudio"), 1);

    // Three bytes can't be read as a list of states, so the start reports the damage and falls
    // back.
    File::Write(Stored("Build/BundleState.bytes"), "cut");
    Testing::ExpectError("it is damaged");
    Start();
    EXPECT_EQ(crcOf("new.u"), 2) << "the package's own state stands in";
}

TEST_F(FirstRun, SoundsThatAreLostOrCutOffAreUnpackedAgain) {
    Folder::Create(Dir::GetStreamingAssetsPath()); // both names lead to the package's files
    // The link has to be made before the first file is put there, since Put would create a real
    // folder under that name and the link would fail.
    std::filesystem::create_directory_symlink(Dir::GetStreamingAssetsPath(), Path::AppFolder() + "/StreamingAssets");

    PackageInfo::Instance->isNewPack = true;
    for (const std::string& name : BuildBundleMgr::ConstFiles) Put(Shipped(name), "{}");
    const auto pack = std::make_shared<BundleState>(BundleState{.bundleID = "a.pack", .fileType = FileType::Package});
    ASSERT_TRUE(BundleStateListSeriallizer::SaveToBinaryFile({pack}, Shipped("Build/BundleState.bytes")));
    const std::string_view sound = "the sound";
    Put(Shipped("Build/a.pack"), Text::FromBytes(BuildBundlePack::Join({{{"a.ogg", Text::BytesOf(sound)}}})));
    Start();

    const std::string stored = Stored("AutoAudio/Windows/a.ogg");
    EXPECT_EQ(File::ReadText(stored), sound);
    // Cut from nine bytes to three. The file still exists, so a check for presence alone would
    // miss it.
    File::Write(stored, "the");
    Start();
    EXPECT_EQ(File::ReadText(stored), sound);

    File::Delete(stored);
    // The stored state now says that the pack was downloaded, so the sound has to come from the
    // copy in the storage folder.
    pack->storePos = BundleStorePos::PersistentDataPath;
    ASSERT_TRUE(BundleStateListSeriallizer::SaveToBinaryFile({pack}, Stored("Build/BundleState.bytes")));
    File::Copy(Shipped("Build/a.pack"), Stored("Build/a.pack"));
    Start();
    EXPECT_EQ(File::ReadText(stored), sound) << "from the downloaded pack";
}

// The stored film has nine bytes and the CRC-32 named in the server's list, so it needs no
// download once that list is known. Before that, or with the file gone, it does.
TEST_F(FirstRun, IntroFilesAreFetchedUnlessBothListsAgree) {
    const std::string film = "Raw/intro.mp4";
    Put(Stored(film), "123456789");
    Put(Stored("intro.json"), R"({"files": []})");
    ResIntroduce intro;
    intro.Load();
    EXPECT_TRUE(intro.IsNeedDownload(film)) << "the server doesn't list it";

    intro.InitRemoteFile(R"({"files": [{"path": "Raw/intro.mp4", "size": 9, "crc": 3421780262}, {"path": "b"}]})");
    EXPECT_FALSE(intro.IsNeedDownload(film));
    // A path that leads out of the folder is refused with an error. The size of 9 below shows that
    // the earlier list is still in use afterwards.
    EXPECT_THROW(intro.InitRemoteFile(R"({"files": [{"path": "../b"}]})"), Error);
    EXPECT_EQ(intro.GetFileSize(film), 9);

    intro.SaveRemoteFile();
    // The entry b has neither size nor checksum, and such zeros must be left out of the saved
    // list.
    EXPECT_THAT(File::ReadText(Stored("intro.json")), Not(HasSubstr(": 0")));
    File::Delete(Stored(film));
    EXPECT_TRUE(intro.IsNeedDownload(film));
}
} // namespace
