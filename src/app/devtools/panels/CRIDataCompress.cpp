/*
 * Rounds the numbers in the .csv tables of one folder and writes each changed table as .txt,
 * leaving the source as it was. CompressCRILines does the rounding, and its result decides whether
 * a file is written.
 */
#include "app/devtools/panels/CRIDataCompress.h"
#include "core/Logger.h"
#include "engine/io/File.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"
#include <cmath>

REGISTER(CRIDataCompress)

using namespace Engine;
using Game::Logger;

namespace {
constexpr std::string_view Separator = ", ";

std::string Rounded(const std::string& cell) {
    // Only cells with a decimal point are tried, and text that is no number stays: 3.14159 becomes
    // 3.14.
    const auto number = cell.find('.') != cell.npos ? Text::Try<double>(cell) : std::nullopt;
    return number ? Text::Of(std::round(*number * 100) / 100) : cell;
}

std::string RoundLine(const std::string& line) {
    auto cells = Text::Split(line, Separator);
    // A single cell means that the separator didn't occur, so the line may use bare commas.
    if (cells.size() == 1) cells = Text::Split(line, ",");

    const auto before = cells;
    for (std::string& cell : cells) cell = Rounded(cell);
    // An untouched line is returned as it was. Joining it again would turn bare commas into ", "
    // and pass for a change.
    return cells == before ? line : Text::Join(cells, Separator);
}
} // namespace

bool CRIDataCompress::CompressCRILines(std::vector<std::string>& lines) {
    bool hasChanged = false;
    for (std::string& line : lines) {
        if (Text::Trim(line).starts_with("//")) continue;
        std::string rounded = RoundLine(line);
        hasChanged |= rounded != line;
        line = std::move(rounded);
    }
    return hasChanged;
}

void CRIDataCompress::CompressCRIData() {
    const std::string folder = "Assets/_Game/Setting/Live2D/cri/";
    const auto files = Folder::Files(folder, ".csv");
    Logger::Info("{0}' files: {1}", folder, Text::Join(files, ","));
    for (const std::string& file : files) {
        auto lines = File::ReadLines(file);
        if (!CompressCRILines(lines)) continue;
        const std::string output = Path::WithEnding(file, ".txt");
        Logger::Warn("saveFile:{0}", output);
        File::WriteLines(output, lines, File::PlatformLineEnd);
    }
}
