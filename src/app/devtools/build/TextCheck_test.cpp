#include "app/devtools/build/TextCheck.h"
#include "core/text/TableText.h"
#include "engine/io/File.h"
#include "engine/io/LogListener.h"
#include "game/package/PackageInfo.h"
#include "testing/Log.h"
#include <gtest/gtest.h>

using namespace Game;
using namespace Engine;

namespace {
std::string InContent(std::string_view name) { return Path::DataFolder() + "/content/" + std::string(name); }

struct TextCheckTest : testing::Test {
    std::string hints;
    Log::Listener listener{[this](std::string_view text, auto, auto) {
        if (Log::IsHint()) hints += text;
    }};

    TextCheckTest() {
        PackageInfo::Instance = std::make_shared<PackageInfo>();
        PackageInfo::Instance->langType = LangType::en_US;
        TableText::SetSource([](std::string_view table) { return File::ReadText(InContent("Setting/") += table); });
        for (const std::string_view folder : {"Setting/Language/generate", "Lua"}) Folder::Create(InContent(folder));
    }

    // Returns what packing makes of a text in two languages, which a script may fill in with these values.
    std::string Check(const std::string& english, const std::string& other, const std::string& values = "") {
        const std::string tables = "Setting/Language/generate/";
        const std::string call = "label.text = Localization.Get('shop.sale'):format(" + values + ")\n";
        File::Write(InContent(tables + "en_US.txt"), "STR\tSTR\nKey\ttext\nkey\tvalue\nshop.sale\t" + english + "\n");
        File::Write(InContent(tables + "ko_KR.txt"), "STR\tSTR\n열쇠\t글\nkey\tvalue\nshop.sale\t" + other + "\n");
        File::Write(InContent("Lua/Shop.lua"), values.empty() ? "-- " + call : call);
        hints.clear();
        TextCheck::Run(InContent(""), {tables + "en_US.txt", tables + "ko_KR.txt", "Lua/Shop.lua"});
        if (!Testing::TakeErrors().empty()) return "refused";
        if (hints.find("fills in") != hints.npos) return "unfilled";
        return hints.empty() ? "fine" : "hint";
    }
};

TEST_F(TextCheckTest, TellsPlacesFromPercentSigns) {
    const std::vector<std::string> groups[] = {
        {"Attack +{0}%", "攻撃力{0}%UP", "攻击力提升{0}%", "{0}%ige Chance", "{0} % de dégâts", "공격력 {0:0.##}%p"},
        {"20%off", "20%引き", "HP%UP", "100%", "100 % sûr", "会心率％アップ", "“50%”折扣", "{name}, {ok}"},
        {"%d of %d", "%d/%d", "%d個中%d個", "%d\\t(%d)", "%02d de %d (100%%)"},
    };
    for (const std::vector<std::string>& texts : groups)
        for (const std::string& english : texts)
            for (const std::string& other : texts)
                EXPECT_EQ(Check(english, other), "fine") << english << " | " << other;
}

TEST_F(TextCheckTest, RefusesOnlyLanguagesThatContradictEachOther) {
    const struct {
        std::string english;
        std::string other;
        std::string values;
        std::string result;
    } cases[] = {
        // A language may leave out what the other one tells.
        {"{0} of {1}", "{0}", "", "hint"},
        {"{0}", "{0}/{1}", "", "hint"},
        {"%s, level %d", "%s", "", "hint"},
        {"%s", "%s (%d)", "", "hint"},
        {"%s", "%s (%d)", "name, level", "hint"},
        {"%s (%d)", "%s", "Describe(girl)", "hint"}, // which returns both
        {"Level %s", "%d", "", "hint"},              // a number fits both
        {"Level %d", "%s", "", "hint"},
        // The value is another one, or a word where only a number fits.
        {"{0}", "{1}", "", "refused"},
        {"%s: level %d", "%d", "", "refused"},
        {"Level %d: %s", "%s: %d", "", "refused"},
        // A spreadsheet has saved it in its own way.
        {"Hello, %s", "\"안녕, %s\"", "", "hint"},
        {"\"Hello\", she says.", "\"안녕\"", "", "fine"},
        // The script has too few values, or takes a percent sign for a place.
        {"%s", "%s (%d)", "Names[girl]", "unfilled"},
        {"%s", "%s (%d)", "NameOf(girl)", "unfilled"},
        {"%s: 20%% off", "%s: 20%% 할인", "string.format('%d, %d', (a + b) * 2, c)", "fine"},
        {"%s: 20%% off", "%s: 20% 할인", "Describe(girl)", "unfilled"},
    };

    for (const auto& [english, other, values, result] : cases)
        EXPECT_EQ(Check(english, other, values), result) << english << " | " << other << " | " << values;
}
} // namespace
