/*
 * Plays a card that introduces a monster or a skill, in stages. SetMsg fills in the texts and
 * restarts the opening tweens; AnimationComplate then starts routines that uncover name, traits
 * and strategy one after another. Finished typings are counted in textAnimCount, which gates the
 * tap and starts the closing timer. Meanwhile Frame keeps the panel on the monster and refits four
 * dark rectangles around the ring. Close and Disabled both move OnComplete out before calling it,
 * so it runs once.
 */
#include "game/hud/modes/UI_MonsterDetailNew.h"
#include "core/Logger.h"
#include "core/Lua.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "engine/render/Screen.h"
#include "engine/time/Time.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiTweens.h"
#include "game/audio/Audio.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/combat/skills/NpcDataMgr.h"
#include "game/combat/skills/SkillData.h"
#include "game/config/records/Units.h"
#include "game/config/settings/Localization.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/hud/screen/HudTools.h"
#include "game/utils/Utils.h"

namespace Game {
using namespace Engine;
using Hud::Part;
REGISTER(UI_MonsterDetailNew)

constexpr Vec2 DesignSize{1280, 720};
constexpr float LeadLineSeconds = 0.2f;
constexpr float TypingSeconds = 0.5f;
// Leaves a pause of 0.1 s, as a section takes 0.2 s for its lead line and 0.5 s for its typing.
constexpr float SectionSeconds = 0.8f; // from the start of one section to that of the next
constexpr float AutoCloseSeconds = 10;

static Vec2 ScreenPixels() { return Vec2(Screen::Width(), Screen::Height()); }

// Returns the size of the screen in canvas units.
static Vec2 CanvasSize() {
    // One factor serves both axes. Matching the width, 1920x1080 pixels give 1280/1920 = 2/3 and a
    // canvas of 1280x720; matching the height, 2400x1080 give 720/1080 = 2/3 and 1600x720.
    const Vec2 pixels = ScreenPixels();
    return pixels * (Utils::IsWidthMatchMode() ? DesignSize.x / pixels.x : DesignSize.y / pixels.y);
}

// Covers the area between two corners, measured from the lower left one of the screen.
static void Cover(UiRect& rect, Vec2 min, Vec2 max) {
    rect.SetAnchoredPosition((min + max) / 2);
    rect.SetSize(max - min);
}

static Routine FillLine(Ref<Image> line, float seconds) {
    for (float elapsed = 0; elapsed < seconds;) {
        co_await NextFrame();
        elapsed += Time::Delta();
        // Capped because the last step overshoots: 0.22 s of 0.2 s would be a share of 1.1.
        line->SetFillShare(std::min(elapsed / seconds, 1.0f));
    }
}

void UI_MonsterDetailNew::Created() {
    Panel = Part<UiRect>(Object(), "Panel");
    // In the order of SectionIndex, which indexes this array. FindSection searches below Panel, so
    // that has to be set by now.
    sections = {FindSection("Name"), FindSection("Character"), FindSection("Strategy")};
    rectNameFrame1 = Part<UiRect>(sections[Name].value, "Frame1");
    skillIcon = Part<Image>(sections[Name].title, "Text/PicSkill");
    RingImg = Part<UiRect>(Panel->Object(), "Image");
    RingImgMask = Part<UiRect>(Panel->Object(), "ImageMask");

    PanelMask = Part(Object(), "PanelMask");
    RectLeft = Part<UiRect>(PanelMask, "ImgLeft");
    RectRight = Part<UiRect>(PanelMask, "ImgRight");
    RectBottom = Part<UiRect>(PanelMask, "ImgBottom");
    RectTop = Part<UiRect>(PanelMask, "ImgTop");
    PanelMask->Get<Button>()->OnClick().Add({this, &UI_MonsterDetailNew::OnClickClose});

    screenSize = CanvasSize();
    Reset();
}

UI_MonsterDetailNew::Section UI_MonsterDetailNew::FindSection(const std::string& name) const {
    const ObjectPtr root = Part(Panel->Object(), name);
    return {.title = Part(root, "TxtTitle"),
            .value = Part(root, "TxtValue"),
            .text = Part<UiText>(root, "TxtValue/Text"),
            .line1 = Part<Image>(root, "Line1"),
            .line2 = Part<Image>(root, "Line2"),
            .frame = Part<UiRect>(root, "TxtValue/Frame2")};
}

void UI_MonsterDetailNew::Disabled() {
    // Taken out before Reset clears it. After Close it is already empty, and nothing is called a
    // second time.
    const auto complete = std::exchange(OnComplete, {});
    if (!IsPendingDestroy()) Reset();
    StopTypingSound();
    if (complete) complete(); // the paused level waits for it, whoever has closed the card
}

void UI_MonsterDetailNew::Reset() {
    StopEverything();
    Hud::Show(Panel, false);
    Hud::Show(PanelMask, false);
    for (const Section& section : sections) {
        // A typing still under way would otherwise be counted for the next showing.
        Tween::KillAll(section.text);
        section.line1->SetFillShare(0);
        section.line2->SetFillShare(0);
        for (const auto& part : {section.title, section.value, section.line1->Object(), section.line2->Object()})
            part->SetLocalScale({});
    }

    OnComplete = {};
    monsterGB = nullptr;
    textAnimCount = 0;
}

void UI_MonsterDetailNew::SetMsg(int MonsterId, const std::string& MonsterTag, float hightOffset, Vec2 planeOffset,
                                 Callback<void()> complete) {
    OnComplete = std::move(complete);
    const auto guide = NpcDataMgr::Loaded().GetMonsterFieldGuideInfo(MonsterId);
    if (!guide) {
        Logger::Error("can not get MonsterFieldGuideInfo: {0}", MonsterId);
        Start(CloseNextFrame()); // the caller pauses the fight after this call, and resumes it in `complete`
        return;
    }

    std::vector<Ref<SchoolAIController>> batch;
    if (!MonsterTag.empty()) DamageCompentList::Instance().GetControllerByBatchID(batch, MonsterTag);
    monsterGB = batch.empty() ? nullptr : batch.front();
    // The plane is the ground: its y becomes the world's z. A height of 1 and a plane offset of
    // (2, 3) give (2, 1, 3).
    offset = {planeOffset.x, hightOffset, planeOffset.y};

    ShowTexts(*guide);
    // Places the panel and the darkening before they become visible, not a frame later.
    Frame();
    Hud::Show(Panel, true);
    Hud::Show(PanelMask, true);
    for (const auto& animated : objs) Tween::RestartAll(animated);
}

void UI_MonsterDetailNew::ShowTexts(const MonsterFieldGuideInfo& guide) {
    sections[Name].text->SetText(guide.GetName());
    sections[Character].text->SetText(guide.GetTraits());
    sections[Strategy].text->SetText(guide.GetStrategy());

    const bool isMonster = guide.IsMonster();
    Part<UiText>(sections[Name].title, "Text")
        ->SetText(Localization::Get(isMonster ? "ui.monsterdetail.name" : "ui.monsterdetail.skilltitle"));
    Part<UiText>(sections[Character].title, "Text")
        ->SetText(Localization::Get(isMonster ? "ui.monsterdetail.attr" : "ui.monsterdetail.skill"));

    Hud::Show(skillIcon, !isMonster);
    if (!isMonster) Hud::SetPicture(skillIcon, SkillData::GetSkillIcon(guide.Id));
}

void UI_MonsterDetailNew::Frame() {
    // The panel moves first, because the darkening is computed from its position.
    FollowMonster();
    AnimationUpdate();
}

void UI_MonsterDetailNew::FollowMonster() {
    const auto camera = Camera::Main();
    if (!monsterGB || !camera) return;

    const Vec3 middle = monsterGB->Object()->Position() + Vec3::Up * (monsterGB->CollideHeigh / 2);
    // From pixels to canvas units: with a canvas 1280 wide on a screen of 1920 pixels, x = 960
    // becomes 640.
    Panel->SetAnchoredPosition(camera->WorldToScreen(middle + offset).XY() * (screenSize.x / ScreenPixels().x));
}

void UI_MonsterDetailNew::AnimationUpdate() {
    const Vec3 scale = RingImg->Object()->LocalScale();
    RingImgMask->Object()->SetLocalScale(scale);

    // The ring is placed from the panel's lower left corner, the panel by its centre. A panel of
    // 400x300 at (640, 360) has that corner at (440, 210), so a ring at (100, 100) is centred on
    // (540, 310).
    const Vec2 centre = RingImg->AnchoredPosition() + Panel->AnchoredPosition() - Panel->Size() / 2;
    const Vec2 half = RingImgMask->Size() * (scale.x / 2);
    const Vec2 min = centre - half;
    const Vec2 max = centre + half;
    // Left and right reach only as high as the ring, while top and bottom take the full width, so
    // the four meet without overlapping.
    Cover(*RectLeft, {0, min.y}, {min.x, max.y});
    Cover(*RectRight, {max.x, min.y}, {screenSize.x, max.y});
    Cover(*RectTop, {0, max.y}, screenSize);
    Cover(*RectBottom, {0, 0}, {screenSize.x, min.y});
}

void UI_MonsterDetailNew::AnimationComplate() {
    for (const Section& section : sections)
        for (const auto& line : {section.line1, section.line2}) line->Object()->SetLocalScale(Vec3::One);
    Start(RevealSections());
}

Routine UI_MonsterDetailNew::PlayTypingSound() {
    // Tries again each frame until a sound id comes back, and gives up after 0.8 s, when the
    // second section begins.
    for (float elapsed = 0; audioId == 0 && elapsed < SectionSeconds; elapsed += Time::Delta()) {
        audioId = Audio::PlaySound(SoundId, Object()); // fails while its bank is loading
        co_await NextFrame();
    }
}

Routine UI_MonsterDetailNew::RevealSections() {
    if (SoundId > 0) Start(PlayTypingSound());

    for (int index = 0; index < SectionCount; ++index) {
        // Not awaited, so the beat does not depend on how long a section takes: they start at
        // about 0, 0.8 and 1.6 s, and the last typing ends at about 2.3 s.
        Start(Reveal(index));
        co_await Seconds(SectionSeconds);
    }
}

Routine UI_MonsterDetailNew::Reveal(int index) {
    const Section section = sections[index];
    co_await FillLine(section.line1, LeadLineSeconds);

    // Measures the text, so it has to run while the label still holds all of it.
    FitLine(index);
    const std::string whole = section.text->Text();
    section.text->SetText("");
    section.title->SetLocalScale(Vec3::One);
    section.value->SetLocalScale(Vec3::One);
    UiTween::Type(section.text, whole, TypingSeconds).OnComplete({this, &UI_MonsterDetailNew::OnTextAnimCompleted});
    co_await FillLine(section.line2, TypingSeconds);
}

void UI_MonsterDetailNew::FitLine(int index) {
    const Section& section = sections[index];
    const float width = std::min(section.text->WantedWidth(), section.text->Rect().Width());
    const float height = section.text->WantedHeight();
    const float frameWidth = section.frame->Width();
    section.line2->Rect().SetWidth(width + frameWidth);

    if (index == Name) { // it stands to the left of the ring
        rectNameFrame1->SetAnchoredPosition({rectNameFrame1->AnchoredPosition().x, -height});
        // The frame's centre lies half its width beyond the end of the text: for a text of 120 and
        // a frame of 20, at -130 here and at 130 for the other sections.
        section.frame->SetAnchoredPosition({-frameWidth / 2 - width, section.frame->AnchoredPosition().y});
    } else {
        section.frame->SetAnchoredPosition({width + frameWidth / 2, -height});
    }
}

void UI_MonsterDetailNew::OnTextAnimCompleted() {
    if (++textAnimCount < SectionCount) return;

    StopTypingSound();
    CallLater("OnClickClose", AutoCloseSeconds);
}

void UI_MonsterDetailNew::StopTypingSound() {
    if (audioId != 0) Audio::StopSound(std::exchange(audioId, 0));
}

void UI_MonsterDetailNew::OnClickClose() {
    if (textAnimCount >= SectionCount) Close();
}

Routine UI_MonsterDetailNew::CloseNextFrame() {
    co_await NextFrame();
    Close();
}

void UI_MonsterDetailNew::Close() {
    // Drops the automatic close, which would otherwise still be pending after a tap.
    CancelCalls();
    std::exchange(OnComplete, {})();
    Lua::Call("UI.Close", "UI_MonsterDetailNew");
}
} // namespace Game
