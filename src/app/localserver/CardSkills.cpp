#include "app/localserver/CardSkills.h"
#include "app/localserver/LocalPlayer.h"
#include "game/assets/Assets.h"
#include "game/config/records/Items.h"
#include "game/config/tables/CsvFile.h"
#include "game/items/inventory/ItemRecords.h"
#include <algorithm>

namespace Game {
using gsproto::ItemInfo, gsproto::MiniSkill;

namespace {
void Teach(ItemInfo& card, int skillId) {
    const auto id = static_cast<std::uint32_t>(skillId);
    const auto isSame = [&](const auto& skill) { return skill->skillid() == id; };
    if (id == 0 || std::ranges::any_of(card.skillinfo(), isSame)) return;

    MiniSkill& skill = AddTo(card.skillinfo());
    skill.set_skillid(id);
    skill.set_skilllevel(1);
}
} // namespace

void TeachCards(const std::vector<std::shared_ptr<ItemInfo>>& items) {
    const auto isCard = [](const auto& item) { return item->genre() == ItemGenre::Card; };
    if (!Assets::IsInit() || std::ranges::none_of(items, isCard)) return;

    const auto rows = CsvFile::Load<CharacterCardItemBaseInfo>("Item/CharacterCard.txt", 2);
    for (const auto& item : items) {
        const auto row = std::ranges::find_if(rows, [&](const auto& one) {
            return LocalPlayer::Template{one->Genre, one->Detail, one->Particular, one->Level}.IsOf(*item);
        });
        if (row == rows.end()) continue;

        for (const int skill : {(*row)->TacticalSkill, (*row)->TacticalSkill2, (*row)->PassiveSkill1,
                                (*row)->PassiveSkill2, (*row)->ResistanceSkill})
            Teach(*item, skill);
    }
}
} // namespace Game
