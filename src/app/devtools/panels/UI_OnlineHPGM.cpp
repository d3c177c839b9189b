/*
 * Puts hit-point labels over the living units near the squad's leader. Frame collects the units,
 * has UpdateTxt bring the pool to their number, then fills label i from unit i. Without a squad, a
 * leader or a camera the collection is empty, so UpdateTxt is asked for no labels.
 */
#include "app/devtools/panels/UI_OnlineHPGM.h"
#include "app/devtools/Gate.h"
#include "app/devtools/Rows.h"
#include "engine/reflect/Register.h"
#include "engine/render/Screen.h"
#include "engine/text/Text.h"
#include "engine/ui/UiText.h"
#include "game/camera/FightingCamera.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/online/FightConfig.h"

REGISTER(UI_OnlineHPGM)

using namespace Engine;
using Game::Fight, Game::GameMode;

void UI_OnlineHPGM::Started() {
    if (Game::DevTools::Admit(*this)) HPTxtTmp->SetActive(false);
}

const Ref<Camera>& UI_OnlineHPGM::cam() {
    // Looked up at each call until the fight has a camera, and kept from then on.
    if (!_Cam && GameMode::instance && GameMode::instance->fightCamera)
        _Cam = GameMode::instance->fightCamera->GetCamera();
    return _Cam;
}

void UI_OnlineHPGM::UpdateTxt(int Count) {
    constexpr int MaxLabels = 1000;
    // The clamp comes before the cast, which would turn -1 into a huge size.
    Game::DevTools::ShowRows(pool, HPTxtTmp, static_cast<std::size_t>(std::clamp(Count, 0, MaxLabels)));
}

Vec2 UI_OnlineHPGM::GetLocalScreenPosition(Vec2 point) {
    constexpr Vec2 Canvas{1080, 720};
    // Scales pixels to the canvas and moves the origin to its centre. On a screen of 1920 by 1080,
    // (1920, 1080) gives (540, 360) and (960, 540) gives (0, 0).
    return {point.x * Canvas.x / static_cast<float>(Screen::Width()) - Canvas.x / 2,
            point.y * Canvas.y / static_cast<float>(Screen::Height()) - Canvas.y / 2};
}

void UI_OnlineHPGM::Frame() {
    constexpr float SightMetres = 10;
    constexpr float LabelHeight = 2;
    const auto squad = Fight::GetLocalTeam();
    const auto leader = squad ? squad->leader : nullptr;

    // The room server tells every player about every unit.
    ComsInView.clear();
    for (const auto& unit : leader&& cam() ? Game::DamageCompentList::Instance().ComList : Game::DamageComs())
        if (unit->Controller && unit->IsAlive() &&
            Distance(unit->Controller->Object()->Position(), leader->Position()) < SightMetres)
            ComsInView.push_back(unit);

    UpdateTxt(static_cast<int>(ComsInView.size()));
    for (std::size_t i = 0; i < ComsInView.size(); ++i) {
        const Game::DamageCompent& unit = *ComsInView[i];
        const Vec3 point = cam()->WorldToScreen(unit.Controller->Object()->Position() + Vec3::Up * LabelHeight);
        const int hitPoints = Online::FightConfig::IsOnline() ? unit.ServerHitPoint : unit.currHitPoint();
        pool[i]->Get<UiText>()->SetText(Text::Format("Hp:{0}/{1}", hitPoints, unit.MaxHitPoint()));
        pool[i]->Get<UiRect>()->SetAnchoredPosition(GetLocalScreenPosition({point.x, point.y}));
    }
}
