/*
 * Fills a copied panel with a team-mate's name, portrait, squad bar and girl marks, then keeps it
 * in step with her fight. The constructor looks up the parts once and sizes the bar from the
 * squad's maxima, so player->team must be set by then. Refresh works through the references kept
 * and reads the squad's data anew at each call. Two values carry over between calls: lastHp, which
 * gives the bar its direction of change, and shownTotal, which saves rewriting an unchanged
 * number.
 */
#include "game/hud/modes/PvpPlayerPanel.h"
#include "engine/ui/Controls.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiText.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/modes/UI_FightPvp.h"
#include "game/hud/modes/Voice.h"
#include "game/hud/screen/FightHp.h"
#include "game/hud/screen/HudTools.h"
#include "game/hud/screen/UIFightInterface.h"
#include "game/online/room/RoomPlayer.h"
#include "game/online/status/PlayerStatus.h"
#include "game/utils/Utils.h"

namespace Game {
using namespace Engine;
using Hud::Part;

namespace {
constexpr float BarWidth = 270; // hit points and shield together, in canvas units

float ShareOf(int part, int whole) { return Hud::Share(static_cast<float>(part), static_cast<float>(whole)); }

// The mark on the button is itself the mute state. A click flips it first, so the voice object
// then gets the new value, not the old one.
void BindMuteButton(const Ref<SceneObject>& panel) {
    const auto muted = Part(panel, "BtnVoice/Disable");
    muted->SetActive(false);
    Part<Button>(panel, "BtnVoice")->OnClick().Add([muted] {
        muted->SetActive(!muted->IsSwitchedOn());
        if (UI_FightPvp::Ins) UI_FightPvp::Ins->voiceCom->AvoidPlayer(muted->IsSwitchedOn());
    });
}
} // namespace

// teamMate is empty after the move, so the body has to read player instead.
PvpPlayerPanel::PvpPlayerPanel(const ObjectRef& panel, std::shared_ptr<Online::RoomPlayer> teamMate)
    : player(std::move(teamMate)), ChatPop(Part(panel, "ChatPop")), Select(Part(panel, "Select")),
      AutoFight(Part(panel, "State/Auto")), Offline(Part(panel, "State/Offline")), Dead(Part(panel, "Dead")),
      EmojiImg(Part<Image>(panel, "ChatPop/Image")) {
    Select->SetActive(false);
    // The handler holds a copy of the index and no pointer to this panel, so it does not depend on
    // the panel's lifetime.
    Part<Button>(panel, "Portrait")->OnClick().Add([index = player->index] { GameMode::OnlineLookOther(index); });

    ShowIdentity(panel);
    BindBar(panel);
    BindDots(panel);
    BindMuteButton(panel);
}

void PvpPlayerPanel::ShowIdentity(const ObjectRef& panel) {
    const Color color = UI_FightPvp::NameColor(player->index);
    const auto name = Part<UiText>(panel, "Name/Text");
    Hud::ShowPlayerText(*name, player->Name, Hud::MaxNameCharacters);
    name->SetColor(color);
    Part<Image>(panel, "Name/Img")->SetColor(color);
    Part<UiText>(panel, "Name/TxtNum")->SetText(std::to_string(player->index));

    // A player without an icon gets a null sprite, which replaces any picture that the copied
    // panel came with.
    const auto portrait = player->Icon.empty() ? nullptr : UIFightInterface::LoadSprite(player->Icon);
    Part<Image>(panel, "Portrait/icon")->SetSprite(portrait);
}

void PvpPlayerPanel::BindBar(const ObjectRef& panel) {
    hpEff = Part<FightHp>(panel, "Hp");
    HpIcon = Part<Image>(panel, "Hp/Icon");
    Shield = Part<Image>(panel, "Hp/Shield");
    HpTxt = Part<UiText>(panel, "Hp/Text");
    hpEff->Fill();

    // The two maxima divide BarWidth between them. With 8000 hit points and 1000 shield, the hit
    // points get 240 units and the shield 30.
    const TeamFighting& team = *player->team;
    const int total = team.maxTeamHp + team.maxShield;
    const Vec2 hpSize{ShareOf(team.maxTeamHp, total) * BarWidth, 0};
    Shield->Rect().SetSize({ShareOf(team.maxShield, total) * BarWidth, 0});
    HpIcon->Rect().SetSize(hpSize);
    Part<UiRect>(panel, "Hp/Effect")->SetSize(hpSize);
}

void PvpPlayerPanel::BindDots(const ObjectRef& panel) {
    for (int k = 0; k < std::ssize(Dots); ++k) {
        const auto dot = Part(panel, Text::Format("Dots/Dot{0}", k + 1));
        Dots[k] = {Part(dot, "Dead"), Part(dot, "Img")};
        // A squad of two hides the whole third dot. Refresh switches only the marks inside a dot,
        // so it does not bring this one back.
        if (k >= player->team->memberCount()) dot->SetActive(false);
    }
}

void PvpPlayerPanel::Refresh() {
    RefreshBar();

    const auto& girls = player->team->members;
    for (std::size_t k = 0; k < std::min(girls.size(), Dots.size()); ++k) {
        Dots[k].dead->SetActive(girls[k]->IsDead());
        Dots[k].img->SetActive(!girls[k]->IsDead());
    }
    UpdateState();
}

void PvpPlayerPanel::RefreshBar() {
    const TeamFighting& team = *player->team;
    const float rate = Clamp01(ShareOf(team.currTeamHp, team.maxTeamHp));
    // The exchange stores the present hit points for the next call and yields the previous ones.
    // Falling from 800 to 600 of 1000 gives last 0.8 and rate 0.6, so isUp is false. The first
    // call starts from 0.
    const float last = ShareOf(std::exchange(lastHp, team.currTeamHp), team.maxTeamHp);
    HpIcon->SetFillShare(rate);
    hpEff->PlayEffect(rate, last, /*checkColor=*/false, /*isUp=*/rate > last);

    Shield->SetFillShare(team.ShieldRate);
    // Keeps the shield joined to the end of the filled part: at half hit points on a 240 wide bar
    // it moves 120 to the left.
    Shield->Rect().SetAnchoredPosition({(rate - 1) * HpIcon->Rect().Size().x, 0});

    const int total = static_cast<int>(team.currShield() + static_cast<float>(team.currTeamHp));
    // shownTotal starts at -1, which no total from 0 up equals, so the first refresh writes the
    // text even for an empty bar.
    if (std::exchange(shownTotal, total) != total) HpTxt->SetText(Utils::FormatString(std::to_string(total)));
}

void PvpPlayerPanel::UpdateState() {
    const bool isDown = player->team->AliveGirlCount < 1;
    Dead->SetActive(isDown);
    // A squad with no girl alive shows the dead mark alone, even if automatic play is still
    // switched on.
    AutoFight->SetActive(!isDown && player->playerStatus->PlayerAutoController().open);
    Offline->SetActive(player->onlineState() == Online::OnlineState::Offline);
}

void PvpPlayerPanel::ShowEmoji(const Ref<Sprite>& emoji) {
    ChatPop->SetActive(false); // restarts the bubble's animation
    ChatPop->SetActive(true);
    EmojiImg->SetSprite(emoji);
}
} // namespace Game
