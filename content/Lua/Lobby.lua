-- The way into the game, and out of it.
--
--     UI_Login opens -> OnOpenUI_Login -> CheckOtherFirst -> OnSecondLogin -> Account.LogIn
--         -> the entry flow looks for a patch once more -> OnRealUpdateEnd -> UI_Main
local Localization, LuaUtils, MessageBox, UsedAccounts = Game.Localization, Game.LuaUtils, Game.MessageBox, Sample.UsedAccounts

local LoginMap, MenuMap = 1, 2
local LoginNode = 3
local Window = 'UI_Login'
local MaxNameLetters = 12
local Blue = Engine.Color(0.2, 0.42, 0.85, 1)

Lobby = {loginFailure = ''} -- why the last login failed

local function Choices()
    local window = UI.GetWindowGameObject(Window)
    return window and window:Child('Choices')
end

local function SetStatus(text)
    UI.GetWindowGameObject(Window):Child('Status'):Get('Engine.UiText').text = text
end

local function LogIn(account)
    local function Setting(key) return Game.Configure.Get('Login', key) end
    Account.LogOut()
    Lobby.loginFailure = ''
    Account.hasLeft = false
    UI.ClearChoices(Choices())
    SetStatus(Localization.Get('lobby.loggingIn'):format(UsedAccounts.NameOf(account)))

    Account.LogIn(account, Setting('address'), tonumber(Setting('port')), function(isIn, message)
        if isIn then
            UsedAccounts.Add(account, Game.Player.me.name)
            GirlCommon.KeepMainGirl()
            return LuaUtils.GotoCheckUpdateNode()
        end
        Lobby.loginFailure = message ~= '' and message or Localization.Get('ui.Error.1')
        if Choices() then Lobby.ShowAccounts(Lobby.loginFailure) end
    end)
end

-- Returns the account on this device whose player has that name by now, or else the one that is called so.
local function AccountNamed(name)
    for _, account in pairs(UsedAccounts.Accounts()) do
        if UsedAccounts.NameOf(account) == name then return account end
    end
    return name
end

local function AskForName()
    MessageBox.Input(Localization.Get('lobby.newName'), Localization.Get('lobby.nameHint'), function(name)
        name = name:match('^%s*(.-)%s*$')
        if (utf8.len(name) or math.huge) > MaxNameLetters then
            return MessageBox.Simple(Localization.Get('settings.nameTooLong'):format(MaxNameLetters))
        end
        if name ~= '' then LogIn(AccountNamed(name)) end
    end)
end

-- Lets the player choose who she is. The account of the last attempt comes first, even if it has never been in.
function Lobby.ShowAccounts(status)
    local list, accounts = Choices(), {Account.name}
    for _, account in pairs(UsedAccounts.Accounts()) do
        if account ~= Account.name then accounts[#accounts + 1] = account end
    end
    UI.ClearChoices(list)
    SetStatus(status)
    for place, account in ipairs(accounts) do
        local choice = UI.AddChoice(list, 'Account' .. place, UsedAccounts.NameOf(account),
            function() LogIn(account) end, 'account')
        if place == 1 then choice:Get('Engine.Image').color = Blue end
    end
    UI.AddChoice(list, 'Another', Localization.Get('lobby.anotherName'), AskForName, 'newcomer')
end

local function GoOn()
    -- Another device may play by now. If both logged in by themselves, each would log the other out for ever.
    if Account.state == 'in' and Lobby.NeedsLogin() then return Lobby.LogOut() end
    if Account.hasLeft then return Lobby.ShowAccounts(Localization.Get('lobby.whoPlays')) end
    LogIn(Account.name or Game.Configure.Get('Login', 'account'))
end

UI.scripts[Window] = {OnSecondLogin = GoOn}

-- What the game calls by name once there is an account.
local function Attach()
    PlayerLogic.OnRealUpdateEnd = Lobby.GoToMenu
    function GameManager.CheckOtherFirst() LuaUtils.OnOtherLoginEnd() end

    function Account.OnLoggedOut()
        Account.hasLeft = true
        Lobby.GoToLogin()
    end

    function GameManager.ReLogin()
        local wasLoggingIn = Account.state == 'channel' or Account.state == 'server'
        MessageBox.ShowOrHideReconnect(false)
        Account.LogOut()
        -- The login screen offers to try again by now. Doing so at once might never end.
        if not (wasLoggingIn and Choices()) then Lobby.GoToLogin() end
    end
end

function Lobby.OpenLogin()
    local isFirstLogin = not Account -- the entry flow takes part only in that one
    require('Account.lua')
    Attach()

    UI.Open(Window)
    if isFirstLogin then LuaUtils.OnOpenUI_Login() else GoOn() end
end

-- Whether the game was started with a game server, and nobody is logged in.
function Lobby.NeedsLogin() return Account ~= nil and Game.Player.me == nil end

function Lobby.GoToLogin()
    Lobby.loginFailure = ''
    if Choices() and Game.Map.isLogin then return GoOn() end
    if LuaUtils.IsLoginNode() then Map.LoadById(LoginMap) else LuaUtils.GotoEntryNode(LoginNode) end
end

function Lobby.GoToMenu()
    if Lobby.NeedsLogin() then Lobby.GoToLogin() else Map.LoadById(MenuMap) end
end

-- Ends the player's session, and asks who plays next.
function Lobby.LogOut()
    Account.LogOut()
    Account.OnLoggedOut()
end

function Lobby.Quit() Game.Utils.QuitGame() end

-- She may change her name while she plays.
Game.GlobalEvent.AddLuaEvent(Game.eEventName.OnNotifyPlayerDataChange, function()
    if Account and Account.state == 'in' and Game.Player.me then UsedAccounts.Add(Account.name, Game.Player.me.name) end
end)

if Account then Attach() end -- the scripts start anew after a patch

return Lobby
