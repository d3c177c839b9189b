#pragma once
#include "app/devtools/build/ScriptTokens.h"
#include "engine/containers/OrderedSet.h"
#include <string>

namespace Game::ScriptCheck {
using Words = Engine::OrderedSet<std::string>;

// A script, with the names that it gives to something.
struct Script {
    std::string name; // of the file
    std::string text;
    std::vector<Token> tokens; // of the text, which therefore stays where it is

    Words locals; // variables and parameters
    Words reused; // those that several places declare
    Words globals;
    Words members;
    Words quoted; // whole strings that could be names

    void Read();
};

// The names that the program and all scripts know together.
struct ScriptNames {
    explicit ScriptNames(std::span<const Script> scripts); // needs the game's script host

    Words globals;
    Words members; // the program's, those of scripts, and all words in strings
    Words read;    // all words and strings but names that are given a value
    Words modules; // that `require` finds without a file

  private:
    void AddProgram();
    void AddScript(const Script& script);
};
} // namespace Game::ScriptCheck
