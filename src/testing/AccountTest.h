#pragma once
#include "testing/fight/BattleTest.h"

namespace Testing {
// For the account and the inventory, whose callers are scripts. Nobody is logged in at first. Scripts get:
//
//     new.GirlList{girls = {new.GirlInfo{girlid = 1}}}    a message of gsproto; a table fills a repeated field
//     note(…), noting('name')                             for Notes(); a noting function notes its name and arguments
//     noteEvent('OnNotifyMoneyChange')                    notes that event from now on
//     join(list, 'field')                                 a list's entries, or one field of each, joined by spaces
//
// Every toast is noted as "toast TEXT".
class AccountTest : public BattleTest {
  protected:
    struct Case {
        std::string script;   // expressions, or statements that end with a return
        std::string expected; // the values, joined by spaces
        std::string shows;    // the rule that the case is about, where the script doesn't tell
    };

    // Starts the services. A fixture that adds files does so in its constructor.
    void SetUp() override;

    // Runs the cases in their order.
    void Expect(const std::vector<Case>& cases);

    // Returns what has been noted since the last call, joined by ", ".
    std::string Notes();
};
} // namespace Testing
