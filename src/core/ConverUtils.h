#pragma once
#include "engine/math/Rotation.h"
#include "engine/reflect/Type.h"
#include "engine/text/Text.h"
#include <memory>
#include <string>
#include <string_view>
#include <vector>

// Texts of scripts, animation events and parameters into typed values, and numbers to and from the whole numbers that
// travel between peers. Table cells follow rules of their own (config/tables/Parser.h).
class ConverUtils {
  public:
    // By the target type: text, numbers, lists, enumerations, points and rotations. Empty for other types, and for a
    // text that doesn't fit, which is logged.
    static Engine::Value As(const Engine::Type& type, std::string_view text);

    template <class T>
    static std::optional<T> As(std::string_view text) {
        const Engine::Value value = As(Engine::TypeOf<T>(), text);
        return value ? std::optional(value.As<T>()) : std::nullopt;
    }

    // Sets the fields of these names; names without a field are skipped, an empty name ends the list.
    static void SetFields(const Engine::Type& type, void* object, const std::vector<std::string>& names,
                          const std::vector<std::string>& data);

    template <class T>
    static std::shared_ptr<T> ReflectionObject(const std::vector<std::string>& names,
                                               const std::vector<std::string>& data) {
        auto object = std::make_shared<T>();
        SetFields(Engine::TypeOf<T>(), object.get(), names, data);
        return object;
    }

    static std::vector<std::string> Str2StrArr(std::string_view text); // "a|b"
    static bool Str2Bool(std::string_view text);
    // These give 0 for what is no number.
    static int Str2Int(std::string_view text);
    static std::uint32_t Str2UInt(std::string_view text);
    static std::uint64_t Str2ULong(std::string_view text);
    static float Str2Float(std::string_view text);
    static std::vector<int> Str2IntArray(std::string_view text);                // "[1,2]"
    static std::vector<std::vector<int>> Str2IntArray2D(std::string_view text); // "1,2;3"
    // These throw an error on a piece that is no number.
    static std::vector<float> Str2FloatArray(std::string_view text);
    static std::vector<std::vector<float>> Str2FloatArray2(std::string_view text);
    static Engine::Vec3 Str2Vector3(std::string_view text);        // zero unless there are three numbers
    static Engine::Rotation Str2Quaternion(std::string_view text); // no rotation unless there are four
    static Engine::Value Str2Enum(const Engine::Type& type, std::string_view text);
    static std::string IgnoreVrqChar(std::string_view text); // without quotes and square brackets
    static std::string SubString(std::string_view text);     // without the last character

    // Empty texts at the front leave no separator.
    template <class List>
    static std::string Arr2Str(const List& list, char splitCh) {
        std::string all;
        for (const auto& item : list) {
            if (!all.empty()) all += splitCh;
            all += Engine::Text::Of(item);
        }
        return all;
    }

    template <class List>
    static std::string ArrToStr(const List& list) {
        return Engine::Text::Join(list, ",");
    }

    // Rounded down or up, but not over a thousandth.
    static int Floor2Int(float v);
    static int Ceil2Int(float v);

    // Thousandths and millionths; what doesn't fit gives the nearest limit.
    static int Float2SynVal(float v) { return Floor2Int(v * 1000); }

    static float SynVal2Float(int n) { return static_cast<float>(n) * 0.001f; }

    static int Float2SynHiVal(float v) { return Floor2Int(v * 1000000); }

    static float SynHiVal2Float(int n) { return static_cast<float>(n) * 0.000001f; }

    // The value for a level out of (level, value) pairs in ascending order: blended between two pairs, continued beyond
    // the last one.
    static int ArrValue2IntbyLevel(const std::vector<int>& values, int level);

    DESCRIBE_CLASS(ConverUtils, ()) {
        MEMBERS(ConverUtils, Str2StrArr, Str2Bool, Str2Int, Str2UInt, Str2ULong, Str2Float, Str2IntArray,
                Str2IntArray2D, Str2FloatArray, Str2FloatArray2, Str2Vector3, Str2Quaternion, IgnoreVrqChar, SubString,
                Floor2Int, Ceil2Int, Float2SynVal, SynVal2Float, Float2SynHiVal, SynHiVal2Float, ArrValue2IntbyLevel)
        d.Member("Arr2Str", &ConverUtils::Arr2Str<std::vector<std::string>>);
        d.Member("ArrToStr", &ConverUtils::ArrToStr<std::vector<std::string>>);
    }
};
