-- The player steers a girl: to the furniture, and in other players' cafes to the place of an entrusted task.
local Localization, Manager = Game.Localization, Game.NCafeManager

local Window = 'UI_NCafeGirlControl'

CafeSteering = {}

-- The cafe's menu would be in the way.
local function ShowMenu(isShown)
    local menu = UI.GetWindowGameObject('UI_Cafe')
    if menu then menu:Child('Buttons'):SetActive(isShown) end
end

local girl  -- who is steered
local faced -- the furniture in front of her

function CafeLogic.GetIsControlling() return girl ~= nil end

function CafeSteering.Girl() return girl end

-- Returns one of the player's girls who has time; in another cafe, the girl who has come along.
local function FreeGirl()
    if not Manager.Data:IsInSelfCafe() then return Manager.Character:GetGirl(Manager.Data.RoleId, -1) end
    local free
    Manager.Character:ForeachGirl(function(one) free = free or not one.TrainInfo and one end)
    return free
end

function CafeSteering.Start()
    girl = FreeGirl()
    if not girl then return end
    girl:SendEvent('Control')
    UI.Open(Window)
end

function CafeSteering.Stop()
    if not girl then return end
    local steered = girl
    girl = nil
    UI.Close(Window)
    steered:SendEvent('StopControl')
end

local function Use()
    if not faced then return end
    CafeGirls.Send(girl, faced)
    CafeSteering.Stop()
end

UI.scripts[Window] = {
    OnBack = CafeSteering.Stop,
    OnOpen = function(window)
        for name, action in pairs {Use = Use, Stop = CafeSteering.Stop} do
            local button = window:Child(name)
            button:Child('Text'):Get('Engine.UiText').text = Localization.Get('cafe.' .. name)
            button:Get('Engine.Button').onClick:Add(action)
        end
        window:Child('Use'):SetActive(false)
        ShowMenu(false)
    end,
    OnClose = function() ShowMenu(true) end,
    Face2InteractiveItem = function(item)
        faced = item
        UI.GetWindowGameObject(Window):Child('Use'):SetActive(item ~= nil)
    end,
}

return CafeSteering
