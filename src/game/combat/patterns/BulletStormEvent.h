#pragma once
#include "engine/reflect/Describe.h"
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class BulletStorm;

DEFINE_ENUM(BSEConditionType, int, None, Time)
DEFINE_ENUM(BSEConditionOperator, int, None, Greater, Equal, Less)
DEFINE_ENUM(BSEResultOperator, int, None, Add, Set, Mul)
DEFINE_ENUM(BSEResultType, int, None, MoveSpeed, MoveAcc, MoveAngle, MoveAngleSpeed, MoveAngleAcc, SelfRotaSpeed,
            SelfRotaAcc, StopSpawnNum, LineBulletSpeed, LineBulletAcc, CastSkill)

// Changes a running pattern at a certain age. Its text lists the fields in order, and the last two may be left out:
//
//     Time,Greater,2,MoveSpeed,Set,6          once, after 2 s, the pattern starts to travel at 6 m/s
//     Time,Less,3,MoveAngle,None,30,-1,0.5    for 3 s, it turns by 30 degrees every 0.5 s
struct BulletStormEvent {
    BSEConditionType ConType{};
    BSEConditionOperator ConOper{}; // Equal holds from that age on
    float ConValue = 0;             // the pattern's age in seconds
    BSEResultType ResType{};
    BSEResultOperator ResOper{};
    float ResValue = 0;
    int Count = 1;   // how often it may fire in one pattern; negative for no limit
    float Delay = 0; // least seconds between two firings

    // Reads events that are separated by "|". Those that cannot be read are left out.
    static std::vector<BulletStormEvent> CreatAllEvents(std::string_view szCfg);
    // Returns nothing for fewer than six items, or if a number cannot be read. An unknown name reads as None.
    static std::optional<BulletStormEvent> CreatFromStr(std::string_view szCfg);
    std::string ToString() const;

    bool Check(const BulletStorm& bs) const;
    void DoEvent(BulletStorm& bs) const;
};

// An event within one running pattern.
struct BulletStormEventRInfo {
    explicit BulletStormEventRInfo(const BulletStormEvent& event) : baseInfo(event), count(event.Count) {}

    // Fires the event if it is due.
    void OnFixedUpdate(BulletStorm& bs);

    BulletStormEvent baseInfo;
    int count;           // firings left
    double nextTime = 0; // on the pattern's clock; it does not fire before
};
