#include "game/config/records/Cafe.h"
#include "engine/reflect/Register.h"
#include "game/online/bots/PointGraph.h"

REGISTER(Game::NCafePointPos, Game::NCafeItemTemplate, Game::NCafeItemTypeInfo, Game::NCafeLevel, Game::NCafeItemSuit,
         Game::NCafeHUDAction, Game::NCoffeeItemTemplate, Game::NCafeGuestTemplate, Game::NCafeHUDTemplate,
         Game::NCafePetTemplate, Game::NCafeRenderSetting, Game::NCafeScenePoint, Game::NCafeVisitAward,
         Game::NCafeVisitMission, Game::GirlBirthday, Game::PetFoodPos, Game::NCafePetTmpInfo, Game::NCafeCameraSetting,
         Game::NCafeThemeItem, Game::NCafeThemeTemplate)
REGISTER_AS(Game::NCafeSettingsControllerNCafeResPath, "Game.NCafeSettingsController.NCafeResPath")
REGISTER_AS(Game::NCafeGirlEventProb, "Game.NCafeSettingsController.NCafeGirlEventProb")
REGISTER_AS(Game::NCafeTrainGirl, "Game.NCafeSettingsController.NCafeTrainGirl")

namespace Game {
PointPosData NCafePointPos::Decode(const std::vector<float>& data) {
    if (data.size() < 4) return {};
    return {{data[0], data[1], data[2]}, Engine::Rotation::FromAngles(0, data[3], 0)};
}
} // namespace Game
