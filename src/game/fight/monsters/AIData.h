#pragma once
#include "engine/Object.h"
#include "engine/math/Color.h"
#include <string>
#include <vector>

namespace Engine {
class Material;
class Renderer;
} // namespace Engine

// The small records and enumerations that monsters share with their spawners and their state machines.
namespace AIData {
DEFINE_ENUM(EAICharType, int, EACT_Normal, EACT_Elite, EACT_Boss)
DEFINE_ENUM(EEnemyBirthWay, int, EEBW_Normal, EEBW_Burrow, EEBW_Meteorite, EEBW_Jump, EEBW_Clamber, EEBW_Convey,
            EEBW_MAX)
// Whom a skill is aimed at.
DEFINE_ENUM(EAISkillAtkObjType, int, EASA_Player, EASA_NPC, EASA_Self, EASA_Partner, EASA_FRONT, EASA_Hostage,
            EASA_PlayerAll)
DEFINE_ENUM(emSpawnExtParamType, int, None, InfiniteHpLayer)
DEFINE_ENUM(MoveType, int, Line, Circle)
DEFINE_ENUM(Axis, int, x, y, z)

// The launch of a jumping or climbing entrance.
struct FBirthMoveVelocity {
    float vertVelocity = 0.5f; // metres a second
    float horiVelocity = 1;    // metres a second
    float gravityScale = 1;

    DESCRIBE_CLASS(FBirthMoveVelocity, ()) {
        MEMBERS(FBirthMoveVelocity, vertVelocity, horiVelocity, gravityScale)
        d.Constructor(Engine::Takes<float, float, float>{});
    }
};

// A point given by the name path of a scene object or, without one, by a live monster of a template.
struct PointInfo {
    std::string path;
    int monsterId = 0;

    DESCRIBE(PointInfo, (), path, monsterId)
};

struct FSpawnEnemyExtParam {
    emSpawnExtParamType paramType = emSpawnExtParamType::None;
    std::string paramValue;

    DESCRIBE(FSpawnEnemyExtParam, (), paramType, paramValue)
};

// The model of a monster that looks like a girl.
struct FSpawnEnemyPlayerModelParam {
    int girlId = 0;
    std::string headPath;
    std::string bodyPath;
    std::string hairPath;
    std::string weaponPath1;
    std::string weaponPath2;
    std::string animPath;
    std::string hairAnimPath;

    DESCRIBE(FSpawnEnemyPlayerModelParam, (), girlId, headPath, bodyPath, hairPath, weaponPath1, weaponPath2, animPath,
             hairAnimPath)
};

// The colour of the hit flash within one band of health fractions; both ends belong to the band.
struct FEmissiveBasic {
    float healthUp = 1;
    float healthBellow = 0;
    Engine::Color EmissiveColor{1, 0, 0, 1};

    DESCRIBE(FEmissiveBasic, (), healthUp, healthBellow, EmissiveColor)
};

// How a unit's body flashes when it is hit. A material's emissive colour is "_EmissiveTint" or, failing that,
// "_Emissive"; materials with neither, and missing ones, are left alone and read as black.
struct FEmissiveData {
    static constexpr Engine::Color Black{0, 0, 0, 1};

    std::vector<Engine::Color> OriginalColor; // before the flash, by material position
    bool bShowDamageColor = true;
    float EmissiveLightTime = 0.2f; // seconds
    std::vector<FEmissiveBasic> basic{FEmissiveBasic{}};

    // Sets the colour for one material slot of one renderer; the shared material stays as it is.
    static void SetBlockColor(const Engine::Ref<Engine::Renderer>& render, Engine::Color color, int index);
    // Returns the colour of the shared material in that slot.
    static Engine::Color GetBlockColor(const Engine::Ref<Engine::Renderer>& render, int index);
    static void SetColor(const Engine::Ref<Engine::Material>& mat, Engine::Color color);
    static Engine::Color GetColor(const Engine::Ref<Engine::Material>& mat);

    // Stores the colour to return to at a material position, growing the list as needed.
    void Remember(std::size_t position, Engine::Color color);
    // Returns the stored colour, or black past the end of the list.
    Engine::Color Remembered(std::size_t position) const;

    DESCRIBE(FEmissiveData, (), OriginalColor, bShowDamageColor, EmissiveLightTime, basic, SetBlockColor, GetBlockColor,
             SetColor, GetColor)
};
} // namespace AIData
