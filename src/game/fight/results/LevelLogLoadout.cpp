// The snapshot of a girl's cards, weapon and runes in the level's log.
#include "core/Logger.h"
#include "engine/text/Text.h"
#include "game/fight/results/LevelLog.h"
#include "game/items/formations/CardGroup.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/items/kinds/RuneItem.h"
#include "game/items/kinds/WeaponItem.h"

namespace Game {
namespace {
using GirlRow = LevelLog::GirlInfo;

// Four numbers joined by hyphens: an item with 1, 2, 3 and 4 gives "1-2-3-4".
std::string GdplOf(const BaseItem& item) {
    return Engine::Text::Format("{0}-{1}-{2}-{3}", item.G(), item.D(), item.P(), item.L());
}

// Adds an entry to a text that lists entries between semicolons.
void AppendEntry(std::string& list, const std::string& entry) {
    // The first entry replaces the filler and later ones follow a semicolon: "NULL" becomes "5=2",
    // then "5=2;7=1".
    list = list == GirlRow::Missing ? entry : list + ";" + entry;
}

// Reads the main card without a check, because RecordFor has already turned away a group without
// one. The record shares the group but copies texts and levels, so these stay as they were when
// the snapshot was taken.
void NoteMainCard(GirlRow& girl, const std::shared_ptr<CardGroup>& group) {
    const CharacterCard& card = *group->MainCharacterCard;
    girl.group = group;
    girl.MainCardGdpl = GdplOf(card);
    girl.MainCardLevel = card.Level();
    girl.MainCardBreakLevel = card.BreakthroughLevel();
    girl.SkillId_1 = card.TacticalSkill();
    girl.SkillId_2 = card.TacticalSkill2();
    girl.PassiveSkill = card.PassiveSkill1();

    // The list may hold fewer than two skills. An id without a skill keeps its earlier value,
    // which is 0 in a new record.
    const std::vector<int> captainSkills = card.CaptainSkill();
    if (!captainSkills.empty()) girl.UltimateSkillId_2 = captainSkills[0];
    if (captainSkills.size() > 1) girl.UltimateSkillId_3 = captainSkills[1];
}

void NoteWeapon(GirlRow& girl, const WeaponItem& weapon) {
    girl.WeaponCardGdpl = GdplOf(weapon);
    girl.WeaponCardLevel = weapon.Level();
    girl.WeaponCardBreakLevel = weapon.BreakthroughLevel();
}

void NoteWeaponParts(GirlRow& girl, const WeaponItem& weapon) {
    // AppendEntry adds to whatever is there, so without this reset a second snapshot would be
    // appended to the first.
    girl.PartsAffixSkill = girl.PartsDimention = girl.PartsSpAssix = GirlRow::Missing;
    // Both numbers are read unchecked, so an affix must hold at least two.
    for (const std::vector<int>& affix : weapon.GetAffixPoint())
        AppendEntry(girl.PartsAffixSkill, Engine::Text::Format("{0}={1}", affix[0], affix[1]));
    for (const int affix : weapon.GetSpAffix()) AppendEntry(girl.PartsSpAssix, std::to_string(affix));

    // All four rates are written in this order, as ten-thousandths cut towards zero. Rates of
    // 0.125, 0, 0.5 and 0 give "1250;0;5000;0".
    for (const float rate :
         {weapon.GetPartsAttack(), weapon.GetPartsCritRate(), weapon.GetPartsAttSpeed(), weapon.GetPartsBreakRate()})
        AppendEntry(girl.PartsDimention, std::to_string(static_cast<int>(rate * 10000)));
    // A rate of -0.25 thus ends as "m2500".
    std::ranges::replace(girl.PartsDimention, '-', 'm'); // the hyphen separates the fields of a log line
}

void NoteDeputies(GirlRow& girl, const CardGroup& group) {
    girl.SCardLst = group.GetDeputyCharacterCard();
    for (int slot = 0; slot < CardGroup::DeputyCardNum; ++slot) LevelLog::getCharacterCard(girl, slot, group);
}

void NoteDeputyGrowth(GirlRow& girl, const CardGroup& group) {
    // Here the slot indexes the arrays directly, so DeputyCardNum must not exceed their three
    // entries.
    for (int slot = 0; slot < CardGroup::DeputyCardNum; ++slot) {
        const auto card = group.GetDeputyCharacterCard(slot);
        if (!card) continue;

        girl.SupportCardBreakLevelArr[slot] = card->BreakthroughLevel();
        girl.SupportCardRefitStage[slot] = card->RefitNum;
    }
}

void NoteRunes(GirlRow& girl, const CardGroup& group) {
    girl.RuneItemLst = group.GetRuneItem();
    // The rune arrays have four entries, which RuneNum must not exceed.
    for (int slot = 0; slot < CardGroup::RuneNum; ++slot) {
        const auto rune = group.GetRuneItem(slot);
        if (!rune) continue;

        // A type is the last two digits of a sub skill's id, or 0 if the rune has fewer sub
        // skills. Ids 1207 and 1315 give "7-15-0".
        const auto typeOf = [&](std::size_t at) {
            return at < rune->SubSkillID.size() ? rune->SubSkillID[at] % 100 : 0;
        };
        girl.RuneItemGdplArr[slot] = GdplOf(*rune);
        girl.RuneItemLevelArr[slot] = rune->Level();
        girl.RuneItemBreakArr[slot] = rune->breakLevel;
        girl.RuneItemSkillTypeArr[slot] = Engine::Text::Format("{0}-{1}-{2}", typeOf(0), typeOf(1), typeOf(2));
    }
}

// Returns the record to fill; null if there is none, or nothing to fill it from.
std::shared_ptr<GirlRow> RecordFor(int playerEntry, int slot, const CardGroup* group) {
    // Makes the log if there is none yet, so a snapshot may be the first thing a level records.
    LevelLog::Init();
    const auto player = LevelLog::players ? LevelLog::players->Item(playerEntry) : nullptr;
    // The slot must already exist in the player's list, as filling a record never lengthens it.
    const bool canFill = group && group->MainCharacterCard && player && slot >= 0 && slot < std::ssize(player->girls);
    return canFill ? player->girls[slot] : nullptr;
}
} // namespace

void LevelLog::getCharacterCard(GirlInfo& girl, int cardIdx, const CardGroup& card) {
    static constexpr std::array Texts{&GirlRow::SupportCardGdpl_1, &GirlRow::SupportCardGdpl_2,
                                      &GirlRow::SupportCardGdpl_3};
    static constexpr std::array Levels{&GirlRow::SupportCardLevel_1, &GirlRow::SupportCardLevel_2,
                                       &GirlRow::SupportCardLevel_3};

    // A slot outside 0 to 2 is treated like an empty one.
    const auto deputy = cardIdx >= 0 && cardIdx < std::ssize(Texts) ? card.GetDeputyCharacterCard(cardIdx) : nullptr;
    if (!deputy) return;

    // The member pointers choose the named field that matches the array entry: slot 1 writes
    // SupportCardGdpl_2 and SupportCardGdplArr[1].
    girl.*Texts[cardIdx] = girl.SupportCardGdplArr[cardIdx] = GdplOf(*deputy);
    girl.*Levels[cardIdx] = girl.SupportCardLevelArr[cardIdx] = deputy->Level();
}

void LevelLog::InitFightingData(int idx, const std::shared_ptr<CardGroup>& card, int playerEntry) {
    const auto girl = RecordFor(playerEntry, idx, card.get());
    if (!girl) return;

    const CharacterCard& main = *card->MainCharacterCard;
    NoteMainCard(*girl, card);
    girl->RefitStage = main.RefitNum;

    const auto weapon = card->GetWeapon(false);
    // The main card and refit stage are already noted by now. Without a weapon everything below is
    // skipped and keeps its earlier values.
    if (!weapon) {
        Logger::Error("错误：weapon为空！");
        return;
    }

    NoteWeapon(*girl, *weapon);
    NoteWeaponParts(*girl, *weapon);
    NoteDeputies(*girl, *card);
    NoteDeputyGrowth(*girl, *card);
    NoteRunes(*girl, *card);
    // Without a second passive skill its level is noted as 0, whatever the card holds.
    girl->SkillBreakInfo = {main.TacticalSkillLevel, main.PassiveSkillLevel,
                            main.PassiveSkill2() != 0 ? main.PassiveSkillLevel2 : 0, main.ResistanceSkillLevel};
}

void LevelLog::InitOnlineFightingData(PlayerNumber playerIdx, int girlIdx, const std::shared_ptr<CardGroup>& card) {
    // Player numbers count from 1 and entries from 0. Number 0 becomes -1, for which the list
    // returns null.
    const auto girl = RecordFor(playerIdx - 1, girlIdx, card.get());
    if (!girl) return;

    NoteMainCard(*girl, card);
    // Unlike in InitFightingData, a missing weapon does not stop the deputies and runes from being
    // noted.
    if (const auto weapon = card->GetWeapon(false)) NoteWeapon(*girl, *weapon);
    NoteDeputies(*girl, *card);
    NoteRunes(*girl, *card);
}
} // namespace Game
