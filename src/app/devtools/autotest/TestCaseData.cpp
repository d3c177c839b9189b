/*
 * Reads test cases from text files and hands them out by name or position. Ins makes the component
 * on demand, Created loads through Init, and Init sends the listed files one by one through
 * ValidLines, which strips comments, and InitTestFile, which builds the cases. A change to one of
 * these files runs Init again and replaces the list. While the component lives it also drives
 * AutoTest, and its destruction ends the run.
 */
#include "app/devtools/autotest/TestCaseData.h"
#include "app/devtools/Gate.h"
#include "app/devtools/autotest/AutoTest.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "game/assets/Assets.h"
#include "game/config/tables/TableReaders.h"
#include <algorithm>

REGISTER(Game::TestCaseData, Game::TestCaseData::Info, Game::TestCaseData::Cmd)

namespace Game {
using namespace Engine;

namespace {
constexpr std::string_view RegisterFile = "AutoTest/_register.txt";
constexpr std::string_view SourceFolder = "Assets/_Game/Setting/";

Ref<TestCaseData> store;

template <class T>
std::shared_ptr<T> At(const std::vector<std::shared_ptr<T>>& list, int index) {
    // The sign is tested before the cast, which would turn -1 into a huge position.
    return index >= 0 && index < std::ssize(list) ? list[static_cast<std::size_t>(index)] : nullptr;
}
} // namespace

std::string TestCaseData::Cmd::GetString() const { return Text::Join(arr, " "); }

std::shared_ptr<TestCaseData::Cmd> TestCaseData::Info::GetCmd(int index) const { return At(cmds, index); }

std::string TestCaseData::Info::GetCmdString() const {
    std::string text;
    for (const auto& command : cmds) text += command->GetString() + "\n";
    return text;
}

Ref<TestCaseData> TestCaseData::Ins() {
    if (store && !store->IsPendingDestroy()) return store;
    if (!DevTools::Allow("Reading test cases")) return nullptr;
    return store = Scene::New("TestCaseData")->Add<TestCaseData>();
}

// ---- Loading

void TestCaseData::Init() {
    list.clear();
    // Without this reset a block comment left open by the last load would hide the files from
    // their first line on.
    isNote = false;
    for (const Line& line : ValidLines(std::string(RegisterFile))) InitTestFile(line.text);
}

// Returns the lines without comments and blanks. A block comment may reach into the next file.
std::vector<TestCaseData::Line> TestCaseData::ValidLines(const std::string& file) {
    // The pair has to go first: replacing single returns first would make two breaks of each pair
    // and double the line numbers.
    const std::string text = Text::Replace(Text::Replace(Assets::LoadText(file), "\r\n", "\n"), "\r", "\n");

    std::vector<Line> valid;
    int number = 0;
    for (const std::string& raw : Text::Split(text, "\n")) {
        // Counts dropped lines too, so that the numbers match the file.
        ++number;
        const std::string line = Text::Trim(raw);
        // The opening mark is tested first, so "--[[ x --]]" on one line opens a comment and does
        // not close it. Other text on a line with a mark is lost.
        if (line.find("--[[") != line.npos) {
            isNote = true;
        } else if (line.find("--]]") != line.npos) {
            isNote = false;
        } else if (!isNote) {
            // The blanks were trimmed before this cut, so those in front of a comment stay: "{ --
            // x" leaves "{ ", which InitTestFile does not take for a brace.
            const std::string kept = line.substr(0, line.find("--"));
            if (!kept.empty()) valid.push_back({kept, number});
        }
    }
    return valid;
}

void TestCaseData::InitTestFile(const std::string& path) {
    std::shared_ptr<Info> open;
    for (const auto& [text, number] : ValidLines(path)) {
        if (text == "{") {
            // A brace inside an open case starts another one without complaint.
            open = std::make_shared<Info>(Info{.path = path});
            list.push_back(open);
        } else if (text == "}") {
            open = nullptr;
        } else if (!open) {
            Logger::Error("{0} line{1}语法错误", path, number);
        } else if (text.starts_with("target")) {
            // "target the shop sells bread" gives the name "the shop sells bread". A second such
            // line in a case replaces the name.
            open->name = Text::Replace(text, "target ", "");
        } else {
            auto words = Text::SplitAtAny(text, separator, Text::Empty::Drop);
            // Needed once separator is changed: with "," the line "tap, A" would keep a blank
            // before "A".
            std::ranges::transform(words, words.begin(), [](const std::string& word) { return Text::Trim(word); });
            open->cmds.push_back(std::make_shared<Cmd>(Cmd{std::move(words), number}));
        }
    }
    FileModifyListenter::Register(std::string(SourceFolder) + path, Callback<void()>(this, &TestCaseData::Init));
}

// ---- Queries

std::shared_ptr<TestCaseData::Info> TestCaseData::GetCase(std::string_view name) const {
    // Of several cases with the same name the first one loaded is found.
    const auto found = std::ranges::find(list, name, &Info::name);
    return found == list.end() ? nullptr : *found;
}

std::shared_ptr<TestCaseData::Info> TestCaseData::GetCase(int index) const { return At(list, index); }

void TestCaseData::EndTest(const std::shared_ptr<Info>&) { AutoTest::GetLogs(); }

void TestCaseData::Created() {
    // Without admission nothing is loaded, and the list stays empty.
    if (!DevTools::Admit(*this)) return;
    Scene::Survive(Object());
    Init();
}

void TestCaseData::Frame() { AutoTest::Update(); }

void TestCaseData::Destroyed() {
    constexpr int Stopped = 2;
    AutoTest::OnEnd(Stopped);
}
} // namespace Game
