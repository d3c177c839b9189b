#include "testing/GameTest.h"
#include "engine/io/File.h"
#include "sample/Content.h"
#include "sample/Services.h"
#include <filesystem>

namespace Testing {
using namespace Engine;
namespace fs = std::filesystem;

GameTest::GameTest() : content(Path::DataFolder() + "/content") {
    const fs::path sample = fs::absolute("content");
    for (const auto& entry : fs::recursive_directory_iterator(sample)) {
        const fs::path link = content / entry.path().lexically_relative(sample);
        if (entry.is_directory())
            fs::create_directories(link);
        else
            fs::create_symlink(entry.path(), link);
    }
    Content::UseFolder(content, Path::DataFolder() + "/data");
}

void GameTest::AddFile(const std::string& path, std::string_view text) {
    const std::string file = content + "/" + path;
    Folder::Create(Path::FolderOf(file));
    File::Delete(file); // the link, so that the sample's own file stays as it is
    File::Write(file, text);
}

void GameTest::AddRow(const std::string& table, const std::vector<std::pair<std::string, std::string>>& cells) {
    const std::string path = "Setting/" + table;
    std::vector<std::string> lines = File::ReadLines(content + "/" + path);
    const std::string& key = cells.at(0).first;
    // The header is the last line that names the key column; lines of types and explanations stand above it.
    const auto header = std::find_if(lines.rbegin(), lines.rend(), [&](const std::string& line) {
        return std::ranges::count(Text::Split(line, "\t"), key) > 0;
    });
    ASSERT_TRUE(header != lines.rend()) << table << " has no column " << key;

    std::vector<std::string> columns = Text::Split(*header, "\t");
    std::vector<std::string> row(columns.size());
    for (const auto& [name, value] : cells) {
        const std::size_t column = std::ranges::find(columns, name) - columns.begin();
        if (column == columns.size()) {
            columns.push_back(name);
            row.emplace_back();
        }
        row[column] = value;
    }

    *header = Text::Join(columns, "\t");
    lines.push_back(Text::Join(row, "\t"));
    AddFile(path, Text::Join(lines, "\n") + "\n");
}

void GameTest::StartServices() { ASSERT_TRUE(Services::Start()); }

void GameTest::RunLua(std::string_view statements) { Scripts().Run(statements, "test"); }

Engine::Lua& GameTest::Scripts() {
    if (!Game::Lua::IsInit()) Game::Lua::Initialize();
    return *Game::Lua::lua;
}
} // namespace Testing
