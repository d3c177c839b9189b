#include "game/config/records/Screens.h"
#include "engine/reflect/Register.h"
#include "game/config/tables/ContentNames.h"

REGISTER_AS(UIBgAdaptationUIBgoffset, "UIBgAdaptation.UIBgoffset")
REGISTER_AS(Game::HUD_HpHpColor, "Game.HUD_Hp.HpColor")
REGISTER_AS(Game::ModifyUISafePosScreenAndSafePos, "Game.ModifyUISafePos.ScreenAndSafePos")
REGISTER_AS(Game::LoadingTipsEvent, "Game.Loading.LoadingTipsEvent")
REGISTER_AS(Game::LoadingTipsTypeWeight, "Game.Loading.TipsTypeWeight")
REGISTER_AS(Game::GSettingImageData, "Game.GSetting.ImageData")
REGISTER_AS(Game::GSettingPrefabData, "Game.GSetting.PrefabData")
REGISTER_AS(Game::GSettingStringData, "Game.GSetting.StringData")
REGISTER_AS(Game::WwiseResLoadingLoadingTipsEvent, "Game.WwiseResLoading.LoadingTipsEvent")
REGISTER_AS(Game::WwiseResLoadingTipsTypeWeight, "Game.WwiseResLoading.TipsTypeWeight")

// What the tables name.
namespace {
using Game::ContentNames, Game::Names;

const ContentNames pictures("Setting/GSetting/GImages.txt", {{"Path", Names::Sprite}});
const ContentNames prefabs("Setting/GSetting/GPrefabs.txt", {{"Path", Names::Prefab}});
} // namespace
