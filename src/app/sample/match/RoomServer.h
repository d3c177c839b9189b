#pragma once
#include "app/sample/Options.h"

namespace Sample {
// Runs the process as the server of one room, in real time, until its match is over or it is told to end. The log goes
// to standard output. Returns true if the match came to its end; otherwise the log's last error says why not.
bool RunRoomServer(const Options& options);
} // namespace Sample
