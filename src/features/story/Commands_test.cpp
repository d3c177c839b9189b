/*
 * Checks the commands of comic scripts in two ways: by playing them and looking for their effect,
 * and by reading their examples in the guide. A table pairs script lines with effects; one test
 * plays each pair in a script that already has a picture, a text and a girl, and strikes the
 * commands it used off the list of registered ones, so that a command without a case fails the
 * test. The effects are short because SetUp defines Lua functions for them. Two smaller tests look
 * at the scale of particles and at the end of scan lines.
 */
#include "engine/io/File.h"
#include "engine/render/Screen.h"
#include "engine/sound/Sound.h"
#include "engine/text/Text.h"
#include "features/story/script/CartoonFunc.h"
#include "features/story/script/Command.h"
#include "features/story/script/Reader.h"
#include "testing/ComicTest.h"

using namespace Game::Cartoon;
using namespace Testing;

namespace {
// Pairs a piece of script with the sign that it has worked. Places in the scripts are fractions of
// half the screen, counted from the centre: 0.25 0.5 comes out at 160, 180, which is 0.25 times
// 640 and 0.5 times 360. Durations such as 0.2 are short, so that a motion is over well within the
// seconds that a case is given.
struct Case {
    // More lines may follow after a line break. A command that leaves nothing to look at is
    // followed by a jump to section next, whose title shows that the script got past it. With
    // `wait choice` it is the other way round: the title must not appear, since nobody answers.
    std::string line;   // the command comes first
    // Some effects hold before the command has run, for example that a panel is hidden or that a
    // picture is shown. Those are joined to waiting(), which is true only once the script stands
    // at its last line. After `set hide pic` and `set show pic` the picture is as active as it was
    // at the start, so without waiting() the case would pass too early.
    std::string effect; // a Lua expression that becomes true, or the name of a sound that plays
};

// Each script has the picture `pic`, the text `txt` and a last line that waits for a tap. "next" is a section that
// writes a title. "no" before a sound means that it has ended.
const Case cases[] = {
    {"call backdrop (Cartoon/evening)", "named('backdrop') ~= nil"},
    {"goto section next", "titled()"},
    {"group pic txt as both", "screen:GetCartoonNow():GetObject('both')[1] ~= nil"},
    {"if choice ui.story.skip goto section next", "text(ui('UiRoot/PnlChoices/BtnChoice0/Text')) == 'Skip'"},
    {"if condition 4:3 goto section next", "waiting() and not titled()"},
    {"if choice ui.story.skip goto section next \n hide choice",
     "waiting() and not ui('UiRoot/PnlChoices'):IsActive()"},
    {"wait input \n goto section next", "touch() and titled()"},
    {"play fade pic 0 0.2 as fading \n wait play fading as \n goto section next", "titled() and color('pic').a == 0"},
    {"wait second 0.2 \n goto section next", "titled()"},
    {"wait choice \n goto section next", "stopped() and not titled()"},
    {"wait live2d girl \n goto section next", "event('girl') and titled()"},
    {"wait uiclose UI_Shop \n goto section next", "event('UI_Shop') and titled()"},
    {"wait uiclosegotosection UI_Shop", "closed('UI_Shop', 'next') and titled()"},
    {"wait updateend x \n goto section next", "titled()"}, // there is no update
    {"do update", "loadedMap == 2"},
    {"do destroyassetcache \n goto section next", "titled()"},
    {"print hello \n goto section next", "titled()"},

    {"load image UI/UI_Cartoon/story_talk_choice3 as new", "named('new'):Get('Engine.Image').sprite ~= nil"},
    {"load rawimage Cartoon/schoolyard as new", "named('new'):Get('Engine.RawImage').texture ~= nil"},
    {"load particle Particle/Hit as new", "named('new'):ChildCount() == 1"},
    {"load model Monster/Models/Slime as new", "named('new'):ChildCount() == 1"},
    {"load text as new", "text(named('new')) == ''"},
    {"load gameobject as new", "named('new'):IsActive()"},
    {"load title as new", "named('new') == ui('UiRoot/PnlTitle')"},
    {"load message as new", "named('new') == ui('UiRoot/PnlMessage')"},
    {"load messagetext as new", "named('new') == ui('UiRoot/PnlMessage/TxtMessage')"},
    {"load blackboard as new", "named('new') == ui('UiRoot/PnlBlackboard')"},
    {"load whiteboard as new", "named('new') == ui('UiRoot/PnlWhiteboard')"},
    {"load blackboardtext as new", "named('new') == ui('UiRoot/PnlBlackboard/TxtMessage')"},
    {"load menu as new", "named('new') == ui('UiRoot/PnlMenu')"},
    {"load ui UI_StoryFade", "UI.IsOpen('UI_StoryFade')"},
    {"load audiolistener", "screen.object:Get('Engine.AudioListener') ~= nil"},
    {"delete pic", "waiting() and not (named('pic') and named('pic'):IsActive())"},
    {"hide gameobject Bystander", "not Engine.Scene.Find('Bystander')"},

    {"play move pic 0.25 0.5 0.2", "isAt('pic', 160, 180)"},
    {"play moveto pic 0.5 -0.5 0.2", "isAt('pic', 320, -180)"},
    {"play movebycurve pic 0.5 0 0.2 arc 0.1", "isAt('pic', 320, 0)"},
    {"play movetobycurve pic 0.5 0 0.2 arc 0.1", "isAt('pic', 320, 0)"},
    {"play color pic 255 0 0 255 0.2", "color('pic').g == 0"},
    {"play fade pic 0.5 0.2", "color('pic').a == 0.5"},
    {"play scale pic 2 0.2", "named('pic').localScale.x == 2"},
    {"play scalex pic 2 0.2", "named('pic').localScale.x == 2"},
    {"play rotate pic 90 0.2", "isClose(named('pic').localAngles.z, 90)"},
    {"play rotate_r pic 90 0.2", "isClose(named('pic').localAngles.z, 90)"},
    {"play imagerect pic 0 0 0 0 0.25 0 0 0 0.2", "isClose(cut('_L'), 0.25)"},
    {"play onebyone txt ui.story.skip 50", "text(named('txt')) == 'Skip'"},
    {"play textfade txt ui.story.skip 0 1 0.2", "text(named('txt')) == 'Skip'"},
    {"play textfadenotaphla txt ui.story.skip 0 1 0.2", "text(named('txt')) == 'Skip'"},
    {"play speedline 0.5", "ui('Mask/Speedline'):IsActive()"},
    {"play blur 0.5", "ui('Mask/Blur'):IsActive()"},
    {"play cut 0.5", "ui('Mask/Cut'):IsActive()"},
    {"play diss pic pic 0.2 as dissolving \n wait play dissolving \n goto section next", "titled()"},

    {"play music 1", "Play_Music_Battle"},
    {"play sound 8200", "Play_Jump"},
    {"play soundinworld Play_Pickup", "Play_Pickup"},
    {"play voice girl1_start", "Play_Vo_Girl01_Start"},
    {"play live2dvoice 1_1 girl1_start", "Play_Vo_Girl01_Start"},
    {"play movie story/lanterns 1 0", "Engine.Scene.Find('LaunchMovie/LaunchMovie') ~= nil"},

    {"set position pic 0.5 0.5", "isAt('pic', 320, 180)"},
    {"set positionZ pic 0.5 0.5 3", "named('pic').position.z == 3"},
    {"set fixedposition pic 0.5 0.5", "isAt('pic', 320, 180)"},
    {"set localposition pic 0.5 0.5", "isAt('pic', 320, 180)"},
    {"set scale pic 2", "named('pic').localScale.x == 2"},
    {"set scalex pic 2", "named('pic').localScale.x == 2"},
    {"set globalscale pic 1", "named('pic').localScale.x > 0"},
    {"set rotation pic 90", "isClose(named('pic').localAngles.z, 90)"},
    {"set size pic 30 20", "size('pic').x == 30"},
    {"set fullscreen pic", "size('pic').x == 1280"},
    {"set fixedfullscreen pic", "size('pic').x >= 1280"},
    {"set fixedfullscreenh pic", "size('pic').x >= 1280"},
    {"set imagerect pic 0.25 0 0 0", "isClose(cut('_L'), 0.25)"},
    {"set imagerect pic 0.25 0 0 0 \n set imagerectend pic",
     "waiting() and named('pic'):Get('Engine.Graphic').material == nil"},
    {"set color pic 0 255 0 255", "color('pic').r == 0"},
    {"set fade pic 0.5", "color('pic').a == 0.5"},
    {"set order pic 7", "named('pic'):Get('Engine.Canvas').sortingOrder == 7"},
    {"load particle Particle/Hit as sparks \n set particleorder sparks 7",
     "named('sparks'):Child(0):Get('Game.Cartoon.CartoonParticleOrder') ~= nil"},
    {"set layer pic MP4", "named('pic').layer == Game.TimelineMgr.Layer"},
    {"set text txt ui.story.skip", "text(named('txt')) == 'Skip'"},
    {"set textalign txt upperleft", "tostring(named('txt'):Get('Engine.UiText').alignment) ~= ''"},
    {"set outline txt true 255 0 0 255", "named('txt'):Get('Engine.Outline').color.g == 0"},
    {"set ImgModify pic", "size('pic').x > 0"},
    {"set parent pic txt 0.5 0", "named('pic'):Parent() == named('txt')"},
    {"set hide pic", "not named('pic'):IsActive()"},
    {"set hide pic \n set show pic", "waiting() and named('pic'):IsActive()"},
    {"effect black pic 0 \n set effect txt", "named('txt'):Parent() == named('pic'):Parent()"},

    {"set speaker ui.story.skip", "text(ui('UiRoot/PnlMessage/ImgSpeaker/Text')) == 'Skip'"},
    {"set title ui.story.skip", "titled()"},
    {"set history ui.story.skip -1 none", "screen.lstHistory[0].msg == 'Skip'"},
    {"set skipshow false", "not ui('UiRoot/PnlSkip'):IsActive()"},
    {"set hidemenu 0", "not ui('UiRoot/PnlMenu'):IsActive()"},
    {"play music 1 \n set music stop 0", "no Play_Music_Battle"},
    {"play sound 8200 as jump \n set sound stop jump", "no Play_Jump"},
    {"set soundstate Place Roof", "waiting()"},
    {"play sound 8200 \n set allsoundstop", "no Play_Jump"},
    {"set audiovolume music 0.5 0", "isClose(Game.Audio.GetVolume(Game.Audio.TAudio.Music), 0.5)"},
    {"play sound 8200 as jump \n set audioparam jump Pitch 1 0", "waiting()"},
    {"set ignoreglobalmusic 1", "Manager.IgnoreGlobalMusic"},
    {"set motionvoice 0", "screen:GetCartoonNow().isMuteMotionVoice"},
    {"set plotboom 3", "mood == 3"},
    {"set config colour 5", "Manager.GetCartoonTempConfig('colour') == 5"},
    {"set canspeedmode 0", "not Manager.CanSpeedMode"},
    {"set endskipmode", "waiting() and not Manager.IsSkipMode"},
    {"set revertcameramask", "Engine.Camera.Main().layers ~= 0"},
    {"set revertcameramask \n set disablecameramask", "waiting() and Engine.Camera.Main().layers == 0"},
    {"set aspectmatch false", "not screen.object:Get('Game.AspectFitter').Apply"},
    {"set bloomeffect false", "not Game.CanvasCamera.Camera.hasHdr"},
    {"set autoplaywaittime ui.story.skip 2", "isClose(screen.cartoonAutoPlay.autoPlayWaitTime, 0.4)"},

    {"effect black pic 0", "inFront('CartoonBlack')"},
    {"effect blur pic 0 2 90", "inFront('CartoonBlur')"},
    {"effect blurback pic 0 2 90", "inFront('CartoonBlur')"},
    {"effect whiteblur 5 0.2 as mask \n wait play mask \n goto section next", "titled()"},
    {"effect whiteblurback 5 0.2 as mask \n wait play mask \n goto section next", "titled()"},
    {"effect blackblur 5 0.2 as mask \n wait play mask \n goto section next", "titled()"},
    {"effect blackblurback 5 0.2 as mask \n wait play mask \n goto section next", "titled()"},
    {"effect scanline girl", "girlsCamera():Get('Game.Cartoon.CartoonScanline') ~= nil"},
    {"effect scanline girl \n effect endscanline girl",
     "waiting() and not girlsCamera():Get('Game.Cartoon.CartoonScanline')"},
    {"effect black pic 0 \n effect end", "waiting() and not inFront('CartoonBlack')"},
    {"effect shake pic 0.1 0.1 10 9", "named('pic'):Parent() ~= ui('Root')"},
    {"effect shake pic 0.1 0.1 10 9 \n effect stopshake pic", "waiting() and named('pic'):Parent() == ui('Root')"},
    {"effect shakephone", "waiting()"},

    {"load live2d 1 1 as new", "model('new') ~= nil"},
    {"load SameNewlive2d 1 1 as new", "model('new') ~= nil and model('new') ~= model('girl')"},
    {"hide live2ds 1 1", "not named('girl'):IsActive()"},
    {"play motion girl Mgirl01_look", "model('girl').lastMotionPlay == 'Mgirl01_look'"},
    {"play sequence girl Mgirl01_look Mgirl01_stretch", "model('girl').lastMotionPlay == 'Mgirl01_look'"},
    {"play parameter girl PARAM_ANGLE_X 10 0.2", "isClose(parameter('PARAM_ANGLE_X'), 10)"},
    {"set l2dInMirror girl true", "isClose(slot().Image.object.localAngles.y, 180)"},
    {"set l2dbodyeffect girl true", "materials() == 2"},
    {"set l2dmaterial girl 1 4 1", "materials() == 1"},
    {"set lookat girl 0.5 0.5", "model('girl').l2dLookAt.lookPos ~= nil"},
    {"set lookto girl 0.5 0.5", "model('girl').l2dLookAt.lookToPos ~= nil"},
    {"set parameter girl PARAM_ANGLE_X 10", "isClose(parameter('PARAM_ANGLE_X'), 10)"},
    {"set stand girl Mgirl01_wave", "model('girl').standMotion.motion == 'Mgirl01_wave'"},
    {"set spinekeyword girl GLOW 1", "renderer().sharedMaterials[0]:HasKeyword('GLOW')"},
    {"set animator_enabled girl false \n wait second 0.2 \n goto section next", "titled() and not animates()"},
    {"set Live2DEffect girl Heart true", "waiting()"},
    {"set touchheadonce girl \n wait live2d TouchHead \n goto section next", "patted() and titled()"},
    {"play live2dvoice 1 girl1_start \n set automouth 1 0", "waiting() and not model('girl').mouthInput.enabled"},

    {"story , , , -1   ui.story.skip", "text(ui('UiRoot/PnlMessage/TxtMessage')) == 'Skip'"},
};

// Adds the Lua side of the table to the comic fixture: functions that the effects call, and
// replacements for game functions that keep what they were given.
struct CommandsTest : ComicTest {
    // Compares whole names. The list of playing sounds has paused ones in it too, so a sound that
    // is merely paused still counts, and an effect with "no" needs it to be gone.
    static bool Sounds(const std::string& name) {
        return std::ranges::count(Engine::Sound::AllPlaying(), name, &Engine::Sound::Playing::name) > 0;
    }

    void SetUp() override {
        // The base goes first, since the chunk below already needs Lua running and a scene for its
        // new object.
        ComicTest::SetUp();
        // LoadById and GirlMoodBoom are replaced, so that `do update` shows as loadedMap == 2 and
        // `set plotboom 3` as mood == 3. touch, event and closed act and then return true, so that
        // `and` can join them to a look at the result. patted gives false until the region for
        // patting is shown, and only then reports the pat. isClose allows 0.01, since motions and
        // angles end in rounded floats. Bystander is there for the command that hides it.
        RunLua(R"(
            Manager = Game.CartoonMgr
            Engine.Scene.New('Bystander')
            Map.LoadById = function(id) loadedMap = id end
            GirlCommon.GirlMoodBoom = function(value) mood = value end
            function isClose(a, b) return math.abs(a - b) < 0.01 end
            function model(name) return named(name):Get('Game.Live2DModel') end
            function parameter(name) return named('girl'):Get('Engine.Live2DBody'):Parameter(name).value end
            function color(name) return named(name):Get('Engine.Graphic').color end
            function size(name) return named(name):Get('Engine.UiRect').size end
            function cut(side) return named('pic'):Get('Engine.Graphic').material:GetFloat(side) end
            function isAt(name, x, y)
                local place = named(name):Get('Engine.UiRect').anchoredPosition
                return isClose(place.x, x) and isClose(place.y, y)
            end
            function inFront(effect)
                local camera = Game.Cartoon.UI_CartoonEffect.Ins.effectCamera
                return camera.object:Get('Game.Cartoon.' .. effect) ~= nil
            end
            function girlsCamera() return Game.Live2DMgr.GetFirstActiveGirl(1).renderCamera.object end
            function slot() return Game.Live2DRTRenderer.GetSlot(model('girl').Interface) end
            function renderer() return model('girl').renderController:Renderers()[0]:Shown() end
            function materials() return #renderer().sharedMaterials end
            function animates() return model('girl').animators.baseAnimator.enabled end
            function patted()
                local isAsked = ui('UiRoot/TouchHead/Region'):IsActive()
                if isAsked then GirlLogic.HeadTouched(1, 2) end
                return isAsked
            end
            function titled() return text(ui('UiRoot/PnlTitle/ImgBG/Text')) == 'Skip' end
            function stopped() return screen:GetCartoonNow():IsWaiting() end
            function waiting() return screen:CurrStep() == lastLine end
            function touch() screen:GetCartoonNow():OnTouch() return true end
            function event(name) screen:GetCartoonNow():OnEvent(name) return true end
            function closed(name, section) Manager.OnUiClosed(name, section) return true end)");
    }
};

TEST_F(CommandsTest, ParticlesAreSmallerOnWideScreens) {
    // This is a screen of 2:1, the next one of 16:9, where particles keep their full size. 16/9
    // divided by 2 is about 0.889, close to the 0.89 expected here.
    Engine::Screen::SetResolution(2160, 1080);
    EXPECT_EQ(Eval<float>("Game.Utils.CartoonPaticalScale()"), 0.89f);
    Engine::Screen::SetResolution(1920, 1080);
    EXPECT_EQ(Eval<float>("Game.Utils.CartoonPaticalScale()"), 1);
}

TEST_F(CommandsTest, ScanLinesEndWithTheComicAlsoWhenTheGirlHasLeft) {
    Play("load live2d 1 1 as girl\n effect scanline girl\n wait input");
    // Makes sure that the scan lines were there; otherwise their absence at the end would prove
    // nothing.
    ASSERT_TRUE(Comes("girlsCamera():Get('Game.Cartoon.CartoonScanline') ~= nil"));
    // The camera is kept in a Lua global first, because girlsCamera() looks for an active girl and
    // can't find this one after she is switched off. End comes last, so the clearing up has to
    // reach her camera without her being active.
    RunLua("camera = girlsCamera()  Game.Live2DMgr.GetFirstActiveGirl(1).activeSelf = false  Manager.Ins:End()");
    StepFrames();
    EXPECT_TRUE(Eval<bool>("camera:Get('Game.Cartoon.CartoonScanline') == nil"));
}

// The cases run one after the other in the same game, so what one of them leaves behind meets the
// next. Therefore the title is emptied before each play, and sounds and switches are put back
// after it.
TEST_F(CommandsTest, EveryCommandActsOnTheScreen) {
    // Starts with the names of all registered commands. Each case strikes out those it uses, and
    // what is left at the end has no case.
    std::set<std::string, std::less<>> missing;
    for (const CommandKind* kind : CartoonRegister::All()) missing.emplace(kind->name);
    for (const auto& [line, effect] : cases) {
        // Puts the script line into the message of each failure below, as one test runs the whole
        // table.
        SCOPED_TRACE(line);
        // The picture, the text and the girl are loaded for each case, needed or not, so that the
        // table can use their names without loading them. The closing wait keeps the comic open
        // while the effect is looked for.
        const std::string lines =
            "load rawimage Cartoon/evening as pic\n load text as txt\n load live2d 1 1 as girl\n" + line +
            "\n wait input";
        // The title's text outlives a play, so a Skip from the case before would make titled()
        // true at once. lastLine is the line of the closing wait: a case of one line gives 4 line
        // breaks, and 4 + 2 is 6, the fifth of these lines plus one for the line `section start`
        // that comes before them.
        RunLua("ui('UiRoot/PnlTitle/ImgBG/Text'):Get('Engine.UiText').text = ''  lastLine = " +
               std::to_string(std::ranges::count(lines, '\n') + 2));
        // Section next stands behind the closing wait, so a script gets there by a jump or by a
        // tap, not by simply running on. Its own wait keeps the title on the screen while the
        // effect is checked.
        Play(lines + "\n section next \n set title ui.story.skip \n wait input");
        // The beginning of the effect chooses the kind of check: the name of a sound, the name
        // after "no ", or a Lua expression. For "no Play_Jump", substr(3) cuts off "no " and
        // leaves Play_Jump. A sound may take 3 seconds to start, as the objects are loaded before
        // it, and 1 second to be gone.
        if (effect.starts_with("Play_"))
            EXPECT_TRUE(StepUntil([&] { return Sounds(effect); }, 3));
        else if (effect.starts_with("no Play_"))
            EXPECT_TRUE(StepUntil([&] { return !Sounds(effect.substr(3)); }, 1));
        else
            EXPECT_TRUE(Comes(effect, 3));
        // End tells the end of the play, which is counted below. IgnoreGlobalMusic is static and
        // one case switches it on, so it is put back by hand before the next case.
        RunLua("Manager.StopPlayVoice() Manager.Ins:End() Manager.IgnoreGlobalMusic = false");
        // Follow-up lines count as well: a case with `set hide pic` and `set show pic` covers both
        // commands.
        for (const std::string& part : Engine::Text::Split(line, "\n")) {
            // Lines after the first begin with a space. Drop leaves out the empty word before it,
            // so words[0] is the command.
            const auto words = Engine::Text::Split(part, " ", Engine::Text::Empty::Drop);
            missing.erase(words[0]);
            // A command is registered under its first word, like `goto`, or under its first two
            // joined, so `play move` is struck out as playmove. Both forms are tried, since
            // erasing a name that isn't in the set does nothing.
            if (words.size() > 1) missing.erase(words[0] + words[1]);
        }
    }
    // One end for each play adds up to the number of cases; a script that never began or told its
    // end twice would upset the sum.
    EXPECT_EQ(ends, std::size(cases));
    // A new command fails here, with its name in the message, until the table has a case for it.
    EXPECT_THAT(missing, testing::IsEmpty());
}

// The guide's last column has an example of each command.
TEST_F(CommandsTest, TheGuideShowsEveryCommand) {
    // All examples go into one script under a single section, so one reading covers them.
    std::string script = "section start\n";
    std::set<std::string> shown;
    std::istringstream guide(Engine::File::ReadText("docs/comic-commands.md"));
    for (std::string line; std::getline(guide, line);) {
        // Only table rows that begin with a code span describe a command; headings, rulers and
        // prose are passed over.
        if (!line.starts_with("| `")) continue;
        // Splitting at the backticks leaves the example second to last: a row that ends in `set
        // hide pic` gives that text and then the closing bar. The string is copied, as the list of
        // pieces is gone after this statement.
        const std::string example = Engine::Text::Split(line, "`").end()[-2];
        script += example + "\n";
        const auto words = Engine::Text::Split(example, " ");
        // The same two forms of a name as above: the first word alone, and if that isn't
        // registered, the first two joined. An example of one unknown word makes at(1) throw,
        // which fails the test too.
        const auto* kind = CartoonRegister::Find(words[0]);
        if (!kind) kind = CartoonRegister::Find(words[0] + words.at(1));
        // An example must belong to a registered command, so a row for a command that was renamed
        // or removed is reported with its text.
        ASSERT_TRUE(kind) << line;
        shown.emplace(kind->name);
    }
    AddFile("Setting/Cartoon/guide.txt", script);
    CartoonFunc::Init(/*force=*/false);
    // The script is read but not played, so the examples may name objects that no line loads; only
    // their form has to be right.
    EXPECT_TRUE(Reader::Read("Cartoon/guide.txt")); // a mistake is logged with its line
    // The other direction: the loop above finds rows without a command, this one finds commands
    // without a row.
    for (const CommandKind* kind : CartoonRegister::All())
        EXPECT_TRUE(shown.contains(std::string(kind->name))) << kind->name;
}
} // namespace
