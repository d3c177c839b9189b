/*
 * Reads and writes the JSON tables of sound event and bank ids, and answers lookups between
 * events, banks and names. LoadConfig fills three dictionaries by id, and MappingNameToID derives
 * the two reverse ones from them, so it has to run after all three are read. SaveConfig writes
 * just the three by id, since the reverse ones follow from them.
 */
#include "game/audio/AkEventToBankMapping.h"
#include "core/text/TableText.h"
#include "engine/io/File.h"
#include "engine/text/Json.h"
#include "engine/text/Text.h"

using namespace Engine;

namespace Game {
namespace {
template <class T>
void ReadMember(const Json::Node& member, SimpleDictionary<std::uint32_t, T>& into) {
    // JSON keys are strings, so the id is turned back into a number here; WriteMember does the
    // reverse.
    for (const auto& [id, value] : member.Fields()) into.Add(Text::To<std::uint32_t>(id), value.template As<T>());
}

template <class T>
Json::Node WriteMember(const SimpleDictionary<std::uint32_t, T>& entries) {
    Json::Node member = Json::Node::Object();
    for (const auto& [id, value] : entries) member.Set(std::to_string(id), value);
    return member;
}

template <class Result, class Map, class Key>
Result LookUp(const Map& map, const Key& key) {
    // A missing key gives a value-initialised Result, which is an empty view or 0. A view refers
    // to the string held by the mapping, so callers must not keep it longer than the mapping
    // itself.
    const auto* found = map.Find(key);
    return found ? Result(*found) : Result();
}
} // namespace

std::unique_ptr<AkEventToBankMapping> AkEventToBankMapping::LoadConfig(std::string_view fileName,
                                                                       bool isMappingNameToID) {
    const std::string_view path = fileName.empty() ? FilePath : fileName;
    std::unique_ptr<AkEventToBankMapping> loaded;
    Log::Guard(path, [&] {
        const Json::Node root = Json::ParseRecord(TableText::Load(path));
        if (!root) return;

        // Filled as a local and handed to `loaded` last, so that a read broken off halfway leaves
        // null and not a half-filled mapping.
        auto map = std::make_unique<AkEventToBankMapping>();
        ReadMember(root["bankIDName"], map->bankIDName);
        ReadMember(root["eventIDName"], map->eventIDName);
        ReadMember(root["eventBank"], map->eventBank);
        if (isMappingNameToID) map->MappingNameToID();
        loaded = std::move(map);
    });
    return loaded;
}

void AkEventToBankMapping::SaveConfig(const AkEventToBankMapping& map, const std::string& fileName) {
    Json::Node root;
    root.Set("bankIDName", WriteMember(map.bankIDName));
    root.Set("eventIDName", WriteMember(map.eventIDName));
    root.Set("eventBank", WriteMember(map.eventBank));
    File::Write(fileName, Json::Write(root));
}

void AkEventToBankMapping::MappingNameToID() {
    for (const auto& [id, name] : bankIDName) bankNameID.Add(name, id);
    for (const auto& [id, name] : eventIDName) eventNameID.Add(name, id);

    constexpr std::string_view mismatch = "wwise error: MappingNameToID";
    // Mismatches are only logged. The mapping stays usable, and an event whose bank has no name
    // yields an empty bank name.
    if (eventIDName.Count() != eventBank.Count()) Log::Error(mismatch);
    for (const auto& [event, bank] : eventBank)
        if (!bankIDName.ContainsKey(bank)) Log::Error(mismatch);
}

std::string_view AkEventToBankMapping::GetBankNameByEvent(std::uint32_t eventID) const {
    // Two steps: with the header's example, event 12 gives bank 7, and bank 7 gives "Battle". If
    // either step finds nothing, the result is empty.
    const std::uint32_t* bank = eventBank.Find(eventID);
    return bank ? LookUp<std::string_view>(bankIDName, *bank) : "";
}

std::string_view AkEventToBankMapping::GetBankNameByEvent(std::string_view eventName) const {
    const std::uint32_t* event = eventNameID.Find(eventName);
    return event ? GetBankNameByEvent(*event) : "";
}

std::string_view AkEventToBankMapping::GetEventName(std::uint32_t eventID) const {
    return LookUp<std::string_view>(eventIDName, eventID);
}

std::uint32_t AkEventToBankMapping::GetEventID(std::string_view eventName) const {
    return LookUp<std::uint32_t>(eventNameID, eventName);
}

std::uint32_t AkEventToBankMapping::GetBankID(std::string_view bankName) const {
    return LookUp<std::uint32_t>(bankNameID, bankName);
}

std::vector<std::string> AkEventToBankMapping::GetAllEvents() const {
    std::vector<std::string> names;
    for (const auto& [name, id] : eventNameID) names.push_back(name);
    return names;
}
} // namespace Game
