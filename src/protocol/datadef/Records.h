#pragma once
#include "protocol/ProtoMessage.h"

// The outcomes of fights and the players' histories. They travel inside other messages.
namespace datadef {
// A fight of the battle royale.
struct ChickenHistory : ProtoMessage {
    MESSAGE(ChickenHistory)
    OPTIONAL(1, string, startTime) // month_day_hour_minute_second
    OPTIONAL(2, int32, rank)
    OPTIONAL(3, int32, kill)
    OPTIONAL(4, int32, damage)
    OPTIONAL(5, int32, score)
    OPTIONAL(6, int32, nickName) // the title's number
    OPTIONAL(7, uint32, g)       // the first girl's card
    OPTIONAL(8, uint32, d)
    OPTIONAL(9, uint32, p)
    OPTIONAL(10, uint32, l)
    OPTIONAL(11, uint32, levelid)
    OPTIONAL(12, uint32, diffid)
    OPTIONAL(13, bool, success)
    OPTIONAL(14, bool, reward) // earned it: stayed to the end
    OPTIONAL(15, int32, rescueTimes)
    OPTIONAL(16, int32, solutionId)
    OPTIONAL(17, int32, activityId)
};

struct ChickenAchieve : ProtoMessage {
    MESSAGE(ChickenAchieve)
    OPTIONAL(1, int32, rank)
    OPTIONAL(2, int32, skillUseCount)
    OPTIONAL(3, int32, killBySQ) // by kind of weapon; nothing counts these five
    OPTIONAL(4, int32, killByBQ)
    OPTIONAL(5, int32, killByJJQ)
    OPTIONAL(6, int32, killBySDQ)
    OPTIONAL(7, int32, killByLDQ)
    OPTIONAL(8, int32, healCount) // hit points, not times
    OPTIONAL(9, int32, ammoCount)
    OPTIONAL(10, int32, hitPoint)
    OPTIONAL(11, string, log)
};

struct _3P9CAchieve : ProtoMessage {
    MESSAGE(_3P9CAchieve)
    OPTIONAL(1, int32, helpTimes)
    OPTIONAL(2, int32, healCount) // hit points, not times
    OPTIONAL(3, int32, flyTImes)
    OPTIONAL(4, int32, deathCount)    // in the whole room
    OPTIONAL(5, int32, bossHealTimes) // in the whole room
    OPTIONAL(6, int32, reviveTimes)
    OPTIONAL(7, int32, delayTime)         // seconds under special states
    REPEATED(8, int32, killMonsterNum)    // template, number, template, number …, in the whole room
    OPTIONAL(9, int32, teamAttributeType) // bit t: all members have type t; bit 10 + t: one has
    OPTIONAL(10, int32, moveSkillNum)
    OPTIONAL(11, bool, bBreakShield)
};

struct PvpNormalAchieve : ProtoMessage {
    MESSAGE(PvpNormalAchieve)
    OPTIONAL(1, int32, breakTimes)
    OPTIONAL(2, float, pickHpValue) // sum of shares of the full hit points
    OPTIONAL(3, int32, playerDeath)
    OPTIONAL(4, int32, killCountInSecond) // most kills that followed another within a second
    OPTIONAL(5, int32, maxKillCount)
    REPEATED(6, int32, killCount) // by attribute type: 10 for monsters, then 10 for bosses
    OPTIONAL(7, int32, totalKillCount)
    OPTIONAL(8, int32, killEliteCount)
    OPTIONAL(9, int32, killBossCount)
    OPTIONAL(10, uint32, mapId)
    REPEATED(11, uint32, playersRoleId) // the low 32 bits
    OPTIONAL(12, float, passTime)       // seconds
    OPTIONAL(13, int32, score)
    REPEATED(14, int32, specialStateTime) // times, by emSpecialState
    REPEATED(15, int32, dotTime)          // times, by kind of damage over time
};

struct PlayerInfo : ProtoMessage {
    MESSAGE(PlayerInfo)
    OPTIONAL(1, uint64, roleId)
    OPTIONAL(2, string, name)
    OPTIONAL(3, int32, headframe)
    OPTIONAL(4, int32, girl)
    OPTIONAL(5, int32, level)
};

struct RescueOperationResult : ProtoMessage {
    MESSAGE(RescueOperationResult)
    OPTIONAL(1, int32, levelId)
    OPTIONAL(2, int32, diff)
    OPTIONAL(3, int32, npcLeftHpRate)    // in ten-thousandths
    OPTIONAL(4, int32, playerLeftHpRate) // in ten-thousandths
    OPTIONAL(5, int32, leftTime)         // seconds
    REPEATED(6, PlayerInfo, playerInfos) // only in the first player's result
};

// A player's result. The kind of room decides which records it has.
struct PvpResult : ProtoMessage {
    MESSAGE(PvpResult)
    OPTIONAL(1, ChickenHistory, chickenHistory) // battle royale, with the next one
    OPTIONAL(2, ChickenAchieve, chickenAchieve)
    OPTIONAL(3, _3P9CAchieve, _3p9cAchieve)
    OPTIONAL(4, PvpNormalAchieve, normalAchieve) // all other kinds of room
    OPTIONAL(5, RescueOperationResult, roRestlt)
};

struct TeamFightAchieve : ProtoMessage {
    MESSAGE(TeamFightAchieve)
    OPTIONAL(1, int32, kill_count_sq) // by the killer's kind of weapon
    OPTIONAL(2, int32, kill_count_sdq)
    OPTIONAL(3, int32, kill_count_jjq)
    OPTIONAL(4, int32, kill_count_bq)
    OPTIONAL(5, int32, kill_count_tsl)
    OPTIONAL(6, int32, kill_c) // longest streak
    OPTIONAL(7, int32, survival)
    OPTIONAL(8, bool, isWin)
    OPTIONAL(9, bool, isMVP)
};

// A team fight. Its first fields are those of ChickenHistory.
struct TeamFightHistory : ProtoMessage {
    MESSAGE(TeamFightHistory)
    OPTIONAL(1, string, startTime)
    OPTIONAL(2, int32, rank)
    OPTIONAL(3, int32, kill)
    OPTIONAL(4, int32, damage)
    OPTIONAL(5, int32, score)
    OPTIONAL(6, int32, nickName)
    OPTIONAL(7, uint32, g)
    OPTIONAL(8, uint32, d)
    OPTIONAL(9, uint32, p)
    OPTIONAL(10, uint32, l)
    OPTIONAL(11, uint32, levelid)
    OPTIONAL(12, uint32, diffid)
    OPTIONAL(13, bool, success)
    OPTIONAL(14, bool, reward)
    OPTIONAL(15, int32, rescueTimes)
    OPTIONAL(16, int32, solutionId)
    OPTIONAL(17, int32, activityId)
    OPTIONAL(18, int32, killScore)
    OPTIONAL(19, int32, damageScore)
    OPTIONAL(20, int32, survivalScore)
    OPTIONAL(21, int32, kdScore)
    OPTIONAL(22, int32, killMaxScore)
    OPTIONAL(23, int32, mvpScore)
    OPTIONAL(24, int32, winScore)
    OPTIONAL(25, int32, totalScore) // of the seven above
    OPTIONAL(26, TeamFightAchieve, achieve)
};
} // namespace datadef
