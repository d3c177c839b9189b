#include "game/config/tables/ContentNames.h"

namespace Game {
// They are made while the program loads, in any order.
static std::vector<const ContentNames*>& Described() {
    static std::vector<const ContentNames*> all;
    return all;
}

ContentNames::ContentNames(std::string_view fileOrClass, std::initializer_list<Field> described)
    : where(fileOrClass), fields(described) {
    Described().push_back(this);
}

static std::vector<const ContentTable*>& Tables() {
    static std::vector<const ContentTable*> all;
    return all;
}

ContentTable::ContentTable(std::string_view file, Record rowRecord, std::string_view keyColumn, int headerRows)
    : where(file), record(rowRecord), key(keyColumn), rowsAboveNames(headerRows) {
    Tables().push_back(this);
}

std::span<const ContentTable* const> ContentTable::All() { return Tables(); }

static std::vector<const ContentNeeds*>& Needed() {
    static std::vector<const ContentNeeds*> all;
    return all;
}

static std::vector<ContentNames::Field> FieldsFor(std::string_view column, std::string_view each,
                                                  std::span<const Names> needs) {
    std::vector<ContentNames::Field> fields;
    for (const Names& names : needs) fields.push_back({column, names, each});
    return fields;
}

ContentNames::ContentNames(std::string_view file, std::string_view column, std::string_view each,
                           std::span<const Names> needs)
    : where(file), fields(FieldsFor(column, each, needs)) {
    Described().push_back(this);
}

std::span<const ContentNames* const> ContentNames::All() { return Described(); }

ContentNeeds::ContentNeeds(std::string_view file, std::string_view neededPart, std::string_view onlyIfHas)
    : where(file), part(neededPart), ifHas(onlyIfHas) {
    Needed().push_back(this);
}

std::span<const ContentNeeds* const> ContentNeeds::All() { return Needed(); }
} // namespace Game
