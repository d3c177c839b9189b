/*
 * Keeps the optional bundles in groups by update flag and works out what is still to be fetched.
 * Init fills the groups; after that CurrentFlag has to name one of them before Get and the calls
 * built on it make sense, while the totals go over all groups. A decision lives in two separate
 * places: SetSelectResult changes only the group in memory, StoreChoice only the player's
 * settings.
 */
#include "app/startup/voice/AvaliableUpdate.h"
#include "engine/containers/OrderedSet.h"
#include "engine/io/Log.h"
#include "engine/io/Settings.h"
#include "engine/text/Text.h"

namespace Game {
using namespace Engine;

constexpr int NoChoice = -1;

AvaliableUpdate::Names AvaliableUpdate::Info::GetNoDownloadPaths() const {
    // A Completed group has nothing left, whatever completedPaths holds.
    if (eState == ChooseState::Completed) return {};

    const OrderedSet<std::string> completed(completedPaths.begin(), completedPaths.end());
    Names rest = paths;
    std::erase_if(rest, [&](const std::string& name) { return completed.contains(name); });
    return rest;
}

void AvaliableUpdate::Info::AddCompletedPath(const std::string& name) {
    if (std::ranges::find(completedPaths, name) == completedPaths.end()) completedPaths.push_back(name);
}

void AvaliableUpdate::Clear() {
    // The choices in the settings stay; only the groups in memory go.
    dicInfo.Clear();
    CurrentFlag = NoFlag;
}

void AvaliableUpdate::Init(const OrderedMap<int, Names>& paramDicUpdateFlag,
                           const OrderedMap<int, std::int64_t>& paramDicUpdateSize) {
    // Groups from an earlier call whose flags are not in the argument stay, so call Clear first
    // for a fresh start.
    for (const auto& [flag, names] : paramDicUpdateFlag)
        dicInfo.Add(flag, {.paths = names, .updateSize = paramDicUpdateSize.Get(flag)});
}

AvaliableUpdate::Info& AvaliableUpdate::Get() {
    if (Info* group = dicInfo.Find(CurrentFlag)) return *group;

    Log::Warning("Error: AvaliableUpdate " + Text::Of(CurrentFlag));
    // Emptied at each miss, so that a state which SetSelectResult wrote into it doesn't show up in
    // a later call.
    detached = {};
    return detached;
}

void AvaliableUpdate::SetSelectResult(bool isDownload) {
    Get().eState = isDownload ? ChooseState::ToUpdate : ChooseState::IngoreUpdate;
}

std::int64_t AvaliableUpdate::GetTotalSize() const {
    std::int64_t total = 0;
    for (const auto& [flag, group] : dicInfo) total += group.updateSize;
    return total;
}

AvaliableUpdate::Names AvaliableUpdate::GetNoUpdateBundleNames() const {
    Names all;
    for (const auto& [flag, group] : dicInfo) std::ranges::move(group.GetNoDownloadPaths(), std::back_inserter(all));
    return all;
}

static std::string ChoiceKey(int flag) { return "BundleAvaliableUpdate" + Text::Of(flag); }

int AvaliableUpdate::GetStoredChoice(int flag) { return Settings::GetInt(ChoiceKey(flag), NoChoice); }

void AvaliableUpdate::StoreChoice(int flag, bool download) { Settings::SetInt(ChoiceKey(flag), download ? 1 : 0); }

bool AvaliableUpdate::IsIngoreUpdate(int flag) { return flag == VoiceFlag && GetStoredChoice(flag) != NoChoice; }
} // namespace Game
