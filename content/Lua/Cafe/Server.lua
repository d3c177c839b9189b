-- What the game server says of the player's own cafe: customers, coffee, the girls' rooms, training and pets.
require('Json.lua')
local Manager, Player = Game.NCafeManager, Game.Player

local HouseLoaded = 1 -- a kind of change
local HouseAnswer, SaveAnswer = 1049, 1057 -- messages
local WaitSeconds = 15 -- for the house
local Rooms = {1, 2, 6}

CafeServer = {state = {time = 0, comfort = 0, hot = 0, queue = {}, seats = {}, coffee = {}, girls = {}, training = {}, bowls = {}}}

-- Asks the server for something. It answers with the whole state.
--
--     CafeServer.Ask('CafeBrew', '{"coffee": %d, "cups": %d}', 1, 5)
function CafeServer.Ask(name, parameters, ...)
    if Player.me then Player.CallServer(name, parameters and parameters:format(...) or '{}') end
end

local function TakeCustomers(data, state)
    data.ReqCustomerTime = state.time
    data:ClearGuestQueue()
    for _, guest in ipairs(state.queue) do data:AddGuest2Queue(guest[3], guest[2], guest[5]) end

    data:ClearCoffeeItems()
    for _, coffee in ipairs(state.coffee) do
        data:AddCoffeeItems(coffee[1], coffee[2], CoffeeCommon.GetCoffeeTime(coffee[1]))
    end

    local taken = {}
    for _, guest in ipairs(state.seats) do
        taken[guest[1]] = true
        local seat = data:GetGuestSeat(guest[1])
        local isKnown = seat and seat.guest and seat.guest.Guid == guest[2]
        if not isKnown then data:UpdateSeatGuest(guest[1], guest[2], guest[3], guest[4], guest[5], 0) end
    end
    data:ForeachSeat(function(seat)
        if seat.guest and not taken[seat.Guid] then data:UpdateSeatGuest(seat.Guid, 0, 0, 0, 0, 0) end
    end)
end

local function TakeGirls(data, state)
    for _, room in ipairs(Rooms) do data:ClearAreaGirl(room) end
    for _, girl in ipairs(state.girls) do data:UpdateAreaGirl(girl[1], girl[2], girl[3]) end
end

-- Hands the state to the shown cafe, if that is the player's own.
function CafeServer.Apply()
    local data, state = Manager.Data, CafeServer.state
    if not data or not data:IsInSelfCafe() then return end
    if data:GetCafeComfort() ~= state.comfort then data:SetCafeComfort(state.comfort) end
    data.Hot = state.hot
    TakeCustomers(data, state)
    TakeGirls(data, state)
    if not Manager.InScene or not CafeVisit.IsHome() then return end

    CafeTraining.End(state)
    Manager.Character:OnUpdateGirls()
    Manager.Character:InitCustomerQueue()
    CafeCustomers.Seat(state)
    CafeTraining.Begin(state)
    CafePets.ShowBowls(state)
    UI.Call('UI_Cafe', 'Refresh')
    UI.Call('UI_Girlassign', 'Refresh')
end

S2C.commands.Cafe = function(json)
    CafeServer.state = Json.Read(json)
    CafeServer.Apply()
    UI.Call('UI_Main', 'Refresh')
end

-- An own house that has been loaded anew has no girls yet.
local function OnHouseChange(arguments)
    if arguments[0] ~= HouseLoaded or not Manager.Data:IsInSelfCafe() then return end
    CafeServer.Apply()
    CafeServer.Ask('Cafe')
end

-- The own house

local awaited -- what to do with the answer for the house, while that is missing
local refusal -- why the server hasn't stored what stands in it
local isOutdated = false -- what stands in it was never saved
local isSaving = false
local isListening = false

local function OnHouse(code, message)
    local Take = awaited
    if Take and (code ~= 0 or message.roleid == Player.me.id) then Take(code) end
end

-- What the server has refused doesn't stay: the cafe is shown again as it is stored, as soon as nobody decorates it.
function CafeServer.DropRefused()
    local isLeaving = Game.Map.loadingId ~= Game.Map.id
    local isShown = Manager.InScene and CafeVisit.IsHome() and not isLeaving and not Decorate.isOpen
    if refusal and isShown then Map.GoBack(refusal, Manager.CafeMapId) end
end

local function OnSaved(code)
    local wasSaving = isSaving
    isSaving = false
    if code == 0 or not wasSaving then return end
    refusal = Game.Utils.ServerErrorText(code)
    CafeServer.DropRefused()
end

-- The game has taken in an answer before these functions hear of it.
local function Listen()
    if isListening then return end
    isListening = true
    UNet.Net.Register(HouseAnswer, gsproto.GetHouseInfoRsp, OnHouse)
    UNet.Net.Register(SaveAnswer, gsproto.UpdateHouseRsp, OnSaved)
end

function CafeServer.Save(room)
    Listen()
    isSaving = true
    Manager.Data:ReqSaveArea(room)
end

-- The cafe is left while it is being decorated, as by an invitation. What the player hasn't saved doesn't stay.
function CafeServer.DropUnsaved() isOutdated = true end

-- The game asks for the own house at each login, but not where a cafe is shown.
function CafeServer.OnReconnected()
    if Game.Map.id == Manager.CafeMapId and Manager.Data:IsInSelfCafe() then
        Game.NCafeNetController.ReqHouseInfo(Player.me.id)
    end
end

-- Calls `Show` once the house is there that the cafe shall show. The own one is asked for if it was missed at the login.
-- If it doesn't come, the player is back in the menu, and told why.
function CafeServer.WithHouse(Show)
    local isThere = Manager.Data:GetArea(Game.NCafeAreaType.Cafe) and not refusal and not isOutdated
    if isThere or not Manager.Data:IsInSelfCafe() then return Show() end

    Listen()
    local Take = Map.Later(function(code)
        awaited = nil
        if code ~= 0 then
            return Map.GoBack(code and Game.Utils.ServerErrorText(code) or Game.Localization.Get('gacha.noAnswer'))
        end
        refusal, isOutdated = nil, false
        Show()
    end)
    awaited = Take
    Game.NCafeNetController.ReqHouseInfo(Player.me.id)
    Game.Timer.Add(WaitSeconds, function()
        if awaited == Take then Take() end
    end)
end

Game.GlobalEvent.AddLuaEvent(Game.eEventName.OnNotifyHouseDataChange, OnHouseChange)

function CafeServer.Close() Game.GlobalEvent.RemoveLuaEvent(Game.eEventName.OnNotifyHouseDataChange, OnHouseChange) end

return CafeServer
