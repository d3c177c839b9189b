/*
 * Keeps one lasting effect per equipment skill on a unit. Adding a skill again sets its existing
 * effect anew instead of stacking another, and removing it empties the effect but leaves the entry
 * for the next add. The unit's public methods hold a shared pointer to it while they change an
 * effect, so it outlives the call.
 */
#include "game/combat/casts/ItemSkills.h"
#include "game/combat/damage/UnitParts.h"

namespace Game {
void ItemSkills::Add(int skillId, int level, bool isWeaponOnly) {
    const auto skill = unit.GetSkillMagic(skillId, level);
    if (!skill) return;

    std::unique_ptr<Entry>& slot = entries[skillId];
    if (!slot) slot = std::make_unique<Entry>();

    Entry& entry = *slot;
    // Once whole, an entry stays so until Remove: a later weapon-only add doesn't narrow its
    // source.
    entry.isWhole = entry.isWhole || !isWeaponOnly;
    const auto source = entry.isWhole ? LastingEffect::Source::Item : LastingEffect::Source::WeaponOnly;
    entry.effect.Set(unit, {skill, /*stacks=*/1, source, unit.weak_from_this()});
}

void ItemSkills::Remove(int skillId) {
    const std::unique_ptr<Entry>* slot = entries.Find(skillId);
    if (!slot) return;

    Entry& entry = **slot;
    entry.isWhole = false;
    entry.effect.Set(unit, {});
}

void ItemSkills::Refresh() {
    std::vector<LastingEffect*> effects; // entries stay where they are
    for (const auto& [skillId, entry] : entries) effects.push_back(&entry->effect);
    for (LastingEffect* effect : effects) effect->Refresh(unit);
}

void DamageCompent::AddWeaponAttribute(int SkillId, int Level, bool bWeaponOnly) {
    const auto keptAlive = shared_from_this();
    parts->items.Add(SkillId, Level, bWeaponOnly);
}

void DamageCompent::UseItemAttribute(int SkillId, int Level, bool IsEnd) {
    const auto keptAlive = shared_from_this();
    if (IsEnd)
        parts->items.Remove(SkillId);
    else
        parts->items.Add(SkillId, Level, /*isWeaponOnly=*/false);
}
} // namespace Game
