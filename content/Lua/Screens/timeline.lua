-- A scene that a timeline plays.
local screen = {order = 21}

function screen.Open()
    local timelines = Game.TimelineMgr.Ins
    local window = UI.Open('UI_SkipMovie', {CallSkip = function() timelines:Stop() end}, true)
    window:Get('Engine.Canvas').mode = Engine.CanvasMode.Overlay -- before the scene's own camera
    timelines:Play('Meeting.prefab', nil, function() UI.Close('UI_SkipMovie') end)
end

function screen.Tour(tour)
    local function IsPlaying() return Game.TimelineMgr.Ins.currentPlayableDirector ~= nil end
    tour.Until(IsPlaying, 'the scene')
    tour.Wait(3)
    tour.Picture()
    tour.Until(function() return not IsPlaying() end, 'its end')
    tour.Check(not UI.IsOpen('UI_SkipMovie'), 'The button to skip the scene stays behind.')
end

return screen
