#pragma once
#include "engine/math/Vec.h"
#include "engine/reflect/Describe.h"
#include <string>
#include <vector>

namespace Game {
struct AudioInfo {
    std::string key, path;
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

struct GMusicLoaderMusic {
    float Time = 0;
    int Type = 0;
    float Duration = 0;
    DESCRIBE(GMusicLoaderMusic, (), Time, Type, Duration)
};

struct GMusicLoaderEvent {
    int MusicId = 0, EventId = 0;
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

struct GMusicLoaderConfig {
    int Id = 0;
    std::string Nul, File;
    std::vector<std::vector<int>> Players;
    int ZareID = 0;
    bool IsFree = false;
    DESCRIBE(GMusicLoaderConfig, (), Id, Nul, File, Players, ZareID, IsFree)
};

struct GMusicLoaderAction {
    int Id = 0;
    std::string Animation, Obj;
    Engine::Vec3 Pos;
    std::string Socket;
    DESCRIBE(GMusicLoaderAction, (), Id, Animation, Obj, Pos, Socket)
};
} // namespace Game
