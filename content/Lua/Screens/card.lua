-- A card whose picture is alive: the girl moves, and the background behind her rolls.
local Girls, Localization = Game.Live2DMgr, Game.Localization

local Window, Card = 'UI_Card', 'Card01'

local girl

-- The picture has the form of the screen, and leaves room for the buttons.
local function FitPicture(window)
    local Margins, Highest = 328, 540
    local picture = window:Child('Picture')
    local texture = picture:Get('Engine.RawImage').texture
    local form = texture.width / texture.height
    local height = math.min(Highest, (window:Get('Engine.UiRect').width - Margins) / form)
    picture:Get('Engine.UiRect').size = Engine.Vec2(height * form, height)
end

UI.scripts[Window] = {
    OnOpen = function(window)
        girl = Girls.ShowCard(Card, window:Child('Picture'), nil)
        FitPicture(window)
        for name, rolls in pairs {Roll = true, Rest = false} do
            local button = window:Child(name)
            button:Child('Text'):Get('Engine.UiText').text = Localization.Get('card.' .. name:lower())
            button:Get('Engine.Button').onClick:Add(function() girl.bRolling = rolls end)
        end
    end,

    -- The girl takes her card and her place in the render texture with her.
    OnClose = function()
        girl.activeSelf = false
        Girls.OpenRenderTexture = false
    end,

    OnBack = UI.Close,
}

return {
    order = 21,

    Open = function() UI.Open(Window) end,

    Tour = function(tour)
        tour.Tap('UI_Card/Roll')
        tour.Until(function() return girl.bRolling end, 'the rolling background')
        tour.Wait(2)
        tour.Picture()
        tour.Tap('UI_Card/Rest')
        tour.Until(function() return not girl.bRolling end, 'the background to rest')
        tour.Key('Escape')
        tour.Check(not girl.activeSelf, 'The girl stays behind.')
    end,
}
