/*
 * Steers the course of a comic. Most commands run in their turn and tell the Cartoon to jump to a
 * section or to wait for events, a touch or a choice; the waiting itself is done there, not here.
 * Two act earlier, when the script is read: call is replaced by the lines of a function, and group
 * is checked for its name. Some waits and the update reach out to Lua.
 */
#include "core/Logger.h"
#include "core/Lua.h"
#include "engine/Error.h"
#include "engine/text/Text.h"
#include "features/live2d/Live2DInterface.h"
#include "features/story/CartoonMgr.h"
#include "features/story/animation/CartoonAnimation.h"
#include "features/story/script/Cartoon.h"
#include "features/story/script/CartoonFunc.h"
#include "features/story/stage/CartoonObjects.h"
#include "game/assets/AssetCache.h"
#include "game/config/settings/Localization.h"
#include "game/scripting/LuaUtils.h"
#include "game/utils/Utils.h"

// What steers a comic: waits, jumps, choices and functions.
namespace Game::Cartoon {
namespace {
constexpr int LobbyMap = 2;

// "call name (a, b)"
std::vector<GeneratedLine> ExpandCall(const Command& command, Cartoon&) {
    // The first word is the function's name and the rest are its arguments; with no words at all
    // the call expands to nothing.
    if (command.words.empty()) return {};
    Words arguments(command.words.begin() + 1, command.words.end());
    for (std::string& word : arguments) {
        // The words "(a," and "b)" become "a" and "b". A word that is just a bracket becomes an
        // empty argument, which still counts and shifts those after it.
        std::erase_if(word, [](char letter) { return letter == '(' || letter == ')' || letter == ','; });
        word = Engine::Text::Trim(word);
    }
    return CartoonFunc::GetFuncLines(command.words[0], arguments);
}

void NeedName(Command& command, Cartoon&) {
    // Thrown while reading, so a nameless group is noticed before its turn comes.
    if (command.name.empty()) throw Engine::Error("the group has no name");
}

void Group(Execution& run) {
    run.cartoon.AddGroupObject(run.command.name, run.command.words);
    // A group has no single object to hand over, hence null.
    run.ApplyProperties(nullptr);
}

// "if condition 4:3 goto section SECTION"
void IfCondition(Execution& run) {
    const EScreenType screen = Utils::GetScreenRateType();
    const std::string wanted = run.Text(0);
    // Knows two conditions, "4:3" and "2:1". With any other word, or on another screen, there is
    // no jump and the script goes on with its next line. Word 0 is the condition, 1 and 2 are
    // "goto" and "section", and 3 is the target.
    if ((wanted == "4:3" && screen == EScreenType::Type4_3) || (wanted == "2:1" && screen == EScreenType::Type2_1))
        run.cartoon.GotoSection(run.Text(3));
}

// The words of the key, "goto" and "section" come before that of the target.
void IfChoice(Execution& run) { CartoonObjects::ShowChoice(Localization::Get(run.Text(0, "")), run.Text(3, "")); }

void WaitSecond(Execution& run) {
    // The command needs a name before it can wait for itself, so one is made first. The id and the
    // wait follow, and the timer comes last: even one of length 0 then finds the wait in place.
    run.GenerateName();
    const int id = run.NewId();
    run.cartoon.WaitEvent({run.command.name});
    const float seconds = run.Float(0);
    // In speed mode the wait shrinks by the same factor: 4 seconds with a value of 2 become 2.
    CartoonAnimation::PlaySecond(id, CartoonMgr::SpeedMode() ? seconds / CartoonMgr::SpeedModeValue : seconds);
}

void WaitInput(Execution& run) {
    // Speed mode runs on without waiting for a touch.
    if (!CartoonMgr::SpeedMode() && run.cartoon.Current()) run.cartoon.Current()->WaitTouch();
}

void WaitEvents(Execution& run) { run.cartoon.SetWaitEevent(run.command.words); }

void WaitUiCloseGotoSection(Execution& run) {
    if (CartoonMgr::Ins) CartoonMgr::Ins->bGotoSectionWhenCloseUi = true;
    WaitEvents(run);
}

void WaitUpdateEnd(Execution& run) {
    // When either answer is no, nothing is waited for and the script goes on. Lua is asked first,
    // and the second question is put only if the first is answered with yes.
    if (Game::Lua::Call<bool>("Game.LuaUtils.IsEntryMgrValid") && LuaUtils::IsPackFirstLevel()) WaitEvents(run);
}

void DoUpdate(Execution&) {
    // A pack at its first level goes on to the update check; otherwise the lobby is loaded.
    if (LuaUtils::IsPackFirstLevel())
        Game::Lua::Call("Game.LuaUtils.GotoCheckUpdateNode");
    else
        Game::Lua::Call("Map.LoadById", LobbyMap);
}

// The waits marked as not skippable hang on something outside the script's own animations, such as
// a choice, a girl, a window or an update. A new wait of that sort needs the mark too.
constexpr CommandKind flowCommands[] = {
    {.name = "call", .arguments = "+", .expand = &ExpandCall},
    {"gotosection", "n", [](Execution& run) { run.cartoon.GotoSection(run.Text(0)); }},
    {.name = "group", .arguments = "*o", .run = &Group, .whenRead = &NeedName},
    {"ifchoice", "+tssn", &IfChoice},
    {"ifcondition", "+sssn", &IfCondition},
    {"hidechoice", "", [](Execution&) { CartoonObjects::HideChoice(); }},
    {"waitinput", "", &WaitInput},
    {.name = "waitplay",
     .arguments = "*o",
     .run = [](Execution& run) { run.cartoon.WaitEvent(run.command.words); },
     .mayLackItsName = true},
    {"waitsecond", "f", &WaitSecond},
    {"waitchoice", "", [](Execution& run) { run.cartoon.SetWaitChoice(true); }, /*isSkippable=*/false},
    {"waitlive2d", "*", &WaitEvents, /*isSkippable=*/false},
    {"waituiclose", "*", &WaitEvents, /*isSkippable=*/false},
    {"waituiclosegotosection", "*", &WaitUiCloseGotoSection, /*isSkippable=*/false},
    {"waitupdateend", "*", &WaitUpdateEnd, /*isSkippable=*/false},
    {"doupdate", "", &DoUpdate, /*isSkippable=*/false},
    {"dodestroyassetcache", "", [](Execution&) { AssetCache::Destroy(); }},
    {"print", "s", [](Execution& run) { Logger::Info("print: {0}", run.Text(0)); }},
};
} // namespace

std::span<const CommandKind> FlowCommands() { return flowCommands; }
} // namespace Game::Cartoon
