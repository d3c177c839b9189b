#pragma once
#include "engine/math/Vec.h"
#include "engine/random/Random.h"
#include "engine/reflect/Type.h"
#include "engine/text/Text.h"
#include <algorithm>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Game {
// Helpers that every subject and the scripts call. One class, with a source for each topic.
class Utils {
  public:
    using Vec3 = Engine::Vec3;

    // Text, time and numbers (UtilsText.cpp). Dates are in the server's time zone.
    static std::string GetByteDesc(int bytes);            // "1024", "1.00KB", "1.000M"
    static std::string GetByteDesc2(std::int64_t bytes);  // "1024B"
    static std::string DateTime(std::string_view format); // now
    static std::string DateTime(std::string_view format, std::uint32_t timestamp);
    // "20240131", perhaps with hour, minute and second behind and with ";" between, in seconds since 1970; else -1.
    static std::int64_t ParseTime(std::string_view date);
    // "d h:m:s": each letter that is there takes its share, and larger units that aren't are not split off.
    static std::string Timespan(float time, std::string format);
    // 1 when the time is still to come and -1 otherwise, then days, hours, minutes and seconds up to it or since it.
    // With `bOneResult` the first two are the largest unit left (1 days to 4 seconds) and its number, or 5 and 0.
    static std::vector<int> TimePassFormat(std::uint32_t timestamp, bool bOneResult);
    // "MM-dd-HH-mm" by the device's clock; the range may run over New Year.
    static bool IsCurrTimeInRange(std::string_view startTime, std::string_view endTime);

    static std::string NumberToChinese(std::string_view numberStr); // digit by digit
    static std::string FormatString(std::string value);             // "1,234.5", in English only
    static std::optional<float> String2Float(std::string_view str);
    static std::vector<int> String2IntArray(std::string_view src) { return String2Arr<int>(src, '-'); }
    template <class T>
    static std::vector<T> String2Arr(std::string_view str, char split) { // a part that doesn't fit is an error
        std::vector<T> list;
        if (str.empty()) return list;
        for (std::string_view part : Engine::Text::Pieces(str, {&split, 1})) list.push_back(Engine::Text::To<T>(part));
        return list;
    }
    struct ParamNode {
        const Engine::Type* type = nullptr; // wanted
        Engine::Value value;
    };
    static void String2Params(std::string_view str, std::vector<ParamNode>& results); // "1,abc,0.5"
    // Bits `begin` to `end` of a word, both included.
    static std::uint32_t LoadBits(std::uint32_t src, int begin, int end);
    static std::uint32_t SetBits(std::uint32_t src, int begin, int end, std::uint32_t val);
    static int EnumToInt(const Engine::Value& e) { return e.As<int>(); }

    static int GetStringLength(std::string_view str); // ASCII characters count 1, all others 2
    static int GetStrLen(std::string_view str);
    static std::string ReverseString(std::string_view str);
    // Cuts a block out of a chat message: three digits, the key and a payload, the digits counting the last two.
    static bool GetByteArrayFromChatMsg(std::string_view strMsg, std::string_view strKey, std::string& strHead,
                                        std::string& strMiddel, std::string& strEnd);

    // Lists
    template <class List, class T>
    static bool IsContains(const List& arr, const T& find) {
        return std::ranges::find(arr, find) != std::end(arr);
    }
    template <class T>
    static std::vector<T> GetIntersect(const std::vector<T>& ls1, const std::vector<T>& ls2) { // each value once
        std::vector<T> both;
        for (const T& item : ls1)
            if (IsContains(ls2, item) && !IsContains(both, item)) both.push_back(item);
        return both;
    }
    template <class T>
    static std::vector<T> MergeArray(std::vector<T> a1, const std::vector<T>& a2) {
        a1.insert(a1.end(), a2.begin(), a2.end());
        return a1;
    }
    static bool CompareArray(const std::vector<int>& arrA, const std::vector<int>& arrB) { return arrA == arrB; }
    static bool ArrIsEmptyOrNull(const std::vector<int>& arr); // also when all are 0
    static bool IsNullObject(const Engine::Ref<Engine::Object>& o) { return !o; }

    // Picks on which the peers of a fight need not agree
    static int RandomOneResultByWeight(const std::vector<int>& items); // the index, or -1 of none
    template <class T>
    static void SetArrayRandom(std::vector<T>& list) {
        for (int k = static_cast<int>(list.size()); k > 0; --k) std::swap(list[k - 1], list[Engine::Random::Int(0, k)]);
    }
    static Vec3 GetRandomCirclePos(float range);

    // The connection, for scripts (UtilsNetwork.cpp). Seconds of game time.
    static inline float ReconnectionForActiveGameInterval = 2; // after coming back to the app, it connects by itself
    static inline float ShowOrHideReconnectSafeTime = 8;       // the reconnect box stays closed at least so long
    static void SetReConnectionWaitTime(float time);
    static float GetLastRevTimeOnline();

    // Geometry (UtilsGeometry.cpp); distances leave out the height.
    static float Distance(Vec3 from, Vec3 to);
    static float SqrDistance(Vec3 from, Vec3 to);
    static Vec3 GetPointByDistance(Vec3 start, Vec3 end, float distance); // from start towards end, and beyond
    static Vec3 CalBesselLinePosition(float t, Vec3 p1, Vec3 p2, Vec3 p3);
    // Past the end it answers the third point, by which flights along it end.
    static Vec3 CalBesselLinePosition(float t, Vec3 p1, Vec3 p2, Vec3 p3, Vec3 p4);

    DESCRIBE_CLASS(Utils, ()) {
        using Engine::Overload;
        using Texts = std::vector<std::string>;
        using Ints = std::vector<int>;
        MEMBERS(Utils, GetByteDesc, GetByteDesc2, ParseTime, Timespan, TimePassFormat, IsCurrTimeInRange,
                NumberToChinese, FormatString, String2Float, String2IntArray, LoadBits, SetBits, EnumToInt,
                GetStringLength, GetStrLen, ReverseString, GetByteArrayFromChatMsg, CompareArray, ArrIsEmptyOrNull,
                IsNullObject, RandomOneResultByWeight, GetRandomCirclePos, Distance, SqrDistance, GetPointByDistance,
                ReconnectionForActiveGameInterval, ShowOrHideReconnectSafeTime, SetReConnectionWaitTime,
                GetLastRevTimeOnline)
        d.Member("isNull", &Utils::IsNullObject);
        d.Member("DateTime", Overload<std::string(std::string_view)>(&Utils::DateTime));
        d.Member("DateTime", Overload<std::string(std::string_view, std::uint32_t)>(&Utils::DateTime));
        d.Member("String2Arr", &Utils::String2Arr<std::string>);
        d.Member("IsContains", &Utils::IsContains<Ints, int>);
        d.Member("IsContains", &Utils::IsContains<Texts, std::string>);
        d.Member("CalBesselLinePosition", Overload<Vec3(float, Vec3, Vec3, Vec3)>(&Utils::CalBesselLinePosition));
        d.Member("CalBesselLinePosition", Overload<Vec3(float, Vec3, Vec3, Vec3, Vec3)>(&Utils::CalBesselLinePosition));
    }
};
} // namespace Game
