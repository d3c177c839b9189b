/*
 * Works out how strong a monster is from its strength id and the strength type in force. Init
 * loads the tables over two frames; the Load methods then add entries from a file or a string.
 * GetMonsterStrength takes a fixed row if there is one, and otherwise scales the base row of the
 * type by the id's factors and leaves the result with GameMode for the next caller. While a level
 * runs, Init, Destroy and a change of the type are refused.
 */
#include "game/combat/skills/NpcDataMgr.h"
#include "game/combat/skills/SkillRecords.h"
#include "game/config/GameConfig.h"
#include "game/config/StrengthTables.h"
#include "game/config/records/Units.h"
#include "game/config/tables/JsonTable.h"
#include "game/fight/level/GameMode.h"
#include "game/fight/level/SingleFighting.h"

REGISTER(GirlSkillConfig, NpcDataMgr, MonsterStrengthType)

using namespace Game;

namespace {
using Curve = std::vector<int>;

// Changing the tables under a running level would pull its monsters' strengths away.
bool RefuseDuringLevel(std::string_view what) {
    // Both are asked because a level that has ended may still count as begun.
    if (GameMode::IsEnd() || !GameMode::IsBegin()) return false;

    Logger::Error("NpcDataMgr.{0} is refused while a level runs", what);
    return true;
}

// A variable row may scale another of the base row's curves than its own.
const Curve& SourceCurve(const MonsterStrength& base, const std::string& name, const Curve& own) {
    if (name == "HP") return base.BaseHitPoint;
    if (name == "ATK") return base.Attack;
    if (name == "Defence") return base.Defence;
    if (name == "CritRate") return base.CritRate;
    if (name == "AddMoveRate") return base.AddMoveSpeedRate;

    // An empty name is the usual case and quietly means the row's own curve. An unknown one gives
    // the same curve, but is logged.
    if (!name.empty()) Logger::Error("type:{0}, not support.", name);
    return own;
}

Curve Scaled(const MonsterStrength& base, const Curve& own, const VariableStrength::Info& factor) {
    Curve curve = SourceCurve(base, factor.type, own);
    // Only odd positions are scaled; the first number of each pair stays. With a factor of 1.5,
    // the curve 1, 100, 10, 200 becomes 1, 150, 10, 300.
    for (std::size_t value = 1; value < curve.size(); value += 2)
        curve[value] = Engine::Cut(static_cast<float>(curve[value]) * factor.value);
    return curve;
}

// Builds a new row and leaves the base row alone, which other strength ids scale too. Energy and
// Break are single numbers, so the type named in their factors plays no part.
MonsterStrength Scaled(const MonsterStrength& base, const VariableStrength& factors) {
    return {.BaseHitPoint = Scaled(base, base.BaseHitPoint, factors.HP),
            .Attack = Scaled(base, base.Attack, factors.ATK),
            .Defence = Scaled(base, base.Defence, factors.Defence),
            .CritRate = Scaled(base, base.CritRate, factors.CritRate),
            .AddMoveSpeedRate = Scaled(base, base.AddMoveSpeedRate, factors.AddMoveRate),
            .ContainingEnergy = Engine::Cut(factors.Energy.value * static_cast<float>(base.ContainingEnergy)),
            .Break = base.Break * factors.Break.value};
}

// The pet and the level's monsters may share a strength id, but not its row.
int CacheKey(int strengthId, MonsterStrengthType type) {
    // Keys stay distinct as long as types lie between 0 and 999: id 12 with type 3 gives 12003.
    // The sum is unsigned because overflow would be undefined for int.
    constexpr unsigned TypeCount = 1000;
    return static_cast<int>(static_cast<unsigned>(strengthId) * TypeCount + static_cast<unsigned>(type));
}

// Returns the JSON object of a string or a file; logs why there is none.
Engine::Json::Node ReadJson(std::string_view pathOrContent, bool isContent, std::string_view missing,
                            std::string_view broken) {
    const std::string text =
        isContent ? std::string(pathOrContent) : GameConfig::LoadSetting(std::string(pathOrContent) + ".json");
    // Empty text is only a warning and never reaches the parser. The caller gets an empty node,
    // just as it would for a missing file.
    if (text.empty()) {
        Logger::Warn(missing, pathOrContent);
        return {};
    }

    Engine::Json::Node table = JsonTable::Parse(text, pathOrContent);
    if (!table) Logger::Error(broken, pathOrContent);
    return table;
}
} // namespace

Engine::Routine NpcDataMgr::CheckAndInit() {
    if (Instance) co_return;

    // Instance is set before the tables are loaded, so a second call in the meantime returns at
    // once instead of loading twice. Wait for the first routine to end before relying on the
    // tables.
    Instance = std::make_shared<NpcDataMgr>();
    co_await Instance->Init();
}

NpcDataMgr& NpcDataMgr::Loaded() {
    if (!Instance) throw Engine::Error("The monsters' tables aren't loaded.");
    return *Instance;
}

void NpcDataMgr::StartCheckAndInit() { Engine::Start(CheckAndInit()); }

void NpcDataMgr::StartInit() { Engine::Start(Init()); }

void NpcDataMgr::Destroy() {
    // Gives up only this reference; whoever still holds the manager, such as a running Init, keeps
    // it alive.
    if (!RefuseDuringLevel("Destroy")) Instance = nullptr;
}

Engine::Routine NpcDataMgr::Init() {
    if (RefuseDuringLevel("Init")) co_return;

    // Destroy may clear Instance during the pause below, and the second half still writes to
    // members. This needs the manager to be owned by a shared_ptr, as CheckAndInit makes it;
    // otherwise shared_from_this throws.
    const auto keptAlive = shared_from_this();
    const float begin = Engine::Time::Real();
    DicEliteStrengthConfig = DoEliteStrengthConfigTb::ToObject();
    DoBaseStrengthTb::ToObject(mapBaseMonsterStrength, DicStrengthId2Str);
    // Until the next frame the fixed and variable strengths are still those from before, so
    // strengths asked for now don't fit the new base rows.
    co_await Engine::NextFrame();

    mapFixedMonsterStrength = DoFixedStrengthTb::ToObject();
    mapVariableStrength = DoVariableStrengthConfigTb::ToObject();
    GameConfig::ReadTabFile<CameraShakeInfo>("Feature/CameraShake");
    GameConfig::ReadTabFile<FakeMotionInfo>("Feature/FakeMotion");
    // The time includes the wait for the next frame, not just the loading.
    Logger::Info("init npc time: {0}", Engine::Time::Real() - begin);
}

MonsterStrengthType NpcDataMgr::mMonsterStrengthType() const {
    // A type set by SingleFighting comes first; the manager's own counts only while there is none.
    return SingleFighting::strengthType.value_or(m_MonsterStrengthType);
}

void NpcDataMgr::SetMonsterStrengthType(MonsterStrengthType type) {
    if (!RefuseDuringLevel("mMonsterStrengthType")) m_MonsterStrengthType = type;
}

// Tries the cheapest source first: fixed row, strength kept by GameMode, then a new one. Callers
// with the same id and type share one object, so a change to it would reach all of them. On
// failure it returns null and keeps nothing, so the next call tries and logs again.
std::shared_ptr<MonsterStrength> NpcDataMgr::GetMonsterStrength(int StrengthId, int monTempId) const {
    if (const auto* fixed = mapFixedMonsterStrength.Find(StrengthId)) return *fixed;

    int petLevel = 0;
    int petStrength = 0;
    const bool isPet = SingleFighting::IsPetNpc(monTempId, petLevel, petStrength);
    // A pet brings its own strength type, which IsPetNpc writes to petStrength; the level's type
    // doesn't apply to it.
    const MonsterStrengthType type = isPet ? static_cast<MonsterStrengthType>(petStrength) : mMonsterStrengthType();
    if (auto known = GameMode::GetMonsterStrength(CacheKey(StrengthId, type))) return known;

    const auto base = GetBaseStrength(type);
    if (!base) {
        Logger::Error("[GetMonsterStrength] failed to GetBaseStrength: {0}", StrengthId);
        return nullptr;
    }

    const VariableStrength* factors = mapVariableStrength.Find(StrengthId);
    if (!factors) {
        Logger::Error("[GetMonsterStrength] failed to find mapVariableStrength: {0}", StrengthId);
        return nullptr;
    }

    auto strength = std::make_shared<MonsterStrength>(Scaled(*base, *factors));
    GameMode::AddMonsterStrength(CacheKey(StrengthId, type), strength);
    return strength;
}

std::shared_ptr<MonsterStrength> NpcDataMgr::GetBaseStrength(MonsterStrengthType strengthType) const {
    // Rows are kept by name, so the type's number is first turned into its name. A type without a
    // name gives null.
    const std::string* name = DicStrengthId2Str.Find(static_cast<int>(strengthType));
    return name ? mapBaseMonsterStrength.Get(*name) : nullptr;
}

std::vector<int> NpcDataMgr::GetBaseAtk(MonsterStrengthType type) const {
    const auto base = GetBaseStrength(type);
    // Returns a copy, empty if the type has no base row, so the caller can't change the table.
    return base ? base->Attack : Curve();
}

std::optional<EliteStrength> NpcDataMgr::GetEliteStrength(emMonsterType eType, int nLevel) const {
    using enum emMonsterType;
    // The range relies on the order of the enumerators: one added between EliteBlue and Elite4
    // counts as having steps too.
    const bool hasSteps = (eType >= EliteBlue && eType <= Elite4) || eType == Tank;
    const auto* steps = hasSteps ? DicEliteStrengthConfig.Find(static_cast<int>(eType)) : nullptr;
    if (!steps) return std::nullopt;

    // Takes the first step that reaches the level, so steps must be in rising order of MaxLevel.
    // With steps up to 10, 20 and 30, level 15 gets the second and level 31 none.
    const auto step = std::ranges::find_if(*steps, [&](const EliteStrength& one) { return one.MaxLevel >= nLevel; });
    return step == steps->end() ? std::nullopt : std::optional(*step);
}

std::shared_ptr<MonsterTemplateInfo> NpcDataMgr::GetMonsterTemplateInfo(int TemplateId) const {
    return GameConfig::GetMonsterTemplateInfo(TemplateId);
}

std::shared_ptr<MonsterFieldGuideInfo> NpcDataMgr::GetMonsterFieldGuideInfo(int TemplateId) const {
    return GameConfig::GetMonsterFieldGuideInfo(TemplateId);
}

std::shared_ptr<VehicleTemplateInfo> NpcDataMgr::GetVehicleTemplateInfo(int TemplateId) const {
    return GameConfig::GetVehicleTemplateInfo(TemplateId);
}

std::shared_ptr<VehicleStrength> NpcDataMgr::GetVehicleStrength(int TemplateId) const {
    return GameConfig::GetVehicleStrengthInfo(TemplateId);
}

std::shared_ptr<CameraShakeInfo> NpcDataMgr::GetCameraShakeInfo(int id) const {
    // Ids start at 1; anything lower means no shake and isn't looked up.
    return id < 1 ? nullptr : GameConfig::get<CameraShakeInfo>(id);
}

void NpcDataMgr::LoadBaseStrengthConfig(std::string_view pathOrContent, bool isContent) {
    const auto table = ReadJson(pathOrContent, isContent, "Missing Base StrengthConfig : {0}",
                                "Failed to load Base StrengthConfig : {0}");
    DoBaseStrengthTb::Add(table, pathOrContent, mapBaseMonsterStrength, DicStrengthId2Str);
}

// Call this after Init has finished, which assigns a fresh map and drops what was added before.
// Strengths already kept by GameMode aren't worked out again, so new factors show only for pairs
// of id and type not yet asked for.
void NpcDataMgr::LoadVariableStrengthConfig(std::string_view pathOrContent, bool isContent) {
    constexpr std::string_view Failure = "failed to load json file, path:{0}";
    DoVariableStrengthConfigTb::Add(ReadJson(pathOrContent, isContent, Failure, Failure), pathOrContent,
                                    mapVariableStrength);
}

void NpcDataMgr::LoadEliteStrengthConfig(std::string_view pathOrContent, bool isContent) {
    const auto table = ReadJson(pathOrContent, isContent, "Missing Elite Strength Config : {0}",
                                "Failed to load Elite Strength Config : {0}");
    // Adds to the steps already loaded; as with the variable strengths, a later Init replaces the
    // whole map.
    DoEliteStrengthConfigTb::Add(table, pathOrContent, DicEliteStrengthConfig);
}
