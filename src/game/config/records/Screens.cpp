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
using Engine::TypeOf;
using Game::ContentNames, Game::ContentTable, Game::Names;

const ContentNames pictures("Setting/GSetting/GImages.txt", {{"Path", Names::Sprite}});
const ContentTable backgrounds("UIBgOffset.txt", &TypeOf<UIBgAdaptationUIBgoffset>, "", /*headerRows=*/1);
const ContentNames movedBackgrounds("Setting/UIBgOffset.txt", {{"BgPath", Names::Sprite}});
const ContentTable phones("UISafeArea.txt", &TypeOf<Game::ModifyUISafePosScreenAndSafePos>, "deviceModel");
const ContentTable lifeBars("Skill/BossHpColor.txt", &TypeOf<Game::HUD_HpHpColor>, "layer");
const ContentNames lifeBarColours("Setting/Skill/BossHpColor.txt",
                                  {{"colorPath", Names::Sprite}, {"borderPath", Names::Sprite}});
const ContentTable tips("Load/LoadingTipsEvent.txt", &TypeOf<Game::LoadingTipsEvent>, "Key");
const ContentNames tipTexts("Setting/Load/LoadingTipsEvent.txt",
                            {{"Key", Names::Text("ui_loadingtips.{0}")},
                             {"TypeId", Names::Row("Load/TipsTypeWeight.txt", "Type")},
                             {"SceneId", Names::Map}});
const ContentTable tipTypes("Load/TipsTypeWeight.txt", &TypeOf<Game::LoadingTipsTypeWeight>, "Type");
const ContentNames loadingPictures("Setting/Load/loadingtips.txt", {{"value", Names::Sprite}});
const ContentNames prefabs("Setting/GSetting/GPrefabs.txt", {{"Path", Names::Prefab}});
} // namespace
