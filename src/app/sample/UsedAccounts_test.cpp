#include "app/sample/UsedAccounts.h"
#include <gmock/gmock.h>

using Sample::UsedAccounts;
using testing::ElementsAre;

TEST(UsedAccounts, BeginWithTheLastOneAndAreKeptOnlyForAPerson) {
    UsedAccounts::areKept = true;
    for (const char* name : {"mika", "Rin", "莉莉", "Ren", "Rin", "Mio"}) UsedAccounts::Add(name);
    EXPECT_THAT(UsedAccounts::Names(), ElementsAre("Mio", "Rin", "Ren", "莉莉"));

    UsedAccounts::areKept = false;
    EXPECT_THAT(UsedAccounts::Names(), ElementsAre());
    UsedAccounts::Add("robot");
    UsedAccounts::areKept = true;
    EXPECT_EQ(UsedAccounts::Names().front(), "Mio");
}
