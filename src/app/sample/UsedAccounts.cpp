/*
 * Keeps a short list of accounts with the players' names, the latest first, in two texts of the
 * settings. Read builds the list afresh at each call by joining the two texts, and Add changes
 * that copy and hands it to Write. While areKept is false, both use a list in memory instead, and
 * the settings stay as they are.
 */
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
};

const std::string AccountsKey = "used_accounts";   // a line for each
const std::string NamesKey = "used_account_names"; // a line for each: the account, a tab, and the player's name
std::vector<Used> unkept;

std::vector<Used> ReadLines(const std::string& key) {
    std::vector<Used> all;
    for (const std::string& line : Engine::Text::Split(Engine::Settings::GetText(key), "\n")) {
        // "mika\tMika M" gives the account "mika". Without a tab, find returns npos and the whole
        // line is the account.
        const std::string account = line.substr(0, line.find('\t'));
        // Of several lines for one account, the first counts.
        if (account.empty() || std::ranges::count(all, account, &Used::account) > 0) continue;
        // The minimum keeps the start within the line: "mika" gives min(5, 4) = 4 and an empty
        // name, where substr(5) would throw.
        all.push_back({account, line.substr(std::min(account.size() + 1, line.size()))});
    }
    return all;
}

std::vector<Used> Read() {
    if (!UsedAccounts::areKept) return unkept;

    const std::vector<Used> names = ReadLines(NamesKey);
    std::vector<Used> all = ReadLines(AccountsKey); // some versions wrote the names there, too
    for (Used& one : all) {
        // A name beside the account comes first, then the one in the other text, then the account
        // itself, so no name is left empty.
        const auto named = std::ranges::find(names, one.account, &Used::account);
        if (one.name.empty() && named != names.end()) one.name = named->name;
        if (one.name.empty()) one.name = one.account;
    }
    return all;
}

// Earlier versions take each line of the accounts for one, as it stands.
void Write(const std::vector<Used>& all) {
    if (!UsedAccounts::areKept) {
        unkept = all;
        return;
    }
    std::vector<std::string> accounts, names;
    for (const auto& [account, name] : all) {
        accounts.push_back(account);
        // A line break within a name would cut its line in two when it is read again.
        names.push_back(account + "\t" + Engine::Text::Replace(name, "\n", " "));
    }
    Engine::Settings::SetText(AccountsKey, Engine::Text::Join(accounts, "\n"));
    Engine::Settings::SetText(NamesKey, Engine::Text::Join(names, "\n"));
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
    std::erase_if(all, [&](const Used& one) { return one.account == account; });
    all.insert(all.begin(), {account, name});
    // Drops the oldest beyond MaxCount; the minimum keeps resize from adding empty accounts to a
    // shorter list.
    all.resize(std::min(all.size(), MaxCount));
    Write(all);
}
} // namespace Sample
