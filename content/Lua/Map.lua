-- What happens when maps are loaded, entered and left.
local Localization, Loading, MessageBox = Game.Localization, Game.Loading, Game.MessageBox

Map = {}

function Map.LoadById(id) Game.Map.Load(id) end

local NewsDelay = 1.5 -- seconds until the new map has faded in, and a message may repeat the last one

local news -- what she is told on the next map

-- Leads the player back to the main screen, or to the map with this id, and tells her there why. A message that is shown
-- before would go with the map that she leaves.
function Map.GoBack(reason, id)
    news = reason
    if id then Map.LoadById(id) else Lobby.GoToMenu() end
end

-- Calls a function that shows something. If it fails, the player is told, and is led back to the main screen.
function Map.Try(Show, ...)
    local isShown, problem = xpcall(Show, debug.traceback, ...)
    if isShown then return end

    Game.Logger.Error('{0}', problem)
    Loading.Hide()
    local reason = Localization.Get('lobby.failed')
    if not Game.Map.isMain and not Game.Map.isLogin then return Map.GoBack(reason) end
    if Game.Map.isMain then UI.CloseScreens() end
    MessageBox.Simple(reason)
end

local visits = 0 -- counts the maps that have been left

-- Returns a function that does the same later, unless the map has been left by then.
function Map.Later(Show)
    local own = visits
    return function(...)
        if own == visits then Map.Try(Show, ...) end
    end
end

local function Enter(info)
    if info.type == 'Login' then
        Lobby.OpenLogin()
        Loading.Hide()
    elseif Lobby.NeedsLogin() then
        Lobby.GoToLogin()
    elseif info.isOnline then
        PvpClient.Start()
    elseif info.isFight then
        LevelManager.Start(info.id)
    elseif info.isMain then
        Lobby.OpenMain()
        PvpClient.OnMenu()
        Loading.Hide()
    else
        Screens.OnEnter(info)
    end
end

-- These kinds of maps have a picture quality of their own.
local EnterEvents = {Gacha = 'OnEnterGacha', SelectChapter = 'OnEnterSelectChapter'}
local LeaveEvents = {Gacha = 'OnLeaveGacha', SelectChapter = 'OnLeaveSelectChapter'}

local function Raise(event)
    if event then Game.GlobalEvent.DispatchLuaEvent(Game.eEventName[event], {}) end
end

function Map.OnEnter(info)
    Game.Utils.TryOpenGM() -- only with the option --dev
    Raise(EnterEvents[info.type])
    local reason = news
    news = nil
    Map.Try(Enter, info)
    if reason then Game.Timer.Add(NewsDelay, function() MessageBox.Simple(reason) end) end
end

-- Called instead of OnEnter if the map's scene can't be loaded. The next start fetches its file.
function Map.OnMissing(info)
    local text = Localization.Get('map.missing')
    Loading.Hide()
    if info.isOnline then PvpClient.Decline() end
    if info.isMain or info.type == 'Login' then -- there is no other way back
        local quit = Localization.Get('lobby.quit')
        return MessageBox.Dialog(quit, text, quit, Game.Utils.QuitGame)
    end
    Map.GoBack(text)
end

function Map.OnLeave(info)
    visits = visits + 1
    UI.CloseAll()
    Screens.OnLeave(info)
    Raise(info and LeaveEvents[info.type])
end

local function Leader() return Game.Map.isOnline and PvpClient or LevelManager end

function Map.OnPass() Leader().ShowResult(true) end

function Map.OnFailed() Leader().ShowResult(false) end

return Map
