/*
 * Tests the developer tools inside a running engine: panels are opened from prefabs, driven by
 * clicks or fed touches, and read back through their texts, the log or scripts. PanelsTest
 * supplies the helpers that open, read and press a panel. DebugLinesTest builds on it, puts a
 * camera before a black background and judges drawn lines by counting coloured pixels. Tools may
 * react only on a later frame, so the tests step frames between an action and its check.
 */
#include "app/devtools/panels/BulletNumTest.h"
#include "app/devtools/panels/CRIDataCompress.h"
#include "app/devtools/panels/LogCollection.h"
#include "app/devtools/panels/ResourceTimePanel.h"
#include "app/devtools/panels/SceneTests.h"
#include "app/devtools/panels/UI_Attribute.h"
#include "app/devtools/panels/UI_PvpProfiler.h"
#include "app/devtools/panels/WwiseOptimize.h"
#include "engine/input/Input.h"
#include "engine/io/LogListener.h"
#include "engine/render/Camera.h"
#include "engine/render/Drawing.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Screen.h"
#include "engine/render/Texture.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "engine/timeline/Director.h"
#include "engine/ui/Controls.h"
#include "engine/ui/UiText.h"
#include "features/story/script/Section.h"
#include "game/assets/AssetCache.h"
#include "game/fight/level/Fight.h"
#include "game/online/room/RoomPlayer.h"
#include "game/package/PackageInfo.h"
#include "game/ui/widgets/Panels.h"
#include "game/utils/Utils.h"
#include "testing/fight/UnitsTest.h"

using namespace Engine;
using testing::Contains, testing::Each, testing::ElementsAre, testing::HasSubstr, testing::Not, testing::StartsWith;

namespace {
class PanelsTest : public Testing::UnitsTest {
  protected:
    // Puts the panel under a canvas of its own and steps two frames, so that its components have
    // started and filled it before a test looks.
    static Ref<SceneObject> Open(std::string_view panel) {
        const auto canvas = Scene::New("Canvas");
        canvas->Add("Canvas");
        const auto opened = Game::Panels::Instantiate("UI/Parts/" + std::string(panel) + ".prefab", canvas);
        Testing::StepFrames(2);
        return opened;
    }

    // Returns the lines of the attribute panel as it shows them.
    static std::vector<std::string> Lines(const Ref<SceneObject>& panel) {
        std::vector<std::string> lines;
        // The lines come in the order of the children, which lets tests address a line by its
        // index.
        for (const auto& line : Game::Panels::Part(panel, "Panel/ScrollView/Viewport/Content")->Children())
            lines.push_back(line->Get<UiText>()->Text());
        return lines;
    }

    // Clicks the button directly, without a touch, so it works wherever the button lies on the
    // screen. The frame afterwards lets the panel show the result.
    static void Press(const Ref<SceneObject>& panel, std::string_view button) {
        Game::Panels::Part<Button>(panel, button)->Click();
        Testing::StepFrames();
    }
};
} // namespace

TEST_F(PanelsTest, TheAttributePanelShowsGirlsAndMonsters) {
    AddBuff(9900);
    StartBattle({.screen = true});
    const auto panel = Open("GmAttributePanel");
    const auto plain = Lines(panel);
    // The checks below use fixed places such as at(22) and at(58), so a line added to the panel
    // shifts them as well as this count.
    EXPECT_EQ(plain.size(), 78u);
    EXPECT_THAT(plain, Each(Not(HasSubstr("Err"))));
    // A line that starts with the colon would be a value without its label.
    EXPECT_THAT(plain, Each(Not(StartsWith("："))));
    EXPECT_THAT(plain, Each(Not(HasSubstr("gm."))));
    EXPECT_THAT(plain.at(58), StartsWith("skillID:"));

    // The panel stays open while the state comes and goes, so its line must appear and vanish
    // without a press.
    Girl()->AddSkillState(9900, 1);
    Testing::StepFrames();
    EXPECT_THAT(Lines(panel), Contains(StartsWith("9900")));
    Girl()->RemoveStateSkillEffect(9900);
    Testing::StepFrames();
    EXPECT_THAT(Lines(panel), Not(Contains(StartsWith("9900"))));

    // Without a monster she stays, until there is one.
    Press(panel, "Panel/Button4");
    EXPECT_EQ(Lines(panel).at(0), " I D  ：Player");
    // Button4 was pressed while there was no monster. The panel has to turn to the slime by
    // itself, as nothing is pressed again before the check.
    const auto slime = SpawnDummy(Slime, {0, 0, 5});
    Testing::StepFrames(2);
    EXPECT_EQ(Lines(panel).at(0), " I D  ：101");
    // The slime was put at z = 5; only the whole part of the distance is compared, so small shifts
    // of either unit don't matter.
    EXPECT_THAT(Lines(panel).at(22), StartsWith("Distance from member0：4."));

    Press(panel, "Panel/Button2");
    // Aims half a unit above the slime's origin, so that the tap meets its body and not the ground
    // at its feet.
    const Vec3 point = Camera::Main()->WorldToScreen(slime->Object()->Position() + Vec3::Up * 0.5f);
    InputFeed::Press(1, {point.x, point.y});
    Testing::StepFrames();
    // Press and lift fall in different frames, so that the input is seen as a touch that begins
    // and then ends.
    InputFeed::Lift(1, {point.x, point.y});
    Testing::StepFrames(2);
    EXPECT_EQ(Game::Panels::Part<UiText>(panel, "Panel/title")->Text(), slime->Object()->Name()) << "by a tap";

    // The shown monster is destroyed under the panel, which must survive the next frames and still
    // obey Button2.
    Scene::DestroyNow(slime->Object());
    Testing::StepFrames(2);
    Press(panel, "Panel/Button2");
    EXPECT_EQ(Game::Panels::Part<UiText>(panel, "Panel/title")->Text(), Girl(1)->Object()->Name());

    // Keeps the first line from before the change. The panel must follow the girl who now holds
    // the place and not go on showing the former one.
    const std::string card = Lines(panel).at(0);
    Game::Utils::ChangeGirl(Game::Fight::GetLocalPlayer()->fightData[0], 1, /*Recover=*/false, /*skillEnterCD=*/false);
    Testing::StepFrames(2);
    EXPECT_NE(Lines(panel).at(0), card) << "another girl took her place";
}

TEST_F(PanelsTest, ATapChoosesAnotherMonsterAfterTheFirstIsGone) {
    StartBattle({.girls = 1, .screen = true});
    const auto panel = Open("GmAttributePanel");
    const auto first = SpawnDummy(Slime, {-2, 0, 3});
    const auto second = SpawnDummy(Slime, {2, 0, 3});
    Press(panel, "Panel/Button4");
    // The monster on show goes first, so the tap below starts from a panel whose target no longer
    // exists.
    Scene::DestroyNow(first->Object());
    Testing::StepFrames(2);

    // Both monsters are made from the same Slime, so only a name of its own proves which of them
    // the title shows.
    second->Object()->SetName("The second");
    const Vec2 place = Camera::Main()->WorldToScreen(second->Object()->Position() + Vec3::Up * 0.3f).XY();
    InputFeed::Press(0, place);
    Testing::StepFrames();
    InputFeed::Lift(0, place);
    Testing::StepFrames();
    EXPECT_EQ(Game::Panels::Part<UiText>(panel, "Panel/title")->Text(), "The second");
}

TEST_F(PanelsTest, TheBulletTestLeavesTheFightsDrawsAlone) {
    StartBattle({.girls = 1});
    const auto test = Scene::New("Test")->Add<BulletNumTest>();
    test->creatNum = 20;
    test->customPath = "orb";
    // This is a copy of the fight's random generator in its present state. Had DoTest drawn from
    // the original, the two would be out of step and their next numbers would differ. The wide
    // range makes a chance match unlikely.
    auto draws = Girl()->DamageCom()->random;
    test->DoTest();
    test->DoTest();
    // Two runs of 20 leave 40 objects: a second run adds to the first and doesn't replace it.
    EXPECT_EQ(test->testObjs.size(), 40u);
    EXPECT_EQ(draws.Range(0, 1000000), Girl()->DamageCom()->random.Range(0, 1000000));

    const auto first = test->testObjs[0];
    EXPECT_LT(Distance(first->Position(), Girl()->Object()->Position()), 8.1f);
    test->Clear();
    Testing::StepFrames();
    // The reference was taken before Clear, so it turns false only if the object itself was
    // destroyed; emptying the list would not be enough.
    EXPECT_FALSE(first);
}

TEST_F(PanelsTest, TheSoundPanelGoesThroughAllStates) {
    StartServices();
    const auto panel = Scene::New("Sound")->Add<WwiseOptimize>();
    std::vector<std::string> heard;
    const Log::Listener listener([&](std::string_view text, auto, auto) {
        // Keeps only the lines about states, so that other messages in the log can't upset the
        // count.
        if (text.starts_with("SetState: ")) heard.emplace_back(text);
    });
    // The 41 presses run through the states of BGM, spend one press on passing to the next group,
    // and end within Girl, which gives 40 lines.
    for (int press = 0; press < 41; ++press) panel->SetState();
    EXPECT_EQ(heard.at(2), "SetState: group=BGM state=Bgm_Boss_002");
    EXPECT_EQ(heard.size(), 40u) << "a press between two groups sets nothing";
    EXPECT_THAT(heard.back(), StartsWith("SetState: group=Girl state=Girl_01_"));
}

TEST_F(PanelsTest, ComicErrorsAreFiledByTheirScript) {
    StartServices();
    Testing::AllowError("");
    const auto collector = Scene::New("Collector")->Add<LogCollectionCartoon>();
    Testing::StepFrames();
    LogCollectionCartoon::OnInit();
    // OnInit has just emptied fileRunNow, so this error belongs to no script and must be dropped.
    Log::Error("before any comic");
    Game::Cartoon::Section::cmdNow = "wave Mira";
    // Script "a" runs twice, with another between, so its errors must gather under one key: two
    // for "a" and one for "b". The second message of each round matches the filter and adds
    // nothing.
    for (const char* file : {"a", "b", "a"}) {
        LogCollectionCartoon::fileRunNow = file;
        Log::Error("Oops");
        Log::Error("Try to send message");
    }
    Scene::DestroyNow(collector->Object());
    // fileRunNow still holds "a" here, so this error would make three if the destroyed collector
    // were still listening.
    Log::Error("after its end");
    // dicError is private in C++ but described for scripts, so the test reads it that way.
    EXPECT_EQ(Eval<int>("#LogCollectionCartoon.dicError['a']"), 2);
    EXPECT_EQ(Eval("LogCollectionCartoon.dicError['b'][0]"), "wave Mira\tOops");
}

TEST_F(PanelsTest, CutScenesArePlayedAsCopies) {
    StartServices();
    const auto root = Scene::New("Root");
    const auto source = Scene::New("Intro", root)->Add<CutScene>();
    const auto test = source->Object()->Add<TestPlaySequence>();
    Testing::StepFrames(3);
    test->Play();
    // The two children are the source and a single copy. The copy plays while the source stays
    // untouched.
    EXPECT_EQ(root->ChildCount(), 2) << "never two copies";
    EXPECT_TRUE(test->cloneSeqs.at(0)->IsPlaying());
    EXPECT_FALSE(source->IsPlaying());
}

TEST_F(PanelsTest, NoToolStartsInAPlayersPackage) {
    StartServices();
    // Has to be set before the tools are added, since a tool such as LogCollection asks for
    // admission when it starts.
    Game::PackageInfo::Instance->isLocked = true;
    for (const std::string tool :
         {"Game.UI_Attribute", "UI_OnlineHPGM", "LogCollection", "LogCollectionCartoon", "WwiseOptimize",
          "BulletNumTest", "TestPlaySequence", "GWPlayable", "ModelUtils", "Game.NewGM", "Game.LogPanel",
          "Game.UI_PvpDebug", "Game.UI_PvpProfiler", "Game.ResourceTimePanel", "Game.DevelopPanel", "Game.DebugEditor",
          "Game.AutoTestUI", "Game.TestCaseData", "Game.TestAction"}) {
        // The variable is global on purpose, so that the separate Eval below can still reach the
        // object. A refused tool must have vanished from it after two frames.
        RunLua("tool = Engine.Scene.New('Tool')  tool:Add('" + tool + "')");
        Testing::StepFrames(2);
        EXPECT_TRUE(Eval<bool>("tool:Get('" + tool + "') == nil")) << tool;
    }
}

TEST(CRIDataCompress, RoundsNumbersToTwoDecimals) {
    // The lines cover a half that rounds up (0.125 to 0.13), needless zeros (1.50 to 1.5, 2.0 to
    // 2), a missing space after a comma, a comment that stays as it is, a line already short
    // enough, and a word with a dot that is no number.
    std::vector<std::string> lines{"0.125, 1.50, 7", "0.125,1.5", "  // 0.125", "0.5, 0.25", "a.b, 2.0"};
    EXPECT_TRUE(CRIDataCompress::CompressCRILines(lines));
    EXPECT_THAT(lines, ElementsAre("0.13, 1.5, 7", "0.13, 1.5", "  // 0.125", "0.5, 0.25", "a.b, 2"));
    // A second pass finds nothing left to shorten and returns false, so the result is stable.
    EXPECT_FALSE(CRIDataCompress::CompressCRILines(lines));
}

// Debug lines as the painter shows them.
class DebugLinesTest : public PanelsTest {
  protected:
    void SetUp() override {
        StartServices();
        Screen::SetResolution(800, 800);
        const auto eye = Scene::New("Eye");
        eye->SetTag("MainCamera");
        // The camera looks along z at the origin from five units away, where the tests below draw
        // their shapes.
        eye->SetPosition({0, 0, -5});
        eye->Add<Camera>()->background = Color::Black;
        eye->Get<Camera>()->clearing = Clearing::Color;
        Drawing::showsDebugLines = true;
        Testing::StepSeconds(2); // the black of the start fades
    }

    // Counts the pixels in which this colour prevails.
    static int Count(float Color::*channel) {
        // Draws a fresh frame first, as the pixels are read from what was last rendered.
        Testing::StepFrames();
        int count = 0;
        for (int y = 0; y < Screen::Height(); ++y)
            for (int x = 0; x < Screen::Width(); ++x) {
                const Color pixel = RenderTexture::Screen().Pixel(x, y);
                // The channel must exceed half the sum, that is, the other two together. Blue in
                // (0.2, 0.2, 0.6) counts, as 0.6 > 0.5; a grey of 0.5 doesn't, as 0.5 < 0.75.
                // White or grey parts of the picture are thus left out.
                count += pixel.*channel > 0.1f && pixel.*channel > (pixel.r + pixel.g + pixel.b) / 2;
            }
        return count;
    }
};

TEST_F(DebugLinesTest, OutlinesLastForAStep) {
    for (const char* shape :
         {"DrawBox(Engine.Vec3(0, 0, 0), Engine.Vec3(1, 1, 1), none)", "DrawCircle(Engine.Vec3(0, -1, 0), 1)",
          "DrawSphere(Engine.Vec3(0, 0, 0), 1)", "DrawCylinder(Engine.Vec3(0, 0, 0), 2, 1, none)"}) {
        // "none" takes the rotation of the camera, which was never turned, and so stands for no
        // rotation in the shapes that ask for one.
        RunLua(std::string("none = Engine.Scene.Find('Eye').rotation  Game.DrawColldier.") + shape);
        EXPECT_GT(Count(&Color::b), 50) << shape;
        Testing::StepSeconds(0.1f);
        // Nothing draws the shape again, so after a tenth of a second no trace of it may remain.
        EXPECT_EQ(Count(&Color::b), 0) << shape;
    }
}

TEST_F(DebugLinesTest, AModelShowsItsDirections) {
    const auto object = Scene::New("Model");
    const Ref<Mesh> mesh = new Mesh("corner");
    // A single vertex without triangles has no surface to draw, so the coloured pixels can only
    // come from the lines. The normal points up and the tangent sideways, so the camera sees both
    // at full length.
    mesh->SetVertices({Vec3()});
    mesh->data.normals = {Vec3::Up};
    mesh->data.tangents = {{1, 0, 0, 1}};
    object->Add<MeshHolder>()->SetSharedMesh(mesh);
    const auto model = object->Add<ModelUtils>();
    model->scale = 1;
    Testing::StepFrames();
    EXPECT_GT(Count(&Color::b), 10) << "the normal";
    EXPECT_GT(Count(&Color::g), 10) << "the tangent";
    model->drawNormal = model->drawTangent = false;
    Testing::StepFrames();
    EXPECT_EQ(Count(&Color::b) + Count(&Color::g), 0);
}

TEST_F(PanelsTest, ATimelineIsSteeredByButtons) {
    StartServices();
    const auto object = Scene::New("Story");
    const auto director = object->Add<Director>();
    // An empty timeline will do, as only the director's state is checked.
    director->SetTimeline(Timeline::Read(R"({"length": 9, "tracks": []})", "test.timeline"));
    object->Add<GWPlayable>();
    const auto press = [](int button) {
        // The buttons stand in a column, 80 apart. On a screen 800 high, button 0 is touched at y
        // = 670 and button 2 at y = 510.
        const Vec2 point{150, static_cast<float>(Screen::Height() - 130 - 80 * button)};
        InputFeed::Press(1, point);
        Testing::StepFrames();
        InputFeed::Lift(1, point);
        Testing::StepFrames(2);
    };
    // The order matters, as each step starts from the state the one before left: only a playing
    // timeline can be paused, and only a paused one resumed.
    const std::pair<int, PlayState> steps[] = {{0, PlayState::Playing}, // play, pause, resume, stop
                                               {2, PlayState::Paused},
                                               {3, PlayState::Playing},
                                               {1, PlayState::Stopped}};
    for (const auto& [button, state] : steps) {
        press(button);
        EXPECT_EQ(director->State(), state) << "button " << button;
    }
}

TEST_F(PanelsTest, AFlatFigureAndATableLoad) {
    StartAllSystems();
    Game::AssetCache::Init();
    RunLua("Game.Animation2DTest.Load()  Game.Animation2DTest.Fun()");
    // Exactly one child shows that the figure was loaded, and not twice.
    EXPECT_EQ(Find("test 2d animation")->ChildCount(), 1);
}

TEST_F(PanelsTest, UnitsAndBulletsGetMarkersOnRequest) {
    // Switched on before the battle, so that it already holds when the girl and the slime are
    // made.
    RunLua("Online.ServerDebug.Open = true");
    StartBattle({.girls = 1});
    const auto slime = SpawnDummy(Slime, {0, 0, 5});
    EXPECT_TRUE(slime->Object()->Child("DebugCube"));
    EXPECT_TRUE(Girl()->Object()->Child("DebugCube"));
    Girl()->CastSkill(1001, 1, slime);
    // The bullet needn't exist as soon as the skill is cast, so frames are stepped until its
    // marker turns up or the limit is reached.
    EXPECT_TRUE(Testing::StepUntil([] { return bool(Scene::Find("DebugSphere")); }, 2));
}

TEST_F(PanelsTest, TheTimePanelSortsByEachColumn) {
    // The component's fields name the children below them, so the names in both places must agree.
    // "Row" is the template for the entries.
    AddFile("Resources/Prefabs/UI/Parts/Times.prefab", R"({
        "components": [{"type": "UiRect"}, {"type": "ResourceTimePanel", "Template": "Row", "ButtonClose": "Close",
                                            "LoadTimeButtonSort": "Load", "OpenUiTimeButtonSort": "Open"}],
        "children": [
            {"name": "Close", "components": [{"type": "Button"}]}, {"name": "Load", "components": [{"type": "Button"}]},
            {"name": "Open", "components": [{"type": "Button"}]},
            {"name": "Row", "children": [
                {"name": "ResourceName", "components": [{"type": "UiText"}]},
                {"name": "LoadTime", "components": [{"type": "UiText"}]},
                {"name": "InstantiationTime", "components": [{"type": "UiText"}]},
                {"name": "OpenUiTime", "components": [{"type": "UiText"}]}]}]})");
    StartServices();
    using Panel = Game::ResourceTimePanel;
    // The columns disagree on purpose: "tree" leads in the first number with 3 to 1, "door" in the
    // last with 9 to 8. Sorting by the wrong column would show.
    Panel::Lists.Add("door", std::make_shared<Panel::Info>(Panel::Info{"door", 1, 5, 9}));
    Panel::Lists.Add("tree", std::make_shared<Panel::Info>(Panel::Info{"tree", 3, 2, 8}));
    const auto panel = Open("Times");
    const auto first = [&] { return Game::Panels::Part<UiText>(panel->Children().at(5), "ResourceName")->Text(); };

    Press(panel, "Load");
    EXPECT_EQ(first(), "tree") << "the longest first";
    // A second press on the same button turns the order round, which puts the shortest first.
    Press(panel, "Load");
    EXPECT_EQ(first(), "door");
    Press(panel, "Open");
    EXPECT_EQ(first(), "door");
    Press(panel, "Close");
    // Closing only hides the panel; the object still exists and can be asked.
    EXPECT_FALSE(panel->IsActive());
}

TEST_F(PanelsTest, TheProfilerPutsTheCostliestSectionFirst) {
    AddFile("Resources/Prefabs/UI/Parts/Profiler.prefab", R"({
        "components": [{"type": "UiRect"}, {"type": "UI_PvpProfiler"}],
        "children": [{"name": "PnlProfiler", "children": [{"name": "Grids", "children": [{"name": "Template", "children": [
            {"name": "TxtName", "components": [{"type": "UiText"}]}, {"name": "TxtCount", "components": [{"type": "UiText"}]},
            {"name": "TxtTime", "components": [{"type": "UiText"}]}]}]}]}]})");
    StartServices();
    const auto profiler = Open("Profiler")->Get<Game::UI_PvpProfiler>();
    // The 2000 is large enough to show the thousands separator as well as the three decimals.
    profiler->UpdateInfo(Game::ProfilerType::SBullet, 2000, 3);
    profiler->OnSort();
    EXPECT_EQ(profiler->list.front()->txtName->Text(), "SBullet");
    EXPECT_EQ(profiler->list.front()->txtTime->Text(), "2,000.000ms");
    profiler->OnReset();
    // A reset sets the counts to zero but keeps the rows, so the list still has a front to read.
    EXPECT_EQ(profiler->list.front()->count, 0);
}
