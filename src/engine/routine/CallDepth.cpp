/*
 * Marks the running nest of calls as exceeded and logs the one error for it.
 */
#include "engine/routine/CallDepth.h"
#include "engine/io/Log.h"
#include "engine/text/Text.h"

namespace Engine {
void CallDepth::Report(std::string_view what) {
    // Set before logging, so that calls nested in the logging don't report again.
    exceeded = true;
    Log::Error(
        Text::Format("Endless recursion: {0} is nested more than {1} calls deep, and is dropped.", what, MaxDepth));
}
} // namespace Engine
