/*
 * Plays the entry screen in simulated time and checks what the player sees, from the launch
 * notices to the login. EntryFlow loads the real scene with a chosen language and lets the flow
 * run by itself. PatchScreen instead halts the flow at the update node, so that a test can set the
 * updater's state by hand, and Intro adds the comic and the film to that screen. Files and phone
 * answers have to be in place before the scene is loaded or the step that reads them.
 */
#include "app/startup/App.h"
#include "app/startup/entry/Entry.h"
#include "app/startup/entry/EntryComicsAnimation.h"
#include "app/startup/entry/LoginNode.h"
#include "app/startup/entry/NoticeNode.h"
#include "app/startup/entry/WwiseResLoading.h"
#include "app/startup/patcher/Progress.h"
#include "app/startup/patcher/Updater.h"
#include "app/startup/patcher/UpdaterIntroduce.h"
#include "app/startup/versions/UpdaterDB.h"
#include "app/startup/versions/VersionControl.h"
#include "app/startup/versions/VersionRecords.h"
#include "core/events/Timer.h"
#include "engine/device/Device.h"
#include "engine/device/PhoneStandIn.h"
#include "engine/io/File.h"
#include "engine/io/Settings.h"
#include "engine/render/Texture.h"
#include "engine/scene/App.h"
#include "engine/scene/Scene.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiText.h"
#include "features/story/video/PlayVideo.h"
#include "game/audio/Audio.h"
#include "game/audio/SoundManager.h"
#include "game/maps/Map.h"
#include "game/package/Dir.h"
#include "game/package/PackageInfo.h"
#include "game/package/PermissionManager.h"
#include "game/utils/Utils.h"
#include "testing/UiTest.h"

using namespace Game;
using namespace Game::Update;
using namespace Testing;
using Engine::Scene;

namespace {
// The sample's entry scene, started from the content's folder. The login screen is left out.
struct EntryFlow : UiTest {
    void SetUp() override {
        AddFile("Lua/Lobby.lua", "Lobby = {OpenLogin = function() end}");
        for (const std::string language : {"zh_CN", "ko_KR"})
            AddFile("Setting/Language/generate/" + language + ".txt", "STR\tSTR\nkey\ttext\nkey\tvalue\n");
        // Start waits for an instance to appear; one left by an earlier test would end that wait
        // too soon.
        PackageInfo::Instance.reset();
    }

    // The hook is set before the scene loads, so the language already holds when the entry
    // routines first ask for it. It captures the language by value, as it outlives this call.
    static void Start(LangType language, const char* scene = "Entry") {
        PackageInfo::adjust = [language](PackageInfo& package) { package.langType = language; };
        Scene::LoadNow(scene);
        ASSERT_TRUE(WaitUntil([] { return PackageInfo::Instance != nullptr; }));
    }

    // Frames of a tenth of a second carry the flow through the notices' long waits in few steps.
    static bool ReachesLogin() {
        return WaitUntil([] { return EntryMgr::curType() == ENodeType::Login; }, /*frameSeconds=*/0.1);
    }

    static bool Shows(std::string_view path) {
        return StepUntil([&] { return IsShown(path); }, /*maxSeconds=*/5);
    }

    static void Click(std::string_view path) { Find<Engine::Button>(path)->Click(); }
};

// The stored 1 makes CheckShowPermission true although zh_CN has no prompt. ShowPermission then
// releases the wait at once, so no click is needed and the timing below still holds.
TEST_F(EntryFlow, TheLoginFollowsTheNoticesAndWaitsForTheScripts) {
    UpdaterDB::SetCheckPermissionFlag(1); // left by an earlier run, in a language that has no prompt
    Start(LangType::zh_CN);
    EXPECT_EQ(Engine::Device::Facts().screenSleep, -1);
    // The logo's 2.5 seconds and two notices of 3 make 8.5; at 8.3 the flow must still be at the
    // notice.
    StepSeconds(2.5 + 3 + 3 - 0.2);
    EXPECT_EQ(EntryMgr::curType(), ENodeType::Notice);

    ASSERT_TRUE(ReachesLogin());
    ASSERT_TRUE(StepUntil([] { return Map::isLogin(); }));
    EXPECT_EQ(Engine::Device::Facts().screenSleep, 60);

    // The Lua functions are replaced by ones that write their calls into told, so one string shows
    // both which calls came and in what order. The login is opened twice on purpose: a single
    // check may follow.
    RunLua(R"(told = ''
              function GameManager.CheckOtherFirst() told = told .. 'check ' end
              function UI.Call(window, name) told = told .. name .. ' ' end
              PlayerLogic = {OnRealUpdateEnd = function() told = told .. 'end' end}
              Game.LuaUtils.OnOpenUI_Login()
              Game.LuaUtils.OnOpenUI_Login())");
    StepFrames(5);
    EXPECT_EQ(Eval("told"), "check ");

    // A jump to a node that the flow lacks logs this error and leaves the script running, so the
    // call after it still counts.
    ExpectError("The entry flow has no node Logo");
    RunLua("Game.LuaUtils.GotoEntryNode(1)  Game.LuaUtils.OnOtherLoginEnd()");
    StepFrames();
    RunLua("Game.LuaUtils.GotoCheckUpdateNode()");
    ASSERT_TRUE(WaitUntil([] { return EntryMgr::curType() == ENodeType::UpdateEnd; }));
    EXPECT_EQ(Eval("told"), "check OnSecondLogin end");
}

// The Lua hook keeps the id it is given, so a 4 proves that the row of the map table has reached
// the script.
TEST_F(EntryFlow, AnotherFirstSceneIsEnteredDirectly) {
    AddRow("Map/map.txt", {{"id", "4"}, {"scene", "Test"}});
    AddFile("Lua/Map.lua", "Map = {OnEnter = function(info) entered = info.id end}");
    Start(LangType::en_US, "Lobby");
    ASSERT_TRUE(WaitUntil([] { return !EntryMgr::Ins; }));
    StepFrames(3);
    EXPECT_EQ(Eval<int>("entered"), 4);
}

// Ten seconds without a click are far longer than the notices last, so only the prompt can be
// holding the scripts back. The flag goes from 1 while it is shown to 2 once the button has closed
// it.
TEST_F(EntryFlow, TheKoreanPromptHoldsTheFirstStart) {
    Start(LangType::ko_KR);
    ASSERT_TRUE(Shows("PnlBG/PopupKR"));
    StepSeconds(10, /*frameSeconds=*/0.1);
    EXPECT_FALSE(Lua::IsInit());
    EXPECT_EQ(UpdaterDB::GetCheckPermissionFlag(), 1);

    Click("PopupKR/Pn1/Btn1");
    EXPECT_EQ(UpdaterDB::GetCheckPermissionFlag(), 2);
    EXPECT_TRUE(ReachesLogin());
}

// The phone refuses each request, and the test decides after each refusal whether the system would
// ask again. It has to be in place before Start, because the first start asks the platform and the
// permission at once.
TEST_F(EntryFlow, RefusingTheStorageForGoodEndsTheJapaneseGame) {
    const auto phone = std::make_shared<Engine::PhoneStandIn>();
    const std::string rationale = "shouldShowRequestPermissionRationale";
    const std::string permissions = "com.example.threeandroidapp.GamePermissionUtil";
    phone->SetActivity(phone->New("Activity"));
    phone->Answer("com.example.threeandroidapp.GameUtil", "GetAndroidVersion", 30);
    phone->Answer(permissions, rationale, true);
    phone->Refuse(std::string(PermissionManager::StoragePermission));
    Engine::Phone::SetSide(phone);
    Start(LangType::ja_JP);

    for (const char* reason : {"the explanation comes first", "and again after a refusal"}) {
        ASSERT_TRUE(Shows("Popup/Pn1")) << reason;
        EXPECT_EQ(TextOf("Popup/Pn1/Text"), "データを保存するため、ストレージへのアクセスが必要です。");
        // Count is 0 in the first round, so the answer is true and the refusal brings the
        // explanation back. In the second it is 1, the answer turns false, and the refusal counts
        // as final. It is set before the click, since the request follows that.
        phone->Answer(permissions, rationale, phone->Count(rationale) == 0);
        Click("Popup/Pn1/Btn1");
        // One click is enough, as ShowPermissionConfirm closes the Japanese popup in the same
        // call.
        EXPECT_FALSE(IsShown("PnlBG/Popup"));
    }

    // The final refusal reuses the same panel with another text, and its button now quits the
    // game.
    ASSERT_TRUE(Shows("Popup/Pn1"));
    EXPECT_EQ(TextOf("Popup/Pn1/Text"), "設定でストレージへのアクセスを許可してください。");
    Click("Popup/Pn1/Btn1");
    EXPECT_TRUE(Engine::App::IsQuitting());
}

// Small sizes are raised to 0.01KB so that nothing reads as zero. Exactly 1,048,576 bytes still
// count as 1024.00KB; one byte more changes to MB.
TEST(Entry, FormatsSizes) {
    for (const auto& [bytes, text] : std::initializer_list<std::pair<int, std::string>>{
             {0, "0.01KB"}, {10, "0.01KB"}, {10'241, "10.00KB"}, {1'048'576, "1024.00KB"}, {1'048'577, "1.00MB"}})
        EXPECT_EQ(Entry::FormatFileSize(bytes), text);
}

// The screen in the look of a patch, which the test itself pretends to run.
struct PatchScreen : EntryFlow {
    // Takes the map component out of the scene's text and builds the flow by hand before the scene
    // loads. The routines are stopped right after Goto, or the update node's own work would
    // overwrite the values that the tests set.
    void SetUp() override {
        AddFile("Scenes/Entry.scene", Engine::Text::Replace(Engine::File::ReadText("content/Scenes/Entry.scene"),
                                                            R"({"type": "Game.Map"})", ""));
        StartServices();
        EntryMgr::Init();
        NoticeNode::IsStartUpdate = true;
        EntryMgr::Ins->Goto(ENodeType::Update);
        EntryMgr::Ins->StopRoutines();
        Scene::LoadNow("Entry");
    }
};

// The rows share one screen and depend on their order. Checking has no amounts and keeps the bar
// at the 0.25 of the row before it, which came from 10,240 / 40,960. The last row would give 2 and
// is held at 1.
TEST_F(PatchScreen, TellsWhatTheUpdaterDoes) {
    struct Row {
        Updater::Status status;
        int done;
        int all;
        std::string line;
        float bar;
    };

    using enum Updater::Status;
    for (const Row& row :
         {Row{Downloading, 0, 10'240, "", 1},
          Row{DownloadPack, 10'240, 40'960, "Downloading 10.00KB of 40.00KB", 0.25f},
          Row{Checking, 0, 0, "Checking files …", 0.25f}, Row{LoadRemoteVersion, 0, 0, "Checking files …", 0.25f},
          Row{Unpacking, 1, 2, "Unpacking 1 of 2", 0.5f},
          Row{Downloading, 40'960, 20'480, "Downloading 40.00KB of 20.00KB", 1}}) {
        Updater::status = row.status;
        // Bytes and bundle counts get the same numbers, so a row need not say which pair its
        // status reads.
        Updater::downloadProgress().AlreadyDownload = Updater::curBundles = row.done;
        Updater::downloadProgress().NeedDownload = Updater::totalBundles = row.all;
        StepSeconds(0.1);
        EXPECT_EQ(TextOf("PnlBG/Status"), row.line);
        EXPECT_EQ(Entry::Ins->progress->Value(), row.bar) << row.line;
    }
}

// That screen with an English intro of eight pages and a film, whose files have just arrived.
struct Intro : PatchScreen {
    static constexpr int Pages = 8;

    // The eight pages are copies of one picture, told apart by their names alone. The buttons are
    // checked twice: grey while files are missing, usable after they have been stored.
    void SetUp() override {
        const Engine::Bytes png = Engine::File::ReadBytes("content/Resources/Texture/EntryBg.png");
        for (int page = 1; page <= Pages; ++page)
            AddFile(Engine::Text::Format("Resources/Introduce/pic{0}.png", page), std::string(png.begin(), png.end()));
        PatchScreen::SetUp();
        PackageInfo::Instance->enableUpdate = true;

        Entry::TryShowIntro();
        Entry::UpdateBtnGrey(/*forceGrey=*/false);
        ASSERT_FALSE(IsUsable("BtmPic") || IsUsable("BtnMovie"));
        // Empty files do for those that merely have to exist. The sound's settings and the film
        // are read by the tests, so they are written over with real content afterwards.
        for (const std::string& name : UpdaterIntroduce::lstFiles()) Store(name, "");
        Store(UpdaterIntroduce::MP4PVSound, "1\n101\n0.75\n0.25");
        const Engine::Bytes film = Engine::File::ReadBytes("content/Raw/intro.mp4");
        Store(UpdaterIntroduce::MP4, std::string(film.begin(), film.end()));
        Entry::UpdateBtnGrey(/*forceGrey=*/false);
    }

    // The folder is created first because the names can contain subfolders.
    static void Store(const std::string& name, std::string_view text) {
        Engine::Folder::Create(Engine::Path::FolderOf(Dir::storage() + name));
        Engine::File::Write(Dir::storage() + name, text);
    }

    static bool IsUsable(const std::string& button) { return Find<Engine::Button>("Btns/" + button)->Interactable(); }

    // Returns the names of the pictures in the three slots, from left to right.
    static std::string Slots() {
        std::vector<std::string> names;
        for (const char* slot : {"Mask/ImgPre", "Mask/Img", "Mask/ImgNext"})
            names.push_back(Find<Engine::RawImage>(slot)->Texture()->Name());
        return Engine::Text::Join(names, " ");
    }
};

TEST_F(Intro, TheComicPagesRoundAndGoesOnByItself) {
    constexpr float SlideSeconds = 1;
    // Places count from the middle of a screen of 1280 by 720: (0.75 - 0.5) * 1280 = 320 and (0.25
    // - 0.5) * 720 = -180.
    EXPECT_THAT(PlaceOf("Intro/Btns"), IsAt(320, -180)) << "at 0.75 and 0.25 of the screen";
    EXPECT_TRUE(IsShown("BtmPic/new"));
    Tap("Btns/BtmPic");
    EXPECT_TRUE(UpdaterIntroduce::IsReadIntroComics());
    EXPECT_FALSE(IsShown("BtmPic/new") || IsShown("PnlBG/SldProgress"));
    // The pages form a ring, so the last one stands to the left of the first.
    EXPECT_EQ(Slots(), "pic8 pic1 pic2");

    const auto pager = Find<EntryComicsAnimation>("Comics/Mask");
    Tap("Comics/BtnPre");
    // This tap falls into the running slide and is dropped. Two accepted taps would have ended at
    // pic7 in the middle.
    Tap("Comics/BtnPre");
    EXPECT_GT(PlaceOf("Mask/Img").x, 0);
    StepSeconds(SlideSeconds);
    EXPECT_EQ(Slots(), "pic7 pic8 pic1") << "the second tap came during the slide";
    EXPECT_THAT(PlaceOf("Mask/Img"), IsAt(0, 0));

    StepSeconds(20, /*frameSeconds=*/0.5);
    EXPECT_EQ(pager->CurIdx(), 7) << "backwards, as the last turn went";
    Click("Comics/BtnClose");
    // Twice the time that the pages had to turn by themselves, so an unchanged index shows that
    // closing has stopped them.
    StepSeconds(40, /*frameSeconds=*/0.5);
    EXPECT_EQ(pager->CurIdx(), 7);
    EXPECT_TRUE(IsShown("PnlBG/SldProgress"));
}

TEST_F(Intro, TheFilmHasItsOwnSoundAndBar) {
    // The sound system has to run before the tap, as the film's sound is checked among those
    // playing.
    Audio::Initialize();
    SoundManager::Initialize();
    Tap("Btns/BtnMovie");
    const auto player = Find<PlayVideo>("LaunchMovie/LaunchMovie");
    EXPECT_EQ(player->videoPath, "Raw/intro.mp4");
    EXPECT_TRUE(Entry::IsMoviePlaying() && UpdaterIntroduce::IsReadIntroPv());
    // The entry screen's own bar gives way to the film, while the film's bar is not there yet; it
    // appears after progress has been set and time has passed.
    EXPECT_FALSE(IsShown("PnlBG/SldProgress") || IsShown("RawImage/Slider"));

    Entry::SetProgress(0.25f);
    StepSeconds(1.1);
    EXPECT_TRUE(IsShown("RawImage/Slider"));
    EXPECT_EQ(TextOf("RawImage/Slider/Text"), "25.00%");

    EXPECT_THAT(Engine::Sound::AllPlaying(),
                testing::ElementsAre(testing::Field(&Engine::Sound::Playing::name, "Play_UI_Hold")))
        << "sound 101, which loops";
    // A bright red value in the middle shows that a decoded picture has reached the texture, which
    // an empty one would not give.
    EXPECT_GT(player->video->texture->Pixel(640, 360).r, 0.5f) << "an evening sky";

    player->Skip();
    StepSeconds(0.8);
    EXPECT_TRUE(Engine::Sound::AllPlaying().empty()) << "faded out";
    EXPECT_FALSE(Entry::IsMoviePlaying() || player->Object()->IsActive());
    EXPECT_TRUE(IsShown("PnlBG/SldProgress"));

    Tap("Btns/BtnMovie");
    EXPECT_FALSE(player) << "each showing has a new one";
    EXPECT_TRUE(Entry::IsMoviePlaying());

    // Called while a film is playing, it must end the showing as well as grey the buttons. The
    // scene's object is gone one frame later.
    Entry::DisableIntro();
    StepFrames();
    EXPECT_FALSE(Entry::IsMoviePlaying() || IsUsable("BtnMovie") || IsUsable("BtmPic"));
    EXPECT_FALSE(Scene::Find("LaunchMovie"));
}

// The second Show must find the first screen instead of adding another, and a nil progress leaves
// the bar at 0.5.
TEST_F(PatchScreen, TheSoundScreenIsMadeOnce) {
    RunLua("Screen = Game.WwiseResLoading  Screen.Show()  Screen.Show()  Screen.SetProgress(0.5)  "
           "Screen.SetProgress(nil)");
    EXPECT_EQ(Scene::All<WwiseResLoading>().size(), 1);
    EXPECT_EQ(Find<Engine::Slider>("Mask/SldProgress")->Value(), 0.5f);
    EXPECT_TRUE(Find<Engine::RawImage>("PnlBG/BGUnpack")->Texture());

    WwiseResLoading::Hide();
    EXPECT_FALSE(WwiseResLoading::IsOpen());
    // The object is still found after Hide, but its picture has been let go.
    EXPECT_FALSE(Find<Engine::RawImage>("PnlBG/BGUnpack")->Texture());
}

TEST_F(PatchScreen, ScrambledBundlesAreComparedWithTheServersChecksums) {
    const auto check = [](const char* name, const char* data) {
        return EntryMgr::CheckBundleCRC(name, Engine::Text::BytesOf(data));
    };
    // The value before any check serves as the baseline: girl.u passes without changing it, so
    // that bundle is not part of the sum.
    const std::uint32_t ofNone = EntryMgr::GetCRCValue();
    EXPECT_TRUE(check("girl.u", "1"));
    EXPECT_EQ(EntryMgr::GetCRCValue(), ofNone);

    EXPECT_TRUE(check("lua.u", "1")) << "the server has said nothing yet";
    EntryMgr::Ins->minimal = std::make_shared<VersionMinimal>();
    EntryMgr::Ins->minimal->CRC["lua.u"] = "3421780262"; // CRC-32's check value
    // An expected bundle that has not been checked yet counts as not OK.
    EXPECT_FALSE(EntryMgr::IsCRCOK());
    EXPECT_TRUE(check("lua.u", "123456789"));
    EXPECT_TRUE(EntryMgr::IsCRCOK());
    // The combined value is the CRC-32 of the text crc followed by the bundle's own checksum in
    // decimal, here a single one.
    EXPECT_EQ(EntryMgr::GetCRCValue(), Utils::CalcStringCRC32("crc3421780262"));

    VersionControl installed; // a release that has come after the server's answer
    // This is the CRC-32 of the text 1, so the data that differs from the server's answer above is
    // right for the installed release.
    installed.abinfo.Add("lua.u", {.hash = "2212294583"});
    EntryMgr::Ins->ExpectBundlesOf(installed);
    EXPECT_TRUE(check("lua.u", "1"));
}
} // namespace
