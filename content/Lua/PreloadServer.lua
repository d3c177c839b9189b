-- The room server's first script: fights there need none of the client's.

-- Online levels drop no rewards.
LevelManager = {LoadDropOthers = function() end}

-- A capture point is open for 90 s. The sample's matches are meant to be short.
local CapturePointSeconds = 6

Game.GlobalEvent.AddLuaEvent(Game.eEventName.OnNotifyGameStart, function()
    for _, point in pairs(Game.Fight.Ins.room.occupyData.points) do point.Life = CapturePointSeconds end
end)
