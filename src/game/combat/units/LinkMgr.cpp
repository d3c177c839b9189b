/*
 * Keeps the link effects between pairs of units and stretches each one from unit to unit. AddLine
 * takes an effect from the pool, gives its SchoolEffLine both ends and records the pair in a list
 * shared by the whole file. From then on SchoolEffLine::Frame follows the two objects by itself.
 * Removing a line, by pair or by a single unit, returns its effect to the pool.
 */
#include "game/combat/units/LinkMgr.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/combat/units/SchoolBaseController.h"
#include "game/config/settings/GSetting.h"
#include "game/effects/EffectPool.h"

using namespace Engine;

REGISTER(SchoolEffLine)

void SchoolEffLine::Frame() {
    constexpr float MinSquaredLength = 0.01f;
    constexpr float CollapsedScale = 0.01f;
    // The check on BaseLenght also protects the division below.
    if (!m_Enable || BaseLenght <= 0 || !m_StartObj || !m_EndObj) return;

    SceneObject& line = *Object();
    const Vec3 start = m_StartObj->Position() + Vec3::Up * m_StartYOffset;
    const Vec3 span = m_EndObj->Position() + Vec3::Up * m_EndYOffset - start;
    // The limit is on the squared length, so it means 0.1. A shorter span gives no dependable
    // direction, so the line collapses at its start.
    if (span.SquaredLength() <= MinSquaredLength) {
        line.SetLocalScale({1, 1, CollapsedScale});
        line.SetPosition(start);
        return;
    }

    const float stretch = span.Length() / BaseLenght;
    line.SetLocalScale({1, 1, stretch});
    line.SetForward(span);
    // CenterPos is measured on the unstretched effect and has to be scaled with it: a span of 5
    // with BaseLenght 2 and CenterPos 1 puts the object 2.5 along, in the middle.
    line.SetPosition(start + span.Normalized() * (stretch * CenterPos));
}

namespace Game {
namespace {
// The weak pointers keep a line from prolonging the life of its units.
struct Line {
    Ref<SceneObject> effect;
    std::weak_ptr<DamageCompent> from;
    std::weak_ptr<DamageCompent> to;

    bool Touches(const DamageCompent* unit) const {
        // The null check matters because an expired end also yields null and would otherwise match
        // a null unit.
        return unit && (from.lock().get() == unit || to.lock().get() == unit);
    }

    // Ignores the order of the two, so a line from a to b is also one from b to a.
    bool Joins(const DamageCompent* a, const DamageCompent* b) const { return Touches(a) && Touches(b); }
};

std::vector<Line> lines;

template <class Test>
void FreeLines(Test shouldGo) {
    std::erase_if(lines, [&](const Line& line) {
        if (!shouldGo(line)) return false;
        // The effect may have been destroyed elsewhere; its entry is erased all the same.
        if (line.effect) EffectPool::Free(line.effect);
        return true;
    });
}
} // namespace

void LinkMgr::AddLine(DamageCompent* from, DamageCompent* to) {
    if (!from || !to || from->IsDead() || to->IsDead() || IsHaveLine(from, to)) return;

    const auto effect = EffectPool::Spawn(Def::GetPath(Def::MonLinkEff1), {}, Rotation::Identity);
    if (!effect) return;
    SetEffLineArg(effect, *from, *to);
    // Recorded even if SetEffLineArg found no SchoolEffLine, so that the effect can still be
    // returned to the pool.
    lines.push_back({effect, from->weak_from_this(), to->weak_from_this()});
}

void LinkMgr::RemoveLine(DamageCompent* from, DamageCompent* to) {
    FreeLines([&](const Line& line) { return line.Joins(from, to); });
}

bool LinkMgr::IsHaveLine(DamageCompent* from, DamageCompent* to) {
    // Drops entries whose effect no longer exists, so that their units can be linked again.
    std::erase_if(lines, [](const Line& line) { return !line.effect; });
    return std::ranges::any_of(lines, [&](const Line& line) { return line.Joins(from, to); });
}

void LinkMgr::DeadRemoveLine(DamageCompent* unit) {
    FreeLines([&](const Line& line) { return line.Touches(unit); });
}

// Only empties the list; unlike FreeLines, it doesn't hand the effects back to the pool.
void LinkMgr::Clear() { lines.clear(); }

void LinkMgr::SetEffLineArg(const Ref<SceneObject>& effect, const DamageCompent& from, const DamageCompent& to) {
    const auto line = effect->Below<SchoolEffLine>();
    if (!line) {
        Logger::Error("the link effect {0} has no SchoolEffLine", effect);
        return;
    }

    line->m_StartObj = from.Controller->Object();
    // Half the collision height puts the end at the middle of the body. Both units need a
    // Controller here.
    line->m_StartYOffset = from.Controller->CollideHeigh / 2;
    line->m_EndObj = to.Controller->Object();
    line->m_EndYOffset = to.Controller->CollideHeigh / 2;
    line->m_Enable = true;
}
} // namespace Game
