/*
 * Keeps the combat tables in maps from a number to a shared row and answers lookups in them. A
 * load replaces the tables batch by batch over several frames, so a lookup made in between can
 * meet new tables beside old or empty ones. Bombing positions are read after the tables, because
 * the rows name the files; bullet tracks are read by name on demand or ahead of use. Lookups that
 * return a single row share one finder, which also decides whether a miss is logged.
 */
#include "game/config/GameConfig.h"
#include "core/Logger.h"
#include "engine/containers/OrderedSet.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"
#include "game/config/records/Bullets.h"
#include "game/config/records/Skills.h"
#include "game/config/records/Units.h"
#include "game/config/tables/TableReaders.h"
#include "game/fight/preload/AssetPreload.h"

REGISTER(Game::GameConfig)

namespace Game {
namespace {
template <class Record>
using Table = GameConfig::Table<Record>;

// The tables are empty until InitCSVFileLoad has filled them, so an earlier lookup counts as a
// miss and is logged like one.
Table<MonsterTemplateInfo> monsters;
Table<MonsterFieldGuideInfo> fieldGuide;
Table<BulletBaseInfo> bullets;
Table<VehicleStrength> vehicleStrengths;
Table<StateEffect> stateEffects;
Table<BombingBaseInfo> bombings;
Table<RangeDamageBaseInfo> rangeDamages;
Table<VehicleTemplateInfo> vehicles;
Table<NpcDeathEff> deathEffects;
Table<FightSkillBaseInfo> skills;
Table<PetBuffCfg> petBuffs;
Table<AutoSkillBaseInfo> autoSkills;
Table<NpcDeathFly> deathFlights;
Table<FloatingSize> floatingSizes;
Table<BulletEffectInfo> bulletEffects;
Table<SceneTriggerInfo> sceneTriggers;
Table<DestructibleDamage> destructibleDamages;
Table<SkillEnchantConfigInfo> enchantments;
Table<MoveBaseInfo> moves;
Table<EliteSummon> eliteSummons;
Table<FightSkillGroupInfo> skillGroups;
Table<AIData::EliteSkillInfo> eliteSkills;
Table<BlinkBaseInfo> blinks;
Table<EliteSkillConfigInfo> eliteTemplates;
Table<SkillAimCfg> skillAims;
// The tracks by file name, filled by GetCustomBulletMove. InitCSVFileLoad leaves them as they are.
Engine::OrderedMap<std::string, GameConfig::Track> tracks;

// Replaces the whole table. Rows of an earlier load live on only where a caller still holds them.
template <class Record>
void Read(Table<Record>& table, std::string_view file, std::string_view key) {
    table = CsvFile::Load<int, Record>(file, key, 2);
}

// Logs each missing row once, since fights ask for it again and again.
Engine::OrderedSet<std::string> reported;

// An empty `missing` makes a miss silent. Otherwise the finished message is what gets remembered,
// for example "can not get MoveBaseInfo: 7 in Skill/Move.txt", so the same id missing from two
// tables is logged once for each.
template <class Record>
std::shared_ptr<Record> Find(const Table<Record>& table, int id, std::string_view missing) {
    // The caller gets a share in the row, which therefore stays valid when a later load replaces
    // the table.
    if (const auto* row = table.Find(id)) return *row;
    if (missing.empty()) return nullptr;
    const std::string message = Engine::Text::Format(missing, id);
    if (reported.Add(message)) Logger::Error(message);
    return nullptr;
}
} // namespace

// The tables must be complete before LoadCustomBombingPos, which walks the bombings; run earlier,
// it would find none on a first load.
Engine::Routine GameConfig::Intialize() {
    co_await InitCSVFileLoad();
    LoadCustomBombingPos();
    SkillEffPreload::Init();
}

// Eight batches, each followed by a wait, spread the reading so that no single frame carries it
// all. A new table can join any batch, as long as nothing needs it before the routine ends.
Engine::Routine GameConfig::InitCSVFileLoad() {
    // Forgets the logged misses, so that a row still missing after this load is reported again.
    reported.clear();
    monsters = FileMonsterTemplateInfoReader::LoadFile();
    Read(fieldGuide, "Language/ignore/MonsterFieldGuide.txt", "Id");
    bullets = FileBulletInfoReader::LoadFile();
    co_await Engine::NextFrame();
    Read(vehicleStrengths, "Npc/VehicleStrength.txt", "ID");
    stateEffects = FileStateEffInfoReader::LoadFile();
    bombings = FileBombingBaseInfoReader::LoadFile();
    rangeDamages = FileRangeDamageInfoReader::LoadFile();
    Read(vehicles, "Npc/VehicleTemplate.txt", "ID");
    Read(deathEffects, "Skill/NpcDeathEff.txt", "Id");
    co_await Engine::NextFrame();
    skills = FileFightSkillBaseInfoReader::LoadFile();
    Read(petBuffs, "NPet/BuffList.txt", "Id");
    co_await Engine::NextFrame();
    autoSkills = FileAutoSkillBaseInfoReader::LoadFile();
    co_await Engine::NextFrame();
    // This table and the next are keyed by weapon type, so their getters take a weapon type and
    // not a row number.
    Read(deathFlights, "Skill/NpcDeathFly.txt", "WeaponType");
    Read(floatingSizes, "Skill/FloatingSizeByWeaponType.txt", "WeaponType");
    bulletEffects = FileBulletEffectInfoReader::LoadFile();
    Read(sceneTriggers, "Map/SceneTrigger.txt", "id");
    Read(destructibleDamages, "Skill/DestructibleDamage.txt", "Type");
    co_await Engine::NextFrame();
    Read(enchantments, "Skill/SkillEnchant.txt", "ID");
    Read(moves, "Skill/Move.txt", "Id");
    Read(eliteSummons, "Skill/EliteSummon.txt", "SummonId");
    Read(skillGroups, "Skill/Group.txt", "Id");
    Read(eliteSkills, "Skill/EliteSkillAllConfig.txt", "SkillId");
    Read(blinks, "Skill/Blink.txt", "Id");
    co_await Engine::NextFrame();
    eliteTemplates = FileEliteSkillConfigInfoReader::LoadFile();
    co_await Engine::NextFrame();
    skillAims = FileSkillAimCfgReader::LoadFile();
    // This last wait lets the caller go on in a fresh frame, not in the one that read the skill
    // aims.
    co_await Engine::NextFrame();
}

std::shared_ptr<MonsterTemplateInfo> GameConfig::GetMonsterTemplateInfo(int id) {
    return Find(monsters, id, "can not get monsterTemplateInfo: {0} in Npc/MonsterTemplate.txt");
}

std::shared_ptr<MonsterFieldGuideInfo> GameConfig::GetMonsterFieldGuideInfo(int id) {
    return Find(fieldGuide, id, "can not get MonsterFieldGuideInfo: {0} in Language/ignore/MonsterFieldGuide.txt");
}

std::shared_ptr<VehicleTemplateInfo> GameConfig::GetVehicleTemplateInfo(int id) {
    return Find(vehicles, id, "can not get VehicleTemplateInfo: {0} in Npc/VehicleTemplate.txt");
}

std::shared_ptr<VehicleStrength> GameConfig::GetVehicleStrengthInfo(int id) {
    return Find(vehicleStrengths, id, "can not get VehicleStrengthInfo: {0} in Npc/VehicleStrength.txt");
}

std::shared_ptr<StateEffect> GameConfig::GetStateEffectInfo(int id) {
    return Find(stateEffects, id, "can not get StateEffectInfo: {0} in Skill/StateEff.txt");
}

std::shared_ptr<BombingBaseInfo> GameConfig::GetBombingBaseInfo(int id) {
    return Find(bombings, id, "can not get BombingBaseInfo: {0} in Skill/Bombing.txt");
}

// Without `hint` the text is empty, which Find takes as a wish for silence; the result of a miss
// is null either way.
std::shared_ptr<RangeDamageBaseInfo> GameConfig::GetRangeDamageBaseInfo(int id, bool hint) {
    return Find(rangeDamages, id, hint ? "can not get RangeDamageBaseInfo: {0} in Skill/RangeDamage.txt" : "");
}

// Ids such as 0 and -1 return null before the lookup and so leave no log; from 1 upwards a miss is
// logged.
std::shared_ptr<BulletBaseInfo> GameConfig::GetBulletBaseInfo(int id) {
    return id < 1 ? nullptr : Find(bullets, id, "can not get BulletBaseInfo: {0} in Skill/Bullet.txt");
}

std::shared_ptr<PetBuffCfg> GameConfig::GetPetBuffCfg(int id) {
    return id < 1 ? nullptr : Find(petBuffs, id, "can not get PetBuffCfg: {0} in NPet/BuffList.txt");
}

// Only 0 is let through in silence. Unlike with bullets, a negative id is looked up, and logged
// when it has no row.
std::shared_ptr<FightSkillBaseInfo> GameConfig::GetFightSkillBaseInfo(int id) {
    return id == 0 ? nullptr : Find(skills, id, "can not get GetFightSkillBaseInfo: {0} in Skill/FightSkill.txt");
}

std::shared_ptr<AutoSkillBaseInfo> GameConfig::GetAutoSkillBaseInfo(int id) {
    return Find(autoSkills, id, "can not get GetAutoSkillBaseInfo: {0} in Skill/AutoSkill.txt");
}

std::shared_ptr<BulletEffectInfo> GameConfig::GetBulletEffectInfo(int id) {
    return Find(bulletEffects, id, "can not get GetBulletEffectInfo: {0} in Skill/BulletEff.txt");
}

// The key is the weapon type, as the table was read by its WeaponType column.
std::shared_ptr<NpcDeathFly> GameConfig::GetNpcDeathFlyInfo(int weaponType) {
    return Find(deathFlights, weaponType, "can not get NpcDeathFlyInfo: {0} in Skill/NpcDeathFly.txt");
}

std::shared_ptr<FloatingSize> GameConfig::GetFloatingSizeInfo(int weaponType) {
    return Find(floatingSizes, weaponType,
                "can not get GetFloatingSizeInfo: {0} in Skill/FloatingSizeByWeaponType.txt");
}

std::shared_ptr<SceneTriggerInfo> GameConfig::GetSceneTriggerInfo(int id) {
    return Find(sceneTriggers, id, "can not get GetSceneTriggerInfo: {0} in Map/SceneTrigger.txt");
}

// The weapon type is matched against the Type column of the table.
std::shared_ptr<DestructibleDamage> GameConfig::GetDestructibleDamageo(int weaponType) {
    return Find(destructibleDamages, weaponType,
                "can not get DestructibleDamageo: {0} in Skill/DestructibleDamage.txt");
}

std::shared_ptr<SkillEnchantConfigInfo> GameConfig::GetSkillEnchantConfigInfo(int id) {
    return Find(enchantments, id, "can not get SkillEnchantConfigInfo: {0} in Skill/SkillEnchant.txt");
}

std::shared_ptr<MoveBaseInfo> GameConfig::GetMoveBaseInfo(int id) {
    return Find(moves, id, "can not get MoveBaseInfo: {0} in Skill/Move.txt");
}

std::shared_ptr<NpcDeathEff> GameConfig::GetNpcDeathEff(int id) {
    return Find(deathEffects, id, "can not get NpcDeathEff: {0} in Skill/NpcDeathEff.txt");
}

std::shared_ptr<FightSkillGroupInfo> GameConfig::GetFightSkillGroupInfo(int id) {
    return Find(skillGroups, id, "can not get FightSkillGroupInfo: {0} in Skill/Group.txt");
}

std::shared_ptr<BlinkBaseInfo> GameConfig::GetBlinkBaseInfo(int id) {
    return Find(blinks, id, "can not get BlinkBaseInfo: {0} in Skill/Blink.txt");
}

std::shared_ptr<SkillAimCfg> GameConfig::GetSkillAimCfg(int skillId) {
    return Find(skillAims, skillId, "can not get SkillAimCfg: {0} in Skill/FightSkillAim.txt");
}

// Asks the table directly, so a skill without a row leaves no log. Use it before GetSkillAimCfg
// where having none is normal.
bool GameConfig::HasSkillAimCfg(int skillId) { return skillAims.Find(skillId) != nullptr; }

std::shared_ptr<AIData::EliteSkillInfo> GameConfig::GetEliteSkillInfo(int skillId) {
    return Find(eliteSkills, skillId, "can not get EliteSkillInfo; {0} in Skill/EliteSkillAllConfig.txt");
}

std::shared_ptr<EliteSkillConfigInfo> GameConfig::GetEliteSkillTemplateInfo(int id) {
    return Find(eliteTemplates, id, "can not get EliteSkillTemplateInfo; {0} in Skill/EliteSkillConfig.txt");
}

// Hands out the table itself, not a copy: its content changes with the next InitCSVFileLoad. The
// same holds for the two lists below.
const Table<EliteSummon>& GameConfig::GetEliteSummonList() { return eliteSummons; }

const Table<NpcDeathEff>& GameConfig::GetNpcDeathEffList() { return deathEffects; }

const Table<FightSkillGroupInfo>& GameConfig::GetFightSkillGroupInfoList() { return skillGroups; }

// The name is a bare file name: "wave" is read from "Skill/BulletTrack/wave.txt". The result is
// stored even when it has no points, so a name is loaded once and later calls return the stored
// track.
const GameConfig::Track& GameConfig::GetCustomBulletMove(const std::string& name) {
    if (const Track* track = tracks.Find(name)) return *track;
    return tracks[name] = CsvFile::Load<CustomBulletMove>("Skill/BulletTrack/" + name + ".txt", 2);
}

// Called for its effect on `tracks`; the returned track is not needed here. The bullets must be
// loaded first, and bullets that share a track cost one read.
void GameConfig::LoadBulletCustomTrack() {
    for (auto& [id, bullet] : bullets)
        if (!bullet->CustomTrack.empty()) GetCustomBulletMove(bullet->CustomTrack);
}

// A bombing can name several files, and several bombings can name the same one:
// ReadConfigWithFileName skips a file it already has. The points are then found by GetWithFileName
// with the bare file name.
void GameConfig::LoadCustomBombingPos() {
    for (auto& [id, bombing] : bombings)
        for (const std::string& file : bombing->CustomPos)
            ReadConfigWithFileName<BombingCustomPosInfo>("Skill/Bombing/", file);
}
} // namespace Game
