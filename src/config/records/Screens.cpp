/*
 * Registers the screen, loading tip and image setting records of Screens.h.
 * UIBgAdaptationUIBgoffset is named without the Game namespace.
 */
#include "config/records/Screens.h"
#include "engine/reflect/Register.h"

REGISTER(UIBgAdaptationUIBgoffset, Game::HUD_HpHpColor, Game::ModifyUISafePosScreenAndSafePos, Game::LoadingTipsEvent,
         Game::LoadingTipsTypeWeight, Game::GSettingImageData, Game::GSettingPrefabData, Game::GSettingStringData)
