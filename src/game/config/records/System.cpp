/*
 * Registers the records of System.h under dotted names given as text, so renaming a struct in C++
 * leaves its registered name as it is.
 */
#include "game/config/records/System.h"
#include "engine/reflect/Register.h"

REGISTER_AS(Game::HardwareData, "Game.Hardware.Data")
REGISTER_AS(Game::LocalUrlData, "Game.LocalUrl.Data")
REGISTER_AS(Game::AdjustConfigInfo, "Game.AdjustConfig.Info")
REGISTER_AS(Game::PhoneNotificaitonActivityNotificationSetting, "Game.PhoneNotificaiton.ActivityNotificationSetting")
REGISTER_AS(Game::ResAssetsInforTb, "Game.ResAssets.InforTb")
REGISTER_AS(Game::AssetBundleCheckConfig, "Game.AssetBundleCheck.Config")
