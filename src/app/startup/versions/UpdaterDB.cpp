/*
 * Stores the updater's flags under fixed keys, in one of two places that Initialize chooses. The
 * getters and setters of UpdaterDB go through a few helpers, which use the UpdaterSave object if
 * there is one and the player's settings otherwise. UpdaterSave keeps its values as text in a map,
 * reads them from its file when it is made and writes the whole map back on Save. When its file
 * lacks the takeover mark, it first copies older flags from the settings. Initialize has to run
 * before the flags are used, or they are looked up in the settings.
 */
#include "app/startup/versions/UpdaterDB.h"
#include "app/startup/patcher/UpdaterIntroduce.h"
#include "app/startup/versions/UpdaterSave.h"
#include "app/startup/versions/VersionControl.h"
#include "core/Logger.h"
#include "engine/io/File.h"
#include "engine/io/Log.h"
#include "engine/io/Settings.h"
#include "game/package/Dir.h"
#include "game/utils/Utils.h"

namespace Game {
using namespace Engine;

namespace {
namespace Key {
// These keys are what stands in players' files and settings, so a renamed one makes its flag read
// as unset. A key must not contain "#", which separates it from its value in the file.
constexpr const char* Unpacked = "unpacked";
constexpr const char* UnpackVersion = "unpack_version";
constexpr const char* PackVoice = "PackVoice";
constexpr const char* BuildVersion = "buildversion";
constexpr const char* CheckedCRC = "updater_check_crc_flag";
constexpr const char* CheckedProtected = "updater_check_crc_count";
constexpr const char* IgnoreUpdateFlag = "ignoreupdateflag";
constexpr const char* Permission = "update_check_permissionflag";
constexpr const char* CompletedBuild = "update_completed_bversion";
constexpr const char* TookOverSettings = "is_init_data";
} // namespace Key

std::unique_ptr<Update::UpdaterSave> updateSave; // null while the flags stand in the settings

// `otherwise` is what an unset flag reads as, so each getter decides what a new player starts
// with.
int GetInt(const std::string& key, int otherwise = 0) {
    return updateSave ? updateSave->GetInt(key, otherwise) : Settings::GetInt(key, otherwise);
}

std::string GetString(const std::string& key) {
    return updateSave ? updateSave->GetString(key, "") : Settings::GetText(key);
}

void Save() {
    if (updateSave)
        updateSave->Save();
    else
        Log::Guard("saving the updater's flags", Settings::Save);
}

// The value is changed in memory first and then the whole store is saved. Two setters in a row are
// two saves, so a run that ends between them keeps only the first.
void SetInt(const std::string& key, int value) {
    if (updateSave)
        updateSave->SetInt(key, value);
    else
        Settings::SetInt(key, value);
    Save();
}

void SetString(const std::string& key, const std::string& value) {
    if (updateSave)
        updateSave->SetString(key, value);
    else
        Settings::SetText(key, value);
    Save();
}
} // namespace

void UpdaterDB::Initialize() {
    // The constructor reads the file and may take over the settings, so this has to come after
    // whatever those two need, such as the data folder's path.
    updateSave = Update::UpdaterIntroduce::IsEnable() ? std::make_unique<Update::UpdaterSave>() : nullptr;
}

void UpdaterDB::ClearAll() {
    if (updateSave) updateSave->Clear();
    Settings::DeleteAll();
}

// The key is the pack's file name, "pack_7.pack" for 7. A pack without a note reads as 0, which
// IsPackDone takes as not done.
int UpdaterDB::GetPackValue(int index) { return GetInt(PackInfo::NameOf(index)); }

void UpdaterDB::SetPackValue(int index, int value) { SetInt(PackInfo::NameOf(index), value); }

std::string UpdaterDB::GetUnpacked() { return GetString(Key::Unpacked); }

void UpdaterDB::SetUnpacked(const std::string& value) { SetString(Key::Unpacked, value); }

int UpdaterDB::GetUnpackVersion() { return GetInt(Key::UnpackVersion); }

void UpdaterDB::SetUnpackVersion() { SetInt(Key::UnpackVersion, 1); }

// A player who hasn't chosen yet counts as wanting the voices.
int UpdaterDB::GetPackVoice() { return GetInt(Key::PackVoice, 1); }

void UpdaterDB::SetPackVoice(int value) { SetInt(Key::PackVoice, value); }

std::string UpdaterDB::GetBuildVersion() { return GetString(Key::BuildVersion); }

void UpdaterDB::SetBuildVersion(const std::string& value) { SetString(Key::BuildVersion, value); }

// Just the value 1 counts, so an unset flag means that no clean check is known.
bool UpdaterDB::IsCheckCRC() { return GetInt(Key::CheckedCRC) == 1; }

void UpdaterDB::SetCheckCRCOK(bool isOk) { SetInt(Key::CheckedCRC, isOk); }

bool UpdaterDB::HasCheckCRC() { return GetInt(Key::CheckedProtected) == 1; }

void UpdaterDB::SetHasCheckCRC() { SetInt(Key::CheckedProtected, 1); }

bool UpdaterDB::IsIgnoreUpdateFlag() { return GetInt(Key::IgnoreUpdateFlag) != 0; }

void UpdaterDB::SetIgnoreUpdateFlag(bool ignore) { SetInt(Key::IgnoreUpdateFlag, ignore); }

int UpdaterDB::GetCheckPermissionFlag() { return GetInt(Key::Permission); }

void UpdaterDB::SetCheckPermissionFlag(int flag) { SetInt(Key::Permission, flag); }

int UpdaterDB::GetCompletedBuildVersion() { return GetInt(Key::CompletedBuild); }

void UpdaterDB::SetCompletedBuildVersion(int build) { SetInt(Key::CompletedBuild, build); }

namespace Update {
UpdaterSave::UpdaterSave() : path(Dir::storage() + "updatersave.data") {
    // The file has to be read before the mark is looked up, or the settings would be copied over
    // newer values at each start.
    Load();
    if (GetValue(Key::TookOverSettings) != "true") TakeOverSettings();
}

void UpdaterSave::TakeOverSettings() {
    constexpr int MaxPacks = 200;
    // The mark lies in the same map as the copied flags, so one Save writes both. If the run ends
    // before that, the file has neither and the next start copies again.
    SetString(Key::TookOverSettings, "true");

    const auto copyNumber = [this](const std::string& key) {
        // An unset key is left out rather than copied as a number, so that the getter's default
        // still holds: a voice choice never made goes on reading as 1.
        if (Settings::Has(key)) SetInt(key, Settings::GetInt(key));
    };
    // Packs 0 to 199 are covered; a note for a higher number would stay behind in the settings.
    for (int pack = 0; pack < MaxPacks; ++pack) copyNumber(PackInfo::NameOf(pack));
    // The two check flags and the completed build are not copied, so they start out unset in the
    // file.
    for (const char* key : {Key::UnpackVersion, Key::PackVoice, Key::IgnoreUpdateFlag, Key::Permission})
        copyNumber(key);
    for (const char* key : {Key::Unpacked, Key::BuildVersion})
        if (Settings::Has(key)) SetString(key, Settings::GetText(key));
}

void UpdaterSave::Load() {
    const std::lock_guard guard(lock);
    if (!File::Exists(path)) return;

    // Lines are merged into the values already there, and the later of two lines with the same key
    // wins.
    for (const std::string& line : File::ReadLines(path)) {
        const std::vector<std::string> parts = Text::Split(line, "#");
        // "PackVoice#0" gives the value "0" for "PackVoice". A line such as "a#b#c" has three
        // parts and is skipped, so a value must not contain "#" either.
        if (parts.size() == 2) values[parts[0]] = parts[1];
    }
}

void UpdaterSave::Save() const {
    // The lock is held until the file is written, so that two saving threads can't overlap and an
    // older state can't replace a newer one.
    const std::lock_guard guard(lock);
    std::vector<std::string> lstSaveData;
    for (auto& [key, value] : values) lstSaveData.push_back(key + "#" + value);
    Utils::SaveFile(path, lstSaveData);
}

void UpdaterSave::Clear() {
    const std::lock_guard guard(lock);
    values.clear();
}

// Returns a copy, since a pointer into the map could become invalid once the lock is released. The
// mutex can't be taken twice by one thread, so methods that hold it must not call each other;
// GetString, GetInt and SetInt leave the locking to this method and SetString.
std::optional<std::string> UpdaterSave::GetValue(const std::string& key) const {
    const std::lock_guard guard(lock);
    const std::string* value = values.Find(key);
    return value ? std::optional(*value) : std::nullopt;
}

std::string UpdaterSave::GetString(const std::string& key, const std::string& defaultValue) const {
    return GetValue(key).value_or(defaultValue);
}

void UpdaterSave::SetString(const std::string& key, std::string value) {
    const std::lock_guard guard(lock);
    values[key] = std::move(value);
}

int UpdaterSave::GetInt(const std::string& key, int defaultValue) const {
    // A missing key and a text that isn't a number both end in the default, so a damaged value
    // acts like an unset one.
    return Text::Try<int>(GetString(key, "")).value_or(defaultValue);
}

void UpdaterSave::SetInt(const std::string& key, int value) { SetString(key, std::to_string(value)); }
} // namespace Update
} // namespace Game
