/*
 * Holds UI windows to limits read from a tab-separated config, and logs an error for a window that
 * exceeds its own. Opening fills a table from window name to limit, in which CheckRaycast looks up
 * the window it is given. The file is read only at that moment, so a new path takes effect at the
 * next opening.
 */
#include "app/devtools/Gate.h"
#include "app/devtools/panels/ImageStatistic.h"
#include "core/Logger.h"
#include "engine/io/File.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"
#include "engine/ui/Image.h"
#include "engine/ui/UiText.h"
#include <algorithm>
#include <filesystem>

REGISTER(Game::RaycastTargetStatistic)

namespace Game {
using namespace Engine;

namespace {
constexpr std::string_view LimitColumn = "RaycastTargetCnt";

// A carriage return from a Windows line end would stick to the last cell, and a heading there
// would no longer match LimitColumn.
std::vector<std::string> CellsOf(const std::string& line) { return Text::Split(Text::Replace(line, "\r", ""), "\t"); }

template <class T>
int CountHitTargets(const Ref<SceneObject>& ui) {
    const auto all = ui->AllBelow<T>(Include::Inactive);
    return static_cast<int>(std::ranges::count_if(all, [](const Ref<T>& part) { return part->takesHits; }));
}
} // namespace

void RaycastTargetStatistic::SetIsOpen(bool value) {
    // A refused opening leaves isOpen and the limits as they were. Closing asks no permission.
    if (value && !DevTools::Allow("RaycastTargetStatistic")) return;
    isOpen = value;
    if (value) {
        Initialize();
        Logger::Warn("RaycastTarget统计：功能开启成功！");
    } else {
        Logger::Warn("RaycastTarget统计：关闭此功能！");
        raycastTargetCnt.Clear();
    }
}

void RaycastTargetStatistic::SetUIConfigPath(const std::string& path) {
    uiConfigPath = path;
    raycastTargetCnt.Clear();
}

void RaycastTargetStatistic::Initialize() {
    raycastTargetCnt.Clear();
    const std::string path = std::filesystem::absolute(uiConfigPath).string();
    if (!File::Exists(path)) {
        Logger::Error("RaycastTarget统计：读取失败，{0}文件不存在！", path);
        return;
    }

    const auto lines = File::ReadLines(path);
    if (lines.size() < 2) return;
    const auto names = CellsOf(lines[1]);
    // Without the column this is names.size(), and ReadLimit then skips each row that has no more
    // cells than the heading row.
    const auto column = static_cast<std::size_t>(std::ranges::find(names, LimitColumn) - names.begin());
    for (std::size_t i = 2; i < lines.size(); ++i) ReadLimit(CellsOf(lines[i]), column);
}

void RaycastTargetStatistic::ReadLimit(const std::vector<std::string>& cells, std::size_t column) {
    // The column test comes first: it proves that there is at least one cell, so cells[0] can be
    // read.
    if (column >= cells.size() || cells[column].empty() || cells[0].empty()) return;

    const auto limit = Text::Try<int>(cells[column]);
    if (!limit)
        Logger::Error("RaycastTarget统计：参数包含非数字");
    else if (*limit < 0)
        Logger::Error("RaycastTarget统计：参数为负值");
    else
        raycastTargetCnt.Add(cells[0], *limit);
}

void RaycastTargetStatistic::CheckRaycast(const Ref<SceneObject>& ui) {
    const int* limit = isOpen && ui ? raycastTargetCnt.Find(ui->Name()) : nullptr;
    if (!limit) return;

    const int count = static_cast<int>(ui->AllBelow<Image>(Include::Inactive).size()) + CountHitTargets<RawImage>(ui) +
                      CountHitTargets<UiText>(ui);
    // The limit itself is allowed: with a limit of 5, a count of 5 is silent and 6 is logged.
    if (count > *limit)
        Logger::Error("RaycastTarget统计：界面{0}中控件Raycast Target总数为{1}，超过最大值{2}", ui->Name(), count,
                      *limit);
}
} // namespace Game
