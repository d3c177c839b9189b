-- A card whose picture is alive: the girl moves, and the background behind her rolls.
local Girls, Localization = Game.Live2DMgr, Game.Localization

local Window, Card = 'UI_Card', 'Card01'

local girl

-- The picture has the form of the screen, and leaves room for the buttons.
local function FitPicture(window)
    local Margins, Highest, Edge = 336, 540, 12
    local picture = window:Child('Frame/Picture')
    local texture = picture:Get('Engine.RawImage').texture
    local form = texture.width / texture.height
    local height = math.min(Highest, (window:Get('Engine.UiRect').width - Margins) / form)
    picture:Get('Engine.UiRect').size = Engine.Vec2(height * form, height)
    window:Child('Frame'):Get('Engine.UiRect').size = Engine.Vec2(height * form + Edge, height + Edge)
end

UI.scripts[Window] = {
    OnOpen = function(window)
        local function Write(part, key) window:Child(part):Get('Engine.UiText').text = Localization.Get(key) end
        girl = Girls.ShowCard(Card, window:Child('Frame/Picture'), nil)
        FitPicture(window)
        Write('Frame/Plate/Name', 'card.name')
        Write('Side/About', 'card.about')
        for name, rolls in pairs {Roll = true, Rest = false} do
            Write('Side/' .. name .. '/Text', 'card.' .. name:lower())
            window:Child('Side/' .. name):Get('Engine.Button').onClick:Add(function() girl.bRolling = rolls end)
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
        tour.Tap('UI_Card/Side/Roll')
        tour.Until(function() return girl.bRolling end, 'the rolling background')
        tour.Wait(2)
        tour.Picture()
        tour.Tap('UI_Card/Side/Rest')
        tour.Until(function() return not girl.bRolling end, 'the background to rest')
        tour.Key('Escape')
        tour.UntilMain()
        tour.Check(not Girls.OpenRenderTexture, 'The girl stays in her card.')
    end,
}
