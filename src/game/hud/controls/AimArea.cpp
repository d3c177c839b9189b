/*
 * Keeps the state of the one current aim and draws it on the ground. Choosing a skill's row resets
 * the direction and may show the range ring; the setters then feed in a direction or angle and a
 * share of the range. LateUpdate turns that into positions each frame and opens the directional
 * shape when a direction first appears. CanCast reads the same state to decide whether the skill
 * may go off.
 */
#include "game/hud/controls/AimArea.h"
#include "engine/reflect/Register.h"
#include "engine/render/Camera.h"
#include "game/assets/AssetCache.h"
#include "game/camera/FightingCamera.h"
#include "game/combat/damage/DamageTypes.h"
#include "game/combat/girls/SchoolPlayerController.h"
#include "game/combat/weapons/AimIndicators.h"
#include "game/config/records/Skills.h"
#include "game/fight/level/Fight.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/level/SingleFighting.h"
#include "game/fight/squad/TeamFighting.h"
#include "game/fight/squad/TeamMember.h"
#include "game/hud/screen/HudTools.h"
#include "game/hud/screen/UIFightInterface.h"
#include "game/online/FightConfig.h"

namespace Game {
using namespace Engine;
using Hud::Show;
REGISTER(AimArea)

namespace {
// Lifts the shapes a little, so that they don't lie in the same plane as the ground.
constexpr float GroundClearance = 0.03f; // metres
constexpr float DefaultTargetRadius = 1;

// The shapes on the ground. Any of them may be missing.
struct Indicators {
    void HideAll() const {
        Show(range, false);
        Show(sector, false);
        Show(lane, false);
        Show(target, false);
    }

    void SetShowColor(bool isNormal) const {
        if (range) range->SetShowColor(isNormal);
        if (sector) sector->SetShowColor(isNormal);
        if (lane) lane->SetShowColor(isNormal);
        // The target ring is of the same class as the range ring, but is coloured through a call
        // of its own.
        if (target) target->SetTargetShowColor(isNormal);
    }

    Ref<RangeAimEff> range;
    Ref<SectorAimEff> sector;
    Ref<LineAimEff> lane;
    Ref<RangeAimEff> target; // where a thrown skill lands
};

struct Aim {
    Indicators shapes;
    Ref<SceneObject> targetTransform; // the girl
    // Null means that nobody is aiming, and LateUpdate then does nothing.
    std::shared_ptr<SkillAimCfg> aimCfg;
    std::optional<float> aimAngle; // goes before aimDir
    Vec3 aimDir;
    float drawRate = 0;
    // Once set, it stays set until the next SetCurrentAimCfg, even if the direction returns to
    // zero.
    bool bDirShow = false;
    bool isShowNormal = true;
    bool bAutoAim = false;
    Ref<SchoolBaseController> lastMon; // bears the mark of the automatic aim
};

Aim aim;

// Returns null when the prefab or its component is missing; the shape is then skipped wherever it
// would be drawn.
template <class Indicator>
Ref<Indicator> LoadIndicator(const std::string& path) {
    const auto object = AssetCache::LoadOnly(path);
    const auto indicator = object ? object->Get<Indicator>() : nullptr;
    if (indicator) indicator->Init();
    return indicator;
}

// What an argument means depends on the aim type. A fan has its radius and angle at 0 and 1, a
// lane its length and width, a throw keeps the target's radius at 1, and a directional skill its
// search radius at 0.
float ArgumentOf(const SkillAimCfg& cfg, std::size_t index, float otherwise = 0) {
    return index < cfg.AimArgs.size() ? cfg.AimArgs[index] : otherwise;
}

void ShowRing(const Ref<RangeAimEff>& ring, float radius) {
    if (!ring) return;

    Show(ring, true);
    ring->Radius = radius;
    ring->Update();
}

// Runs once per aim. The flag is set even if no shape can be drawn, because CanCast relies on it.
void ShowDirection(const SkillAimCfg& cfg) {
    aim.bDirShow = true;
    SingleFighting::SetIsSkillPointDown(true);

    const auto& [range, sector, lane, target] = aim.shapes;
    if (cfg.AimType == ESkillAimType::Throw) {
        // A row without this argument gets a ring of radius 1, whereas an explicit 0 means no
        // ring.
        if (const float radius = ArgumentOf(cfg, 1, DefaultTargetRadius); radius > 0) ShowRing(target, radius);
    } else if (cfg.AimType == ESkillAimType::Fan && sector) {
        Show(sector, true);
        sector->OutRadius = ArgumentOf(cfg, 0);
        sector->Angle = ArgumentOf(cfg, 1);
        sector->Update();
    } else if (cfg.AimType == ESkillAimType::Line && lane) {
        Show(lane, true);
        lane->Length = ArgumentOf(cfg, 0);
        lane->Width = ArgumentOf(cfg, 1);
        lane->Update();
    }
}

void Place(const Ref<Component>& shape, Vec3 position, Rotation rotation) {
    if (!shape) return;

    shape->Object()->SetPosition(position);
    shape->Object()->SetRotation(rotation);
}

void PlaceShapes(const SkillAimCfg& cfg) {
    const Vec3 base = aim.targetTransform->Position() + Vec3::Up * GroundClearance;
    const Rotation rotation = Rotation::Along(AimArea::AimDir());

    const auto& [range, sector, lane, target] = aim.shapes;
    Place(sector, base, rotation);
    Place(lane, base, rotation);
    if (range) range->Object()->SetPosition(base);
    // With a radius of 8 and a rate of 0.5, the target lies 4 metres from the girl along the aim.
    if (target) target->Object()->SetPosition(base + rotation * Vec3::Forward * (cfg.Radius() * aim.drawRate));
}

// Moves the mark of the automatic aim to a unit, or takes it away.
void Mark(const Ref<SchoolBaseController>& unit) {
    // The old mark goes only if the unit has changed, so a unit that stays the target isn't
    // switched off and on each frame.
    if (aim.lastMon && aim.lastMon != unit) aim.lastMon->SetTargetEffectShow(false);
    if (unit) unit->SetTargetEffectShow(true);
    aim.lastMon = unit;
}

bool AimsByItself(const SkillAimCfg& cfg) {
    using enum ESkillAimType;
    return cfg.AutoTarget != 0 &&
           (cfg.AimType == Throw || cfg.AimType == Line || cfg.AimType == Fan || cfg.AimType == Directional);
}

// Turns the nearest enemy into a direction and a rate, as if the player had aimed there. With no
// enemy in range the mark goes, but the last direction stays.
void AimAtNearestEnemy(const SkillAimCfg& cfg) {
    const auto& squad = UIFightInterface::Current;
    const Ref<SceneObject> enemy = squad ? squad->GetEnemyInRange(cfg.Radius()) : nullptr;
    Mark(enemy ? enemy->Get<SchoolBaseController>() : nullptr);
    if (!enemy) return;

    // The height is dropped, so the direction and the distance are measured along the ground.
    const Vec3 way = (enemy->Position() - aim.targetTransform->Position()) * Vec3{1, 0, 1};
    // An enemy 3 metres away with a radius of 6 gives 0.5, and PlaceShapes turns that back into 3
    // metres.
    AimArea::SetValidAndDir(true, way, Hud::Share(way.Length(), cfg.Radius()));
}

bool HasEnemyWithin(int girlIdx, float radius) {
    const auto team = Fight::GetLocalTeam();
    const auto member = team ? team->GetMember(girlIdx) : nullptr;
    if (!member) return false;

    const auto& enemies = member->playerController->FindPawnBySphere(member->Position(), radius,
                                                                     emCharacterRelation::Enemy, /*deathCanFind=*/true);
    // Destructible objects don't count: a skill that needs an enemy isn't released at scenery
    // alone.
    return std::ranges::any_of(enemies, [](const auto& enemy) { return !enemy->IsDestructible(); });
}
} // namespace

// Begins with Destroy, which also forgets the girl, so SetPlayer has to come after it.
void AimArea::Init() {
    Destroy();
    aim.shapes = {.range = LoadIndicator<RangeAimEff>("Aim/RangeAimEff.prefab"),
                  .sector = LoadIndicator<SectorAimEff>("Aim/SectorAimEff.prefab"),
                  .lane = LoadIndicator<LineAimEff>("Aim/LineAimEff.prefab"),
                  .target = LoadIndicator<RangeAimEff>("Aim/TargetAimEff.prefab")};
    aim.shapes.HideAll();
}

// The mark and the shapes are switched off before the reset, which drops the references needed to
// reach them.
void AimArea::Destroy() {
    Mark(nullptr);
    aim.shapes.HideAll();
    aim = {};
}

void AimArea::SetPlayer(const Ref<SceneObject>& trans, std::uint32_t) { aim.targetTransform = trans; }

void AimArea::SetCurrentAimCfg(std::shared_ptr<SkillAimCfg> cfg) {
    if (Online::FightConfig::IsServer()) return;

    aim.aimCfg = std::move(cfg);
    aim.bDirShow = false;
    SetCancel(false);
    // The zero direction keeps the directional shape closed until a real one is set.
    SetValidAndDir(true, {}, 0);

    if (!aim.aimCfg)
        aim.shapes.HideAll();
    else if (!aim.aimCfg->NotShowRange)
        ShowRing(aim.shapes.range, aim.aimCfg->Radius());
}

// A direction and an angle replace each other, so the setter called last decides.
void AimArea::SetValidAndDir(bool valid, Vec3 dir, float rate) {
    aim.aimAngle.reset();
    aim.aimDir = dir.Normalized();
    SetValidAndRate(valid, rate);
}

// An angle of 0 is a real direction, straight forward. That is why the angle is optional instead
// of using 0 for none.
void AimArea::SetValidAndAngle(bool valid, float angle, float rate) {
    aim.aimAngle = angle;
    aim.aimDir = {};
    SetValidAndRate(valid, rate);
}

void AimArea::SetValidAndRate(bool valid, float rate) {
    aim.drawRate = rate;
    // Recolours the shapes only when validity changes, since this may run each frame.
    if (valid != aim.isShowNormal) SetCancel(!valid);
}

// Changes only the state and the colour; the row, the direction and the rate remain.
void AimArea::SetCancel(bool inCancel) {
    aim.isShowNormal = !inCancel;
    aim.shapes.SetShowColor(aim.isShowNormal);
}

void AimArea::SetAutoAim(bool on) {
    aim.bAutoAim = on;
    if (!on) Mark(nullptr);
}

void AimArea::LateUpdate() {
    // The copy keeps the row alive for the whole call, even if the current aim is replaced
    // meanwhile.
    const auto cfg = aim.aimCfg;
    if (!cfg) return;

    if (aim.targetTransform) {
        // The automatic aim goes first, so the shapes are placed by this frame's direction.
        if (aim.bAutoAim && AimsByItself(*cfg)) AimAtNearestEnemy(*cfg);
        PlaceShapes(*cfg);
    }
    if (!aim.bDirShow && AimDir() != Vec3()) ShowDirection(*cfg);
}

bool AimArea::CanCast(bool bDraging, int girlIdx, bool isKeyboard) {
    return CanCast(bDraging, girlIdx, aim.aimCfg.get(), isKeyboard, /*isAutoCast=*/false);
}

// Without a row nothing can be cast, and a negative girl index skips the remaining checks. A
// directional skill needs an enemy near the girl, within AutoRadius for an automatic cast and
// within its first argument otherwise.
bool AimArea::CanCast(bool bDraging, int girlIdx, const SkillAimCfg* cfg, bool isKeyboard, bool isAutoCast) {
    if (!cfg) return false;
    if (girlIdx < 0) return true;

    const bool needsEnemy = cfg->AimType == ESkillAimType::Directional;
    if (needsEnemy && !HasEnemyWithin(girlIdx, isAutoCast ? cfg->AutoRadius() : ArgumentOf(*cfg, 0))) return false;

    // Only one case is refused here: a skill with a target choice of its own, not cast by key or
    // drag, while no direction is shown yet.
    return isKeyboard || bDraging || cfg->AutoTarget == 0 || aim.bDirShow;
}

float AimArea::DrawRate() { return aim.drawRate; }

bool AimArea::DirShow() { return aim.bDirShow; }

Vec3 AimArea::AimDir() { return aim.aimAngle ? Rotation::About(Vec3::Up, *aim.aimAngle) * Vec3::Forward : aim.aimDir; }

// Uses the fight's camera if there is one, and otherwise the main camera.
Vec2 AimArea::AimScreenDir() {
    const auto camera = GameMode::instance ? GameMode::instance->fightCamera : nullptr;
    return camera ? camera->GetScreenDirection(AimDir()) : GetScreenDirection(AimDir());
}

Vec2 AimArea::GetScreenDirection(Vec3 dir) {
    const auto camera = Camera::Main();
    return FightingCamera::ScreenDirection(camera ? camera->Object() : nullptr, dir);
}
} // namespace Game
