/*
 * Translates between the ids and names of magic attributes. Both directions search one constant
 * table from the front, so a new attribute needs just one new row there.
 */
#include "combat/MagicDefine.h"
#include <algorithm>
#include <utility>

namespace Game {
namespace {
// Ids and names must each stay unique, since a search stops at the first match and would hide a
// later row. The rows ascend by id for the reader; the linear search does not depend on it. The
// names view string literals, so they stay valid for the whole run.
constexpr std::pair<int, std::string_view> magics[] = {
    {11, "AddOneRestraint"},
    {12, "AntiOneRestraint"},
    {19, "AddDamage_r"},
    {40, "AddHPMaxVal"},
    {41, "AddHPMaxVal_r"},
    {42, "AddHPMaxVal_ult"},
    {43, "AddMoveSpeedRate"},
    {51, "AddMaxAmmo"},
    {122, "ChangeWeaponSkill"},
    {163, "AutoSkill"},
    {179, "Enchant"},
    {180, "SpecialEnchant"},
    {202, "SpiritLink"},
    {216, "DetonateBullet"},
    {253, "UserSkillEffect"},
    {260, "Statetime"},
    {314, "BulletScatter"},
    {316, "SubSkillList"},
    {322, "PieringBullet"},
    {323, "PieringBulletAddCrit"},
    {324, "BlackBullet"},
    {325, "GrowBullet"},
    {356, "SetEnergyShieldHP"},
    {358, "ExplodeBlackBullet"},
    {362, "CustomMoveSpeed"},
    {376, "BulletReflect"},
    {377, "BulletCustomSpeedRate"},
    {384, "DefendBullet"},
    {388, "BulletThroughWall"},
    {390, "CheckBulletDestroySkill"},
    {394, "RoundBullet"},
    {397, "Weapon"},
};
} // namespace

// The instance is built on the first call, and the language makes that safe when several threads
// arrive at once.
const MagicDefine& MagicDefine::Instance() {
    static const MagicDefine instance;
    return instance;
}

// The match is exact and case matters: "Enchant" gives 179, while "enchant" reaches the end of the
// table and gives -1.
int MagicDefine::GetIdFormString(std::string_view name) const {
    const auto found = std::ranges::find(magics, name, &std::pair<int, std::string_view>::second);
    return found == std::end(magics) ? -1 : found->first;
}

// The id 180 gives "SpecialEnchant", while 181 has no row and gives an empty view. The -1 from a
// failed name lookup also ends up empty.
std::string_view MagicDefine::GetStringFromId(int id) const {
    const auto found = std::ranges::find(magics, id, &std::pair<int, std::string_view>::first);
    return found == std::end(magics) ? "" : found->second;
}
} // namespace Game
