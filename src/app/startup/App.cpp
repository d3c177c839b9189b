#include "app/startup/App.h"
#include "app/devtools/TestTools.h"
#include "app/startup/EntryMgr.h"
#include "app/startup/patcher/Updater.h"
#include "core/Logger.h"
#include "engine/bundle/Resources.h"
#include "engine/device/Device.h"
#include "engine/device/Phone.h"
#include "engine/device/Reporting.h"
#include "engine/io/LogListener.h"
#include "engine/reflect/Register.h"
#include "engine/text/Json.h"
#include "game/account/Login.h"
#include "game/account/channel/Faultwatch.h"
#include "game/assets/SpriteAtlasMgr.h"
#include "game/config/settings/Localization.h"
#include "game/maps/Map.h"
#include "game/package/BuildSettings.h"
#include "game/package/PackageInfo.h"
#include "game/utils/CrashUtils.h"

REGISTER(Game::App, Game::App::NRVAFParams)

namespace Game {
namespace {
constexpr int CrashLogLines = 1000;

void StartReporting(LangType language) {
    Faultwatch::SetURL(language == LangType::zh_CN ? "internal_cn" : "internal_us");
    if (language == LangType::zh_CN) {
        Engine::AdTracking::SetTracksInBackground(true);
        Engine::AdTracking::Start(std::string(BuildSettings::AdTrackingKey),
                                  Login::CallNRVMethod("getUoSubChannelId", "", ""));
    } else if (language == LangType::zh_TC) {
        Faultwatch::StartInitFaultwatch(std::string(BuildSettings::CrashKeyTaiwan));
    } else if (language == LangType::ja_JP) {
        Faultwatch::StartInitFaultwatch(std::string(BuildSettings::CrashKeyJapan));
    }

    if (language != LangType::en_US) Faultwatch::SetLogging(CrashLogLines);
}
} // namespace

void App::Start() {
    if (isInited) {
        Map::current->EnterGame();
        return;
    }

    isInited = true;
    Updater::status = Updater::Status::Done;
    Updater::progress = 1;
    try {
        Login::NRVSdkInit();
    } catch (const Engine::MissingOnPhone& missing) { // as on the room server
        Logger::Warn("There is no channel SDK: {0}", missing.what());
    }

    Update::EntryMgr::Init();
    Update::EntryMgr::Ins->Goto(Update::ENodeType::Notice);
}

void App::OnPrepared() {
    Logger::Info("--> Resources prepared ...");
    Engine::Log::SetCrashHook([](const std::exception& error, const std::string&) { Logger::Exception(error); });
    Engine::Device::WhenMemoryIsLow().Add([] { Engine::Resources::UnloadUnused(); });

    StartReporting(PackageInfo::Instance->langType);
    if (PackageInfo::Instance->disablegm) TesselSDK::TesselSdkInit::DestorySDK();

    Logger::Info("SpriteAtlasMgr.Ins.InitAtlasRequested");
    SpriteAtlasMgr::Ins->InitAtlasRequested();
    CrashUtils::SetFaultwatchScene("init app");
}

void App::AppFlysEvent(Text eventname, const Fields& eventfields) {
    Logger::Info("AppFlysEvent Name : {0}", eventname);
    for (const auto& [key, value] : eventfields) Logger::Info("AppFlysEvent List : {0} - {1}", key, value);

    const LangType language = Localization::GetLang();
    if (language != LangType::zh_TC && language != LangType::ko_KR && language != LangType::en_US) return;

    const std::string json = Engine::Json::Write(NRVAFParams{eventname, eventfields});
    Logger::Info("call CallNRVMethod addTrackEvent params : {0}", json);
    Login::CallNRVMethod(GetNRVAppsFlyName(), json, "");
}

void App::AppFlysEventKR(Text eventname, Text field) {
    if (Localization::GetLang() == LangType::ko_KR)
        AppFlysEvent(eventname, {{eventname, field}});
    else
        AppFlysEventUS(eventname, field);
}

void App::AppFlysEventUS(Text eventname, Text field) {
    if (Localization::GetLang() == LangType::en_US) AppFlysEvent(eventname, {{eventname, field}});
}
} // namespace Game
