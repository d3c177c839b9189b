-- Who lives in the cafe, and what they do. What the game calls by name stands in the files of its topic.
local Game, Manager = Game, Game.NCafeManager
local function Nothing() end

CafeLogic = {CompleteEntrustTask = Nothing}
CoffeeCommon = {ShowReport = Nothing}
NCafeLogic = {WalkSpeed = 3} -- cells a second
NCafeNet = {ReqClickItem = Nothing}
NCafePet = {}
RandomEvent = {DoRandomEvent = Nothing}
Zare = {PlayZareMusicByInfo = Nothing, GetMapBGM = function(info) return info.music end}
GameManager.OnBuyCoinFlyEnd = Nothing
GirlLogic = GirlLogic or {}
GirlLogic.CafeChangeSet, GirlLogic.CafeChangeSetEffect = Nothing, Nothing
NCafePetLogic.OnEnterCafe, NCafePetLogic.OnLeaveCafe = Nothing, Nothing

local RemarkSeconds = 3

-- Shows a row of NCafeHUDs.txt above somebody for a moment.
function NCafeLogic.Say(guid, remark)
    Manager.Hud:AttachText(guid, remark, {})
    Game.Timer.Add(RemarkSeconds, function() Manager.Hud:Deattach(guid, remark) end)
end

for _, name in ipairs {'Server', 'Purse', 'Customers', 'Girls', 'Training', 'Pets', 'Assign', 'Steer', 'Visit'} do
    require('Cafe/' .. name .. '.lua')
end

local Life = {Tour = require('Cafe/Tour.lua')}

local HudWindow = 'UI_CafeHud'

-- On a girl's birthday a present stands in the cafe. Who taps its bubble sees it from near.
local Birthdays = {'03-21', '08-02', '12-26'} -- month and day, by girl
local LookSeconds, LookAngle, LookDistance = 1, 20, 5

local function ShowPresents()
    for girl, day in ipairs(Birthdays) do
        if os.date('%m-%d') == day then Manager.Character:LoadBirthdayPresent(girl) end
    end
end

-- Some furniture reacts to taps: a lamp goes on and off. What lies behind a window is pressed, too.
local function Tap(piece)
    local isSeen = not Decorate.isOpen and not Game.Utils.IsPointerOverUIObject()
    local reaction = isSeen and piece:Get('Game.NCafeIC.NCafeItemClick')
    if reaction then reaction:Click() end
end

Trigger = {OnClick = function(kind, object, hud)
    if kind == 'NCafeItemClick' then return Tap(object) end
    local present = kind == 'NCafePaoPaoClick' and hud == 'GirlBirthday' and Engine.Scene.Find('BirthdayPresent')
    if not present then return end
    local camera = Manager.Camera
    camera:EnterLookAtMode(present, LookAngle, LookSeconds, LookDistance, function()
        Game.Timer.Add(2 * LookSeconds, function() camera:ExitLookAtMode(Nothing) end)
    end)
end}

-- Opens what belongs to the shown cafe.
function Life.OnEntered()
    UI.Open('UI_Player')
    local hud = UI.Open(HudWindow)
    hud:SetIndex(0) -- what people say doesn't cover the buttons
    for _, widget in pairs(hud:Child('Layer'):Children()) do Manager.Hud:AddHUDType(widget.name, widget) end
    if Manager.Data:IsInSelfCafe() then ShowPresents() end
    Manager.Editor:UpdateSeat() -- the customers are there already
    CafeCustomers.UpdateSeats()
    CafeVisit.OnEntered()
    CafeServer.Apply()
    CafeCustomers.SkipArrivals()
    Manager.Character:ForeachGirl(function(girl) girl:AiThink() end)
end

function Life.OnLeave()
    CafeSteering.Stop()
    UI.Close(HudWindow)
    UI.Close('UI_Player')
end

return Life
