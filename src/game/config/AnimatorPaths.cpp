/*
 * Builds the paths of the animator controllers for a girl's body, hair and cloak. The body's path
 * needs only the animation's name, while hair and cloak also depend on the girl and on the model
 * that a script reports for her.
 */
#include "core/Lua.h"
#include "engine/text/Text.h"
#include "game/account/Player.h"
#include "game/config/FeatureManage.h"
#include "game/config/records/Features.h"

namespace Game {
using Engine::Text::Format;

// `model` is the outfit's, by whose number the folder is called, or 0. Empty when the model isn't one of an outfit.
static std::string OutfitAnim(std::string_view part, std::string_view name, int girlId, int model) {
    // Cuts the name at its first dot, so "Idle.controller" for the hair of girl 1 ends in
    // "Girl01_Hair/Idle_H.controller".
    const std::string_view stem = name.substr(0, name.find('.'));
    if (model <= 0)
        return Format("Character/Player/AnimatorController/Player_{0}/Girl{1:D2}_{0}/{2}_H.controller", part, girlId,
                      stem);
    const auto info = FeatureManage::GetModelInfoById(model);
    const std::string path = info ? Engine::Text::Replace(info->ModelPath, "/", "") : "";
    const auto dress = path.find("dress");
    // Something must stand before "dress", so a path that begins with it gives no animator either.
    if (dress == path.npos || dress == 0) return "";
    // Skips the five letters of "dress": "Girl01/dress02" gives 2 and the folder
    // "Girl01_Hair_dress02".
    const auto number = Engine::Text::Try<int>(std::string_view(path).substr(dress + 5));
    if (!number) return "";
    return Format("Character/Player/AnimatorController/Player_{0}/Girl{1:D2}_{0}_dress{3:D2}/{2}_H.controller", part,
                  girlId, stem, *number);
}

std::string AnimatorConfig::BodyAnim(std::string_view name) {
    return Format("Character/Player/AnimatorController/Player_Body/{0}", name);
}

std::string AnimatorConfig::HairAnim(std::string_view name, int girlId, std::optional<int> modelId) {
    if (IsCancelHairAnim) return "";
    std::vector<Engine::Value> arguments{girlId};
    if (modelId) arguments.push_back(*modelId);
    // Without a player no script is asked, and 0 selects the folder without a dress number.
    return OutfitAnim("Hair", name, girlId, Player::me ? Lua::Call<int>("GirlCommon.GirlHairModelId", arguments) : 0);
}

std::string AnimatorConfig::CloakAnim(std::string_view name, int girlId) {
    return OutfitAnim("Cloak", name, girlId, Player::me ? Lua::Call<int>("GirlCommon.GirlCloakModelId", girlId) : 0);
}
} // namespace Game
