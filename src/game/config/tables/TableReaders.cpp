/*
 * Loads the fight skills through the general reader, then parses their ExtParam texts into
 * DicExtParam. While table checks are on, it also logs unknown words in Relation, but keeps the
 * skill.
 */
#include "game/config/tables/TableReaders.h"
#include "core/Logger.h"
#include "game/combat/damage/DamageTypes.h"
#include "game/config/records/Skills.h"
#include "game/config/tables/TableChecks.h"

namespace Game {
static void CheckRelation(const FightSkillBaseInfo& skill) {
    for (const std::string_view word : Engine::Text::Pieces(skill.Relation, "|"))
        if (!word.empty() && !Engine::TypeOf<emCharacterRelation>().EnumValue(word))
            Logger::Error("{0}: skill {1} has the unknown Relation \"{2}\"", FileFightSkillBaseInfoReader::FilePath,
                          skill.SkillId, word);
}

Engine::OrderedMap<int, std::shared_ptr<FightSkillBaseInfo>> FileFightSkillBaseInfoReader::LoadFile() {
    // Names the base explicitly, because this function hides the inherited one and would otherwise
    // call itself.
    auto skills = TableReader::LoadFile();
    for (auto& [id, skill] : skills) {
        skill->DicExtParam = Parser::As<TextMap>(skill->ExtParam);
        if (TableChecks::areOn) CheckRelation(*skill);
    }
    return skills;
}
} // namespace Game
