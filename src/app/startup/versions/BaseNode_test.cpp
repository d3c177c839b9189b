/*
 * Runs the update check against a local web server whose folder the tests fill with published
 * builds. The fixture publishes and installs a first build and connects to the server. A test then
 * changes what is served or stored, runs a check or a single step, and compares the returned code,
 * `found`, the stored files and the state of EntryMgr. Where the player would be asked something,
 * `Confirm` answers and gives the next code. What a step logs is looked at too, since some
 * failures show only there.
 */
#include "app/startup/EntryMgr.h"
#include "app/startup/patcher/UpdaterTip.h"
#include "app/startup/versions/BaseNode.h"
#include "app/startup/versions/UpdaterCommon.h"
#include "app/startup/versions/UpdaterDB.h"
#include "app/startup/versions/VersionControl.h"
#include "app/startup/versions/VersionRecords.h"
#include "engine/device/Device.h"
#include "engine/io/File.h"
#include "engine/time/Time.h"
#include "game/assets/bundles/BundleTrust.h"
#include "game/net/EnvirPackage.h"
#include "game/package/Dir.h"
#include "game/utils/Utils.h"
#include "testing/Nginx.h"
#include "testing/PatchTest.h"
#include "testing/TestServer.h"

namespace {
using namespace Engine;
using namespace Game;
using namespace Game::Update;
using testing::Contains, testing::HasSubstr, testing::SizeIs;
using enum UpdaterErrorCode;

// Each test starts with three bundles published and installed: lua.u and a.u have to be current
// before the game starts, while voice/v.u is optional.
class VersionCheck : public Testing::PatchTest {
  protected:
    VersionCheck() {
        Publish({{"lua.u", "code"}, {"a.u", "old"}, {"voice/v.u", "old"}});
        InstallPackage();
        Connect(server.Address(), UpdaterKind::PerFrame);
    }

    // Gives a.u five bytes and voice/v.u three, so that a byte count tells which of the two was
    // counted.
    void PublishChange() { Publish({{"lua.u", "code"}, {"a.u", "12345"}, {"voice/v.u", "new"}}); }

    // Signs again after the change, so that a refusal comes from what the manifest says and not
    // from a signature that no longer fits. A failing ASSERT in here leaves only this helper; the
    // test itself goes on.
    void ChangeManifest(const std::function<void(VersionControl&)>& change) {
        const auto manifest = VersionControl::LoadFromDir(serverBundles);
        change(*manifest);
        ASSERT_TRUE(manifest->SaveToDir(serverBundles));
        Sign();
    }

    // As a member it is constructed before the constructor's body runs, which needs its address
    // for `Connect`.
    Testing::Nginx server{served};
};

TEST_F(VersionCheck, CountsTheBundlesThatMustBeFetched) {
    ASSERT_EQ(Check(), None);
    EXPECT_EQ(found.bytes, 0);

    PublishChange();
    ASSERT_EQ(Check(), None);
    // Both a.u and voice/v.u have changed, but only the 5 bytes of "12345" count, as the voice is
    // optional.
    EXPECT_EQ(found.bytes, 5);

    // With this flag the optional bundles count as well, which adds the 3 bytes of "new".
    UpdaterDB::SetIgnoreUpdateFlag(true);
    ASSERT_EQ(Check(), None);
    EXPECT_EQ(found.bytes, 5 + 3);

    // Build 0 is below the installed build 1, so the check ends as up to date although the
    // manifest beside it has moved on.
    File::Write(serverRoot + "miniVersion.json", R"({"BuildVersion": 0})");
    ASSERT_EQ(Check(), None);
    EXPECT_EQ(found.result, PatchCheck::Result::UpToDate);
    EXPECT_EQ(UpdaterDB::GetBuildVersion(), "1.0.0.1");
}

TEST_F(VersionCheck, ABuildThatChangesOnlyOptionalBundlesIsInstalledAtOnce) {
    Publish({{"lua.u", "code"}, {"a.u", "old"}, {"voice/v.u", "new"}});
    ASSERT_EQ(Check(), None);
    EXPECT_EQ(found.bytes, 0);
    // With nothing to fetch, the new manifest is stored during the check itself. The hash "0" for
    // voice/v.u records that its new content hasn't been fetched.
    EXPECT_EQ(StoredManifest()->buildVersion, 2);
    EXPECT_EQ(StoredManifest()->GetBundleHash("voice/v.u"), "0");
    EXPECT_EQ(UpdaterDB::GetBuildVersion(), "1.0.0.2");
}

TEST_F(VersionCheck, ProtectedBundlesThatDifferComeAgain) {
    // setting.u isn't among the published bundles, so no manifest can tell its size.
    File::Write(serverRoot + "miniVersion.json", R"({"BuildVersion": 1, "CRC": {"lua.u": "7", "setting.u": "8"}})");
    EntryMgr::CheckBundleCRC("lua.u", Text::BytesOf("tampered"));
    ASSERT_EQ(Check(), None);
    EXPECT_EQ(found.bytes, 4 + 2 * 1024 * 1024) << "the size of lua.u, and a guess for the unknown one";
    EXPECT_EQ(EntryMgr::Ins->localVersion()->GetBundleHash("lua.u"), "0");
}

TEST_F(VersionCheck, AnotherPackageIsOfferedAtAWebAddress) {
    PublishChange();
    // Only the package version differs here, and that alone turns the check from a patch into an
    // offer of another package.
    ChangeManifest([](VersionControl& manifest) { ++manifest.version; });
    PackageInfo::Instance->platform = "store";
    std::string opened;
    // Catches the address in place of a browser, so that it can be compared.
    Device::WhenAddressOpens().Add([&](std::string address) {
        opened = std::move(address);
        return true;
    });

    // The entry of the package's own platform comes first. One that isn't a web address is passed
    // over for "default", and a list that can't be read leads to an address that stands in none of
    // these lists.
    const std::pair<const char*, const char*> cases[] = {
        {R"({"channel2apkurl": {"store": "https://store/app", "default": "https://all/app"}})", "https://store/app"},
        {R"({"channel2apkurl": {"store": "file:///bin/sh", "default": "https://all/app"}})", "https://all/app"},
        {"garbage", "https://example.com/download"},
    };
    for (const auto& [list, address] : cases) {
        File::Write(serverBundles + "apkurl.json", list);
        ASSERT_EQ(Run(BaseNode::CheckUpdateOnEntryScene()), GotoDownloadApk);
        ASSERT_EQ(Confirm(), GotoDownloadApk) << "the player may come back without it";
        EXPECT_EQ(opened, address);
        // Takes the open question back before the next case asks it again.
        UpdaterTip::Withdraw(GotoDownloadApk);
    }
    Testing::ExpectError("get apk url error");

    // A failure to open the address must not end the dialogue: the same question has to come back.
    Device::WhenAddressOpens().Add([](std::string) -> bool { throw Error("there is no browser"); });
    ASSERT_EQ(Run(BaseNode::CheckUpdateOnEntryScene()), GotoDownloadApk);
    EXPECT_EQ(Confirm(), GotoDownloadApk);
    Testing::AllowError("there is no browser");
}

TEST_F(VersionCheck, ASmallPackageAsksForANewAppBeforeItFetchesItsPacks) {
    // The pack type has to be set before the package is installed and connected again. Login is
    // one of the two types that need packs until they are unpacked, hence the result Patch.
    options.packType = EPackType::Login;
    PublishChange();
    InstallPackage();
    Connect(server.Address(), UpdaterKind::PerFrame);
    ASSERT_EQ(Check(), None);
    EXPECT_EQ(found.result, PatchCheck::Result::Patch);

    // Packs are still missing at this point, but a higher version code outranks them.
    ++release.versionCode;
    PublishChange();
    ASSERT_EQ(Check(), None);
    EXPECT_EQ(found.result, PatchCheck::Result::NewPackage);
    Testing::ExpectError("get apk url error");
}

TEST_F(VersionCheck, RefusesAManifestThatIsForgedOutdatedOrLeadsOutside) {
    // A refused manifest doesn't show in the returned code, which is None as after a success. It
    // shows in the callback that isn't called and in the logged reason.
    const auto expectRefusal = [&](const char* reason) {
        bool isDelivered = false;
        ASSERT_EQ(Run(BaseNode::DownloadRemoteVersion([&](auto) { isDelivered = true; })), None);
        EXPECT_FALSE(isDelivered) << reason;
        EXPECT_THAT(Testing::TakeErrors(), Contains(HasSubstr(reason)));
    };
    const Bytes oldManifest = File::ReadBytes(serverBundles + "version.data");
    const Bytes oldList = File::ReadBytes(serverBundles + "bundles.signed");

    PublishChange();
    // This manifest is properly signed, so the name that climbs out of the folder is all there is
    // to refuse.
    ChangeManifest([](VersionControl& manifest) { manifest.abinfo.Add("../../evil.u", {}); });
    expectRefusal("outside the data folder");

    // The first build's manifest now lies beside a later signed list, which doesn't vouch for it.
    File::Write(serverBundles + "version.data", oldManifest);
    expectRefusal("has signed for");

    PublishChange();
    // This download must succeed, because it makes the newer list the accepted one. Without it the
    // old pair below, which is signed and fits together, would not count as older.
    ASSERT_EQ(Run(BaseNode::DownloadRemoteVersion([](auto) {})), None);
    File::Write(serverBundles + "version.data", oldManifest);
    File::Write(serverBundles + "bundles.signed", oldList);
    expectRefusal("older");
}

TEST_F(VersionCheck, PausesBetweenFailuresAndAsksAfterTen) {
    PublishChange();
    File::Move(serverBundles + "version.data", serverBundles + "away");
    const float start = Time::Now();
    ASSERT_EQ(Check(), DownloadFailed);
    // One request comes before the ten tries at the manifest. The signed list is not asked for
    // while the manifest is missing.
    EXPECT_THAT(server.TakeRequests(), SizeIs(1 + 10));
    // Ten tries have nine pauses between them, each 0.2 s longer than the last: 0.2 × (1 + 2 + … +
    // 9) = 9 s.
    EXPECT_GE(Time::Now() - start, 9) << "0.2 s, 0.4 s … 1.8 s";
    (void)Testing::TakeErrors();

    File::Move(serverBundles + "away", serverBundles + "version.data");
    ASSERT_EQ(Confirm(), None);
    EXPECT_EQ(found.bytes, 5);
}

TEST_F(VersionCheck, TellsThatTheServerHasGoneBackToAnOldRelease) {
    const Bytes oldList = File::ReadBytes(serverBundles + "bundles.signed");
    const Bytes oldManifest = File::ReadBytes(serverBundles + "version.data");
    PublishChange();
    ASSERT_EQ(Patch(), None);

    // Publishing once more lets the server announce a newer build, so that the check goes on to
    // the manifest. There it meets the first build's list, older than the one accepted with the
    // patch.
    Publish({{"lua.u", "code"}});
    File::Write(serverBundles + "version.data", oldManifest);
    File::Write(serverBundles + "bundles.signed", oldList);
    ASSERT_EQ(Check(), OutdatedServer);
    (void)Testing::TakeErrors();
}

TEST_F(VersionCheck, GoesOnToTheNextServer) {
    PackageInfo::Instance->ClearUrl();
    // Nothing is expected to listen at port 1, so the first server fails at once; the answer to
    // the question then leads to the second.
    PackageInfo::Instance->AddUrl("http://127.0.0.1:1/");
    PackageInfo::Instance->AddUrl(server.Address());
    Dir::SetBaseUpdateUrl(PackageInfo::Instance->PeekUrl());

    ASSERT_EQ(Check(), NetworkNotAvailable);
    Testing::ExpectError("Download mini version information failed");
    ASSERT_EQ(Confirm(), None);
    EXPECT_EQ(EntryMgr::Ins->minimal->BuildVersion, 1);
}

TEST_F(VersionCheck, TheCheckUpdateServiceNamesTheServers) {
    PublishChange();
    // Cuts the folder that the server publishes off the path, which leaves the part that belongs
    // in an address.
    const std::string root = server.Address() + serverRoot.substr(served.size()) + "Android/";
    // Handed out in this order, one for each request: two that name no server, one that announces
    // build 2 with its address, and one for build 0. A test that sends more requests needs more
    // answers here.
    const std::string answers[] = {
        "garbage",
        R"({"msg": "busy"})",
        R"({"msg": "0", "urllist": {"buildversion": 2, "updateurl": [")" + root + R"("]}})",
        R"({"msg": "0", "urllist": {"buildversion": 0}})",
    };
    std::atomic<int> next = 0;
    const TestServer service([&](const TestServer::Request&) { return TestServer::Reply{answers[next++]}; });
    EnvirPackage::Ins->mapEnvir["test"].serverlist = {service.Address("")};
    PackageInfo::Instance->isNewCheckUpdate = true;

    ASSERT_EQ(Check(), None);
    EXPECT_THAT(Testing::TakeErrors(), SizeIs(1));
    // Without a usable answer the check still succeeds, only with nothing noted from the service.
    EXPECT_FALSE(EntryMgr::Ins->serverminimal);
    EXPECT_EQ(service.Requests().at(0).path, "/checkupdate");
    EXPECT_EQ(service.Requests().at(0).body, R"({"version":"10123","platform":"IOS","envir":"test"})");

    ASSERT_EQ(Check(), None);
    EXPECT_EQ(found.bytes, 5);
    EXPECT_TRUE(EntryMgr::Ins->serverminimal->crc.contains("lua.u"));

    ASSERT_EQ(Check(), None);
    // The service's build 0 switches updating off.
    EXPECT_FALSE(PackageInfo::Instance->enableUpdate);
}

TEST_F(VersionCheck, ADamagedLocalManifestIsSetUpAnewAtTheNextStart) {
    File::Write(Dir::storage() + "version.data", "damaged");
    ASSERT_EQ(Check(), UnpackError);
    EXPECT_FALSE(Testing::TakeErrors().empty());
    // The damaged file has been removed, so the next start doesn't stumble over it again.
    EXPECT_EQ(Stored("version.data"), "missing");
}

TEST_F(VersionCheck, ADamagedCopyOfTheServersManifestIsFetchedAgain) {
    // Unlike the local manifest, this copy can be had again from the server, so its damage causes
    // no failure.
    File::Write(Dir::storage() + "remoteversion.data", "damaged");
    ASSERT_EQ(Check(), None);
    EXPECT_EQ(File::ReadBytes(Dir::storage() + "remoteversion.data"), File::ReadBytes(serverBundles + "version.data"));
    EXPECT_EQ(found.result, PatchCheck::Result::UpToDate);
}

TEST_F(VersionCheck, AStepThatThrowsLeavesNoDeadScreen) {
    ASSERT_EQ(Run(EntryMgr::Guarded([]() -> Routine {
                  // Waiting a frame first makes the error come out of a resumed routine.
                  co_await NextFrame();
                  throw Error("the disk is broken");
              }())),
              UnpackError);
    Testing::ExpectError("the disk is broken");
}

TEST_F(VersionCheck, OptionalBundlesAreFetchedByHashOrElseByName) {
    ASSERT_EQ(Run(BaseNode::CheckRemoveVersion()), None);
    // The content served under this name no longer has the CRC in the manifest, so lua.u can't be
    // fetched.
    File::Write(serverBundles + "lua.u", "evil");
    const auto fetched = std::make_shared<UpdaterCommon::Names>();
    int failure = 0;
    // a.u is asked for twice and must be fetched once. The failure of lua.u arrives through the
    // callback, while the routine itself still ends with None.
    ASSERT_EQ(Run(UpdaterCommon::EnumDownloadBundles({"voice/v.u", "a.u", "lua.u", "a.u"}, EntryMgr::Ins->remoteVersion,
                                                     0.5f, fetched, {}, [&](int code) { failure = code; })),
              None);

    EXPECT_THAT(*fetched, testing::ElementsAre("voice/v.u", "a.u"));
    EXPECT_EQ(failure, static_cast<int>(DownloadFailed));
    // Joins the content "old" of the voice bundle and "missing" for lua.u, which must not be
    // stored.
    EXPECT_EQ(Stored("voice/v.u") + Stored("lua.u"), "oldmissing");
    EXPECT_THAT(Testing::TakeErrors(), SizeIs(3)) << "two tries without a hash, and the failure";
}
} // namespace
