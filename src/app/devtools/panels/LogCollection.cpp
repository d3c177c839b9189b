/*
 * Files the errors logged while comics run under the comic's script and writes them out as a
 * table. Started subscribes to the log, MyLogCallback lets only errors through to ErrorCollection,
 * and LogCollectionCartoon keeps them in static members, so they outlast the component until
 * OnInit clears them.
 */
#include "app/devtools/panels/LogCollection.h"
#include "app/devtools/Gate.h"
#include "engine/io/File.h"
#include "engine/reflect/Register.h"
#include "features/story/script/Section.h"
#include <algorithm>

REGISTER(LogCollection, LogCollectionCartoon)

using namespace Engine;

void LogCollection::Started() {
    if (!Game::DevTools::Admit(*this)) return;
    const auto hear = [this](std::string_view condition, std::string_view stackTrace, Kind type) {
        MyLogCallback(condition, stackTrace, type);
    };
    listener = Log::Listener(hear, Log::Hears::MainThread);
}

// The callback holds a bare pointer to this component, so it has to be off before the component is
// gone.
void LogCollection::Destroyed() { listener.Remove(); }

void LogCollection::MyLogCallback(std::string_view condition, std::string_view stackTrace, Kind type) {
    if (type == Kind::Error) ErrorCollection(condition, stackTrace, type);
}

void LogCollectionCartoon::OnInit() {
    dicError.clear();
    filter = {"Try to send message"};
    fileRunNow.clear();
}

bool LogCollectionCartoon::IsFilter(std::string_view log) {
    return std::ranges::any_of(filter, [log](const std::string& part) { return log.find(part) != log.npos; });
}

void LogCollectionCartoon::ErrorCollection(std::string_view condition, std::string_view, Kind) {
    // The script's name is read as the error arrives: left unchanged, the next comic's errors
    // would be filed under the former one.
    if (fileRunNow.empty() || IsFilter(condition)) return;
    dicError[fileRunNow].push_back(Game::Cartoon::Section::cmdNow + "\t" + std::string(condition));
}

void LogCollectionCartoon::Save2File() {
    if (!Game::DevTools::Allow("The report on comics")) return;
    std::string table = "文件名\t报错指令\t报错详情\n";
    for (const auto& [file, errors] : dicError)
        for (const std::string& error : errors) table += file + "\t" + error + "\n";
    Folder::Create(Path::FolderOf(resultPath));
    File::Write(resultPath, table);
}
