#pragma once
#include "engine/routine/Callback.h"
#include "engine/scene/Component.h"
#include <string>

namespace Game {
// The message layer, through which every subject and the scripts report to the player: toasts, dialogs, the input box,
// the banner and the reconnect box.
//
//     MessageBox::Simple("Not enough coins");
//     MessageBox::Dialog("Leave?", "The fight is lost.", "Stay", [] {}, "Leave", &GiveUp);
//
// Its object is made from "UI/UI_MessageBox.prefab" at the first use, and again after it has been destroyed. A button
// without an action is hidden. On the room server nothing is created and every call returns at once.
class MessageBox : public Engine::Component {
  public:
    using Action = Engine::Callback<void()>;
    using Text = const std::string&;

    static inline Engine::Ref<MessageBox> ins;
    // Only scripts read and write these two.
    static inline std::string PreMessage;
    static inline float PreTime = 0;

    static void Initialize();

    // Toasts. The same text twice within a second counts once.
    static void Simple(Text message);
    static void FightMsg(Text message);

    // Dialogs. There is one at a time: a new one replaces it, and no action of the old one runs. A button hides the
    // dialog and then runs its action, so a second question belongs into the first one's action.
    static void Dialog(Text title, Text content);
    static void Dialog(Text title, Text content, Text ok, const Action& onOk);
    static void Dialog(Text title, Text content, Text option1, const Action& onClick1, Text option2,
                       const Action& onClick2);
    static void DialogWithItem(Text title, Text content, Text option1, const Action& onClick1, Text option2,
                               const Action& onClick2, Text itemIcon, Text itemBG, Text countText);
    static void DialogWithIcon(Text title, Text content, Text option1, const Action& onClick1, Text option2,
                               const Action& onClick2, Text itemIcon, Text itemBG, Text countText, Text content2);
    static void DialogWithToggleTip(Text title, Text content, Text option1, const Action& onClick1, Text option2,
                                    const Action& onClick2, Text toggleTip,
                                    const Engine::Callback<void(bool)>& onClickToggle);
    static void DialogWithSimpleTip(Text title, Text content, Text tip, Text ok, const Action& onOk);
    static void DialogWithCash(Text title, Text contentUp, Text contentDown, Text option1, const Action& onClick1,
                               Text option2, const Action& onClick2, Text CashNumber);
    // With a single price button; a tap beside the box closes it.
    static void DialogWithCash(Text title, Text contentUp, Text contentDown, Text option1, const Action& onClick1,
                               Text CashIconPath, Text CashNumber);
    static void DialogGacha(Text title, Text msg1, Text msg2, Text iconPath, Text option1, const Action& onClick1,
                            Text option2, const Action& onClick2);
    static void PayDiamond(Text title, Text option1, const Action& onClick1, Text option2, const Action& onClick2);
    static void LackDialog(Text title, int cost1, int cost2, Text icon1, Text icon2, Text option1,
                           const Action& onClick1, Text option2, const Action& onClick2, Text costDesc);
    // Shows how a price splits into free and paid diamonds, or that the player has too few.
    static void FreeDiamond(Text title, int needFreeDiamond, Text option1, const Action& onClick1, Text option2,
                            const Action& onClick2);
    // Hides the dialog and the reconnect box, and forgets the dialog's actions.
    static void ClearDialog();
    static void HideDialog();
    static bool IsDialogShow();

    static void Input(Text title, Text hint, const Engine::Callback<void(std::string)>& onSure);
    static bool IsInputShow();
    static void ClearInput();

    static void Achieve(Text message);
    // Scrolls a text across the banner `times` times, `delay` seconds apart. Higher weights go first.
    static void Broadcast(Text message, int weight = 1, int times = 1, float delay = 0);

    // The box that offers to connect again. Showing it also reports the disconnection.
    static void ShowOrHideReconnect(bool isShow);
    static bool IsReconnectShow();
    // Whether the player has asked for the reconnection under way.
    static bool IsReconnBox();
    static void SetIsReconnBox(bool value);

    // Club dialogs. The first action cancels; the second gets the option (1 or 2), or "apply level|auto level".
    static void ClubChange(Text TglLabel1, Text TglLabel2, Text option1, const Action& onClick1, Text option2,
                           const Engine::Callback<void(int)>& onClick2);
    static void ClubPosChange(int InitTgleIndex, Text TglLabel1, Text TglLabel2, Text option1, const Action& onClick1,
                              Text option2, const Engine::Callback<void(int)>& onClick2);
    static void ClubJoin(Text inputStr1, Text inputStr2, Text option1, const Action& onClick1, Text option2,
                         const Engine::Callback<void(std::string)>& onClick2);

    // Who draws the layer: another camera, the interface camera again, or the overlay above all cameras.
    static void ChangeCamera(const Engine::Ref<Engine::Camera>& camera, int layer);
    static void ResetCamera();
    static void SetIsOverlay(bool value);

    void Frame() override;

    DESCRIBE_CLASS(MessageBox, (Engine::Component)); // in the source

  private:
    float lastTickSimple = 0; // real time
};

// The reconnect box. The network layer decides when it shows.
class MessageBoxCommunication : public Engine::Component {
  public:
    static inline Engine::Ref<MessageBoxCommunication> ins;
    bool isReconnBox = false;

    static void Initialize();
    static void ShowOrHideReconnect(bool isShow);
    // Shows the box unless it was closed only a few seconds ago.
    static void ShowReconnectSafe();
    static bool IsReconnectShow();

    void Created() override;
    void Disabled() override;

  private:
    float lastCloseTime = 0; // game time

    DESCRIBE(MessageBoxCommunication, (Engine::Component))
};
} // namespace Game
