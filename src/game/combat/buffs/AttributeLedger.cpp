/*
 * Keeps running sums, holder counts and remembered amounts in plain lists that are searched from
 * the front. A sum or count that is back at zero keeps its entry, while a recalled amount is
 * erased.
 */
#include "game/combat/buffs/AttributeLedger.h"

namespace Game {
void AttributeLedger::AddRate(float& field, int thousandths) {
    auto rate = std::ranges::find(rates, &field, &Rate::field);
    if (rate == rates.end()) rate = rates.insert(rate, {&field, field, field, 0});

    // What others have added since the last write moves into the base: written as 1.2 and now 1.5,
    // the field raises it by 0.3. With a sum of zero the field itself is the base.
    rate->base = rate->thousandths == 0 ? field : rate->base + (field - rate->written);
    rate->thousandths += thousandths;
    field = rate->base + static_cast<float>(rate->thousandths) / 1000;
    rate->written = field;
}

std::vector<AttributeLedger::Note>::iterator AttributeLedger::Find(std::vector<Note>& notes, int magicId, int key) {
    return std::ranges::find_if(notes, [&](const Note& note) { return note.magicId == magicId && note.key == key; });
}

bool AttributeLedger::Hold(int magicId, int key, bool isEnd) {
    auto note = Find(holders, magicId, key);
    if (note == holders.end()) note = holders.insert(note, {magicId, key, 0});

    note->number += isEnd ? -1 : 1;
    return note->number > 0;
}

void AttributeLedger::Remember(int magicId, int skillId, int amount) { amounts.push_back({magicId, skillId, amount}); }

int AttributeLedger::Recall(int magicId, int skillId) {
    const auto note = Find(amounts, magicId, skillId);
    if (note == amounts.end()) return 0;

    const int amount = note->number;
    amounts.erase(note);
    return amount;
}
} // namespace Game
