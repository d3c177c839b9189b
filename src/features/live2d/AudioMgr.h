#pragma once
#include "engine/reflect/Describe.h"
#include <cstdint>
#include <string>
#include <vector>

namespace Game {
// Lets a girl's Live2D character greet the player, by the special days of Audio/DateVoiceCfg.txt or by the time of day.
// Scripts pass moments as digits: `date` begins "yyyyMMdd", `date_noYear` lacks the year, and `time` is "HHmm".
class AudioMgr {
  public:
    // Appends the table's rows to those read before.
    static void LoadVoiceDate();

    static bool IsFirstLogin() { return IsTodayFirstLogin; }

    static void SetIsFirstLogin(bool value) { IsTodayFirstLogin = value; }

    static bool IsGirlBirthDay(int girlId, std::string_view date, std::string_view date_noYear);
    // Says the line of the first special day that covers the moment, once a day for each girl. Returns whether there
    // was such a day.
    static bool GetDateType(std::string_view date, std::string_view date_noYear, int GirlId);
    // Says the greeting for the time of day, at every call.
    static void GetTimeType(std::string_view time, int GirlId);

    DESCRIBE(AudioMgr, (), LoadVoiceDate, IsFirstLogin, SetIsFirstLogin, IsGirlBirthDay, GetDateType, GetTimeType)

  private:
    enum class DateType { Undefined, Valentine, Birthday, Holiday, LimitedEvent };

    struct Date {
        DateType type = DateType::Undefined;
        std::vector<std::int64_t> GirlId; // empty means every girl
        std::int64_t dateBegin = 0;
        std::int64_t dateEnd = 0;
        bool hasYear = false;

        bool Covers(std::string_view date, std::string_view date_noYear) const;
        bool Lists(int girlId) const;
        // Returns the day on which it begins, as "yyyyMMdd".
        std::int64_t FirstDay(std::int64_t year) const;
    };

    static void Greet(DateType type, int girlId);

    static inline std::vector<Date> DateList;
    static inline bool IsTodayFirstLogin = true;
};
} // namespace Game
