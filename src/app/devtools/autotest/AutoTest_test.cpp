/*
 * Checks the collecting of logged errors, the walk over a screen's widgets, the reading of test
 * cases and the choice of levels. Much of the state is static, such as the path set by SetPath or
 * the list testlst, so the order of calls inside a test matters. Two tests run Lua scripts that
 * leave notes, and Notes() hands over what was noted since it was last asked. Files are added
 * before the tool that reads them is used.
 */
#include "app/devtools/autotest/AutoTest.h"
#include "app/devtools/autotest/AutoTestLevel.h"
#include "app/devtools/autotest/AutoTestUI.h"
#include "app/devtools/autotest/TestCaseData.h"
#include "engine/io/File.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "engine/ui/Controls.h"
#include "testing/UiTest.h"

using namespace Engine;
using namespace Game;
using testing::ElementsAre, testing::HasSubstr, testing::StartsWith;

namespace {
class AutoTestTest : public Testing::UiTest {
  protected:
    // The name is the two arguments of SetPath joined, "Shop" and "-1", so a test that reads the
    // report must have set exactly these.
    static std::string Report() { return File::ReadText(Path::AppFolder() + "/../AutoTest/Shop-1.json"); }
};

// What the level's tables hold besides the squads.
constexpr std::string_view Towers = "INT\tINT\tSTR\tINT\n-\nId\tLevelId\tPreName\tMapId\n"
                                    "1\t1\tEP.1\t5\n1\t2\tEPX.1\t6\n2\t1\tA\t7\n";
} // namespace

TEST_F(AutoTestTest, ReportsTheErrorsOfARun) {
    AutoTest::SetOpen(true);
    Testing::AllowError("broke");
    Log::Error("broke too early");
    AutoTest::SetPath("Shop", "-1");
    AutoTest::SetCurrentUI("UI/Buy");
    Log::Warning("only a warning");
    Log::Error("it broke in C:\\new\nat last");
    AutoTest::SaveLog();
    EXPECT_THAT(Report(), StartsWith("{\n  \"title\": \"Shop\",\n  \"infos\": [\n    {\n      \"UI\": \"UI/Buy\",\n"));
    EXPECT_THAT(Report(), HasSubstr("\"it broke in C:\\\\new\nat last\"")) << "only line breaks are made readable";

    // Saving ends the collecting, so a later error reaches the log but leaves Infos() empty.
    Log::Error("it broke after the report");
    EXPECT_TRUE(AutoTest::Ins->Infos().empty());
    EXPECT_THROW(AutoTest::SetPath("../", "x"), Error);
}

TEST_F(AutoTestTest, SummariesLeaveOutWhatIsKnown) {
    AutoTest::Initialize();
    AutoTest::SetPath("Shop", "-1");
    // Hands the text straight to the collector, with the same trace each time, so that entries
    // differ by their text alone.
    const auto add = [](const char* text) { AutoTest::Ins->OnLogCallback(text, "trace", Log::Kind::Error); };
    add("known");
    EXPECT_THAT(AutoTest::GetLogs(), StartsWith("第1条异常信息\n"));

    // The new batch is numbered from 1: "new" is 1, "known" is 2 and "newer" is 3. The first
    // summary already told of "known", so number 2 is left out and not given to the next entry.
    for (const char* text : {"new", "known", "newer"}) add(text);
    const std::string summary = AutoTest::GetLogs();
    EXPECT_THAT(summary, HasSubstr("第3条异常信息\n"));
    EXPECT_THAT(summary, Not(HasSubstr("第2条异常信息")));
    // Asking for a summary uses it up, so a second call has nothing to tell.
    EXPECT_EQ(AutoTest::GetLogs(), "");
}

TEST_F(AutoTestTest, ScriptsReachEverything) {
    RunLua(R"(
        Game.AutoTest.SetTestType(Game.AutoTestType.TestCase)
        note(#Game.AutoTest.guid, Game.AutoTest.AutoTestTypeKey, Game.AutoTest.IsAutoStatisticLevelAssets())
        Game.AutoTest.OnEnd(0)
        note(Game.AutoTest.testType == Game.AutoTestType.None)
        Game.EditorUI.DialogError('a', 'b', 'c'))");
    // A GUID in its usual text form has 36 characters. The values of one note are joined by blanks
    // and the notes by commas.
    EXPECT_EQ(Notes(), "36 AutoTestType false, true");
}

// ---- The UI test

TEST_F(AutoTestTest, TouchesEachWidgetOfAScreen) {
    Add(R"({"name": "Screen", "children": [
      {"name": "A", "components": [{"type": "Button"}]},
      {"name": "Picture", "components": [{"type": "Image"}, {"type": "Game.EventTriggerListener"}]},
      {"name": "Still", "components": [{"type": "Image"}]},
      {"name": "T", "components": [{"type": "Toggle"}]},
      {"name": "Closer", "components": [{"type": "Image"}, {"type": "Button"}]}]})");
    // Two handlers get in the way on purpose: A's tenth click sets the time scale to 0, and Closer
    // destroys itself while it is being touched. The walk has to finish in spite of both.
    RunLua(R"(
        clicks = 0
        find('Screen/A'):Get('Engine.Button').onClick:Add(function()
            clicks = clicks + 1
            if clicks == 10 then Engine.Time.SetScale(0) end -- it pauses the game
        end)
        find('Screen/Closer'):Get('Engine.Button').onClick:Add(function()
            Engine.Scene.DestroyNow(find('Screen/Closer')) -- ahead of its next event
        end)
        local test = Game.AutoTestUI.Ins
        test:SetCall(noting('done'))
        test:OnEnterScene(100, noting('switched'))
        test:Begin(find('Screen')))");
    EXPECT_EQ(Time::Scale(), 15);
    Testing::StepSeconds(10);
    // With 100 passed to OnEnterScene the second callback stays silent; with -1 further down it
    // comes within two frames.
    EXPECT_EQ(Notes(), "done Screen");
    EXPECT_EQ(Eval<int>("clicks"), AutoTestUI::MaxCheckCount);
    EXPECT_TRUE(AutoTestUI::Ins()->IsComplete("Screen"));
    EXPECT_THAT(AutoTest::CurrentUI(), StartsWith("Canvas/Screen/"));

    RunLua("Game.AutoTestUI.Ins:OnEnterScene(-1, noting('switched'))  Game.AutoTestUI.Ins:Begin(find('Screen'))");
    Testing::StepFrames(2);
    EXPECT_EQ(Notes(), "switched");
    // Destroy does not act at once as DestroyNow does, hence the frame before the time scale is
    // read.
    Scene::Destroy(AutoTestUI::Ins()->Object());
    Testing::StepFrames(1);
    EXPECT_EQ(Time::Scale(), 1);
}

// ---- Test cases

TEST_F(AutoTestTest, ReadsTheTestCases) {
    AddFile("Setting/AutoTest/_register.txt", "AutoTest/A.txt\r\n-- AutoTest/None.txt\nAutoTest/B.txt\nAutoTest/C.txt");
    AddFile("Setting/AutoTest/A.txt",
            "\n{\n  target Login\n  click   Btn_A\t2\n}\nstray\n{\ntarget  Login -- first\nwait 1");
    AddFile("Setting/AutoTest/B.txt", "{ -- no brace alone\n--[[ open --]]\n{\n");
    AddFile("Setting/AutoTest/C.txt", "{\ntarget hidden\n}");
    // Loading happens inside the first Ins(), so the errors have to be announced before it.
    Testing::ExpectError("AutoTest/A.txt line6语法错误");
    Testing::ExpectError("AutoTest/B.txt line1语法错误");

    const auto cases = TestCaseData::Ins();
    EXPECT_EQ(cases->GetCount(), 2) << "the open comment hides the rest";
    const auto login = cases->GetCase("Login");
    ASSERT_TRUE(login);
    EXPECT_EQ(login->GetCmdString(), "click Btn_A 2\n");
    EXPECT_EQ(login->GetCmd(0)->line, 4);
    EXPECT_EQ(cases->GetCase(1)->name, " Login ") << "a comment takes no blanks along";
    EXPECT_EQ(cases->GetCase(1)->GetCount(), 1) << "a file's end closes the case";
    EXPECT_FALSE(cases->GetCase(-1) || cases->GetCase(2) || cases->GetCase("none") || login->GetCmd(1));
}

// ---- Levels

TEST_F(AutoTestTest, WalksTheLevels) {
    AddFile("Setting/Activities/SmallTower/SmallTower/SmallTowerLevel.txt", Towers);
    AutoTestLevel::testlst = {5, 1, 3};
    EXPECT_EQ(AutoTestLevel::GetFirst(), 1);
    EXPECT_EQ(AutoTestLevel::GetNext(1), 3);
    // 4 is not in the list, so it has no successor, although 5 is greater. 5 is the last one.
    EXPECT_EQ(AutoTestLevel::GetNext(4), -1);
    EXPECT_EQ(AutoTestLevel::GetNext(5), -1);
    EXPECT_THROW(AutoTestLevel::GetFirst(), Error);

    AutoTestLevel::testlst = {1, 2, 3, 7};
    EXPECT_EQ(AutoTestLevel::CheckNextExist(3), 3);
    // The level itself counts when it is listed, as 3 did; 5 is not, so 7 is next. Levels below
    // the answer are dropped from the list.
    EXPECT_EQ(AutoTestLevel::CheckNextExist(5), 7);
    EXPECT_THAT(AutoTestLevel::testlst, ElementsAre(7));
    AutoTestLevel::testDiff[1] = {1, 2, 3};
    // Here the given value does not count itself: after 1 comes 2, and after 3 nothing.
    EXPECT_EQ(AutoTestLevel::CheckNextDiffExist(1, 1), 2);
    EXPECT_EQ(AutoTestLevel::CheckNextDiffExist(1, 3), -1);

    EXPECT_EQ(AutoTestLevel::Ins()->GetSTLevelInfos().size(), 2u) << "those of EP are no levels";
    // Level 2 is the last one of Id 1, so the walk goes on with the first level of Id 2, whose map
    // is 7.
    EXPECT_EQ(AutoTestLevel::GetNextSTowerLevelInfo(1, 2)->MapId, 7);
    EXPECT_FALSE(AutoTestLevel::GetNextSTowerLevelInfo(2, 1) || AutoTestLevel::GetSmallTowerLevelInfo(0, 1));
    EXPECT_EQ(AutoTestLevel::Ins()->GetActivityInfo().at(0).ActName, "Boss");
}
