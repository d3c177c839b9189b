/*
 * Records the calls that scripts make while the switch is on, then writes two text reports from
 * them. The hook feeds two shared stores, a list in call order and a count for each name; one
 * report prints the list, the other the counts after sorting them. A separate class lists the
 * types of the Game namespace, less some exceptions.
 */
#include "core/LuaCallVelorLog.h"
#include "engine/io/Console.h"
#include "engine/io/File.h"
#include "engine/io/Log.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"
#include <algorithm>

REGISTER(Game::LuaCallVelorLog, Game::LuaHotfixCfg)

namespace Text = Engine::Text;

namespace Game {
bool LuaCallVelorLog::isOpenLuaCallVelorCalculate = false;
int LuaCallVelorLog::LuaCallVelorCalculateNum = 0;
std::vector<std::string> LuaCallVelorLog::ListLuaCallVelorMethod;
Engine::OrderedMap<std::string, int> LuaCallVelorLog::DicLuaCallVelorMethod;

void LuaCallVelorLog::CallStream(const Engine::Type& type, std::string_view method, std::span<const Engine::Value>) {
    if (!isOpenLuaCallVelorCalculate) return;
    ++LuaCallVelorCalculateNum;
    // The reference into the list is used up before another append could move the strings.
    const std::string& name = ListLuaCallVelorMethod.emplace_back(Text::Format("{0}.{1}", type.FullName(), method));
    ++DicLuaCallVelorMethod[name];
}

void LuaCallVelorLog::SetOpenLuaCallVelorCalculate(bool isOpen) {
    isOpenLuaCallVelorCalculate = isOpen;
    // Switching off clears too, so the reports must be saved before that.
    ClearAll();
}

void LuaCallVelorLog::ClearAll() {
    LuaCallVelorCalculateNum = 0;
    ListLuaCallVelorMethod.clear();
    DicLuaCallVelorMethod.clear();
}

static std::string Header(std::size_t count) { return Text::Format("本次统计结果共计：{0} 个", count); }

void LuaCallVelorLog::SaveCallLog() {
    const std::string folder = Engine::Path::DataFolder();
    const std::string sorted = folder + "/Lua调用Velor次数统计结果( 排序 ).txt";
    SaveList(folder + "/Lua调用Velor次数统计结果.txt");
    SaveDic(sorted);
    Engine::Log::Guard("file browser", [&] { Engine::App::ShowFolder(folder); });
    Engine::Log::Info("Lua调用Velor次数统计完毕，请查看" + sorted);
}

void LuaCallVelorLog::SaveList(const std::string& path) {
    std::string text = Header(LuaCallVelorCalculateNum);
    for (std::size_t i = 0; i < ListLuaCallVelorMethod.size(); ++i)
        text += Text::Format("\r\n[{0}]:\t{1}", i, ListLuaCallVelorMethod[i]);
    Engine::File::Write(path, text);
}

void LuaCallVelorLog::SaveDic(const std::string& path) {
    // Sorting rewrites the shared map itself, so later walks see the new order as well.
    SortDic();
    std::string text = Header(DicLuaCallVelorMethod.size());
    // Numbers start at 1 here, but at 0 in SaveList.
    int number = 0;
    for (auto& [name, count] : DicLuaCallVelorMethod)
        text += Text::Format("\r\n[{0}]:\t{1}\t{2}", ++number, name, count);
    Engine::File::Write(path, text);
}

void LuaCallVelorLog::SortDic() {
    std::vector<std::pair<std::string, int>> entries(DicLuaCallVelorMethod.begin(), DicLuaCallVelorMethod.end());
    // Stable, so names with equal counts keep their earlier order. Refilling the emptied map sets
    // the new order, since it walks by insertion.
    std::ranges::stable_sort(entries, std::greater(), &std::pair<std::string, int>::second);
    DicLuaCallVelorMethod.clear();
    for (auto& [name, count] : entries) DicLuaCallVelorMethod[name] = count;
}

std::vector<std::string> LuaHotfixCfg::NotHotFix{"NCafeSettingsController"};

std::vector<std::string> LuaHotfixCfg::ByProperty() {
    std::vector<std::string> names;
    // NotHotFix is compared with short names, while the result holds full ones such as Game.Timer.
    for (const Engine::Type* type : Engine::Type::All())
        if (type->Namespace() == "Game" && std::ranges::find(NotHotFix, type->Name()) == NotHotFix.end())
            names.push_back(type->FullName());
    return names;
}
} // namespace Game
