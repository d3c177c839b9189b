-- The gold counter, which rises as the coins arrive and not before. Where nobody sees them, it rises at once.
local Manager = Game.NCafeManager

local Window = 'UI_Player'
local GoldChanged = Game.eEventName.OnNotifyMoneyChange

local MaxFlightSeconds = 20 -- from a payment until its last coin has arrived

CafePurse = {}

local flying = 0 -- gold of coins that haven't arrived
local timer = 0  -- by which all have

-- Returns true if customers leave coins on their table, and the player looks on.
local function AreCoinsSeen()
    return Manager.InScene and Manager.Scene.Area == Game.NCafeAreaType.Cafe and not CafeSteering.Girl()
end

function CafePurse.Shown()
    if not AreCoinsSeen() then flying = 0 end
    flying = math.min(flying, Game.Player.me.gold) -- she may have spent it already
    return Game.Player.me.gold - flying
end

function CafePurse.Show()
    local window = UI.GetWindowGameObject(Window)
    if not window then return end
    window:Child('Panel/Cafe/Resource/Coin/Text'):Get('Engine.UiText').text =
        Game.Utils.FormatString(tostring(CafePurse.Shown()))
end

function CoffeeCommon.GetCoffeeTime(kind)
    local coffee = Game.NCafeManager.Settings:CoffeeItem(kind)
    return coffee and coffee.Time or 0
end

function CoffeeCommon.AddCacheGold(amount)
    if amount > 0 then
        Game.Timer.Delete(timer)
        timer = Game.Timer.Add(MaxFlightSeconds, function() CoffeeCommon.MinusCacheGold(flying) end)
    end
    flying = flying + amount
    CafePurse.Show()
end

-- A coin has arrived.
function CoffeeCommon.MinusCacheGold(amount)
    if amount > 0 and AreCoinsSeen() then Game.Audio.PlaySound('Play_Coin') end
    CoffeeCommon.AddCacheGold(-math.min(amount, flying))
end

UI.scripts[Window] = {
    OnOpen = function()
        Game.GlobalEvent.AddLuaEvent(GoldChanged, CafePurse.Show)
        CafePurse.Show()
    end,
    OnClose = function()
        Game.GlobalEvent.RemoveLuaEvent(GoldChanged, CafePurse.Show)
        Game.Timer.Delete(timer)
        flying = 0
    end,
}

return CafePurse
