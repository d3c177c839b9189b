-- Two short comics that follow each other on automatic play.
local Scene = Engine.Scene

local screen = {order = 20}

function screen.Open() Comic.PlayFromMenu('school/morning') end

function screen.Tour(tour)
    local function Part(path) return Scene.Find('UI_Cartoon/' .. path) end
    local function Text(path) return Part(path) and Part(path):Get('Engine.UiText').text or '' end
    local function TurnPage()
        tour.Until(function() return Part('UiRoot/PnlMessage/ImgHasNext') end, 'the whole line')
        tour.Wait(0.3)
        tour.Tap('UI_Cartoon/Touch')
    end

    TurnPage()
    tour.Wait(1)
    tour.Picture()
    TurnPage()
    tour.Tap('UI_Cartoon/Touch') -- shows the whole line at once
    local function Answers() return Part('UiRoot/PnlChoices/BtnChoice1') end
    for _ = 1, 2 do
        if not Answers() then TurnPage() end -- a slow machine may have been too late for that tap
        tour.Wait(0.3)
    end
    tour.Until(Answers, 'the answers')
    tour.Picture('answers')
    tour.Tap('UI_Cartoon/UiRoot/PnlMenu/BtnAuto')
    tour.Tap('UI_Cartoon/UiRoot/PnlChoices/BtnChoice1')
    tour.Until(function() return Text('UiRoot/PnlTitle/ImgBG/Text') == Game.Localization.Get('comic.evening.title') end,
        'the second comic')
    tour.Tap('UI_Cartoon/UiRoot/PnlSkip/BtnSkip')
    tour.Until(function() return not UI.IsOpen('UI_Cartoon') end, 'the end')
end

return screen
