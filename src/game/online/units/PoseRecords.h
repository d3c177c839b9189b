#pragma once
#include "engine/math/Rotation.h"
#include "game/online/units/UnitRecord.h"
#include <optional>
#include <string_view>

class SchoolAIController;

// Where a unit is, where it moves and aims, and what its body shows.
namespace Online {
class DamageStatusMoveDir : public UnitRecord {
  public:
    static constexpr auto Slot = DamageStatusType::MoveDir;

    void Update(Engine::Vec3 value);

    void Write(MemWrite& write) override;
    void Read(MemReader& reader) override;

    void Reset() override { dir = {}; }

    Engine::Vec3 dir;
};

class DamageStatusAttackDir : public UnitRecord {
  public:
    static constexpr auto Slot = DamageStatusType::AttackDir;

    // No value means that the unit doesn't attack.
    void Update(std::optional<Engine::Vec3> value);

    void Write(MemWrite& write) override;
    void Read(MemReader& reader) override;
    void Reset() override;

    std::optional<Engine::Vec3> dir;
    bool isAttack = false; // as received
};

class DamageStatusPosition : public UnitRecord {
  public:
    static constexpr auto Slot = DamageStatusType::Position;

    void Update(Engine::Vec3 value);

    void Write(MemWrite& write) override;
    void Read(MemReader& reader) override;
    void Reset() override;

    Engine::Vec3 position;
    bool hasSync = false; // one has been received
};

class DamageStatusRotation : public UnitRecord {
  public:
    static constexpr auto Slot = DamageStatusType::Rotation;

    void TryUpdate(Engine::Rotation value);

    void Write(MemWrite& write) override;
    void Read(MemReader& reader) override;

    void Reset() override { rotation = Engine::Rotation::Identity; }

    Engine::Rotation rotation = Engine::Rotation::Identity;
};

// A girl's cursor in the shared random table.
class DamageStatusRandom : public UnitRecord {
  public:
    static constexpr auto Slot = DamageStatusType::Random;

    void Update(int value);

    void Write(MemWrite& write) override;
    void Read(MemReader& reader) override;

    void Reset() override { offset = 0; }

    int offset = 0;
};

// Unit indexes; 0 means none.
class DamageStatusTarget : public UnitRecord {
  public:
    static constexpr auto Slot = DamageStatusType::Target;

    void Update(std::uint16_t first, std::uint16_t second);

    void UpdateCache(std::uint16_t cache) { Change(cacheTarget, cache); }

    void Write(MemWrite& write) override;
    void Read(MemReader& reader) override;
    void Reset() override;

    std::uint16_t target1 = 0;
    std::uint16_t target2 = 0;
    std::uint16_t cacheTarget = 0;
};

// A monster's pose, and the latest change of each state or parameter of its animator.
class DamageStatusMosPosAndAnim : public UnitRecord {
  public:
    static constexpr auto Slot = DamageStatusType::MonPos;

    enum class AnimType : std::uint8_t { TypePos, TypeAnim, TypeInt, TypeBool, TypeTrigger, TypeFloat, TypeSpeed, Max };

    struct AnimInfo {
        AnimType type = AnimType::TypePos;
        std::uint8_t key = 0; // of the name
        std::uint32_t Version = 0;
        int intValue = 0;
        bool boolValue = false;
        float floatValue = 0;
        Engine::Vec3 pos;
        Engine::Vec3 forward;
        float EndTime = 0; // of a trigger: the battle time after which a newer one displaces it
    };

    // Loads the names that can travel, once in a process. Each has a key from 1 to 255.
    static void Init();
    // Return 0 or an empty string for what is not in the list.
    static std::uint8_t GetKey(std::string_view name);
    static std::string_view GetName(std::uint8_t key);

    // Names that are not in the list are not recorded.
    void UpdatePos(Engine::Vec3 pos, Engine::Vec3 forward);
    void UpdateAnim(std::string_view name, int layer, float normalizeTime);
    void UpdateInt(std::string_view name, int value);
    void UpdateBool(std::string_view name, bool value);
    void UpdateFloat(std::string_view name, float value);
    void UpdateTrigger(std::string_view name);
    void UpdateSpeed(float value);
    // On a client, moves the monster towards the received pose, once a frame.
    void SlerpMove();

    void WriteSince(std::uint32_t acknowledged, MemWrite& write) override;
    void Read(MemReader& reader) override;
    void Reset() override;

    std::vector<AnimInfo> anims; // by type; one for each kind of change, and for each parameter

  private:
    AnimInfo& Entry(AnimType type, std::uint8_t key);
    void Stamp(AnimInfo& entry);
    template <class T>
    void UpdateParameter(AnimType type, std::string_view name, T AnimInfo::*field, T value);
    void PlaceAtFirstPose(const AnimInfo& pose);

    // On a client.
    bool hasUpdate = false;                    // a pose has been received
    Engine::Ref<SchoolAIController> character; // null until then, and for other units
    std::uint32_t lastReadVersion = 0;
    float lastReadTime = 0; // game time
};
} // namespace Online
