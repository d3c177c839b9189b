/*
 * Turns the static message calls into work for the panel classes and keeps the one layer object in
 * ins. Most dialog calls open the shared MessageBoxPanelBox and then switch on the blocks their
 * kind needs, several of them through DisplayDialog. Toasts, achievements, the banner, the input
 * box, the reconnect box and the club dialogs are handed on to classes of their own. Initialize
 * makes the layer, and its Frame then drives the banner and the toasts. The dialog, input and
 * reconnect panels are separate from each other, so each has its own question whether it is
 * showing.
 */
#include "game/ui/dialogs/MessageBox.h"
#include "core/Logger.h"
#include "core/Lua.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/assets/Assets.h"
#include "game/maps/Map.h"
#include "game/scripting/LuaUtils.h"
#include "game/ui/CanvasCamera.h"
#include "game/ui/dialogs/MessageBoxClub.h"
#include "game/ui/dialogs/MessageBoxPanelBox.h"
#include "game/ui/dialogs/MessageBoxPanels.h"
#include "game/ui/dialogs/ScreenPointerEffect.h"
#include "game/utils/RunState.h"
#include "game/utils/Utils.h"

using namespace Engine;

namespace Game {
// Overloaded names stay out of the plain member list, because the address of an overloaded
// function is ambiguous until a signature picks one.
template <class Reader>
void MessageBox::DescribeMembers(Reader& d) {
    using Click = const Action&;
    MEMBERS(MessageBox, PreMessage, PreTime, Initialize, Simple, FightMsg, DialogWithItem, DialogWithIcon,
            DialogWithToggleTip, DialogWithSimpleTip, DialogGacha, PayDiamond, LackDialog, FreeDiamond, ClearDialog,
            HideDialog, IsDialogShow, Input, IsInputShow, ClearInput, Achieve, ShowOrHideReconnect, IsReconnectShow,
            ClubChange, ClubPosChange, ClubJoin, ChangeCamera, ResetCamera, SetIsOverlay)
    d.Member("Dialog", Overload<void(Text, Text)>(&MessageBox::Dialog));
    d.Member("Dialog", Overload<void(Text, Text, Text, Click)>(&MessageBox::Dialog));
    d.Member("Dialog", Overload<void(Text, Text, Text, Click, Text, Click)>(&MessageBox::Dialog));
    // Both overloads share one name and differ in their arguments: seven end in the icon and the
    // price, eight carry a second button with its action before the amount.
    d.Member("DialogWithCash", Overload<void(Text, Text, Text, Text, Click, Text, Text)>(&MessageBox::DialogWithCash));
    d.Member("DialogWithCash",
             Overload<void(Text, Text, Text, Text, Click, Text, Click, Text)>(&MessageBox::DialogWithCash));
    // Default arguments are not part of a function's type, so they are given again here and must
    // match those in the header.
    d.Member("Broadcast", &MessageBox::Broadcast, Defaults(1, 1, 0.0f));
    d.Property("IsReconnBox", &MessageBox::IsReconnBox, &MessageBox::SetIsReconnBox);
}

REGISTER(MessageBox)

namespace {
using Option = MessageBoxPanelBox::Option;

// Has to stay above ClubSortingOrder, 9400, or a club dialog would cover a message shown over it.
constexpr int SortingOrder = 9500;
constexpr float ToastGapSeconds = 0.25f;

// Opens a dialog with a main text, lets `addBlocks` complete it, and tells an automated run.
template <class AddBlocks>
void DisplayDialog(const std::string& title, const std::string& content, const Option& first, const Option& second,
                   AddBlocks addBlocks) {
    // Without a panel the extra blocks and the test hook are skipped too, so addBlocks can rely on
    // a box that is open.
    const auto box = MessageBoxPanelBox::Open(title, first, second);
    if (!box) return;
    // Starts with the second text hidden. A caller that has one calls ShowContent again from
    // addBlocks, and the later call wins.
    box->ShowContent(content, "");
    addBlocks(*box);
    // Comes last, so that the script sees the dialog with its blocks in place. Dialogs that open
    // the panel themselves, such as PayDiamond, do not raise it.
    if (RunState::isAutoTest) Lua::Call("AutoTest.OnShowMessageBox", box->Object());
}

// A hidden panel keeps its object, so a set reference alone does not mean that the player sees it.
template <class Panel>
bool IsShown(const Ref<Panel>& panel) {
    return panel && panel->Object()->IsSwitchedOn();
}
} // namespace

// Does nothing once the layer exists, so it can be called before each use. A failed load leaves
// ins empty, and the next call tries again.
void MessageBox::Initialize() {
    if (ins || RunState::IsServer()) return;
    const auto prefab = Assets::Load<SceneObject>("UI/UI_MessageBox.prefab", Cache::Unload::Temp10);
    if (!prefab) return;

    const Ref<SceneObject> box = Scene::Copy(prefab, {.parent = CanvasCamera::Root()});
    box->SetName("UI_MessageBox");
    LuaUtils::UIResNormalization(box);
    Assets::AddObjectRef(prefab, box);
    ins = box->Add<MessageBox>();
    LayerCanvas::SetUp(*box, SortingOrder);
    // Reached only when the layer is made. A layer that is first made during a fight does not
    // start the pointer effect.
    if (!Map::isFight()) ScreenPointerEffect::Initialize();
}

void MessageBox::Frame() {
    if (MessageBoxBroadcast::ins) MessageBoxBroadcast::ins->UpdateDisplay();

    // The banner above moves on each frame, the toasts at most about four times a second. With the
    // last tick at 10.00, a frame at 10.25 still waits and the next one passes. The stamp takes
    // the current time, so a long frame is not followed by a burst of ticks.
    if (Time::Real() - lastTickSimple <= ToastGapSeconds) return;
    lastTickSimple = Time::Real();
    if (MessageBoxSimple::ins) MessageBoxSimple::ins->UpdateMsg();
    if (MessageBoxFight::ins) MessageBoxFight::ins->UpdateMsg();
}

// Messages that nobody answers

void MessageBox::Simple(Text message) { MessageBoxSimple::Simple(message); }

void MessageBox::FightMsg(Text message) { MessageBoxFight::FightMsg(message); }

void MessageBox::Achieve(Text message) { MessageBoxAchieve::Achieve(message); }

void MessageBox::Broadcast(Text message, int weight, int times, float delay) {
    MessageBoxBroadcast::Broadcast(message, weight, times, delay);
}

// Dialogs

void MessageBox::Dialog(Text title, Text content) { Dialog(title, content, "", nullptr); }

// The single button takes the second slot, and the null action hides the first. When onOk is null
// as well, as in the overload with two texts, the dialog has no button.
void MessageBox::Dialog(Text title, Text content, Text ok, const Action& onOk) {
    Dialog(title, content, "", nullptr, ok, onOk);
}

void MessageBox::Dialog(Text title, Text content, Text option1, const Action& onClick1, Text option2,
                        const Action& onClick2) {
    DisplayDialog(title, content, {option1, onClick1}, {option2, onClick2}, [](MessageBoxPanelBox&) {});
}

void MessageBox::DialogWithItem(Text title, Text content, Text option1, const Action& onClick1, Text option2,
                                const Action& onClick2, Text itemIcon, Text itemBG, Text countText) {
    DialogWithIcon(title, content, option1, onClick1, option2, onClick2, itemIcon, itemBG, countText, "");
}

void MessageBox::DialogWithIcon(Text title, Text content, Text option1, const Action& onClick1, Text option2,
                                const Action& onClick2, Text itemIcon, Text itemBG, Text countText, Text content2) {
    // Capturing by reference is fine here, because DisplayDialog calls the lambda before it
    // returns and does not keep it. With an empty itemIcon the cell stays hidden and only the
    // texts remain.
    DisplayDialog(title, content, {option1, onClick1}, {option2, onClick2}, [&](MessageBoxPanelBox& box) {
        box.ShowContent(content, content2);
        box.ShowItem(content, itemIcon, itemBG, countText);
    });
}

// A null onClickToggle leaves the check box out, even when toggleTip has a text. An empty
// toggleTip shows the label from the prefab.
void MessageBox::DialogWithToggleTip(Text title, Text content, Text option1, const Action& onClick1, Text option2,
                                     const Action& onClick2, Text toggleTip,
                                     const Callback<void(bool)>& onClickToggle) {
    DisplayDialog(title, content, {option1, onClick1}, {option2, onClick2},
                  [&](MessageBoxPanelBox& box) { box.ShowToggle(toggleTip, onClickToggle); });
}

void MessageBox::DialogWithSimpleTip(Text title, Text content, Text tip, Text ok, const Action& onOk) {
    // The empty first option has no action, so only the confirming button is visible.
    DisplayDialog(title, content, {}, {ok, onOk}, [&](MessageBoxPanelBox& box) { box.ShowTip(tip); });
}

void MessageBox::DialogWithCash(Text title, Text contentUp, Text contentDown, Text option1, const Action& onClick1,
                                Text option2, const Action& onClick2, Text CashNumber) {
    DisplayDialog(title, contentUp, {option1, onClick1}, {option2, onClick2}, [&](MessageBoxPanelBox& box) {
        box.ShowContent(contentUp, contentDown);
        box.ShowCash(CashNumber);
    });
}

// Both ordinary slots get empty options and stay hidden; the price button is the only one.
void MessageBox::DialogWithCash(Text title, Text contentUp, Text contentDown, Text option1, const Action& onClick1,
                                Text CashIconPath, Text CashNumber) {
    const auto box = MessageBoxPanelBox::Open(title, {}, {});
    if (!box) return;
    box->ShowContent(contentUp, contentDown);
    box->ShowPriceButton({option1, onClick1}, CashIconPath, CashNumber);
}

// The two messages are joined without a separator, so a caller who wants a space or a line break
// has to include it.
void MessageBox::DialogGacha(Text title, Text msg1, Text msg2, Text /*iconPath*/, Text option1, const Action& onClick1,
                             Text option2, const Action& onClick2) {
    if (const auto box = MessageBoxPanelBox::Open(title, {option1, onClick1}, {option2, onClick2}))
        box->ShowGacha(msg1 + msg2);
}

void MessageBox::PayDiamond(Text title, Text option1, const Action& onClick1, Text option2, const Action& onClick2) {
    if (const auto box = MessageBoxPanelBox::Open(title, {option1, onClick1}, {option2, onClick2}))
        box->ShowPayDiamond();
}

// Prints both costs as given, without comparing them with what the player owns; FreeDiamond does
// compare.
void MessageBox::LackDialog(Text title, int cost1, int cost2, Text icon1, Text icon2, Text option1,
                            const Action& onClick1, Text option2, const Action& onClick2, Text costDesc) {
    if (const auto box = MessageBoxPanelBox::Open(title, {option1, onClick1}, {option2, onClick2}))
        box->ShowTwoCosts(cost1, cost2, icon1, icon2, costDesc);
}

void MessageBox::FreeDiamond(Text title, int needFreeDiamond, Text option1, const Action& onClick1, Text option2,
                             const Action& onClick2) {
    if (const auto box = MessageBoxPanelBox::Open(title, {option1, onClick1}, {option2, onClick2}))
        box->ShowFreeDiamond(needFreeDiamond);
}

void MessageBox::ClearDialog() { MessageBoxPanelBox::ClearDialog(); }

void MessageBox::HideDialog() {
    // Also guards the next line, since a dialog that is showing has a valid ins. Only the object
    // is switched off: the texts and actions stay until the next Open or ClearDialog resets them.
    if (!IsDialogShow()) return;
    MessageBoxPanelBox::ins->Object()->SetActive(false);
    Logger::Warn("Force Hide Dialog");
}

bool MessageBox::IsDialogShow() { return IsShown(MessageBoxPanelBox::ins); }

// The input box

void MessageBox::Input(Text title, Text hint, const Callback<void(std::string)>& onSure) {
    MessageBoxInput::Input(title, hint, onSure);
}

bool MessageBox::IsInputShow() { return IsShown(MessageBoxInput::ins); }

void MessageBox::ClearInput() {
    if (MessageBoxInput::ins) MessageBoxInput::ins->Object()->SetActive(false);
}

// The reconnect box

void MessageBox::ShowOrHideReconnect(bool isShow) {
    // The report below does not depend on a box, so without this check a server would still send
    // it.
    if (RunState::IsServer()) return;
    MessageBoxCommunication::ShowOrHideReconnect(isShow);
    if (isShow) Utils::ReportDisconnectData();
}

bool MessageBox::IsReconnectShow() { return MessageBoxCommunication::IsReconnectShow(); }

bool MessageBox::IsReconnBox() { return MessageBoxCommunication::ins && MessageBoxCommunication::ins->isReconnBox; }

// The flag lives in the box. Before there is one, a written value is dropped and IsReconnBox reads
// false.
void MessageBox::SetIsReconnBox(bool value) {
    if (MessageBoxCommunication::ins) MessageBoxCommunication::ins->isReconnBox = value;
}

// The club

void MessageBox::ClubChange(Text TglLabel1, Text TglLabel2, Text option1, const Action& onClick1, Text option2,
                            const Callback<void(int)>& onClick2) {
    MessageBoxClub::ClubChange(TglLabel1, TglLabel2, option1, onClick1, option2, onClick2);
}

void MessageBox::ClubPosChange(int InitTgleIndex, Text TglLabel1, Text TglLabel2, Text option1, const Action& onClick1,
                               Text option2, const Callback<void(int)>& onClick2) {
    MessageBoxClub::ClubPosChange(InitTgleIndex, TglLabel1, TglLabel2, option1, onClick1, option2, onClick2);
}

void MessageBox::ClubJoin(Text inputStr1, Text inputStr2, Text option1, const Action& onClick1, Text option2,
                          const Callback<void(std::string)>& onClick2) {
    MessageBoxClub::ClubJoin(inputStr1, inputStr2, option1, onClick1, option2, onClick2);
}

// Cameras

void MessageBox::ChangeCamera(const Ref<Camera>& camera, int layer) {
    // Makes the layer first, so that a camera chosen before the first message is not lost. The
    // test that follows covers servers and a failed load.
    Initialize();
    if (ins) LayerCanvas::ChangeCamera(*ins->Object(), camera, layer);
}

void MessageBox::ResetCamera() {
    Initialize();
    if (ins) LayerCanvas::ResetCamera(*ins->Object());
}

// Unlike the two camera calls above, this does not make the layer, so it has no effect before
// there is one.
void MessageBox::SetIsOverlay(bool value) {
    if (ins) LayerCanvas::SetIsOverlay(*ins->Object(), value);
}
} // namespace Game
