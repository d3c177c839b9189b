/*
 * Fills a list cell from a character card, and lets the large picture of the card screen follow a
 * drag. SetData sets the pictures, then the frames, levels and stars, where the rainbow depends on
 * CanSkillUp finding nothing left to gain. The picture sums the movement in AllDelta and calls the
 * Lua screen when it passes a limit. Frame brings the picture home while no drag runs, and
 * ForgetDrag resets the shared flags when a drag ends or the component is disabled.
 */
#include "game/ui/widgets/cards/UI_Card.h"
#include "core/Logger.h"
#include "core/Lua.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiText.h"
#include "game/config/records/Items.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/scripting/LuaUtils.h"
#include "game/ui/widgets/Panels.h"
#include "game/ui/widgets/layout/UIDepth.h"

using namespace Engine;

namespace Game {
namespace {
constexpr int TopRarity = 5;
constexpr int WideShowType = 2;
constexpr int RainbowOrder = 15;

// The cards that the last stage of a promise decorates.
constexpr int PromiseStage = 6;
constexpr int PromiseParticular = 17;
constexpr int PromiseLevel = 70;

constexpr float FollowShare = 0.3f; // of a drag
constexpr float SwipePixels = 350;

void SetSprite(const Ref<Image>& image, const std::string& path) {
    if (image) image->SetSprite(LuaUtils::LoadSprite(path));
}

std::string CommonPicture(std::string_view kind, int number) {
    // For "arms" and 3 the file is commonD_bg_arms3.png.
    return Text::Format("UI/Dynamic/UI_CommonD/commonD_bg_{0}{1}.png", kind, number);
}

// Rarity 0 has the frame of rarity 1.
void SetFrame(const Ref<Image>& image, std::string_view kind, int rarity) {
    // A rarity outside 0 to 5 leaves the present sprite in place.
    if (rarity >= 0 && rarity <= TopRarity) SetSprite(image, CommonPicture(kind, std::max(rarity, 1)));
}
} // namespace

template <class Reader>
void UI_Card::DescribeMembers(Reader& d) {
    MEMBERS(UI_Card, picture, order, orderTop, equip, natrue, level, limit, objTeam, objLock, stars, starsObj, starsEff,
            breakBg, MaxSkillLevel, nScaleEffstart, SetData, CanSkillUp)
}

// The cell

void UI_Card::SetData(const std::shared_ptr<CharacterCard>& card) const {
    // Without a card the cell keeps what it showed before.
    if (!card) return;
    SetSprite(picture, card->TemplateInfo()->ImgCard);
    SetSprite(equip, card->IconWeaponType());
    SetSprite(natrue, card->IconRoleType());
    ShowFrames(*card);
    ShowLevels(*card);
    Panels::Show(objLock, card->LockOn > 0);
    Panels::Show(objTeam, card->bSolution);
    // CanSkillUp also returns 0 for a missing card, which the check at the top has ruled out.
    ShowStars(*card, /*hasRainbow=*/CanSkillUp(card) == 0);
}

int UI_Card::CanSkillUp(const std::shared_ptr<CharacterCard>& card) const {
    if (!card) return 0;
    // The second passive skill counts only once it has a level. With the other three at 4, its
    // levels 0, 3 and 4 leave 0, 1 and 0 to gain.
    int open = card->PassiveSkillLevel2 > 0 ? MaxSkillLevel - card->PassiveSkillLevel2 : 0;
    for (const int skillLevel : {card->PassiveSkillLevel, card->TacticalSkillLevel, card->ResistanceSkillLevel})
        open += MaxSkillLevel - skillLevel;
    return open;
}

void UI_Card::ShowFrames(const CharacterCard& card) const {
    const bool isRaised = card.L() == TopRarity && card.TemplateInfo()->CardShowType == WideShowType;
    // A raised card of rarity 3 gets the order frame of 5 and the animation, while its second
    // frame stays at 3.
    const int shownRarity = isRaised ? TopRarity : card.Rarity();
    SetFrame(orderTop, "arms", card.Rarity());
    SetFrame(order, "order", shownRarity);
    Panels::Show(Object()->Child("Anim"), shownRarity == TopRarity);
}

void UI_Card::ShowLevels(const CharacterCard& card) const {
    const int breakthrough = card.BreakthroughLevel();
    if (level) level->SetText(Text::Format("Lv.{0}", card.Level()));
    // The text is emptied, not skipped, so a cell that is filled again does not keep the old
    // number.
    if (limit) limit->SetText(breakthrough != 0 ? Text::Format("+{0}", breakthrough) : "");

    Panels::Show(breakBg, breakthrough != 0);
    if (breakthrough != 0) SetSprite(breakBg, CommonPicture("limit", card.Rarity()));
}

void UI_Card::ShowStars(const CharacterCard& card, bool hasRainbow) const {
    if (starsEff && starsObj) {
        // The Lua call stands last, so only cards with the right particular and level cause it.
        const bool isDecorated = card.P() == PromiseParticular && card.Level() == PromiseLevel &&
                                 Lua::Call<bool>("GirlPromise.IsStageRewardHasGet", card.D(), PromiseStage);
        starsEff->SetActive(isDecorated);
        // Switched both ways, as the cell may have shown a decorated card before.
        starsObj->SetActive(!isDecorated);
        if (isDecorated) return;
    }

    for (int i = 0; i < std::ssize(stars); ++i) {
        if (!stars[i]) continue;
        stars[i]->SetActive(i < card.Rarity());
        SetEffStar(stars[i], hasRainbow);
    }
}

void UI_Card::SetEffStar(const ObjectPtr& star, bool show) const {
    ObjectPtr rainbow = star->Child("effstar");
    // The effect is made only when a star first needs it. Later calls find it by name and just
    // switch it.
    if (rainbow || !show) {
        Panels::Show(rainbow, show);
        return;
    }

    rainbow = Panels::Instantiate("Particle/other/G4_UI/other/e_ui_cc_rainbow_star_loop_mask.prefab", star);
    if (!rainbow) return;
    // Child looks for this name; without it, each call that shows the rainbow would add another.
    rainbow->SetName("effstar");
    rainbow->SetLocalPosition({});
    rainbow->SetLocalScale(Vec3::One * nScaleEffstart);

    const Ref<UIDepth> depth = rainbow->Add<UIDepth>();
    depth->order = RainbowOrder;
    depth->isUI = false;
    depth->NeedUpdate = true;
}

// The swipe area

void CardMask::Started() { pos = Rect().AnchoredPosition(); }

void CardMask::Frame() {
    // Undoes the shift of a finished drag, which ForgetDrag leaves to the next frame.
    if (!IsDragging) Rect().SetAnchoredPosition(pos);
}

void CardMask::OnDrag(const PointerPtr& data) {
    IsDragging = true;
    if (!DontChange) AllDelta += data->movement.x;
    // A drag of 100 pixels moves the picture by 30.
    Rect().SetAnchoredPosition({pos.x + FollowShare * AllDelta, pos.y});
    if (std::abs(AllDelta) <= SwipePixels) return;

    const Callback<void(bool)> answer(Ref(this), &CardMask::SetChangeCard);
    // The first value is true for a drag to the right. ChangeCard starts each drag as true, so a
    // screen that gives no answer counts as having agreed.
    Lua::Call("UI.Call", "UI_CardMain", "ShowNextCard", AllDelta > 0, answer);
    // If the call disabled this component, ForgetDrag has already cleared IsDragging. Copying it
    // keeps DontChange false then, where a plain true would hold up the next drag.
    DontChange = IsDragging; // the screen may have hidden the picture
    // After an accepted request the sum stays at 0 until the drag ends, since DontChange stops
    // further adding.
    if (ChangeCard) AllDelta = 0;
}

void CardMask::OnEndDrag(const PointerPtr&) {
    ForgetDrag();
    Logger::Info("End Drag");
}

void CardMask::ForgetDrag() {
    ChangeCard = true;
    AllDelta = 0;
    IsDragging = DontChange = false;
}

void CardMask::OnPointerClick(const PointerPtr&) {
    // A click that arrives before OnEndDrag belongs to the drag and does not open the details.
    if (!IsDragging) Lua::Call("UI.Call", "UI_CardMain", "ShowDetailCard");
}
} // namespace Game

REGISTER(Game::UI_Card, Game::CardMask)
