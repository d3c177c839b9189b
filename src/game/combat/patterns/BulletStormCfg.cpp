/*
 * Turns the "|"-separated AddArgs of a pattern's row into typed fields, and those fields back into
 * text. Both ways go through ForEachAddArg, which alone fixes the order.
 */
#include "engine/text/Text.h"
#include "game/combat/skills/SchoolTools.h"
#include "game/config/records/Skills.h"

namespace Text = Engine::Text;

namespace {
// Calls `visit` with each field of the extra arguments, in their order.
void ForEachAddArg(BulletStormCfg& row, auto visit) {
    // An item is known by its place only, so a new field belongs at the end; anywhere else it
    // would shift the items of existing rows.
    [&](auto&... fields) { (visit(fields), ...); }(row.isBindPosition, row.isBindRotation, row.YOffset,
                                                   row.isBindChildren, row.StartEffDelay, row.CastEffDelay,
                                                   row.BindChilRotaType, row.isKeepOnDeath, row.isCastEffMove,
                                                   row.PosOffset.x, row.PosOffset.y, row.WarningEffDelay);
}

void Read(std::string_view item, bool& field) { field = SchoolTools::Str2Bool(item); }

void Read(std::string_view item, float& field) { field = SchoolTools::StrToFloat(item); }

void Read(std::string_view item, BsBindChildRotaType& field) {
    field = Text::Try<BsBindChildRotaType>(item).value_or(BsBindChildRotaType::None);
}
} // namespace

void BulletStormCfg::ReadAddArgs() {
    const auto items = Text::Pieces(AddArgs, "|");
    std::size_t next = 0;
    // Missing items are read as empty and reset their fields to false, 0 or None, so no earlier
    // value survives. Items beyond the last field are ignored.
    ForEachAddArg(*this, [&](auto& field) { Read(next < items.size() ? items[next++] : "", field); });
}

const std::string& BulletStormCfg::GenAddArgs() {
    std::vector<std::string> items;
    ForEachAddArg(*this, [&](const auto& field) { items.push_back(Text::Of(field)); });
    AddArgs = Text::Join(items, "|");
    return AddArgs;
}
