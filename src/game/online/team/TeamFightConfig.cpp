/*
 * Loads the rules of team fights from the Pvp2 settings and the tables under Pvp/TeamFight, and
 * answers lookups in them. Init fills everything once, and has to run before the lookups give
 * results. Weapons exist in two lists, one for capture point fights and one for the rest, and
 * FindWeapon chooses between them by the current mode for all weapon getters. A weapon holds its
 * skill offers by level, and SkillCfg turns them into single numbers that carry both skill id and
 * level.
 */
#include "game/online/team/TeamFightConfig.h"
#include "core/Logger.h"
#include "engine/reflect/Properties.h"
#include "engine/reflect/Register.h"
#include "game/config/records/Items.h"
#include "game/config/records/Online.h"
#include "game/config/settings/Configure.h"
#include "game/config/tables/CsvFile.h"
#include "game/items/catalogue/ItemMgr.h"
#include "game/online/FightConfig.h"

namespace Online {
using namespace Engine;
using Game::CsvFile;
using Config = TeamFightConfig;

namespace {
constexpr int TableHeaderLine = 2;
constexpr int MaxSkillColumns = 20;
// For a random skill whose cell holds an id but no weight.
constexpr int DefaultWeight = 100;
// An offer packs the skill id above the low 16 bits and the level into them: skill 5 at level 3 is
// 5 * 65536 + 3 = 327683. A level must stay within 0 to 65535, or it would change the id.
constexpr int SkillLevelBits = 16;
constexpr std::size_t TemplateNumbers = 4;

// The third number of an offer.
constexpr int CarriedKind = 1;
constexpr int UniqueKind = 2;

template <class T>
T Setting(std::string_view key) {
    // T() is handed on as the fallback value: 0 for numbers, and an empty list for vectors.
    return Game::Configure::Get("Pvp2", key, T());
}

void LoadSettings() {
    Config::cfg_kill_score = Setting<int>("kill_score");
    Config::cfg_kill_score_multi = Setting<std::vector<int>>("kill_score_multi");
    Config::cfg_damage_max = Setting<int>("damage_max");
    Config::cfg_damage_score = Setting<int>("damage_score");
    Config::cfg_survival_score = Setting<float>("survival_score");
    Config::cfg_kd_score = Setting<int>("kd_score");
    Config::cfg_mvp_score = Setting<int>("mvp_score");
    Config::cfg_win_score = Setting<int>("win_score");
    Config::cfg_death_wait_time = Setting<int>("death_wait_time");
    Config::team_kill_count = Setting<int>("team_kill_count");
    Config::cfg_max_valid_surivival_time = Setting<int>("max_valid_surivival_time");
    Config::cfg_skill_model = Game::Configure::Get("Pvp2", "skill_model");

    const auto maxDamage = static_cast<float>(Config::cfg_damage_max);
    // Score for one point of damage: a damage_score of 50 with a damage_max of 1000 gives 0.05. A
    // maximum of 0 gives 0 instead of a division by zero.
    Config::cfg_damage_score_per = maxDamage == 0 ? 0 : static_cast<float>(Config::cfg_damage_score) / maxDamage;

    Config::cfg_total_ammo = Setting<int>("total_ammo");
    // These keys count from 0, as the array does, while the weapon keys in LoadWeapons count from
    // 1.
    for (std::size_t i = 0; i < Config::cfg_weapon_ammo.size(); ++i)
        Config::cfg_weapon_ammo[i] = Setting<int>(Text::Format("weapon{0}_ammo", i));
}

std::vector<int> SkillCell(const CsvFile& table, int row, int column) {
    return table.Get<std::vector<int>>(row, Text::Format("Skill{0}", column));
}

Config::WeaponCfg LoadWeapon(std::string_view folder, const std::vector<int>& gdpl) {
    // Reads four numbers without a check, so the caller must make sure they are there. The weapon
    // 1, 2, 3, 4 has the table "1-2-3-4.txt" in the folder.
    const std::string path = Text::Format("{0}/{1}-{2}-{3}-{4}.txt", folder, gdpl[0], gdpl[1], gdpl[2], gdpl[3]);
    const CsvFile table = CsvFile::Load(path, TableHeaderLine);

    Config::WeaponCfg weapon{.weaponGDPL = gdpl};
    for (int row = 0; row < table.Count(); ++row) {
        const auto offers = std::make_shared<Config::SkillCfg>();
        offers->Level = table.Get<int>(row, "Level");
        // Rows without a positive level are left out. If a level occurs twice, the later row
        // replaces the earlier one.
        if (offers->Level <= 0) continue;

        for (int column = 1; column <= MaxSkillColumns; ++column) {
            std::vector<int> cell = SkillCell(table, row, column);
            // The first empty cell ends the row's offers, so columns must be filled without gaps.
            if (cell.empty()) break;
            offers->Skills.push_back(std::move(cell));
        }
        weapon.skills.insert_or_assign(offers->Level, offers);
    }
    return weapon;
}

// Returns false at the first weapon that the settings don't name.
bool LoadWeapons(std::string_view folder, std::vector<Config::WeaponCfg>& weapons) {
    for (int number = 1; number <= Config::ChoosableWeapons; ++number) {
        // The weapon set as "weapon1" ends up at index 0 of the list, which is the index that the
        // getters take.
        const auto gdpl = Setting<std::vector<int>>(Text::Format("weapon{0}", number));
        if (gdpl.size() < TemplateNumbers) {
            Game::Logger::Error("Pvp2 weapon is null");
            return false;
        }
        weapons.push_back(LoadWeapon(folder, gdpl));
    }
    return true;
}

Config::RandomSkills LoadRandomSkills() {
    const CsvFile table = CsvFile::Load("Pvp/TeamFight/random_skills.txt", TableHeaderLine);

    Config::RandomSkills drops;
    for (int row = 0; row < table.Count(); ++row) {
        const auto drop = std::make_shared<Config::RandomSkill>();
        drop->KillCount = table.Get<int>(row, "KillCount");
        drop->Time = table.Get<int>(row, "Time");
        // The kill count is the key of the drops, so a row without one can't be looked up and is
        // skipped.
        if (drop->KillCount == 0) continue;

        for (int column = 1; column <= MaxSkillColumns; ++column) {
            const std::vector<int> cell = SkillCell(table, row, column);
            // Gaps are allowed here, unlike in a weapon's table.
            if (cell.empty()) continue;
            // The index is the position in the list, not the column: with columns 1 and 3 filled,
            // their skills get 0 and 1.
            drop->skills.push_back({.skillId = cell[0],
                                    .weight = cell.size() > 1 ? cell[1] : DefaultWeight,
                                    .index = static_cast<std::uint8_t>(drop->skills.size())});
        }
        drops.insert_or_assign(drop->KillCount, drop);
    }
    return drops;
}

std::shared_ptr<Game::ItemBaseInfo> TemplateOf(const std::vector<int>& gdpl) {
    // Guards the four reads below. Callers turn the null into an empty name or icon.
    if (gdpl.size() < TemplateNumbers) return nullptr;
    return Game::ItemMgr::GetItemInfo(gdpl[0], gdpl[1], gdpl[2], gdpl[3]);
}
} // namespace

template <class Reader>
void TeamFightConfig::DescribeMembers(Reader& d) {
    MEMBERS(TeamFightConfig, cfg_kill_score, cfg_kill_score_multi, cfg_damage_max, cfg_damage_score,
            cfg_damage_score_per, cfg_survival_score, cfg_max_valid_surivival_time, cfg_kd_score, cfg_mvp_score,
            cfg_win_score, cfg_death_wait_time, team_kill_count, cfg_skill_model, cfg_total_ammo, cfg_weapon_ammo)
    MEMBERS(TeamFightConfig, Init, Clear, GetSkillCfg, GetWeaponName, GetWeaponIcon, GetWeaponGDPL, GetLevelUpExp,
            GetRandomSkill, GetAllRandomSkill, GetItemTypeData, GetDropItemConfig, GetKillMaxScore)
    PROPERTIES(TeamFightConfig, Ins, WeaponCount)
}

REGISTER(TeamFightConfig, TeamFightConfig::SkillCfg, TeamFightConfig::WeaponCfg, TeamFightConfig::ItemTypeData,
         TeamFightConfig::DropItemData, TeamFightConfig::RandomSkill, TeamFightConfig::RandomSkill::SkillData)

int Config::SkillCfg::GetSkillID(int id, int level) { return id << SkillLevelBits | level; }

// Reverses GetSkillID: 327683 >> 16 is 5, and the mask 65535 leaves level 3.
void Config::SkillCfg::GetSkillIdAndLevel(int value, int& id, int& level) {
    id = value >> SkillLevelBits;
    level = value & ((1 << SkillLevelBits) - 1);
}

std::string Config::SkillCfg::GetSkillName(int index) const { return Text::Format("skill-{0}", index); }

void Config::SkillCfg::AddSkillToList(std::vector<int>& offers, OrderedSet<int>& unique) const {
    for (const std::vector<int>& entry : Skills) {
        // An entry needs at least a skill id and a level to be packed.
        if (entry.size() < 2) continue;

        offers.push_back(GetSkillID(entry[0], entry[1]));
        // A unique offer goes into both lists, in the same packed form, so that callers can match
        // them. The entry 12, 1, 2 adds 786433 to each.
        if (entry.size() == 3 && entry[2] == UniqueKind) unique.insert(offers.back());
    }
}

// Picks out the offers whose third number is 1. AddSkillToList adds them too, among all the
// others, so the two lists overlap.
void Config::SkillCfg::AddCarriedToList(std::vector<int>& offers) const {
    for (const std::vector<int>& entry : Skills)
        if (entry.size() >= 3 && entry[2] == CarriedKind) offers.push_back(GetSkillID(entry[0], entry[1]));
}

std::string Config::WeaponCfg::GetWeaponName() const {
    const auto item = TemplateOf(weaponGDPL);
    return item ? item->Name() : "";
}

std::string Config::WeaponCfg::GetWeaponIconPath() const {
    const auto item = TemplateOf(weaponGDPL);
    return item ? item->IconId : "";
}

TeamFightConfig& TeamFightConfig::Ins() {
    // Created at the first call and kept until the program ends. The static lookups below go
    // through it as well.
    static TeamFightConfig instance;
    return instance;
}

void TeamFightConfig::Init() {
    // Filled weapons mean that the rules are loaded, so repeated calls cost nothing until Clear.
    if (!weapons.empty()) return;

    LoadSettings();
    // The tables below are read only after both weapon lists have loaded in full.
    if (!LoadWeapons("Pvp/TeamFight", weapons) || !LoadWeapons("Pvp/TeamFight/Occupy", occupyWeapons)) return;

    levelups = CsvFile::Load<int, LevelUpExp>("Pvp/TeamFight/level_up.txt", "Level", TableHeaderLine);
    itemTypes = CsvFile::Load<int, ItemTypeData>("Pvp/TeamFight/item_type.txt", "Type", TableHeaderLine);
    lstDropItems = CsvFile::Load<DropItemData>("Pvp/TeamFight/drop_item.txt", TableHeaderLine);
    randomSkills = LoadRandomSkills();
}

void TeamFightConfig::Clear() {
    // Emptying the weapons is what lets Init load again. Both lists have to go, because
    // LoadWeapons appends to them; the other tables are simply overwritten by the next Init.
    weapons.clear();
    occupyWeapons.clear();
}

const Config::WeaponCfg* TeamFightConfig::FindWeapon(int index) const {
    // The same index can mean different weapons in the two modes. The returned pointer leads into
    // the list itself, so don't keep it beyond Clear.
    const std::vector<WeaponCfg>& list = FightConfig::isOccupy() ? occupyWeapons : weapons;
    return index >= 0 && index < std::ssize(list) ? &list[index] : nullptr;
}

std::shared_ptr<Config::SkillCfg> TeamFightConfig::GetSkillCfg(int weaponIndex, int level) const {
    const WeaponCfg* weapon = FindWeapon(weaponIndex);
    return weapon ? weapon->GetSkillCfg(level) : nullptr;
}

std::string TeamFightConfig::GetWeaponName(int index) const {
    const WeaponCfg* weapon = FindWeapon(index);
    return weapon ? weapon->GetWeaponName() : "";
}

std::string TeamFightConfig::GetWeaponIcon(int index) const {
    const WeaponCfg* weapon = FindWeapon(index);
    return weapon ? weapon->GetWeaponIconPath() : "";
}

std::optional<std::vector<int>> TeamFightConfig::GetWeaponGDPL(int index) const {
    const WeaponCfg* weapon = FindWeapon(index);
    // No value means an unknown index.
    if (!weapon) return std::nullopt;
    return weapon->weaponGDPL;
}

int TeamFightConfig::GetLevelUpExp(int level) const {
    const auto* row = levelups.Find(level);
    // A level that isn't in the table needs 0, so callers can't tell it from a row that says 0.
    return row ? (*row)->Exp : 0;
}

std::shared_ptr<Config::ItemTypeData> TeamFightConfig::GetItemTypeData(int type) { return Ins().itemTypes.Get(type); }

void TeamFightConfig::GetDropItemConfig(int second, std::vector<std::shared_ptr<DropItemData>>& rows) {
    // The caller's list is reused, so earlier results must go first. A row matches only at its
    // exact second, and several rows may share one.
    rows.clear();
    for (const auto& row : Ins().lstDropItems)
        if (row->Time == second) rows.push_back(row);
}

int TeamFightConfig::GetKillMaxScore(int longestStreak) {
    // The setting lists pairs of streak and score. With 2, 10, 3, 20 a streak of 1 gives 0, 2
    // gives 10, 3 gives 20, and 5 gives the last score, 20. The list must have an even length for
    // its last number to be a score.
    const std::vector<int>& steps = cfg_kill_score_multi;
    if (steps.empty() || longestStreak < steps[0]) return 0;

    for (std::size_t i = 0; i + 1 < steps.size(); i += 2)
        if (steps[i] == longestStreak) return steps[i + 1];
    return steps.back();
}
} // namespace Online
