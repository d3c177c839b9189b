#pragma once
#include "engine/reflect/Describe.h"

namespace Game {
DEFINE_ENUM(Live2DAudioType, int, None, Event, Loop)

// A voice that a girl speaks, or will speak.
struct Live2DAudioInfo {
    int stateId = 0; // an emPlayerAudioState
    Live2DAudioType audioType = Live2DAudioType::None;
    std::uint64_t id = 0; // the playing id; 0 for no voice

    void Clear() { *this = {}; }

    DESCRIBE(Live2DAudioInfo, (), stateId, audioType, id, Clear)
};
} // namespace Game
