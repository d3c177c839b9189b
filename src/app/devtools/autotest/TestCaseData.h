#pragma once
#include "engine/scene/Component.h"
#include <memory>
#include <string>
#include <vector>

namespace Game {
// The scripted test cases. "AutoTest/_register.txt" names the files; each holds cases like this one:
//
//     {
//         target the shop sells bread
//         open shop
//         tap  UI_Shop/List/Bread   -- a comment
//     }
//
// A script performs the commands and gives them their meaning.
class TestCaseData : public Engine::Component {
  public:
    struct Cmd {
        std::vector<std::string> arr; // its words
        int line = 0;                 // in its file, from 1

        std::string GetString() const;

        DESCRIBE(Cmd, (), arr, line, GetString)
    };

    struct Info {
        std::string path; // of its file
        std::string name;
        std::vector<std::shared_ptr<Cmd>> cmds;

        int GetCount() const { return static_cast<int>(cmds.size()); }

        // Returns null outside the list.
        std::shared_ptr<Cmd> GetCmd(int index) const;
        std::string GetCmdString() const; // all commands, one a line

        DESCRIBE(Info, (), path, name, cmds, GetCount, GetCmd, GetCmdString)
    };

    // Returns the component, which is made when missing; null in a package without tools.
    static Engine::Ref<TestCaseData> Ins();

    // Loads all cases anew.
    void Init();

    int GetCount() const { return static_cast<int>(list.size()); }

    // These return null if there is no such case.
    std::shared_ptr<Info> GetCase(std::string_view name) const;
    std::shared_ptr<Info> GetCase(int index) const;
    // Marks the run's errors as reported.
    void EndTest(const std::shared_ptr<Info>& info);

    void Created() override;
    void Frame() override;
    void Destroyed() override;

    std::string separator = " \t";
    bool isTest = false; // for scripts

  private:
    struct Line {
        std::string text;
        int number = 0;
    };

    std::vector<Line> ValidLines(const std::string& file);
    void InitTestFile(const std::string& path);

    std::vector<std::shared_ptr<Info>> list;
    bool isNote = false; // inside a block comment

    DESCRIBE_CLASS(TestCaseData, (Engine::Component)) {
        MEMBERS(TestCaseData, separator, isTest, Init, GetCount, EndTest)
        d.Property("Ins", &TestCaseData::Ins);
        d.Member("GetCase", Engine::Overload<std::shared_ptr<Info>(int) const>(&TestCaseData::GetCase));
        d.Member("GetCase", Engine::Overload<std::shared_ptr<Info>(std::string_view) const>(&TestCaseData::GetCase));
    }
};
} // namespace Game
