/*
 * Loads the sample game's tables and checks that they fit together. It follows ids from one table
 * to another, checks a few known values, and finally expects that nothing was logged on the way.
 */
#include "engine/io/LogListener.h"
#include "game/config/records/Bullets.h"
#include "game/config/records/Cafe.h"
#include "game/config/records/Items.h"
#include "game/config/records/Levels.h"
#include "game/config/records/Skills.h"
#include "game/config/records/Units.h"
#include "game/config/settings/Configure.h"
#include "game/config/tables/TableReaders.h"
#include <gmock/gmock.h>

using namespace Game;

namespace {
TEST(SampleGame, ItsTablesLoadWithoutComplaint) {
    std::vector<std::string> log;
    // Listens before the first load, so that complaints from the configuration and from all tables
    // below end up in the log.
    Engine::Log::Listener listener([&](std::string_view text, auto, auto) { log.emplace_back(text); });
    Configure::Initialize();
    EXPECT_EQ(Configure::Get("Online", "revive_cost", std::vector<int>()).size(), 3u);

    const auto skills = FileFightSkillBaseInfoReader::LoadFile();
    const auto bullets = FileBulletInfoReader::LoadFile();
    const auto effects = FileBulletEffectInfoReader::LoadFile();
    const auto monsters = FileMonsterTemplateInfoReader::LoadFile();
    const auto weapons = FileWeaponItemBaseInfoReader::LoadFile();
    // Stops the test here, since the loops below would pass without checking anything on empty
    // tables.
    ASSERT_FALSE(skills.empty() || bullets.empty() || effects.empty() || monsters.empty() || weapons.empty());
    // DicExtParam is filled by the reader's own LoadFile after the general load, so this covers
    // that second step.
    EXPECT_TRUE(skills.at(1002)->DicExtParam.contains("Hint"));
    for (const auto& [id, skill] : skills)
        if (skill->SkillType == emSkillType::emKSKILL_TYPE_BULLET) EXPECT_TRUE(bullets.contains(skill->ChildID)) << id;
    for (const auto& [id, bullet] : bullets) EXPECT_TRUE(effects.contains(bullet->BulletEffIndex)) << id;
    for (const auto& [id, monster] : monsters)
        for (int skill : monster->PassiveSkill) EXPECT_TRUE(skills.contains(skill)) << id;
    for (const auto& weapon : weapons) EXPECT_TRUE(skills.contains(weapon->MainSkill()));

    EXPECT_FALSE(FileMapBaseInfoReader::LoadFile().empty());
    EXPECT_FALSE(FileRangeDamageInfoReader::LoadFile().empty());
    EXPECT_FALSE(FileItemBaseInfoReader::LoadFile().empty());
    EXPECT_FALSE(FileCharacterCardItemBaseInfoReader::LoadFile().empty());
    // The extra parentheses keep the macro from taking the commas between template arguments as
    // its own.
    EXPECT_EQ((CsvFile::Load<int, NCafeLevel>("NCafe/NCafeLevels.txt", "Level", 2).at(3)->Customer), 6);
    EXPECT_EQ((CsvFile::Load<int, ItemExpInfo>("Item/ItemExp.txt", "Lv", 1).at(2)->NeedExp1), 150);
    EXPECT_THAT(log, testing::IsEmpty());
}
} // namespace
