#include "app/sample/UsedAccounts.h"
#include "engine/io/Settings.h"
#include <gmock/gmock.h>

using Sample::UsedAccounts;
using testing::ElementsAre;

TEST(UsedAccounts, BeginWithTheLastOneAndAreKeptOnlyForAPerson) {
    UsedAccounts::areKept = true;
    Engine::Settings::SetText("used_accounts", "mika\nold"); // as earlier versions wrote it
    EXPECT_THAT(UsedAccounts::Accounts(), ElementsAre("mika", "old"));
    EXPECT_EQ(UsedAccounts::NameOf("mika"), "mika");

    for (const char* account : {"mika", "Rin", "莉莉", "Ren", "Rin", "Mio"}) UsedAccounts::Add(account, account);
    UsedAccounts::Add("Ren", "Re\nno");
    EXPECT_THAT(UsedAccounts::Accounts(), ElementsAre("Ren", "Mio", "Rin", "莉莉"));
    EXPECT_EQ(UsedAccounts::NameOf("Ren"), "Re no");

    UsedAccounts::areKept = false;
    EXPECT_THAT(UsedAccounts::Accounts(), ElementsAre());
    UsedAccounts::Add("robot", "robot");
    UsedAccounts::areKept = true;
    EXPECT_EQ(UsedAccounts::Accounts().front(), "Ren");
}
