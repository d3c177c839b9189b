#include "app/devtools/build/ContentCheck.h"
#include "app/devtools/build/Packer.h"
#include "engine/Error.h"
#include "engine/io/File.h"
#include "engine/text/Text.h"
#include "testing/Log.h"
#include <filesystem>
#include <gmock/gmock.h>

using namespace Engine;
using namespace Game;
using testing::HasSubstr;

namespace {
struct AuthorsMistake {
    std::string file;
    std::string piece; // of the sample's file; a "$" stands for its end
    std::string replacement;
    std::string told; // part of the message
};

// Works on a copy of the sample.
struct ContentCheckTest : testing::Test {
    const std::string content = Path::DataFolder() + "/content";

    void SetUp() override { std::filesystem::copy("content", content, std::filesystem::copy_options::recursive); }

    void Make(std::span<const AuthorsMistake> mistakes) {
        for (const AuthorsMistake& mistake : mistakes) {
            std::string text = File::ReadText(content + "/" + mistake.file);
            const std::size_t at = mistake.piece == "$" ? text.size() : text.find(mistake.piece);
            ASSERT_NE(at, text.npos) << mistake.file << " lacks " << mistake.piece;
            File::Write(content + "/" + mistake.file,
                        text.replace(at, mistake.piece == "$" ? 0 : mistake.piece.size(), mistake.replacement));
        }
    }

    // Packs, which must fail and leave the last package as it was, and looks for each mistake's message.
    void ExpectTold(std::span<const AuthorsMistake> mistakes) {
        const std::string package = Path::DataFolder() + "/package";
        Folder::Create(package + "/app");
        File::Write(package + "/app/bundles.key", "the last package's");

        Make(mistakes);
        EXPECT_THROW(Packer::Run({.content = content,
                                  .package = package,
                                  .key = Path::DataFolder() + "/signing.key",
                                  .check = &ContentCheck::Run}),
                     Engine::Error);
        EXPECT_EQ(File::ReadText(package + "/app/bundles.key"), "the last package's");
        const std::string told = Text::Join(Testing::TakeErrors(), "\n");
        for (const AuthorsMistake& mistake : mistakes) EXPECT_THAT(told, HasSubstr(mistake.told));
    }
};

TEST_F(ContentCheckTest, TellsEachTypicalMistakeWithFileAndPlace) {
    const std::string slime = "Resources/Prefabs/Monster/Slime.prefab";
    const std::string result = "Resources/Prefabs/UI/UI_Result.prefab";
    const std::string waves = "Resources/Machines/Level/RooftopWaves.machine";
    const std::string minion = "Resources/Animators/Minion.controller";
    const std::string monsters = "Setting/Npc/MonsterTemplate.txt";
    const std::string skills = "Setting/Skill/FightSkill.txt";
    const AuthorsMistake mistakes[] = {
        // Tables
        {monsters, "MoveSpeed", "MoveSped", R"(MonsterTemplate.txt: the column "MoveSped")"},
        {monsters, "\tMonster/Slime\t", "\tMonster/Ooze\t", "monster 1 names Prefabs/Monster/Ooze.prefab"},
        {monsters, "\n102\t102\t1\t", "\n102\t102\tfoe\t", "MonsterTemplate.txt:9, CampType"},
        {"Setting/Skill/Bullet.txt", "$", "1\t3\n", "Skill/Bullet.txt:8: 1 stands in line 4 already"},
        {skills, "\tEnemy\t", "\tEnmy\t", R"(skill 1001 has the unknown Relation "Enmy")"},
        {skills, "1003\tBurst\t3\t1\t1\t", "1003\tBurst\t3\t1\t77\t",
         "ChildID 77 of skill 1003 is no row of Skill/Bullet.txt"},
        {skills, "1004\tScatter\t", "1004\tScater\t", R"(the ClassName "Scater" of skill 1004)"},
        {"Setting/Item/Weapon.txt", "\t1001\t", "\t1999\t", "the skill 1999 of weapon 2,1,1,1"},
        {"Setting/team.txt", "2,1,1,1", "2,9,1,1", "team.txt:3: there is no weapon 2,9,1,1"},
        {"Setting/Map/map.txt", "Rooftop.prefab", "Cellar.prefab", "map 101 names Prefabs/Map/Cellar.prefab"},
        {"Setting/Map/map.txt", "102\tGym\t", "102\tGim\t", "map 102 names Scenes/Gim.scene"},
        {"Setting/Pvp/TeamFight/level_up.txt", "$", "ten\t1\n", R"(level_up.txt:)"},
        // Magic, strength and events
        {"Setting/Skill/Json/MagicTb.json", R"("Shot": {)", R"("Shot": {"Wepon": [1], )",
         "MagicTb.json:2:Shot:Wepon is not valid"},
        {"Setting/Skill/MonsterStrength/FixedStrength.json", R"("HP")", R"("HPP")", "FixedStrength.json:2: 1: no HP"},
        {"Setting/AnimatorEvent/Minion.json", "NotifyAttackEnemy", "NotifyAtackEnemy",
         R"(Minion.json:2: there is no message "NotifyAtackEnemy")"},
        // Texts
        {"Setting/Language/generate/en_US.txt", "level.won\t", "level.won ", "en_US.txt:"},
        {"Lua/Screens.lua", "-- The screens", "-- Localization.Get('lobby.quitQuestoin')", // in the first line
         R"(Lua/Screens.lua:1: there is no text "lobby.quitQuestoin")"},
        // Prefabs
        {slime, R"("NavigationAgent")", R"("NavigatoinAgent")", R"(There is no Component class "NavigatoinAgent")"},
        {slime, R"("Machines/Slime")", R"("Machines/Slmie")", R"(there is no asset "Machines/Slmie")"},
        {result, R"("sortingOrder": 40)", R"("sortingOrder": "top")",
         "UI_Result.prefab: \"\": Engine.Canvas: sortingOrder"},
        {result, R"("CanvasScaler", "match")", R"("CanvasScaler", "mach")", "mach: there is no such field"},
        {result, "Prefabs/UI/Parts/Label", "Prefabs/UI/Parts/Lable",
         R"(there is no template "Prefabs/UI/Parts/Lable")"},
        {"Resources/Prefabs/UI/UI_Menu.prefab", R"("components": [)", R"("components" [)",
         "UI_Menu.prefab: JSON: line 3"},
        // State machines and animators
        {waves, "Game_IsAllEnemyDead", "Game_IsAllEnemyDaed", R"(There is no Action class "Game_IsAllEnemyDaed")"},
        {waves, R"("Cleared": ")", R"("Cleared": "X)", R"(there is no state "XWave 2")"},
        {waves, R"("finished")", R"("Finished")", R"(the event is called "finished")"},
        {minion, R"("clip": "stand")", R"("clip": "stnad")", R"(there is no clip "stnad")"},
        {minion, R"("to": "stand")", R"("to": "stnad")", R"(there is no state "stnad")"},
        // Scripts
        {"Lua/Levels.lua", "return {", "return Lveels {", "Levels.lua:9: attempt to"},
    };
    ExpectTold(mistakes);
}

TEST_F(ContentCheckTest, TellsWhatCantBeRead) {
    const AuthorsMistake mistakes[] = {
        {"Lua/Levels.lua", "return {", "return {{", "Lua/Levels.lua:14: '}' expected"},
        {"Setting/Skill/Json/MagicTb.json", R"("Shot": {)", R"("Shot" {)",
         "Setting/Skill/Json/MagicTb.json: line 2, column 10: expected ':'"},
    };
    ExpectTold(mistakes);
}
} // namespace
