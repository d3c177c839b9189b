/*
 * Looks up a monster template's attribute and adds one to its place in the kill table.
 */
#include "game/fight/results/Kills.h"
#include "game/combat/skills/NpcDataMgr.h"
#include "game/config/records/Units.h"

namespace Game::Kills {
void CountByAttribute(ByAttribute& kills, int templateId, bool isBoss) {
    constexpr int Attributes = 10;

    const auto row = NpcDataMgr::Loaded().GetMonsterTemplateInfo(templateId);
    const int attribute = row ? static_cast<int>(row->AttributeType) : -1;
    // Attribute 3 counts at place 3, or at 13 for a boss; the -1 of an unknown template fails the
    // range test.
    if (attribute >= 0 && attribute < Attributes) ++kills[attribute + (isBoss ? Attributes : 0)];
}
} // namespace Game::Kills
