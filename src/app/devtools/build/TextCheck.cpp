#include "app/devtools/build/TextCheck.h"
#include "app/devtools/build/ScriptTokens.h"
#include "core/Logger.h"
#include "core/text/TableText.h"
#include "engine/containers/OrderedSet.h"
#include "engine/io/File.h"
#include "engine/io/Log.h"
#include "engine/script/Lua.h"
#include "engine/text/Regex.h"
#include "engine/text/Text.h"
#include "game/config/settings/Localization.h"
#include "game/config/tables/CsvFile.h"

namespace Game::TextCheck {
using namespace Engine;
using ScriptCheck::Token, ScriptCheck::Tokens;

namespace {
// The places that a text has for words and numbers. Those like "{0}" may stand anywhere. Of those like "%d" the first
// one takes the first value. "20%off" and "{0}%UP" have a percent sign.
struct Places {
    OrderedSet<std::string> numbered;
    std::vector<std::string> inOrder;

    explicit Places(const std::string& text) {
        static const Text::Regex braces(R"((\{\d+)(?::[^{}]*)?\})");
        static const Text::Regex percentage(R"([\d}]%%?|%%)");
        static const Text::Regex letters(R"(%[-+#0]*\d*(?:\.\d+)?([cdfgisx]))");
        std::vector<std::string> found;
        for (const Text::Regex::Groups& place : braces.FindAll(text)) found.push_back(place[1] + "}");
        std::ranges::sort(found);
        for (std::string& place : found) numbered.Add(std::move(place));
        for (const Text::Regex::Groups& place : letters.FindAll(percentage.Replace(text, "")))
            inOrder.push_back("%" + place[1]);
    }

    bool operator==(const Places&) const = default;

    std::string Shown() const {
        std::vector<std::string> all(numbered.begin(), numbered.end());
        all.insert(all.end(), inOrder.begin(), inOrder.end());
        return Text::Join(all, " ");
    }

    // Returns true if these can't be filled with what the other ones are for. A text may leave places out, and so may
    // the other one.
    bool Contradict(const Places& others) const {
        const auto hasOwn = [](const auto& some, const auto& more) {
            return std::ranges::any_of(some, [&](const std::string& place) { return !more.contains(place); });
        };
        if (hasOwn(numbered, others.numbered) && hasOwn(others.numbered, numbered)) return true;

        constexpr std::string_view Word = "%s"; // or a number, if all places are written like this
        if (std::ranges::all_of(others.inOrder, [&](const std::string& place) { return place == Word; })) return false;
        for (std::size_t i = 0; i < std::min(inOrder.size(), others.inOrder.size()); ++i)
            if (others.inOrder[i] == Word && inOrder[i] != Word) return true;
        return false;
    }
};

struct Line {
    int number;
    std::string text;
};

using Lines = OrderedMap<std::string, Line>; // by key

// A script's call that fills in a text: Localization.Get('shop.price'):format(price, name).
struct Filling {
    std::string place; // "Lua/Shop.lua:12"
    std::string key;
    int values;
    bool mayHaveMore; // the last value is a call, which may return several
};

// Counts the values that the function at this place of a script gets.
Filling FillingAt(Tokens tokens, std::size_t function) {
    int values = 0;
    int depth = 0;
    std::size_t at = function;
    do {
        ++at;
        if (tokens[at].Is("(")) ++depth;
        if (tokens[at].Is(")")) --depth;
        if (tokens[at].Is(",") && tokens[at].call == static_cast<int>(function) && tokens[at].table < 0) ++values;
    } while (depth > 0 && at + 1 < tokens.size());

    const bool isEmpty = at == function + 2;
    return {.values = isEmpty ? 0 : values + 1, .mayHaveMore = tokens[at - 1].Is(")") || tokens[at - 1].Is("...")};
}

std::vector<Filling> FillingsIn(const std::string& file, const std::string& script) {
    const std::vector<Token> tokens = ScriptCheck::ReadTokens(script);
    const auto isAt = [&](std::size_t at, std::string_view word) { return at < tokens.size() && tokens[at].Is(word); };

    std::vector<Filling> fillings;
    for (std::size_t i = 4; i < tokens.size(); ++i) {
        const bool isText = tokens[i].kind == Token::String && isAt(i - 2, "Get") && isAt(i - 4, "Localization");
        if (!isText || !isAt(i + 1, ")") || tokens[i].isCaught) continue;

        const int outer = tokens[i - 2].call;
        Filling filling;
        if (isAt(i + 2, ":") && isAt(i + 3, "format") && isAt(i + 4, "(")) {
            filling = FillingAt(tokens, i + 3);
        } else if (isAt(i + 2, ",") && outer >= 2 && isAt(outer, "format") && isAt(outer - 2, "string")) {
            filling = FillingAt(tokens, outer);
            --filling.values; // the text itself
        } else {
            continue;
        }
        filling.place = Text::Format("{0}:{1}", file, tokens[i].line);
        filling.key = tokens[i].text;
        fillings.push_back(std::move(filling));
    }
    return fillings;
}

// Finds the texts that a script can't fill in, by trying it.
void CheckFillings(const std::string& table, const Lines& texts, const Lines& usualTexts,
                   std::span<const Filling> fillings) {
    Engine::Lua host;
    const auto countPlaces = host.RunFor<LuaFunction>(R"(
        return function(text)
            local values = {}
            for count = 0, 20 do
                if pcall(string.format, text, table.unpack(values)) then return count end
                values[count + 1] = count
            end
            return -1
        end)",
                                                      "check");
    const auto placesIn = [&](const Line* line) { return line ? countPlaces.Call<int>(line->text) : 0; };
    for (const Filling& filling : fillings) {
        const Line* line = texts.Find(filling.key);
        const int places = placesIn(line);
        int values = filling.values;
        if (filling.mayHaveMore) values = std::max(values, placesIn(usualTexts.Find(filling.key)));
        if (places < 0)
            Log::Hint(
                Text::Format("{0}:{1}: the text \"{2}\" has a single \"%\", though {3} fills in values; write \"%%\"",
                             table, line->number, filling.key, filling.place));
        else if (places > values)
            Log::Hint(Text::Format("{0}:{1}: the text \"{2}\" has {3} places, but {4} fills in {5}", table,
                                   line->number, filling.key, places, filling.place, values));
    }
}

// `place` begins the message. The other text is that of the usual language.
void ComparePlaces(const std::string& place, const std::string& text, const std::string& usualText) {
    const Places own(text);
    const Places usual(usualText);
    if (own == usual) return;

    const std::string problem = Text::Format("{0} has places for \"{1}\", but that of {2} for \"{3}\"", place,
                                             own.Shown(), Path::NameOf(LangAsset::GetFilePath()), usual.Shown());
    if (own.Contradict(usual))
        Log::Error(problem);
    else
        Log::Hint(problem);
}

// A spreadsheet puts quotation marks around a text with a comma, which players would see. One hint tells them all.
void CheckQuotes(const std::string& table, const Lines& texts, const Lines& usualTexts) {
    for (const auto& [key, line] : texts) {
        const bool isQuoted = line.text.size() > 1 && line.text.starts_with('"') && line.text.ends_with('"');
        const Line* usual = isQuoted ? usualTexts.Find(key) : nullptr;
        if (!usual || usual->text.starts_with('"')) continue;
        return Log::Hint(
            Text::Format("{0}:{1}: the text \"{2}\" has quotation marks around it, but that of {3} hasn't; "
                         "a spreadsheet must save the table without any",
                         table, line.number, key, Path::NameOf(LangAsset::GetFilePath())));
    }
}

Lines ReadLines(const std::string& table) {
    const CsvFile file = CsvFile::Load(table, 2);
    Lines texts;
    for (int row = 0; row < file.Count(); ++row)
        if (const auto key = file.Cell(row, "key"), text = file.Cell(row, "value"); key && text)
            texts[std::string(*key)] = {file.Line(row), std::string(*text)};
    return texts;
}
} // namespace

std::vector<std::string> TablesIn(const std::vector<std::string>& files) {
    static const Text::Regex language(R"(^Setting/(Language/generate/\w\w_\w\w\.txt)$)"); // notes may lie beside them
    std::vector<std::string> tables;
    for (const std::string& name : files)
        if (const Text::Regex::Groups found = language.Find(name); !found.empty()) tables.push_back(found[1]);
    return tables;
}

void Run(const std::string& content, const std::vector<std::string>& files) {
    OrderedMap<std::string, Lines> languages; // by table
    for (const std::string& table : TablesIn(files)) {
        const bool isReadable = TableText::Load(table).find("\uFFFD") == std::string::npos; // else that is told already
        if (isReadable) languages[table] = ReadLines(table);
    }

    std::vector<Filling> fillings;
    for (const std::string& file : files)
        if (file.ends_with(".lua"))
            for (Filling& filling : FillingsIn(file, File::ReadText(content + "/" + file)))
                fillings.push_back(std::move(filling));

    const std::string usual = LangAsset::GetFilePath();
    const Lines usualTexts = languages.Get(usual);
    for (const auto& [table, texts] : languages) {
        CheckFillings(table, texts, usualTexts, fillings);
        CheckQuotes(table, texts, usualTexts);
        for (const auto& [other, wanted] : languages)
            for (const auto& [key, line] : wanted)
                if (const Line* own = texts.Find(key); !own)
                    Logger::Error("{0} lacks the text \"{1}\", which {2} has", table, key, Path::NameOf(other));
                else if (other == usual)
                    ComparePlaces(Text::Format("{0}:{1}: the text \"{2}\"", table, own->number, key), own->text,
                                  line.text);
    }
}
} // namespace Game::TextCheck
