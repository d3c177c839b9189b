/*
 * Tries the layout rules one by one on a small window built from JSON text. A test hands the
 * button's text and further objects to FaultsOfShopWith, which puts the objects after the button,
 * and so in front of it, steps the scene and returns the faults found.
 */
#include "app/sample/LayoutCheck.h"
#include "engine/scene/Scene.h"
#include "engine/scene/TreeFile.h"
#include "testing/Step.h"
#include <gmock/gmock.h>

namespace {
using namespace Engine;

// A shop with a button 200 wide in the middle of the screen, on which "Buy" stands.
std::vector<std::string> FaultsOfShopWith(const std::string& textOfButton, const std::string& inFront) {
    const std::string shop =
        R"({"name": "Shop", "components": [{"type": "Canvas"}, {"type": "CanvasScaler", "match": 1}], "children": [
        {"name": "Buy", "components": [{"type": "UiRect", "size": [200, 60]}, {"type": "Image"}, {"type": "Button"}], "children": [
            {"name": "Text", "components": [
                {"type": "UiRect", "size": [200, 60]},
                {"type": "UiText", "fontSize": 30, "alignment": "Center", "breaksLines": false, "text": ")" +
        textOfButton + R"("}]}]})" + inFront + "]}";
    // The expected lines begin with the name of the root, so the copy is given the plain one.
    Scene::Copy(TreeFile::ReadPrefab(shop, "shop.prefab", {}))->SetName("Shop");
    Testing::StepFrames();
    return Sample::FindLayoutFaults();
}

// A picture with a name, a place and a size.
std::string Picture(const std::string& name, const std::string& place, const std::string& size,
                    const std::string& more = "") {
    return R"(, {"name": ")" + name + R"(", "components": [{"type": "UiRect", "anchoredPosition": )" + place +
           R"(, "size": )" + size + R"(}, {"type": "Image", "color": [0, 0, 0, 0.5]})" + more + "]}";
}

using testing::ElementsAre, testing::IsEmpty, testing::StartsWith;

TEST(LayoutCheckTest, FindsNothingInATidyWindow) {
    // The button reaches from -100 to 100 and the picture from 150 to 350, so they don't overlap.
    EXPECT_THAT(FaultsOfShopWith("Buy", Picture("Beside", "[250, 0]", "[200, 60]")), IsEmpty());
}

TEST(LayoutCheckTest, FindsATextThatIsTooWide) {
    EXPECT_THAT(FaultsOfShopWith("Buy all of them at once", ""),
                ElementsAre(StartsWith("Shop/Buy/Text is too large for Shop/Buy by ")));
}

TEST(LayoutCheckTest, ATextMayLieOverTheEndOfABar) {
    // The text spans 210 to 290 and the bar's end 248.5 to 251.5. They do cross, yet no fault may
    // come of it.
    const std::string count = R"(, {"name": "Hp", "components": [{"type": "UiRect", "anchoredPosition": [250, 0]}],
        "children": [
        {"name": "Fill", "components": [{"type": "UiRect", "size": [20, 40]}, {"type": "Image", "kind": "Filled"}]},
        {"name": "End", "components": [{"type": "UiRect", "size": [3, 40]}, {"type": "Image"}]},
        {"name": "Text", "components": [{"type": "UiRect", "size": [80, 40]},
            {"type": "UiText", "fontSize": 20, "alignment": "Center", "text": "57200"}]}]})";
    EXPECT_THAT(FaultsOfShopWith("Buy", count), IsEmpty());
}

TEST(LayoutCheckTest, FindsWhatLiesOverAButton) {
    // Speech spans 50 to 250 and hides the button's right quarter.
    EXPECT_THAT(FaultsOfShopWith("", Picture("Speech", "[150, 0]", "[200, 60]")),
                ElementsAre("Shop/Buy is partly covered by Shop/Speech"));
}

TEST(LayoutCheckTest, FindsAButtonThatLeavesTheWindow) {
    // The upper edge of a screen 720 high is at 360, and the button's top at 350 + 30 = 380.
    EXPECT_THAT(FaultsOfShopWith("Buy", Picture("Sell", "[0, 350]", "[200, 60]", R"(, {"type": "Button"})")),
                ElementsAre("Shop/Sell leaves the window by 20"));
}

TEST(LayoutCheckTest, WhatADialogShadesMayBeCovered) {
    // Alone, the dialog would be a fault, as Speech is at the same place and size. The shade
    // between them covers the whole window and makes the difference.
    const std::string shade = Picture("Shade", "[0, 0]", "[4000, 2000]");
    EXPECT_THAT(FaultsOfShopWith("Buy", shade + Picture("Dialog", "[150, 0]", "[200, 60]")), IsEmpty());
}
} // namespace
