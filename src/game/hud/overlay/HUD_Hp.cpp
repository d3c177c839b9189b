/*
 * Keeps the hit point bars and rescue markers of a fight over the units that they belong to, and
 * passes the boss's state on to its bar. Callers add units by index or id, which fills playerHps,
 * monsters and DeadSaveList; _Update then moves what these hold, projecting each kind through the
 * rectangle that it hangs from. The rates of girls are looked up anew in each update by HpRateOf,
 * whereas those of monsters and the boss are pushed in by the caller. Created has to run first, as
 * it finds the anchors and makes the pool, the boss bar and the template for girls.
 */
#include "game/hud/overlay/HUD_Hp.h"
#include "core/Lua.h"
#include "engine/reflect/Register.h"
#include "engine/reflect/ScriptLimits.h"
#include "engine/render/Camera.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "engine/ui/Image.h"
#include "game/assets/Pool.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/damage/DamageCompentList.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/config/tables/TableNumbers.h"
#include "game/fight/level/Fight.h"
#include "game/fight/monsters/SchoolAICharacter.h"
#include "game/fight/monsters/SchoolAIController.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/overlay/HUD.h"
#include "game/hud/overlay/UnitBars.h"
#include "game/hud/screen/HudTools.h"
#include "game/hud/screen/UIFightInterface.h"
#include "game/online/FightConfig.h"
#include "game/online/room/BaseRoom.h"
#include "game/online/team/KillData.h"

namespace Game {
using namespace Engine;
using Online::FightConfig;
REGISTER(HUD_Hp)
SCRIPT_LIMITS(HUD_Hp).MadeByGame().Unused("InstantiateGirlSave", {2});
REGISTER_AS(DeadSave, "Game.HUD_Hp.DeadSave")

constexpr int AssistSteps = 8;
constexpr float HitShowSeconds = 3;        // for which a hit shows a player's bar in a team fight
constexpr float RescueMarkerHeight = 0.5f; // metres
constexpr Color32 RescueColor{255, 201, 56};
constexpr Color32 DangerColor{255, 5, 34};

// Returns the leader of a room player, who counts from 1, or null.
static Ref<SceneObject> LeaderOf(int player) {
    return Fight::Ins && Fight::Ins->room ? Fight::Ins->room->GetPlayerLeaderTransform(player) : nullptr;
}

// Returns the share of hit points that a bar shows, or nothing if its girl is down.
static std::optional<float> HpRateOf(int index) {
    // Here an index is a place in the room counted from 0, while the room counts from 1, so index
    // 0 asks for player 1.
    if (FightConfig::isTeamFight()) {
        const auto leader = LeaderOf(index + 1);
        const auto unit = leader ? leader->Get<SchoolPlayerController>() : nullptr;
        // A missing leader, a missing controller and a dead girl all give the empty result, which
        // UpdatePlayerBars answers by hiding the bar; a rate of 0 would leave it on screen.
        if (!unit || unit->IsDead()) return {};
        return unit->DamageCom()->currHpRateF();
    }

    const auto& squad = UIFightInterface::Current;
    if (!squad || !squad->IsGirlAlive(index)) return {};
    return squad->GetHpRate(index);
}

// Starts the count afresh in either direction: a rescue climbs from 0 to NeedRescueTime, a
// countdown falls from the full MaxTeamRemainTime to 0.
void DeadSave::InitAdd(bool add) {
    IsAdd = add;
    allTime = add ? TeamMember::NeedRescueTime() : TeamFighting::MaxTeamRemainTime();
    nowTime = add ? 0 : allTime;
}

// Both directions stop at their end, so nowTime stays within 0 and allTime. DontChangeTime holds
// the countdown but not a rescue, and colour and fill are still refreshed while it is set, so a
// change of IsAdd shows at the next call.
void DeadSave::Advance(float seconds) {
    if (IsAdd)
        nowTime = std::min(nowTime + seconds, allTime);
    else if (!DontChangeTime)
        nowTime = std::max(nowTime - seconds, 0.0f);

    fill->SetColor(IsAdd ? RescueColor : DangerColor);
    fill->SetFillShare(Hud::Share(nowTime, allTime));
}

// Both are defined here because the header only declares AssistTimer and BossBar, and a unique_ptr
// needs the complete type wherever it may have to destroy its object.
HUD_Hp::HUD_Hp() = default;
HUD_Hp::~HUD_Hp() = default;

void HUD_Hp::Created() {
    const auto layer = Object()->Get<HUD>();
    anchorPlayer = layer->anchorPlayer;
    anchorMonster = layer->anchorMonster;
    poolMonsterHead = Hud::CreatePool("HUD_Monsters", layer->monsterInfoTemplate);

    LayeredBar::LoadColors();
    boss = std::make_unique<BossBar>(Hud::Part(Object(), "Content/BossHp"));
    objPlayerHpTpl = Hud::Part(Object(), "Content/GirlHp");
    // The template itself stays hidden; AddPlayerBar hands it to each new PlayerBar.
    objPlayerHpTpl->SetActive(false);
    // Set last, so that whoever comes in through ins finds the members above filled.
    ins = this;
}

// The layer is closed for a comic, and opened anew in the middle of a fight.
void HUD_Hp::Started() {
    std::vector<Ref<SchoolAIController>> living;
    DamageCompentList::Instance().GetControllerByBatchID(living, /*batchID=*/"");
    for (const auto& monster : living) {
        if (!monster->IsShowBlood) continue;
        monster->character()->CreateHeadIcon();
        monster->character()->RegisterBloodIcon(/*bRegister=*/true);
        // Goes after the registration, because UpdateMonsterSkills ignores an id that has no bar
        // yet.
        UpdateMonsterSkills(monster->Object().Id(), monster->character()->GetEliteSkills());
    }
}

void HUD_Hp::Destroyed() {
    playerHps.Clear();
    Hud::EndPool(poolMonsterHead);
}

Vec2 HUD_Hp::GetAnchor(const Ref<UiRect>& anchor, Ref<Camera> camera, Vec3 world, Vec3 up) {
    return Hud::Projection(anchor, camera).OverWorld(world + up);
}

// Rounding up moves a negative value towards 0, so a step counts only once its whole eighth is
// reached: rate 0.3 gives -2.4 and thus -2, and 0.05 gives -0.4 and thus 0.
int HUD_Hp::Partition(float rate) { return TableNumbers::CeilToInt(rate * -AssistSteps); }

void HUD_Hp::_Update() {
    const auto camera = Object()->Get<HUD>()->MainCamera();
    // Rescue markers are children of the layer itself, hence its own rectangle here and not one of
    // the two anchors.
    UpdateDeadSaves(Hud::Projection(Object()->Get<UiRect>(), camera));

    const Hud::Projection overMonsters(anchorMonster, camera);
    for (const auto& [id, bar] : monsters) bar->Follow(overMonsters);

    const Hud::Projection overGirls(anchorPlayer, camera);
    UpdatePlayerBars(overGirls);
    if (assistTime) assistTime->Update(overGirls);
    if (FightConfig::isTeamFight()) RefreshTeamFightHp();
}

// Girls

PlayerBar& HUD_Hp::AddPlayerBar(int index, const ObjectPtr& unit) {
    // A second call for the same index replaces the bar in place, so an index has at most one.
    auto& bar = playerHps.GetOrAdd(index);
    bar = std::make_shared<PlayerBar>(objPlayerHpTpl, unit);
    return *bar;
}

PlayerBar* HUD_Hp::PlayerBarAt(int index) const {
    const auto* bar = playerHps.Find(index);
    return bar ? bar->get() : nullptr;
}

void HUD_Hp::InitPlayerHp(int girl) {
    const auto& squad = UIFightInterface::Current;
    if (!squad || FightConfig::isTeamFight()) return;

    PlayerBar& bar = AddPlayerBar(girl, squad->GetGirlTransform(girl));
    // A hidden girl gets her bar as well, so that a later ShowHp finds one to show.
    if (!squad->IsGirlHide(girl)) bar.Show();
}

void HUD_Hp::InitTeamFightPlayerHp(int player) {
    // The bar is stored under the index from 0 but the leader is asked for by the number from 1:
    // player 1 lands at index 0, which HpRateOf and RefreshTeamFightHp turn back into 1.
    if (FightConfig::isTeamFight()) AddPlayerBar(player - 1, LeaderOf(player));
}

void HUD_Hp::InitAssistHp(int girl) {
    const auto team = Fight::GetLocalTeam();
    const auto member = team ? team->GetMember(girl) : nullptr;
    if (!member) return;

    // A member without a controller still gets a timer, with a null unit.
    const ObjectPtr unit = member->playerController ? member->playerController->Object() : nullptr;
    assistTime = std::make_unique<AssistTimer>(Hud::Part(Object(), "Content/SupportHp"), unit, member);
    assistTime->Update(Hud::Projection(anchorPlayer));
}

void HUD_Hp::ShowHp(int index) {
    PlayerBar* bar = PlayerBarAt(index);
    // In a team fight RefreshTeamFightHp alone decides by the last hit which bars show, so
    // requests to show or fade one are dropped.
    if (bar && !FightConfig::isTeamFight()) bar->Show();
}

void HUD_Hp::HideHp(int index) {
    PlayerBar* bar = PlayerBarAt(index);
    if (bar && !FightConfig::isTeamFight()) bar->FadeOut();
}

void HUD_Hp::ImmediatelyHideHp(int index) {
    PlayerBar* bar = PlayerBarAt(index);
    // A bar that is already fading is left to finish instead of being cut off.
    if (bar && !bar->IsFading()) bar->Hide();
}

void HUD_Hp::UpdatePlayerBars(const Hud::Projection& projection) {
    for (const auto& [index, bar] : playerHps) {
        if (!bar->IsShown()) continue;

        if (const auto rate = HpRateOf(index))
            bar->Update(*rate, projection);
        else
            bar->Hide();
    }
}

void HUD_Hp::RefreshTeamFightHp() {
    for (const auto& [index, bar] : playerHps) {
        const auto record = Online::KillData::Current().GetPlayerData(index + 1);
        const float hitTime = record ? record->pre_take_damage_time : 0;
        // A time of 0 stands for no hit, and a missing record is treated alike. It needs its own
        // test: 2 seconds into the clock, 0 >= 2 - 3 would hold and show every bar. At 10 seconds,
        // a hit at 7.5 still shows the bar and one at 6.9 lets it fade.
        const bool wasJustHit = hitTime != 0 && hitTime >= Time::Now() - HitShowSeconds;
        // The rate is asked for only to learn whether the girl is up. Without it, one who falls
        // right after a hit would have her bar shown here and hidden by UpdatePlayerBars in turn.
        if (wasJustHit && HpRateOf(index))
            bar->Show();
        else
            bar->FadeOut();
    }
}

Ref<SceneObject> HUD_Hp::InstantiateGirlSave(SchoolPlayerController& controller, Vec3 position) {
    const auto original = Hud::OptionalPart<UiRect>(Object(), "Content/GirlSave");
    const auto area = Object()->Get<UiRect>();
    if (!original || !area) return {};

    // A girl has one marker at most. The old one must go before controller.DeadSave is
    // overwritten, or it would stay in the list with no controller to remove it by.
    DestroyDeadSave(controller);
    const auto marker = std::make_shared<DeadSave>();
    marker->save = Scene::Copy(original->Object());
    marker->fill = Hud::Part<Image>(marker->save, "Bg/ImgFill");
    // The place is fixed now and does not move with the girl; only its projection is renewed.
    marker->pos = position + Vec3::Up * RescueMarkerHeight;
    Hud::Attach(marker->save, Object());
    marker->save->SetActive(true);
    marker->save->Get<UiRect>()->SetAnchoredPosition(Hud::Projection(area).OverWorld(marker->pos));

    // The controller and the list share the marker, so changes made through controller.DeadSave,
    // such as InitAdd, take effect in the next UpdateDeadSaves. Until then both times are 0.
    controller.DeadSave = marker;
    DeadSaveList.push_back(marker);
    return marker->save;
}

void HUD_Hp::DestroyDeadSave(SchoolPlayerController& controller) {
    // Clearing the controller's pointer first makes a repeated call harmless: it finds null and
    // returns.
    const auto marker = std::exchange(controller.DeadSave, nullptr);
    if (!marker) return;

    std::erase(DeadSaveList, marker);
    if (marker->save) Scene::Destroy(marker->save);
}

void HUD_Hp::UpdateDeadSaves(const Hud::Projection& projection) {
    for (const auto& marker : DeadSaveList) {
        // The object can be gone before its marker is, and such a marker is passed over.
        if (!marker->save) continue;

        marker->save->Get<UiRect>()->SetAnchoredPosition(projection.OverWorld(marker->pos));
        marker->Advance(Time::Delta());
    }
}

// Monsters

MonsterBar* HUD_Hp::MonsterBarOf(int id) const {
    const auto* bar = monsters.Find(id);
    return bar ? bar->get() : nullptr;
}

void HUD_Hp::RegisterMonster(const ObjectPtr& trans, int id, int currLayer, int layerCount, const std::string& icon,
                             float offset, bool HasBreak) {
    // The first registration of an id wins. To give the id to another unit, call RemoveMonster
    // first.
    if (monsters.ContainsKey(id)) return;

    const auto bar = std::make_shared<MonsterBar>(poolMonsterHead->Spawn(), trans, offset);
    bar->ShowKind(currLayer, icon, HasBreak);
    // Places the bar at once, so that it need not wait for the next _Update at the spot where the
    // pool left it.
    bar->Follow(Hud::Projection(anchorMonster));
    monsters.Add(id, bar);
}

void HUD_Hp::UpdateMonsterHp(int id, float rate, int currLayer, int maxLayer, float mpRate) {
    if (MonsterBar* bar = MonsterBarOf(id)) bar->ShowHp(rate, currLayer, maxLayer, mpRate);
}

void HUD_Hp::UpdateMonsterSkills(int id, const std::vector<int>& skills) {
    if (const MonsterBar* bar = MonsterBarOf(id)) bar->ShowSkills(skills);
}

void HUD_Hp::ChangeIcon(int id, const std::string& icon, const std::string& effPath) {
    if (const MonsterBar* bar = MonsterBarOf(id)) bar->ChangeIcon(icon, effPath);
}

void HUD_Hp::RemoveMonster(int id) {
    const MonsterBar* bar = MonsterBarOf(id);
    if (!bar) return;

    // Has to come before Remove, which drops the shared pointer that keeps `bar` alive.
    if (poolMonsterHead) poolMonsterHead->Free(bar->Root()); // it may have gone first with the scene
    monsters.Remove(id);
}

void HUD_Hp::SetBossHpActive(bool active, int layer, const std::string& iconPath, int layerCount,
                             const std::string& iconHead, const std::string& bossName) {
    boss->SetActive(active);
    if (!active) return;

    // With a layer of 0 or less the bar is switched on but keeps what it was last introduced with.
    if (layer > 0) boss->Introduce(layer, layerCount, iconPath, iconHead, bossName);
    Lua::Call("UI.Call", "UI_HUD", "OnInitBossHp");
}

void HUD_Hp::UpdateBossHp(float rate, int currLayer, int maxLayer, float mp, bool infiniteHp) {
    boss->ShowHp(rate, currLayer, maxLayer, mp, infiniteHp);
}

void HUD_Hp::ChangeBossIcon(const std::string& icon, const std::string& effPath) { boss->ChangeIcon(icon, effPath); }
} // namespace Game
