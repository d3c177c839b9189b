#include "app/devtools/recorder/KResource.h"
#include "app/devtools/recorder/NetworkDetail.h"
#include "app/devtools/recorder/VtroResAnalyzer.h"
#include "app/devtools/recorder/qTray.h"
#include "app/localserver/LocalPhone.h"
#include "engine/device/Device.h"
#include "engine/device/PhoneStandIn.h"
#include "engine/io/File.h"
#include "engine/io/Profiler.h"
#include "engine/render/Jpeg.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "engine/time/Time.h"
#include "game/package/PackageInfo.h"
#include "testing/GameTest.h"
#include "testing/TestServer.h"

using namespace Engine;
using namespace Morvane::test::autotest;
using testing::Contains, testing::ElementsAre, testing::HasSubstr, testing::SizeIs, testing::StartsWith;

namespace {
class RecorderTest : public Testing::GameTest {
  protected:
    RecorderTest() {
        StartServices();
        // Fresh for each test, as one of them locks the package.
        Game::PackageInfo::Instance = std::make_shared<Game::PackageInfo>();
    }

    static std::vector<std::string> LinesOf(const std::string& name) {
        return File::ReadLines(qTray::GetPath() + "/" + name);
    }

    static bool HasRecorder() { return static_cast<bool>(Scene::Find("qTray")); }

    static void SendTo(const TestServer& server) {
        // The port is what follows the last colon: an address ending in ":8080" gives 8080.
        const std::string address = server.Address("");
        qTrayInterface::SetUploadIP("127.0.0.1", Text::To<int>(address.substr(address.rfind(':') + 1)));
    }

    // The recorder's object goes by itself in a frame with neither recording nor upload, so its
    // absence shows that the upload is over, whether it succeeded or not.
    static bool FinishUpload() {
        return Testing::WaitUntil([] { return !HasRecorder(); }, Testing::FrameSeconds);
    }
};

// The frames in a log of the profiler.
int CountFrames(const std::string& file) {
    // A frame has a head of four bytes, of which the first two hold the number of its samples, low
    // byte first. A sample takes 2 bytes, then as many as its second byte says, then 8. With one
    // sample whose second byte is 5, the next frame begins 4 + 2 + 5 + 8 = 19 bytes further on.
    const Bytes bytes = File::ReadBytes(file);
    int frames = 0;
    std::size_t at = 0;
    while (at < bytes.size()) {
        const unsigned samples = bytes[at] | bytes[at + 1] << 8;
        at += 4;
        for (unsigned i = 0; i < samples; ++i) at += 2u + bytes[at + 1] + 8u;
        ++frames;
    }
    return frames;
}
} // namespace

TEST_F(RecorderTest, RecordsAndUploadsFromScripts) {
    int failures = 2;
    TestServer server([&](const TestServer::Request& request) {
        // The counter falls only when the second file is sent, as && doesn't reach it otherwise.
        // That file fails twice and is taken at the third try.
        return TestServer::Reply{.status = request.Argument("send_index") == "2" && failures-- > 0 ? 500 : 200};
    });
    SendTo(server);

    RunLua("Game.Utils.Qtray(true, true)");
    const std::string folder = qTray::GetPath();
    RunLua("Morvane.test.autotest.qTray.Instance():AddEventMsg('a b')");
    Testing::StepFrames(300);
    // The 300 frames are split over two logs: 280 here, and the other 20 in the one that is read
    // after the stop.
    EXPECT_EQ(CountFrames(folder + "/P1.raw"), 280);
    EXPECT_EQ(ReadJpeg(File::ReadBytes(folder + "/30.jpg")).width, 1280);

    RunLua("Game.Utils.Qtray(false, true)");
    EXPECT_EQ(CountFrames(folder + "/P2.raw"), 20);
    // The event was added before the first step, hence frame 0.
    EXPECT_THAT(LinesOf("event.info"), ElementsAre("values", "0@@a b"));
    const auto base = LinesOf("_base.info");
    ASSERT_THAT(base, SizeIs(15));
    EXPECT_THAT(base[10],
                StartsWith(R"(record_type:{"profiler":1,"capture":1,"network":0,"resource":1,"n_res_mgr":0,)"));
    EXPECT_THAT(LinesOf("MeshCollider_1")[1], StartsWith("0@@"));

    // The id and the names are noted now, since a finished upload deletes the folder.
    const std::string id = qTray::GetDataID();
    const auto files = Folder::Files(folder, "", Folder::Depth::Direct, Folder::Names::Bare);
    ASSERT_TRUE(FinishUpload());
    EXPECT_FALSE(Folder::Exists(folder));

    const auto requests = server.Requests();
    // One request for each file, two for the failed tries, and the last one with status 1.
    ASSERT_TRUE(Testing::WaitUntil([&] { return server.Requests().size() == files.size() + 3; }));
    // Each pair is a place in the server's list, from 0, and a send_index, from 1. The second file
    // takes places 1 to 3 because of its two failures, so the third file comes at 4.
    for (const auto& [index, request] : {std::pair(0, 1), std::pair(1, 2), std::pair(3, 2), std::pair(4, 3)})
        EXPECT_EQ(server.Requests()[static_cast<std::size_t>(index)].path,
                  Text::Format("/upload?file_name={0}&data_id={1}&status=0&send_count={2}&send_index={3}",
                               files[static_cast<std::size_t>(request - 1)], id, files.size(), request));
    EXPECT_EQ(server.Requests().back().path, "/upload?data_id=" + id + "&status=1");
}

TEST_F(RecorderTest, NamelessResourcesKeepTheirColumn) { EXPECT_EQ(Plugins::KResource::Join("", 1.5f, 7), "@@1.5@@7"); }

TEST_F(RecorderTest, OnAndroidThePhoneAndTheNativeLibraryMeasureToo) {
    Device::Facts().platform = Platform::Android;
    const auto phone = std::make_shared<PhoneStandIn>();
    std::int64_t received = 1000;
    Game::AddPhoneServices(*phone);
    // Each reading is 1536 bytes above the one before, and 1536 / 1024 gives the 1.5 that is
    // expected in the table.
    phone->AnswerWith("android/net/TrafficStats", "getUidRxBytes", [&](const auto&) { return received += 1536; });
    Phone::SetSide(phone);

    const Recording recording{.capture = true, .network = true, .basic = true};
    qTrayInterface::StartRecord(recording);
    ASSERT_TRUE(Testing::WaitUntil([] { return File::Exists(qTray::GetPath() + "/qtraynative.log"); }, 0.02));
    // The first two messages become a file as soon as both wait. The third stays below the limit
    // until the stop, which writes it as the second file.
    NetworkDetail::MaxMsgSize = 2;
    for (const char* text : {"a", "b", "c"}) {
        NetworkDetail::Add({"tag", text, 7});
        Testing::StepFrames();
    }
    Testing::StepFrames(30);
    qTrayInterface::StopRecord();

    EXPECT_THAT(LinesOf("_androidperf.tab")[1], StartsWith("0@@1.5@@"));
    EXPECT_THAT(LinesOf("qtraynative.log"), Contains(HasSubstr(" KB")));
    EXPECT_THAT(LinesOf("NetworkDetail_1"), SizeIs(2));
    EXPECT_THAT(LinesOf("NetworkDetail_2"), ElementsAre(HasSubstr("@@tag@@c@@7")));
    EXPECT_TRUE(File::Exists(qTray::GetPath() + "/30.jpg"));
    Phone::SetSide(nullptr);
}

TEST_F(RecorderTest, ARecordingIsKeptWhereItMayNotBeUploaded) {
    // In a URL, what stands before "@" is the user, so the second entry leads to the host behind
    // it.
    for (const char* host : {"example.com", "127.0.0.1@example.com", ""}) {
        qTrayInterface::SetUploadIP(host, 80);
        qTrayInterface::StartRecord({.profiler = true});
        Testing::StepFrames(2);
        // In spite of internet, the address set above is the one that is tried, because
        // SetUploadIP() overrides this argument.
        qTrayInterface::StopRecordAndUpload(/*compress=*/false, /*internet=*/true);
        EXPECT_TRUE(File::Exists(qTray::GetPath() + "/P1.raw")) << host;
        EXPECT_THAT(Testing::TakeLog(), Contains(HasSubstr("may not be uploaded")));
    }
    EXPECT_THROW(qTray::SetPath(Path::DataFolder(), Path::DataFolder()), Error);
    EXPECT_THROW(HttpClient::Upload({}, "http://127.0.0.1/", {"/etc/passwd"}), Error);
}

TEST_F(RecorderTest, ItsEndSwitchesEverythingOff) {
    const Recording all{.profiler = true, .capture = true, .resAnalyzer = true};
    qTrayInterface::StartRecord(all);
    Testing::StepFrames(2);
    // Destroyed() stops the recording, so StopRecord() isn't called here.
    Scene::Destroy(Scene::Find("qTray"));
    Testing::StepFrames();
    EXPECT_FALSE(Profiler::Enabled());
    EXPECT_FALSE(Scene::Find("VtroResAnalyzer"));

    // A stop and a start within one frame make two recordings.
    qTrayInterface::StartRecord(all);
    Testing::StepFrames(2);
    const std::string first = qTray::GetDataID();
    qTrayInterface::StopRecord();
    // The object is still there, since it goes only in its next Frame(). This start uses it again
    // with a new id and counts frames from 0, so 31 steps are enough for picture 30.
    qTrayInterface::StartRecord(all);
    Testing::StepFrames(31);
    EXPECT_NE(qTray::GetDataID(), first);
    EXPECT_TRUE(File::Exists(qTray::GetPath() + "/30.jpg"));
    qTrayInterface::StopRecord();
    Testing::StepFrames(2);
    EXPECT_FALSE(HasRecorder());
}

TEST_F(RecorderTest, APlayersPackageRecordsNothing) {
    Game::PackageInfo::Instance->isLocked = true;
    // Each pcall keeps an error from ending the script, so that the calls after it get their turn.
    RunLua(R"(
        local tools = Morvane.test.autotest
        local recorder = tools.qTray.Instance()
        pcall(tools.qTrayInterface.StartRecord, 'id', '1', true, true, true, true, '', '', true, true, true, true, true)
        pcall(function() tools.VtroResAnalyzer.Instance():StartRecord(Engine.Path.DataFolder() .. '/qTray/x') end)
        pcall(function() recorder:Upload(false, false) end)
        recorder:ShowText('hello', 1)
    )");
    Testing::StepFrames(2);
    // StartRecord() logs its refusal instead of throwing, which makes this one error.
    EXPECT_THAT(Testing::TakeErrors(), ElementsAre(HasSubstr("A recording is refused")));
    EXPECT_FALSE(Folder::Exists(qTray::GetRecordRootPath()));
    // ShowText() asks whether the tools are allowed before it reaches for this object.
    EXPECT_FALSE(Scene::Find("HttpClientProgress"));
}
