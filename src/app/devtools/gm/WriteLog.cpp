/*
 * Turns a profiler table into a tab-separated text report with one row per function, sorted by
 * total time, giving averages per frame and each row's share of the whole.
 */
#include "app/devtools/gm/WriteLog.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"
#include <algorithm>

REGISTER(Game::WriteLog)

namespace Game {
void WriteLog::WriteTable(std::ostream& writer, const std::string& title, Profiler::Table& data,
                          std::int64_t totalFrame, float totalTime) {
    writer << std::string(43, '-') << title << std::string(46, '-') << "\n"
           << "函数名\t函数总调用次数\t函数最大耗时(ms)\t函数最小耗时(ms)\t函数帧平均耗时(ms)\t函数帧平均调用次数\t"
              "函数总耗时(ms)\t耗时占用百分比%\n";

    std::vector<std::shared_ptr<ConsumptionInfo>> rows;
    for (const auto& [id, info] : data)
        if (info) rows.push_back(info);
    // The rows share ownership of the entries, so these outlive the emptied table.
    data.clear();
    std::ranges::stable_sort(rows, std::greater(), &ConsumptionInfo::Time);

    // At least 1, so that a run without frames doesn't divide by zero.
    const std::int64_t frames = std::max<std::int64_t>(totalFrame, 1);
    for (const auto& info : rows) {
        info->AvgTime4Frame = info->Time / static_cast<float>(frames);
        info->AvgCount4Frame = static_cast<float>(info->Count / frames);
        // A time of 5 in a total of 20 gives 25; a total of zero gives 0.
        const float share = totalTime != 0 ? info->Time * 100 / totalTime : 0;
        writer << Engine::Text::Format("{0}\t{1}\t{2:N3}\t{3:N3}\t{4:N3}\t{5:N3}\t{6:N3}\t{7:N3}\n", info->FunctionName,
                                       info->Count, info->MaxTime, info->MinTime, info->AvgTime4Frame,
                                       info->AvgCount4Frame, info->Time, share);
    }
    writer << "\n\n";
}
} // namespace Game
