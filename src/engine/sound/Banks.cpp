/*
 * Keeps the sound banks by number and finds events in them. Loading and preparing raise two
 * separate counts on a bank, and releasing only lowers them; a bank goes when UnloadReleasedBanks
 * finds both at zero. LoadBank reads the file at once, while LoadBankLater and PrepareBank queue a
 * request that LoadPendingBanks carries out. Both ways end in Load, which takes the first matching
 * file from the folders for the current language and the general ones.
 */
#include "engine/sound/Banks.h"
#include "engine/io/ByteStream.h"
#include "engine/io/File.h"
#include "engine/io/Log.h"
#include "engine/math/Arithmetic.h"
#include "engine/text/Json.h"
#include "engine/text/Text.h"
#include <map>

namespace Engine::Sound {
namespace {
struct Bank {
    std::string name;
    int references = 0, preparations = 0;
    bool isLoaded = false, hasFailed = false; // a failure is logged once
    Events events;

    bool IsWanted() const { return references > 0 || preparations > 0; }
};

struct Request {
    std::uint32_t id;
    BankCallback onDone;
    Value cookie;
};

std::map<std::uint32_t, Bank> banks;
// A bank's number stands here once for each time the event was prepared, so an event prepared
// twice needs two releases.
std::map<std::uint32_t, std::vector<std::uint32_t>> preparedEvents; // with the banks that are kept for them
std::vector<Request> requests;
std::vector<std::string> languages;
std::string language = "English(US)";

std::string BanksIn(const std::string& folder) { return folder + "/AutoAudio/" + std::string(PlatformName) + "/"; }

std::string ShippedBanks() { return BanksIn(Path::AppFolder()); }

// The folders in which banks may stand, the most special first.
std::vector<std::string> Folders() {
    // Language goes before place: a shipped bank in the current language wins over a general one
    // in BankFolder.
    return {BankFolder() + language + "/", ShippedBanks() + language + "/", BankFolder(), ShippedBanks()};
}

int Milliseconds(const Json::Node& seconds) {
    const float length = seconds.As<float>();
    // Written so that NaN fails as well. The upper limit keeps the result below 1,000,000,000,
    // which fits an int; 93.5 seconds become 93500.
    if (!(length >= 0 && length < 1e6f)) throw Json::Error("a length is a number of seconds");
    return Round(double(length) * 1000);
}

std::shared_ptr<const EventData> ReadEvent(const std::string& name, const Json::Node& node) {
    if (!node.Is(Json::Kind::Object)) throw Json::Error("an event is an object");
    constexpr std::string_view known[] = {"length",    "loop", "switch", "parts", "input",
                                          "recording", "bus",  "volume", "range"};
    // A misspelt field costs the whole event, but not the bank: ReadBank logs the error and goes
    // on with the next event.
    for (const auto& [field, value] : node.Fields())
        if (std::ranges::find(known, field) == std::end(known)) throw Json::Error("unknown name \"" + field + "\"");
    auto event = std::make_shared<EventData>();
    event->name = name;
    event->id = SoundName(name).id;
    if (const auto& loop = node["loop"]) event->loops = loop.As<bool>();
    if (const auto& input = node["input"]) event->isInput = input.As<bool>();
    if (const auto& group = node["switch"]) event->group = SoundName(group.As<std::string>()).id;
    for (const auto& [part, length] : node["parts"].Fields())
        event->parts.push_back({part, SoundName(part).id, Milliseconds(length), {}});
    // An event without parts gets a single nameless one, so the list is never empty. An input has
    // no length of its own to read and gets 0.
    if (event->parts.empty()) event->parts.push_back({"", 0, event->isInput ? 0 : Milliseconds(node["length"]), {}});
    if (const auto& bus = node["bus"]) event->bus = bus.As<std::string>();
    if (const auto& volume = node["volume"]) event->volume = Clamp01(volume.As<float>());
    if (const auto& range = node["range"]) event->range = range.As<float>();
    const Json::Node& recording = node["recording"];
    // A recording is either an object with a file for each part's name, or one text that all parts
    // share.
    for (EventData::Part& part : event->parts)
        if (const Json::Node& own = recording.Is(Json::Kind::Object) ? recording[part.name] : recording)
            part.recording = own.As<std::string>();
    return event;
}

// The name of a bank that was given by number.
std::string NameOf(std::uint32_t id) {
    // A number can't be turned back into a name, so the name of each bank file is turned into its
    // number until one matches.
    for (const std::string& folder : Folders())
        for (const std::string& file : Folder::Files(folder, ".json", Folder::Depth::Direct, Folder::Names::Bare))
            if (const std::string name = Path::StemOf(file); SoundName(name).id == id) return name;
    return {};
}

Bank& BankOf(const SoundName& name) {
    // Makes the entry if there is none. A name that couldn't be found stays empty and is looked
    // for again at the next call.
    Bank& bank = banks[name.id];
    if (bank.name.empty()) bank.name = name.text.empty() ? NameOf(name.id) : std::string(name.text);
    return bank;
}

// Only a file that can't be understood is dropped; other errors pass straight through. The error
// is thrown on so that Load can log it.
Events ReadOrDrop(const std::string& path) try { return ReadBank(path); } catch (const Json::Error&) {

    DropDamaged(path);
    throw;
}

bool Load(Bank& bank) {
    if (bank.isLoaded) return true;
    try {
        if (bank.name.empty() || !Path::StaysBelow(bank.name)) throw Engine::Error("this is no bank's name");
        // The first file that exists decides. If reading it throws, the folders after it aren't
        // tried in this call.
        for (const std::string& folder : Folders()) {
            const std::string path = folder + bank.name + ".json";
            if (!File::Exists(path)) continue;
            bank.events = ReadOrDrop(path);
            bank.hasFailed = false;
            return bank.isLoaded = true;
        }
        throw Engine::Error("there is no such file in " + BankFolder());
    } catch (const std::exception& error) {
        // A bank that keeps failing is logged the first time only; a successful load clears the
        // mark, so a later failure is told again.
        if (!bank.hasFailed) Log::Error("sound bank \"" + bank.name + "\": " + error.what());
        bank.hasFailed = true;
        return false;
    }
}

SoundResult ResultOf(bool success) { return success ? SoundResult::Success : SoundResult::Failed; }

void TellResult(const BankCallback& onDone, std::uint32_t id, SoundResult result, const Value& cookie) {
    // The closure takes copies, so it doesn't depend on the caller's references, such as those
    // into the request list that LoadPendingBanks throws away.
    if (onDone) Tell([=] { onDone(id, result, 0, cookie); });
}

void ReleaseEvent(std::uint32_t id) {
    const auto found = preparedEvents.find(id);
    if (found == preparedEvents.end()) return;
    // PrepareBank lowers the same count, so it may already be zero here and must not go below.
    if (Bank& bank = banks[found->second.back()]; bank.preparations > 0) --bank.preparations;
    found->second.pop_back();
    if (found->second.empty()) preparedEvents.erase(found);
}

// Loads nothing: the event must be in a bank that has been read. The preparation is counted on the
// first such bank by number, which keeps it from being unloaded.
bool PrepareEvent(std::uint32_t id) {
    for (auto& [bankId, bank] : banks) {
        if (!bank.events.contains(id)) continue;
        ++bank.preparations;
        preparedEvents[id].push_back(bankId);
        return true;
    }
    return false;
}
} // namespace

std::string BankFolder() { return BanksIn(Path::DataFolder()); }

void DropDamaged(const std::string& path) {
    // Files outside BankFolder, such as the shipped ones, are left alone.
    if (!path.starts_with(BankFolder())) return;
    Log::Guard(path, [&] {
        // Read before deleting: if the read throws, the delete isn't reached and the file stays.
        File::ReadBytes(path);
        File::Delete(path);
    });
}

std::string RecordingFile(const std::string& name) {
    if (Path::StaysBelow(name))
        for (const std::string& folder : Folders())
            if (File::Exists(folder + name)) return folder + name;
    return {};
}

// Throws when the file as a whole can't be used, but a faulty event is only logged and left out.
// Of two events with the same number, the later one stays.
Events ReadBank(const std::string& path) {
    const Json::Node root = Json::Parse(File::ReadText(path));
    if (!root["events"].Is(Json::Kind::Object)) throw Json::Error("a bank has \"events\"");
    Events events;
    for (const auto& [name, node] : root["events"].Fields()) {
        try {
            const auto event = ReadEvent(name, node);
            events[event->id] = event;
        } catch (const std::exception& error) {
            Log::Error(path + ": " + name + ": " + error.what());
        }
    }
    return events;
}

double RecordingSeconds(const std::string& path) {
    // The first page tells the samples a second. Every page counts the samples up to its end.
    constexpr std::string_view page = "OggS";
    // The rate stands 12 bytes after the start of this packet: 1 for its type, 6 for "vorbis", 4
    // for the version and 1 for the channels.
    constexpr std::string_view firstPacket = "\x01vorbis";
    constexpr std::size_t countAt = 6;
    constexpr std::size_t rateAt = 12;
    const Bytes bytes = File::ReadBytes(path);
    const auto first = std::ranges::search(bytes, firstPacket);
    const auto last = std::ranges::find_end(bytes, page);
    if (first.empty() || last.empty()) throw Engine::Error(path + " is no Ogg Vorbis recording.");

    ByteReader reader(bytes);
    reader.Seek(static_cast<std::size_t>(first.begin() - bytes.begin()) + rateAt);
    const auto rate = reader.Read<std::uint32_t>();
    reader.Seek(static_cast<std::size_t>(last.begin() - bytes.begin()) + countAt);
    const auto samples = reader.Read<std::uint64_t>();
    if (rate == 0) throw Engine::Error(path + " is a broken recording.");
    // The last page's count is the total: 441000 samples at 44100 a second make 10 seconds.
    return static_cast<double>(samples) / rate;
}

// The shared pointer keeps the event alive for its holder even after its bank is unloaded or
// cleared.
std::shared_ptr<const EventData> FindEvent(std::uint32_t id) {
    for (const auto& [bankId, bank] : banks)
        if (const auto found = bank.events.find(id); found != bank.events.end()) return found->second;
    return nullptr;
}

SoundResult LoadBank(const SoundName& name, bool, bool) {
    if (!IsInitialized()) return SoundResult::Cancelled;
    Bank& bank = BankOf(name);
    // Counted before the load and kept if it fails, so a failed call also leaves a reference to
    // release.
    ++bank.references;
    return ResultOf(Load(bank));
}

void LoadBankLater(const SoundName& name, BankCallback onDone, Value cookie) {
    if (!IsInitialized()) return TellResult(onDone, name.id, SoundResult::Cancelled, cookie);
    // Counted now, though the file is read later: a release before LoadPendingBanks runs can bring
    // the counts to zero and cancel the request.
    ++BankOf(name).references;
    requests.push_back({name.id, std::move(onDone), std::move(cookie)});
}

void LoadPendingBanks() {
    // The list is emptied first, so a request added during the loop goes into a fresh list and
    // waits for the next call.
    for (const Request& request : std::exchange(requests, {})) {
        // If the bank was unloaded meanwhile, this makes an empty entry with both counts at zero,
        // which is answered as cancelled.
        Bank& bank = banks[request.id];
        const auto result = bank.IsWanted() ? ResultOf(Load(bank)) : SoundResult::Cancelled;
        TellResult(request.onDone, request.id, result, request.cookie);
    }
}

void ReleaseBank(const SoundName& name) {
    const auto found = banks.find(name.id);
    if (found != banks.end() && found->second.references > 0) --found->second.references;
}

bool IsBankHeld(const SoundName& name) {
    const auto found = banks.find(name.id);
    return found != banks.end() && found->second.references > 0;
}

void UnloadReleasedBanks() {
    // Until this runs, a released bank keeps its events, and loading it again needs no file.
    std::erase_if(banks, [](const auto& entry) { return !entry.second.IsWanted(); });
}

void ClearBanks() {
    // The counts and names stay, so a bank still held can be read again by the next Load.
    for (auto& [id, bank] : banks) {
        bank.events.clear();
        bank.isLoaded = false;
    }
}

SoundResult PrepareBank(Preparation what, const SoundName& name, BankCallback onDone, Value cookie) {
    if (!IsInitialized()) return SoundResult::Cancelled;
    if (what == Preparation::Load) {
        ++BankOf(name).preparations;
        requests.push_back({name.id, std::move(onDone), std::move(cookie)});
        // Success means only that the request is queued; how the load went is told to onDone.
        return SoundResult::Success;
    }
    const auto found = banks.find(name.id);
    const bool wasPrepared = found != banks.end() && found->second.preparations > 0;
    if (wasPrepared) --found->second.preparations;
    TellResult(onDone, name.id, ResultOf(wasPrepared), cookie);
    return ResultOf(wasPrepared);
}

SoundResult PrepareEvents(Preparation what, std::span<const SoundName> events, BankCallback onDone, Value cookie) {
    if (!IsInitialized()) return SoundResult::Cancelled;
    bool success = true;
    for (const SoundName& event : events) {
        // PrepareEvent stands before "&& success" so that the remaining events are still tried
        // after one fails. Those that worked stay prepared. Releasing an event that wasn't
        // prepared is no failure.
        if (what == Preparation::Release)
            ReleaseEvent(event.id);
        else
            success = PrepareEvent(event.id) && success;
    }
    TellResult(onDone, events.empty() ? 0 : events.front().id, ResultOf(success), cookie);
    return ResultOf(success);
}

SoundResult ReleasePreparedEvents() {
    // Each pass takes one preparation off the first event, and ReleaseEvent erases the entry with
    // its last one, so the loop ends.
    if (!IsInitialized()) return SoundResult::Cancelled;
    while (!preparedEvents.empty()) ReleaseEvent(preparedEvents.begin()->first);
    return SoundResult::Success;
}

SoundResult SetLanguage(std::string_view name) {
    if (!IsInitialized()) return SoundResult::Cancelled;
    const std::string wanted(name);
    const bool isKnown = std::ranges::find(languages, wanted) != languages.end() ||
                         (!wanted.empty() && Path::StaysBelow(wanted) &&
                          (Folder::Exists(BankFolder() + wanted) || Folder::Exists(ShippedBanks() + wanted)));
    // An unknown name leaves the language as it was. Banks already loaded keep their events; the
    // new folder counts from the next read, so ClearBanks has to come between.
    if (isKnown) language = wanted;
    return ResultOf(isKnown);
}

const std::string& Language() { return language; }

void AddLanguages(std::span<const std::string> names) { languages.insert(languages.end(), names.begin(), names.end()); }
} // namespace Engine::Sound
