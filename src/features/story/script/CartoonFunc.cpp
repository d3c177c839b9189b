/*
 * Loads the script language's functions from a text file and expands calls to them into plain
 * lines. Init sorts the lines under the last valid header, and GetFuncLines copies a function's
 * lines with the arguments filled in. The table is shared by all users, and Init must have run
 * before a call can be expanded.
 */
#include "features/story/script/CartoonFunc.h"
#include "core/Logger.h"
#include "engine/text/Text.h"
#include "features/story/script/Reader.h"
#include "game/assets/Assets.h"

namespace Game::Cartoon {
void CartoonFunc::Init(bool force) {
    if (isInit && !force) return;
    // A forced reading starts from nothing, so functions removed from the file disappear.
    funcs.clear();
    std::string open; // the function whose lines these are
    Reader::ForEachLine(Assets::LoadText(Path), [&](std::string_view text, int line) {
        if (text.starts_with("end")) return;
        if (!text.starts_with("function")) {
            if (FuncInfo* function = funcs.Find(open)) function->cmds.push_back({line, std::string(text)});
            return;
        }
        // Cleared before the header is parsed: the lines after a broken header then find no
        // function and are dropped, instead of joining the one before.
        open.clear();
        auto function = CreateFuncInfo(text, line);
        if (!function) return;
        open = function->name;
        if (funcs.contains(open)) Logger::Error("函数: {0} 已经存在 {1} 行{2}", open, Path, line);
        // A repeated name is logged, and the later definition replaces the earlier one together
        // with its lines.
        funcs.insert_or_assign(open, std::move(*function));
    });
    isInit = true;
}

std::optional<CartoonFunc::FuncInfo> CartoonFunc::CreateFuncInfo(std::string_view header, int line) {
    // "function enter(girl, seconds)" loses its closing bracket and splits into function, enter,
    // girl, seconds. The second word is the name and the rest are parameters; fewer than two words
    // means the name is missing.
    const Words words =
        Engine::Text::SplitAtAny(Engine::Text::Replace(header, ")", ""), " (,", Engine::Text::Empty::Drop);
    if (words.size() < 2) {
        Logger::Error("解析{0}失败，行:{1}", Path, line);
        return {};
    }
    FuncInfo function{.name = words[1]};
    for (std::size_t i = 2; i < words.size(); ++i)
        if (std::string parameter = Engine::Text::Trim(words[i]); !parameter.empty())
            function.args.push_back(std::move(parameter));
    return function;
}

Engine::OrderedMap<std::string, std::size_t> CartoonFunc::ParameterCounts() {
    Engine::OrderedMap<std::string, std::size_t> counts;
    for (const auto& [name, function] : funcs) counts[name] = function.args.size();
    return counts;
}

std::vector<GeneratedLine> CartoonFunc::GetFuncLines(const std::string& name, const Words& arguments) {
    const FuncInfo* function = funcs.Find(name);
    if (!function) {
        Logger::Error("can not find function: {0}", name);
        return {};
    }
    if (arguments.size() != function->args.size()) {
        Logger::Error("调用函数{0}失败, 原因:参数不匹配，指令:{1}", name, Engine::Text::Join(arguments, " "));
        return {};
    }
    // Works on a copy, so the stored lines keep their parameter names for the next call.
    std::vector<GeneratedLine> lines = function->cmds;
    for (GeneratedLine& line : lines)
        for (std::size_t i = 0; i < arguments.size(); ++i)
            line.text = Engine::Text::Replace(line.text, " " + function->args[i], " " + arguments[i]);
    return lines;
}
} // namespace Game::Cartoon
