#pragma once
#include "app/sample/Options.h"
#include <map>

namespace Sample {
// By name, such as "en_US".
using Languages = std::map<std::string, Game::LangType>;

// Returns the languages that there are texts in, be they in the content's folder, shipped, downloaded, or waiting on
// the local patch server. Where only another server can tell, it returns all that the game knows.
Languages FindLanguages(const Options& options);

// Throws an error that lists the languages if there are no texts in this one.
Game::LangType LanguageNamed(const std::string& name, const Options& options);
} // namespace Sample
