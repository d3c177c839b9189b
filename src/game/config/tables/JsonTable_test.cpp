/*
 * Feeds small tables to the loaders of strengths, skill magics, enchantments and forbidden words,
 * and compares both the results and the log. Most tables are texts put into the fixture's map
 * under the path that the loader asks for, so they must be set before the call. Good and broken
 * entries stand side by side to show how far a mistake reaches. Logged() is expected to hold just
 * the lines since the call before it, so the order of the steps matters.
 */
#include "engine/text/Json.h"
#include "game/combat/skills/MagicTables.h"
#include "game/config/StrengthTables.h"
#include "game/config/settings/TextFilterTb.h"
#include "testing/Log.h"
#include "testing/TestTables.h"

using namespace Game;
using Engine::Json::Parse;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

namespace {
struct JsonTablesTest : TestTables {};

TEST_F(JsonTablesTest, ListsOfLevelsAndValues) {
    using Tb = DoBaseStrengthTb;
    // A lone whole number becomes a list of one, and pairs are laid out flat. Inside a list, texts
    // and fractions are left out, here "x" and 4.5; a lone fraction leaves nothing.
    EXPECT_THAT(Tb::Json2Arr(Parse("5")), ElementsAre(5));
    EXPECT_THAT(Tb::Json2Arr(Parse("[[1,100],[10,200]]")), ElementsAre(1, 100, 10, 200));
    EXPECT_THAT(Tb::Json2Arr(Parse("[3,[1,2],\"x\",4.5]")), ElementsAre(3, 1, 2));
    EXPECT_THAT(Tb::Json2Arr(Parse("2.5")), IsEmpty());
}

TEST_F(JsonTablesTest, ABrokenStrengthCostsItselfAlone) {
    Testing::ExpectError("Skill/MonsterStrength/");
    // Levels 1 and 2 share a strength, level 3 names one that isn't defined, and level 4 names one
    // that has HP alone.
    tables["Skill/MonsterStrength/BaseStrength.json"] = R"({
        "tbBaseStrength": {"1": "a", "2": "a", "3": "gone", "4": "broken", "5": "b"},
        "a": {"HP": 1, "ATK": 2, "Defence": 3, "CritRate": 4, "AddMoveRate": 5, "Energy": 6},
        "b": {"HP": 1, "ATK": 2, "Defence": 3, "CritRate": 4, "AddMoveRate": 5, "Energy": 6, "Break": 0.5},
        "broken": {"HP": 1}})";
    // The old entry must be gone afterwards: the size of 2 counts a and b.
    DoBaseStrengthTb::Strengths strengths{{"old", nullptr}};
    Engine::OrderedMap<int, std::string> names;
    DoBaseStrengthTb::ToObject(strengths, names);
    EXPECT_EQ(strengths.size(), 2u);
    // Break is missing in a and comes out as 1, while b gives its own.
    EXPECT_EQ(strengths.at("a")->Break, 1);
    EXPECT_EQ(strengths.at("b")->Break, 0.5f);
    EXPECT_EQ(names.at(2), "a");
    EXPECT_THAT(Logged(), ElementsAre("invalid strength name: Skill/MonsterStrength/BaseStrength.json - gone",
                                      HasSubstr("no ATK")));

    // "5" and "05" are the same number, so the second is refused as a duplicate and the first
    // stays. Entry 6 has no ATK and is dropped. The ATK of entry 5 is there but isn't a number: it
    // becomes 0 without a log line.
    tables["Skill/MonsterStrength/EliteStrength.json"] =
        R"({"5": [{"MaxLevel": 9, "HP": 2, "ATK": "x"}], "05": [], "6": [{"MaxLevel": 9, "HP": 2}]})";
    const auto elites = DoEliteStrengthConfigTb::ToObject();
    EXPECT_EQ(elites.size(), 1u);
    EXPECT_EQ(elites.at(5).at(0).ATK, 0);
    EXPECT_THAT(Logged(), ElementsAre(HasSubstr(":05 is already define !!"), HasSubstr("no ATK")));
    // A value is either a pair of type and factor or a bare number, whose type stays empty; hence
    // "ATK " with nothing behind the space. The text for Energy gives 0, and the missing Break
    // gives 1.
    tables["Skill/MonsterStrength/VariableStrength.json"] = R"({"1": {"HP": ["ATK", 1.5], "ATK": 2, "Energy": "x"}})";
    const VariableStrength strength = DoVariableStrengthConfigTb::ToObject().at(1);
    EXPECT_EQ(strength.HP.type + " " + strength.ATK.type, "ATK ");
    EXPECT_THAT((std::vector{strength.HP.value, strength.ATK.value, strength.Energy.value, strength.Break.value}),
                ElementsAre(1.5f, 2, 0, 1));
    // The text breaks off after the colon. That the log then has a single line also shows that the
    // variable strength before it logged nothing.
    tables["Skill/MonsterStrength/FixedStrength.json"] = "{\"1\": ";
    EXPECT_TRUE(DoFixedStrengthTb::ToObject().empty());
    EXPECT_THAT(Logged(), ElementsAre(HasSubstr("FixedStrength.json")));
}

TEST_F(JsonTablesTest, MagicsOfSkills) {
    Testing::ExpectError("a given text:a");
    DomagicTb::Skills skills;
    // The line above the heading is skipped, and the row with an empty first cell adds no level.
    // Columns A and B become one list each, as pairs of level and value: 1,10,2,20,3,30 and
    // 1,5,2,6,3,7.
    tables["Skill/MagicVal/Shield.txt"] = "notes\nLevel\tA\tB\n1\t10\t5\n2\t20\t6\n3\t30\t7\n\tend\n";
    // In a, AddDamage_r is kept, with an empty list for true, while NoMagic and the empty
    // Statetime are logged and left out. In b, a row of three numbers for AutoSkill gives six
    // zeros, and the short pair [3] of SpiritLink gives 0,0. The 5 under c still makes an entry,
    // one without magics.
    DomagicTb::LoadJson(skills,
                        R"({"a": {"AddDamage_r": [5, [[1,100],[10,200]], true], "NoMagic": [1], "Statetime": []},
        "b": {"AutoSkill": [[1,2,3]], "Enchant": "Shield", "SpiritLink": [[[1,2],[3]]]}, "c": 5})",
                        true);
    // Loading into the same map again meets a name that is taken: it is logged, and the magics
    // read first stay.
    DomagicTb::LoadJson(skills, R"({"a": {}})", true);
    EXPECT_THAT(Logged(), ElementsAre("a given text:a:NoMagic is not valid !!", HasSubstr("a switch is written [1]"),
                                      "a given text:a is already define !!"));
    ASSERT_EQ(skills.at("a").size(), 1u);
    EXPECT_EQ(skills.at("a")[0].MagicType, 19);
    EXPECT_THAT(skills.at("a")[0].Values, ElementsAre(ElementsAre(5), ElementsAre(1, 100, 10, 200), IsEmpty()));
    ASSERT_EQ(skills.at("b").size(), 3u);
    EXPECT_THAT(skills.at("b")[0].Values, ElementsAre(ElementsAre(0, 0, 0, 0, 0, 0)));
    EXPECT_THAT(skills.at("b")[1].Values, ElementsAre(ElementsAre(1, 10, 2, 20, 3, 30), ElementsAre(1, 5, 2, 6, 3, 7)));
    EXPECT_THAT(skills.at("b")[2].Values, ElementsAre(ElementsAre(1, 2, 0, 0)));
    EXPECT_THAT(skills.at("c"), IsEmpty());
}

TEST_F(JsonTablesTest, Enchantments) {
    Testing::ExpectError("Skill/Enchant/Long.json");
    tables["Skill/Enchant/Long.json"] = R"({"Long": {
        "x": {"RelatedSkillId": 7, "magic": {"AddDamage_r": {"value1": {"mul": [[1,50],[5,80]]}, "value3": {"Grow": 2}}}},
        "y": {"magic": {}},
        "z": {"RelatedSkillId": 7, "magic": {"AddDamage_r": {"value1": {"ADD": [1,50]}}}}}})";
    const auto& list = DoSkillEnchantBaseInfoTb::LoadEnchantJson("Skill/Enchant/Long").at("Long");
    EXPECT_THAT(Logged(),
                ElementsAre(HasSubstr("Skill/Enchant/Long.json:3: Long: y"), HasSubstr("Long: z: ADD takes")));
    ASSERT_EQ(list.size(), 1u);
    // The names count from one but ValIndex from zero, so value1 gives 0 and value3 gives 2. The
    // pairs under mul are laid out flat, and the unknown Grow gives Nul.
    const auto& changes = list[0].DicMagics.at(19);
    EXPECT_EQ(changes.at(0).ValIndex, 0);
    EXPECT_EQ(changes[0].Type, emSkillEnchantType::Mul);
    EXPECT_THAT(changes[0].Values, ElementsAre(1, 50, 5, 80));
    EXPECT_EQ(changes.at(1).ValIndex, 2);
    EXPECT_EQ(changes[1].Type, emSkillEnchantType::Nul);
}

TEST_F(JsonTablesTest, ForbiddenWords) {
    // Pieces are equal except for the last, which takes the rest: 65 gives 21, 21 and 23. For 95
    // that would end in 33, over the limit, so the first two are 32. An empty text still gives one
    // empty piece.
    for (const auto& [length, sizes] : std::map<std::size_t, std::vector<std::size_t>>{
             {0, {0}}, {32, {32}}, {33, {16, 17}}, {64, {32, 32}}, {65, {21, 21, 23}}, {95, {32, 32, 31}}}) {
        std::vector<std::size_t> found;
        for (auto& piece : DoTextFilterTb::subStrOver32(std::u16string(length, 'x'))) found.push_back(piece.size());
        EXPECT_EQ(found, sizes) << length;
    }
    // The first two lines come out as the same word, since wide letters and capitals are folded,
    // and the blank line adds none.
    tables["Language/ignore/textfilter.txt"] = "Ａｂ\r\nab\r\n\r\nabc";
    DoTextFilterTb::Lengths lengths;
    DoTextFilterTb::Words words;
    DoTextFilterTb::ToObject(lengths, words);
    EXPECT_EQ(lengths.Count(), 1);
    // A word of n letters sets bit n - 1 under its first letter: ab sets bit 1 and abc bit 2,
    // together 0b110.
    EXPECT_EQ(lengths[u'a'], 0b110u);
    EXPECT_THAT(words[2][u'a'], ElementsAre(u"ab"));
}
} // namespace
