/*
 * Runs the screen, pointer, picture, text and script helpers against real scene objects. The
 * fixture builds a canvas with two panels and an event system, and collects log messages. Input is
 * fed in and takes effect with the next App::Step, so the pointer tests step before they ask.
 * Screen size and device facts are global, so each test that depends on them sets them first.
 */
#include "core/Lua.h"
#include "engine/device/Device.h"
#include "engine/input/Input.h"
#include "engine/io/LogListener.h"
#include "engine/render/Screen.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Controls.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiText.h"
#include "game/scripting/LuaBind.h"
#include "game/scripting/LuaUtils.h"
#include "game/ui/widgets/input/EventAdapters.h"
#include "game/ui/widgets/input/EventTriggerListener.h"
#include "game/utils/Utils.h"
#include "testing/Log.h"
#include "testing/TestContent.h"
#include <filesystem>
#include <gmock/gmock.h>

using namespace Engine;
using Game::EScreenType, Game::LuaBind, Game::LuaUtils, Game::Utils;
using testing::ElementsAre;

TEST(UtilsScreen, ClassesAndSizes) {
    // Size keeps the screen's shape: 2340x1080 scales to a height of 720 and so to a width of 720
    // * 2340 / 1080 = 1560, while 1024x768 scales to a width of 1280 and a height of 960. Fixed
    // has the same height at 16:9, as in 960 * 16 / 9 = 1706.67. Video is 16:9 too, as in 590 * 16
    // / 9 = 1048.89.
    const struct {
        int width, height;
        EScreenType type;
        Vec2 size, fixed, video;
    } cases[] = {{2340, 1080, EScreenType::Type2340_1080, {1560, 720}, {1280, 720}, {1048.8889f, 590}},
                 {2248, 1080, EScreenType::Type2248_1080, {1498.6666f, 720}, {1280, 720}, {1091.5555f, 614}},
                 {2160, 1080, EScreenType::Type2_1, {1440, 720}, {1280, 720}, {1137.7778f, 640}},
                 {1920, 1080, EScreenType::Type16_9, {1280, 720}, {1280, 720}, {1280, 720}},
                 {1280, 800, EScreenType::Type8_5, {1280, 800}, {1422.2222f, 800}, {1280, 720}},
                 {1024, 768, EScreenType::Type4_3, {1280, 960}, {1706.6666f, 960}, {1280, 720}}};

    for (auto& [width, height, type, size, fixed, video] : cases) {
        SCOPED_TRACE(width);
        Screen::SetResolution(width, height);
        EXPECT_EQ(Utils::GetScreenRateType(), type);
        // The ratio is compared by whole-number products, which avoids rounding at the limit:
        // 1920x1080 gives 17280 on both sides and still counts as matching the width.
        EXPECT_EQ(Utils::IsWidthMatchMode(), width * 9 <= height * 16);
        for (auto [is, wanted] : {std::pair(Utils::GetScreenSize(), size),
                                  {Utils::GetScreenSizeWithFixedScale(0), fixed},
                                  {Utils::GetVedioRectSize(0), video}}) {
            EXPECT_NEAR(is.x, wanted.x, 0.2f);
            EXPECT_NEAR(is.y, wanted.y, 0.2f);
        }
    }
    // These checks rely on the last row of the table, 1024x768, still being the resolution.
    EXPECT_FLOAT_EQ(Utils::GetScreenRate(), 4 / 3.0f);
    EXPECT_EQ(Utils::GetVedioRectSize(1), Vec2(960, 540));
    EXPECT_FLOAT_EQ(Utils::L2DCardAdapter({}, false), 1.9f);
    EXPECT_FLOAT_EQ(Utils::CartoonScaleInHeightMatchMode(), 1.125f);
    Screen::SetResolution(2248, 1080);
    EXPECT_NEAR(Utils::AutoAdaptation().z, 520, 0.1f);
    Screen::SetResolution(2160, 1080);
    EXPECT_EQ(Utils::L2DCardAdapter(1280, false), 640);
    EXPECT_EQ(Utils::CommonStandardScreenHight(), Vec2(1920, 960));
}

TEST(UtilsScreen, TurnsToLandscapeOnly) {
    DeviceFacts& device = Device::Facts();
    // Starts from an orientation that the call must change, so that a call without effect would
    // fail.
    device.orientation = ScreenOrientation::Portrait;
    Utils::InitScreenOrientation();
    EXPECT_EQ(device.orientation, ScreenOrientation::Automatic);
    EXPECT_TRUE(device.allowsLandscapeLeft && device.allowsLandscapeRight);
    EXPECT_FALSE(device.allowsPortrait || device.allowsUpsideDown);
}

class UtilsUi : public testing::Test {
  protected:
    Ref<SceneObject> canvas, left, right; // two panels beside each other
    Ref<EventSystem> system;
    std::vector<std::string> log;
    // Must stay below log: members are built in order and destroyed in reverse, so the listener
    // never writes to a list that is gone.
    Log::Listener listener{[this](std::string_view text, std::string_view, Log::Kind) { log.emplace_back(text); }};

    UtilsUi() {
        Screen::SetResolution(200, 100);
        canvas = Scene::New("canvas")->Add<Canvas>()->Object();
        system = Scene::New("events")->Add<EventSystem>();
        system->Object()->Add<InputModule>();
        left = Panel("left", {-50, 0});
        right = Panel("right", {50, 0});
    }

    // Places are offsets from the canvas centre at (100, 50). An 80 wide panel at -50 thus covers
    // x from 10 to 90 and one at 50 covers 110 to 190, which leaves a gap around 100.
    Ref<SceneObject> Panel(const char* name, Vec2 place) {
        const auto image = Scene::New(name, canvas)->Add<RawImage>();
        image->Rect().SetAnchoredPosition(place);
        image->Rect().SetSize({80, 80});
        return image->Object();
    }
};

TEST_F(UtilsUi, TellsWhetherAPointIsOverTheUi) {
    left->Add<Game::BlockMouseInput>();
    right->Add<Game::IgnoreMouseInput>();
    EXPECT_TRUE(Utils::IsPointerOverBlockObject(50, 50));
    EXPECT_FALSE(Utils::IsPointerOverBlockObject(150, 50));
    EXPECT_FALSE(Utils::IsNotPointerOverUIObject(50, 50));
    EXPECT_TRUE(Utils::IsNotPointerOverUIObject(150, 50));
    EXPECT_TRUE(Utils::IsNotPointerOverUIObject(100, 50)) << "nothing is there";
    // Without an event system no cast finds anything, so the left panel now gives the same answers
    // as the gap.
    Scene::DestroyNow(system);
    EXPECT_TRUE(Utils::IsNotPointerOverUIObject(50, 50));
    EXPECT_FALSE(Utils::IsPointerOverBlockObject(50, 50));
}

TEST_F(UtilsUi, RestingFingersDontCount) {
    // No finger is down and the pointer isn't pressed, so no cast is made.
    EXPECT_FALSE(Utils::IsPointerOverUIObject());
    InputFeed::Press(0, {50, 50});
    App::Step(0.1);
    EXPECT_TRUE(Utils::IsPointerOverUIObject());
    // The finger hasn't moved since the last step, so its touch is now stationary and gets
    // skipped.
    App::Step(0.1);
    EXPECT_FALSE(Utils::IsPointerOverUIObject());
    InputFeed::Press(1, {150, 50});
    // Moving the first finger makes it count again beside the new one. The hits are joined in the
    // order of the touches, so left comes before right.
    InputFeed::Move(0, {55, 50});
    App::Step(0.1);
    std::vector<std::string> names;
    for (const UiHit& hit : Utils::GetPointerUIObject()) names.push_back(hit.object->Name());
    EXPECT_THAT(names, ElementsAre("left", "right"));
}

TEST_F(UtilsUi, SendsAndRemovesEvents) {
    int clicks = 0, downs = 0;
    const auto button = left->Add<Button>();
    button->OnClick().Add([&] { ++clicks; });
    Game::EventTriggerListener::Get(right)->onPointerDown.Add([&](std::shared_ptr<PointerData>) { ++downs; });
    // The first round reaches both handlers and then removes them. The second round must find
    // none, so both counts stay at 1.
    for (int i = 0; i < 2; ++i) {
        Utils::ExecuteClickEvents(left);
        Utils::ExecutePointerDownEvents(right);
        Utils::RemoveUIEvents(canvas);
    }
    EXPECT_EQ(clicks, 1);
    EXPECT_EQ(downs, 1);
}

TEST_F(UtilsUi, LoadsRawImagesOnce) {
    const auto image = left->Get<RawImage>();
    const std::string path = "Assets/_Game/AssetBundle/Textures/a.png";
    const Ref<Texture> other = new Texture(4, 4);
    const Bytes png = other->ToPng();
    // Serves the encoded picture under the path that the image asks for, so the load needs no file
    // of the game.
    TestContent::Begin({{"a.u", {{{path, std::string(png.begin(), png.end())}}, {}}}});
    Utils::SetRawImage(left, path);
    const auto loaded = image->Texture();
    ASSERT_TRUE(loaded);
    int changes = 0;
    // Counts changes to the image, as a repeated load could end in the same texture and go
    // unnoticed.
    image->onVerticesDirty.Add([&] { ++changes; });
    Utils::SetRawImage(left, path);
    EXPECT_EQ(changes, 0);
    // The path is still the noted one, but the texture no longer is, so the next call must set the
    // picture again.
    image->SetTexture(other);
    Utils::SetRawImage(left, path);
    EXPECT_EQ(image->Texture(), loaded) << "what others have set is no reason to skip it";
    Utils::SetRawImage(left, "");
    EXPECT_FALSE(image->Texture());
}

TEST(Utils, KeepsTheOrderOfLists) {
    // The order matters: the first read must find no entry, and the last one reads what the second
    // call stored.
    EXPECT_EQ(Utils::SaveOrGetSortConfig("sort", ""), "_nil");
    EXPECT_EQ(Utils::SaveOrGetSortConfig("sort", "1,2"), "");
    EXPECT_EQ(Utils::SaveOrGetSortConfig("sort", ""), "1,2");
}

TEST_F(UtilsUi, CutsTextsThatDontFit) {
    const auto label = Scene::New("text", canvas)->Add<UiText>();
    label->SetBreaksLines(true);
    const auto shorten = [&](const std::string& text, float width) {
        label->Rect().SetSize({width, 20});
        Utils::SetTextWithEllipsis(label, text);
        return label->Text();
    };
    const std::string plain(30, 'm');
    EXPECT_EQ(shorten(plain, 2000), plain);
    const float letter = static_cast<float>(label->AdvanceOf("m"));
    // 25 letters fit; two give way to the ellipsis, which leaves 23. The extra 1 keeps the width
    // from being a hair too small.
    EXPECT_EQ(shorten(plain, letter * 25 + 1), std::string(23, 'm') + "…");
    // At most two characters can fit here, and the ellipsis takes the room of both.
    EXPECT_EQ(shorten(plain, 1), "…");
    const std::string start(10, 'm'), coloured = start + "<color=red>" + std::string(20, 'm') + "</color>";
    EXPECT_EQ(shorten(coloured, 2000), coloured);
    // Only the end is checked: as the whole text ends in a closing tag, one must follow the
    // ellipsis.
    EXPECT_THAT(shorten(coloured, letter * 15 + 1), testing::EndsWith("…</color>"));
    EXPECT_EQ(Utils::GetTextWidth(label->Object(), "mm"), 2 * static_cast<int>(letter));
    // The left panel has a raw image but no UiText, which counts as no width.
    EXPECT_EQ(Utils::GetTextWidth(left, "mm"), 0);
}

TEST_F(UtilsUi, CoversTheScreen) {
    const auto scaler = canvas->Add<CanvasScaler>();
    const auto picture = Scene::New("BG", Scene::New("PnlBG", canvas))->Add<UiRect>();
    scaler->SetMatch(1);
    Screen::SetResolution(2400, 1080);
    Utils::SetAndModifyBackground(canvas, "PnlBG/BG", "", -1, false);
    // At a height of 720 this screen is 1600 wide. A 16:9 picture of that width is 900 high and so
    // covers it.
    EXPECT_EQ(picture->Size(), Vec2(1600, 900));
    scaler->SetMatch(0);
    Screen::SetResolution(1024, 768);
    Utils::ModifyBackground(canvas);
    // This screen comes to 1280x960, so now the height decides: 960 * 16 / 9 = 1706.67.
    EXPECT_NEAR(picture->Size().x, 1706.67f, 0.01f);
}

TEST_F(UtilsUi, ScriptsReachWidgetsByName) {
    // The script below provokes these errors on purpose, so they are announced before it runs.
    Testing::ExpectError("lua bind");
    Testing::ExpectError("can not get component");
    Testing::ExpectError("can not find transform");
    Path::SetFolders({.app = "content"});
    Game::Lua::Initialize();
    const auto text = Scene::New("text", canvas)->Add<UiText>();
    left->Add<Button>();
    // Switched off while the binding is added and filled, so that the object becomes active with
    // its list complete.
    canvas->SetActive(false);
    const auto bind = canvas->Add<LuaBind>();
    // Two items share the name "title", of which only the second has a UiText, so setting that
    // text must get past the first.
    bind->items = {{{}, "title", left}, {{}, "title", text->Object()}, {{}, "buy", left}, {{}, "gone", right}};
    canvas->SetActive(true);
    // Destroyed after the binding became active, which leaves "gone" with a name but no living
    // target.
    Scene::DestroyNow(right);
    Game::Lua::lua->SetGlobal("screen", bind);
    // OnClearAndClick drops the handler that adds 100. One click then runs the new handler and the
    // trigger of type 4, so bought ends at 1 + 10 = 11. The parts are read in pairs of path and
    // component, so seven entries give three results and the odd "rest" is ignored.
    Game::Lua::lua->Run(R"(
        bought = 0
        screen:OnClick('buy', function() bought = bought + 100 end)
        screen:OnClearAndClick('buy', function() bought = bought + 1 end)
        screen:SetText('title', 'Shop')
        screen:SetText('none', 'x')
        screen:SetText('gone', 'x')
        screen:SetText('buy', 'x')
        Game.LuaUtils.AddEventTrigger(screen.dicRefItems['buy'].target, 4, function(data) bought = bought + 10 end)
        Game.Utils.ExecuteClickEvents(screen.dicRefItems['buy'].target)

        local parts, found = Game.LuaUtils.CreateStringList(), Game.LuaUtils.CreateComponentList()
        for _, part in ipairs {'left', '', 'left', 'Button', 'none', '', 'rest'} do parts:Add(part) end
        Game.LuaUtils.GetComponentList(screen.object, parts, found)
        count, name, missing = #found, found[0].name, found[2] == nil
    )",
                        "test");
    EXPECT_EQ(text->Text(), "Shop");
    EXPECT_EQ(Game::Lua::Get<int>("bought"), 11);
    EXPECT_EQ(Game::Lua::Get<int>("count"), 3);
    EXPECT_EQ(Game::Lua::Get<std::string>("name"), "left");
    // The pair for "none" keeps its place in the list as nil, so later results wouldn't shift.
    EXPECT_TRUE(Game::Lua::Get<bool>("missing"));
    EXPECT_THAT(log, testing::IsSupersetOf({std::string("lua bind target is null, name:gone"),
                                            std::string("can not get component Engine.UiText, name:buy")}));

    Game::Lua::lua->Run("Trigger = {OnClick = function(name, object) clicked = name .. object.name end}", "test");
    const auto trigger = left->Add<Game::LuaColliderTrigger>();
    left->Send("OnMouseUpAsButton");
    // With no EventName set yet, the message must not reach the script's OnClick.
    EXPECT_EQ(Game::Lua::Get<std::string>("clicked"), "");
    trigger->EventName = "door";
    left->Send("OnMouseUpAsButton");
    EXPECT_EQ(Game::Lua::Get<std::string>("clicked"), "doorleft");
}

TEST(LuaUtils, SumsFilesWithoutTheirMark) {
    const std::string folder = Path::DataFolder() + "/project/Assets/_Game/Lua/";
    Folder::Create(folder);
    // The three bytes EF BB BF mark a text as UTF-8 and must not count: a file with nothing else
    // sums to 0, and "abc" gives the same CRC-32 with or without them. The literal is split
    // because the escape would otherwise take in a, b and c as hex digits.
    for (auto [text, sum] : {std::pair("\xEF\xBB\xBF", 0u),
                             {"\xEF\xBB\xBF"
                              "abc",
                              0x352441C2u},
                             {"abc", 0x352441C2u}}) {
        File::Write(folder + "a.lua", std::string_view(text));
        // The file is looked up from the current folder, which belongs to the whole process. It is
        // put back so that later tests don't run in this one.
        const auto former = std::filesystem::current_path();
        std::filesystem::current_path(Path::DataFolder() + "/project");
        EXPECT_EQ(LuaUtils::GetFileCRC("a.lua"), sum);
        std::filesystem::current_path(former);
    }
}
