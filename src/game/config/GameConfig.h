#pragma once
#include "engine/containers/OrderedMap.h"
#include "engine/reflect/Type.h"
#include "engine/routine/Routine.h"
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

struct MonsterFieldGuideInfo;
struct PetBuffCfg;
struct SceneTriggerInfo;
struct SkillAimCfg;
struct VehicleStrength;
struct VehicleTemplateInfo;

namespace AIData {
struct EliteSkillInfo;
}

namespace Game {
struct AutoSkillBaseInfo;
struct BlinkBaseInfo;
struct BombingBaseInfo;
struct BulletBaseInfo;
struct BulletEffectInfo;
struct CustomBulletMove;
struct DestructibleDamage;
struct EliteSkillConfigInfo;
struct EliteSummon;
struct FightSkillBaseInfo;
struct FightSkillGroupInfo;
struct FloatingSize;
struct MonsterTemplateInfo;
struct MoveBaseInfo;
struct NpcDeathEff;
struct NpcDeathFly;
struct RangeDamageBaseInfo;
struct SkillEnchantConfigInfo;
struct StateEffect;

// The combat tables, and the tables that other subjects keep here under the name of their record class.
class GameConfig {
  public:
    template <class Record>
    using Table = Engine::OrderedMap<int, std::shared_ptr<Record>>;

    // Loads the combat tables, a few in each of eight frames, and what they refer to.
    static Engine::Routine Intialize();
    static Engine::Routine InitCSVFileLoad(); // the tables alone
    static void Destroy(); // forgets the tables of others; the combat tables stay until the next load

    // The row of an id. A missing one is logged and gives null. Ids that stand for nothing are not logged: those below
    // 1 of bullets and pet buffs, and skill 0.
    static std::shared_ptr<MonsterTemplateInfo> GetMonsterTemplateInfo(int id);
    static std::shared_ptr<MonsterFieldGuideInfo> GetMonsterFieldGuideInfo(int id);
    static std::shared_ptr<VehicleTemplateInfo> GetVehicleTemplateInfo(int id);
    static std::shared_ptr<VehicleStrength> GetVehicleStrengthInfo(int id);
    static std::shared_ptr<StateEffect> GetStateEffectInfo(int id);
    static std::shared_ptr<BombingBaseInfo> GetBombingBaseInfo(int id);
    static std::shared_ptr<RangeDamageBaseInfo> GetRangeDamageBaseInfo(int id, bool hint); // logged when `hint`
    static std::shared_ptr<BulletBaseInfo> GetBulletBaseInfo(int id);
    static std::shared_ptr<PetBuffCfg> GetPetBuffCfg(int id);
    static std::shared_ptr<FightSkillBaseInfo> GetFightSkillBaseInfo(int id);
    static std::shared_ptr<AutoSkillBaseInfo> GetAutoSkillBaseInfo(int id);
    static std::shared_ptr<BulletEffectInfo> GetBulletEffectInfo(int id);
    static std::shared_ptr<NpcDeathFly> GetNpcDeathFlyInfo(int weaponType);
    static std::shared_ptr<FloatingSize> GetFloatingSizeInfo(int weaponType);
    static std::shared_ptr<SceneTriggerInfo> GetSceneTriggerInfo(int id);
    static std::shared_ptr<DestructibleDamage> GetDestructibleDamageo(int weaponType);
    static std::shared_ptr<SkillEnchantConfigInfo> GetSkillEnchantConfigInfo(int id);
    static std::shared_ptr<MoveBaseInfo> GetMoveBaseInfo(int id);
    static std::shared_ptr<NpcDeathEff> GetNpcDeathEff(int id);
    static std::shared_ptr<FightSkillGroupInfo> GetFightSkillGroupInfo(int id);
    static std::shared_ptr<BlinkBaseInfo> GetBlinkBaseInfo(int id);
    static std::shared_ptr<SkillAimCfg> GetSkillAimCfg(int skillId);
    static bool HasSkillAimCfg(int skillId);
    static std::shared_ptr<AIData::EliteSkillInfo> GetEliteSkillInfo(int skillId);
    static std::shared_ptr<EliteSkillConfigInfo> GetEliteSkillTemplateInfo(int id);
    static const Table<EliteSummon>& GetEliteSummonList();
    static const Table<NpcDeathEff>& GetNpcDeathEffList();
    static const Table<FightSkillGroupInfo>& GetFightSkillGroupInfoList();

    // The points of a bullet's own track, loaded when first asked for. Without such a track, none.
    using Track = std::vector<std::shared_ptr<CustomBulletMove>>;
    static const Track& GetCustomBulletMove(const std::string& name);
    static void LoadBulletCustomTrack(); // those of all bullets, ahead of use
    static void LoadCustomBombingPos();

    // The text at a path among the tables, ".txt" added unless it names ".json"; or at a full path.
    static std::string LoadSetting(std::string_view path);
    static std::string LoadTextAsset(std::string_view path);

    // Tables of any described class, read once and kept under its name, by the key in the first column. Keys are
    // compared with their type: a number is found by an int only. Of equal keys the first row stays.
    //
    //     GameConfig::ReadTabFile<CameraShakeInfo>("Feature/CameraShake");
    //     auto shake = GameConfig::get<CameraShakeInfo>(5);
    struct Key {
        Engine::Value value;

        std::size_t Hash() const { return value.Hash(); }

        bool operator==(const Key&) const = default;
    };

    using Rows = Engine::OrderedMap<Key, Engine::SharedObject>;

    template <class Record>
    static void ReadTabFile(std::string_view pathOrContent, bool isContent = false) {
        ReadTabFile(Engine::TypeOf<Record>(), pathOrContent, isContent);
    }

    static void ReadTabFile(const Engine::Type& record, std::string_view pathOrContent, bool isContent);
    static const Rows* getConfig(std::string_view className); // null when there is none

    template <class Record>
    static const Rows* getConfig() {
        return getConfig(Engine::TypeOf<Record>().Name());
    }

    template <class Record>
    static void setConfig(Rows rows) {
        setConfig(Engine::TypeOf<Record>().Name(), std::move(rows));
    }

    static void setConfig(std::string_view className, Rows rows);
    static void ClearConfig(std::string_view className); // the next ReadTabFile reads the file again

    template <class Record>
    static std::shared_ptr<Record> get(const Engine::Value& id) {
        const Rows* rows = getConfig<Record>();
        return rows ? As<Record>(rows->Find(Key{id})) : nullptr;
    }

    template <class Record>
    static std::shared_ptr<Record> get(std::string_view className, const Engine::Value& id) { // a miss is logged
        return As<Record>(FindRow(className, id));
    }

    // The same by the id of a map, which the first two columns give: chapter and index.
    template <class Record>
    static void ReadMapTabFile(std::string_view path) {
        ReadMapTabFile(Engine::TypeOf<Record>(), path);
    }

    static void ReadMapTabFile(const Engine::Type& record, std::string_view path);
    using MapRows = Engine::OrderedMap<std::uint32_t, Engine::SharedObject>;
    static const MapRows* getMapConfig(std::string_view className);

    template <class Record>
    static const MapRows* getMapConfig() {
        return getMapConfig(Engine::TypeOf<Record>().Name());
    }

    template <class Record>
    static std::shared_ptr<Record> getMapItem(std::uint32_t id) {
        const MapRows* rows = getMapConfig<Record>();
        return rows ? As<Record>(rows->Find(id)) : nullptr;
    }

    // The same as lists in the order of the file, one for each file.
    template <class Record>
    static void ReadConfigWithFileName(std::string_view folder, std::string_view file) {
        ReadConfigWithFileName(Engine::TypeOf<Record>(), folder, file);
    }

    static void ReadConfigWithFileName(const Engine::Type& record, std::string_view folder, std::string_view file);

    template <class Record>
    static std::vector<std::shared_ptr<Record>> GetWithFileName(std::string_view file) {
        std::vector<std::shared_ptr<Record>> list;
        for (const Engine::SharedObject& row : RowsOfFile(Engine::TypeOf<Record>().Name(), file))
            list.push_back(As<Record>(&row));
        return list;
    }

    static void ClearConfigFile(std::string_view className);

    DESCRIBE_CLASS(GameConfig, ()) {
        MEMBERS(GameConfig, GetMonsterTemplateInfo, GetMonsterFieldGuideInfo, GetVehicleTemplateInfo,
                GetVehicleStrengthInfo, GetStateEffectInfo, GetBombingBaseInfo, GetRangeDamageBaseInfo,
                GetBulletBaseInfo, GetPetBuffCfg, GetFightSkillBaseInfo, GetAutoSkillBaseInfo, GetBulletEffectInfo,
                GetNpcDeathFlyInfo, GetFloatingSizeInfo, GetSceneTriggerInfo, GetDestructibleDamageo,
                GetSkillEnchantConfigInfo, GetMoveBaseInfo, GetNpcDeathEff, GetFightSkillGroupInfo)
        MEMBERS(GameConfig, GetBlinkBaseInfo, GetSkillAimCfg, GetEliteSkillInfo, GetEliteSkillTemplateInfo,
                GetEliteSummonList, GetNpcDeathEffList, GetFightSkillGroupInfoList, LoadSetting, LoadTextAsset,
                ClearConfig, ClearConfigFile, Destroy)
    }

  private:
    template <class Record>
    static std::shared_ptr<Record> As(const Engine::SharedObject* row) {
        if (!row || row->type != &Engine::TypeOf<Record>()) return nullptr;
        return std::static_pointer_cast<Record>(row->object);
    }

    static const Engine::SharedObject* FindRow(std::string_view className, const Engine::Value& id);
    static const std::vector<Engine::SharedObject>& RowsOfFile(std::string_view className, std::string_view file);
};
} // namespace Game
