// Casting a skill that drops a series of bombs, each of which casts further skills where it falls.
#include "game/combat/damage/UnitParts.h"
#include "game/combat/skills/DamageConfig.h"
#include "game/combat/skills/FightSkillMagic.h"
#include "game/config/GameConfig.h"
#include "game/config/records/Bullets.h"

namespace Game {
namespace {
using Engine::Rotation;
using Engine::Vec3;

// The target is held weakly, so a waiting bomb doesn't keep a unit alive.
struct Bomb {
    int turn; // it falls this many intervals after the cast
    Vec3 position;
    std::weak_ptr<DamageCompent> target;
};

// Returns the row's fixed points of the level that lie within its range.
std::vector<Vec3> FixedPoints(BombingBaseInfo& row, Vec3 centre) {
    std::vector<Vec3> points;
    for (const std::vector<float>& pair : row.GetCustomCoordinate()) {
        if (pair.size() < 2) continue;

        // The pairs are x and z in the world, not offsets from the centre. They take the centre's
        // height, so the range is measured on the level.
        const Vec3 point{pair[0], centre.y, pair[1]};
        if (Distance(point, centre) <= row.Range) points.push_back(point);
    }
    return points;
}

// Returns the points of one of the row's patterns, drawn at random.
std::vector<Vec3> PatternPoints(DamageCompent& caster, const BombingBaseInfo& row, Vec3 centre) {
    const std::string& file = row.CustomPos[caster.random.Range(0, static_cast<int>(row.CustomPos.size()))];
    const float facing = Rotation::Along(caster.CurrForward()).Angles().y;

    std::vector<Vec3> points;
    for (const auto& place : GameConfig::GetWithFileName<BombingCustomPosInfo>(file)) {
        // Places are fractions of the range. -1 keeps the pattern fixed in the world; other angles
        // are added to the caster's facing. With a range of 10, a place of (0, 0.5) and an angle
        // of 0, the bomb falls 5 m from the centre in the direction that the caster faces.
        const float degrees = place->relativeangle == -1 ? 0 : facing + place->relativeangle;
        points.push_back(centre + Rotation::About(Vec3::Up, degrees) * (Vec3{place->nX, 0, place->nY} * row.Range));
    }
    return points;
}

std::vector<Vec3> RandomPoints(DamageCompent& caster, const BombingBaseInfo& row, Vec3 centre, int count) {
    std::vector<Vec3> points;
    for (int i = 0; i < count; ++i) {
        const Engine::Vec2 offset = caster.random.InsideUnitCircle() * row.Range;
        points.push_back(centre + Vec3{offset.x, 0, offset.y});
    }
    return points;
}

std::vector<Bomb> BombsOnGround(DamageCompent& caster, BombingBaseInfo& row, const Cast& cast, Vec3 centre, int count) {
    std::vector<Vec3> points;
    if (!row.CustomCoordinate.empty())
        points = FixedPoints(row, centre);
    else if (!row.CustomPos.empty())
        points = PatternPoints(caster, row, centre);
    else
        points = RandomPoints(caster, row, centre, count);
    // In front, the centre gets the first bomb and survives the cut below: with a count of 3 and
    // three random points, the last point is dropped.
    if (row.AddTargetPos) points.insert(points.begin(), centre);

    std::vector<Bomb> bombs;
    // The count is an upper limit. A pattern of five points with a count of 8 gives five bombs,
    // and with a count of 3 its first three.
    for (int turn = 0; turn < std::min<int>(count, points.size()); ++turn)
        bombs.push_back({turn, points[turn], cast.target});
    return bombs;
}

std::vector<Bomb> BombsOnUnits(DamageCompent& caster, const BombingBaseInfo& row, const Cast& cast, Vec3 centre,
                               int count) {
    ScratchComs victims;
    if (!row.TargetOnly)
        caster.FindPawnBySphere(*victims, centre, row.Range, cast.skill->SkillId);
    else if (cast.target)
        victims->push_back(cast.target);
    // A target given by the cast is filtered as well. This comes before the turns are dealt out,
    // so none falls to a unit that can't be bombed.
    std::erase_if(*victims, [&](const auto& victim) { return !row.CanBombing(*victim); });

    const int victimCount = static_cast<int>(victims->size());
    std::vector<Bomb> bombs;
    // Without victims there are no bombs, and the remainder below never divides by zero.
    for (int turn = 0; turn < count && victimCount > 0; ++turn) {
        // Two victims and a count of 3 are bombed in the order 0, 1, 0. With CastAll each turn
        // bombs both, six bombs in all.
        const int chosen = row.CastType == CastType::Random ? caster.random.Range(0, victimCount) : turn % victimCount;
        for (int place = 0; place < victimCount; ++place)
            if (place == chosen || row.CastType == CastType::CastAll)
                bombs.push_back({turn, (*victims)[place]->CurrPostion(), (*victims)[place]});
    }
    return bombs;
}
} // namespace

// Nothing is cast here: each bomb queues one entry in waiting for each of the row's BombSkill ids.
// With an interval of 5, turns 0, 1 and 2 fall due after 1, 6 and 11 steps.
void SkillCaster::CastBombing(const Cast& cast) {
    const auto row = DamageConfig::Instance->GetBombingBaseInfo(cast.skill->SkillId);
    if (!row) return;

    const Vec3 centre = cast.targetPos.value_or((cast.target ? *cast.target : unit).CurrPostion());
    // Range leaves out its upper end, hence the + 1: limits of 3 and 5 give 3, 4 or 5.
    const int count =
        row->MaxBombNum > row->MinBombNum ? unit.random.Range(row->MinBombNum, row->MaxBombNum + 1) : row->MinBombNum;
    const bool fallsOnUnits = row->CastType != CastType::None || row->TargetOnly;
    const auto bombs =
        fallsOnUnits ? BombsOnUnits(unit, *row, cast, centre, count) : BombsOnGround(unit, *row, cast, centre, count);

    // The first bomb falls in the next step.
    for (const Bomb& bomb : bombs)
        for (const int skillId : row->BombSkill)
            waiting.push_back({1 + bomb.turn * row->TimeInterval, skillId, cast.skill, bomb.target, bomb.position});
}
} // namespace Game
