-- What happens when maps are loaded, entered and left.
Map = {}

function Map.LoadById(id) Game.Map.Load(id) end

function Map.OnEnter(info)
    if info.isFight then LevelManager.Start(info.id) else Game.Loading.Hide() end
end

function Map.OnLeave() UI.CloseAll() end

function Map.OnPass() LevelManager.ShowResult(true) end

function Map.OnFailed() LevelManager.ShowResult(false) end

return Map
