/*
 * Plays through the message layer as scripts use it: most tests call Game.MessageBox from Lua, let
 * frames or seconds pass, tap buttons, and compare the visible texts or the notes that the
 * answering actions left behind. The fixture provides a player with diamonds and the Lua names
 * that the calls share. Reading the notes also empties them, so each check sees only what came
 * since the last one. Expected times follow from the durations in the panels' code, so a change
 * there can break tests here.
 */
#include "engine/input/Input.h"
#include "engine/render/Screen.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Controls.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/InputField.h"
#include "engine/ui/UiText.h"
#include "game/account/Player.h"
#include "game/assets/AssetCache.h"
#include "game/ui/CanvasCamera.h"
#include "game/ui/dialogs/Blocking.h"
#include "game/ui/dialogs/MessageBox.h"
#include "game/ui/widgets/Panels.h"
#include "testing/UiTest.h"

using namespace Engine;
using namespace Game;
using namespace Testing;

namespace {
struct MessageBoxTest : UiTest {
    void SetUp() override {
        UiTest::SetUp();
        AssetCache::Init();
        Player::me = std::make_shared<Player>();
        // Together 120, on which the FreeDiamond forms rest: 30 are paid from the free ones alone,
        // 110 take 100 free and 10 paid, and 121 can't be paid.
        Player::me->moneyLst = {{3, 100}, {12, 20}}; // free and paid diamonds
        RunLua("Box = Game.MessageBox  no, yes = noting('no'), noting('yes')  icon = 'BG/bg_loading01.png'");
    }

    // The prefix goes before the first call only; further calls in the same string need their own
    // "Box.".
    void Call(const std::string& call) {
        RunLua("Box." + call);
        StepFrames();
    }

    // All texts that can be seen on a panel, joined by "|".
    static std::string Shown(std::string_view panel) {
        // The texts come in the order in which AllBelow finds them, so the expected strings depend
        // on the order of objects in the panel. A text under a hidden parent counts as unseen, and
        // a panel with nothing to see gives "".
        std::vector<std::string> texts;
        for (const Ref<UiText>& text : Find(panel)->AllBelow<UiText>())
            if (text->IsActive() && !text->Text().empty()) texts.push_back(text->Text());
        return Text::Join(texts, "|");
    }

    void Choose(const std::string& panel, const std::string& button) { Tap(panel + "/ImgBG/PnlOptions/" + button); }
};
} // namespace

TEST_F(MessageBoxTest, EachFormShowsItsOwnBlocksWhateverCameBefore) {
    const std::pair<std::string, std::string> forms[] = {
        {"Dialog('T', 'c')", "T|c"},
        {"Dialog('T', 'c', 'Yes', yes)", "T|c|Yes"},
        {"Dialog('T', 'c', 'No', no, 'Yes', yes)", "T|c|No|Yes"},
        {"DialogWithItem('T', 'c', 'No', no, 'Yes', yes, icon, icon, 'x3')", "T|c|x3|No|Yes"},
        {"DialogWithToggleTip('T', 'c', 'No', no, 'Yes', yes, 'never', note)", "T|c|never|No|Yes"},
        {"DialogWithToggleTip('T', 'c', 'No', no, 'Yes', yes, '', note)", "T|c|Don't ask again|No|Yes"},
        {"DialogWithSimpleTip('T', 'c', 'tip', 'Yes', yes)", "T|c|tip|Yes"},
        {"DialogWithCash('T', 'up', 'down', 'No', no, 'Yes', yes, '50')", "T|up|down|<color=#000000>50</color>|No|Yes"},
        {"DialogWithCash('T', 'up', 'down', 'Buy', yes, icon, '60')", "T|up|down|Buy|60"},
        {"DialogGacha('T', 'a', 'b', '', 'No', no, 'Yes', yes)", "T|<color=#000000>ab</color>|No|Yes"},
        {"PayDiamond('T', 'No', no, 'Yes', yes)", "T|This takes paid diamonds only.|No|Yes"},
        {"LackDialog('T', 1, 2, icon, icon, 'No', no, 'Yes', yes, 'Lack')", "T|Lack|1   |2   |No|Yes"},
        {"FreeDiamond('T', 30, 'No', no, 'Yes', yes)", "T|Price|30|0|No|Yes"},
        {"FreeDiamond('T', 110, 'No', no, 'Yes', yes)", "T|Price|100|10|No|Yes"},
        {"FreeDiamond('T', 121, 'No', no, '', nil)", "T|<color=#000000>You don't have enough diamonds.</color>|No"}};
    // Every form follows every form, itself included: 15 times 15 pairs. A block that one form
    // leaves switched on shows up as an extra text in the next.
    for (const auto& [before, unused] : forms)
        for (const auto& [form, texts] : forms) {
            // Both dialogs open in one script without a frame between them, so the second has to
            // clear away the first by itself.
            RunLua("Box." + before + " Box." + form);
            EXPECT_EQ(Shown("PanelBox"), texts) << form << " after " << before;
        }
}

// On the finished picture, before a window and while the game blocks the screen.
TEST_F(MessageBoxTest, DialogsAreSeenAndTakeClicks) {
    CanvasCamera::Initialize();
    // Larger than the screen and pure red, so the sampled pixel shows whether anything lies over
    // it. Its button would take the click if the dialog didn't lie in front.
    const auto window = Add(R"({"components": [{"type": "UiRect", "size": [3000, 3000]},
                                               {"type": "Image", "color": [1, 0, 0, 1]}, {"type": "Button"}]})");
    CanvasCamera::ShowPanel(canvas);
    StepSeconds(2); // the start's fade
    const auto middle = [] {
        StepFrames();
        return RenderTexture::Screen().Pixel(Screen::Width() / 2, Screen::Height() / 2 + 120); // above the text
    };
    EXPECT_EQ(middle(), Color::Red);

    Call("Dialog('T', 'c', 'Yes', yes)");
    Blocking::Show(10, /*bForceHideMask=*/false);
    // Red has no green in it, and merely darkening the window would add none, so the green must
    // come from the board.
    EXPECT_GT(middle().g, 0.05f) << "the dialog's board covers the window, which is all red";
    const Vec2 button = Panels::ScreenPoint(Find("PanelBox/ImgBG/PnlOptions/BtnOpt2"));
    std::vector<UiHit> hits;
    EventSystem::Cast(button, hits);
    ASSERT_FALSE(hits.empty());
    // The foremost hit may be a child of the button, such as its caption, hence the search
    // upwards.
    EXPECT_EQ(hits.front().object->Above<Button>()->Object()->Name(), "BtnOpt2");
    MessageBox::HideDialog();
    Blocking::Hide();
    EXPECT_EQ(middle(), Color::Red);
}

TEST_F(MessageBoxTest, AButtonAnswersOnceAndMayAskAgain) {
    // The action opens the next dialog from within the click. If the box were hidden after the
    // action instead of before it, the second question would vanish at once.
    Call("Dialog('T', 'first', 'No', no, 'Yes', function() note('first') Box.Dialog('T', 'second', 'Yes', yes) end)");
    Choose("PanelBox", "BtnOpt2");
    EXPECT_EQ(Shown("PanelBox"), "T|second|Yes");
    Choose("PanelBox", "BtnOpt2");
    EXPECT_EQ(Notes(), "first, yes");
    EXPECT_FALSE(MessageBox::IsDialogShow());
}

TEST_F(MessageBoxTest, QuestionsOfDifferentPanelsEachKeepTheirAnswer) {
    // The later Dialog call takes this one's place, so its action must not appear in the notes.
    RunLua("Box.Dialog('T', 'replaced', 'Yes', noting('replaced'))");
    Call("ClubJoin('5', '9', 'No', no, 'Yes', noting('club'))  Box.Input('T', '', noting('input'))");
    Call("Dialog('T', 'c', 'Yes', noting('dialog'))");
    Choose("PanelInput", "BtnSure");
    Choose("PanelBox", "BtnOpt2");
    Choose("PanelClubJoin", "BtnSure");
    // The answers come in another order than the questions, which would expose an action shared
    // between panels. The space after "input" is there because nothing was typed and the action
    // got an empty text.
    EXPECT_EQ(Notes(), "input , dialog, club 5|9");
}

TEST_F(MessageBoxTest, OnlyThePriceFormClosesAtATapBesideIt) {
    for (const auto& [form, stays] : {std::pair{"DialogWithCash('T', '', '', 'Buy', yes, icon, '1')", false},
                                      std::pair{"Dialog('T', 'c', 'Yes', yes)", true}}) {
        Call(form);
        // The same spot beside the box for both forms; only the second value of the pair tells
        // whether the dialog should survive it.
        Press(Vec2{600, 300});
        Lift();
        EXPECT_EQ(MessageBox::IsDialogShow(), stays) << form;
    }
}

TEST_F(MessageBoxTest, TheCheckBoxReportsToItsOwnDialogOnly) {
    // The first dialog is still open when the second replaces it. A listener that was added
    // instead of exchanged would note "old" again at the second tap, and a tick left over from the
    // first would make that tap report false.
    for (const std::string name : {"old", "new"}) {
        Call("DialogWithToggleTip('T', 'c', 'No', no, 'Yes', yes, '', noting('" + name + "'))");
        Tap("Viewport/Tip");
        EXPECT_EQ(Notes(), name + " true");
    }
}

TEST_F(MessageBoxTest, ToastsComeOneByOneAlsoWhilePaused) {
    Time::SetScale(0);
    // With game time at a standstill the second "a" counts as a repeat and is dropped, like the
    // empty text. That leaves "a" and "b" for one panel and "f" for the other.
    RunLua("for _, text in ipairs{'a', 'a', '', 'b'} do Box.Simple(text) end  Box.FightMsg('f')");
    ASSERT_TRUE(StepUntil([] { return !Shown("PanelSimple").empty(); }));
    EXPECT_EQ(Shown("PanelSimple"), "a");
    EXPECT_EQ(Shown("PanelFight"), "f");
    StepSeconds(0.6);
    EXPECT_EQ(Shown("PanelSimple"), "a|b");
    // Short simple toasts last 1.5 + 1 s and fight toasts 1 + 0.5 s, so five seconds outlast them
    // all, provided they run in real time.
    StepSeconds(5);
    EXPECT_EQ(Shown("UI_MessageBox"), "");
}

TEST_F(MessageBoxTest, AToastOfTwoLinesStandsUntilItIsRead) {
    Call("Simple('Saved.')  Box.Simple(string.rep('word ', 12))");
    // "Saved." is gone after 1.5 + 1 = 2.5 s. The other text has 60 bytes and stands for 1.5 + 35
    // * 0.06 = 3.6 s, so at 3 s it hasn't begun to fade.
    StepSeconds(3);
    EXPECT_EQ(Shown("PanelSimple").substr(0, 5), "word ") << "the short one is gone";
    const auto toasts = Find("PanelSimple")->AllBelow<CanvasGroup>();
    // An alpha of exactly 1 means that the fade hasn't started.
    EXPECT_EQ(std::ranges::count_if(toasts, [](const auto& toast) { return toast->IsActive() && toast->alpha == 1; }),
              1);
}

TEST_F(MessageBoxTest, LongTextsAreShownWhole) {
    Call("Dialog('T', string.rep('word ', 100), 'Yes', yes)");
    const Ref<UiText> text = Find<UiText>("PanelBox/ImgBG/ScrContent/Viewport/Text");
    EXPECT_EQ(text->ShownCharacters(text->Text()), 500);

    // One that is higher than the window scrolls.
    Call("Dialog('T', string.rep('word ', 1000), 'Yes', yes)");
    EXPECT_EQ(text->ShownCharacters(text->Text()), 5000);
    EXPECT_LE(Find<UiRect>("PanelBox/ImgBG")->Height(), 720);

    // Toasts grow, too, and wait until there is room.
    RunLua("for i = 1, 5 do Box.Simple(i .. string.rep(' word', 15)) end");
    // Each text has 1 + 15 * 5 = 76 bytes and stands for about 4.6 s, so after two seconds none
    // has gone and the number on screen is limited by room alone.
    StepSeconds(2);
    std::vector<Rect> places;
    for (const Ref<UiText>& toast : Find("PanelSimple")->AllBelow<UiText>()) {
        if (!toast->IsActive()) continue;
        EXPECT_EQ(toast->ShownCharacters(toast->Text()), 76);
        const auto rect = toast->Object()->Parent()->Get<UiRect>();
        // The toasts differ in pivot, not in position, so the lower edge has to be worked out from
        // both.
        places.push_back({0, rect->AnchoredPosition().y - rect->Height() * rect->Pivot().y, 1, rect->Height()});
    }
    ASSERT_EQ(places.size(), 2);
    EXPECT_LE(places[0].YMax(), places[1].yMin);
    EXPECT_LE(places[1].YMax(), 360) << "the window's upper edge";
    // The last text gets its turn only when earlier ones have faded, hence the long limit.
    EXPECT_TRUE(StepUntil([] { return Shown("PanelSimple").find("5 word") != std::string::npos; }, 40));
}

TEST_F(MessageBoxTest, TheInputBoxStartsEmptyAndHandsItsTextOver) {
    Call("Input('Name', 'hint', noting('got'))");
    // Typed and then cancelled. Were the field not emptied at the next opening, the result would
    // be "lostMira".
    Find<InputField>("PanelInput/ImgBG/Input")->Type("lost");
    Choose("PanelInput", "BtnCancel");
    Call("Input('Name', 'hint', noting('got'))");
    // Works only because Input selects the field when it opens the box.
    InputFeed::Type("Mira"); // without a tap first
    StepFrames();
    Choose("PanelInput", "BtnSure");
    EXPECT_EQ(Notes(), "got Mira");
    EXPECT_FALSE(MessageBox::IsInputShow());

    Call("Input('Name', 'hint', noting('got'))");
    InputFeed::Type("Tomo\n"); // the enter key confirms
    StepFrames(2);
    EXPECT_EQ(Notes(), "got Tomo");
}

TEST_F(MessageBoxTest, TheBannerGoesByWeightAndSurvivesBeingHidden) {
    // Both are due at once and fall into the same batch, where the weight decides and not the
    // order of the calls. The light one is to be shown twice.
    RunLua("Box.Broadcast('light', 1, 2, 1)  Box.Broadcast('heavy', 5)");
    StepSeconds(1);
    EXPECT_EQ(Shown("PanelBroadcast"), "heavy");
    // Cuts the heavy text short after about 1 s of its 5.5. If the routine still counted as
    // running, the banner would stay blocked and the light text wouldn't appear.
    Find("PanelBroadcast")->SetActive(false);
    StepSeconds(1);
    EXPECT_EQ(Shown("PanelBroadcast"), "light");
    // The light text's first showing ends at about 6.5 s and its second at about 12 s. The checks
    // at 9 and 13 s therefore see the second showing and then the empty banner.
    StepSeconds(7);
    EXPECT_EQ(Shown("PanelBroadcast"), "light");
    StepSeconds(4);
    EXPECT_EQ(Shown("PanelBroadcast"), "");
}

TEST_F(MessageBoxTest, AnAchievementPopsUpForAWhile) {
    Call("Achieve('First steps')");
    // A pop-up lives for 0.2 + 3 = 3.2 s, so the two checks at 3 and 3.5 s lie on either side of
    // its end.
    StepSeconds(3);
    EXPECT_EQ(Shown("PanelAchieve"), "First steps");
    StepSeconds(0.5);
    EXPECT_EQ(Shown("PanelAchieve"), "");
}

TEST_F(MessageBoxTest, TheReconnectBoxKeepsAwayJustAfterItClosed) {
    Call("ShowOrHideReconnect(true)");
    EXPECT_TRUE(Eval<bool>("Box.IsReconnectShow() and RemindManager.isReconnectShown"));
    Choose("PanelCommunication", "BtnOpt1");
    MessageBoxCommunication::ShowReconnectSafe();
    EXPECT_FALSE(MessageBox::IsReconnectShow());
    // Long enough to outlast the interval that ShowReconnectSafe keeps after a closing, which
    // counts in game time.
    StepSeconds(20, 0.25);
    MessageBoxCommunication::ShowReconnectSafe();
    EXPECT_TRUE(MessageBox::IsReconnectShow());
}

TEST_F(MessageBoxTest, ClubDialogsAnswerWithTheChoice) {
    // Without an action the "No" button is hidden, so its caption is missing from the expected
    // texts.
    Call("ClubChange('A', 'B', 'No', nil, 'Yes', yes)");
    EXPECT_EQ(Shown("UI_ClubBox"), "Member|A|B|Yes");
    Tap("PanelClubChange/ImgBG/Member/Toggle2");
    Choose("PanelClubChange", "BtnSure");
    Call("ClubChange('A', '', 'No', no, 'Yes', yes)");
    Choose("PanelClubChange", "BtnCancel");
    Call("ClubPosChange(2, 'A', 'B', 'No', no, 'Yes', yes)");
    Choose("PanelClubPosChange", "BtnSure");
    Call("ClubJoin('5', '9', 'No', no, 'Yes', yes)");
    Choose("PanelClubJoin", "BtnSure");
    // Read once at the end, so the order and number of answers are checked too. Cancelling passes
    // no choice along, while the others hand over the chosen toggle, the given position or the two
    // join values.
    EXPECT_EQ(Notes(), "yes 2, no, yes 2, yes 5|9");
}

TEST_F(MessageBoxTest, TheLayerIsMadeAgainAfterItsSceneHasEnded) {
    Call("Simple('old')");
    // The static references outlive the layer. They have to count as empty once their objects are
    // destroyed, or MessagePanel would return the dead panel instead of building a new one.
    Scene::DestroyNow(Find("UI_MessageBox"));
    Call("Simple('new')");
    StepSeconds(0.5);
    EXPECT_EQ(Shown("PanelSimple"), "new");
}

TEST_F(MessageBoxTest, ARoomServerCreatesNothing) {
    App::SetServer(true);
    // Inactive objects count as well, so a panel that was created and merely hidden would be
    // noticed.
    const std::size_t objects = Scene::AllObjects(Include::Inactive).size();
    RunLua(R"(
        Box.Simple('a')  Box.FightMsg('a')  Box.Dialog('T', 'c')  Box.Input('T', '', yes)  Box.Achieve('a')
        Box.Broadcast('a')  Box.ShowOrHideReconnect(true)  Box.ClubJoin('', '', '', no, '', yes)  Box.ClearDialog()
        Box.ResetCamera()  Game.Blocking.Show(1)  Game.Loading.Show(nil)  Game.UI_Fade.Init()
        Game.UI_DownloadBubble.Open())");
    EXPECT_EQ(Scene::AllObjects(Include::Inactive).size(), objects);
}
