-- The part "Gold" of a window: a coin, and how much gold the player has.
local GlobalEvent, GoldChanged = Game.GlobalEvent, Game.eEventName.OnNotifyMoneyChange

local Gold = {}

-- Shows the amount for as long as the window is there.
function Gold.Show(window)
    local label = window:Child('Gold/Text'):Get('Engine.UiText')
    local function Refresh()
        if Game.Utils.IsDestroyed(window) then return GlobalEvent.RemoveLuaEvent(GoldChanged, Refresh) end
        label.text = Game.Utils.FormatString(tostring(Game.Player.me.gold))
    end
    GlobalEvent.AddLuaEvent(GoldChanged, Refresh)
    Refresh()
end

-- Returns false, and tells the player, if she has less.
function Gold.Suffices(price)
    if Game.Player.me.gold >= price then return true end
    Game.MessageBox.Simple(Game.Localization.Get('cafe.poor'))
    return false
end

return Gold
