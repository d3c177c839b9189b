#include "game/config/records/Cafe.h"
#include "engine/reflect/Register.h"

REGISTER(Game::NCafePointPos, Game::NCafeItemTemplate, Game::NCafeItemTypeInfo, Game::NCafeLevel, Game::NCafeItemSuit,
         Game::NCafeHUDAction, Game::NCoffeeItemTemplate, Game::NCafeGuestTemplate, Game::NCafeHUDTemplate,
         Game::NCafePetTemplate, Game::NCafeRenderSetting, Game::NCafeScenePoint, Game::NCafeVisitAward,
         Game::NCafeVisitMission, Game::GirlBirthday, Game::PetFoodPos, Game::NCafePetTmpInfo, Game::NCafeCameraSetting)
REGISTER_AS(Game::NCafeSettingsControllerNCafeResPath, "Game.NCafeSettingsController.NCafeResPath")
