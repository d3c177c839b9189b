/*
 * Reads tables of mouth shapes from comma separated text and works out the shape for a moment in
 * time. GetDatas takes a file's rows from dicConfig, or loads and parses them once, and GetData
 * blends two neighbouring rows. Parse also leaves the raw cells in arrayData for getString, getInt
 * and Number. These therefore see the text that was parsed last, and a file answered from
 * dicConfig doesn't change that.
 */
#include "features/live2d/lipsync/CRIDataConfig.h"
#include "engine/io/File.h"
#include "engine/io/Log.h"
#include "engine/math/Arithmetic.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"
#include "game/assets/Assets.h"
#include <cmath>

namespace Game {
using namespace Engine;

// GetData is described apart from the rest, because its name alone stands for two functions; each
// is picked by its signature.
template <class Reader>
void CRIDataConfig::DescribeMembers(Reader& d) {
    using Self = CRIDataConfig;
    MEMBERS(Self, GetInstance, defaultPath, Load, GetDatas, loadFile, getString, getInt, Clear)
    d.Member("GetData", Overload<Row(const std::string&, float)>(&Self::GetData));
    d.Member("GetData", Overload<Row(const Rows&, float)>(&Self::GetData));
}

REGISTER(CRIDataConfig::CRIData, CRIDataConfig)

static constexpr std::size_t HeaderLines = 3;

const std::shared_ptr<CRIDataConfig>& CRIDataConfig::GetInstance() {
    static const auto instance = std::make_shared<CRIDataConfig>();
    return instance;
}

bool CRIDataConfig::Load(const std::string& path) { return GetDatas(path) != nullptr; }

CRIDataConfig::Rows CRIDataConfig::GetDatas(const std::string& path) {
    const std::string& file = path.empty() ? defaultPath : path;
    if (const Rows* known = dicConfig.Find(file)) return *known;
    if (!Path::StaysBelow(file)) return nullptr;
    const std::string text = Assets::LoadText(file);
    // An empty text isn't remembered, so the next call tries to load it again. A text without one
    // good row is kept as an empty table.
    return text.empty() ? nullptr : dicConfig[file] = Parse(text);
}

// The cells in their order of the file.
static bool ReadRow(const std::vector<std::string>& cells, CRIDataConfig::CRIData& row) {
    std::size_t column = 0;
    const auto read = [&]<class T>(T& value) {
        const auto number = column < cells.size() ? Text::Try<T>(cells[column]) : std::nullopt;
        if (number) value = *number;
        ++column;
        return number && std::isfinite(static_cast<float>(*number));
    };
    // The order here must be that of the columns, as each read moves one cell on. The chain stops
    // at the first cell that is missing, no number or not finite, and Parse then drops the whole
    // row.
    return read(row.frame) && read(row.msec) && read(row.width) && read(row.height) && read(row.tongue) &&
           read(row.A) && read(row.I) && read(row.U) && read(row.E) && read(row.O) && read(row.Vol);
}

CRIDataConfig::Rows CRIDataConfig::Parse(const std::string& text) {
    const auto rows = std::make_shared<std::vector<CRIData>>();
    arrayData.clear();
    std::size_t number = 0;
    for (const std::string& line : Text::Split(text, "\n", Text::Empty::Drop)) {
        const std::string trimmed(Text::Trim(line));
        // Blank lines aren't counted, so the header is the first three lines with content.
        if (trimmed.empty() || number++ < HeaderLines) continue;
        // Stored before the check, so a bad line is in arrayData but not in rows. If the second
        // data line is bad, the third is number 2 here and number 1 there.
        const auto& cells = arrayData.emplace_back(Text::Split(trimmed, ","));
        CRIData row;
        if (ReadRow(cells, row))
            rows->push_back(row);
        else
            Log::Error("cri config ' data error. " + trimmed);
    }
    return rows;
}

CRIDataConfig::Row CRIDataConfig::GetData(const Rows& rows, float time) {
    constexpr float rowsPerSecond = 60;
    const float at = time * rowsPerSecond;
    // Written as a negation so that a time that is not a number fails too. An empty table always
    // returns here, which keeps size() - 1 below from wrapping around.
    if (!rows || !(at >= 0) || at >= static_cast<float>(rows->size())) return nullptr;
    const auto low = static_cast<std::size_t>(at);
    const CRIData& before = (*rows)[low];
    // A time of 0.025 gives 1.5, halfway between rows 1 and 2. The last row is blended with
    // itself.
    const CRIData& after = (*rows)[std::min(low + 1, rows->size() - 1)];
    const float share = at - static_cast<float>(low);

    // Starts as a copy of the earlier row, so the fields that aren't blended, such as tongue and
    // Vol, jump from row to row.
    const auto mouth = std::make_shared<CRIData>(before);
    for (const auto part :
         {&CRIData::width, &CRIData::height, &CRIData::A, &CRIData::I, &CRIData::U, &CRIData::E, &CRIData::O})
        (*mouth).*part = Lerp(before.*part, after.*part, share);
    return mouth;
}

void CRIDataConfig::loadFile(const std::string& path, const std::string& fileName) {
    const std::string file = Path::Below(Path::DataFolder() + "/", path + "/" + fileName);
    const bool exists = File::Exists(file);
    Log::Info(exists ? "File Find in " + file : "File cannot find ! ");
    // The rows are dropped and dicConfig isn't touched; what counts here is the new content of
    // arrayData.
    if (exists) Parse(File::ReadText(file));
}

// Row 0 is the first line after the header. A place outside the table gives an empty string.
std::string CRIDataConfig::getString(int row, int col) const {
    if (row < 0 || row >= std::ssize(arrayData)) return "";
    const auto& cells = arrayData[std::size_t(row)];
    return col < 0 || col >= std::ssize(cells) ? "" : cells[std::size_t(col)];
}

// A cell that is missing or no integer reads as 0, just like a written 0.
int CRIDataConfig::getInt(int row, int col) const { return Text::Try<int>(getString(row, col)).value_or(0); }

float CRIDataConfig::Number(int row, int col) const { return Text::Try<float>(getString(row, col)).value_or(0); }
} // namespace Game
