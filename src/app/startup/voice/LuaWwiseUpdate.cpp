/*
 * Passes the calls of scripts on to the voice downloader and answers for it where there is none.
 * Each call fetches the downloader anew through Downloader(), so nothing here holds on to it
 * between calls. Questions about one pack go through PackOf, which puts an empty pack in place of
 * an unknown one; most other calls test the downloader for null and fall back to a plain answer or
 * do nothing. Byte counts pass through BatchUpdate::ForScripts, which fits 64-bit sums into an
 * int.
 */
#include "app/startup/voice/LuaWwiseUpdate.h"
#include "core/Logger.h"
#include "engine/device/Device.h"
#include "engine/reflect/Register.h"
#include "game/online/FightConfig.h"

namespace Game {
using namespace Engine;
REGISTER(LuaWwiseUpdate)

// Returns null on the room server.
static Ref<BatchUpdate> Downloader() { return Online::FightConfig::IsServerStart() ? nullptr : BatchUpdate::Get(); }

// Returns the pack, or an empty one.
static const BatchUpdate::Info& PackOf(int id) {
    // Static, because a reference to it is returned. The reference to a known pack stays good
    // while the downloader's own table holds that pack.
    static const BatchUpdate::Info unknown;
    const auto info = LuaWwiseUpdate::GetInfo(id);
    return info ? *info : unknown;
}

std::shared_ptr<BatchUpdate::Info> LuaWwiseUpdate::GetInfo(int id) {
    const auto downloader = Downloader();
    return downloader ? downloader->config.dicInfo.Get(id) : nullptr;
}

int LuaWwiseUpdate::GetTotalBytes(int id) { return BatchUpdate::ForScripts(PackOf(id).totalBytes); }

int LuaWwiseUpdate::GetDownloadedBytes(int id) { return BatchUpdate::ForScripts(PackOf(id).DownloadedBytes()); }

bool LuaWwiseUpdate::IsDownloading(int id) { return PackOf(id).isDownloading; }

// Compares the full 64-bit counts, since two large packs of different size can look equal after
// ForScripts. An unknown pack has 0 of 0 bytes and so is complete.
bool LuaWwiseUpdate::IsCompleted(int id) { return PackOf(id).totalBytes == PackOf(id).DownloadedBytes(); }

bool LuaWwiseUpdate::IsPause(int id) { return Downloader() && Downloader()->IsPause(id); }

bool LuaWwiseUpdate::IsNewAsset(int id) { return PackOf(id).isNewAsset; }

std::string LuaWwiseUpdate::GetAuditionEvent(int id) { return PackOf(id).audition; }

// Without a downloader there is nothing left to fetch, so HaveDownloadable says false.
bool LuaWwiseUpdate::IsCompletedAll() { return !Downloader() || Downloader()->IsCompletedAll(); }

bool LuaWwiseUpdate::HaveDownloadable() { return !IsCompletedAll(); }

bool LuaWwiseUpdate::HaveNewAsset() { return Downloader() && Downloader()->HaveNewAsset(); }

void LuaWwiseUpdate::SetProgressCallback(bool add, const BatchUpdate::ProgressCall& call) {
    const auto downloader = Downloader();
    // Scripts may pass nil for the function, which is ignored.
    if (!downloader || !call) return;

    if (add)
        downloader->AddCallbackProgress(call);
    else
        downloader->RemoveCallbackProgress(call);
}

void LuaWwiseUpdate::AddToDownloadlist(int id) {
    Logger::Info("AddToDownloadlist girlid={0}", id);
    if (const auto downloader = Downloader()) downloader->AddToDownloadlist(id);
}

void LuaWwiseUpdate::RemoveFromDownloadlist(int id) {
    Logger::Info("RemoveFromDownloadlist girlid={0}", id);
    if (const auto downloader = Downloader()) downloader->RemoveFromDownloadlist(id);
}

void LuaWwiseUpdate::SetPauseDownload(bool pause) {
    Logger::Info("SetPauseDownload {0}", pause);
    if (const auto downloader = Downloader()) downloader->SetPauseDownload(pause);
}

void LuaWwiseUpdate::CancelDownload() {
    Logger::Info("CancelDownload ");
    if (const auto downloader = Downloader()) downloader->CancelDownload();
}

bool LuaWwiseUpdate::IsDownloading() { return Downloader() && Downloader()->IsDownloading(); }

bool LuaWwiseUpdate::IsUnpacking() { return Downloader() && Downloader()->IsUnpacking(); }

int LuaWwiseUpdate::GetDownloadingTotalSize() {
    return Downloader() ? BatchUpdate::ForScripts(Downloader()->GetDownloadingTotalSize()) : 0;
}

int LuaWwiseUpdate::GetDownloadCompletedSize() {
    return Downloader() ? BatchUpdate::ForScripts(Downloader()->GetDownloadCompletedSize()) : 0;
}

void LuaWwiseUpdate::CheckAndOpenUI() {
    if (const auto downloader = Downloader()) downloader->CheckAndOpenUI();
}

bool LuaWwiseUpdate::Is3G4G() { return Device::Facts().network == NetworkKind::Carrier; }

// Goes to BatchUpdate without Downloader(), so it works on the room server too.
void LuaWwiseUpdate::SetIgnoreUpdateFlag(bool flag, const BatchUpdate::ResultCall& done) {
    BatchUpdate::SetIgnoreUpdateFlag(flag, done);
}
} // namespace Game
