/*
 * Tests the windows of the user interface by running Lua against two prefabs that have nothing but
 * a canvas. The script of UI_Front and two listeners write down their calls, and TakeNotes returns
 * these notes and empties the list, so that each check sees what has come since the last.
 */
#include "testing/GameTest.h"

namespace {
struct Windows : Testing::GameTest {
    void SetUp() override {
        for (const std::string name : {"UI_Front", "UI_Behind"})
            AddFile("Resources/Prefabs/UI/" + name + ".prefab", R"({"components": [{"type": "Canvas"}]})");
        StartServices();
        // Later calls of RunLua and Eval need notes and TakeNotes, so these are global. Note can
        // be local, as the functions that use it hold on to it.
        RunLua(R"(
            notes = {}
            local function Note(...) table.insert(notes, table.concat({...}, ' ')) end
            UI.scripts.UI_Front = {
                OnOpen = function(window, ...) Note('OnOpen', window.name, ...) end,
                OnClose = function(_, result) Note('OnClose', result) end,
                OnBack = function(name) UI.Close(name, 'back') end,
                Add = function(a, b) return a + b end}
            UI.scripts.UI_Behind = {OnBack = UI.Close}
            UI.WhenOpened(function(name) Note('opened', name) end)
            UI.WhenClosed(function(name, result) Note('closed', name, result) end)
            function TakeNotes() local all = table.concat(notes, ', ')  notes = {}  return all end)");
    }
};

TEST_F(Windows, HandArgumentsAndResultsOnAndTellOfOpeningAndClosing) {
    RunLua("UI.Open('UI_Front', 5, 'a')  UI.Open('UI_Front', 6)");
    // Opening an open window runs OnOpen again with the new arguments, but the listener isn't told
    // a second time.
    EXPECT_EQ(Eval("TakeNotes()"), "OnOpen UI_Front 5 a, opened UI_Front, OnOpen UI_Front 6");
    EXPECT_EQ(Eval<int>("UI.Call('UI_Front', 'Add', 2, 3)"), 5);
    EXPECT_TRUE(Eval<bool>("UI.IsOpen('UI_Front') and UI.Call('UI_Front', 'Missing') == nil"));

    RunLua("UI.Close('UI_Front', 'sold')  UI.Close('UI_Front')");
    // The second Close finds the window closed and leaves no note.
    EXPECT_EQ(Eval("TakeNotes()"), "OnClose sold, closed UI_Front sold");
    EXPECT_TRUE(Eval<bool>("not UI.IsOpen('UI_Front') and UI.Call('UI_Front', 'Add', 2, 3) == nil"));
}

TEST_F(Windows, GoBackFromTheFront) {
    // The last call brings UI_Front before UI_Behind again, so Back closes it first.
    RunLua("UI.Open('UI_Front')  UI.Open('UI_Behind')  UI.Open('UI_Front')");
    RunLua("UI.Back()");
    EXPECT_TRUE(Eval<bool>("not UI.IsOpen('UI_Front') and UI.IsOpen('UI_Behind')"));
    RunLua("UI.Back()");
    // Back is asked only once UI_Behind is closed, and with no window left it must not return
    // true.
    EXPECT_FALSE(Eval<bool>("UI.IsOpen('UI_Behind') or UI.Back()"));
}

TEST_F(Windows, TheFrontOneIsTheOneDrawnInFront) {
    // The higher sorting order outweighs being opened later.
    RunLua("UI.Open('UI_Front'):Get('Engine.Canvas').sortingOrder = 1  UI.Open('UI_Behind')");
    EXPECT_EQ(Eval("UI.Front()"), "UI_Front");
    RunLua("UI.GetWindowGameObject('UI_Front'):SetActive(false)");
    EXPECT_EQ(Eval("UI.Front()"), "UI_Behind");
    RunLua("UI.Close('UI_Behind')");
    EXPECT_EQ(Eval("UI.Front()"), "UI_Front") << "a hidden window is better than none";
}
} // namespace
