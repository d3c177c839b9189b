/*
 * Reads the rhythm game's songs, charts, actions, combo scores and events from text tables, finds
 * rows by id and writes recorded charts back. Reading is lazy: LoadAllConfig fetches the song
 * list, Initialize adds the other tables, and a song reads its own chart on demand. Flags keep
 * these reads from repeating, and Destroy resets those of the tables. Actions, combos and events
 * are looked up in whatever is in memory, so Initialize has to come first. When recording,
 * BeginRecord prepares LstRecordMusic, and SaveRecored moves the result into the song and has it
 * written.
 */
#include "features/cafe/rhythm/GMusicLoader.h"
#include "core/Logger.h"
#include "engine/io/File.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"
#include "features/cafe/rhythm/GMiniMusicMgr.h"
#include "game/config/tables/CsvFile.h"
#include "game/package/Dir.h"
#include <algorithm>
#include <cmath>

namespace Game {
template <class Reader>
void GMusicLoader::Config::DescribeMembers(Reader& d) {
    MEMBERS(Config, Id, Nul, File, Players, ZareID, IsFree, GetFilePath, GetTapCount, Load, Save)
    d.Property("LstMusic", &Config::LstMusic, &Config::SetLstMusic);
}

template <class Reader>
void GMusicLoader::DescribeMembers(Reader& d) {
    using Loader = GMusicLoader;
    d.Constant("FilePath", FilePath);
    d.Property("FilePathAll", &Loader::FilePathAll);
    d.Property("FilePathAction", &Loader::FilePathAction);
    d.Property("FilePathCombo", &Loader::FilePathCombo);
    d.Property("FilePathEvent", &Loader::FilePathEvent);
    MEMBERS(GMusicLoader, dicConfig, dicAction, dicCombo, lstEvents, LstRecordMusic, Initialize, LoadAllConfig, Destroy,
            Cleanup, FindActionById, GetComboScore, SaveRecored, CanSave)
    d.Member("BeginRecord", Engine::Overload<void()>(&Loader::BeginRecord));
    // The two overloads share one name, so each is picked by its signature; the bare name would be
    // ambiguous.
    d.Member("BeginRecord", Engine::Overload<void(const Song&, float)>(&Loader::BeginRecord));
}

REGISTER(GMusicLoader)
REGISTER_AS(GMusicLoader::Config, "Game.GMusicLoader.Config")

namespace {
constexpr int RowsAboveNames = 2;
constexpr float MaxSongSeconds = 3600;

std::string TablesFolder() { return Engine::Path::AppFolder() + "/Setting/"; }

// Returns where a table is read from, or "" if the game doesn't run on its content's folder.
std::string FileOfTable(std::string_view path) {
    // The path has to begin with Dir::SettingPath: that many characters are cut off without a
    // comparison.
    return GMusicLoader::CanSave() ? TablesFolder() + std::string(path.substr(Dir::SettingPath.size())) : "";
}

// A note that no clock reaches would never go.
bool IsPlayable(const GMusicLoader::Music& note) {
    // Times of 0 and 3600 pass, 3600.5 doesn't, and NaN fails the comparisons. A duration of zero
    // or less passes, and is played as a tap.
    return note.Time >= 0 && note.Time <= MaxSongSeconds && note.Duration <= MaxSongSeconds &&
           !std::isnan(note.Duration);
}
} // namespace

std::string GMusicLoader::PathOf(const std::string& name) {
    return Engine::Text::Format("{0}/{1}.txt", FilePath, name);
}

std::string GMusicLoader::Config::GetFilePath() const {
    // Keeps the path inside the chart folder: "song" becomes
    // "Assets/_Game/Setting/MiniGame/Music/song.txt", while "../song" and "a/song" are refused.
    // The test for an empty name must come first, since front() needs a character.
    const bool isPlain = !File.empty() && File.find_first_of("/\\:") == std::string::npos && File.front() != '.';
    return isPlain ? PathOf(File) : "";
}

void GMusicLoader::Config::Load() {
    // The flag is set before the read, so a chart that fails to load stays empty and isn't tried,
    // or logged, on every call.
    if (std::exchange(isLoaded, true)) return;
    const std::string path = GetFilePath();
    if (path.empty()) {
        Logger::Error("Song {0} names no chart: \"{1}\"", Id, File);
        return;
    }
    lstMusic = CsvFile::Load<Music>(path, RowsAboveNames);
    const auto broken = std::erase_if(lstMusic, [](const auto& note) { return !IsPlayable(*note); });
    // Checked after the impossible notes have gone, so that these alone don't count as disorder.
    // Both BeginRecord and GMusicLogic's spawning stop at the first note that is too late, and
    // would lose notes in an unsorted chart.
    const bool isSorted = std::ranges::is_sorted(lstMusic, {}, &Music::Time);
    if (broken != 0) Logger::Error("{0}: {1} notes have impossible times.", path, broken);
    if (isSorted) return;
    Logger::Error("{0}: the notes aren't in the order of their times.", path);
    // Stable, so notes with equal times keep their order in the file.
    std::ranges::stable_sort(lstMusic, {}, &Music::Time);
}

const GMusicLoader::Chart& GMusicLoader::Config::LstMusic() {
    Load();
    return lstMusic;
}

void GMusicLoader::Config::SetLstMusic(Chart value) {
    lstMusic = std::move(value);
    // Keeps a later Load from replacing this chart with the one on disk.
    isLoaded = true;
}

int GMusicLoader::Config::GetTapCount() const {
    int count = 0;
    // Doesn't load the chart: before Load the count is 0. At an interval of 0.15, a tap and a hold
    // of 0.5 s make 1 + 4 = 5.
    for (const auto& note : lstMusic) count += GMiniMusicMgr::TicksOf(note->Duration);
    return count;
}

bool GMusicLoader::Config::Save() const {
    const std::string path = GetFilePath();
    // A chart that was never read is refused, as saving it would replace the file with an empty
    // one.
    if (!isLoaded || path.empty()) return false;
    const std::string file = FileOfTable(path);
    if (file.empty()) {
        Logger::Error("{0} can't be saved: the game doesn't run on its content's folder.", path);
        return false;
    }
    return CsvFile::Save<Music>(lstMusic, Music::GetTypeInfo(), file, /*withTypes=*/true);
}

const GMusicLoader::Table<GMusicLoader::Config>& GMusicLoader::LoadAllConfig() {
    if (!std::exchange(hasSongs, true)) dicConfig = CsvFile::Load<int, Config>(FilePathAll(), "Id", RowsAboveNames);
    return dicConfig;
}

void GMusicLoader::Initialize() {
    LoadAllConfig();
    if (std::exchange(hasOthers, true)) return;
    dicAction = CsvFile::Load<int, GMusicLoaderAction>(FilePathAction(), "Id", RowsAboveNames);
    dicCombo = CsvFile::Load<int, GMusicLoaderCombo>(FilePathCombo(), "Id", RowsAboveNames);
    lstEvents = CsvFile::Load<GMusicLoaderEvent>(FilePathEvent(), RowsAboveNames);
    const auto withoutTime = std::erase_if(lstEvents, [](const auto& event) { return event->Time.empty(); });
    if (withoutTime != 0) Logger::Error("{0}: {1} events have no time.", FilePathEvent(), withoutTime);
}

// Songs held elsewhere stay alive with their charts, but the next load creates new objects, so old
// and new pointers to the same id differ. LstRecordMusic is left alone.
void GMusicLoader::Destroy() {
    dicConfig.clear();
    dicAction.clear();
    dicCombo.clear();
    lstEvents.clear();
    hasSongs = hasOthers = false;
}

GMusicLoader::Song GMusicLoader::FindSong(int id) { return LoadAllConfig().Get(id); }

GMusicLoader::Action GMusicLoader::FindActionById(int ctrlId) const {
    const Action action = dicAction.Get(ctrlId);
    if (!action) Logger::Error("【MusicGame】 can not find action: {0}", ctrlId);
    return action;
}

int GMusicLoader::GetComboScore(int id) const {
    if (id < 1) return 0;
    // An id that isn't in the table, even one in a gap, takes the row with the highest id: with
    // rows 1, 2 and 5, both 3 and 9 get the score of row 5.
    if (const auto row = dicCombo.Get(id)) return row->Score;
    const auto last = std::ranges::max_element(dicCombo, {}, [](const auto& entry) { return entry.first; });
    return last == dicCombo.end() || last->first < 1 ? 0 : last->second->Score;
}

std::vector<std::shared_ptr<GMusicLoaderEvent>> GMusicLoader::EventsOf(int song) const {
    std::vector<std::shared_ptr<GMusicLoaderEvent>> events;
    std::ranges::copy_if(lstEvents, std::back_inserter(events), [&](const auto& one) { return one->MusicId == song; });
    return events;
}

bool GMusicLoader::CanSave() { return Engine::Folder::Exists(TablesFolder()); }

void GMusicLoader::BeginRecord() { LstRecordMusic.clear(); }

void GMusicLoader::BeginRecord(const Song& config, float startTime) {
    BeginRecord();
    if (!config) return;
    for (const auto& note : config->LstMusic()) {
        // Relies on the chart's order. A note at exactly startTime is kept: from 10, the note at
        // 10 is copied and the one at 10.2 ends the loop.
        if (note->Time > startTime) break;
        // Cloned, so that changes to the recording don't reach the song's own notes.
        LstRecordMusic.push_back(note->Clone());
    }
}

bool GMusicLoader::SaveRecored(const Song& config) {
    if (!config) return false;
    // The song takes over the recording in memory even if writing it then fails.
    config->SetLstMusic(LstRecordMusic);
    return config->Save();
}
} // namespace Game
