#include "app/sample/UsedAccounts.h"
#include "engine/io/Log.h"
#include "engine/io/Settings.h"
#include "engine/reflect/Register.h"
#include "engine/text/Text.h"
#include <algorithm>

REGISTER(Sample::UsedAccounts)

namespace Sample {
namespace {
struct Used {
    std::string account;
    std::string name;

    bool operator==(const Used&) const = default;
};

const std::string Key = "used_accounts"; // a line for each: the account, a tab, and the player's name
std::vector<Used> unkept;

std::vector<Used> Read() {
    if (!UsedAccounts::areKept) return unkept;

    std::vector<Used> all;
    for (const std::string& line : Engine::Text::Split(Engine::Settings::GetText(Key), "\n")) {
        const std::string account = line.substr(0, line.find('\t'));
        if (account.empty()) continue;
        const bool hasName = account.size() < line.size(); // earlier versions kept none
        all.push_back({account, hasName ? line.substr(account.size() + 1) : account});
    }
    return all;
}

void Write(const std::vector<Used>& all) {
    if (!UsedAccounts::areKept) {
        unkept = all;
        return;
    }
    std::vector<std::string> lines;
    for (const auto& [account, name] : all) lines.push_back(account + "\t" + Engine::Text::Replace(name, "\n", " "));
    Engine::Settings::SetText(Key, Engine::Text::Join(lines, "\n"));
    Engine::Log::Guard("saving the settings", Engine::Settings::Save); // the game may be killed before it ends
}
} // namespace

std::vector<std::string> UsedAccounts::Accounts() {
    std::vector<std::string> accounts;
    for (const Used& one : Read()) accounts.push_back(one.account);
    return accounts;
}

std::string UsedAccounts::NameOf(const std::string& account) {
    for (const Used& one : Read())
        if (one.account == account) return one.name;
    return account;
}

void UsedAccounts::Add(const std::string& account, const std::string& name) {
    std::vector<Used> all = Read();
    if (!all.empty() && all.front() == Used{account, name}) return;
    std::erase_if(all, [&](const Used& one) { return one.account == account; });
    all.insert(all.begin(), {account, name});
    all.resize(std::min(all.size(), MaxCount));
    Write(all);
}
} // namespace Sample
