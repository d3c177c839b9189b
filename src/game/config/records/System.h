/*
 * Declares plain rows for device, address, notification and asset settings, each exposed to
 * reflection by its DESCRIBE line. The structs hold data only and do not refer to each other.
 */
#pragma once
#include "engine/reflect/Describe.h"
#include <string>

namespace Game {
// Guide/Hardware.txt by Name
struct HardwareData {
    int Momory = 0;
    std::string Phone;
    DESCRIBE(HardwareData, (), Momory, Phone)
};

// localurl.txt by Key
struct LocalUrlData {
    std::string Key, Value;
    DESCRIBE(LocalUrlData, (), Key, Value)
};

struct AdjustConfigInfo {
    std::string EventName, EventTokenIOS, EventTokenGoogle, Param;
    DESCRIBE(AdjustConfigInfo, (), EventName, EventTokenIOS, EventTokenGoogle, Param)
};

struct PhoneNotificaitonActivityNotificationSetting {
    std::string ID, BeginDate;
    // Unset hours and minutes are -1, because 0 is a valid time: midnight, or the full hour.
    int Duration = 0, DoHour = -1, DoMinutes = -1;
    std::string Title, Contents;
    int IsWork = 0;
    DESCRIBE(PhoneNotificaitonActivityNotificationSetting, (), ID, BeginDate, Duration, DoHour, DoMinutes, Title,
             Contents, IsWork)
};

// Assets/Runtime/infos.txt by Path
struct ResAssetsInforTb {
    std::string Path, LastTime;
    DESCRIBE(ResAssetsInforTb, (), Path, LastTime)
};

struct AssetBundleCheckConfig {
    std::string Name, Path, Type;
    int Param = 0;
    // IsUpdate is a text despite its name, while IsOffset is a real flag; a test for truth does
    // not work on both.
    std::string ParamString, IsUpdate;
    bool IsOffset = false;
    DESCRIBE(AssetBundleCheckConfig, (), Name, Path, Type, Param, ParamString, IsUpdate, IsOffset)
};
} // namespace Game
