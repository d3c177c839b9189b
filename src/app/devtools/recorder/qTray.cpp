/*
 * Runs a recording from start to upload, on a scene object that makes itself when asked for and
 * goes when it is idle. StartRecord() prepares a folder and starts the channels, each frame
 * continues them, and StopRecord() ends them and writes the base file. Upload() only sets a flag,
 * and Frame() then carries the upload through. The path, the id and the target lie outside the
 * object, so they can still be read after it has gone.
 */
#include "app/devtools/recorder/qTray.h"
#include "app/devtools/Gate.h"
#include "app/devtools/recorder/AndroidPerf.h"
#include "app/devtools/recorder/HttpClientProgress.h"
#include "app/devtools/recorder/NetworkDetail.h"
#include "app/devtools/recorder/QtrayNative.h"
#include "app/devtools/recorder/RecordFolder.h"
#include "engine/device/Device.h"
#include "engine/io/File.h"
#include "engine/io/Log.h"
#include "engine/io/Profiler.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "engine/time/Time.h"
#include "game/package/BuildSettings.h"
#include <random>

using Morvane::test::autotest::qTray, Morvane::test::autotest::qTrayInterface;
REGISTER(qTray, qTrayInterface)

namespace Morvane::test::autotest {
using namespace Engine;

namespace {
constexpr std::string_view PublicPath = "upload_data.php";
constexpr std::string_view ChosenPath = "upload";

struct Target {
    std::string ip{Game::BuildSettings::UploadHost};
    int port = 80;
    std::string_view path = PublicPath;
};

// What outlives a recorder.
Ref<qTray> instance;
std::string recordPath; // of the current or last recording
std::string dataId;
Target target;
std::atomic<int> currentFrame = 0;

// The game's own random numbers would give each run with the same seed the same id, and change the fight.
std::string NewDataId() {
    // 16 random bytes make an id of 32 hexadecimal digits.
    std::random_device random;
    std::array<std::uint8_t, 16> bytes;
    std::ranges::generate(bytes, [&] { return static_cast<std::uint8_t>(random()); });
    return Text::HexLower(bytes);
}

std::string UploadAddress(bool internet) {
    const std::string_view host = Game::BuildSettings::UploadHost;
    if (internet) return Text::Format("https://{0}/{1}", host, PublicPath);
    if (!host.empty() && target.ip == host) return Text::Format("https://{0}/{1}", host, target.path);
    return Text::Format("http://{0}:{1}/{2}", target.ip, target.port, target.path);
}
} // namespace

void qTrayInterface::StartRecord(const Recording& recording) { qTray::Instance()->StartRecord(recording); }

void qTrayInterface::StopRecord() { qTray::Instance()->StopRecord(); }

void qTrayInterface::StopRecordAndUpload(bool compress, bool internet) {
    // Once SetUploadIP() has been called, its target wins over the public address, and nothing is
    // compressed.
    qTray::Instance()->StopRecordAndUpload(compress && !m_setUploadIP, internet && !m_setUploadIP);
}

void qTrayInterface::SetUploadIP(const std::string& ip, int port) {
    qTray::Instance()->SetUploadIP(ip, port);
    m_setUploadIP = true;
}

void qTrayInterface::StartFromScript(const std::string& gameID, const std::string& version, bool profiler, bool capture,
                                     bool network, bool resAnalyzer, const std::string& userId,
                                     const std::string& comment, bool resource, bool basic, bool memory, bool wwise,
                                     bool stack) {
    StartRecord({gameID, version, profiler, capture, network, resAnalyzer, userId, comment, resource, basic, memory,
                 wwise, stack});
}

// The recorder's life

Ref<qTray> qTray::Instance() {
    if (!instance) {
        const Ref<SceneObject> object = Scene::New("qTray");
        Scene::Survive(object);
        instance = object->Add<qTray>();
    }
    return instance;
}

void qTray::Created() {
    if (Device::Facts().platform == Platform::Android) Log::Guard("recorder", [this] { activity = Phone::Activity(); });
    Scene::WhenLoaded().Add(this, [](const Ref<Scene>& scene) {
        Log::Info(std::to_string(scene->Index()));
        QtrayNativeInterface::OnLevelWasLoaded(scene->Index());
    });
}

void qTray::Started() { QtrayNativeInterface::OnStart(); }

// One of three things happens in a frame: a recording goes on, an upload is followed, or the idle
// recorder removes itself. The removal waits for this point, so a start right after a stop can
// still use the same object.
void qTray::Frame() {
    if (m_StartRecord) {
        // LateFrame() has already counted the previous frame, so its number is currentFrame - 1.
        // The first frame after a start has none before it and is skipped. If recording the
        // traffic fails, the object is dropped, and the failure isn't logged again in every frame.
        if (androidPerf && currentFrame > 0 &&
            !Log::Guard("traffic", [this] { androidPerf->Record(currentFrame - 1); }))
            androidPerf = nullptr;
        NetworkDetail::OutputIfDue();
    } else if (isUploading) {
        FollowUpload();
    } else {
        if (instance == Ref(this)) instance = nullptr; // a start in this frame makes another
        Scene::Destroy(Object());
    }
}

void qTray::LateFrame() {
    if (!m_StartRecord) return;
    // Counted before the rest, so the calls below see 1 in the first frame of a recording.
    ++currentFrame;
    ContinueProfilerLog();
    NoteScene();
    QtrayNativeInterface::OnUpdate(currentFrame);
}

void qTray::Quitting() { StopRecord(); }

// Also covers an object that is destroyed from outside during a recording. After a normal stop,
// StopRecord() returns at once.
void qTray::Destroyed() {
    StopRecord();
    if (instance == Ref(this)) instance = nullptr;
}

// A recording

const qTray::Channel qTray::Channels[] = {
    {"Capture", &qTray::StartCapture, &qTray::StopCapture},    {"NetWork", &qTray::StartNetWork, &qTray::StopNetWork},
    {"Resource", &qTray::StartResource, &qTray::StopResource}, {"Event", &qTray::StartEvent, &qTray::StopEvent},
    {"Profiler", &qTray::StartProfiler, &qTray::StopProfiler}, {"CqTray", &qTray::StartCqTray, &qTray::StopCqTray},
};

// Runs one step of a channel. A failure is logged, and the other channels go on.
static void Try(const char* what, const char* channel, const std::function<void()>& step) {
    try {
        step();
    } catch (const std::exception& failure) {
        Log::Error(Text::Format("{0}{1} fail:{2}", what, channel, failure.what()));
    }
}

void qTray::StartRecord(const Recording& wanted) {
    if (!Game::DevTools::Allow("A recording")) return;
    if (m_StartRecord || isUploading) {
        Log::Warning(m_StartRecord ? "Qtray Record is Running" : "Qtray data is uploading");
        return;
    }
    // Has to be asked before InitRecord(), which deletes the earlier recording.
    if (wanted.profiler && !Profiler::Available()) {
        Log::Warning("Profiler is not supported!");
        return;
    }
    InitRecord(wanted);
    for (const Channel& channel : Channels) Try("Start", channel.name, [&] { (this->*channel.start)(); });
}

void qTray::InitRecord(const Recording& wanted) {
    recording = wanted;
    dataId = NewDataId();
    recordPath = RecordFolder::Root() + dataId;
    // Deletes whatever lies in the root, including a recording that was kept because its upload
    // failed. So there is one recording at a time.
    Folder::Delete(RecordFolder::Root());
    Folder::Create(recordPath);

    m_StartRecord = true;
    m_StartFrameCount = Time::Frame();
    m_CollectMessage.clear();
    m_SceneNameList.clear();
    m_CurrentSceneIndex = -2;
    currentFrame = 0;
}

void qTray::StopRecord() {
    if (!m_StartRecord) return;
    // Cleared before the channels stop, so that a further call returns at once.
    m_StartRecord = false;
    constexpr float BytesInMegabyte = 1 << 20;
    // Measured before the channels stop, so what they write at their end isn't included. 1572864
    // bytes are shown as 1.50MB.
    m_CollectMessage =
        Text::Format("已采集:{0:0.00}MB", static_cast<float>(Folder::Size(recordPath)) / BytesInMegabyte);
    for (const Channel& channel : Channels) Try("Stop", channel.name, [&] { (this->*channel.stop)(); });
    // Comes after the channels have stopped, and only if the recording passes the check.
    if (DataVerification()) Try("MakeBase", "Config", [this] { MakeBaseConfig(); });
}

void qTray::StopRecordAndUpload(bool compress, bool internet) {
    if (!m_StartRecord) return;
    StopRecord();
    if (DataVerification())
        Upload(compress, internet);
    else
        Log::Warning("The recording is incomplete, and isn't uploaded.");
}

// Uploads

void qTray::SetUploadIP(const std::string& ip, int port) { target = {ip, port, ChosenPath}; }

// Only checks the address and sets the flag. The files are sent from FollowUpload() in the
// following frames, and the flag keeps the object alive until then.
void qTray::Upload(bool compress, bool internet) {
    if (m_StartRecord || isUploading) return;
    m_UploadUrl = UploadAddress(internet);
    if (!HttpClient::MayUploadTo(m_UploadUrl)) {
        Log::Warning("Recordings may not be uploaded to \"" + m_UploadUrl + "\". It is kept in " + recordPath);
        ShowText("Upload refused", 2);
        return;
    }
    isUploading = true;
}

void qTray::FollowUpload() {
    // Without a state the upload hasn't begun, so the first call sends the files. Later calls look
    // at the state until it has finished or failed.
    if (!m_UploadStat) {
        UploadPerfData();
    } else if (m_UploadStat->Finish()) {
        // Status 1 tells the server that the recording is complete, so it is sent only after the
        // files.
        HttpClient::UploadValues(m_UploadUrl, {{"data_id", dataId}, {"status", "1"}});
        // The path is emptied along with the folder, so a later Upload() finds no recording. After
        // a failure, both stay.
        Folder::Delete(std::exchange(recordPath, {}));
        EndUpload("Upload Finished");
    } else if (m_UploadStat->HasFailed()) {
        Log::Warning(m_UploadUrl + " doesn't take the recording. It is kept in " + recordPath);
        EndUpload("Upload failed");
    }
}

void qTray::UploadPerfData() {
    const auto files = Folder::Files(recordPath);
    if (recordPath.empty() || files.empty()) {
        Log::Warning("There is no recording to upload.");
        // Without this, Frame() would come back here each time, and the recorder would never go.
        isUploading = false;
        return;
    }
    // The files go with status 0 and their total number, under the id that the closing request
    // repeats.
    const QueryPairs query{{"data_id", dataId}, {"status", "0"}, {"send_count", std::to_string(files.size())}};
    m_UploadStat = HttpClient::Upload(query, m_UploadUrl, files);
    HttpClientProgress::Instance();
}

void qTray::EndUpload(const std::string& message) {
    // Both must be reset: an old state would be taken for that of the next upload, and the flag
    // would keep the recorder from going.
    m_UploadStat = nullptr;
    isUploading = false;
    ShowText(message, 2);
}

void qTray::ShowText(const std::string& content, int second) {
    if (Game::DevTools::AreAllowed()) HttpClientProgress::Instance()->Show(content, second);
}

// What others ask

std::shared_ptr<HttpClientStat> qTray::CurrentUpload() { return instance ? instance->m_UploadStat : nullptr; }

int qTray::GetCurrentFrame() { return currentFrame; }

std::string qTray::GetRecordRootPath() { return RecordFolder::Root(); }

std::string qTray::GetPath() { return recordPath; }

void qTray::SetPath(const std::string& rootPath, const std::string& path) {
    // Throws before the path changes. This matters because the folder at that path is uploaded and
    // then deleted.
    RecordFolder::Check(path);
    recordPath = path;
}

std::string qTray::GetDataID() { return dataId; }

void qTray::SetDataID(const std::string& data_id) { dataId = data_id; }
} // namespace Morvane::test::autotest
