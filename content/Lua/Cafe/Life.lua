-- Who lives in the cafe, and what they do. What the game calls by name stands in the files of its topic.
local Game, Manager = Game, Game.NCafeManager
local function Nothing() end

CafeLogic = {CompleteEntrustTask = Nothing}
CoffeeCommon = {ShowReport = Nothing}
NCafeLogic = {}
NCafeNet = {}
NCafePet = {}
RandomEvent = {DoRandomEvent = Nothing}
Trigger = {OnClick = Nothing}
Zare = {PlayZareMusicByInfo = Nothing, GetMapBGM = function() return 0 end}
GameManager.OnBuyCoinFlyEnd = Nothing
GirlLogic = GirlLogic or {}
GirlLogic.CafeChangeSet, GirlLogic.CafeChangeSetEffect = Nothing, Nothing
NCafePetLogic.OnEnterCafe, NCafePetLogic.OnLeaveCafe = Nothing, Nothing

for _, name in ipairs {'Server', 'Purse', 'Customers', 'Girls', 'Training', 'Pets', 'Assign', 'Steer', 'Visit'} do
    require('Cafe/' .. name .. '.lua')
end

local Life = {Tour = require('Cafe/Tour.lua')}

local HudWindow = 'UI_CafeHud'

-- What the cafe's menu offers besides: a text "cafe.NAME" and what it does.
Life.buttons = {
    {'girls', function() UI.Open('UI_Girlassign') end},
    {'steer', CafeSteering.Start},
    {'songs', function() Screens.Open('song') end},
    {'visit', CafeVisit.Next},
    {'home', CafeVisit.GoHome},
}

-- Opens what belongs to the shown cafe.
function Life.OnEntered()
    UI.Open('UI_Player')
    for _, widget in pairs(UI.Open(HudWindow):Child('Layer'):Children()) do Manager.Hud:AddHUDType(widget.name, widget) end
    Manager.Editor:UpdateSeat()
    CafeVisit.OnEntered()
    CafeServer.Apply()
    Manager.Character:ForeachGirl(function(girl) girl:AiThink() end)
end

function Life.OnLeave()
    CafeSteering.Stop()
    UI.Close(HudWindow)
    UI.Close('UI_Player')
end

return Life
