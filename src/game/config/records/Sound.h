/*
 * Declares the rows of the sound tables and of the rhythm game: notes, events, combos and actions.
 * The DESCRIBE lines expose the fields to reflection, and defaults apply to whatever is not filled
 * in. A note can also copy itself and describe its chart's columns.
 */
#pragma once
#include "engine/math/Vec.h"
#include "engine/reflect/Describe.h"
#include <memory>
#include <string>
#include <vector>

namespace Game {
// Declaring it is enough for the return type of GetTypeInfo; a caller needs the full definition.
struct TypeInfo;

struct AudioInfo {
    std::string key, path;
    // Volume starts at 1, not 0, so a row that does not set it is not silent.
    float volume = 1, spread = 0;
    bool loop = false;
    float fadeIn = 0.5f, fadeOut = 0.5f, minDistance = 1, maxDistance = 500;
    int girl = 0;
    DESCRIBE(AudioInfo, (), key, path, volume, spread, loop, fadeIn, fadeOut, minDistance, maxDistance, girl)
};

// Audio/DateVoiceCfg.txt
struct AudioMgrDateCfg {
    int type = 0;
    std::string GirlId, date;
    int ReadYear = 0;
    DESCRIBE(AudioMgrDateCfg, (), type, GirlId, date, ReadYear)
};

// Audio/ch2jp.txt
struct ch2jp {
    std::string chinese, japanese;
    DESCRIBE(ch2jp, (), chinese, japanese)
};

// A note of the rhythm game.
struct GMusicLoaderMusic {
    float Time = 0;     // seconds
    int Type = 0;       // lane: 1 yellow, 2 red; no lane plays 0
    float Duration = 0; // seconds for which it is held

    // The copy is a separate object, so changing it leaves the original note as it was.
    std::shared_ptr<GMusicLoaderMusic> Clone() const { return std::make_shared<GMusicLoaderMusic>(*this); }

    static std::vector<TypeInfo> GetTypeInfo(); // of a chart's columns

    // Clone is listed beside the fields, which makes it known to reflection; GetTypeInfo is not
    // listed.
    DESCRIBE(GMusicLoaderMusic, (), Time, Type, Duration, Clone)
};

struct GMusicLoaderEvent {
    int MusicId = 0, EventId = 0;
    // A list, so one row can carry several times for the same event.
    std::vector<float> Time;
    int Type = 0;
    std::string Controller, Name;
    int GirlId = 0;
    DESCRIBE(GMusicLoaderEvent, (), MusicId, EventId, Time, Type, Controller, Name, GirlId)
};

struct GMusicLoaderCombo {
    int Id = 0, Score = 0;
    DESCRIBE(GMusicLoaderCombo, (), Id, Score)
};

struct GMusicLoaderAction {
    int Id = 0;
    std::string Animation, Obj;
    Engine::Vec3 Pos;
    std::string Socket;
    DESCRIBE(GMusicLoaderAction, (), Id, Animation, Obj, Pos, Socket)
};
} // namespace Game
