-- The player steers a girl: to the furniture, and in other players' cafes to the place of an entrusted task.
local Localization, Manager = Game.Localization, Game.NCafeManager

local Window = 'UI_NCafeGirlControl'

local Reach = 1.8 -- metres to the middle of a piece of furniture that she can still use: she slides along it

CafeSteering = {}

-- The cafe's menu would be in the way.
local function ShowMenu(isShown)
    for _, name in ipairs {'UI_Cafe', 'UI_PetHUD'} do
        local menu = UI.GetWindowGameObject(name)
        if menu then
            menu:SetActive(isShown)
            if isShown then UI.Call(name, 'Refresh') end
        end
    end
end

local girl  -- who is steered
local body  -- her object
local faced -- the furniture in front of her, or beside her if she was in front of it
local timer = 0

function CafeLogic.GetIsControlling() return girl ~= nil end

function CafeSteering.Girl() return girl end

-- Returns one of the player's girls who has time; in another cafe, the girl who has come along.
local function FreeGirl()
    if not Manager.Data:IsInSelfCafe() then return Manager.Character:GetGirl(Manager.Data.RoleId, -1) end
    local free, here -- the latter in the shown room
    Manager.Character:ForeachGirl(function(one)
        if one.TrainInfo or Manager.Ai:InteractEventCount(one.Guid) > 0 then return end
        free = free or one
        if one.RealArea == Manager.Scene.Area then here = here or one end
    end)
    return here or free
end

function CafeSteering.Start()
    girl = FreeGirl()
    if not girl then return Game.MessageBox.Simple(Localization.Get('cafe.allBusy')) end
    body = girl.object
    girl.BusyValue = girl.BusyValue + 1 -- customers call the others
    girl:SendEvent('Control')
    UI.Open(Window)
end

-- She may have been sent away while she was steered.
local function IsHere() return not Game.Utils.IsDestroyed(body) end

function CafeSteering.Stop()
    if not girl then return end
    local steered = girl
    girl = nil
    UI.Close(Window)
    ShowMenu(true)
    if not IsHere() then return end
    steered.BusyValue = steered.BusyValue - 1
    steered:SendEvent('StopControl')
end

local function Use()
    if not faced then return end
    if IsHere() then CafeGirls.Send(girl, faced) end
    CafeSteering.Stop()
end

local function Face(item)
    faced = item
    UI.GetWindowGameObject(Window):Child('Use'):SetActive(item ~= nil)
end

local function IsNear(item)
    local piece = item and item.Pool and item.Pool.Obj
    if not piece or Game.Utils.IsDestroyed(piece) or not IsHere() then return false end
    local x, z = piece.position.x - body.position.x, piece.position.z - body.position.z
    return x * x + z * z <= Reach * Reach
end

local function ForgetWhenFar()
    if not IsNear(faced) then return Face(nil) end
    timer = Game.Timer.Add(0.3, ForgetWhenFar)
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
        window:Child('Hint/Text'):Get('Engine.UiText').text = Localization.Get('cafe.hint.steer')
        ShowMenu(false)
    end,
    OnClose = function() Game.Timer.Delete(timer) end,
    Face2InteractiveItem = function(item)
        if not IsHere() then return CafeSteering.Stop() end
        Game.Timer.Delete(timer)
        if item then return Face(item) end
        ForgetWhenFar()
    end,
}

return CafeSteering
