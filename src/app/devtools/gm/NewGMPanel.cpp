// The panel of the commands, and the window in which a value is chosen.
#include "app/devtools/Gate.h"
#include "app/devtools/Rows.h"
#include "app/devtools/gm/CmdParams.h"
#include "app/devtools/gm/GM.h"
#include "app/devtools/gm/NewGM.h"
#include "engine/io/Log.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"
#include "engine/time/Date.h"
#include "engine/ui/Controls.h"
#include "engine/ui/InputField.h"
#include "engine/ui/UiText.h"
#include "game/account/Player.h"
#include "game/config/settings/Localization.h"
#include "game/net/ServerStatus.h"
#include "game/ui/dialogs/MessageBox.h"
#include "game/ui/widgets/Panels.h"
#include "game/ui/widgets/layout/RebuildLayout.h"
#include "game/utils/Utils.h"

REGISTER(Game::PopWindow)

namespace Game {
using namespace Engine;
using DevTools::ShowRows;
using Panels::Part;

namespace {
constexpr int Categories = static_cast<int>(NewGM::CmdType::Max);
constexpr double SecondsPerHour = 3600;

void SetLabel(const NewGM::ObjectPtr& root, std::string_view path, const std::string& text) {
    Part<UiText>(root, path)->SetText(text);
}

// Replaces what a click does.
void OnClick(const Ref<Button>& button, const Callback<void()>& action) {
    // Rows are reused for other commands and choices, so without this an old action would run
    // along with the new one.
    button->OnClick().Clear();
    if (action) button->OnClick().Add(action);
}

// An index past the end marks none of them; callers pass the size of the list for that.
void MarkOnly(const std::vector<NewGM::ObjectPtr>& buttons, std::size_t marked) {
    for (std::size_t i = 0; i < buttons.size(); ++i) Part(buttons[i], "Selected")->SetActive(i == marked);
}

// The page lies under the panel's parent, so hiding the panel doesn't hide it, and CopyAccount has
// to do both.
NewGM::ObjectPtr Page(const NewGM& panel) { return Part(panel.Object()->Parent(), "PanelScroll"); }
} // namespace

// A key without a text is shown as it is: "0.name" is looked up as "gm.0.name" and, if that is
// empty, comes back as "0.name".
std::string NewGM::GetLang(const std::string& key) {
    const std::string text = Localization::Get("gm." + key);
    return text.empty() ? key : text;
}

void NewGM::Created() {
    if (!DevTools::Admit(*this)) return;
    if (!cmdTmp) Init();
    MakeButtons();
    FileInit();
    if (const auto note = Read(); note && note->Type) History = note;
}

// CmdParams is set up before input, which loads it. Both lists start with the row from the scene,
// since cmdBtns[0] and paramInputs[0] are handed to ShowRows as the templates and must exist
// before its first call.
void NewGM::Init() {
    CmdParams::FileInit();
    cmdTmp = input("Assets/_Game/Setting/GM/GMTable.txt");
    cmdBtns = {Part(Object(), "CmdPanel/CmdList/Mask/CmdBtn")};
    paramInputs = {Part(Object(), "CmdPanel/Params/Param")};
}

void NewGM::MakeButtons() {
    const auto& commands = cmdTmp->cmdTemplate;
    ShowRows(cmdBtns, cmdBtns[0], commands.size());
    for (std::size_t i = 0; i < commands.size(); ++i) {
        SetLabel(cmdBtns[i], "Text", commands[i]->Lan);
        const auto choose = [this, i] { CmdListOnClick(cmdTmp->cmdTemplate[i], static_cast<int>(i)); };
        OnClick(cmdBtns[i]->Get<Button>(), {this, choose});
    }
    OnClick(Part<Button>(Object(), "CmdPanel/PerfromBtn"), {this, &NewGM::doOnClick});

    const ObjectPtr button = Part(Object(), "GMScroll/Mask/Template");
    ShowRows(scrollBtns, button, Categories);
    for (int category = 0; category < Categories; ++category) {
        const ObjectPtr& tab = scrollBtns[static_cast<std::size_t>(category)];
        SetLabel(tab, "Text", GetLang(Text::Format("{0}.name", category)));
        OnClick(tab->Get<Button>(), {this, [this, category] { scrollOnClick(static_cast<CmdType>(category)); }});
    }
    button->SetActive(false);
}

void NewGM::Enabled() {
    // There are no commands if Created stopped because the panel wasn't admitted.
    if (!cmdTmp) return;
    scrollOnClick(History->Type->Type);
    // Must follow scrollOnClick, which clears the chosen command and its parameter rows and would
    // undo the choice.
    if (currentType != CmdType::Common) CmdListOnClick(History->Type, History->ID);
}

void NewGM::scrollOnClick(CmdType category) {
    currentType = category;
    toPrefromCmd = nullptr; // "Run" must not run what is no longer shown
    SaveType(History);
    MarkOnly(scrollBtns, static_cast<std::size_t>(category));
    if (category == CmdType::Common) {
        commonOnClick();
        return;
    }

    Page(*this)->SetActive(false);
    for (const char* part : {"CmdPanel/CmdList", "CmdPanel/Params", "CmdPanel/PerfromBtn"})
        Part(Object(), part)->SetActive(true);
    Part(Object(), "CmdPanel/Tip")->SetActive(false);
    if (!cmdTmp) return;

    for (std::size_t i = 0; i < std::min(cmdBtns.size(), cmdTmp->cmdTemplate.size()); ++i)
        cmdBtns[i]->SetActive(cmdTmp->cmdTemplate[i]->Type == category);
    ShowRows(paramInputs, paramInputs[0], 0);
    MarkOnly(cmdBtns, cmdBtns.size());
}

void NewGM::CmdListOnClick(CmdPtr command, int index) {
    const ObjectPtr tip = Part(Object(), "CmdPanel/Tip");
    tip->SetActive(command != nullptr);
    if (!command || !cmdTmp) return;

    tip->Get<UiText>()->SetText(GetLang(command->Desc));
    History = std::make_shared<HistoryNote>(HistoryNote{command, index});
    SaveType(History);
    MarkOnly(cmdBtns, static_cast<std::size_t>(index));
    cmdIndex = index;
    toPrefromCmd = command;

    ShowRows(paramInputs, paramInputs[0], command->Params.size());
    Part(Object(), "CmdPanel/Params")->SetActive(!command->Params.empty());
    // The line has the form that Perform saves: for two parameters "null|5|10" splits into three
    // parts, and part i + 1 belongs to parameter i. A line with too few parts is ignored, which
    // also keeps last[i + 1] within range.
    const auto last = Text::Split(GetSaveCmd(Text::Format("{0}-{1}", static_cast<int>(command->Type), index)), "|");
    if (last.size() > command->Params.size())
        for (std::size_t i = 0; i < command->Params.size(); ++i) command->Params[i].Value = last[i + 1];

    // Values from CmdParams win over those just set; the command's own are shown only where
    // nothing is remembered. Perform falls back in the same order, so both must agree.
    const CmdParams::Values* remembered = CmdParams::Data->Table.Find(command->Desc);
    for (std::size_t i = 0; i < command->Params.size(); ++i) {
        const bool isRemembered = remembered && i < remembered->size();
        ShowParameter(paramInputs[i], command->Params[i],
                      isRemembered ? (*remembered)[i].value : command->Params[i].Value);
    }
}

void NewGM::ShowParameter(const ObjectPtr& row, const ParamsNode& parameter, const std::string& value) {
    const auto field = Part<InputField>(row, "ParamValue");
    field->SetText(value);
    SetLabel(row, "ParamName", GetLang(parameter.Desc));

    // The choices and the field are copied into the action, because the objects passed by
    // reference may be gone or changed when the click comes.
    const auto choose = [this, choices = parameter.Family, field] {
        Part<PopWindow>(Object(), "Pop")->ParamsOnClick(choices, field);
    };
    // A parameter without choices gets an empty action, which also removes the chooser that an
    // earlier command may have left on this row.
    OnClick(Part<Button>(row, "ParamName"),
            parameter.Family.empty() ? Callback<void()>() : Callback<void()>(this, choose));
}

// A command that can't be filled is logged, and leaves the panel open.
void NewGM::doOnClick() {
    if (!toPrefromCmd) {
        const ObjectPtr tip = Part(Object(), "CmdPanel/Tip"); // the panel would hide a message
        tip->SetActive(true);
        tip->Get<UiText>()->SetText(GetLang("choose"));
        return;
    }
    std::vector<std::string> typed;
    // Field i belongs to parameter i, and Perform pairs them by place. An untouched field is read
    // too, so the value it shows counts as typed and is remembered, unless it is empty or "null".
    for (std::size_t i = 0; i < toPrefromCmd->Params.size(); ++i)
        typed.push_back(Part<InputField>(paramInputs[i], "ParamValue")->Text());

    const bool isDone = Perform(toPrefromCmd, cmdIndex, typed);
    Object()->SetActive(false);
    MessageBox::Simple(isDone ? "Success!" : "Error!");
}

// The server's time and the account

void NewGM::commonOnClick() {
    const ObjectPtr page = Page(*this);
    page->SetActive(true);
    Part(page, "Time")->SetActive(true);
    for (const char* part : {"CmdPanel/CmdList", "CmdPanel/Params", "CmdPanel/PerfromBtn"})
        Part(Object(), part)->SetActive(false);
    RebuildLayout::Begin(page);

    SetLabel(page, "Time", Time());
    SetLabel(page, "Account/BtnCopy/Text", "Account: " + (Player::me ? Player::me->account : ""));
    OnClick(Part<Button>(page, "Account/BtnCopy"), {this, &NewGM::CopyAccount});
}

void NewGM::CopyAccount() {
    Utils::CopyTxt(Player::me ? Player::me->account : "");
    MessageBox::Simple("copy success.");
    Object()->SetActive(false);
    Page(*this)->SetActive(false);
}

int NewGM::Zone() { return ServerStatus::Zone(); }

std::string NewGM::Time() {
    // The zone is added in seconds, 8 hours as 28800, so that the date reads as the server's local
    // time.
    const Date local = Date::FromUnix(ServerStatus::TimestampDouble() + Zone() * SecondsPerHour);
    // With a start time of 0 the zone and the time are shown as dashes; the last line, the
    // language type, is filled either way.
    const bool isKnown = ServerStatus::StartTime() != 0;
    const std::string unknown = "-------";
    return Text::Format("{0}: {1}\n{2}: {3}\n{4}: {5}", GetLang("服务器时区"),
                        isKnown ? std::to_string(Zone()) : unknown, GetLang("服务器时间"),
                        isKnown ? Text::FormatDate(local) : unknown, GetLang("服务器地区"),
                        static_cast<LangType>(GM::ServerLangType));
}

// The chooser

void PopWindow::ParamsOnClick(const Choices& choices, const NewGM::InputPtr& field) {
    if (choices.empty()) return;
    Object()->SetActive(true);
    // CmdBtnOnClick takes the value from Param by index, so this must be set before the loop
    // below, which may call it.
    Param = choices;
    if (CmdBtns.empty()) CmdBtns = {Part(Object(), "ScrollRect/Mask/CmdBtn")};
    ShowRows(CmdBtns, CmdBtns[0], choices.size());

    // OK does nothing until a choice is marked. The old action must go, as it would write to the
    // field of the previous opening.
    OnClick(Part<Button>(Object(), "BtnOK"), {});
    OnClick(Part<Button>(Object(), "Bg"), {this, &PopWindow::BgOnClick});
    MarkOnly(CmdBtns, CmdBtns.size());
    for (std::size_t i = 0; i < choices.size(); ++i) {
        SetLabel(CmdBtns[i], "Text", NewGM::GetLang(choices[i].Desc));
        const int choice = static_cast<int>(i);
        OnClick(CmdBtns[i]->Get<Button>(), {this, [this, choice, field] { CmdBtnOnClick(choice, field); }});
        // Marks the choice that the field already holds. If several have the same value the last
        // one wins, since each call replaces the mark and the action of OK.
        if (choices[i].Value == field->Text()) CmdBtnOnClick(choice, field);
    }
}

void PopWindow::CmdBtnOnClick(int choice, const NewGM::InputPtr& field) {
    MarkOnly(CmdBtns, static_cast<std::size_t>(choice));
    // A choice only prepares OK; the field keeps its text until OK is clicked.
    const auto apply = [this, value = Param.at(choice).Value, field] { OkOnClick(value, field); };
    OnClick(Part<Button>(Object(), "BtnOK"), {this, apply});
}

void PopWindow::OkOnClick(const std::string& value, const NewGM::InputPtr& field) {
    if (field) field->SetText(value);
    BgOnClick();
}

// Closes without touching the field, so a click on the background cancels the choice.
void PopWindow::BgOnClick() { Object()->SetActive(false); }
} // namespace Game
