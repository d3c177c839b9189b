-- A scene that a timeline plays.
local screen = {order = 21}

function screen.Open() Game.TimelineMgr.Ins:Play('Meeting.prefab') end

function screen.Tour(tour)
    local function IsPlaying() return Game.TimelineMgr.Ins.currentPlayableDirector ~= nil end
    tour.Until(IsPlaying, 'the scene')
    tour.Wait(3)
    tour.Picture()
    tour.Until(function() return not IsPlaying() end, 'its end')
end

return screen
