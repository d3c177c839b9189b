/*
 * Tests the list of accounts through its public functions, and through the two texts of the
 * settings in which it is kept. Names writes the list as one line of "account=name " pairs, so
 * that a single comparison checks order, accounts and names.
 */
#include "app/sample/UsedAccounts.h"
#include "engine/io/Settings.h"
#include <gmock/gmock.h>

using Sample::UsedAccounts;
using testing::ElementsAre;

namespace {
class UsedAccountsTest : public testing::Test {
  protected:
    // The default is false, with which nothing would reach the settings.
    UsedAccountsTest() { UsedAccounts::areKept = true; }

    static std::string Names() {
        std::string names;
        for (const std::string& account : UsedAccounts::Accounts())
            names += account + "=" + UsedAccounts::NameOf(account) + " ";
        return names;
    }
};

TEST_F(UsedAccountsTest, BeginWithTheLastOneAndAreKeptOnlyForAPerson) {
    // Four fit. Mio pushes mika out and leaves Mio, Rin, Ren, 莉莉; the next Add moves Ren to the
    // front and turns the line break in the name into a space.
    for (const char* account : {"mika", "Rin", "莉莉", "Ren", "Rin", "Mio"}) UsedAccounts::Add(account, account);
    UsedAccounts::Add("Ren", "Re\nno");
    EXPECT_EQ(Names(), "Ren=Re no Mio=Mio Rin=Rin 莉莉=莉莉 ");

    UsedAccounts::areKept = false;
    EXPECT_THAT(UsedAccounts::Accounts(), ElementsAre());
    // This goes to the list in memory, so the kept one still begins with Ren.
    UsedAccounts::Add("robot", "robot");
    UsedAccounts::areKept = true;
    EXPECT_EQ(UsedAccounts::Accounts().front(), "Ren");
}

// Players go to the next version, and back.
TEST_F(UsedAccountsTest, EachVersionReadsWhatTheOthersHaveWritten) {
    struct Case {
        const char* accounts;
        const char* names;
        const char* expected;
    };

    // In the last case "new" has no line among the names and Rin's name is empty, so both show the
    // account; "old" is no longer among the accounts and is left out.
    const Case cases[] = {
        {"", "", ""},
        {"mika\nold one", "", "mika=mika old one=old one "},
        {"mika\tMika M\n莉莉\t莉莉", "", "mika=Mika M 莉莉=莉莉 "}, // with the names
        {"mika\nmika\tMika", "mika\tMika", "mika=Mika "},           // was somebody new for a while
        {"new\nmika\nRin", "mika\tMika\nRin\t\nold\tOld", "new=new mika=Mika Rin=Rin "},
    };
    for (const auto& [accounts, names, expected] : cases) {
        Engine::Settings::SetText("used_accounts", accounts);
        Engine::Settings::SetText("used_account_names", names);
        EXPECT_EQ(Names(), expected);
    }

    Engine::Settings::SetText("used_accounts", "mika\tMika\nRin\tRin");
    UsedAccounts::Add("mika", "Mika"); // nothing new
    EXPECT_EQ(Engine::Settings::GetText("used_accounts"), "mika\nRin")
        << "earlier versions take each line for an account";
}
} // namespace
