#include "app/devtools/build/NameCheck.h"
#include "app/devtools/build/ContentFolder.h"
#include "core/Logger.h"
#include "engine/io/File.h"
#include "engine/io/Log.h"
#include "engine/text/Nearest.h"
#include "engine/text/Regex.h"
#include "engine/text/Text.h"
#include "game/assets/SpriteAtlasMgr.h"
#include "game/config/settings/Localization.h"
#include "game/config/tables/CsvFile.h"
#include "game/package/Dir.h"
#include <algorithm>
#include <cctype>

namespace Game {
using namespace Engine;
using Json::Node;
using Kind = Names::Kind;

namespace {
constexpr std::string_view SettingFolder = "Setting/";
constexpr std::string_view Placeholder = "{0}";

bool IsClass(std::string_view where) { return where.find('/') == where.npos; }

bool NamesNothing(std::string_view word) { return word.empty() || word == "0" || word == "-1"; }

std::string LineAt(const std::string& text, std::size_t at) {
    return at == text.npos ? "" : ":" + Text::Of(1 + std::count(text.begin(), text.begin() + std::ptrdiff_t(at), '\n'));
}

// Returns ":12" for the first line in which the word stands as a value.
std::string LineOf(const std::string& text, std::string_view member, const std::string& word) {
    const std::size_t quoted = text.find("\"" + word + "\"");
    if (quoted != text.npos) return LineAt(text, quoted);
    const std::string number = Text::Format("\"{0}\": {1}", member, word);
    return LineAt(text, text.find(number));
}

std::string WordOf(const Node& value) {
    if (const auto text = value.TryText()) return *text;
    if (const auto number = value.TryInteger()) return Text::Of(*number);
    if (const auto number = value.TryFraction()) return Text::Exact(static_cast<float>(*number));
    return "";
}

// Returns the place in the content of what a whole path names.
std::string PlaceOf(std::string_view path) {
    for (const std::string_view root : {"Assets/_Game/Resources/", "Assets/_Game/AssetBundle/", "AssetBundle/"})
        if (path.starts_with(root)) return "Resources/" + std::string(path.substr(root.size()));
    return std::string(path);
}

std::string_view WhatIs(Kind kind) {
    switch (kind) {
    case Kind::File:
        return "file";
    case Kind::Row:
        return "row";
    case Kind::Text:
        return "text";
    case Kind::Sprite:
        return "picture";
    case Kind::Item:
        return "item";
    case Kind::Sound:
        return "sound event";
    case Kind::State:
        return "animation";
    case Kind::Part:
    case Kind::Child:
        return "object";
    case Kind::Event:
        return "event";
    case Kind::Word:
    case Kind::Number:
        break;
    }
    return "value";
}

// Returns the name that the word stands for.
std::string NameOf(const Names& names, const std::string& word) {
    if (names.form.empty()) return word;
    const auto number = Text::Try<int>(word);
    return number ? Text::Format(names.form, *number) : Text::Format(names.form, word);
}

// Adds the events that lead from a state machine's states, or from the whole machine.
void AddEvents(OrderedSet<std::string>& words, const Node& machine) {
    for (const auto& [event, state] : machine["on"].Fields()) words.Add(event);
    for (const Node& state : machine["states"].Items()) AddEvents(words, state);
}

// The columns whose cells make one name together, and what stands between these.
struct Columns {
    explicit Columns(std::string_view name) {
        const bool isJoined = name.find('+') != name.npos;
        const bool isDashed = !isJoined && name.find('-') != name.npos;
        if (isDashed) between = "-";
        names = isJoined || isDashed ? Text::Split(name, isJoined ? "+" : "-") : std::vector{std::string(name)};
    }

    std::vector<std::string> names;
    std::string between;
};

constexpr std::string_view BetweenNumbers = "-,"; // of an item

// Returns the four numbers of "5-1-1-1", "1,4,4,4" or "1-2-7-3-1", whose last one is a count.
std::string ItemIn(const std::string& word, std::string_view between = BetweenNumbers) {
    auto numbers = Text::SplitAtAny(word, between);
    if (numbers.size() > 4) numbers.resize(4);
    return Text::Join(numbers, "-");
}
} // namespace

NameCheck::NameCheck(std::string contentFolder, std::vector<std::string> fileNames)
    : content(std::move(contentFolder) + "/"), files(std::move(fileNames)) {
    for (const std::string& file : files) {
        stems.Add(Path::WithEnding(file, ""));
        whole.Add(file);
    }
}

bool NameCheck::Fits(std::string_view pattern, std::string_view name) {
    const std::size_t star = pattern.find('*');
    if (star == pattern.npos) return pattern == name;
    return name.size() + 1 >= pattern.size() && name.starts_with(pattern.substr(0, star)) &&
           name.ends_with(pattern.substr(star + 1));
}

void NameCheck::Run() {
    Engine::OrderedMap<std::string, std::vector<const ContentNames*>> jsonFiles;
    for (const ContentNames* described : ContentNames::All()) {
        if (IsClass(described->where)) {
            byClass[std::string(described->where)].push_back(described);
            continue;
        }
        for (const std::string& file : files) {
            if (!Fits(described->where, file)) continue;
            if (file.ends_with(".txt"))
                CheckTable(file, *described);
            else
                jsonFiles[file].push_back(described);
        }
    }

    constexpr std::string_view WithObjects[] = {".prefab", ".scene", ".machine", ".controller", ".timeline"};
    for (const std::string& file : files)
        if (std::ranges::find(WithObjects, Path::EndingOf(file)) != std::end(WithObjects)) jsonFiles[file];
    for (const auto& [file, inFile] : jsonFiles) CheckJson(file, inFile);
    CheckNeeds();
}

std::string NameCheck::TextWithTemplates(const std::string& file) const {
    static const Text::Regex Template(R"rx("template"\s*:\s*"([^"]+)")rx");
    std::vector<std::string> parts{file};
    std::string text;
    for (std::size_t i = 0; i < parts.size(); ++i) {
        const std::string part = File::ReadText(content + parts[i]);
        for (const Text::Regex::Groups& found : Template.FindAll(part)) {
            std::string prefab = Path::WithEnding(PlaceOf(found[1]), ".prefab");
            if (!prefab.starts_with("Resources/")) prefab.insert(0, "Resources/");
            if (whole.contains(prefab) && std::ranges::find(parts, prefab) == parts.end()) parts.push_back(prefab);
        }
        text += part;
    }
    return text;
}

void NameCheck::CheckNeeds() const {
    for (const ContentNeeds* needed : ContentNeeds::All())
        for (const std::string& file : files) {
            if (!Fits(needed->where, file)) continue;
            if (file.ends_with(".txt")) {
                const std::string table = file.substr(SettingFolder.size());
                const CsvFile read = CsvFile::Load(table, /*header=*/2); // a note above may be the same word
                if (std::ranges::find(read.Keys(), needed->part) == read.Keys().end())
                    Logger::Error("{0} lacks the column \"{1}\"", table, needed->part);
                continue;
            }
            const std::string text = TextWithTemplates(file);
            const bool isMeant = text.find(needed->ifHas) != text.npos;
            if (isMeant && text.find(needed->part) == text.npos) Logger::Error("{0} lacks {1}", file, needed->part);
        }
}

// Tables

int NameCheck::Table::Find(std::string_view column) const {
    const auto found = std::ranges::find(columns, column);
    return found == columns.end() ? -1 : static_cast<int>(found - columns.begin());
}

// The names stand in the second or third row, below the types and notes. A plain list has none.
NameCheck::Table NameCheck::ReadTable(const std::string& file, const Words& anyColumn) const {
    constexpr int MaxHeaderRows = 3;
    Table table;
    const bool isPlain = anyColumn.contains("");
    if (isPlain) table.columns = {""};
    int number = 0;
    for (const std::string& line : File::ReadLines(content + file)) {
        ++number;
        if (Text::Trim(line).empty()) continue;
        std::vector<std::string> cells = Text::Split(line, "\t");
        for (std::string& cell : cells) cell = Text::Trim(cell);

        const auto isColumn = [&](const std::string& cell) { return anyColumn.contains(cell); };
        if (!isPlain && number <= MaxHeaderRows &&
            std::ranges::any_of(cells, isColumn)) { // a note may be the same word
            table.columns = std::move(cells);
            table.rows.clear();
        } else if (!table.columns.empty())
            table.rows.push_back({number, std::move(cells)});
        else if (number == 1)
            table.types = std::move(cells);
        else if (number > MaxHeaderRows)
            break;
    }
    return table;
}

void NameCheck::CheckColumns(const std::string& name, const Table& table, const Words& described) {
    if (table.columns.empty()) return Logger::Error("{0}: no line names the columns", name);

    Words missing;
    for (const std::string& column : described)
        if (table.Find(column) < 0) missing.Add(column);
    for (const std::string& column : table.columns)
        if (!described.contains(column) && IsMisspelt(missing, column))
            Log::Hint(
                Text::Format("{0}: the column \"{1}\" has no meaning here{2}", name, column, Suggest(missing, column)));
}

void NameCheck::CheckTable(const std::string& file, const ContentNames& described) {
    const bool isOneTable = described.where.find('*') == described.where.npos;
    Words columnNames;
    for (const Field& field : described.fields)
        for (std::string& column : Columns(field.name).names)
            if (column.find('*') == column.npos) columnNames.Add(std::move(column));
    // Among many files, the first column tells which ones are meant.
    const Table table = ReadTable(file, isOneTable ? columnNames : Words{*columnNames.begin()});
    const std::string name = file.starts_with(SettingFolder) ? file.substr(SettingFolder.size()) : file;
    if (isOneTable || !table.columns.empty()) CheckColumns(name, table, columnNames);

    std::vector<Field> fields; // one for each column that is meant
    for (Field field : described.fields) {
        if (field.name.find('*') == field.name.npos) {
            fields.push_back(field);
            continue;
        }
        const std::string_view pattern = field.name;
        for (const std::string& column : table.columns) {
            field.name = column;
            if (Fits(pattern, column)) fields.push_back(field);
        }
    }

    for (const Field& field : fields) {
        const Columns columns(field.name);
        std::vector<int> places;
        for (const std::string& column : columns.names) places.push_back(table.Find(column));
        if (std::ranges::find(places, -1) != places.end()) continue;

        const bool isPlain = field.name.empty();
        const std::size_t first = places[0];
        const bool isList = first < table.types.size() && table.types[first].find("ARR") != std::string::npos;
        for (const Table::Row& row : table.rows) {
            std::vector<std::string> cells;
            for (const std::size_t place : places) cells.push_back(place < row.cells.size() ? row.cells[place] : "");
            Field inRow = field;
            std::string prefab;
            if (field.names.kind == Kind::Child) {
                const std::size_t at = std::max(table.Find(field.names.in), 0);
                prefab = "Resources/Prefabs/" + (at < row.cells.size() ? row.cells[at] : "");
                if (!whole.contains(prefab)) continue; // which is told already, or an object of the scene
                inRow.names = Names::Part(prefab);
            }
            CheckCell(inRow, Text::Join(cells, columns.between), isList,
                      Text::Format(isPlain ? "{0}:{1}" : "{0}:{1}, {2}", name, row.line, columns.names.back()));
        }
    }
}

void NameCheck::CheckCell(const Field& field, const std::string& cell, bool isList, const std::string& place) {
    if (NamesNothing(cell) && !field.isNeeded) return;

    if (!field.each.empty()) {
        for (const Text::Regex::Groups& found : Text::Regex(field.each).FindAll(cell))
            Check(field.names, NameOf(field.names, found[1]), place);
    } else if (isList) {
        for (const std::string& word : Text::SplitAtAny(cell, ",|;", Text::Empty::Drop))
            if (!NamesNothing(word)) Check(field.names, NameOf(field.names, word), place);
    } else {
        Check(field.names, NameOf(field.names, cell), place);
    }
}

// JSON

void NameCheck::CheckJson(const std::string& file, std::span<const ContentNames* const> inFile) {
    const std::string text = File::ReadText(content + file);
    const bool hasClass =
        std::ranges::any_of(byClass, [&](const auto& entry) { return text.find(entry.first) != text.npos; });
    if (inFile.empty() && !hasClass) return;

    const Node root = ContentFolder::ReadJson(content + file);
    const std::string name = file.starts_with(SettingFolder) ? file.substr(SettingFolder.size()) : file;
    for (const ContentNames* described : inFile)
        for (const Field& field : described->fields) CheckMember(root, field.name, field, "", name, text);
    if (hasClass) CheckObjects(root, name, text);
}

void NameCheck::CheckObjects(const Node& node, const std::string& file, const std::string& text) {
    for (const Node& item : node.Items()) CheckObjects(item, file, text);
    for (const auto& [name, value] : node.Fields()) CheckObjects(value, file, text);

    const auto type = node.Is(Json::Kind::Object) ? node["type"].TryText() : std::nullopt;
    const auto* described = type ? byClass.Find(*type) : nullptr;
    if (!described) return;
    for (const ContentNames* one : *described)
        for (const Field& field : one->fields) CheckMember(node, field.name, field, "", file, text);
}

// Follows the rest of a field's path from a value. A list stands for each of its items.
void NameCheck::CheckMember(const Node& node, std::string_view path, const Field& field, std::string_view member,
                            const std::string& file, const std::string& text) {
    if (node.Is(Json::Kind::List)) {
        for (const Node& item : node.Items()) CheckMember(item, path, field, member, file, text);
        return;
    }
    if (path.empty()) {
        const std::string word = WordOf(node);
        CheckCell(field, word, /*isList=*/false, Text::Format("{0}{1}, {2}", file, LineOf(text, member, word), member));
        return;
    }

    const std::size_t dot = std::min(path.find('.'), path.size());
    const std::string_view next = path.substr(0, dot);
    const std::string_view rest = path.substr(std::min(dot + 1, path.size()));
    for (const auto& [name, value] : node.Fields())
        if (next == "*" || next == name) CheckMember(value, rest, field, name, file, text);
}

// What there is

void NameCheck::Check(const Names& names, const std::string& word, const std::string& place) {
    const bool isGuess = names.kind == Kind::Event; // scripts may hear others
    Tell(names, word, place, isGuess ? &Log::Hint : &Log::Error);
}

void NameCheck::CheckGuess(const Names& names, const std::string& word, const std::string& place) {
    Tell(names, word, place, &Log::Hint);
}

bool NameCheck::CheckSpelling(const Names& names, const std::string& word, const std::string& place) {
    if (!IsMisspelt(Known(names), word)) return false;
    CheckGuess(names, word, place);
    return true;
}

void NameCheck::Tell(const Names& names, const std::string& word, const std::string& place,
                     void (*log)(std::string_view)) {
    constexpr int MaxPlaces = 3;           // of one word, which may stand in every row of a table
    const bool isHint = log == &Log::Hint; // which hides no mistake
    if (Exists(names, word) || ++told[Text::Format("{0} {1} {2}", isHint, names.in, word)] > MaxPlaces) return;
    log(place + ": " + ProblemOf(names, word));
}

std::string NameCheck::ProblemOf(const Names& names, const std::string& word) {
    if (names.kind == Kind::Number) return Text::Format("{0} is not from {1} to {2}", word, names.least, names.most);

    if (names.kind == Kind::Sprite && Dir::IsPackedSprite(word) && whole.contains("Resources/Textures/" + word))
        return Text::Format("the atlas \"{0}\" doesn't list \"{1}\"", SpriteAtlasMgr::GetAtlasName(word), word);
    const std::string suggestion = SuggestFor(names, word);
    if (names.kind == Kind::Row || (names.kind == Kind::Item && !names.in.empty()))
        return Text::Format("\"{0}\" is no row of {1}{2}", word, names.in, suggestion);
    const bool isInPlace = names.kind == Kind::File || names.kind == Kind::Text;
    return Text::Format("there is no {0} \"{1}\"{2}", WhatIs(names.kind),
                        isInPlace ? Text::Format(names.in, word) : word, suggestion);
}

bool NameCheck::Exists(const Names& names, const std::string& word) {
    switch (names.kind) {
    case Kind::Number: {
        const auto number = Text::Try<float>(word);
        return number && *number >= names.least && *number <= names.most;
    }
    case Kind::Text:
        return !Localization::Get(Text::Format(names.in, word)).empty();
    case Kind::File:
        return IsFile(Text::Format(names.in, word)) || IsFile(word);
    case Kind::Sprite:
        if (Dir::IsPackedSprite(word)) {
            const auto atlas = SpriteAtlasMgr::Ins->GetAtlas(SpriteAtlasMgr::GetAtlasName(word));
            return atlas && atlas->Find(Path::StemOf(word));
        }
        return IsFile("Resources/Textures/" + word) || IsFile(word);
    case Kind::Item:
        return Known(names).contains(ItemIn(word, names.column.empty() ? BetweenNumbers : names.column));
    case Kind::Row:
    case Kind::Sound:
    case Kind::State:
    case Kind::Part:
    case Kind::Child:
    case Kind::Event:
    case Kind::Word:
        break;
    }
    return Known(names).contains(word);
}

bool NameCheck::IsFile(std::string_view name) const {
    const std::string place = PlaceOf(name);
    return stems.contains(place) || whole.contains(place);
}

const NameCheck::Words& NameCheck::Known(const Names& names) {
    const std::string key = Text::Format("{0} {1} {2}", static_cast<int>(names.kind), names.in, names.column);
    if (const Words* words = known.Find(key)) return *words;
    return known[key] = Collect(names);
}

NameCheck::Words NameCheck::Collect(const Names& names) const {
    Words words;
    switch (names.kind) {
    case Kind::File:
        return FilesLike(names.in);
    case Kind::Sprite:
        return FilesLike("Resources/Textures/{0}");
    case Kind::Item:
        return ItemsIn(names.in);
    case Kind::Sound: {
        const Node banks = ContentFolder::ReadJson(content + "Setting/Audio/SoundbanksInfo.txt");
        for (const auto& [id, event] : banks["eventIDName"].Fields()) words.Add(WordOf(event));
        break;
    }
    case Kind::Text:
    case Kind::Row: {
        const bool isText = names.kind == Kind::Text;
        const auto tables = Text::Split(std::string(isText ? "Language/generate/en_US.txt" : names.in), "|");
        const auto columns = Text::Split(std::string(isText ? "key" : names.column), "|");
        for (std::size_t i = 0; i < tables.size(); ++i)
            AddColumn(words, tables[i], columns[std::min(i, columns.size() - 1)]);
        break;
    }
    case Kind::State:
    case Kind::Part: {
        const std::string member(names.column.empty() ? "name|id" : names.column);
        const Text::Regex named(Text::Format(R"rx("(?:{0})": ?"([^"]+)")rx", member));
        for (const std::string& file : files)
            if (Fits(names.in, file))
                for (const auto& found : named.FindAll(TextWithTemplates(file))) words.Add(found[1]);
        break;
    }
    case Kind::Event:
        for (std::string& word : Text::Split(names.column, "|", Text::Empty::Drop)) words.Add(std::move(word));
        for (const std::string& file : files)
            if (Fits(names.in, file)) AddEvents(words, ContentFolder::ReadJson(content + file));
        break;
    case Kind::Word:
        for (std::string& word : Text::Split(names.in, "|")) words.Add(std::move(word));
        break;
    case Kind::Child: // CheckTable makes it a part
    case Kind::Number:
        break;
    }
    return words;
}

void NameCheck::AddColumn(Words& words, const std::string& tableName, const std::string& column) const {
    const std::string file = std::string(SettingFolder) + tableName;
    if (!File::Exists(content + file)) return;

    if (file.ends_with(".json")) {
        const Node root = ContentFolder::ReadJson(content + file);
        for (const auto& [name, entry] : (column.empty() ? root : root[column]).Fields()) words.Add(name);
        return;
    }
    const Table table = ReadTable(file, Words{column});
    const std::size_t at = std::max(table.Find(column), 0);
    for (const Table::Row& row : table.rows)
        if (at < row.cells.size()) words.Add(row.cells[at]);
}

NameCheck::Words NameCheck::FilesLike(std::string_view place) const {
    const std::string_view start = place.substr(0, place.find(Placeholder));
    const std::string_view end = place.substr(std::min(start.size() + Placeholder.size(), place.size()));
    Words words;
    for (const std::string& stem : stems)
        if (stem.size() >= start.size() + end.size() && stem.starts_with(start) && stem.ends_with(end))
            words.Add(stem.substr(start.size(), stem.size() - start.size() - end.size()));
    return words;
}

NameCheck::Words NameCheck::ItemsIn(std::string_view onlyTable) const {
    Words words;
    for (const std::string& file : files) {
        if (!file.starts_with("Setting/Item/") || !file.ends_with(".txt") || !file.ends_with(onlyTable)) continue;
        const Table table = ReadTable(file, Words{"Genre"});
        if (table.Find("Genre") != 0 || table.Find("Detail") != 1 || table.Find("Particular") != 2) continue;
        for (const Table::Row& row : table.rows)
            if (row.cells.size() >= 4) words.Add(ItemIn(Text::Join(row.cells, "-")));
    }
    return words;
}

std::string NameCheck::SuggestFor(const Names& names, const std::string& word) {
    if (names.kind == Kind::Text) return Suggest(Known(names), Text::Format(names.in, word));
    if (names.kind == Kind::Item && Known(names).contains(ItemIn(word))) // with another sign between its numbers
        return Text::Format("; did you mean \"{0}\"?", Text::Replace(word, ",", names.column));
    if (names.kind != Kind::File && names.kind != Kind::Sprite) return Suggest(Known(names), word);

    const std::string stem = Path::WithEnding(word, "");
    const std::string place = names.kind == Kind::File ? Text::Format(names.in, stem) : "Resources/Textures/" + stem;
    for (const std::string& file : files) // the ending may be the mistake
        if (Path::WithEnding(file, "") == place) return Suggest({stem + Path::EndingOf(file)}, word);
    return Suggest(Known(names), stem, word.substr(stem.size()));
}

bool NameCheck::IsMisspelt(const Words& words, std::string_view word) {
    constexpr std::size_t MinLetters = 4;
    if (word.size() < MinLetters || std::isdigit(static_cast<unsigned char>(word.back()))) return false;
    return std::ranges::any_of(words, [&](const std::string& other) { return Text::Distance(word, other) <= 1; });
}

std::string NameCheck::Suggest(const Words& words, std::string_view wrongWord, std::string_view ending) {
    if (Text::Try<int>(std::string(wrongWord))) return ""; // any number is near
    const std::string_view nearest = Text::Nearest(words, wrongWord);
    return nearest.empty()
               ? ""
               : Text::Format("; did you mean \"{0}{1}\"?", nearest, nearest.ends_with(ending) ? "" : ending);
}
} // namespace Game
