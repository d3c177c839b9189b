/*
 * Builds one line of text per player by cloning a hidden template, then rewrites the lines late in
 * each frame from the local team's damage shares. Offline no line is made, so the update has
 * nothing to do.
 */
#include "game/hud/modes/UI_PvpRank.h"
#include "engine/reflect/Register.h"
#include "engine/ui/UiText.h"
#include "game/fight/level/Fight.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/hud/screen/HudTools.h"
#include "game/online/FightConfig.h"
#include "game/utils/Utils.h"

namespace Game {
using namespace Engine;
REGISTER(UI_PvpRank)

void UI_PvpRank::Created() {
    DamageRank = Hud::Part(Object(), "Panel/DamageRank");
    rankItem = Hud::Part(DamageRank, "Item");
    rankItem->SetActive(false);
}

void UI_PvpRank::Started() {
    if (!Online::FightConfig::IsOnline()) return;

    for (std::size_t player = 0; player < Fight::Players().size(); ++player) {
        ranks.push_back(Hud::Part<UiText>(Utils::Clone(rankItem, DamageRank, /*active=*/true), "Text"));
        ranks.back()->SetText(Text::Format("玩家{0} 伤害占比：0%", player));
    }
}

void UI_PvpRank::LateFrame() {
    const auto team = Fight::GetLocalTeam();
    if (!team || team->damageRank.size() < ranks.size()) return;

    for (std::size_t player = 0; player < ranks.size(); ++player) {
        const float share = team->damageRank[player];
        // A share of 0 leaves the line as it stands. The value is already in percent: 12.34 shows
        // as 12.3%.
        if (share > 0) ranks[player]->SetText(Text::Format("玩家{0} 伤害占比：{1:#0.0}%", player, share));
    }
}
} // namespace Game
