/*
 * Supplies linkable bodies for two types, MessageBox and MessageBoxCommunication, and names both
 * to REGISTER. The many dialog entry points differ in their parameter lists, but their bodies
 * follow one pattern: the method name goes to NOT_BUILT and neither text nor callbacks are kept.
 * The state queries go on to return false. No body calls another, so the two types do not interact
 * here, even where their method names match.
 */
#include "config/records/Levels.h"
#include "engine/NotBuilt.h"
#include "engine/animation/Animator.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/tween/TweenAnimation.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Image.h"
#include "engine/ui/RecyclingList.h"
#include "ui/dialogs/MessageBox.h"

REGISTER(Game::MessageBox)
REGISTER(Game::MessageBoxCommunication)

auto Game::MessageBox::Initialize() -> void { NOT_BUILT("Initialize"); }

auto Game::MessageBox::Simple(const std::string&) -> void { NOT_BUILT("Simple"); }

auto Game::MessageBox::FightMsg(const std::string&) -> void { NOT_BUILT("FightMsg"); }

// Dialog has three overloads, taking two, four and six parameters. They give NOT_BUILT the same
// text, so it does not show which one was reached.
auto Game::MessageBox::Dialog(const std::string&, const std::string&) -> void { NOT_BUILT("Dialog"); }

// Text and callback are both const references, so temporaries passed in last only until the end of
// the calling expression. A body that kept either one for later would have to copy it.
auto Game::MessageBox::Dialog(const std::string&, const std::string&, const std::string&,
                              const Engine::Callback<void()>&) -> void {
    NOT_BUILT("Dialog");
}

// The parameters run as three strings, a callback, a string and a callback. The compiler rejects a
// string given in place of a callback only if no conversion exists between them, but it accepts
// two strings in the wrong order.
auto Game::MessageBox::Dialog(const std::string&, const std::string&, const std::string&,
                              const Engine::Callback<void()>&, const std::string&, const Engine::Callback<void()>&)
    -> void {
    NOT_BUILT("Dialog");
}

// Nine parameters, ending in three strings in a row. Those three share one type, so swapping them
// still compiles; check their order against the declaration at each call.
auto Game::MessageBox::DialogWithItem(const std::string&, const std::string&, const std::string&,
                                      const Engine::Callback<void()>&, const std::string&,
                                      const Engine::Callback<void()>&, const std::string&, const std::string&,
                                      const std::string&) -> void {
    NOT_BUILT("DialogWithItem");
}

// Has the same first nine parameter types as DialogWithItem plus one more string, so moving a call
// between the two means adding or dropping the last argument.
auto Game::MessageBox::DialogWithIcon(const std::string&, const std::string&, const std::string&,
                                      const Engine::Callback<void()>&, const std::string&,
                                      const Engine::Callback<void()>&, const std::string&, const std::string&,
                                      const std::string&, const std::string&) -> void {
    NOT_BUILT("DialogWithIcon");
}

// The two callback types differ: the first two callbacks take nothing, while the last one takes a
// bool.
auto Game::MessageBox::DialogWithToggleTip(const std::string&, const std::string&, const std::string&,
                                           const Engine::Callback<void()>&, const std::string&,
                                           const Engine::Callback<void()>&, const std::string&,
                                           const Engine::Callback<void(bool)>&) -> void {
    NOT_BUILT("DialogWithToggleTip");
}

// Four strings come before the callback here, against three in the four-parameter Dialog, so
// arguments cannot be carried over position by position.
auto Game::MessageBox::DialogWithSimpleTip(const std::string&, const std::string&, const std::string&,
                                           const std::string&, const Engine::Callback<void()>&) -> void {
    NOT_BUILT("DialogWithSimpleTip");
}

// The two DialogWithCash overloads share their first six parameter types and part at the seventh,
// which is a callback here and a string in the other. This one then takes a string as its eighth.
auto Game::MessageBox::DialogWithCash(const std::string&, const std::string&, const std::string&, const std::string&,
                                      const Engine::Callback<void()>&, const std::string&,
                                      const Engine::Callback<void()>&, const std::string&) -> void {
    NOT_BUILT("DialogWithCash");
}

// Seven parameters and a single callback. The text given to NOT_BUILT matches the eight-parameter
// overload.
auto Game::MessageBox::DialogWithCash(const std::string&, const std::string&, const std::string&, const std::string&,
                                      const Engine::Callback<void()>&, const std::string&, const std::string&) -> void {
    NOT_BUILT("DialogWithCash");
}

// Five strings precede the first callback, one more than in DialogWithCash, although both this
// method and the longer DialogWithCash take eight parameters.
auto Game::MessageBox::DialogGacha(const std::string&, const std::string&, const std::string&, const std::string&,
                                   const std::string&, const Engine::Callback<void()>&, const std::string&,
                                   const Engine::Callback<void()>&) -> void {
    NOT_BUILT("DialogGacha");
}

auto Game::MessageBox::PayDiamond(const std::string&, const std::string&, const Engine::Callback<void()>&,
                                  const std::string&, const Engine::Callback<void()>&) -> void {
    NOT_BUILT("PayDiamond");
}

// The second and third parameters are both int, so exchanging them compiles without complaint.
auto Game::MessageBox::LackDialog(const std::string&, int, int, const std::string&, const std::string&,
                                  const std::string&, const Engine::Callback<void()>&, const std::string&,
                                  const Engine::Callback<void()>&, const std::string&) -> void {
    NOT_BUILT("LackDialog");
}

// An int sits between the first two strings, so the argument list is not interchangeable with that
// of PayDiamond.
auto Game::MessageBox::FreeDiamond(const std::string&, int, const std::string&, const Engine::Callback<void()>&,
                                   const std::string&, const Engine::Callback<void()>&) -> void {
    NOT_BUILT("FreeDiamond");
}

auto Game::MessageBox::ClearDialog() -> void { NOT_BUILT("ClearDialog"); }

auto Game::MessageBox::HideDialog() -> void { NOT_BUILT("HideDialog"); }

auto Game::MessageBox::IsDialogShow() -> bool {
    NOT_BUILT("IsDialogShow");
    return {};
}

// The callback receives its string by value, so a handler gets its own copy to keep or change.
auto Game::MessageBox::Input(const std::string&, const std::string&, const Engine::Callback<void(std::string)>&)
    -> void {
    NOT_BUILT("Input");
}

// Returns false, including after a call to Input, because neither body records anything.
auto Game::MessageBox::IsInputShow() -> bool {
    NOT_BUILT("IsInputShow");
    return {};
}

auto Game::MessageBox::ClearInput() -> void { NOT_BUILT("ClearInput"); }

auto Game::MessageBox::Achieve(const std::string&) -> void { NOT_BUILT("Achieve"); }

// Two ints are followed by a float. A float passed in an int position converts by dropping its
// fraction, so 2.5f would arrive as 2.
auto Game::MessageBox::Broadcast(const std::string&, int, int, float) -> void { NOT_BUILT("Broadcast"); }

auto Game::MessageBox::ShowOrHideReconnect(bool) -> void { NOT_BUILT("ShowOrHideReconnect"); }

auto Game::MessageBox::IsReconnectShow() -> bool {
    NOT_BUILT("IsReconnectShow");
    return {};
}

// Reads no member, and SetIsReconnBox writes none, so the result is false even after
// SetIsReconnBox(true).
auto Game::MessageBox::IsReconnBox() -> bool {
    NOT_BUILT("IsReconnBox");
    return {};
}

auto Game::MessageBox::SetIsReconnBox(bool) -> void { NOT_BUILT("SetIsReconnBox"); }

// The final callback takes an int, whereas the one in ClubJoin takes a string; otherwise the two
// parameter lists match.
auto Game::MessageBox::ClubChange(const std::string&, const std::string&, const std::string&,
                                  const Engine::Callback<void()>&, const std::string&,
                                  const Engine::Callback<void(int)>&) -> void {
    NOT_BUILT("ClubChange");
}

// Starts with an int and then repeats the parameter types of ClubChange, so every later argument
// sits one position further on.
auto Game::MessageBox::ClubPosChange(int, const std::string&, const std::string&, const std::string&,
                                     const Engine::Callback<void()>&, const std::string&,
                                     const Engine::Callback<void(int)>&) -> void {
    NOT_BUILT("ClubPosChange");
}

auto Game::MessageBox::ClubJoin(const std::string&, const std::string&, const std::string&,
                                const Engine::Callback<void()>&, const std::string&,
                                const Engine::Callback<void(std::string)>&) -> void {
    NOT_BUILT("ClubJoin");
}

auto Game::MessageBox::ChangeCamera(const Engine::Ref<Engine::Camera>&, int) -> void { NOT_BUILT("ChangeCamera"); }

auto Game::MessageBox::ResetCamera() -> void { NOT_BUILT("ResetCamera"); }

auto Game::MessageBox::SetIsOverlay(bool) -> void { NOT_BUILT("SetIsOverlay"); }

auto Game::MessageBox::Frame() -> void { NOT_BUILT("Frame"); }

// Initialize, ShowOrHideReconnect and IsReconnectShow also exist on MessageBox and give NOT_BUILT
// the same text, so the bare name does not identify the class.
auto Game::MessageBoxCommunication::Initialize() -> void { NOT_BUILT("Initialize"); }

auto Game::MessageBoxCommunication::ShowOrHideReconnect(bool) -> void { NOT_BUILT("ShowOrHideReconnect"); }

auto Game::MessageBoxCommunication::ShowReconnectSafe() -> void { NOT_BUILT("ShowReconnectSafe"); }

auto Game::MessageBoxCommunication::IsReconnectShow() -> bool {
    NOT_BUILT("IsReconnectShow");
    return {};
}

auto Game::MessageBoxCommunication::Created() -> void { NOT_BUILT("Created"); }

auto Game::MessageBoxCommunication::Disabled() -> void { NOT_BUILT("Disabled"); }
