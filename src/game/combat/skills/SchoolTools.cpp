/*
 * Turns the text cells and packed numbers of the tables into values, and rolls a unit's chances.
 * The strict number parsers meet in two templates: NumberOrZero lets an empty cell pass as zero,
 * and NumberList splits through String2StringList and converts the pieces. Vectors, relation flags
 * and truth values go through Game::TypedCell instead. Nothing here keeps state of its own; a draw
 * moves the random cursor of the unit that is passed in.
 */
#include "game/combat/skills/SchoolTools.h"
#include "engine/math/Color.h"
#include "engine/physics/Physics.h"
#include "game/combat/damage/DamageCompent.h"
#include "game/config/tables/TypedCell.h"
#include "game/utils/Utils.h"

using namespace Engine;

namespace {
constexpr int Certain = 1000;
constexpr int OutcomesPerMask = 30;

template <class Number>
Number NumberOrZero(std::string_view text) {
    return text.empty() ? Number{} : Text::To<Number>(text);
}

// The pieces bypass NumberOrZero, so an empty one between two commas is an error, not a zero. Text
// with nothing left once its brackets are gone, such as "[]", gives an empty list.
template <class Number>
std::vector<Number> NumberList(std::string_view text) {
    std::vector<Number> numbers;
    for (const std::string& piece : SchoolTools::String2StringList(text)) numbers.push_back(Text::To<Number>(piece));
    return numbers;
}
} // namespace

bool SchoolTools::DoRandom(Game::DamageCompent& damageCom, int rate) {
    // An impossible rate leaves the cursor alone just as a certain one does, so neither shifts the
    // unit's later rolls.
    if (rate < 1) return false;
    return rate >= Certain || damageCom.random.Range(0, Certain) < rate;
}

bool SchoolTools::DoRandom(Game::DamageCompent& damageCom, float rate) {
    // Written as a negation so that NaN fails here too, without a draw.
    if (!(rate > 0)) return false;
    return rate >= 1 || damageCom.random.Rand() < rate;
}

bool SchoolTools::RandomIn30Sync(int nRateLst, int nIndex) {
    // The range check must come before the shift, which is undefined for a negative or too large
    // count.
    return nIndex >= 0 && nIndex < OutcomesPerMask && (nRateLst >> nIndex & 1);
}

// Index 35 is refused by the first mask and tests bit 5 of the second. Index 65 wraps to 5 and
// tests the first mask, while 5 - 30 is out of range for the second. A negative index stays
// negative under % and gives false.
bool SchoolTools::RandomIn60Sync(int nRateLst1, int nRateLst2, int nIndex) {
    const int index = nIndex % (2 * OutcomesPerMask);
    return RandomIn30Sync(nRateLst1, index) || RandomIn30Sync(nRateLst2, index - OutcomesPerMask);
}

bool SchoolTools::CheckActRes(emAtcResult res) { return res != emAtcResult::Unvalid && res != emAtcResult::Miss; }

bool SchoolTools::PutOnTerrain(Vec3& position, int layer, float offsetY) {
    constexpr float StartHeight = 1000;
    constexpr float Reach = 1050;

    // The point's old height plays no part: the ray runs from 1000 down to -50, and ground outside
    // that span counts as none.
    const Hit ground =
        Physics::Ray({position.x, StartHeight, position.z}, {0, -1, 0}, Reach, static_cast<std::uint32_t>(layer));
    if (!ground) return false;

    position = ground.point + Vec3::Up * offsetY;
    return true;
}

void SchoolTools::SetParticleScaler(SceneObject* obj, float scale, bool bUseScale) {
    Game::Utils::SetParticleScaler(obj, scale > 0 ? scale : 1, bUseScale);
}

int SchoolTools::IsIntArrContainsValue(std::span<const int> arr, int value) {
    // Of duplicates, the first counts. Index 0 is a hit, so callers must compare with -1 rather
    // than test for zero.
    const auto found = std::ranges::find(arr, value);
    return found == arr.end() ? -1 : static_cast<int>(found - arr.begin());
}

int SchoolTools::StrToInt(std::string_view text) { return NumberOrZero<int>(text); }

float SchoolTools::StrToFloat(std::string_view text) { return NumberOrZero<float>(text); }

std::uint8_t SchoolTools::StrToByte(std::string_view text) { return NumberOrZero<std::uint8_t>(text); }

std::int16_t SchoolTools::StrToShort(std::string_view text) { return NumberOrZero<std::int16_t>(text); }

std::int64_t SchoolTools::StrToLong(std::string_view text) {
    // Trimming comes before the test for emptiness, so a blank cell gives 0 as well.
    return NumberOrZero<std::int64_t>(Text::Replace(Text::TrimmedPart(text), "_", "-"));
}

std::vector<int> SchoolTools::String2IntList(std::string_view szInfo) { return NumberList<int>(szInfo); }

std::vector<float> SchoolTools::String2FloatList(std::string_view szInfo) { return NumberList<float>(szInfo); }

std::vector<std::string> SchoolTools::String2StringList(std::string_view szInfo) {
    std::string plain(szInfo);
    // Brackets go wherever they stand, which flattens nested lists: "[1,2],[3]" gives 1, 2 and 3.
    std::erase_if(plain, [](char c) { return c == '[' || c == ']'; });
    return Str2StrArr(plain, ',');
}

Color SchoolTools::StrToColor(std::string_view text) {
    if (text.empty()) return Color::Black;

    const auto pieces = Text::Pieces(text, ",");
    const auto part = [&](std::size_t index) {
        const float value = index < pieces.size() ? StrToFloat(pieces[index]) : 0;
        // The scale is chosen for each part by itself, and exactly 1 means full strength, not
        // 1/255.
        return value > 1 ? value / 255 : value;
    };
    return {part(0), part(1), part(2), part(3)};
}

int SchoolTools::Str2IntDef0(std::string_view text) { return Text::Try<int>(text).value_or(0); }

bool SchoolTools::Str2Bool(std::string_view text) { return Game::TypedCell::Convert("BOOL", text).As<bool>(); }

std::vector<std::string> SchoolTools::Str2StrArr(std::string_view text, char splitCh) {
    return text.empty() ? std::vector<std::string>() : Text::Split(text, {&splitCh, 1});
}

Vec3 SchoolTools::StrToVector3(std::string_view text) { return Game::TypedCell::Convert("VECTOR", text).As<Vec3>(); }

Vec2 SchoolTools::StrToVector2(std::string_view text) { return Game::TypedCell::Convert("VECTOR2", text).As<Vec2>(); }

std::vector<bool> SchoolTools::StrToRelation(std::string_view text) {
    return Game::TypedCell::Convert("RLT", text).As<std::vector<bool>>();
}

std::string SchoolTools::Vector3ToStr(Vec3 v) { return Text::Format("{0},{1},{2}", v.x, v.y, v.z); }

std::string SchoolTools::RemoveComments(std::string_view inStr) {
    std::vector<std::string> lines = Text::Split(Text::Replace(inStr, "\r", ""), "\n");
    // Without "//", find returns npos and the line stays whole. A line that is nothing but a
    // comment stays as an empty one, so line numbers hold.
    for (std::string& line : lines) line = line.substr(0, line.find("//"));
    return Text::Join(lines, "\n");
}
