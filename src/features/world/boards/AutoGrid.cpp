/*
 * Turns the markers below a road object into a list of board cells and completes the name of the
 * file for them.
 */
#include "features/world/boards/AutoGrid.h"
#include "core/Logger.h"
#include "engine/reflect/Register.h"
#include "features/world/boards/GridMapMgr.h"

namespace Game {
REGISTER(AutoGrid)

void AutoGrid::Generate() {
    if (!road) {
        Logger::Error("未指定road节点无法生成地图信息");
        return;
    }

    // A second run replaces the list instead of adding to it.
    poslst.clear();
    for (const auto& marker : road->Children()) {
        Engine::Int2 cell;
        GridMapMgr::GetGridInfo(marker->Position(), cell.x, cell.y);
        poslst.push_back(cell);
    }
}

void AutoGrid::Writefile() {
    if (poslst.empty()) Logger::Error("未生成地图配置信息! 请先生成地图配置");
    if (customPath.find_first_not_of(" \t\r\n") == std::string::npos) Logger::Error("请指定配置保存文件名");
    // An existing ending is kept, so repeated calls do not pile up endings.
    if (!customPath.ends_with(".txt")) customPath += ".txt";
}
} // namespace Game
