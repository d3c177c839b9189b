-- The two screens outside the fights: the login, and the menu from which a level starts.
--
--     UI_Login opens -> OnOpenUI_Login -> CheckOtherFirst -> OnSecondLogin -> Account.LogIn
--         -> the entry flow looks for a patch once more -> OnRealUpdateEnd -> UI_Menu
local Localization, LuaUtils = Game.Localization, Game.LuaUtils

local MenuMap = 2
local LoginNode = 3

Lobby = {loginFailure = ''} -- why the last login failed

local function SetStatus(window, key, ...)
    UI.GetWindowGameObject(window):Get('LuaBind'):SetText('Status', Localization.Get(key):format(...))
end

-- Adds a button behind the window's others, and returns it.
local function AddChoice(window, name, text, onClick)
    local choices = UI.GetWindowGameObject(window):Child('List/Choices')
    local choice = Game.Utils.Clone(choices:Child('Choice'), choices, true)
    choice.name = name
    choice:Child('Text'):Get('Engine.UiText').text = text
    choice:Get('Engine.Button').onClick:Add(onClick)
    return choice
end

local function LogIn()
    local function Setting(key) return Game.Configure.Get('Login', key) end
    local retry = UI.GetWindowGameObject('UI_Login'):Child('List/Choices/Retry')

    Lobby.loginFailure = ''
    retry:SetActive(false)
    SetStatus('UI_Login', 'lobby.loggingIn', Setting('account'))
    Account.LogIn(Setting('account'), Setting('address'), tonumber(Setting('port')), function(isIn, message)
        if isIn then return LuaUtils.GotoCheckUpdateNode() end
        Lobby.loginFailure = message ~= '' and message or Localization.Get('ui.Error.1')
        retry:SetActive(true)
        SetStatus('UI_Login', 'ui.UI_Login.ChannelFailed')
    end)
end

-- What the game calls by name once there is an account.
local function Attach()
    PlayerLogic.OnRealUpdateEnd = Lobby.GoToMenu
    function GameManager.CheckOtherFirst() LuaUtils.OnOtherLoginEnd() end

    function GameManager.ReLogin()
        Game.MessageBox.ShowOrHideReconnect(false)
        Account.LogOut()
        LuaUtils.GotoEntryNode(LoginNode)
    end
end

function Lobby.OpenLogin()
    local isFirstLogin = not Account -- the entry flow takes part only in that one
    require('Account.lua')
    Attach()

    UI.Open('UI_Login')
    AddChoice('UI_Login', 'Retry', Localization.Get('ui.UI_MessageBox.retry'), LogIn):SetActive(false)
    if isFirstLogin then LuaUtils.OnOpenUI_Login() else LogIn() end
end

UI.scripts.UI_Login = {OnSecondLogin = LogIn}

function Lobby.OpenMenu()
    UI.Open('UI_Menu')
    SetStatus('UI_Menu', 'lobby.welcome', Game.Player.me.name)
    for _, screen in ipairs(Screens.all) do
        AddChoice('UI_Menu', screen.name, Screens.Title(screen), function() Screens.Open(screen.name) end)
    end
    AddChoice('UI_Menu', 'quit', Localization.Get('lobby.quit'), function() Game.Utils.QuitGame() end)
end

function Lobby.GoToMenu() Map.LoadById(MenuMap) end

if Account then Attach() end -- the scripts start anew after a patch

return Lobby
