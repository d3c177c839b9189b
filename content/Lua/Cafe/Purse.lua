-- The gold counter, which rises as the coins arrive and not before.
local Window = 'UI_Player'
local GoldChanged = Game.eEventName.OnNotifyMoneyChange

CafePurse = {}

local flying = 0 -- gold of coins that haven't arrived

function CafePurse.Shown() return Game.Player.me.gold - flying end

local function Show()
    local window = UI.GetWindowGameObject(Window)
    if not window then return end
    window:Child('Panel/Cafe/Resource/Coin/Text'):Get('Engine.UiText').text = tostring(CafePurse.Shown())
end

function CoffeeCommon.GetCoffeeTime(kind)
    local coffee = Game.NCafeManager.Settings:CoffeeItem(kind)
    return coffee and coffee.Time or 0
end

function CoffeeCommon.AddCacheGold(amount)
    flying = flying + amount
    Show()
end

function CoffeeCommon.MinusCacheGold(amount) CoffeeCommon.AddCacheGold(-math.min(amount, flying)) end

UI.scripts[Window] = {
    OnOpen = function()
        Game.GlobalEvent.AddLuaEvent(GoldChanged, Show)
        Show()
    end,
    OnClose = function()
        Game.GlobalEvent.RemoveLuaEvent(GoldChanged, Show)
        flying = 0
    end,
}

return CafePurse
