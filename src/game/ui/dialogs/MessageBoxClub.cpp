/*
 * Fills in and shows the club dialogs, three panels below one object that is copied from a prefab
 * at the first use. A call fetches its panel through Panel, then gives the cancel and confirm
 * buttons their captions and actions through Wire, which also makes the panel visible. A click
 * hides the panel before it runs the action. Toggles and input fields are read at the click, not
 * when the dialog opens, so the answer holds what the player entered last.
 */
#include "game/ui/dialogs/MessageBoxClub.h"
#include "engine/reflect/Register.h"
#include "engine/ui/Controls.h"
#include "engine/ui/InputField.h"
#include "engine/ui/UiText.h"
#include "game/scripting/LuaUtils.h"
#include "game/ui/CanvasCamera.h"
#include "game/ui/dialogs/MessageBoxPanels.h"
#include "game/ui/widgets/Panels.h"
#include "game/utils/RunState.h"

REGISTER(Game::MessageBoxClub)

using namespace Engine;

namespace Game {
namespace {
using Panels::ObjectPtr;
using Panels::Part;
using Action = MessageBox::Action;

constexpr int ClubSortingOrder = 9400;
// These paths start at a panel, not at the box. All three panels need both buttons; only the two
// choice panels need the toggles.
constexpr std::string_view CancelButton = "ImgBG/PnlOptions/BtnCancel";
constexpr std::string_view SureButton = "ImgBG/PnlOptions/BtnSure";
constexpr std::string_view FirstOption = "ImgBG/Member/Toggle1";
constexpr std::string_view SecondOption = "ImgBG/Member/Toggle2";

// A button with an action shows its dialog; one without is hidden.
void Wire(const ObjectPtr& panel, std::string_view path, const std::string& caption, const Action& action) {
    const Ref<Button> button = Part<Button>(panel, path);
    Part<UiText>(button->Object(), "Text")->SetText(caption);
    button->Object()->SetActive(static_cast<bool>(action));
    // Panels are used again, so without this the handler of an earlier showing would run as well.
    button->OnClick().Clear();
    if (!action) return;

    // The lambda holds copies, because the caller's references may be gone by the time of the
    // click. Hiding comes first, so that an action which opens the same panel again does not have
    // it closed afterwards.
    button->OnClick().Add([panel, action] {
        panel->SetActive(false);
        action();
    });
    // Reached only with an action. If both buttons come without one, the panel is not switched on.
    panel->SetActive(true);
}

void ShowOption(const ObjectPtr& option, const std::string& label) {
    option->SetActive(!label.empty());
    Part<UiText>(option, "Label")->SetText(label);
}

void ShowChoice(const ObjectPtr& panel, const std::string& label1, const std::string& label2,
                const std::string& confirm, const Callback<void(int)>& onConfirm) {
    ShowOption(Part(panel, FirstOption), label1);
    ShowOption(Part(panel, SecondOption), label2);
    // Answers 1 when the first toggle is on and 2 in every other case, even when neither is
    // ticked.
    const Action answer = [first = Part<Toggle>(panel, FirstOption), onConfirm] { onConfirm(first->IsOn() ? 1 : 2); };
    // A wrapped lambda counts as an action even around a null callback, so null is passed on
    // explicitly to keep the button hidden.
    Wire(panel, SureButton, confirm, onConfirm ? answer : nullptr);
}
} // namespace

void MessageBoxClub::Initialize() {
    if (ins || RunState::IsServer()) return;
    const ObjectPtr box = Panels::Instantiate("UI/UI_ClubBox.prefab", CanvasCamera::Root());
    if (!box) return;

    box->SetName("UI_ClubBox");
    box->SetActive(true);
    ins = box->Add<MessageBoxClub>();
    LuaUtils::UIResNormalization(box);
    LayerCanvas::SetUp(*box, ClubSortingOrder);
}

// Switches the panels off whatever their state in the prefab, so that only a requested one shows.
void MessageBoxClub::Created() {
    for (const char* name : {"PanelClubJoin", "PanelClubChange", "PanelClubPosChange"})
        Part(Object(), name)->SetActive(false);
}

ObjectPtr MessageBoxClub::Panel(std::string_view name) {
    // Saves the dialog calls from having to initialize the box themselves.
    Initialize();
    return ins ? Part(ins->Object(), name) : nullptr;
}

void MessageBoxClub::ClubChange(Text TglLabel1, Text TglLabel2, Text option1, const Action& onClick1, Text option2,
                                const Callback<void(int)>& onClick2) {
    const ObjectPtr panel = Panel("PanelClubChange");
    if (!panel) return;
    Wire(panel, CancelButton, option1, onClick1);
    ShowChoice(panel, TglLabel1, TglLabel2, option2, onClick2);
}

void MessageBoxClub::ClubPosChange(int InitTgleIndex, Text TglLabel1, Text TglLabel2, Text option1,
                                   const Action& onClick1, Text option2, const Callback<void(int)>& onClick2) {
    const ObjectPtr panel = Panel("PanelClubPosChange");
    if (!panel) return;
    Wire(panel, CancelButton, option1, onClick1);
    ShowChoice(panel, TglLabel1, TglLabel2, option2, onClick2);

    // A group keeps its last tick, so the wanted one is set first.
    const bool isFirst = InitTgleIndex == 1;
    // Setting the ticks after the buttons are wired is fine, since the answer reads them only at
    // the click.
    Part<Toggle>(panel, isFirst ? FirstOption : SecondOption)->SetIsOn(true);
    Part<Toggle>(panel, isFirst ? SecondOption : FirstOption)->SetIsOn(false);
}

void MessageBoxClub::ClubJoin(Text inputStr1, Text inputStr2, Text option1, const Action& onClick1, Text option2,
                              const Callback<void(std::string)>& onClick2) {
    const ObjectPtr panel = Panel("PanelClubJoin");
    if (!panel) return;

    const auto applyLevel = Part<InputField>(panel, "ImgBG/Input/ApplyLV/Input");
    const auto autoLevel = Part<InputField>(panel, "ImgBG/Input/AutoLV/Input");
    applyLevel->SetText(inputStr1);
    autoLevel->SetText(inputStr2);

    // Copies the callback too, although the parameter is a reference. Fields holding 3 and 10 give
    // "3|10", and two empty ones give "|"; the text is not checked here.
    const Action answer = [=] { onClick2(applyLevel->Text() + "|" + autoLevel->Text()); };
    Wire(panel, CancelButton, option1, onClick1);
    Wire(panel, SureButton, option2, onClick2 ? answer : nullptr);
}

void MessageBoxClub::ChangeCamera(const Ref<Camera>& camera, int layer) {
    if (ins) LayerCanvas::ChangeCamera(*ins->Object(), camera, layer);
}

void MessageBoxClub::ResetCamera() {
    if (ins) LayerCanvas::ResetCamera(*ins->Object());
}

void MessageBoxClub::SetIsOverlay(bool value) {
    if (ins) LayerCanvas::SetIsOverlay(*ins->Object(), value);
}
} // namespace Game
