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

    Words locals;     // variables and parameters
    Words reused;     // those that several places declare
    Words parameters; // those that get their value later
    Words globals;
    Words members;
    Words quoted; // whole strings that could be names

    void Read();
};

// The names that the program and all scripts know together.
struct ScriptNames {
    // Needs the game's script host. Marks the tokens that a script may pass by.
    explicit ScriptNames(std::span<Script> scripts);

    // Returns true if the script surely stops at this name, which nothing has: it needs a value there, and nobody tests
    // whether there is one.
    bool StopsAt(const Script& script, std::size_t token) const;

    Words globals;
    Words members;  // the program's, those of scripts, and all words in strings
    Words declared; // members of scripts
    Words methods;  // declared as "function Shop:Price()" or "Price = function(self)"
    Words read;     // all words and strings but names that are given a value
    Words modules;  // that `require` finds without a file
    Words windows;  // that have a script

  private:
    bool IsOff(const Script& script, std::size_t at) const;
    bool IsUncalled(const Script& script, std::size_t at) const;
    void AddCalled(const Script& script);
    void AddProgram();
    void AddScript(const Script& script);
    void AddTests(const Script& script);
    void AddSwitches(const Script& script);
    void FindMadeGlobals(const Script& script);

    Words tested;   // names that stand where they may be nil; members with a "." in front
    Words called;   // names that stand where a script gets
    Words switches; // names that are given false or nil …
    Words turnedOn; // … and those that are given something else

    // Some scripts make globals whose names stand elsewhere: "_G[name] = …".
    bool copiesMembers = false; // each of them is a member, or stands in a string
    bool makesGlobals = false;  // they may have any name
};
} // namespace Game::ScriptCheck
