/*
 * Defines the SchoolTools helpers for rounding, level lookup, random checks, terrain placement and
 * text conversion. They pass their name to NOT_BUILT, ignore their arguments and return a
 * value-initialised result: zero, false, or an empty string or vector. Nothing is cached between
 * calls, and a result of zero does not show whether the input was valid.
 */
#include "combat/skills/SchoolTools.h"
#include "engine/NotBuilt.h"
#include "engine/math/Color.h"
#include "engine/reflect/Register.h"

auto SchoolTools::Time2Int(float) -> int {
    NOT_BUILT("Time2Int");
    return {};
}

auto SchoolTools::FloorToInt(float) -> int {
    NOT_BUILT("FloorToInt");
    return {};
}

auto SchoolTools::CeilToInt(float) -> int {
    NOT_BUILT("CeilToInt");
    return {};
}

// The element type of the span picks between this overload and the next. An int table comes with
// an int level and an int result, a float table with a float level and a float result.
auto SchoolTools::ArrValue2IntbyLevel(std::span<const int>, int) -> int {
    NOT_BUILT("ArrValue2IntbyLevel");
    return {};
}

auto SchoolTools::ArrValue2IntbyLevel(std::span<const float>, float) -> float {
    NOT_BUILT("ArrValue2IntbyLevel");
    return {};
}

// The second argument decides the overload. An int or a float matches exactly, but a double
// literal such as 0.5 converts equally well to both and is ambiguous, so write 0.5f.
auto SchoolTools::DoRandom(Game::DamageCompent&, int) -> bool {
    NOT_BUILT("DoRandom");
    return {};
}

auto SchoolTools::DoRandom(Game::DamageCompent&, float) -> bool {
    NOT_BUILT("DoRandom");
    return {};
}

// Despite the similar name, this takes two ints while RandomIn60Sync takes three, so switching
// between them means changing the argument list as well.
auto SchoolTools::RandomIn30Sync(int, int) -> bool {
    NOT_BUILT("RandomIn30Sync");
    return {};
}

auto SchoolTools::RandomIn60Sync(int, int, int) -> bool {
    NOT_BUILT("RandomIn60Sync");
    return {};
}

auto SchoolTools::CheckActRes(emAtcResult) -> bool {
    NOT_BUILT("CheckActRes");
    return {};
}

// The position is an in-out parameter, so a caller would lose its old value to a successful call.
// With the false returned here the vector is unchanged.
auto SchoolTools::PutOnTerrain(Engine::Vec3&, int, float) -> bool {
    NOT_BUILT("PutOnTerrain");
    return {};
}

auto SchoolTools::SetParticleScaler(Engine::SceneObject*, float, bool) -> void { NOT_BUILT("SetParticleScaler"); }

// Returns int, not bool. As a condition 0 reads as "not found", while as an index 0 would be the
// first element, so callers must settle on one reading.
auto SchoolTools::IsIntArrContainsValue(std::span<const int>, int) -> int {
    NOT_BUILT("IsIntArrContainsValue");
    return {};
}

// The parsers take string_view, so a slice of a longer string can be passed without copying. Its
// data must not be handed to C functions that expect a terminating null.
auto SchoolTools::StrToInt(std::basic_string_view<char>) -> int {
    NOT_BUILT("StrToInt");
    return {};
}

auto SchoolTools::StrToFloat(std::basic_string_view<char>) -> float {
    NOT_BUILT("StrToFloat");
    return {};
}

// The width of long depends on the platform: 32 bits on 64-bit Windows, 64 bits on 64-bit Linux.
// Do not rely on it for values beyond 2147483647.
auto SchoolTools::StrToLong(std::basic_string_view<char>) -> long {
    NOT_BUILT("StrToLong");
    return {};
}

// With 8-bit bytes the result holds 0 to 255, and a larger number would wrap on conversion, 256
// becoming 0.
auto SchoolTools::StrToByte(std::basic_string_view<char>) -> unsigned char {
    NOT_BUILT("StrToByte");
    return {};
}

auto SchoolTools::StrToShort(std::basic_string_view<char>) -> short {
    NOT_BUILT("StrToShort");
    return {};
}

auto SchoolTools::String2IntList(std::basic_string_view<char>) -> std::vector<int> {
    NOT_BUILT("String2IntList");
    return {};
}

auto SchoolTools::String2FloatList(std::basic_string_view<char>) -> std::vector<float> {
    NOT_BUILT("String2FloatList");
    return {};
}

// The pieces are owned strings, so they stay valid after the text they were taken from is gone.
auto SchoolTools::String2StringList(std::basic_string_view<char>) -> std::vector<std::basic_string<char>> {
    NOT_BUILT("String2StringList");
    return {};
}

auto SchoolTools::StrToColor(std::basic_string_view<char>) -> Engine::Color {
    NOT_BUILT("StrToColor");
    return {};
}

auto SchoolTools::Str2IntDef0(std::basic_string_view<char>) -> int {
    NOT_BUILT("Str2IntDef0");
    return {};
}

auto SchoolTools::Str2Bool(std::basic_string_view<char>) -> bool {
    NOT_BUILT("Str2Bool");
    return {};
}

// The separator is a single char, so a delimiter of two or more characters cannot be expressed.
auto SchoolTools::Str2StrArr(std::basic_string_view<char>, char) -> std::vector<std::basic_string<char>> {
    NOT_BUILT("Str2StrArr");
    return {};
}

auto SchoolTools::StrToVector3(std::basic_string_view<char>) -> Engine::Vec3 {
    NOT_BUILT("StrToVector3");
    return {};
}

auto SchoolTools::StrToVector2(std::basic_string_view<char>) -> Engine::Vec2 {
    NOT_BUILT("StrToVector2");
    return {};
}

// std::vector<bool> packs its bits and indexing yields a proxy object. Copy an element into a
// bool, not into auto, if it must outlive the vector.
auto SchoolTools::StrToRelation(std::basic_string_view<char>) -> std::vector<bool> {
    NOT_BUILT("StrToRelation");
    return {};
}

auto SchoolTools::Vector3ToStr(Engine::Vec3) -> std::basic_string<char> {
    NOT_BUILT("Vector3ToStr");
    return {};
}

auto SchoolTools::RemoveComments(std::basic_string_view<char>) -> std::basic_string<char> {
    NOT_BUILT("RemoveComments");
    return {};
}
