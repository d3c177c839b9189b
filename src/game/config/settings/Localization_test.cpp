/*
 * Feeds small tables from memory to Localization and Girl and checks the texts and ids that come
 * out. A test first fills tables under the paths the loaders ask for, then calls Reload or
 * LoadConfig, and only then looks things up, because a changed table has no effect until it is
 * loaded again. Errors that a test provokes are announced beforehand with ExpectError.
 */
#include "engine/io/Settings.h"
#include "engine/scene/App.h"
#include "game/config/Girl.h"
#include "game/config/records/Texts.h"
#include "game/config/settings/Configure.h"
#include "game/config/settings/Localization.h"
#include "testing/Log.h"
#include "testing/TestTables.h"

using namespace Game;
using testing::Contains;
using testing::ElementsAre;

namespace {
// Without a package GetLang would fall back to zh_CN, and the Japanese columns and files below
// would not be used.
struct LocalizationTest : TestTables {
    LocalizationTest() { PackageInfo::Instance = std::make_shared<PackageInfo>(); } // Japanese
};

TEST_F(LocalizationTest, AllSourceTablesOfTheConfiguration) {
    Testing::ExpectError("Language/ignore/");
    Testing::ExpectError("重复的多语言key");
    tables["config.txt"] = "[Game]\nLocalizations = a, ,b\n";
    // The second k stands in the fourth line, which the error must name; the row "empty" has no
    // Japanese text.
    tables["Language/a.txt"] = "notes\nkey\tzh_CN\tja_JP\nk\tx\tone\\n\\ttwo\nk\tx\tagain\nempty\tx\t\n"
                               "quoted\tx\t\"\"\"ab\"\"c\"\n";
    tables["Language/b.txt"] = "notes\nkey\tja_JP\nk\t%s of %s\n";
    Configure::Initialize();
    EXPECT_EQ(Localization::Get("a.k"), "");
    Localization::ForceLoadFromAll = true;
    Localization::Reload();
    EXPECT_THAT(Logged(), Contains("Setting/Language/a.txt 中有重复的多语言key: k @相关策划 (Language/a.txt:4)"));
    EXPECT_EQ(Localization::Get("a.k"), "one\n\ttwo");
    EXPECT_EQ(Localization::Get("a.quoted"), "\"ab\"c");
    EXPECT_EQ(Localization::SharpGet("b.k"), "{0} of {0}");
    // a.k, a.quoted and b.k: neither the repeated key nor the empty text counts.
    EXPECT_EQ(Localization::content.Count(), 3);
    EXPECT_THAT(Localization::GetKeyByStr("%s of %s"), ElementsAre("b.k"));
}

TEST_F(LocalizationTest, SkillDescriptionsFollowAReload) {
    Testing::ExpectError("Language/ignore/");
    const auto load = [](const std::string& text) {
        tables["Language/generate/ja_JP.txt"] = "STR\tSTR\nKey\ttext\nkey\tvalue\n_SkillDesInfo.1.Desc\t" + text +
                                                "\n_SkillDesInfo.1.Desc256\thigh\n_SkillDesInfo.2.Desc\ttwo\n";
        Localization::Reload();
    };
    load("old");
    const auto before = Localization::GetSkillDesInfo(1, 3);
    EXPECT_EQ(before->Description, "old");
    // The same object, not just an equal one: the second call is served from the cache.
    EXPECT_EQ(Localization::GetSkillDesInfo(1, 3), before);
    // Level 256 has a text of its own, while level 3 above had to take the general one.
    EXPECT_EQ(Localization::GetSkillDesInfo(1, 256)->Description, "high");
    EXPECT_EQ(Localization::GetSkillDesInfo(2, 0)->Description, "two");
    load("new");
    EXPECT_EQ(Localization::GetSkillDesInfo(1, 3)->Description, "new");
}

TEST_F(LocalizationTest, TheLanguageIsThePackages) {
    Testing::ExpectError("Language/ignore/");
    Testing::ExpectError("ja_JP.txt");
    tables["Language/generate/lang.txt"] = "4";
    Localization::Reload();
    // The 4 from lang.txt reaches the store, yet the language remains the package's.
    EXPECT_EQ(Engine::Settings::GetInt("language_type"), 4);
    EXPECT_EQ(Localization::GetLang(), LangType::ja_JP);
    EXPECT_EQ(Localization::GetFilePath(LangType::None), "Language/generate/zh_CN.txt");
    Engine::App::SetServer(true);
    // On a server the full key comes back, with its table in front.
    EXPECT_EQ(Localization::GetGirlInfo("x"), "_GirlInfo.x");
}

TEST_F(LocalizationTest, TheRosterIsReadAnew) {
    Testing::ExpectError("Language/ignore/");
    const std::string header = "INT\tSTR\tSTR\tSTR\n\t\t\t\nGirlId\tGirlName\tGirlCode\tNickName\n";
    tables["Language/generate/ja_JP.txt"] = "STR\tSTR\nKey\ttext\nkey\tvalue\n_GirlInfo.n\tNick\n";
    // Must precede LoadConfig for the nickname: the roster holds the key n, and the language table
    // turns it into "Nick".
    Localization::Reload();
    tables["Girl/GirlInfo.txt"] = header + "7\tx\tseven\tn\n8\tx\tsame\n9\tx\tsame\n150\tx\tguest\n";
    Girl::LoadConfig();
    // 150 is in the table but not in the list.
    EXPECT_THAT(Girl::GirlIdList, ElementsAre(7, 8, 9));
    EXPECT_EQ(Girl::NickName2Id("Nick"), 7);
    // Two girls share this name, and the first row wins.
    EXPECT_EQ(Girl::Name2Id("same"), 8);
    tables["Girl/GirlInfo.txt"] = header + "8\tx\tsame\n";
    Girl::LoadConfig();
    EXPECT_EQ(Girl::GetNickName(7), "");
    // Takes away what was logged so far, so that the check below sees one message alone.
    Logged();
    // An unknown name yields 1 and an error.
    EXPECT_EQ(Girl::Name2Id("seven"), 1);
    EXPECT_THAT(Logged(), ElementsAre("no girl is called seven"));
    // Mood 2 adds nothing to the path, whereas mood 1 adds "_1".
    EXPECT_EQ(Girl::IconPathWithMood(5, 2) + Girl::IconPathWithMood(5, 1),
              "Npc/icon_n_girl5.pngNpc/icon_n_girl5_1.png");
}
} // namespace
