-- A comic that shows a film.
local screen = {order = 22}

function screen.Open() Comic.PlayFromMenu('school/film') end

function screen.Tour(tour)
    local function Film() return Engine.Scene.Find('LaunchMovie/LaunchMovie') end
    tour.Until(Film, 'the film')
    tour.Wait(1.5)
    tour.Tap('LaunchMovie/Launchmp4/Tap')
    tour.Picture()
    tour.Tap('LaunchMovie/Launchmp4/Right')
    tour.Until(function() return not UI.IsOpen('UI_Cartoon') end, 'the end')
end

return screen
