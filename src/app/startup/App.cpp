/*
 * Begins the program's entry flow and installs the hooks and reporters that need loaded assets.
 * Start runs for each scene's map and uses isInited to tell the first call from later ones.
 * OnPrepared reads PackageInfo to choose the reporting for the language and to decide whether the
 * Tessel tools run.
 */
#include "app/startup/App.h"
#include "app/devtools/automation/TesselRuner.h"
#include "app/devtools/gm/GM.h"
#include "app/startup/EntryMgr.h"
#include "app/startup/patcher/Updater.h"
#include "core/Logger.h"
#include "engine/bundle/Resources.h"
#include "engine/device/Device.h"
#include "engine/device/Phone.h"
#include "engine/device/Reporting.h"
#include "engine/io/LogListener.h"
#include "engine/reflect/Register.h"
#include "game/account/Login.h"
#include "game/account/channel/Faultwatch.h"
#include "game/assets/SpriteAtlasMgr.h"
#include "game/maps/Map.h"
#include "game/package/BuildSettings.h"
#include "game/package/PackageInfo.h"
#include "game/utils/CrashUtils.h"

REGISTER(Game::App)

namespace Game {
namespace {
constexpr int CrashLogLines = 1000;

void StartReporting(LangType language) {
    // The address is chosen before any reporter starts. Every language but zh_CN uses
    // "internal_us".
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

    // English gets neither a reporter nor the log setting here.
    if (language != LangType::en_US) Faultwatch::SetLogging(CrashLogLines);
}
} // namespace

void App::Start() {
    // A later map goes straight into the game; the entry flow isn't started again.
    if (isInited) {
        Map::current->EnterGame();
        return;
    }

    isInited = true;
    // The updater starts out as finished, with full progress, until something sets it otherwise.
    Updater::status = Updater::Status::Done;
    Updater::progress = 1;
    try {
        Login::NRVSdkInit();
    } catch (const Engine::MissingOnPhone& missing) { // as on the room server
        // A missing SDK is only a warning, so the entry flow below still starts.
        Logger::Warn("There is no channel SDK: {0}", missing.what());
    }

    // Init comes first, because the next line dereferences Ins.
    Update::EntryMgr::Init();
    Update::EntryMgr::Ins->Goto(Update::ENodeType::Notice);
}

void App::OnPrepared() {
    Logger::Info("--> Resources prepared ...");
    Engine::Log::SetCrashHook([](const std::exception& error, const std::string&) { Logger::Exception(error); });
    // Frees unused resources when the device reports low memory.
    Engine::Device::WhenMemoryIsLow().Add([] { Engine::Resources::UnloadUnused(); });

    GM::Initialize();
    StartReporting(PackageInfo::Instance->langType);
    // Packages with the tools disabled tear the SDK down instead of preparing it.
    if (PackageInfo::Instance->disablegm)
        TesselSDK::TesselSdkInit::DestorySDK();
    else
        TesselSDK::TesselSdkInit::OnPrepared();

    Logger::Info("SpriteAtlasMgr.Ins.InitAtlasRequested");
    SpriteAtlasMgr::Ins->InitAtlasRequested();
    CrashUtils::SetFaultwatchScene("init app");
}

} // namespace Game
