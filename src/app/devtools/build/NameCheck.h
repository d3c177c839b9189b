#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/containers/OrderedSet.h"
#include "engine/text/Json.h"
#include "game/config/tables/ContentNames.h"
#include <string>
#include <vector>

namespace Game {
// Looks whether everything is there that the content names, as the program's ContentNames describe it.
//
//     NameCheck check(content, ContentFolder::FilesOf(content));
//     check.Run();
class NameCheck {
  public:
    NameCheck(std::string contentFolder, std::vector<std::string> fileNames);

    void Run();

    // Refuses a word that means nothing. `place` says where it stands: "team.txt:3, Weapon".
    void Check(const Names& names, const std::string& word, const std::string& place);
    // The same for a word that may stand for something else: it only gets a hint.
    void CheckGuess(const Names& names, const std::string& word, const std::string& place);
    // The same for a word that may name something made later: hints at it only if it is a misspelt name that is there.
    // Returns whether it did.
    bool CheckSpelling(const Names& names, const std::string& word, const std::string& place);
    bool Exists(const Names& names, const std::string& word);
    // Returns true if the name is the pattern's, in which a "*" stands for any text.
    static bool Fits(std::string_view pattern, std::string_view name);
    // Returns true if the word differs from one of these in a single place, whatever their case, and not by its number.
    // Short words often resemble each other, and never count.
    static bool IsMisspelt(const Engine::OrderedSet<std::string>& words, std::string_view word);
    // Returns "; did you mean …?" with the one of these words that comes nearest, or nothing if none does.
    static std::string Suggest(const Engine::OrderedSet<std::string>& words, std::string_view wrongWord,
                               std::string_view ending = "");

  private:
    using Words = Engine::OrderedSet<std::string>;
    using Field = ContentNames::Field;

    struct Table {
        std::vector<std::string> types;
        std::vector<std::string> columns;

        struct Row {
            int line;
            std::vector<std::string> cells;
        };

        std::vector<Row> rows;

        // Returns its place, or -1.
        int Find(std::string_view column) const;
    };

    // Finds the line that names the columns by any of these. A plain list has the column "".
    Table ReadTable(const std::string& file, const Words& anyColumn) const;
    static void CheckColumns(const std::string& name, const Table& table, const Words& described);
    void CheckTable(const std::string& file, const ContentNames& described);
    void CheckCell(const Field& field, const std::string& cell, bool isList, const std::string& place);

    void CheckJson(const std::string& file, std::span<const ContentNames* const> inFile);
    void CheckObjects(const Engine::Json::Node& node, const std::string& file, const std::string& text);
    void CheckMember(const Engine::Json::Node& node, std::string_view path, const Field& field, std::string_view member,
                     const std::string& file, const std::string& text);

    void CheckNeeds() const;
    // Returns a file's text, and behind it those of all prefabs that its objects begin as copies of.
    std::string TextWithTemplates(const std::string& file) const;

    // Gives `log` what is wrong with a word that means nothing.
    void Tell(const Names& names, const std::string& word, const std::string& place, void (*log)(std::string_view));
    std::string ProblemOf(const Names& names, const std::string& word);
    bool IsFile(std::string_view name) const; // with or without its ending
    std::string SuggestFor(const Names& names, const std::string& word);
    const Words& Known(const Names& names);
    Words Collect(const Names& names) const;
    void AddColumn(Words& words, const std::string& tableName, const std::string& column) const;
    Words FilesLike(std::string_view place) const;
    Words ItemsIn(std::string_view onlyTable) const; // empty for all tables

    const std::string content; // with a "/" behind
    const std::vector<std::string> files;
    Words whole; // the files' names
    Words stems; // … without their endings
    Engine::OrderedMap<std::string, Words> known;
    Engine::OrderedMap<std::string, int> told; // how often, by kind and word
    Engine::OrderedMap<std::string, std::vector<const ContentNames*>> byClass;
};
} // namespace Game
