// What a recording consists of, but for the parts with classes of their own.
#include "app/devtools/recorder/AndroidPerf.h"
#include "app/devtools/recorder/NetworkDetail.h"
#include "app/devtools/recorder/QtrayNative.h"
#include "app/devtools/recorder/VtroResAnalyzer.h"
#include "app/devtools/recorder/qTray.h"
#include "engine/device/Device.h"
#include "engine/io/File.h"
#include "engine/io/Log.h"
#include "engine/io/Profiler.h"
#include "engine/render/Screen.h"
#include "engine/routine/Routine.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "engine/time/Date.h"
#include "engine/time/Time.h"

namespace Morvane::test::autotest {
using namespace Engine;

namespace {
constexpr int FramesInProfilerLog = 280;
constexpr std::size_t MaxProfilerBytes = 512 << 20;
constexpr int FramesBetweenScreenshots = 30;

bool IsAndroid() { return Device::Facts().platform == Platform::Android; }
} // namespace

// Screenshots. On Android the app's activity takes them.

void qTray::StartCapture() {
    if (!recording.capture) return;
    Start(CaptureFrames());
    if (IsAndroid() && activity) activity->Call("StartMediaProject", {});
}

void qTray::StopCapture() {
    StopRoutines();
    if (recording.capture && IsAndroid() && activity) activity->Call("StopMediaProject", {});
}

Routine qTray::CaptureFrames() {
    while (true) {
        co_await EndOfFrame();
        if (GetCurrentFrame() % FramesBetweenScreenshots != 0) continue;
        Log::Guard("screenshot", [this] { TakeScreenshot(Text::Format("{0}/{1}.jpg", GetPath(), GetCurrentFrame())); });
    }
}

void qTray::TakeScreenshot(const std::string& file) {
    if (IsAndroid()) {
        if (activity) activity->Call("DoScreenShotByThread", {file});
        return;
    }
    const Ref<Texture> picture = Screen::Capture();
    File::Write(file, picture->ToJpeg());
    Scene::DestroyNow(picture);
}

// Traffic, which only Android counts

void qTray::StartNetWork() {
    recording.network = recording.network && IsAndroid();
    if (!recording.network) return;
    NetworkDetail::SetOutputPath(GetPath());
    NetworkDetail::SetState(true);
    androidPerf = std::make_unique<AndroidPerf>(GetPath());
}

void qTray::StopNetWork() {
    androidPerf = nullptr;
    if (recording.network) NetworkDetail::SetState(false);
}

// The loaded resources

void qTray::StartResource() {
    if (!recording.resAnalyzer) return;
    analyzer = VtroResAnalyzer::Instance();
    analyzer->StartRecord(GetPath());
}

void qTray::StopResource() {
    if (analyzer) analyzer->StopRecord();
    analyzer = nullptr;
}

// Events

void qTray::AddEventMsg(const std::string& messages) {
    m_events.push_back(Text::Format("{0}@@{1}", GetCurrentFrame(), messages));
}

void qTray::StartEvent() { m_events.clear(); }

void qTray::StopEvent() {
    if (m_events.empty()) return;
    m_events.insert(m_events.begin(), "values");
    File::WriteLines(GetPath() + "/event.info", std::exchange(m_events, {}));
}

// The profiler's log

void qTray::StartProfiler() {
    if (!recording.profiler) return;
    using enum Profiler::Area;
    for (const Profiler::Area area : {Cpu, Rendering, Memory, Physics}) Profiler::SetArea(area, true);
    Profiler::SetArea(Gpu, false);
    Profiler::SetMemoryLimit(MaxProfilerBytes);
    m_logIndex = 1;
    m_RecordedFrameCount = 0;
    Profiler::SetLogFile(GetPath() + "/P1");
    Profiler::SetBinaryLog(true);
    Profiler::SetEnabled(true);
}

void qTray::ContinueProfilerLog() {
    if (!recording.profiler || !Profiler::Enabled()) return;
    if (m_logIndex == 1 || m_RecordedFrameCount == FramesInProfilerLog) {
        Profiler::SetLogFile(Text::Format("{0}/P{1}", GetPath(), m_logIndex++));
        m_RecordedFrameCount = 0;
    }
    ++m_RecordedFrameCount;
}

void qTray::StopProfiler() {
    if (!recording.profiler) return;
    Profiler::SetBinaryLog(false);
    Profiler::SetLogFile("");
    Profiler::SetEnabled(false);
}

// The native library

void qTray::StartCqTray() {
    if (recording.IsNative())
        QtrayNativeInterface::Start(GetPath(), recording.resource, recording.basic, recording.memory, recording.wwise,
                                    recording.stack);
}

void qTray::StopCqTray() { QtrayNativeInterface::Stop(); }

// The base file

void qTray::NoteScene() {
    const Ref<Scene> scene = Scene::Active();
    if (!scene || (scene->Index() == m_CurrentSceneIndex && scene->Name() == m_lastSceneName)) return;
    m_SceneNameList += Text::Format("{0}[{1}] ", scene->Name(), Time::Frame() - m_StartFrameCount);
    m_lastSceneName = scene->Name();
    m_CurrentSceneIndex = scene->Index();
}

bool qTray::DataVerification() const {
    const auto has = [](std::string_view name) { return File::Exists(GetPath().append(name)); };
    return !GetPath().empty() && (!recording.profiler || has("/P1.raw")) &&
           (!recording.network || has("/_androidperf.tab"));
}

std::string qTray::GetTestType() const {
    const std::pair<const char*, bool> channels[] = {
        {"profiler", recording.profiler},    {"capture", recording.capture},    {"network", recording.network},
        {"resource", recording.resAnalyzer}, {"n_res_mgr", recording.resource}, {"n_stack", recording.stack},
        {"n_mem", recording.memory},         {"n_basic", recording.basic},      {"n_wwise", recording.wwise}};
    std::vector<std::string> pairs;
    for (const auto& [key, isOn] : channels) pairs.push_back(Text::Format("\"{0}\":{1}", key, isOn ? 1 : 0));
    return Text::Join(pairs, ",");
}

void qTray::MakeBaseConfig() const {
    const DeviceFacts& device = Device::Facts();
    std::vector<std::string> lines{
        "time:" + Text::FormatDate(Date::Local()),
        "data_id:" + GetDataID(),
        "version:" + recording.version,
        "startframe:" + std::to_string(m_StartFrameCount),
        "endframe:" + std::to_string(Time::Frame()),
        "os_type:" + Text::Of(device.platform),
        "phone_type:" + device.model,
        "game_id:" + recording.gameID,
        "vantro_version:" + device.engineVersion,
        "sdk_version:" + GetVersion(),
        "record_type:{" + GetTestType() + "}",
        "is_bin:true",
        "imei:Imei", // the device's own number is nobody's business
        "scene_list:" + m_SceneNameList,
        Text::Format("device_info:cpu {0} mem {1}MB OS {2}", device.processors, device.memory, device.system)};
    if (!recording.comment.empty()) lines.push_back("comment:" + recording.comment);
    if (!recording.userId.empty()) lines.push_back("related_to_user:" + recording.userId);
    File::WriteLines(GetPath() + "/_base.info", lines);
}
} // namespace Morvane::test::autotest
