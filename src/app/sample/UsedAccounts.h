#pragma once
#include "engine/reflect/Describe.h"
#include <string>
#include <vector>

namespace Sample {
// The accounts that have logged in on this device, for the login screen and the next start.
class UsedAccounts {
  public:
    static constexpr std::size_t MaxCount = 4;

    static std::vector<std::string> Accounts(); // the last one first
    // Returns the player's name at her last login, or since.
    static std::string NameOf(const std::string& account);
    static void Add(const std::string& account, const std::string& name);

    // Whether they outlive the run. Automatic runs leave a person's list alone.
    static inline bool areKept = false;

    DESCRIBE(UsedAccounts, (), Accounts, NameOf, Add)
};
} // namespace Sample
