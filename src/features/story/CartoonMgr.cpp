/*
 * Plays a list of comic scripts on one screen and gives the game back its picture and music
 * afterwards. Play ends a running comic, reads the scripts and preloads the girls; OnPreloaded
 * starts the first document, and OnDocumentEnd moves to the next or lets Frame end the comic
 * through Finish. A set `cartoon` means that a play is under way, and the counter `plays` lets
 * late callbacks notice that theirs is over. Ins points to the screen while it plays and is
 * cleared before the caller hears of the end.
 */
#include "features/story/CartoonMgr.h"
#include "core/Logger.h"
#include "core/Lua.h"
#include "core/events/Timer.h"
#include "engine/input/Input.h"
#include "engine/reflect/Register.h"
#include "engine/scene/Scene.h"
#include "engine/text/Text.h"
#include "engine/ui/UiText.h"
#include "features/live2d/Live2DInterface.h"
#include "features/story/animation/CartoonAnimation.h"
#include "features/story/script/CartoonFunc.h"
#include "features/story/script/Reader.h"
#include "features/story/stage/CartoonObjects.h"
#include "features/story/stage/ComicGirls.h"
#include "features/story/stage/FadedMaterials.h"
#include "game/assets/Pool.h"
#include "game/audio/Audio.h"
#include "game/audio/AudioPlayer.h"
#include "game/config/tables/CsvFile.h"
#include "game/config/tables/TableReaders.h"
#include "game/ui/dialogs/MessageBox.h"
#include "game/utils/Utils.h"

using namespace Engine;

REGISTER(Game::CartoonMgr::History, Game::CartoonMgr::ChoiceInfo, Game::CartoonMgr)

namespace Game {
using namespace Cartoon; // the parts of a comic

namespace {
constexpr std::string_view SourceFolder = "Assets/_Game/Setting/Cartoon/"; // of the scripts, for those who write them
// The screen names them BtnChoice0 to BtnChoice4, and Created looks them up by that number.
constexpr int ChoiceButtons = 5;
constexpr float MusicFade = 1;          // seconds
constexpr float UnreadableDelay = 0.5f; // before a script with a mistake counts as played

// The end of a comic has many steps, and the game must get its screen back whatever becomes of one of them.
template <class Step>
void Try(Step&& step) {
    Log::Guard("the end of a comic", step);
}
} // namespace

// Lists what reflection can reach by name. Defaults stands in for trailing arguments that are left
// out: Play with names alone gets no callbacks and doesn't force a new reading.
template <class Reader>
void CartoonMgr::DescribeMembers(Reader& d) {
    using Self = CartoonMgr;
    MEMBERS(Self, Ins, cartoons, Config, LastTouchTime, IsSkipMode, IsAutoNextMode, IsSyncLoad, AutoMode,
            IgnoreGlobalMusic, SpeakerName, cartoonTempConfig, SpeedModeValue, CanSpeedMode, OpenAutoLive2DVoice,
            CurrVoice, currTouchHeadL2D)
    MEMBERS(Self, End, BeginSkipMode, EndSkipMode, GotoSecion, GetCartoonNow, CurrStep, GetCartoonName,
            GetCartoonNameForContro, Replay, CleanData, IsPlaying, GetCartoonTempConfig, Choice, SetChoice, ClearChoice,
            AddHistory, GetHistories, NewHistories, lstHistory, ShowAllUI, ShowMenu, SetInputIgnore, RevertCameraMask,
            DisableCameraMask, IsAutoLive2DVoice, Speed2Step, Speed2StepComplete, SetApplyMatch, GetMatchWidthOrHeight,
            TryGetAudio)
    MEMBERS(Self, GetName, StopPlayVoice, OnAnimationFinished, OnLive2DTouchHead, OnLive2DHeadTouched)
    MEMBERS(Self, pnlTitle, pnlMessage, pnlSkipBox, pnlSkip, pnlBlackboard, pnlWhiteboard, pnlChoices, pnlMenu,
            pnlHistory, touchHead, touchHeadGuide, touchHeadRegion, bHideAllUI, bGotoSectionWhenCloseUi)
    d.Member("Play", &Self::Play, Defaults(Callback<void(int)>(), Done(), false));
    d.Member("OnUiClosed", &Self::OnUiClosed, Defaults(std::string()));
    d.Member("FileChangeCall", &Self::FileChangeCall, NotSaved);
    d.Property("cartoonAutoPlay", &Self::cartoonAutoPlay);
    d.Property("SkipTimes", &Self::SkipTimes, &Self::SetSkipTimes);
    d.Property("SpeedMode", &Self::SpeedMode, &Self::SetSpeedMode);
    d.Property("ShowLog", &Self::ShowLog, &Self::SetShowLog);
    d.Property("HasSpeedMode", &Self::HasSpeedMode, &Self::SetHasSpeedMode);
    d.Property("ShowMousePosition", &Self::ShowMousePosition, &Self::SetShowMousePosition);
}

void CartoonMgr::CleanData() { cartoons.clear(); }

bool CartoonMgr::IsPlaying() { return Ins && Ins->Object()->IsActive(); }

int CartoonMgr::GetCartoonTempConfig(std::string_view key) { return cartoonTempConfig.Get(std::string(key)); }

int CartoonMgr::CurrStep() const { return cartoon ? cartoon->CurrStep() : 0; }

// PlayList also uses the joined name for the player's answers, so they belong to the whole list:
// "a" and "b" played together are remembered as "a-b".
std::string CartoonMgr::GetCartoonName() const { return Text::Join(playlistNames, "-"); }

std::string CartoonMgr::GetCartoonNameForContro() const {
    // "chapter/01" gives "chapter". Without a slash, find returns npos and substr keeps the whole
    // name.
    return playlistNames.empty() ? "" : playlistNames[0].substr(0, playlistNames[0].find('/'));
}

void CartoonMgr::GotoSecion(const std::string& name) {
    // Works through a copy because the jump may replace or clear `cartoon` while the document's
    // method still runs. Frame and BeginSkipMode do the same.
    if (const Document document = cartoon) document->GotoSection(name);
}

// The life of the screen

Ref<Pool> CartoonMgr::MakePool(const std::string& name, std::string_view path) const {
    // Pools are found by name, so one left by an earlier screen has to go before its successor is
    // created.
    if (const auto old = Pool::Get(name)) Scene::DestroyNow(old->Object());
    const ObjectPtr model = Object()->Child(path);
    if (!model) throw Error("the comic's screen has no " + std::string(path));
    return Pool::Create(name, model);
}

void CartoonMgr::Created() {
    Ins = this;
    root = Object()->Child("Root");
    textPool = MakePool("cartoon_text", "Root/textPool/tplText");
    imagePool = MakePool("cartoon_image", "Root/tplImage");
    rawImagePool = MakePool("cartoon_rawimage", "Root/tplRawImage");
    particlePool = MakePool("cartoon_particles", "Root/tplParticle");
    modelPool = MakePool("cartoon_model", "Root/tplModel");
    emptyPool = MakePool("cartoon_emptygameobject", "Root/tplEmpty");
    musicPlayer = Object()->Add<AudioPlayer>();
    // This is the parent of the text template, not the template itself. It must be found before
    // the list of panels below copies it.
    tplText = Object()->Child("Root/textPool");
    for (int i = 0; i < ChoiceButtons; ++i)
        btnChoice.push_back(Object()->Child("UiRoot/PnlChoices/BtnChoice" + std::to_string(i)));

    Game::Lua::Call("UI.Open", "UI_CartoonEffect");
    Game::Lua::Call("UI.Open", "UI_CartoonEffectBack");
    GlobalEvent::AddLuaEvent(eEventName::OnLanguageReload, {this, &CartoonMgr::OnLanguageReload});
    for (const ObjectPtr& panel : {pnlTitle, pnlMessage, pnlMenu, pnlChoices, pnlSkip, tplText})
        isHidePnl.emplace_back(panel, false);

    // Only the first row counts. Without one, Config keeps the values from its declaration.
    const auto rows = CsvFile::Load<CartoonConfig>("Cartoon/config.txt", 2);
    if (rows.empty())
        Logger::Error("Load Cartoon/config.txt faild!");
    else
        Config = *rows[0];
    orgChoiceSize = pnlChoices->Get<UiRect>()->Size();
    orgChoicePlace = pnlChoices->Get<UiRect>()->AnchoredPosition();
    _cartoonAutoPlay->OnInit();
}

void CartoonMgr::Destroyed() {
    GlobalEvent::RemoveLuaEvent(eEventName::OnLanguageReload, {this, &CartoonMgr::OnLanguageReload});
    _cartoonAutoPlay->DeleteTimer();
    // Gives everything back, but unlike Finish doesn't call talkEndCall. It must run before
    // IgnoreGlobalMusic is reset below, since GiveBack decides by that flag whether to resume the
    // music.
    if (cartoon) GiveBack();
    SetSpeedMode(false); // it can also be switched on between two comics
    // Another screen may have taken over Ins in the meantime.
    if (Ins == this) Ins = nullptr;
    IgnoreGlobalMusic = false;
}

void CartoonMgr::Frame() {
    // While the reconnect box shows, the comic stands still: no taps, no animation and no end.
    if (!cartoon || MessageBox::IsReconnectShow()) return;
    if (isWaitEnd) {
        End();
        return;
    }
    const bool isTapped = Input::PointerDown() && !Utils::IsPointerOverBlockObject();
    // The exchange comes first so that the flag lasts one frame even without a tap. With the
    // operands swapped it would survive until the next tap and swallow that one.
    if (!std::exchange(inputIgnore, false) && isTapped) {
        // With the panels hidden, a tap only brings them back and doesn't reach the comic.
        if (bHideAllUI)
            ShowAllUI(true);
        else
            Document(cartoon)->OnTouch();
    }
    CartoonAnimation::Update();
}

// Playing

void CartoonMgr::Play(const Names& talks, const Callback<void(int)>& pTalkEnd, const Done& pPreloadEnd, bool force) {
    // An empty list leaves a running comic alone.
    if (talks.empty()) return;
    // Has to be read before Finish, which sets the flag to false.
    const bool turnsPages = IsAutoNextMode;
    Finish(Ending::Replaced);
    _cartoonAutoPlay->Begin(turnsPages);
    PlayList(talks, pTalkEnd, pPreloadEnd, force);
}

void CartoonMgr::PlayList(const Names& talks, const Callback<void(int)>& pTalkEnd, const Done& pPreloadEnd,
                          bool force) {
    // From here on, callbacks that captured an older number do nothing.
    ++plays;
    talkEndCall = pTalkEnd;
    playlistNames = talks;
    // Names with and without ".txt" become one, so they share a cache entry and a key for answers.
    // ReadAll appends the ending again.
    for (std::string& name : playlistNames)
        if (name.ends_with(".txt")) name = Text::Replace(name, ".txt", "");
    cartoonChoose.Init(GetCartoonName());
    Logger::Info("playe cartoon: {0}", GetCartoonName());

    world.Begin();
    CartoonFunc::Init(/*force=*/false);
    isWaitEnd = false;
    // `cartoon` is still null here, so Finish would do nothing; this branch closes the world and
    // resets the flags itself. The timer tells the caller after Play has returned, with 0 skips,
    // and pPreloadEnd isn't called.
    if (!ReadAll(force)) {
        world.End();
        IsAutoNextMode = IsSyncLoad = false;
        Timer::Add(UnreadableDelay, [pTalkEnd] {
            if (pTalkEnd) pTalkEnd(0);
        });
        return;
    }
    playlistIndex = 0;
    cartoon = playlist[0];
    OpenAutoLive2DVoice = IsAutoLive2DVoice();
    Begin();
    // The first document decides the drawing mode for the whole list.
    ComicGirls::BeginDrawing(Reader::IsUseCartoonMode(cartoon->fileName));
    const auto loaded = [this, play = plays, pPreloadEnd] {
        if (play == plays && cartoon) OnPreloaded(pPreloadEnd);
    };
    // Stays last, because OnPreloaded relies on `cartoon` and on the panels that Begin has
    // prepared.
    ComicGirls::Preload(playlist, IsSyncLoad, {this, loaded});
}

// Returns false if a script is missing or has a mistake.
bool CartoonMgr::ReadAll(bool force) {
    playlist.clear();
    for (const std::string& name : playlistNames) {
        // Scripts are parsed once and kept by name; `force` reads them anew and replaces the
        // entry. After a failure the playlist is incomplete, and PlayList doesn't use it.
        if (force || !cartoons.contains(name)) {
            const Document read = Reader::Read("Cartoon/" + name + ".txt");
            if (!read) return false;
            read->fileName = name;
            read->filePath = std::string(SourceFolder) + name;
            cartoons[name] = read;
        }
        playlist.push_back(cartoons[name]);
    }
    return true;
}

void CartoonMgr::Begin() {
    // Finish of the previous comic has cleared it.
    Ins = this;
    world.Cover();
    CartoonAnimation::Clear();
    RegisterModifyListenter();
    CartoonObjects::HideChoice();
    pnlMenu->SetActive(true);
    CartoonObjects::SetText(pnlMessage->Child("ImgSpeaker/Text"), "");
    SpeakerName.clear();
    CartoonObjects::SetText(pnlMessage->Child("TxtMessage"), "");
    if (touchHeadRegion) touchHeadRegion->SetActive(false);
    // talkEndCall receives this count, which covers one play.
    skipTimes = 0;
}

void CartoonMgr::OnPreloaded(const Done& pPreloadEnd) {
    // Synchronous loading holds for a single play and has to be asked for again.
    IsSyncLoad = false;
    const unsigned play = plays;
    if (pPreloadEnd) pPreloadEnd();
    if (play != plays || !cartoon) return; // that has ended it
    // GiveBack resumes the music under the same condition, so the flag must keep its value during
    // the play.
    if (!IgnoreGlobalMusic) Audio::PauseMusic(/*owner=*/nullptr, MusicFade);
    PlayDocument();
}

void CartoonMgr::PlayDocument() {
    const auto ended = [this, play = plays] {
        if (play == plays && cartoon) OnDocumentEnd();
    };
    Document(cartoon)->Play({this, ended});
}

void CartoonMgr::OnDocumentEnd() {
    // With two scripts the index goes from 0 to 1 and the second one starts; at 2 the list is
    // over. The last document stays on the stage until Frame calls End, outside this callback.
    if (++playlistIndex >= playlist.size()) {
        isWaitEnd = true; // the next frame ends the comic
        return;
    }
    // Must come before `cartoon` moves on, since the girls to reset are those of the old document.
    ClearStage({cartoon}, /*isExit=*/false);
    cartoon = playlist[playlistIndex];
    PlayDocument();
}

// Takes away what these documents have shown.
void CartoonMgr::ClearStage(const std::vector<Document>& shown, bool isExit) {
    // Each step has its own guard, so a failure in one doesn't keep the others from running.
    Try([] { CartoonAnimation::EffectAllEnd(); });
    for (const Document& document : shown) Try([&] { ComicGirls::Reset(document->Live2Ds, isExit); });
    Try([] { CartoonAnimation::Clear(); });
    Try([] { FadedMaterials::Clear(); });
    Try([] { CartoonObjects::Clear(); });
}

// Returns to the game what the comic has borrowed from it.
void CartoonMgr::GiveBack() {
    // Covers the whole playlist, including documents that were preloaded but never played. Both
    // callers make sure that `cartoon` is set.
    ClearStage(playlist, /*isExit=*/true);
    world.End();
    if (!IgnoreGlobalMusic) {
        Audio::StopAllSound(/*isContainBGM=*/false);
        Audio::DestroyMusic(Object());
        Audio::ResumeMusic(/*owner=*/nullptr, MusicFade);
        CanSpeedMode = true;
    }
    IsSkipMode = false;
    currTouchHeadL2D = nullptr;
    // `cartoon` is already null while Clear runs, so a callback from there finds no comic to
    // continue.
    std::exchange(cartoon, nullptr)->Clear();
    ComicGirls::EndDrawing();
}

void CartoonMgr::End() { Finish(Ending::ByItself); }

void CartoonMgr::Finish(Ending ending) {
    // GiveBack clears `cartoon`, which makes a second call for the same comic do nothing.
    if (playlistNames.empty() || !cartoon) return;
    const Pin self(*this); // the callback may destroy the screen

    cartoonTempConfig.clear();
    playlistIndex = 0;
    isWaitEnd = false;
    // Kept for the automatic play below, because GiveBack resets the flag.
    const bool wasSkipping = IsSkipMode;
    Try([&] { ShowAllUI(true); });
    GiveBack();
    Try([&] { ResetPanels(); });
    Try([&] { FreePools(); });
    SpeakerName.clear();
    IsAutoNextMode = false;
    lstHistory.clear();
    LastTouchTime = 0;
    Ins = nullptr;

    // Remembered to see whether the callback starts another comic. A changed Ins reveals one that
    // plays, perhaps on another screen; a changed counter also reveals one here whose script
    // couldn't be read.
    const unsigned play = plays;
    const auto autoPlay = _cartoonAutoPlay;
    // Emptied before the call, so that the callback runs once and a Play from inside it can store
    // its own.
    const auto told = std::exchange(talkEndCall, {});
    if (told) Try([&] { told(skipTimes); });
    // Whoever plays the next comic already needs no other one.
    if (ending == Ending::ByItself && !Ins && play == plays) autoPlay->OnCartoonFinished(wasSkipping);
}

void CartoonMgr::ResetPanels() const {
    for (const ObjectPtr& text : {CartoonObjects::LoadBlackboardText(), CartoonObjects::LoadMessageText()}) {
        if (!text) continue;
        // A comic may have left the text faded out or filled, and the next one uses the same
        // objects.
        CartoonObjects::SetFade(text, 1);
        CartoonObjects::SetText(text, "");
    }
    if (const ObjectPtr text = CartoonObjects::LoadBlackboardText()) {
        CartoonObjects::SetPosition(text, 0, 0, 0);
        CartoonObjects::SetTxtAlign(text, "upperleft");
        text->SetActive(true);
    }
    for (const ObjectPtr& panel :
         {pnlTitle, pnlSkipBox, pnlMessage, pnlBlackboard, pnlWhiteboard, pnlChoices, pnlHistory, touchHeadRegion})
        if (panel) panel->SetActive(false);
    pnlSkip->SetActive(true);
}

void CartoonMgr::FreePools() const {
    for (const auto& pool : {textPool, imagePool, rawImagePool, particlePool, modelPool, emptyPool})
        if (pool) pool->FreeAll();
}

// Skipping

void CartoonMgr::BeginSkipMode() {
    // A document that is waiting can't be skipped, and a repeated request doesn't count twice.
    if (!cartoon || IsSkipMode || cartoon->IsWaiting()) return;
    ++skipTimes;
    Audio::StopAllSound(/*isContainBGM=*/false);
    // Set before BeginSkip, so that whatever the document runs there already sees the mode.
    IsSkipMode = true;
    Document(cartoon)->BeginSkip();
}

void CartoonMgr::EndSkipMode() {
    if (!cartoon) return;
    IsSkipMode = false;
    cartoon->EndSkipMode();
}

// Playing again, when texts or scripts have changed

void CartoonMgr::Replay() {
    if (!cartoon) return;
    // Taken away so that Finish, called by Play, doesn't report an end; the new play receives it
    // instead. The names are copied because PlayList overwrites the member they come from.
    const auto told = std::exchange(talkEndCall, {}); // this play isn't over
    Log::Guard("replaying a comic", [&] { Play(Names(playlistNames), told, {}, /*force=*/true); });
}

void CartoonMgr::RegisterModifyListenter() {
    const Callback<void(std::string)> changed{this, &CartoonMgr::OnScriptChanged};
    for (const std::string& name : playlistNames)
        FileModifyListenter::Register(std::string(SourceFolder) + name + ".txt", changed);
    // Every comic depends on the functions script, so it is watched whatever the list contains.
    FileModifyListenter::Register(std::string(SourceFolder) + "functions.txt", changed);
}

void CartoonMgr::OnScriptChanged(std::string path) {
    // Cuts the path down to the form used in playlistNames: folder and ending go, and "a/b"
    // remains.
    if (path.starts_with(SourceFolder)) path = path.substr(SourceFolder.size());
    if (path.ends_with(".txt")) path.resize(path.size() - 4);
    const bool isFunctions = path == "functions";
    if (isFunctions) CartoonFunc::Init(/*force=*/true);
    // A script outside the present list only loses its cache entry and is read again when next
    // played. For one in the list, or for the functions, FileChangeCall takes precedence over
    // Replay.
    if (!isFunctions && std::ranges::find(playlistNames, path) == playlistNames.end())
        cartoons.erase(path);
    else if (FileChangeCall && !playlistNames.empty())
        FileChangeCall(playlistNames[0]);
    else
        Replay();
}
} // namespace Game
