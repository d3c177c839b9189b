#pragma once
#include "engine/containers/OrderedMap.h"
#include <mutex>
#include <optional>
#include <string>

namespace Game::Update {
// The file "updatersave.data" behind UpdaterDB: a line "key#value" for each flag. Any thread may call.
class UpdaterSave {
  public:
    // Reads the file. The first one takes over the flags that stand in the player's settings.
    UpdaterSave();

    void Load();
    // Replaces the file in one step. A failure is logged, and the values stay.
    void Save() const;
    // Forgets all values; the file stays until the next Save.
    void Clear();

    std::optional<std::string> GetValue(const std::string& key) const;
    std::string GetString(const std::string& key, const std::string& defaultValue) const;
    void SetString(const std::string& key, std::string value);
    int GetInt(const std::string& key, int defaultValue) const;
    void SetInt(const std::string& key, int value);

  private:
    void TakeOverSettings();

    const std::string path;
    mutable std::mutex lock; // guards the values and the file
    Engine::OrderedMap<std::string, std::string> values;
};
} // namespace Game::Update
