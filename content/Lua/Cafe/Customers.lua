-- A customer comes, orders, waits for a seat and for his coffee, drinks, pays and goes. Each step names an action of his
-- state machine (Machines/Cafe/Guest) and the step after it.
local Manager = Game.NCafeManager

local CafeArea, ByLauncher = 1, 1
local SeatsPerTable = 10 -- in the numbers of seats
local BellSeconds = 0.5
local Queue = {'Order', 'Queue_1', 'Queue_2', 'Queue_3'} -- points of the scene

CafeCustomers = {}

-- By the customer's guid: his next step, his place in the queue, whether a girl is on her way, and whether he was there
-- before the player.
CafeCustomers.minds = {}
local minds = CafeCustomers.minds

local function FreeSeat()
    local free
    Manager.Data:ForeachSeat(function(seat)
        if not free and not seat.guest then free = seat.Guid end
    end)
    return free
end

-- Two girls at one table would stand in the same place.
local function IsGirlAtTable(seat)
    for guid, mind in pairs(minds) do
        local guest = mind.isServed and mind.step == 'waitsForCoffee' and Manager.Character:GetGuest(guid)
        if guest and guest.Seat and guest.Seat.Guid // SeatsPerTable == seat.Guid // SeatsPerTable then return true end
    end
    return false
end

-- Sends a girl who serves him. If something keeps her from it, he asks again.
local function CallGirl(guest, mind)
    if IsGirlAtTable(guest.Seat) then return end
    local girl = Manager.Ai:GetUnBusyCharacter(CafeArea, Game.NCafeAIType.CafeGirl, 0)
    if not girl then return end
    mind.isServed = true
    local event = Manager.Ai:LaunchEvent(girl.Guid, guest.Guid, 'Serve', ByLauncher)
    event.onBefore = function()
        girl.gs = guest
        girl:SetMovePos(girl:RandomSeatTrans(guest.Seat))
    end
    event.onFinish = function() mind.step = 'drinks' end
    event.onCancel = function() mind.isServed = false end
end

-- Returns the first place before the counter where nobody waits.
local function FreePlace()
    local taken = {}
    for _, mind in pairs(minds) do taken[mind.place or ''] = true end
    for _, place in ipairs(Queue) do
        if not taken[place] then return place end
    end
    return Queue[#Queue]
end

local steps = {
    comes = function(guest, mind)
        mind.place = FreePlace()
        guest:SetMovePos(Manager.Settings:ScenePoint(mind.place, 0))
        return 'Come', 'orders'
    end,
    orders = function() return 'Order', 'looksForSeat' end,
    looksForSeat = function(guest)
        local seat = Manager.Data:GetCoffeeCount() > 0 and FreeSeat()
        if seat then CafeServer.Ask('CafeSeat', '{"guest": %d, "seat": %d}', guest.Guid, seat) end
        return 'Wait', 'looksForSeat'
    end,
    sits = function(guest, mind)
        mind.place = nil
        guest:SetMovePos(guest:RandomSeatTrans())
        guest:SetSetPos(guest:GetSeatBizPoint())
        return 'Sit', 'waitsForCoffee'
    end,
    waitsForCoffee = function(guest, mind)
        if not CafeVisit.IsHome() then return 'Drink', 'waitsForCoffee' end -- others' customers have theirs
        if not mind.isServed then CallGirl(guest, mind) end
        return 'Wait', 'waitsForCoffee'
    end,
    drinks = function(guest)
        guest:CalcEatCoffeeTime()
        return 'Drink', 'pays'
    end,
    pays = function(guest)
        CafeServer.Ask('CafePay', '{"guest": %d}', guest.Guid)
        return 'Wait', 'pays'
    end,
    leavesCoins = function() return 'Pay', 'goes' end,
    goes = function(guest)
        guest:SetSetPos(guest:RandomLeaveTrans())
        return 'Leave', 'isGone'
    end,
    isGone = function(guest)
        if guest.Seat then CafeGirls.AskToTidy(guest.Seat) end
        minds[guest.Guid] = nil
        guest:ReturnSeat()
        Manager.Ai:DestroyAiObject(guest.Guid)
        return ''
    end,
}

function NCafeLogic.OnGuestLoaded(guest)
    CafeGirls.Widen(guest)
    guest.Speed = NCafeLogic.WalkSpeed
    minds[guest.Guid] = {step = guest.Seat and 'sits' or 'comes'}
end

function NCafeLogic.OnGuestThink(guest)
    local mind = minds[guest.Guid]
    if not mind then return '' end
    local action, next = steps[mind.step](guest, mind)
    mind.step = next
    if mind.wasThere then guest.object.position = guest.MovePos end
    mind.wasThere = false
    return action
end

-- Now and then a customer says something.
function NCafeLogic.OnHUDAction(guest)
    local remark = Manager.Utils:RandomHUDAction(Manager.Settings:Action('Guest'))
    if remark ~= '' then NCafeLogic.Say(guest.Guid, remark) end
end

local CupPrice, BrewedCups = 2, 5

local function GoldToBrew() return CupPrice * BrewedCups * #CafeServer.state.coffee end

function CafeCustomers.CanBrew() return Game.Player.me.gold >= GoldToBrew() end

-- Makes some cups of each kind.
function CafeCustomers.Brew()
    for _, coffee in ipairs(CafeServer.state.coffee) do
        CafeServer.Ask('CafeBrew', '{"coffee": %d, "cups": %d}', coffee[1], BrewedCups)
    end
end

-- Returns true if a customer has got his coffee.
function CafeCustomers.IsDrinking()
    for _, mind in pairs(minds) do
        if mind.step == 'pays' then return true end
    end
    return false
end

-- Whoever is known when the player comes has been there for a while: he doesn't walk in with all the others.
function CafeCustomers.SkipArrivals()
    for _, mind in pairs(minds) do mind.wasThere = true end
end

-- Finds out which seats can be reached. The ways change in the frame after the furniture.
function CafeCustomers.UpdateSeats()
    Game.Timer.Add(0.1, function()
        if not Manager.InScene then return end
        Manager.Editor:UpdateSeat()
        UI.Call('UI_Cafe', 'Refresh')
    end)
end

-- Leads the customers to the seats that the server has given them.
function CafeCustomers.Seat(state)
    for _, entry in ipairs(state.seats) do
        local guest, seat = Manager.Character:GetGuest(entry[2]), Manager.Data:GetGuestSeat(entry[1])
        if not seat then
            CafeServer.Ask('CafeSendAway', '{"guest": %d}', entry[2])
            if guest then minds[entry[2]] = {step = 'isGone'} end
        elseif not guest then
            Manager.Character:LoadGuest(seat.guest, seat)
        elseif not guest.Seat then
            minds[entry[2]].step = 'sits'
            guest:DoBizLogic(seat)
        end
    end
end

-- [guest, gold, extra gold]
S2C.commands.CafePaid = function(json)
    local id, gold, extra = table.unpack(Json.Read(json))
    local guest = Manager.InScene and Manager.Character:GetGuest(id)
    if not guest then return end
    CoffeeCommon.AddCacheGold(gold + extra)
    guest:SetEarn(gold, 0, 1, extra, 0, 0)
    minds[id].step = 'leavesCoins'
end

-- A customer at the counter rings, and waits a moment.
function CafeCustomers.RingBell(done) Game.Timer.Add(BellSeconds, done) end

function NCafeNet.ReqCustomerQueue() CafeServer.Ask('CafeInvite') end

return CafeCustomers
