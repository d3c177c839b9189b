#pragma once
#include "engine/sound/Sound.h"
#include <functional>
#include <memory>
#include <span>
#include <unordered_map>

// Banks say which sound events there are. Each is a file in the bank folder, or in the present language's folder within
// it ("AutoAudio/Windows/English(US)/Voice.json"):
//
//     {"events": {
//       "Play_Hit":    {"length": 0.8},
//       "Play_Rain":   {"length": 12, "loop": true},
//       "Play_Battle": {"loop": true, "switch": "Mood", "parts": {"Calm": 60, "Boss": 42.5}},
//       "Play_Radio":  {"input": true}
//     }}
//
// Lengths are in seconds. An event with parts plays the one that its switch or state names, and begins with the first.
// What is heard of it (engine/loudspeaker) are Ogg Vorbis files beside the bank:
//
//       "Play_Hit":    {"length": 0.8, "recording": "hit.ogg", "bus": "Sound", "volume": 0.5, "range": 60}
//       "Play_Battle": {…, "recording": {"Calm": "calm.ogg", "Boss": "boss.ogg"}, "bus": "Music"}
//
// Music that loops needs a length that is a multiple of its recording's; else it jumps back in the middle of it.
namespace Engine::Sound {
struct EventData {
    struct Part {
        std::string name;
        std::uint32_t id = 0;
        int length = 0;        // milliseconds
        std::string recording; // what a loudspeaker plays; none is silent
    };

    std::string name;
    std::uint32_t id = 0, group = 0; // the switch or state that chooses the part
    std::vector<Part> parts;         // at least one
    bool loops = false, isInput = false;
    std::string bus;  // the parameter that scales its volume, from 0 to 100
    float volume = 1; // of its recording, from 0 to 1
    float range = 0;  // metres from its object at which it fades away; 0 is heard everywhere
};

std::shared_ptr<const EventData> FindEvent(std::uint32_t id); // in the loaded banks

using Events = std::unordered_map<std::uint32_t, std::shared_ptr<const EventData>>;
// Reads a bank's file without loading it. Logs each event that has a mistake and leaves it out; throws if there is no
// list of events at all.
Events ReadBank(const std::string& path);
// Returns the seconds that an Ogg Vorbis file plays, as its frame says. Throws if it is none.
double RecordingSeconds(const std::string& path);

inline constexpr std::string_view PlatformName = "Windows"; // as the unpacker of sound bundles has it
std::string RecordingFile(const std::string& name); // among the banks, those of the language first; "" if missing
std::string BankFolder();                           // below the data folder; a shipped one stands in for it
// Deletes a file of the bank folder that has proved to be damaged, so that whoever fills the folder brings it anew. A
// file that can't be read just now stays.
void DropDamaged(const std::string& path);

// Banks are counted by name. The first reference loads, later ones only count, or try again what failed. A bank holds
// no samples, so there is nothing to decode.
SoundResult LoadBank(const SoundName& bank, bool decode = false, bool keepDecoded = false);
using BankCallback = Callback<void(std::uint32_t id, SoundResult result, int memoryPool, const Value& cookie)>;
void LoadBankLater(const SoundName& bank, BankCallback onDone, Value cookie = {});
void ReleaseBank(const SoundName& bank); // the last reference queues the unloading
bool IsBankHeld(const SoundName& bank);
void UnloadReleasedBanks(); // also once a frame
void ClearBanks();          // unloads all. The references stay counted, and the next one loads again

// Banks can also be got ready ahead of their use, and released again. Preparing an event keeps the loaded bank that it
// stands in. The result is told later.
enum class Preparation : bool { Load, Release };
SoundResult PrepareBank(Preparation what, const SoundName& bank, BankCallback onDone = {}, Value cookie = {});
SoundResult PrepareEvents(Preparation what, std::span<const SoundName> events, BankCallback onDone = {},
                          Value cookie = {});
SoundResult ReleasePreparedEvents();

// An unknown language leaves the present one as it was. Known are those that have a folder among the banks, and those
// told here.
SoundResult SetLanguage(std::string_view name);
const std::string& Language();
void AddLanguages(std::span<const std::string> names);

// For the rest of the folder.
void LoadPendingBanks();
void Tell(std::function<void()> callback); // at the next delivery
} // namespace Engine::Sound
