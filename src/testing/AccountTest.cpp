/*
 * Runs account tests as Lua snippets and compares their results as text. SetUp starts the
 * services, prepares assets, items and player, and then loads the Lua helpers, which refer to the
 * game's classes. Expect wraps each script in a function and evaluates it. The Lua list "noted"
 * ties the helpers together: note and what is built on it append to it, and Notes returns its text
 * and empties it.
 */
#include "testing/AccountTest.h"
#include "game/account/Player.h"
#include "game/assets/AssetCache.h"
#include "game/items/catalogue/ItemMgr.h"
#include "game/utils/RunState.h"

namespace Testing {
void AccountTest::SetUp() {
    StartServices();
    Game::AssetCache::Init();
    Game::ItemMgr::Initialize();
    Game::Player::Initialize();
    Game::RunState::isAutoTest = true;

    // words goes by the count from table.pack, so a nil in the middle or at the end is kept:
    // words(nil, 2) gives "nil 2". join reads from index 0, as the game's lists start there, and
    // writes from 1, as table.concat expects.
    RunLua(R"(
        Login, Player, Equip, Mail = Game.Login, Game.Player, Game.EquipManager, Game.EmailManager
        require 'Account.lua'

        function words(...)
            local all = table.pack(...)
            for i = 1, all.n do all[i] = tostring(all[i]) end
            return table.concat(all, ' ')
        end

        function join(list, field)
            local all = {}
            for i = 0, #list - 1 do all[i + 1] = tostring(field and list[i][field] or list[i]) end
            return table.concat(all, ' ')
        end

        local noted = {}
        function note(...) noted[#noted + 1] = words(...) end
        function noting(name) return function(...) note(name, ...) end end
        function notes()
            local all = table.concat(noted, ', ')
            noted = {}
            return all
        end
        function noteEvent(name)
            Game.GlobalEvent.AddLuaEvent(Game.eEventName[name], function(arguments)
                note(#arguments > 0 and name .. ' ' .. join(arguments) or name)
            end)
        end
        AutoTest = {OnDisplaySimple = noting('toast'), OnShowMessageBox = function() end}

        local function build(class, fields)
            local message = gsproto[class]()
            for name, value in pairs(fields) do
                if type(value) == 'table' then
                    for _, entry in ipairs(value) do message['add_' .. name](message, entry) end
                else
                    message[name] = value
                end
            end
            return message
        end
        new = setmetatable({}, {__index = function(_, class) return function(fields) return build(class, fields) end end})
    )");
}

void AccountTest::Expect(const std::vector<Case>& cases) {
    for (const auto& [script, expected, shows] : cases) {
        SCOPED_TRACE(shows);
        // An expression gets its return here: "1 + 1, nil" becomes "return 1 + 1, nil" and yields
        // "2 nil". The search covers the whole script, so an expression with "return " inside a
        // string has to bring its own.
        const std::string body = script.find("return ") == script.npos ? "return " + script : script;
        try {
            EXPECT_EQ(Eval("words((function() " + body + " end)())"), expected) << script;
        } catch (const std::exception& error) {
            // A script error fails its own case only. The later ones still run, on the state that
            // this one left behind.
            ADD_FAILURE() << script << "\n" << error.what();
        }
    }
}

std::string AccountTest::Notes() { return Eval("notes()"); }
} // namespace Testing
