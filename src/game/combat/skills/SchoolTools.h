#pragma once
#include "engine/math/Vec.h"
#include "game/config/tables/TableNumbers.h"
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

enum class emAtcResult : int;

namespace Engine {
class SceneObject;
struct Color;
} // namespace Engine

namespace Game {
class DamageCompent;
}

// The number conventions of the tables, and the rolls of a unit. Whole cells and rows are converted by Game::TypedCell
// and Game::TabFile (config/tables/).
struct SchoolTools : Game::TableNumbers {
    static int ArrValue2SIntbyLevel(std::span<const int> ArrValue, int Level) {
        return ArrValue2IntbyLevel(ArrValue, Level);
    }

    // Rolls on the unit's cursor with a chance in thousandths, or as a fraction. A certain outcome draws nothing.
    static bool DoRandom(Game::DamageCompent& damageCom, int rate);
    static bool DoRandom(Game::DamageCompent& damageCom, float rate);
    // Tests outcomes that were rolled ahead, 30 to a mask.
    static bool RandomIn30Sync(int nRateLst, int nIndex);
    static bool RandomIn60Sync(int nRateLst1, int nRateLst2, int nIndex);

    // Returns true unless the attack missed or was refused.
    static bool CheckActRes(emAtcResult res);
    // Moves the point onto the ground of a layer mask. Returns false, and leaves it, if there is none.
    static bool PutOnTerrain(Engine::Vec3& position, int layer, float offsetY);
    static void SetParticleScaler(Engine::SceneObject* obj, float scale, bool bUseScale);
    // Returns the index of the value, or -1.
    static int IsIntArrContainsValue(std::span<const int> arr, int value);

    // An empty string gives 0 or an empty list; anything else that doesn't fit throws Engine::Error.
    static int StrToInt(std::string_view text);
    static float StrToFloat(std::string_view text);
    static std::int64_t StrToLong(std::string_view text); // "_" stands for a minus sign
    static std::uint8_t StrToByte(std::string_view text);
    static std::int16_t StrToShort(std::string_view text);
    static std::vector<int> String2IntList(std::string_view szInfo);
    static std::vector<float> String2FloatList(std::string_view szInfo);
    static std::vector<std::string> String2StringList(std::string_view szInfo);
    // Parts above 1 are read as 0 to 255; missing ones are 0. An empty string gives opaque black.
    static Engine::Color StrToColor(std::string_view text);

    // These never throw. The vectors log what doesn't fit and give zero.
    static int Str2IntDef0(std::string_view text);
    static bool Str2Bool(std::string_view text);
    static std::vector<std::string> Str2StrArr(std::string_view text, char splitCh);
    static Engine::Vec3 StrToVector3(std::string_view text);
    static Engine::Vec2 StrToVector2(std::string_view text);
    // "Enemy|TeamFriend" as flags by emCharacterRelation; an empty string sets all.
    static std::vector<bool> StrToRelation(std::string_view text);
    static std::string Vector3ToStr(Engine::Vec3 v);
    // Drops carriage returns, and everything from "//" to the end of its line.
    static std::string RemoveComments(std::string_view inStr);
};
