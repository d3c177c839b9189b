#include "game/config/tables/TableReaders.h"
#include "game/config/records/Skills.h"

namespace Game {
Engine::OrderedMap<int, std::shared_ptr<FightSkillBaseInfo>> FileFightSkillBaseInfoReader::LoadFile() {
    auto skills = TableReader::LoadFile();
    for (auto& [id, skill] : skills) skill->DicExtParam = Parser::As<TextMap>(skill->ExtParam);
    return skills;
}
} // namespace Game
