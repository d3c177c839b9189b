/*
 * Looks up the offsets of background pictures in a table that is read once.
 */
#include "game/ui/widgets/layout/UIBgAdaptation.h"
#include "engine/reflect/Register.h"
#include "game/config/records/Screens.h"
#include "game/config/tables/CsvFile.h"
#include "game/config/tables/TypedCell.h"

REGISTER(UIBgAdaptation)

Engine::Vec3 UIBgAdaptation::GetBgOffset(std::string_view path) {
    // Built at the first call and kept from then on, so the table must be loadable by then. A
    // later row for the same path replaces an earlier one.
    static const auto offsetDic = [] {
        Engine::OrderedMap<std::string, Engine::Vec3> offsets;
        for (const auto& row : Game::CsvFile::Load<UIBgAdaptationUIBgoffset>("UIBgOffset.txt", /*header=*/1))
            offsets[row->BgPath] = Game::TypedCell::Convert("VECTOR", row->offset).As<Engine::Vec3>();
        return offsets;
    }();
    return offsetDic.Get(path);
}
