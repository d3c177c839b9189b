/*
 * Writes a fixed set of picture settings through GameSetting, either at once or only for a player
 * who is new on this device. Marks in Engine::Settings remember which choices have been made for
 * her, so later logins leave her settings alone.
 */
#include "app/sample/Quality.h"
#include "engine/io/Settings.h"
#include "engine/reflect/Register.h"
#include "game/config/settings/GameSetting.h"
#include "game/effects/GameQualityManager.h"

REGISTER(Sample::Quality)

namespace Sample {
using Game::GameSetting;
using Manager = Game::GameQualityManager;

void Quality::Choose() {
    GameSetting& settings = GameSetting::Instance();
    settings.SetGameQualitySetting(static_cast<int>(Manager::QualityLevel::Custom));
    settings.SetGameQualitySetting_Resolution(static_cast<int>(Manager::QualitySH::HD));
    settings.SetGameQualitySetting_FrameRate(static_cast<int>(Manager::QualitySH::HD));
    settings.SetGameQualitySetting_Effect(static_cast<int>(Manager::QualityEffect::HIGH));
    settings.SetGameQualitySetting_Reflection(false);
    settings.SetGameQualitySetting_Shadow(false);
    settings.SetGameQualitySetting_PostProcess(false);
}

// Returns true when it is called for the first time with this key and player.
static bool IsNew(std::string_view choice) {
    const std::string key = GameSetting::GetKey(choice);
    const bool isNew = !Engine::Settings::Has(key);
    if (isNew) Engine::Settings::SetInt(key, 1);
    return isNew;
}

// The login has stored the game's defaults.
void Quality::ChooseForNewPlayer() {
    GameSetting& settings = GameSetting::Instance();
    constexpr int Default = static_cast<int>(Manager::QualityLevel::Middle);
    // IsNew sets its mark as it answers, so it has to stand first: behind the other condition, &&
    // would skip it for a player with settings of her own. If she went back to the default later,
    // she would count as new and lose it.
    if (IsNew("QualityChosen") && settings.GameQualitySetting() == Default) Choose();
    if (IsNew("AimChosen") && !settings.OnOffFire()) settings.SetAutoAim(true);
}
} // namespace Sample
