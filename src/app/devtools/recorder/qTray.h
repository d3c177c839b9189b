#pragma once
#include "app/devtools/recorder/HttpClient.h"
#include "app/devtools/recorder/qTrayInterface.h"
#include "engine/scene/Component.h"

namespace Engine {
class PhoneObject;
}

namespace Morvane::test::autotest {
class AndroidPerf;
class VtroResAnalyzer;

// Records one test run into a folder: a log of the profiler, screenshots, traffic, the loaded resources and events. The
// folder is kept until the next recording begins or until it has been uploaded. The object goes when it has no work.
class qTray final : public Engine::Component {
  public:
    static Engine::Ref<qTray> Instance(); // makes it

    void StartRecord(const Recording& wanted);
    void StopRecord();
    void StopRecordAndUpload(bool compress, bool internet);
    void Upload(bool compress, bool internet); // the kept recording
    void SetUploadIP(const std::string& ip, int port);
    // Notes an event of the current frame, with any text.
    void AddEventMsg(const std::string& messages);
    // Shows a text over the game for some seconds.
    void ShowText(const std::string& content, int second);

    bool IsRecording() const { return m_StartRecord; }

    // The upload that runs, or null.
    static std::shared_ptr<HttpClientStat> CurrentUpload();
    static int GetCurrentFrame(); // of the recording, from 1 on; any thread may ask
    static std::string GetRecordRootPath();
    static std::string GetPath();
    // Chooses a kept recording to upload. Throws unless it lies below the record root.
    static void SetPath(const std::string& rootPath, const std::string& recordPath);
    static std::string GetDataID();
    static void SetDataID(const std::string& data_id);

    std::string GetCollectMessage() const { return m_CollectMessage; }

    std::string GetVersion() const { return Version; }

    std::string GetLastCommitMessage() const { return "添加报告备注"; }

    std::shared_ptr<Engine::PhoneObject> GetAndroidJavaObject() const { return activity; }

    void Created() override;
    void Started() override;
    void Frame() override;
    void LateFrame() override;
    void Quitting() override;
    void Destroyed() override;

  private:
    static constexpr const char* Version = "2.5.2";

    // What a recording consists of, in the order in which it starts and stops.
    struct Channel {
        const char* name;
        void (qTray::*start)();
        void (qTray::*stop)();
    };

    static const Channel Channels[];

    void StartCapture();
    void StopCapture();
    void StartNetWork();
    void StopNetWork();
    void StartResource();
    void StopResource();
    void StartEvent();
    void StopEvent();
    void StartProfiler();
    void StopProfiler();
    void StartCqTray();
    void StopCqTray();

    void InitRecord(const Recording& wanted);
    void ContinueProfilerLog();
    void NoteScene();
    Engine::Routine CaptureFrames();
    void TakeScreenshot(const std::string& file);
    bool DataVerification() const;
    void MakeBaseConfig() const;
    std::string GetTestType() const;

    void UploadPerfData();
    void FollowUpload();
    void EndUpload(const std::string& message);

    bool m_StartRecord = false;
    Recording recording;
    int m_StartFrameCount = 0;
    int m_RecordedFrameCount = 0; // frames in the current log of the profiler
    int m_logIndex = 1;           // number of its next log
    int m_CurrentSceneIndex = -2; // none yet
    std::string m_lastSceneName;
    std::string m_SceneNameList;
    std::vector<std::string> m_events;
    std::string m_CollectMessage; // how much the last recording holds
    std::string m_Tag;
    std::shared_ptr<Engine::PhoneObject> activity; // on Android
    std::unique_ptr<AndroidPerf> androidPerf;      // while traffic is recorded
    Engine::Ref<VtroResAnalyzer> analyzer;         // while resources are

    bool isUploading = false;
    std::string m_UploadUrl;
    std::shared_ptr<HttpClientStat> m_UploadStat;

    DESCRIBE_CLASS(qTray, (Engine::Component)) {
        MEMBERS(qTray, Instance, StopRecord, StopRecordAndUpload, Upload, SetUploadIP, AddEventMsg, ShowText,
                IsRecording, GetCurrentFrame, GetRecordRootPath, GetPath, SetPath, GetDataID, SetDataID,
                GetCollectMessage, GetVersion, GetLastCommitMessage, GetAndroidJavaObject)
        d.Member("Tag", &qTray::m_Tag);
    }
};
} // namespace Morvane::test::autotest
