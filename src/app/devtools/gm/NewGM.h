#pragma once
#include "engine/scene/Component.h"
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Engine {
class InputField;
}

namespace Game {
class PopWindow;

// The panel of GM commands. "GM/GMTable.txt" lists them by category; a developer fills in the parameters, and the
// scripts' function "GM.DoCommand" carries the command out. Category 0 shows the server's time and the account instead.
class NewGM : public Engine::Component {
  public:
    using ObjectPtr = Engine::Ref<Engine::SceneObject>;
    using InputPtr = Engine::Ref<Engine::InputField>;

    DEFINE_NESTED_ENUM(CmdType, int, Common, Fight, Activities, Cafe, Debug, Numeric, Club, Test, Online, Other, Gacha,
                       CafePet, Max)
    DEFINE_NESTED_ENUM(szType, int, CL, AU, GS, Relay, Pvp, PvpMgr) // who carries a command out

    // A row of the table.
    struct Table {
        int Type = 0;
        std::string Lan; // the button's label
        std::string Desc;
        std::string Code; // with "{0}" to "{5}" for the parameters
        int Target = 0;
        std::string Desc_Value0;
        std::string Desc_Value1;
        std::string Desc_Value2;
        std::string Desc_Value3;
        std::string Desc_Value4;
        std::string Desc_Value5;

        DESCRIBE(Table, (), Type, Lan, Desc, Code, Target, Desc_Value0, Desc_Value1, Desc_Value2, Desc_Value3,
                 Desc_Value4, Desc_Value5)
    };

    // A parameter, or one of its choices.
    struct ParamsNode {
        std::string Desc;
        std::string Value;
        std::vector<ParamsNode> Family; // the choices; empty if any text will do

        DESCRIBE(ParamsNode, (), Desc, Value, Family)
    };

    struct CmdTemplate {
        CmdType Type = CmdType::Common;
        std::string Lan;
        std::string Desc;
        std::string Code;
        szType Target = szType::CL;
        std::vector<ParamsNode> Params;

        DESCRIBE(CmdTemplate, (), Type, Lan, Desc, Code, Target, Params)
    };

    using CmdPtr = std::shared_ptr<CmdTemplate>;

    struct CmdTmpClass {
        std::vector<CmdPtr> cmdTemplate; // a command's place is its index

        DESCRIBE(CmdTmpClass, (), cmdTemplate)
    };

    // The command that was chosen last. It outlives the panel.
    struct HistoryNote {
        CmdPtr Type = std::make_shared<CmdTemplate>();
        int ID = 0;

        DESCRIBE(HistoryNote, (), Type, ID)
    };

    static inline std::shared_ptr<HistoryNote> History = std::make_shared<HistoryNote>();

    // The commands, without a panel.

    // Reads a table, and the parameters that were typed before.
    static std::shared_ptr<CmdTmpClass> input(const std::string& path);
    // Returns the parameters of a row. The first empty cell ends them.
    static std::vector<ParamsNode> GetPair(const Table& row);
    // Returns true for a parameter with choices.
    static bool Again(std::string_view text);
    // Performs a command with what was typed, and returns whether that worked. What is empty or "null" takes the
    // remembered value, or the command's own.
    static bool Perform(const CmdPtr& command, int index, const std::vector<std::string>& typed);

    static std::string FileName();
    static void FileInit();
    static void SaveType(const Engine::Value& note);
    static std::shared_ptr<HistoryNote> Read();
    static void SaveCmd(const std::string& id, const std::string& value);
    static std::string GetSaveCmd(const std::string& id);

    // The panel.

    static std::string GetLang(const std::string& key);
    void scrollOnClick(CmdType category);
    void CmdListOnClick(CmdPtr command, int index); // by value: it replaces the history, which may hold it
    void commonOnClick();
    void doOnClick();
    static std::string Time();
    static int Zone();

    void Created() override;
    void Enabled() override;

  private:
    void Init();
    void MakeButtons();
    void ShowParameter(const ObjectPtr& row, const ParamsNode& parameter, const std::string& value);
    void CopyAccount();

    std::shared_ptr<CmdTmpClass> cmdTmp;
    std::vector<ObjectPtr> scrollBtns; // by category
    std::vector<ObjectPtr> cmdBtns;    // by index
    std::vector<ObjectPtr> paramInputs;
    CmdPtr toPrefromCmd;
    int cmdIndex = 0;
    CmdType currentType = CmdType::Common;

    DESCRIBE_CLASS(NewGM, (Engine::Component)) {
        MEMBERS(NewGM, History, input, GetPair, Again, FileInit, SaveType, Read, SaveCmd, GetSaveCmd, GetLang,
                scrollOnClick, CmdListOnClick, commonOnClick, doOnClick)
        d.Property("FileName", &NewGM::FileName);
        d.Property("Time", &NewGM::Time);
        d.Property("Zone", &NewGM::Zone);
    }
};

// Lets the developer choose a parameter's value.
class PopWindow : public Engine::Component {
  public:
    using Choices = std::vector<NewGM::ParamsNode>;

    void ParamsOnClick(const Choices& choices, const NewGM::InputPtr& field);
    void CmdBtnOnClick(int choice, const NewGM::InputPtr& field);
    void OkOnClick(const std::string& value, const NewGM::InputPtr& field);
    void BgOnClick();

    DESCRIBE(PopWindow, (Engine::Component), BgOnClick)

  private:
    std::vector<NewGM::ObjectPtr> CmdBtns; // the first is the template
    Choices Param;
};
} // namespace Game
