#pragma once
#include <initializer_list>
#include <span>
#include <string_view>
#include <vector>

namespace Engine {
class Type;
}

// What the content names, said once beside the code that reads it. Packing looks whether each is there, and tells the
// file, the line, the wrong word and the nearest right one.
namespace Game {
// What kind of thing a word means.
struct Names {
    enum class Kind {
        File,   // `in` is its place in the content, without its ending: "Resources/Prefabs/{0}"
        Row,    // `in` is a table, and `column` its key, or "a.txt|b.txt" and "Id|Index"; without a key a plain list.
                // A JSON table has its entries' names as keys, or those of its member `column`
        Text,   // `in` makes the text's key from the word: "girl.{0}.name"
        Sprite, // a picture, or one of an atlas
        Item,   // an item by its four numbers: "5-1-1-1" or "5,1,1,1"; `in` is its table, if only one is meant, and
                // `column` what stands between the numbers, if only one sign is read
        Sound,  // a sound event of any bank
        State,  // of an animator; `in` is its file, in which a "*" stands for any text
        Part,   // an object, bone or parameter with this name, in any file like `in`; or a value of the member `column`
        Child,  // an object of the prefab that the row's column `in` names
        Event,  // one that a state machine listens to, in any file like `in`; or one of the words in `column`
        Word,   // one of `in`: "left|right"
        Number, // from `least` to `most`
    };

    Kind kind;
    std::string_view in;
    std::string_view column;
    double least = 0;
    double most = 0;
    std::string_view form = ""; // makes the name from the word: "CafeGirl{0}"

    static constexpr Names File(std::string_view place) { return {Kind::File, place, ""}; }

    static constexpr Names Row(std::string_view table, std::string_view key = "Id") { return {Kind::Row, table, key}; }

    // "1-2-1-1", and further numbers behind it.
    static constexpr Names ItemOf(std::string_view table) { return {Kind::Item, table, "-"}; }

    static constexpr Names State(std::string_view controller) { return {Kind::State, controller, ""}; }

    static constexpr Names Part(std::string_view file, std::string_view member = "") {
        return {Kind::Part, file, member};
    }

    static constexpr Names Child(std::string_view prefabColumn) { return {Kind::Child, prefabColumn, ""}; }

    static constexpr Names Event(std::string_view machine, std::string_view orWords = "") {
        return {Kind::Event, machine, orWords};
    }

    static constexpr Names Word(std::string_view words) { return {Kind::Word, words, ""}; }

    static constexpr Names Text(std::string_view key = "{0}") { return {Kind::Text, key, ""}; }

    static constexpr Names Between(double least, double most) { return {Kind::Number, "", "", least, most}; }

    // The word is only a part of the name. "{0:D2}" writes a number with two digits.
    constexpr Names As(std::string_view wholeName) const {
        Names names = *this;
        names.form = wholeName;
        return names;
    }

    static const Names Prefab, Sprite, Item, Sound, SoundEvent, Voice, Monster, Girl, Skill, Map, Model, Animation,
        Bone;
};

inline constexpr Names Names::Prefab = Names::File("Resources/Prefabs/{0}");
inline constexpr Names Names::Sprite = {Kind::Sprite, "", ""};
inline constexpr Names Names::Item = {Kind::Item, "", ""};
inline constexpr Names Names::Sound = Names::Row("Audio/audio.txt");
inline constexpr Names Names::SoundEvent = {Kind::Sound, "", ""};
inline constexpr Names Names::Voice = Names::Row("Audio/voice.txt");
inline constexpr Names Names::Monster = Names::Row("Npc/MonsterTemplate.txt", "ID");
inline constexpr Names Names::Girl = Names::Row("Girl/GirlInfo.txt", "GirlId");
inline constexpr Names Names::Skill = Names::Row("Skill/FightSkill.txt", "SkillId");
inline constexpr Names Names::Map = Names::Row("Map/map.txt", "id");
inline constexpr Names Names::Model = Names::Row("Feature/ModelList.txt");
inline constexpr Names Names::Animation = Names::State("Resources/*.controller"); // of any animator
inline constexpr Names Names::Bone = Names::Part("Resources/Prefabs/*.prefab");

// The names in one kind of file, or in the members of one class:
//
//     static const ContentNames pets("Setting/NCafe/NCafePets.txt", {{"Name", Names::Text()}, {"Res", Names::Prefab}});
//     static const ContentNames waves("Game_SpawnEnemy", {{"enemyParams.enemyID", Names::Monster}});
//
// A "*" in the file's name stands for any text. A class is one that prefabs, scenes and machines give as a "type".
class ContentNames {
  public:
    struct Field {
        // A column, or a member with those that lead to it; "*" is every member, and "Item*" every column like this.
        // "Folder+File" and "Genre-Detail" are columns whose cells make one name together, the latter with a "-" in
        // between.
        std::string_view name;
        Names names;
        // Finds the names in a longer text, each as the expression's first group. A cell that is a list by its type row
        // has a name in each item.
        std::string_view each = "";
        // An empty cell, 0 or -1 names nothing, unless it is needed.
        bool isNeeded = false;
    };

    const std::string_view where;
    const std::vector<Field> fields;

    ContentNames(std::string_view fileOrClass, std::initializer_list<Field> described);
    // Of a column whose every name needs several things, such as a girl.
    ContentNames(std::string_view file, std::string_view column, std::string_view each, std::span<const Names> needs);
    ContentNames(const ContentNames&) = delete;

    // Returns all descriptions of the program.
    static std::span<const ContentNames* const> All();
};

// The records that the rows of a table become. Packing reads it, too, though the game does so only when it needs one:
//
//     static const ContentTable route("Club/ClubBossLine_*.txt", &Engine::TypeOf<ClubBossLine>, "Id");
class ContentTable {
  public:
    using Record = const Engine::Type& (*)();

    const std::string_view where;
    const Record record;
    const std::string_view key; // the column that tells rows apart, if any
    const int rowsAboveNames;

    ContentTable(std::string_view file, Record rowRecord, std::string_view keyColumn = "", int headerRows = 2);
    ContentTable(const ContentTable&) = delete;

    static std::span<const ContentTable* const> All();
};

// What must stand in a file, since the program asks for it by name. In a table, it is a column:
//
//     static const ContentNeeds camera("Resources/Prefabs/Gacha/Sence*.prefab", R"("name": "Camera")");
class ContentNeeds {
  public:
    const std::string_view where;
    const std::string_view part;
    const std::string_view ifHas; // only files with this text

    ContentNeeds(std::string_view file, std::string_view neededPart, std::string_view onlyIfHas = "");
    ContentNeeds(const ContentNeeds&) = delete;

    static std::span<const ContentNeeds* const> All();
};
} // namespace Game
