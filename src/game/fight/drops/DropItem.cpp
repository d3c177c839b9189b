#include "game/fight/drops/DropItem.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"
#include "game/config/tables/ContentNames.h"
#include "game/config/tables/CsvFile.h"

namespace Game {
REGISTER(DropEffect, DropItem, DropItem::Attachment)

// What the tables name.
static const ContentTable looks("DropItem/DropEffect.txt", &Engine::TypeOf<DropEffect>, "id");
static const ContentNames lookNames("Setting/DropItem/DropEffect.txt",
                                    {{"prefab", Names::Prefab}, {"pickupSound", Names::SoundEvent}});
static const ContentNames drops("Setting/DropItem/DropItem.txt",
                                {{"effId", Names::Row("DropItem/DropEffect.txt", "id")},
                                 {"attachment", Names::Item, R"(^((?:\d|1[0-46-9]),\d+,\d+,\d+))"}}); // 15 is coins

namespace {
Engine::OrderedMap<int, std::shared_ptr<DropEffect>> allEffects;
Engine::OrderedMap<int, std::shared_ptr<DropItem>> allItems;

// The cell's meaning depends on the row's type.
DropItem::Attachment ReadAttachment(const CsvFile& table, int row, DropType type) {
    constexpr std::string_view Column = "attachment";
    switch (type) {
    case DropType::Item:
    case DropType::Coin:
        return {.gdpl = table.Get<std::vector<int>>(row, Column)};
    case DropType::Buff:
        return {.buffer = table.Get<int>(row, Column)};
    case DropType::CD:
        return {.cdTime = table.Get<float>(row, Column)};
    default:
        return {.percent = table.Get<float>(row, Column)};
    }
}
} // namespace

void DropEffect::LoadAll() { allEffects = CsvFile::Load<int, DropEffect>("DropItem/DropEffect.txt", "id", 2); }

std::shared_ptr<DropEffect> DropEffect::Find(int id) { return allEffects.Get(id); }

bool DropItem::Attachment::IsCoin() const { return std::ranges::equal(gdpl, CoinTemplate); }

void DropItem::LoadAll() {
    allItems.clear();
    const CsvFile table = CsvFile::Load("DropItem/DropItem.txt", 2);
    for (int row = 0; row < table.Count(); ++row) {
        const auto item = std::make_shared<DropItem>();
        item->id = table.Get<int>(row, "id");
        item->type = static_cast<DropType>(table.Get<int>(row, "type"));
        if (item->type < DropType::Item || item->type > DropType::Shield) {
            Logger::Error("DropItem/DropItem.txt type error for id : {0}", item->id);
            continue;
        }

        item->effId = table.Get<int>(row, "effId");
        item->actwait = table.Get<int>(row, "actwait");
        item->monsteritem = table.Get<int>(row, "monsteritem");
        item->attachment = ReadAttachment(table, row, item->type);
        allItems[item->id] = item;
    }
}

std::shared_ptr<DropItem> DropItem::Find(int id) {
    const auto item = allItems.Get(id);
    if (!item) Logger::Error("can not find drop item: {0}", id);
    return item;
}
} // namespace Game
