/*
 * Registers the hardware, address, notification and asset check records of System.h for
 * reflection.
 */
#include "config/records/System.h"
#include "engine/reflect/Register.h"

REGISTER(Game::HardwareData, Game::LocalUrlData, Game::AdjustConfigInfo,
         Game::PhoneNotificaitonActivityNotificationSetting, Game::ResAssetsInforTb, Game::AssetBundleCheckConfig,
         Game::NewGMTable)
