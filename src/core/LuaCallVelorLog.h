#pragma once
#include "core/InDataFolder.h"
#include "engine/containers/OrderedMap.h"
#include "engine/reflect/Type.h"
#include <string>
#include <vector>

namespace Game {
// Counts the calls of scripts into the program, for short measurements: it keeps every call.
class LuaCallVelorLog {
  public:
    static bool isOpenLuaCallVelorCalculate;
    static int LuaCallVelorCalculateNum;
    static std::vector<std::string> ListLuaCallVelorMethod; // "Game.Timer.Add", in the order called
    static Engine::OrderedMap<std::string, int> DicLuaCallVelorMethod;

    // The scripts' call hook.
    static void CallStream(const Engine::Type& type, std::string_view method, std::span<const Engine::Value>);
    static void SetOpenLuaCallVelorCalculate(bool isOpen); // starts afresh
    static void ClearAll();

    static int GetLuaCallVelorCalculateNum() { return LuaCallVelorCalculateNum; }

    static void SaveCallLog(); // both files, into the data folder, which it then shows
    static void SaveList(const std::string& path);
    static void SaveDic(const std::string& path);
    static void SortDic(); // most calls first

    DESCRIBE_CLASS(LuaCallVelorLog, ()) {
        MEMBERS(LuaCallVelorLog, isOpenLuaCallVelorCalculate, LuaCallVelorCalculateNum, ListLuaCallVelorMethod,
                DicLuaCallVelorMethod, SetOpenLuaCallVelorCalculate, ClearAll, GetLuaCallVelorCalculateNum, SaveCallLog,
                SortDic)
        d.Member("SaveList", &InDataFolder<&LuaCallVelorLog::SaveList>::Run);
        d.Member("SaveDic", &InDataFolder<&LuaCallVelorLog::SaveDic>::Run);
    }
};

// The classes that may be prepared for replacement by scripts. Nothing does that now.
class LuaHotfixCfg {
  public:
    static std::vector<std::string> NotHotFix;
    static std::vector<std::string> ByProperty(); // full names

    static bool CanHotfix() { return false; }

    DESCRIBE_CLASS(LuaHotfixCfg, ()) {
        MEMBERS(LuaHotfixCfg, NotHotFix, CanHotfix)
        d.Property("by_property", &LuaHotfixCfg::ByProperty);
    }
};
} // namespace Game
