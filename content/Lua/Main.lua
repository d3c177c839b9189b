-- The first screen after the login: the player's girl in the club room, what the player has, and the ways to everything
-- else. It makes room for each window that is opened from it, and comes back after the last.
local Gold = require('Gold.lua')
local Events, Girls, Localization = Game.GlobalEvent, Game.Live2DMgr, Game.Localization
local Player, Names = Game.Player, Game.eEventName

local Window, Room, ShortList, All = 'UI_Main', 'UI_MainRoom', 'UI_Short', 'UI_Menu'
local Suit = 1
local ButtonsWidth = 490 -- with their margin
local FrameWidth = 1280  -- of the frame that a girl's offset counts in, however wide the window is

-- The screens behind each button, by the names of their scripts. One that isn't there is left out.
local Ways = {
    {'online', 'online'},
    {'squad', 'squad'},
    {'inventory', 'inventory', 'preview'},
    {'cafe', 'cafe', 'song'},
    {'room', 'room'},
    {'draw', 'draw', 'weapon'},
    {'girl', 'girl', 'phone', 'pledge', 'card'},
    {'board', 'board', 'checkerboard', 'club'},
}
local Top = {'mail', 'settings'}
local NameSize = 26

local girl -- who is there, while she is shown
local targets = {} -- the screens that a button leads to, by its path

local function Part(path) return UI.GetWindowGameObject(Window):Child(path) end
local function Write(path, text) Part(path):Get('Engine.UiText').text = text end

-- A long name gets smaller letters.
local function WriteName(name)
    local label, room = Part('Player/Name'):Get('Engine.UiText'), Part('Player/Name'):Get('Engine.UiRect').width
    label.text, label.fontSize = name, NameSize
    if label.wantedWidth > room then label.fontSize = math.floor(NameSize * room / label.wantedWidth) end
end

local function ShowPlayer()
    local me = Player.me
    local share = me.needExp > 0 and math.min(1, me.exp / me.needExp) or 1
    WriteName(me.name)
    Write('Player/Level', Localization.Get('main.level'):format(me.level, me.exp, me.needExp))
    Part('Player/Progress/Done'):Get('Engine.UiRect').anchorMax = Engine.Vec2(share, 1)
    Part('Player/Face'):Get('Engine.RawImage').texture =
        Game.LuaUtils.LoadTexture2D(string.format('Npc/icon_girl_%02d.png', GirlCommon.MainGirl()))
end

local function ShowNews()
    for path, screens in pairs(targets) do Screens.ShowNews(Part(path), screens) end
    local phone = Screens.Get('phone')
    Girls.HasPhoneMsg = phone ~= nil and phone.CountNew() > 0
    Girls.HasRandomEventCafe = CafePets ~= nil and CafePets.CountGuests() > 0
end

local function ShowNextLevel()
    local level = Progress.Next()
    Write('Next/Detail', level and Localization.Get('main.next'):format(level, Game.Map.Find(Progress.maps[level]).name)
        or Localization.Get('main.allWon'))
end

local function Refresh()
    if not UI.IsOpen(Window) or not Player.me then return end
    ShowPlayer()
    ShowNews()
    ShowNextLevel()
end

-- The ways

-- A few screens over the main one. A tap beside them closes the list.
UI.scripts[ShortList] = {
    OnBack = UI.Close,

    OnOpen = function(window, title, screens)
        local board = window:Child('Board')
        board:Child('Title'):Get('Engine.UiText').text = title
        for _, screen in ipairs(screens) do Screens.AddChoice(board:Child('Choices'), screen) end
        board:Get('Engine.UiRect').size = Engine.Vec2(480, 92 + 74 * #screens)
        window:Child('Beside'):Get('Engine.Button').onClick:Add(Screens.Back)
    end,
}

local function AddWay(name, ...)
    local screens = {}
    for _, screen in ipairs {...} do screens[#screens + 1] = Screens.Get(screen) end
    if #screens == 0 then return end
    targets['Ways/' .. name] = screens
    local title = #screens == 1 and Screens.Title(screens[1]) or Localization.Get('main.' .. name)
    UI.AddChoice(Part('Ways'), name, title, function()
        if #screens == 1 then Screens.Open(screens[1].name) else UI.Open(ShortList, title, screens) end
    end, name)
end

local function AddButtons()
    for _, way in ipairs(Ways) do AddWay(table.unpack(way)) end
    UI.AddChoice(Part('Ways'), 'more', Localization.Get('main.more'), function() UI.Open(All) end, 'more')
    for _, name in ipairs(Top) do
        local screen = Screens.Get(name)
        if screen then
            Screens.AddChoice(Part('Top'), screen)
            targets['Top/' .. name] = {screen}
        end
    end
    Write('Next/Text', Localization.Get('main.levels'))
    Part('Next'):Get('Engine.Button').onClick:Add(function() Screens.Open('map') end)
end

-- The girl

-- Puts her in the middle of what the buttons leave free.
local function PlaceGirl()
    local width = UI.GetWindowGameObject(Window):Get('Engine.UiRect').width
    girl.offsetCamera = Engine.Vec3(-ButtonsWidth / 2 / width * FrameWidth, girl.offsetCamera.y, 0)
end

local function Welcome(loaded)
    if not UI.IsOpen(Window) or not UI.GetWindowGameObject(Window):IsActive() then
        loaded.activeSelf = false
        return
    end
    girl, GirlCommon.companion = loaded, loaded
    girl:Init()
    girl:SetOffsetType('ui_main')
    PlaceGirl()
    girl.orderInLayer = 1
    girl:SetIdelType(true, '')
    Girls.IsMain = true
end

local function Show(isShown)
    for _, name in ipairs {Window, Room} do UI.GetWindowGameObject(name):SetActive(isShown) end
    if isShown then
        Refresh()
        Girls.Load(GirlCommon.MainGirl(), Suit, Welcome)
    elseif girl then
        girl.activeSelf = false
        girl = nil
        Girls.IsMain = false
    end
end

local function SetShown(isShown)
    if UI.IsOpen(Window) and isShown ~= UI.GetWindowGameObject(Window):IsActive() then Show(isShown) end
end

-- Makes room for a screen that is going to open, and that may need the same girl.
function Lobby.HideMain() SetShown(false) end

-- Shows the main screen, unless there is a window in front of it.
function Lobby.ShowMain()
    local front = UI.Front()
    SetShown(front == nil or front == ShortList)
end

UI.WhenOpened(Lobby.ShowMain)
UI.WhenClosed(Lobby.ShowMain)

local Refreshing = {Names.OnNotifyMoneyChange, Names.OnNotifyMailDataChange, Names.OnNotifyPlayerDataChange}

UI.scripts[Window] = {
    Refresh = Refresh,

    OnOpen = function(window)
        AddButtons()
        Gold.Show(window)
        for _, event in ipairs(Refreshing) do Events.AddLuaEvent(event, Refresh) end
        Show(true)
        if CafeServer then CafeServer.Ask('Cafe') end -- whether somebody waits there
    end,

    OnClose = function()
        for _, event in ipairs(Refreshing) do Events.RemoveLuaEvent(event, Refresh) end
        if girl then girl.activeSelf = false end
        girl = nil
        Girls.IsMain = false
    end,
}

-- All screens in one list.
UI.scripts[All] = {
    OnBack = UI.Close,

    OnOpen = function(window)
        local list = window:Child('List/Choices')
        for _, screen in ipairs(Screens.all) do
            if screen.Open then Screens.AddChoice(list, screen) end
        end
        UI.AddChoice(list, 'quit', Localization.Get('lobby.quit'), function() Lobby.Quit() end, 'quit')
    end,
}

function Lobby.OpenMain()
    UI.Open(Room)
    UI.Open(Window)
end
