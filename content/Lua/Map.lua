-- What happens when maps are loaded, entered and left.
Map = {}

function Map.LoadById(id) Game.Map.Load(id) end

function Map.OnEnter(info)
    Game.Utils.TryOpenGM() -- only with the option --dev
    if info.isOnline then
        PvpClient.Start()
    elseif info.isFight then
        LevelManager.Start(info.id)
    elseif info.type == 'Login' then
        Lobby.OpenLogin()
        Game.Loading.Hide()
    elseif info.type == 'Main' then
        Lobby.OpenMenu()
        Game.Loading.Hide()
    else
        Screens.OnEnter(info)
    end
end

function Map.OnLeave() UI.CloseAll() end

local function Leader() return Game.Map.isOnline and PvpClient or LevelManager end

function Map.OnPass() Leader().ShowResult(true) end

function Map.OnFailed() Leader().ShowResult(false) end

return Map
