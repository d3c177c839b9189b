#include "app/sample/UsedAccounts.h"
#include "engine/io/Log.h"
#include "engine/io/Settings.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"
#include <algorithm>

REGISTER(Sample::UsedAccounts)

namespace Sample {
static const std::string Key = "used_accounts"; // separated by line feeds
static std::vector<std::string> unkept;

std::vector<std::string> UsedAccounts::Names() {
    if (!areKept) return unkept;

    std::vector<std::string> names;
    for (const auto& name : Engine::Text::Split(Engine::Settings::GetText(Key), "\n"))
        if (!name.empty()) names.push_back(name);
    return names;
}

void UsedAccounts::Add(const std::string& name) {
    std::vector<std::string> names = Names();
    std::erase(names, name);
    names.insert(names.begin(), name);
    names.resize(std::min(names.size(), MaxCount));

    if (!areKept) {
        unkept = std::move(names);
        return;
    }
    Engine::Settings::SetText(Key, Engine::Text::Join(names, "\n"));
    Engine::Log::Guard("saving the settings", Engine::Settings::Save); // the game may be killed before it ends
}
} // namespace Sample
