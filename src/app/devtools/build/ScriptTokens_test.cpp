#include "app/devtools/build/ScriptTokens.h"
#include <algorithm>
#include <gtest/gtest.h>

using namespace Game::ScriptCheck;

namespace {
TEST(ScriptTokens, AreOptionalWhereTheScriptNeverGetsOrCatchesErrors) {
    struct Case {
        const char* script;
        bool isOptional; // at "Here"
    };

    const Case cases[] = {
        {"Here()", false},
        {"if isOpen then Here() end", false},
        {"if OFF then Here() end", true},
        {"if isOpen and self.OFF then if x then Here() end end", true},
        {"if isOpen or OFF then Here() end", false},
        {"if Find(OFF) then Here() end", false},
        {"if not OFF then Here() end", false},
        {"if OFF then x() else Here() end", false},
        {"if OFF then x() elseif isOpen then Here() end", false},
        {"if OFF then x() end Here()", false},
        {"if not OFF then return end Here()", true},
        {"if OFF and f(function() if x then y() end end) then Here() end", true},
        {"function f() if not OFF then return end end Here()", false},
        {"if isOpen then return end Here()", false},
        {"do return end Here()", true},
        {"for _, one in pairs(all) do return one end Here()", false},
        {"x = OFF and Here()", true},
        {"x = OFF and y or Here()", false},
        {"x = y == OFF and Here()", false},
        {"x = OFF and y\nHere()", false},
        {"pcall(function() Here() end)", true},
        {"pcall(f) Here()", false},
        {"function Shop.Unused(x) Here() end", true},
        {"function Shop.Buy(Unused) Here() end", false},
        {"function Unused() end Here()", false},
        {"if _VERSION == 'Lua 5.1' then Here() end", true},
    };
    for (const Case& one : cases) {
        std::vector<Token> tokens = ReadTokens(one.script);
        const auto isNamed = [&](const char* name) {
            return [&tokens, name](std::size_t at) { return tokens[at].Is(name); };
        };
        MarkOptional(tokens, isNamed("OFF"), isNamed("Unused"));
        const auto here = std::ranges::find_if(tokens, [](const Token& token) { return token.Is("Here"); });
        EXPECT_EQ(here->isOptional, one.isOptional) << one.script;
    }
}
} // namespace
