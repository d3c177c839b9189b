#pragma once
#include <string>

// The player's settings, by key: whole numbers, floats and texts that outlive the run. A write counts at once for later
// reads; it reaches the disk with Save, within seconds while the game runs, and when it ends. Any thread may call.
namespace Engine::Settings {
// The default is also returned when the key holds a value of another kind.
int GetInt(const std::string& key, int otherwise = 0);
float GetFloat(const std::string& key, float otherwise = 0);
std::string GetText(const std::string& key, const std::string& otherwise = "");
void SetInt(const std::string& key, int value);
void SetFloat(const std::string& key, float value);
void SetText(const std::string& key, const std::string& value);

bool Has(const std::string& key);
void Delete(const std::string& key);
void DeleteAll();
void Save();
// From now on nothing reaches the disk: the program only reads a folder that belongs to another one.
void StopSaving();
} // namespace Engine::Settings
