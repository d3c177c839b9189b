-- The screens besides the fights. Each is a script in the folder Screens, found by itself, that returns a table:
--
--     order         its place in the list of all screens
--     icon          its picture in Textures/Menu; some have one of their own name
--     map           the map that it plays on; without one it opens over the menu
--     Open          shows it, once that map is entered; without it there is only a tour
--     Leave         ends what Open has begun, when that map is left; also if she leaves before Open
--     CountNew      returns how much is new there; its button on the main screen tells that
--     hidesLoading  Open hides the loading screen itself, when everything is there
--     Tour          plays it where nobody is at the controls: see Tour.lua
--
-- Its name in the menu is the text "screen.NAME". The levels are screens, too: "level1", "level2" and so on. The level
-- map leads to them, so that they aren't in the list.
local Localization, MessageBox = Game.Localization, Game.MessageBox

-- Painted by tools/paint-menu.
local OwnIcons = ' board cafe card checkerboard club comic draw film girl inventory mail map online phone pledge preview room ' ..
    'settings song squad timeline weapon '

Screens = {all = {}} -- in the menu's order

local wanted  -- the screen that was asked for last
local entered -- the screen of the present map, if it has one

-- Returns nil if there is no such screen.
function Screens.Get(name)
    for _, screen in ipairs(Screens.all) do
        if screen.name == name then return screen end
    end
end

-- Returns what is wrong with a name, or an empty text.
function Screens.Problem(name)
    if Screens.Get(name) then return '' end
    local names = {}
    for _, screen in ipairs(Screens.all) do names[#names + 1] = screen.name end
    return string.format('There is no screen "%s". There are: %s.', name, table.concat(names, ', '))
end

function Screens.Find(name) return Screens.Get(name) or error(Screens.Problem(name), 0) end

-- Whose session has ended is led to the login, unless she is there. And where she is already needs no second screen.
function Screens.Open(name)
    local screen = Screens.Find(name)
    if Lobby.NeedsLogin() then
        if not Game.Map.isLogin then Lobby.GoToLogin() end
        return
    end
    if screen == entered then return end
    wanted = screen
    for _, list in ipairs {'UI_Short', 'UI_Menu'} do UI.Close(list) end
    if wanted.level or wanted.map and wanted.map ~= Game.Map.id then return Map.LoadById(wanted.map) end
    Lobby.HideMain()
    if wanted.Open then Map.Try(wanted.Open) end
    Lobby.ShowMain()
end

-- Adds a screen's button to a list.
function Screens.AddChoice(list, screen)
    local choice = UI.AddChoice(list, screen.name, Screens.Title(screen), function() Screens.Open(screen.name) end, screen.icon)
    Screens.ShowNews(choice, {screen})
    return choice
end

-- Tells on a button how much is new in the screens that it leads to.
function Screens.ShowNews(button, screens)
    local count = 0
    for _, screen in ipairs(screens) do count = count + (screen.CountNew and screen.CountNew() or 0) end
    button:Child('Badge'):SetActive(count > 0)
    button:Child('Badge/Text'):Get('Engine.UiText').text = tostring(count)
end

-- Returns the screen of a map, or nil.
local function ScreenOn(info)
    if wanted and wanted.map == info.id then return wanted end
    for _, screen in ipairs(Screens.all) do
        if screen.map == info.id then return screen end
    end
end

-- Shows the screen of a map that has been entered.
function Screens.OnEnter(info)
    local screen = ScreenOn(info)
    entered = screen
    if not screen or not screen.hidesLoading then Game.Loading.Hide() end
    if screen then screen.Open() end
end

-- Where there is nothing to go back to: the login, and the main screen of a player who is logged in.
local function IsHome()
    return Game.Map.id <= 0 or Game.Map.isLogin or Game.Map.isMain and not Lobby.NeedsLogin()
end

-- A map can be left before it is entered: by Esc, while it is being loaded.
function Screens.OnLeave(info)
    local screen = entered or info and ScreenOn(info)
    entered = nil
    if screen and screen.Leave then screen.Leave() end
end

-- A notice with one answer gets it, and a question none.
local function CloseDialog()
    local options = Game.CanvasCamera.Root:Child('UI_MessageBox/PanelBox/ImgBG/PnlOptions')
    local first, second = options:Child('BtnOpt1'), options:Child('BtnOpt2')
    if first:IsSwitchedOn() == second:IsSwitchedOn() then return MessageBox.HideDialog() end
    (first:IsSwitchedOn() and first or second):Get('Engine.Button'):Click()
end

-- Takes one step back: closes a dialog or the front window, pauses a fight, or leads to the menu. There it asks whether to
-- quit. Esc does this, and so does the button "Header/Back" of every window.
function Screens.Back()
    if MessageBox.IsReconnectShow() then return end -- this one needs an answer
    if MessageBox.IsInputShow() then return MessageBox.ClearInput() end
    if MessageBox.IsDialogShow() then return CloseDialog() end
    if UI.Back() then return end
    if Game.Map.isFight then return UI.Open('UI_MissionPause') end
    if not IsHome() then return Lobby.GoToMenu() end
    local quit = Localization.Get('lobby.quit')
    UI.Confirm(quit, Localization.Get('lobby.quitQuestion'), quit, Lobby.Quit)
end

-- Plays a level as a person does who lets the game fight.
local function LevelTour(tour)
    tour.StartAutomaticFight()
    tour.Wait(10)
    tour.Picture()
    tour.UntilResult()
    tour.Picture('result')
    tour.Tap('UI_Result/Board/Menu')
    tour.Until(function() return UI.IsOpen('UI_LevelMapNew') end, 'the level map')
end

function Screens.Title(screen)
    if not screen.level then return Localization.Get('screen.' .. screen.name) end
    return Localization.Get('lobby.level'):format(screen.level, Game.Map.Find(screen.map).name)
end

local function AddLevels()
    for level, map in ipairs(Progress.maps) do
        table.insert(Screens.all, {name = 'level' .. level, level = level, map = map, Tour = LevelTour})
    end
end

-- What a screen's script says of it, besides functions.
local Keys = {order = true, icon = true, map = true, hidesLoading = true}

local function AddScripts()
    local found = {}
    for _, name in pairs(Sample.ScreenFiles.Names()) do
        local screen = require('Screens/' .. name .. '.lua')
        if type(screen) == 'table' then
            for key, value in pairs(screen) do
                if not Keys[key] and type(value) ~= 'function' then
                    Game.Logger.Error('Lua/Screens/' .. name .. '.lua has the unknown key "' .. key .. '"')
                end
            end
            if screen.open and not screen.Open then
                Game.Logger.Error('Lua/Screens/' .. name .. '.lua has "open" instead of "Open"')
            end
            screen.name = name
            screen.icon = screen.icon or OwnIcons:find(' ' .. name .. ' ', 1, true) and name or 'more'
            found[#found + 1] = screen
        else
            Game.Logger.Error('Lua/Screens/' .. name .. '.lua returns no table that describes its screen')
        end
    end
    table.sort(found, function(a, b) return (a.order or 100) < (b.order or 100) end)
    table.move(found, 1, #found, #Screens.all + 1, Screens.all)
end

AddLevels()
AddScripts()
return Screens
