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

void Quality::ChooseForNewPlayer() {
    const std::string key = GameSetting::GetKey("QualityChosen");
    if (Engine::Settings::Has(key)) return;

    Engine::Settings::SetInt(key, 1);
    // The login has stored the game's default.
    constexpr int Default = static_cast<int>(Manager::QualityLevel::Middle);
    if (GameSetting::Instance().GameQualitySetting() == Default) Choose();
}
} // namespace Sample
