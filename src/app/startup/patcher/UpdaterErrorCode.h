#pragma once
#include "engine/reflect/Describe.h"

namespace Game {
// What the updaters' dialog tells or asks.
DEFINE_ENUM(UpdaterErrorCode, int, None, NetworkNotAvailable, NetworkNotStable, NetworkWiff, DownloadFailed,
            ApkurlError, GotoDownloadApk, UnpackError, AvaliableUpdatePackage, RestartUpdateCompleted, OutdatedServer,
            CantWrite)
} // namespace Game
