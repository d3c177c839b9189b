#pragma once
#include "engine/containers/OrderedMap.h"
#include "features/story/script/Command.h"

namespace Game::Cartoon {
// The functions of the script language, from "Cartoon/functions.txt":
//
//     function enter(girl, seconds)    -- lines up to the next header belong to it
//         play fade girl 1 seconds
//     end
//
// "call enter (mika, 0.5)" then stands for these lines with the arguments in place. A parameter is replaced wherever
// its name follows a blank.
class CartoonFunc {
  public:
    static constexpr std::string_view Path = "Cartoon/functions.txt";

    // Reads the file, once unless `force` is set.
    static void Init(bool force);
    // Returns nothing for an unknown function or a wrong number of arguments, and logs it.
    static std::vector<GeneratedLine> GetFuncLines(const std::string& name, const Words& arguments);

    // Returns the number of words that each function takes, by its name.
    static Engine::OrderedMap<std::string, std::size_t> ParameterCounts();

  private:
    struct FuncInfo {
        std::string name;
        Words args;
        std::vector<GeneratedLine> cmds;
    };

    static std::optional<FuncInfo> CreateFuncInfo(std::string_view header, int line);

    static inline bool isInit = false;
    static inline Engine::OrderedMap<std::string, FuncInfo> funcs;
};
} // namespace Game::Cartoon
