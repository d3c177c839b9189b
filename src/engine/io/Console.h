#pragma once
#include <string>
#include <string_view>

namespace Engine::App {
void Write(std::string_view text);      // on standard output
void WriteError(std::string_view text); // on standard error
void WriteLine(std::string_view text = "");
// Writes a line that the next one replaces. Only a terminal shows it.
void WriteProgress(std::string_view text);
void LogToOutput(); // the log goes to standard output from now on, not to standard error
// From now on the program goes on without a log when whoever reads its output goes away, or stops reading.
void OutliveReaders();
void ShowFolder(const std::string& path); // in the desktop's file browser; throws where there is none
} // namespace Engine::App
