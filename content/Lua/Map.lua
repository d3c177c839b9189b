-- What happens when maps are loaded, entered and left.
Map = {}

function Map.LoadById(id) Game.Map.Load(id) end

function Map.OnEnter(info)
    if info.isOnline then
        PvpClient.Start()
    elseif info.isFight then
        LevelManager.Start(info.id)
    else
        if info.type == 'Login' then Lobby.OpenLogin() end
        if info.type == 'Main' then Lobby.OpenMenu() end
        Game.Loading.Hide()
    end
end

function Map.OnLeave() UI.CloseAll() end

local function Leader() return Game.Map.isOnline and PvpClient or LevelManager end

function Map.OnPass() Leader().ShowResult(true) end

function Map.OnFailed() Leader().ShowResult(false) end

return Map
