#pragma once
#include "core/SimpleDictionary.h"
#include <memory>
#include <string>
#include <vector>

namespace Game {
// Which bank holds each sound event. Its file has the sound engine's ids as decimal keys:
//
//     {"bankIDName": {"7": "Battle"}, "eventIDName": {"12": "Play_Hit"}, "eventBank": {"12": 7}}
//
// Lookups return an empty name or 0 for what isn't there.
class AkEventToBankMapping {
  public:
    static constexpr std::string_view FilePath = "Assets/_Game/Setting/Audio/SoundbanksInfo.txt";

    // An empty file name means FilePath. Returns null if the file is missing or empty. Lookups by name work only with
    // `isMappingNameToID`.
    static std::unique_ptr<AkEventToBankMapping> LoadConfig(std::string_view fileName, bool isMappingNameToID);
    static void SaveConfig(const AkEventToBankMapping& map, const std::string& fileName);

    std::string_view GetBankNameByEvent(std::uint32_t eventID) const;
    std::string_view GetBankNameByEvent(std::string_view eventName) const;
    std::string_view GetEventName(std::uint32_t eventID) const;
    std::uint32_t GetEventID(std::string_view eventName) const;
    std::uint32_t GetBankID(std::string_view bankName) const;

    bool HasEvent(std::string_view eventName) const { return eventNameID.ContainsKey(eventName); }

    std::vector<std::string> GetAllEvents() const;

  private:
    // Fills the lookups by name, and logs what doesn't fit together.
    void MappingNameToID();

    SimpleDictionary<std::uint32_t, std::string> bankIDName;
    SimpleDictionary<std::uint32_t, std::string> eventIDName;
    SimpleDictionary<std::uint32_t, std::uint32_t> eventBank;
    SimpleDictionary<std::string, std::uint32_t> bankNameID;
    SimpleDictionary<std::string, std::uint32_t> eventNameID;
};
} // namespace Game
