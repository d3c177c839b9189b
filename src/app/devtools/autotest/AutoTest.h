#pragma once
#include "app/devtools/LockedList.h"
#include "engine/io/LogListener.h"
#include "game/utils/RunState.h"
#include <atomic>
#include <memory>
#include <string>
#include <unordered_set>

namespace Game {
DEFINE_ENUM(AutoTestType, int, None, TestUI, TestCase, AutoFight, GirlAsset, Guide)

// An automatic test run, which a script performs: what it tests, and the errors that were logged meanwhile, each with
// the widget that was touched last.
//
//     AutoTest::SetPath("Shop", "-1"); // from now on errors are collected
//     …
//     AutoTest::SaveLog();             // writes them to "Shop-1.json" in the folder "AutoTest" beside the app
class AutoTest {
  public:
    struct LogInfo {
        std::string UI;
        std::string Type; // "Error", "Assert" or "Exception"
        std::string Content;
        std::string TraceBack;

        // Entries with equal hashes count as the same.
        std::uint32_t GetHash() const;

        DESCRIBE(LogInfo, (), UI, Type, Content, TraceBack, GetHash)
    };

    struct Content {
        std::string title;
        std::vector<LogInfo> infos;

        DESCRIBE(Content, (), title, infos)
    };

    static std::shared_ptr<AutoTest> Ins; // null until Initialize; then kept to the end
    static inline AutoTestType testType = AutoTestType::None;
    static inline std::string guid; // of the run
    static inline bool isAutoStatisticLevelAssets = false;

    static void Initialize();

    // While it is open, message boxes and toasts tell the script's functions AutoTest.OnShowMessageBox and the like.
    static bool IsOpen() { return RunState::isAutoTest; }

    static void SetOpen(bool value);

    // Returns the kind of test that the command line asks for: 3 for "type=3", -1 for no number, 0 for none.
    static int AskedType();
    static void Begin();
    static void SetTestType(AutoTestType type);
    static void OnEnd(int state);

    // These do nothing.
    static void Stop() {}

    static void End(bool needExit) { needExit ? ExitApp() : Stop(); }

    static void ExitApp() {}

    // Loads are never checked against a level's preload list.
    static bool IsAutoStatisticLevelAssets() { return false; }

    static bool IsAutoStatisticLevelAssetsLoad() { return false; }

    static void SetAutoStatisticLevelAssets(bool) {}

    static void SetAutoStatisticLevelAssetsLoad(bool) {}

    // The scene path of the widget that was touched last.
    static std::string CurrentUI();
    static void SetCurrentUI(const std::string& path);

    // Returns the path of a report; its folder is made when missing. Throws unless the name is a plain file name.
    static std::string ReportPath(const std::string& fileName);
    // Collects errors from now on for the report "{title}{path}.json", or none if `path` is empty.
    static void SetPath(const std::string& title, const std::string& path);
    // Writes the report and stops collecting. When the file can't be written, it throws and keeps the errors.
    static void SaveLog();
    // Returns a summary of the errors that no earlier summary had.
    static std::string GetLogs();
    // Called in each frame of a test: the UI test keeps no errors.
    static void Update();

    void OnLogCallback(std::string_view content, std::string_view traceBack, Engine::Log::Kind type);

    std::vector<LogInfo> Infos() const;

  private:
    static constexpr std::size_t MaxEntries = 10'000;

    std::atomic<bool> isCollecting = false; // there is a path
    std::string path;
    std::string title;
    DevTools::LockedList<LogInfo> infos{MaxEntries};
    std::unordered_set<std::uint32_t> dicLogs; // hashes of the entries that were handed out
    Engine::Log::Listener listener;

    DESCRIBE_CLASS(AutoTest, ()) {
        MEMBERS(AutoTest, testType, guid, isAutoStatisticLevelAssets, path, title, Initialize, Begin, SetTestType,
                OnEnd, Stop, End, ExitApp, IsAutoStatisticLevelAssets, IsAutoStatisticLevelAssetsLoad,
                SetAutoStatisticLevelAssets, SetAutoStatisticLevelAssetsLoad, ReportPath, SetPath, SaveLog, GetLogs,
                Update, OnLogCallback)
        d.Member("Ins", &AutoTest::Ins, Engine::ReadOnly);
        d.Property("Open", &AutoTest::IsOpen, &AutoTest::SetOpen);
        d.Property("CurrentUI", &AutoTest::CurrentUI, &AutoTest::SetCurrentUI);
        d.Property("infos", &AutoTest::Infos);
        d.Property("askedType", &AutoTest::AskedType);

        // What drivers keep their choices under.
        d.Constant("AutoTestTypeKey", std::string("AutoTestType"));
        for (const char* key : {"AutoTestTypeAccount", "AutoTestGirlAsset", "AutoTestLevelInfo", "AutoTestActivity",
                                "AutoTestSmallTower", "AutoTestUI", "AutoTestGuide", "AutoTestCase", "AutoTestPvp"})
            d.Constant(key, std::string(key));
    }
};
} // namespace Game
