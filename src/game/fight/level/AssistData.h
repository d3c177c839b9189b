#pragma once
#include "engine/math/Vec.h"
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace Game {
class CardGroup;
class PlayerFightingData;

// The assist girl: lent by another player, she joins the squad hidden, is called in once by the support button, fights
// by herself for MaxTime seconds and leaves. Scripts fill the store before the level; it is emptied with the level.
class AssistData {
  public:
    using FightData = std::shared_ptr<PlayerFightingData>;

    static constexpr int MaxTime = 20; // seconds

    static inline std::shared_ptr<CardGroup> data; // null without an assist girl
    static inline FightData fightingData;
    static inline std::uint64_t RoleId = 0; // of the lender
    static inline std::string Name;         // of the lender
    static inline bool isAssist = false;    // she has been called in during this level
    static inline float UseTime = 0;        // seconds
    static inline bool CanAssist = true;    // only scripts use it

    // Adds further assist girls from "team.txt", whom the debug panel calls in.
    static inline bool OpenDebugAssist = false;
    static inline std::vector<std::shared_ptr<CardGroup>> DebugAssistList;
    static inline std::vector<FightData> DebugFighintDataList;

    static void SetData(std::shared_ptr<CardGroup> card, std::uint64_t roleId, std::string name, int headid);
    // Returns an empty card group for scripts to fill; FreeAll takes all of them back.
    static std::shared_ptr<CardGroup> AllocData();
    static void FreeAll();

    static bool HasData() { return data != nullptr; }

    static std::shared_ptr<CardGroup> GetData() { return data; }

    static std::uint64_t GetRoleId() { return RoleId; }

    static std::string GetName() { return Name; }

    static bool IsFriend() { return true; }

    static int GetAssistId() { return 0; }

    // Returns "G-D-P-L-level-break level" of her card, or "NULL".
    static std::string GetCardData();
    static int GetCardAtk();
    // Returns "skill casts-skill damage-shots-weapon damage", or "NULL".
    static std::string GetAssistDamageData();
    // Returns true from her call until she has retreated.
    static bool IsAssisting();
    static void SetPlayerFightingData(FightData girl);
    static void SetDebugPlayerFightingData(FightData girl);

    // Calls her in, unless that has happened in this level.
    static void Begin();
    static void Begin(const FightData& girl, bool isDebug);
    // Sends all assist girls away because the level ends.
    static void End();
    static void End(const FightData& girl, bool isGameEnd);
    static void OnDestroy();

    static void AddDebugAssistData();
    // Returns the first debug assist girl who has not been called in, or null.
    static FightData GetNextDebugFightingData();
    static void CallDebugAssist(Engine::Vec3 pos);

    DESCRIBE_CLASS(AssistData, ()) {
        d.Constant("MaxTime", MaxTime);
        MEMBERS(AssistData, data, fightingData, RoleId, Name, isAssist, UseTime, CanAssist, OpenDebugAssist,
                DebugAssistList, DebugFighintDataList, SetData, AllocData, FreeAll, HasData, GetData, GetRoleId,
                GetName, IsFriend, GetAssistId, GetCardData, GetCardAtk, GetAssistDamageData, IsAssisting)
        MEMBERS(AssistData, SetPlayerFightingData, SetDebugPlayerFightingData, OnDestroy, AddDebugAssistData,
                GetNextDebugFightingData, CallDebugAssist)
        d.Member("Begin", Engine::Overload<void()>(&AssistData::Begin));
        d.Member("Begin", Engine::Overload<void(const FightData&, bool)>(&AssistData::Begin));
        d.Member("End", Engine::Overload<void()>(&AssistData::End));
        d.Member("End", Engine::Overload<void(const FightData&, bool)>(&AssistData::End));
    }
};
} // namespace Game
