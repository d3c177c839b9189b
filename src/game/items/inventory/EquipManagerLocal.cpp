/*
 * Keeps one formation for each level of the girl test and offers the cards and weapons that a
 * table lists for it. Init notes the account, loads its saved formations and then the table; the
 * getters and SaveSolution work on the level in LevelIDNow. Items are stored as template ids only
 * and are created anew at their highest level on loading. A flag for each level decides whether
 * GetSolution returns the saved formation or a copy of the table's default, so flags and
 * formations have to be changed and stored together.
 */
#include "game/items/inventory/EquipManagerLocal.h"
#include "core/Logger.h"
#include "engine/io/Settings.h"
#include "engine/reflect/Register.h"
#include "engine/text/Json.h"
#include "game/account/Player.h"
#include "game/config/records/Levels.h"
#include "game/config/tables/CsvFile.h"
#include "game/items/catalogue/ItemMgr.h"
#include "game/items/formations/CardGroup.h"
#include "game/items/formations/EquipSolution.h"
#include "game/items/kinds/CharacterCard.h"
#include "game/items/kinds/WeaponItem.h"

namespace Game {
using namespace Engine;

// The stored form of the formations, written as JSON.
struct EquipManagerLocalData {
    // All 0 for no item.
    struct GDPL {
        std::uint32_t G = 0, D = 0, P = 0, L = 0;

        DESCRIBE(GDPL, (), G, D, P, L)
    };

    // One group of a formation. Only the captain and his weapon are stored; deputies, runes and
    // the skill card don't survive a reload.
    struct CardInfo {
        GDPL Character;
        GDPL Weapon;

        DESCRIBE(CardInfo, (), Character, Weapon)
    };

    // The place in the list is the group's index, so an empty group still needs its entry.
    struct Solution {
        std::vector<CardInfo> groups;

        DESCRIBE(Solution, (), groups)
    };

    OrderedMap<std::uint32_t, Solution> solutions; // by level

    DESCRIBE(EquipManagerLocalData, (), solutions)
};

template <class Reader>
void EquipManagerLocal::DescribeMembers(Reader& d) {
    MEMBERS(EquipManagerLocal, _default, ActivityId, LevelIDNow, MaxLevelIDConfig, IsGirlTest, Is_GirlTest, GetQi,
            GetLevel, SetLevel, Init, GetSolution, SaveSolution, GetAllCardByLevel, GetAllWeaponByLevel,
            CheckLevelSolutionNotDefault, SetLevelSolutionNotDefault, SaveLocalData, ClearLocalData)
    d.Property("Instance", &EquipManagerLocal::Instance);
    d.Constant("CardLevelMax", CardLevelMax);
    d.Constant("CardSkillLevelMax", CardSkillLevelMax);
    d.Constant("WeaponLevelMax", WeaponLevelMax);
    d.Constant("WeaponSkillLevelMax", WeaponSkillLevelMax);
}

REGISTER(EquipManagerLocal, GirlTestAccount, EquipManagerLocalData, EquipManagerLocalData::GDPL,
         EquipManagerLocalData::CardInfo, EquipManagerLocalData::Solution)

namespace {
using Stored = EquipManagerLocalData;

// One flag for each of the five levels that MaxLevelIDConfig allows. A level beyond the text's
// length always counts as using its default, so a higher maximum needs a longer text.
constexpr std::string_view NothingSaved = "00000";
constexpr char Saved = '1';

void SetMaxLevel(CharacterCard& card) {
    card.SetLevel(EquipManagerLocal::CardLevelMax);
    for (int* level : {&card.TacticalSkillLevel, &card.TacticalSkill2Level, &card.PassiveSkillLevel,
                       &card.PassiveSkillLevel2, &card.ResistanceSkillLevel})
        *level = EquipManagerLocal::CardSkillLevelMax;
}

void SetMaxLevel(WeaponItem& weapon) {
    weapon.SetLevel(EquipManagerLocal::WeaponLevelMax);
    // Fills each slot, whether or not the weapon has a skill in it.
    std::ranges::fill(weapon.PassiveSkillLevel, EquipManagerLocal::WeaponSkillLevelMax);
}

// Returns a new item at its highest level, or null if the template gives none of this kind.
template <class Item>
std::shared_ptr<Item> CreateAtMaxLevel(const Stored::GDPL& id) {
    // An id of 0 means that the catalogue has no such template, so nothing is created.
    if (ItemMgr::GetTemplateId(id.G, id.D, id.P, id.L) == 0) return nullptr;

    auto item = ItemMgr::CreateItemAs<Item>(id.G, id.D, id.P, id.L);
    if (item) SetMaxLevel(*item);
    return item;
}

// Reads "[1-2-3-4]". Returns zeros for an empty text, and for another form, which is logged.
Stored::GDPL ReadPrefabId(std::string_view text) {
    if (text.empty()) return {};

    std::vector<std::optional<std::uint32_t>> parts;
    // Drops the first and the last character and splits the rest, so "[1-2-3-4]" gives 1, 2, 3 and
    // 4. For a text of one character the length wraps round to a huge number, which substr cuts
    // down to the nothing that is left.
    for (const std::string_view piece : Text::Pieces(text.substr(1, text.size() - 2), "-"))
        parts.push_back(Text::Try<std::uint32_t>(piece));
    // A piece that is no number is an empty optional. "[1-2-x-4]" thus has four parts but fails
    // the second test, and is logged.
    if (parts.size() == 4 && std::ranges::count(parts, std::optional<std::uint32_t>()) == 0)
        return {*parts[0], *parts[1], *parts[2], *parts[3]};

    Logger::Error("GirlTestTeam.txt: \"{0}\" is no template id like [1-2-3-4]", text);
    return {};
}

// Reads "[1-2-3-4],[1-3-3-4]".
template <class Item>
EquipManagerLocal::Offer<Item> ReadOffer(std::string_view cell) {
    EquipManagerLocal::Offer<Item> offer;
    const auto ids = Text::Pieces(cell, ",");
    // The place counts skipped ids too. If the second of three ids is unknown, the offer has the
    // keys 0 and 2, so a key still tells the position in the cell.
    for (std::uint32_t place = 0; place < ids.size(); ++place)
        if (auto item = CreateAtMaxLevel<Item>(ReadPrefabId(ids[place]))) offer[place] = std::move(item);
    return offer;
}

// An id that yields no item leaves its slot null, and the groups after it keep their index.
std::shared_ptr<EquipSolution> Build(std::uint32_t level, const Stored::Solution& stored) {
    auto solution = std::make_shared<EquipSolution>(static_cast<int>(level));
    int index = 0;
    for (const Stored::CardInfo& group : stored.groups)
        solution->SetGroup(index++, std::make_shared<CardGroup>(CreateAtMaxLevel<CharacterCard>(group.Character),
                                                                CreateAtMaxLevel<WeaponItem>(group.Weapon)));
    return solution;
}

Stored::GDPL TemplateIdOf(const std::shared_ptr<BaseItem>& item) {
    return item ? Stored::GDPL{item->G(), item->D(), item->P(), item->L()} : Stored::GDPL();
}

// Always writes GROUP_SIZE entries. A missing group stays all zeros, which Build turns back into a
// group without card and weapon.
Stored::Solution StoredFormOf(const EquipSolution& solution) {
    Stored::Solution stored{.groups = std::vector<Stored::CardInfo>(EquipSolution::GROUP_SIZE)};
    for (int i = 0; i < EquipSolution::GROUP_SIZE; ++i)
        if (const auto group = solution.GetGroup(i))
            stored.groups[i] = {TemplateIdOf(group->MainCharacterCard), TemplateIdOf(group->Weapon)};
    return stored;
}
} // namespace

std::shared_ptr<EquipSolution> EquipManagerLocal::_default = std::make_shared<EquipSolution>(0);

std::string GirlTestAccount::AccountID() { return std::to_string(Player::me ? Player::me->id : 0); }

EquipManagerLocal& EquipManagerLocal::Instance() {
    static EquipManagerLocal instance;
    return instance;
}

void EquipManagerLocal::SetLevel(std::int64_t level) {
    // The comparison is made on 64 bits, before the cast, so that 4294967297 is refused and not
    // cut down to level 1.
    if (level >= 1 && level <= MaxLevelIDConfig) LevelIDNow = static_cast<std::uint32_t>(level);
}

void EquipManagerLocal::Init(int) {
    // Before the first load `account` holds nothing, which differs from any text, even from the
    // "0" that stands for no player.
    if (account == GirlTestAccount::AccountID()) return;

    // Has to be set before loading, because both settings keys are made from it.
    account = GirlTestAccount::AccountID();
    LoadLocalData();
    LoadAllCardsAndWeapons();
}

void EquipManagerLocal::FollowAccount() {
    // Without an earlier Init there is nothing to switch, so the test's data isn't loaded for a
    // player who hasn't opened it.
    if (account) Init(/*id=*/0);
}

// For account 123 the key is "EquipManagerLocal123". Changing the text here or in FlagsKey, its
// spelling included, would cut players off from what they have stored.
std::string EquipManagerLocal::FormationsKey() const { return "EquipManagerLocal" + account.value_or(""); }

std::string EquipManagerLocal::FlagsKey() const { return "LevelSloution_Is_Default" + account.value_or(""); }

void EquipManagerLocal::LoadLocalData() {
    // Formations of the account that was loaded before must not remain.
    _solutions.clear();
    savedFlags = Settings::GetText(FlagsKey());
    if (savedFlags.empty()) savedFlags = NothingSaved;

    try {
        const Stored data = Json::Read<Stored>(Settings::GetText(FormationsKey())).value_or(Stored());
        for (const auto& [level, stored] : data.solutions) _solutions[level] = Build(level, stored);
    } catch (const Json::Error& error) {
        Logger::Error("The stored formations of the girl test can't be read: {0}", error.what());
        // The flags have to go too. A level still marked as saved would get an empty formation
        // from GetSolution instead of its default.
        savedFlags = NothingSaved;
    }
}

void EquipManagerLocal::LoadAllCardsAndWeapons() {
    levels.clear();
    const auto table =
        CsvFile::Load<std::uint32_t, GirlTestTeam>("Activities/GirlTest/GirlTestTeam.txt", "ID", /*header=*/2);
    for (const auto& [id, row] : table) {
        const Stored::Solution defaults{{{ReadPrefabId(row->Character1), ReadPrefabId(row->Weapon1)},
                                         {ReadPrefabId(row->Character2), ReadPrefabId(row->Weapon2)},
                                         {ReadPrefabId(row->Character3), ReadPrefabId(row->Weapon3)}}};
        // Levels are filed under the row's LevelId and not its ID, so of two rows for one level
        // the later one read replaces the other.
        const auto level = static_cast<std::uint32_t>(row->LevelId);
        levels[level] = {.cards = ReadOffer<CharacterCard>(row->AllCharacter),
                         .weapons = ReadOffer<WeaponItem>(row->AllWeapon),
                         .defaults = Build(level, defaults)};
    }
}

// While a level uses its default, each call makes a new copy and replaces the one before. Changes
// to the returned formation are therefore lost at the next call unless SaveSolution has set the
// flag.
std::shared_ptr<EquipSolution> EquipManagerLocal::GetSolution() {
    auto empty = std::make_shared<EquipSolution>(static_cast<int>(LevelIDNow));
    if (!CheckLevelSolutionNotDefault()) return _solutions.Get(LevelIDNow, empty);

    const Level* level = levels.Find(LevelIDNow);
    // A copy, so that edits don't reach the table's defaults. A level that the table lacks gets an
    // empty formation.
    auto solution = level ? EquipSolution::Copy(*level->defaults) : empty;
    _solutions[LevelIDNow] = solution;
    return solution;
}

void EquipManagerLocal::SaveSolution() {
    if (!_default) return;

    // Stores a copy, as the working copy goes on being edited.
    _solutions[LevelIDNow] = EquipSolution::Copy(*_default);
    // Must come before SaveLocalData, which writes the flags along with the formations.
    SetLevelSolutionNotDefault();
    SaveLocalData();
}

std::optional<EquipManagerLocal::Offer<CharacterCard>> EquipManagerLocal::GetAllCardByLevel() const {
    const Level* level = levels.Find(LevelIDNow);
    // The map is copied but its items are shared, so a change to an item shows in later calls as
    // well.
    return level ? std::optional(level->cards) : std::nullopt;
}

std::optional<EquipManagerLocal::Offer<WeaponItem>> EquipManagerLocal::GetAllWeaponByLevel() const {
    const Level* level = levels.Find(LevelIDNow);
    return level ? std::optional(level->weapons) : std::nullopt;
}

bool EquipManagerLocal::CheckLevelSolutionNotDefault() const {
    // Levels count from 1 and characters from 0: with the flags "01000", level 2 reads character 1
    // and returns false, while level 3 returns true. Level 0 is sorted out first, since
    // subtracting 1 would wrap round.
    return LevelIDNow < 1 || LevelIDNow > savedFlags.size() || savedFlags[LevelIDNow - 1] != Saved;
}

void EquipManagerLocal::SetLevelSolutionNotDefault() {
    if (LevelIDNow >= 1 && LevelIDNow <= savedFlags.size()) savedFlags[LevelIDNow - 1] = Saved;
}

void EquipManagerLocal::SaveLocalData() const {
    Stored data;
    // This includes default formations that GetSolution has put there. They do no harm after a
    // reload, because their flag still sends GetSolution to the table.
    for (const auto& [level, solution] : _solutions) data.solutions[level] = StoredFormOf(*solution);
    Settings::SetText(FormationsKey(), Json::Write(data));
    Settings::SetText(FlagsKey(), savedFlags);
}

// As the account stays noted, Init won't load again for it, and a later SaveLocalData writes the
// loaded formations back.
void EquipManagerLocal::ClearLocalData() const {
    Settings::Delete(FormationsKey());
    Settings::Delete(FlagsKey());
}
} // namespace Game
