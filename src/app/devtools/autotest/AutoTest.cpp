/*
 * Collects the errors logged during an automatic test, each with the UI path current at that
 * moment, and gives them out as a JSON report or a text summary. Initialize creates the single
 * instance and its log listener, which adds entries while collecting is on. SetPath turns
 * collecting on, and SaveLog writes the report and turns it off again. GetLogs and Update share a
 * set of hashes by which errors already known are recognised.
 */
#include "app/devtools/autotest/AutoTest.h"
#include "app/devtools/Gate.h"
#include "core/Logger.h"
#include "engine/Error.h"
#include "engine/io/File.h"
#include "engine/random/Random.h"
#include "engine/reflect/Register.h"
#include "engine/scene/App.h"
#include "engine/text/Json.h"
#include "game/utils/Utils.h"

REGISTER(Game::AutoTest, Game::AutoTest::LogInfo, Game::AutoTest::Content, Game::AutoTestType)

namespace Game {
using namespace Engine;

std::shared_ptr<AutoTest> AutoTest::Ins;

namespace {
constexpr std::string_view TypeWord = "type=";

// Guards the path below, which OnLogCallback reads through CurrentUI while SetCurrentUI may be
// changing it. The mutex is not recursive, so avoid logging while it is held.
std::mutex currentLock;
std::string current = "启动游戏";

// Makes messages and stack traces readable: each escaped line break becomes one. "C:\\new" stays as it is.
std::string WithLineBreaks(std::string_view json) {
    std::string text;
    for (std::size_t i = 0; i < json.size(); ++i) {
        // A backslash at the very end has no partner and is copied as it is.
        const bool isEscape = json[i] == '\\' && i + 1 < json.size();
        if (!isEscape) {
            // Both characters of an escape are consumed together. In "C:\\new" the two backslashes
            // form one pair, so the n after them is an ordinary letter.
            text += json[i];
        } else if (json[++i] == 'n') {
            text += '\n';
        } else {
            text.append({'\\', json[i]});
        }
    }
    return text;
}
} // namespace

// The UI path is part of the hash, so the same error on another screen counts as a new one.
std::uint32_t AutoTest::LogInfo::GetHash() const { return Utils::CalcStringCRC32(UI + Type + Content + TraceBack); }

void AutoTest::Initialize() {
    if (Ins || !DevTools::Allow("The automatic test")) return;
    Ins = std::make_shared<AutoTest>();
    // The listener belongs to the instance and therefore holds a plain pointer; a shared one would
    // keep the instance alive for good.
    Ins->listener = Log::Listener([run = Ins.get()](std::string_view content, std::string_view trace, Log::Kind type) {
        run->OnLogCallback(content, trace, type);
    });
}

void AutoTest::SetOpen(bool value) {
    if (value) Initialize();
    // Without an instance, as when the gate refuses the test, the flag stays untouched. Closing
    // keeps the instance and its entries.
    if (Ins) RunState::isAutoTest = value;
}

// ---- The run

int AutoTest::AskedType() {
    // Gives 0 if no type is asked for and -1 if it is not a number. "type=3" gives 3, and the last
    // such argument wins.
    int type = 0;
    for (const std::string& word : App::Arguments())
        if (word.starts_with(TypeWord)) type = Text::Try<int>(word.substr(TypeWord.size())).value_or(-1);
    return type;
}

void AutoTest::Begin() {
    std::string type;
    for (const std::string& word : App::Arguments())
        if (word.starts_with(TypeWord)) type = word.substr(TypeWord.size());
    Log::Info(Text::Format("begin auto test: {0}", type));
}

void AutoTest::SetTestType(AutoTestType type) {
    testType = type;
    guid = Random::Guid();
}

void AutoTest::OnEnd(int) { testType = AutoTestType::None; }

std::string AutoTest::CurrentUI() {
    const std::lock_guard guard(currentLock);
    return current;
}

void AutoTest::SetCurrentUI(const std::string& path) {
    const std::lock_guard guard(currentLock);
    current = path;
}

// ---- The errors

void AutoTest::OnLogCallback(std::string_view content, std::string_view traceBack, Log::Kind type) {
    // Plain messages and warnings are dropped; every other kind is kept as an error.
    if (!isCollecting || type == Log::Kind::Warning || type == Log::Kind::Log) return;
    infos.Add({CurrentUI(), Text::Format("{0}", type), std::string(content), std::string(traceBack)});
}

std::vector<AutoTest::LogInfo> AutoTest::Infos() const {
    const auto entries = infos.Copy();
    return {entries.begin(), entries.end()};
}

std::string AutoTest::ReportPath(const std::string& fileName) {
    if (!DevTools::AreAllowed()) throw Error("This package writes no reports.");
    // The name must be a single file name, so a report cannot land outside the folder made below.
    const bool isPlain = Path::StaysBelow(fileName) && Path::NameOf(fileName) == fileName;
    if (!isPlain) throw Error("A report has a plain file name, not \"" + fileName + "\".");
    const std::string folder = Path::FolderOf(Path::AppFolder()) + "/AutoTest";
    Folder::Create(folder);
    return folder + "/" + fileName;
}

void AutoTest::SetPath(const std::string& title, const std::string& path) {
    if (!Ins) return;
    // Title "Login" and path "1" give "Login1.json". ReportPath may throw, which happens before
    // any member is changed.
    Ins->path = path.empty() ? "" : ReportPath(title + path + ".json");
    Ins->title = title;
    Ins->isCollecting = !path.empty();
}

void AutoTest::SaveLog() {
    if (!Ins) return;
    const std::vector<LogInfo> entries = Ins->Infos();
    // With nothing collected, the path and the collecting state stay as they are, so collecting
    // goes on.
    if (entries.empty()) return;

    if (!Ins->path.empty()) {
        Logger::Info("save auto test log to {0}", Ins->path);
        const Content report{Ins->title, entries};
        File::Write(Ins->path, WithLineBreaks(Json::Write(report, {.indented = true})));
    }
    // Reached without a path, too: the entries are then dropped unwritten.
    Ins->isCollecting = false;
    Ins->path.clear();
    Ins->infos.Clear();
}

std::string AutoTest::GetLogs() {
    if (!Ins) return "";

    std::string summary;
    int place = 0; // counts the known ones, too
    for (const LogInfo& info : Ins->infos.Take()) {
        ++place;
        // The insertion fails for a hash already in the set, which skips the error. As the place
        // was counted before, a summary whose first entry is known starts with number 2.
        if (!Ins->dicLogs.insert(info.GetHash()).second) continue;
        summary += Text::Format("第{0}条异常信息\n{1}\n报错信息:\n{2} \n\n调用堆栈:\n{3}\n\n\n", place,
                                std::string(81, '-'), info.Content, info.TraceBack);
    }
    return summary;
}

// During a UI test the entries are only marked as known, so GetLogs will not report the same
// errors later. Marking needs the guid that SetTestType sets.
void AutoTest::Update() {
    if (!Ins || testType != AutoTestType::TestUI) return;
    for (const LogInfo& info : Ins->infos.Take())
        if (!guid.empty()) Ins->dicLogs.insert(info.GetHash());
}
} // namespace Game
