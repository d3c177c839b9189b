/*
 * Chooses the line with which a girl greets the player and hands it to Live2DMgr::PlayAudio.
 * LoadVoiceDate has to run first, because IsGirlBirthDay and GetDateType only search the DateList
 * it fills. GetDateType goes through that list in table order, so the earlier row wins where dates
 * overlap, and it keeps each girl's last checked day in Settings. GetTimeType needs neither the
 * list nor the settings.
 */
#include "features/live2d/AudioMgr.h"
#include "core/Logger.h"
#include "engine/io/Settings.h"
#include "engine/reflect/Register.h"
#include "features/live2d/Live2DMgr.h"
#include "game/account/Player.h"
#include "game/audio/PlayerAudioState.h"
#include "game/config/records/Sound.h"
#include "game/config/settings/Localization.h"
#include "game/config/tables/CsvFile.h"

REGISTER(Game::AudioMgr)

using namespace Engine;

namespace Game {
namespace {
constexpr std::size_t DayDigits = 8;
constexpr std::size_t YearDigits = 4;
constexpr int FourDigits = 10000;

std::int64_t Number(std::string_view digits) { return Text::Try<std::int64_t>(digits).value_or(0); }

// Reads "[1,2]".
std::vector<std::int64_t> Numbers(std::string_view list) {
    std::vector<std::int64_t> numbers;
    for (const std::string& part : Text::SplitAtAny(list, "[],", Text::Empty::Drop)) numbers.push_back(Number(part));
    return numbers;
}

// In two languages, one outfit of girls 3 and 9 has no greetings.
bool MayGreet(int girlId) {
    constexpr int silentModel = 8002;
    if (!Player::me) return false;
    const LangType language = Localization::GetLang();
    if (language != LangType::zh_CN && language != LangType::ja_JP) return true;
    return (girlId != 3 && girlId != 9) || Player::me->GetGirlModelId(girlId) != silentModel;
}

void Say(emPlayerAudioState state, int girlId) { Live2DMgr::PlayAudio(state, girlId, /*moment=*/false); }
} // namespace

bool AudioMgr::Date::Covers(std::string_view date, std::string_view date_noYear) const {
    // Plain numbers compare correctly here because the digits run from the largest unit to the
    // smallest; both ends are included.
    const std::int64_t moment = Number(hasYear ? date : date_noYear);
    return dateBegin <= moment && moment <= dateEnd;
}

bool AudioMgr::Date::Lists(int girlId) const { return std::ranges::count(GirlId, girlId) > 0; }

// The table's dates carry hours and minutes.
std::int64_t AudioMgr::Date::FirstDay(std::int64_t year) const {
    if (hasYear) return Number(std::to_string(dateBegin).substr(0, DayDigits));
    // A yearless 02141000 is held as 2141000; the division drops the time and leaves 214, so the
    // year 2024 gives 20240214.
    return year * FourDigits + dateBegin / FourDigits;
}

void AudioMgr::LoadVoiceDate() {
    for (const auto& row : CsvFile::Load<AudioMgrDateCfg>("Audio/DateVoiceCfg.txt", /*header=*/2)) {
        std::vector<std::int64_t> ends = Numbers(row->date);
        // A row with fewer than two dates is padded with 0, so that both ends can be indexed
        // below.
        ends.resize(2);
        // The table's type numbers follow the order of DateType, so reordering the enum would
        // change what the rows mean.
        DateList.push_back(
            {static_cast<DateType>(row->type), Numbers(row->GirlId), ends[0], ends[1], row->ReadYear == 1});
    }
}

bool AudioMgr::IsGirlBirthDay(int girlId, std::string_view date, std::string_view date_noYear) {
    // A birthday row must name the girl; an empty list, which GetDateType takes as every girl,
    // matches nobody here.
    return std::ranges::any_of(DateList, [&](const Date& day) {
        return day.type == DateType::Birthday && day.Lists(girlId) && day.Covers(date, date_noYear);
    });
}

bool AudioMgr::GetDateType(std::string_view date, std::string_view date_noYear, int GirlId) {
    if (!MayGreet(GirlId)) return false;

    const std::string key = "Audio_LastDay" + std::to_string(GirlId);
    const std::string lastDay = Settings::GetText(key);
    const std::string today(date.substr(0, DayDigits));
    if (lastDay == today) return false;
    // Stored before the search, so a day without a match is used up too.
    Settings::SetText(key, today);

    const std::int64_t year = Number(date.substr(0, YearDigits));
    for (const Date& day : DateList) {
        if (!day.Covers(date, date_noYear) || !(day.GirlId.empty() || day.Lists(GirlId))) continue;
        // An event is greeted only at the first check since it began: with lastDay 20240213 and a
        // begin on 20240212 it is passed over, and later rows get their turn.
        const bool wasGreeted = day.type == DateType::LimitedEvent && Number(lastDay) >= day.FirstDay(year);
        if (wasGreeted) continue;
        Greet(day.type, GirlId);
        return true;
    }
    return false;
}

void AudioMgr::Greet(DateType type, int girlId) {
    if (type == DateType::Undefined) Logger::Error("DateVoiceCfg.txt配置表中有未规定类型的日期!");
    if (type == DateType::Valentine) Say(emPlayerAudioState::DengRuQingRenJie, girlId);
    if (type == DateType::Birthday) Say(emPlayerAudioState::DengRuShengRi, girlId);
    if (type == DateType::Holiday) Say(emPlayerAudioState::DengRuQiTaJieRi, girlId);
    if (type == DateType::LimitedEvent) Say(emPlayerAudioState::DengRuXianShiHuoDong, girlId);
}

void AudioMgr::GetTimeType(std::string_view time, int GirlId) {
    using enum emPlayerAudioState;
    constexpr emPlayerAudioState byQuarterOfDay[] = {DengRuLingChen, DengRuZaoChen, DengRuZhongXiaWu, DengRuWanShang};
    constexpr int sixHours = 600;

    // 1159 gives 1 and 1200 gives 2; 2400 would give 4, which is past the table and stays silent.
    const std::int64_t quarter = Number(time) / sixHours;
    if (MayGreet(GirlId) && quarter >= 0 && quarter < std::ssize(byQuarterOfDay)) Say(byQuarterOfDay[quarter], GirlId);
}
} // namespace Game
