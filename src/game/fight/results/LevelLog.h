#pragma once
#include "engine/reflect/Describe.h"
#include "engine/routine/Callback.h"
#include "game/online/team/KillData.h"
#include <algorithm>
#include <array>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace Online {
class RoomPlayer;
}

namespace Game {
class CardGroup;
class CharacterCard;
class DamageCompent;
class PlayerList;
class RuneItem;
enum class emGameEndType : int;

// A room player's Index, which counts from 1. Positions in lists, which count from 0, are ints.
using PlayerNumber = std::uint8_t;

// What each player has done in the running level, and with which girls. Combat feeds it, and scripts and the room
// server read it at the end. A feed for a player without a record does nothing.
class LevelLog {
  public:
    // One girl's loadout and counters. A GDPL text is "genre-detail-particular-level".
    struct GirlInfo {
        template <class T, std::size_t n>
        using Array = std::array<T, n>;
        static constexpr const char* Missing = "NULL";

        std::shared_ptr<CardGroup> group;
        int RoleBlank = 0; // her slot + 1, from the end of the level
        int RoleTime = 0;  // seconds on the field
        int TotalDamage = 0;
        int TotalHurt = 0;
        int TotalHeal = 0;
        int TotalAuShield = 0; // recovered by itself
        int TotalSkShield = 0; // recovered by skills

        std::string MainCardGdpl = Missing;
        int MainCardLevel = 0;
        int MainCardBreakLevel = 0;
        int RefitStage = 0;

        std::string WeaponCardGdpl = Missing;
        int WeaponCardLevel = 0;
        int WeaponCardBreakLevel = 0;
        std::string PartsAffixSkill = Missing;
        std::string PartsDimention = Missing;
        std::string PartsSpAssix = Missing;

        // The deputies, each by name and again in lists.
        std::string SupportCardGdpl_1 = Missing;
        std::string SupportCardGdpl_2 = Missing;
        std::string SupportCardGdpl_3 = Missing;
        int SupportCardLevel_1 = 0;
        int SupportCardLevel_2 = 0;
        int SupportCardLevel_3 = 0;
        std::vector<std::shared_ptr<CharacterCard>> SCardLst;
        Array<std::string, 3> SupportCardGdplArr{Missing, Missing, Missing};
        Array<int, 3> SupportCardLevelArr{};
        Array<int, 3> SupportCardBreakLevelArr{};
        Array<int, 3> SupportCardRefitStage{};

        std::vector<std::shared_ptr<RuneItem>> RuneItemLst;
        Array<std::string, 4> RuneItemGdplArr{Missing, Missing, Missing, Missing};
        Array<int, 4> RuneItemBreakArr{};
        Array<int, 4> RuneItemLevelArr{};
        Array<std::string, 4> RuneItemSkillTypeArr{Missing, Missing, Missing, Missing};

        int SwitchTimes = 0;
        int IsDead = 0;

        // Her skills, with how often she has cast them.
        int SkillId_1 = 0;
        int SkillCast_1 = 0;
        int SkillId_2 = 0;
        int SkillCast_2 = 0;
        int displacementSkillID = 20068;
        int displacementSkillCast = 0;
        int PassiveSkill = 0;
        int UltimateSkillId_1 = 0;
        int UltimateSkillCast_1 = 0;
        int UltimateSkillId_2 = 0;
        int UltimateSkillCast_2 = 0;
        int UltimateSkillId_3 = 0;
        int UltimateSkillCast_3 = 0;
        int UltimateSkillId_4 = 0;
        int UltimateSkillCast_4 = 0;
        Array<int, 4> SkillBreakInfo{}; // levels of the tactical, both passive and the resistance skill
        float MaxAttackSpeed = 0;

        void CheckSpeed(float val) { MaxAttackSpeed = std::max(MaxAttackSpeed, val); }

        DESCRIBE_CLASS(GirlInfo, ()) {
            MEMBERS(GirlInfo, group, RoleBlank, RoleTime, TotalDamage, TotalHurt, TotalHeal, TotalAuShield,
                    TotalSkShield, MainCardGdpl, MainCardLevel, MainCardBreakLevel, RefitStage, WeaponCardGdpl,
                    WeaponCardLevel, WeaponCardBreakLevel, PartsAffixSkill, PartsDimention, PartsSpAssix)
            MEMBERS(GirlInfo, SupportCardGdpl_1, SupportCardLevel_1, SupportCardGdpl_2, SupportCardLevel_2,
                    SupportCardGdpl_3, SupportCardLevel_3, SCardLst, SupportCardGdplArr, SupportCardLevelArr,
                    SupportCardBreakLevelArr, SupportCardRefitStage, RuneItemLst, RuneItemGdplArr, RuneItemBreakArr,
                    RuneItemLevelArr, RuneItemSkillTypeArr)
            MEMBERS(GirlInfo, SwitchTimes, IsDead, SkillId_1, SkillCast_1, SkillId_2, SkillCast_2, displacementSkillID,
                    displacementSkillCast, PassiveSkill, UltimateSkillId_1, UltimateSkillCast_1, UltimateSkillId_2,
                    UltimateSkillCast_2, UltimateSkillId_3, UltimateSkillCast_3, UltimateSkillId_4, UltimateSkillCast_4,
                    SkillBreakInfo, MaxAttackSpeed, CheckSpeed)
        }
    };

    static inline std::shared_ptr<LevelLog> Ins; // null outside a level
    static std::shared_ptr<PlayerList> players;  // null after Destroy
    static inline float timeBeginLoading = 0;

    // ---- Life

    // Makes the log with a record for each player of the room, unless there is one.
    static void Init();
    // Fills the girls of all players; only on the room server.
    static void severInit();
    static void Destroy();
    static bool HasData();
    // Notes how the level ended, who died and how long the last girl was on the field.
    static void GameEnd(emGameEndType reason);

    // ---- Feeds

    static void OnDamage(PlayerNumber playerIndex, int value, int girlindex);
    static void OnHurt(PlayerNumber playerIndex, int HpDamage, int ShieldDamage, int girlindex);
    static void OnHeal(PlayerNumber playerIndex, int value, int girlindex);
    static void OnShieldRecover(PlayerNumber playerIndex, int value, int girlindex, bool isAuto);
    static void OnUseSkill(PlayerNumber playerIndex, int id, int idx);
    static void OnKillMonster(PlayerNumber playerIdx, const DamageCompent& com);
    static void OnBreakDown(PlayerNumber playerIdx);
    static void OnPickHp(PlayerNumber playerIdx, float hp);
    static void OnPlayerDeath(PlayerNumber playerIdx);
    static void OnUpdateMaxKill(PlayerNumber playerIdx, int n);
    // Takes the number of frames in the last second.
    static void OnUpdateFps(int count);
    static void SwitchGirl(int fromIdx, int toIdx);
    static void BeginLoading();
    static void OnSceneLoadingEnd();
    static void OnPreloadEnd();

    // ---- Loadouts (LevelLogLoadout.cpp)

    // `playerEntry` counts from 0.
    static void InitFightingData(int idx, const std::shared_ptr<CardGroup>& card, int playerEntry = 0);
    // Takes a shorter snapshot, without refits, weapon parts and skill levels.
    static void InitOnlineFightingData(PlayerNumber playerIdx, int girlIdx, const std::shared_ptr<CardGroup>& card);
    // Notes the card and level of one deputy slot; an empty slot changes nothing.
    static void getCharacterCard(GirlInfo& girl, int cardIdx, const CardGroup& card);

    // ---- Results. They are the first player's unless said; without one they read 0 and setters do nothing.

    // Returns null for a slot that was never filled.
    static std::shared_ptr<GirlInfo> GetGirl(int idx);
    static int GetGirlCount();
    static int GetPlayerBreakDownTimes(); // of all players
    static int LevelTime();               // whole seconds
    static int LevelType();
    static void SetLevelType(int type);
    static std::string LevelId();
    static void SetLevelId(const std::string& id);

    // Return the line about one player that the room server reports to its manager, for an ordinary online level, a
    // team fight and a battle royale (LevelLogTexts.cpp). They return nothing if the log has no record of her.
    static std::optional<std::string> GetGameEndLog(const Online::RoomPlayer& roomPlayer);
    static std::optional<std::string> GameTeamBattleLog(const std::shared_ptr<Online::KillData::Data>& killData,
                                                        const Online::RoomPlayer& roomPlayer);
    static std::optional<std::string> GetECGameEndLog(const Online::RoomPlayer& roomPlayer);

    // Returns 1 for a win, 2 for leaving, 3 for a loss, 4 when time ran out.
    int CompleteType() const;
    int TotalDamage() const;
    void SetTotalDamage(int value);
    int TotalHpDamage() const;
    void SetTotalHpDamage(int value);
    int TotalShieldDamage() const;
    void SetTotalShieldDamage(int value);
    void SetTotalHurt(int value);
    int BattleGroupId() const;
    int SemiDuration() const;
    int AutoDuration() const;
    int GraphicsSetting() const;
    int MyPower() const;
    std::string SystemHardware() const;
    std::vector<int> lstFps() const;
    void SetLstFps(const std::vector<int>& value);
    std::string MeanFPS() const;
    std::string LoadTime() const;

    // Sums over all players.
    int TotalHurt() const;
    int TotalHeal() const;
    int TotalAuShield() const;
    int TotalSkShield() const;
    int SkillCast() const;
    int UltimateSkillCast() const;

    const int AutoMode = 0;

  private:
    static void AddRoleTime(int slot);

    int curGirlIdx = 0; // the slot on the field
    int beginTime = 0;  // battle second at which she came

    DESCRIBE_CLASS(LevelLog, ()) {
        MEMBERS(LevelLog, Ins, players, timeBeginLoading, AutoMode, Init, severInit, Destroy, GameEnd, OnDamage, OnHurt,
                OnHeal, OnShieldRecover, OnUseSkill, OnKillMonster, OnBreakDown, OnPickHp, OnPlayerDeath,
                OnUpdateMaxKill, OnUpdateFps, SwitchGirl, BeginLoading, OnSceneLoadingEnd, OnPreloadEnd,
                InitOnlineFightingData, getCharacterCard, GetGirl, GetGirlCount, GetPlayerBreakDownTimes, SetLevelType,
                SetLevelId, GetGameEndLog, GameTeamBattleLog, GetECGameEndLog)
        d.Member("InitFightingData", &LevelLog::InitFightingData, Engine::Defaults(0));
        d.Property("HasData", &LevelLog::HasData);
        d.Property("LevelTime", &LevelLog::LevelTime);
        d.Property("LevelType", &LevelLog::LevelType);
        d.Property("LevelId", &LevelLog::LevelId);
        d.Property("CompleteType", &LevelLog::CompleteType);
        d.Property("TotalDamage", &LevelLog::TotalDamage, &LevelLog::SetTotalDamage);
        d.Property("TotalHpDamage", &LevelLog::TotalHpDamage, &LevelLog::SetTotalHpDamage);
        d.Property("TotalShieldDamage", &LevelLog::TotalShieldDamage, &LevelLog::SetTotalShieldDamage);
        d.Property("TotalHurt", &LevelLog::TotalHurt, &LevelLog::SetTotalHurt);
        d.Property("TotalHeal", &LevelLog::TotalHeal);
        d.Property("TotalAuShield", &LevelLog::TotalAuShield);
        d.Property("TotalSkShield", &LevelLog::TotalSkShield);
        d.Property("SkillCast", &LevelLog::SkillCast);
        d.Property("UltimateSkillCast", &LevelLog::UltimateSkillCast);
        d.Property("BattleGroupId", &LevelLog::BattleGroupId);
        d.Property("SemiDuration", &LevelLog::SemiDuration);
        d.Property("AutoDuration", &LevelLog::AutoDuration);
        d.Property("GraphicsSetting", &LevelLog::GraphicsSetting);
        d.Property("MyPower", &LevelLog::MyPower);
        d.Property("SystemHardware", &LevelLog::SystemHardware);
        d.Property("lstFps", &LevelLog::lstFps, &LevelLog::SetLstFps);
        d.Property("MeanFPS", &LevelLog::MeanFPS);
        d.Property("LoadTime", &LevelLog::LoadTime);
    }
};

// The level log's records, one for each room player in room order.
class PlayerList {
  public:
    struct player {
        struct info {
            int index = 0;  // the killed unit's
            float time = 0; // on the game clock

            DESCRIBE(info, (), index, time)
        };

        std::weak_ptr<Online::RoomPlayer> roomPlayer;
        std::vector<std::shared_ptr<LevelLog::GirlInfo>> girls; // by slot
        int LevelType = 0;
        int CompleteType = 0;
        std::string LevelId;

        int TotalDamage = 0;       // dealt
        int TotalHpDamage = 0;     // taken
        int TotalShieldDamage = 0; // taken
        int TotalHurt = 0;         // taken in all
        int TotalHeal = 0;
        int TotalAuShield = 0; // recovered by itself
        int TotalSkShield = 0; // recovered by skills
        int SkillCast = 0;
        int UltimateSkillCast = 0;
        int breakDown = 0;
        float pickHpValue = 0;
        int playerDeath = 0;
        int MyPower = 0;

        int killNum = 0;                   // the longest streak
        std::array<int, 20> killMonster{}; // by attribute type; bosses ten further
        int totalKillMonster = 0;
        int killElite = 0;
        int killBoss = 0;
        std::vector<info> killLst;

        std::vector<int> lstFps = std::vector<int>(5); // seconds below 6, 16, 26 and 32 frames, and the rest
        int totalTime = 0;
        int totalFrame = 0;
        float timeSceneLoadingEnd = 0;
        float timePreloadLoadingEnd = 0;

        // The room player's own figures.
        int RescueTimes() const;
        int BeRescuedTimes() const;
        int PayReviveTimes() const;
        int SemiDuration() const;
        int AutoDuration() const;
        int BattleGroupId() const;
        int GraphicsSetting() const;
        int OfflineTime() const;
        std::string SystemHardware() const;

        // Returns the most kills that followed one kill within a second.
        int killCount() const;
        std::string MeanFPS() const;
        std::string LoadTime() const;

        DESCRIBE_CLASS(player, ()) {
            MEMBERS(player, girls, LevelType, CompleteType, LevelId, TotalDamage, TotalHpDamage, TotalShieldDamage,
                    TotalHurt, TotalHeal, TotalAuShield, TotalSkShield, SkillCast, UltimateSkillCast, breakDown,
                    pickHpValue, playerDeath, MyPower, killNum, killMonster, totalKillMonster, killElite, killBoss,
                    killLst, lstFps, totalTime, totalFrame, timeSceneLoadingEnd, timePreloadLoadingEnd)
            d.Property("RescueTimes", &player::RescueTimes);
            d.Property("BeRescuedTimes", &player::BeRescuedTimes);
            d.Property("PayReviveTimes", &player::PayReviveTimes);
            d.Property("SemiDuration", &player::SemiDuration);
            d.Property("AutoDuration", &player::AutoDuration);
            d.Property("BattleGroupId", &player::BattleGroupId);
            d.Property("GraphicsSetting", &player::GraphicsSetting);
            d.Property("OfflineTime", &player::OfflineTime);
            d.Property("SystemHardware", &player::SystemHardware);
            d.Property("killCount", &player::killCount);
            d.Property("MeanFPS", &player::MeanFPS);
            d.Property("LoadTime", &player::LoadTime);
        }
    };

    // Makes a record for each player of the room.
    void init();

    int size() const { return static_cast<int>(players_info.size()); }

    // `index` counts from 0. Outside the list the first returns null and the second does nothing.
    std::shared_ptr<player> Item(int index) const;
    void SetItem(int index, const std::shared_ptr<player>& record);
    void Foreach(const Engine::Callback<void(std::shared_ptr<player>)>& call) const;

    // Returns the sum of a counter over all players.
    int Sum(int player::*counter) const;

    int TotalDamage() const { return Sum(&player::TotalDamage); }

    int TotalHpDamage() const { return Sum(&player::TotalHpDamage); }

    int TotalShieldDamage() const { return Sum(&player::TotalShieldDamage); }

    int MyPower() const { return Sum(&player::MyPower); }

  private:
    std::vector<std::shared_ptr<player>> players_info;

    DESCRIBE_CLASS(PlayerList, ()) {
        MEMBERS(PlayerList, init, Item, SetItem, Foreach)
        d.Member("players_info", &PlayerList::players_info, Engine::ReadOnly);
        d.Property("size", &PlayerList::size);
        d.Property("TotalDamage", &PlayerList::TotalDamage);
        d.Property("TotalHpDamage", &PlayerList::TotalHpDamage);
        d.Property("TotalShieldDamage", &PlayerList::TotalShieldDamage);
        d.Property("MyPower", &PlayerList::MyPower);
    }
};
} // namespace Game
