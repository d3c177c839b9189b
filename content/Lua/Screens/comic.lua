-- Two short comics that follow each other on automatic play.
local CartoonMgr, Scene = Game.CartoonMgr, Engine.Scene

local screen = {order = 20}

function screen.Open() UI.Open('UI_Cartoon', 'school/morning') end

function screen.Tour(tour)
    local function Object(path) return Scene.Find('UI_Cartoon/UiRoot/' .. path) end
    local function Text(path) return Object(path) and Object(path):Get('Engine.UiText').text or '' end
    local function TapComic() tour.Tap('UI_Cartoon/UiRoot/PnlMessage') end
    local function Line(what) tour.Until(function() return Object('PnlMessage/ImgHasNext') end, what) end

    tour.Until(function() return Text('PnlMessage/TxtMessage') ~= '' end, 'the first line')
    Line('the whole line')
    TapComic()
    tour.Wait(0.8)
    tour.Picture()
    TapComic() -- the whole line at once
    TapComic()
    tour.Until(function() return Object('PnlChoices/BtnChoice1') end, 'the answers')
    tour.Picture('answers')
    tour.Tap('UI_Cartoon/UiRoot/PnlMenu/BtnAuto')
    tour.Tap('UI_Cartoon/UiRoot/PnlChoices/BtnChoice1')
    tour.Until(function() return Text('PnlTitle/ImgBG/Text') == Game.Localization.Get('comic.evening.title') end,
        'the second comic')
    tour.Tap('UI_Cartoon/UiRoot/PnlSkip/BtnSkip')
    tour.Until(function() return not UI.IsOpen('UI_Cartoon') end, 'the end')
end

return screen
