/*
 * Registers the record types for lookup by the engine, picks the next shot index of a repeated
 * cast and fetches a mask's texts by key.
 */
#include "game/combat/skills/SkillRecords.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/config/settings/Localization.h"

REGISTER(SkillInfo, FHealthRange, FSkillStageInfo, FakeMotionInfo, CameraShakeInfo, Game::MaskAttribute, Game::TaskVar)

void CastMulSKillInfo::SetNextIndx(Game::DamageCompent& launcher) {
    if (!bRandom) {
        ++nextInd;
        return;
    }

    // AtkTimes counts down while the shots are fired, so the first call fixes the number of indexes.
    if (RanSave.empty()) RanSave.resize(static_cast<std::size_t>(std::max(AtkTimes, 0)));
    const int count = static_cast<int>(RanSave.size());

    // The probe starts at a random distance and wraps, visiting each index at most once: with
    // count 4, nextInd 3 and a draw of 2, it tries 2, 3, 0, 1. A count of 0 skips the loop and its
    // modulo.
    nextInd += launcher.random.Range(0, count);
    for (int tried = 0; tried < count; ++tried) {
        nextInd = (nextInd + 1) % count;
        if (RanSave[nextInd]) continue;

        RanSave[nextInd] = true;
        return;
    }
}

namespace Game {
std::string MaskAttribute::Name() const { return Localization::Get("Mask." + NameIndex); }

std::string MaskAttribute::Desc() const { return Localization::Get("Mask." + DescIndex); }
} // namespace Game
