#pragma once
#include "engine/containers/OrderedMap.h"
#include "game/config/records/Sound.h"
#include <memory>
#include <string>
#include <vector>

namespace Game {
// The tables of the rhythm game, and the charts of its songs. What can't be read is logged, and is empty.
class GMusicLoader {
  public:
    using Music = GMusicLoaderMusic;
    using Chart = std::vector<std::shared_ptr<Music>>;
    using Action = std::shared_ptr<GMusicLoaderAction>;
    template <class Row>
    using Table = Engine::OrderedMap<int, std::shared_ptr<Row>>;

    static constexpr std::string_view FilePath = "Assets/_Game/Setting/MiniGame/Music";

    // A song: a row of "all.txt".
    class Config {
      public:
        int Id = 0;
        std::string Nul;                       // for scripts
        std::string File;                      // of its chart, without folder and ending
        std::vector<std::vector<int>> Players; // by stand: girl, model, and her actions during, before and after it
        int ZareID = 0;                        // for scripts
        bool IsFree = false;                   // for scripts

        std::string GetFilePath() const; // empty if the table names no plain file
        void Load();                     // its chart, once

        const Chart& LstMusic();

        void SetLstMusic(Chart value);

        // How often a full play is judged: once for a tap, and for each tick of a hold.
        int GetTapCount() const;
        // Writes the chart to its file. Returns false if it couldn't, and the old file is still there. For developers
        // with the content's folder only.
        bool Save() const;

        DESCRIBE_CLASS(Config, ()); // in the source

      private:
        Chart lstMusic;
        bool isLoaded = false;
    };

    using Song = std::shared_ptr<Config>;

    Chart LstRecordMusic; // what is being recorded

    void Initialize(); // reads what isn't there yet
    const Table<Config>& LoadAllConfig();
    void Destroy(); // forgets the tables

    void Cleanup() { Destroy(); }

    Song FindSong(int id);                   // null for an unknown one, which isn't logged
    Action FindActionById(int ctrlId) const; // null for an unknown one
    // Returns the score of a combo. Beyond the table, its last row holds.
    int GetComboScore(int id) const;
    std::vector<std::shared_ptr<GMusicLoaderEvent>> EventsOf(int song) const; // by time

    void BeginRecord();
    // Keeps the song's notes up to a time.
    void BeginRecord(const Song& config, float startTime);
    bool SaveRecored(const Song& config);
    static bool CanSave(); // false if the tables are read from packages

    static std::string FilePathAll() { return PathOf("all"); }

    static std::string FilePathAction() { return PathOf("animation"); }

    static std::string FilePathCombo() { return PathOf("combo"); }

    static std::string FilePathEvent() { return PathOf("events"); }

    DESCRIBE_CLASS(GMusicLoader, ()); // in the source

  private:
    static std::string PathOf(const std::string& name);

    Table<Config> dicConfig;
    Table<GMusicLoaderAction> dicAction;
    Table<GMusicLoaderCombo> dicCombo;
    std::vector<std::shared_ptr<GMusicLoaderEvent>> lstEvents;
    bool hasSongs = false;
    bool hasOthers = false;
};
} // namespace Game
