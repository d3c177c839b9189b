#include "app/devtools/build/SoundCheck.h"
#include "app/devtools/build/ContentFolder.h"
#include "core/Logger.h"
#include "core/text/TableText.h"
#include "engine/containers/OrderedMap.h"
#include "engine/io/File.h"
#include "engine/io/Log.h"
#include "engine/sound/Banks.h"
#include "engine/text/Json.h"
#include "engine/text/Text.h"
#include "game/config/tables/CsvFile.h"
#include <cmath>

namespace Game::SoundCheck {
using namespace Engine;

namespace {
constexpr double RoundingSeconds = 0.0011; // banks count milliseconds

// Returns a recording's path: beside its bank, or beside those that all languages share. Empty if there is none.
std::string FindRecording(const std::string& bank, const std::string& shared, const std::string& name) {
    for (const std::string& folder : {Path::FolderOf(bank) + "/", shared})
        if (File::Exists(folder + name)) return folder + name;
    return "";
}

std::string Seconds(double seconds) { return Text::Format("{0:0.###} s", seconds); }

// Returns what is wrong with the length of an event's part, or an empty text.
std::string ProblemOf(const Sound::EventData& event, const Sound::EventData::Part& part, const std::string& path) {
    if (path.empty()) return Text::Format("there is no recording \"{0}\"", part.recording);

    const double recorded = Sound::RecordingSeconds(path);
    const double length = part.length / 1000.0;
    if (event.loops && std::abs(std::remainder(length, recorded)) > RoundingSeconds)
        return Text::Format(
            "its length of {0} is no multiple of its recording's {1}, so that it jumps back in the middle",
            Seconds(length), Seconds(recorded));
    if (length < recorded - RoundingSeconds)
        return Text::Format("its length of {0} cuts off its recording of {1}", Seconds(length), Seconds(recorded));
    return "";
}

// Compares the songs' charts with the lengths of their events.
void CheckSongs(const OrderedMap<std::string, double>& seconds) {
    const CsvFile sounds = CsvFile::Load("Audio/audio.txt", 2);
    OrderedMap<int, std::string> events;
    for (int row = 0; row < sounds.Count(); ++row)
        events[sounds.Get<int>(row, "Id")] = sounds.Get<std::string>(row, "path");

    const CsvFile songs = CsvFile::Load("MiniGame/Music/all.txt", 2);
    for (int song = 0; song < songs.Count(); ++song) {
        const double* end = seconds.Find(events.Get(songs.Get<int>(song, "ZareID")));
        const std::string file = Text::Format("MiniGame/Music/{0}.txt", songs.Get<std::string>(song, "File"));
        if (!end || TableText::Load(file).empty()) continue; // which is told already

        const CsvFile chart = CsvFile::Load(file, 2);
        for (int note = 0; note < chart.Count(); ++note)
            if (const double time = chart.Get<float>(note, "Time") + chart.Get<float>(note, "Duration"); time > *end)
                Logger::Error("{0}:{1}: this note ends at {2}, but the music at {3}", file, chart.Line(note),
                              Seconds(time), Seconds(*end));
    }
}
} // namespace

void Run(const std::string& content, const std::vector<std::string>& fileNames) {
    OrderedMap<std::string, double> seconds; // of the events that end
    const std::string banks = Text::Format("AutoAudio/{0}/", Sound::PlatformName);
    const Json::Node info = ContentFolder::ReadJson(content + "/Setting/Audio/SoundbanksInfo.txt");
    const Json::Node& listed = info["eventIDName"];
    for (const std::string& name : fileNames) {
        if (!name.starts_with(banks) || !name.ends_with(".json")) continue;
        const std::string bank = content + "/" + name;
        Log::Guard(name, [&] {
            for (const auto& [id, event] : Sound::ReadBank(bank)) {
                if (!listed[Text::Of(id)])
                    Logger::Error("{0}: {1} isn't in Audio/SoundbanksInfo.txt, which tools/banks writes", name,
                                  event->name);
                if (!event->loops) seconds[event->name] = event->parts[0].length / 1000.0;
                for (const Sound::EventData::Part& part : event->parts) {
                    if (part.recording.empty()) continue;
                    const std::string path = FindRecording(bank, content + "/" + banks, part.recording);
                    const std::string problem = ProblemOf(*event, part, path);
                    if (!problem.empty()) Logger::Error("{0}: {1}: {2}", name, event->name, problem);
                }
            }
        });
    }
    CheckSongs(seconds);
}
} // namespace Game::SoundCheck
