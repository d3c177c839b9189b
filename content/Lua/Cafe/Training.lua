-- The girls' rooms and training, and who is told of it. A training place is 10 times its kind, and the place there.
local Manager = Game.NCafeManager
local Localization = Game.Localization

local Actions = {'Train1', 'Train2'} -- of the girls' state machine, by kind
local BallGameOutDoor, BallGame, BallGameAction = 1000, 1, 'StartTrain5'

CafeTraining = {}

local function Find(girlId)
    for _, entry in ipairs(CafeServer.state.training) do
        if entry[1] == girlId then return entry end
    end
end

-- Returns the first place that nobody has, for one kind of training after the other.
function CafeTraining.FreePlace()
    local taken = {}
    for _, entry in ipairs(CafeServer.state.training) do taken[entry[2]] = true end
    for place = 1, 3 do
        for kind = #Actions, 1, -1 do
            if not taken[kind * 10 + place] then return kind * 10 + place end
        end
    end
end

-- What the cafe asks about a girl of the player's.
function GirlCommon.CsGet(girlId, what)
    local training = Find(girlId)
    if what == 'TrainPos' then return training and training[2] or 0 end
    return 0
end

function GirlCommon.CsGetTraining(girlId) return Find(girlId) ~= nil end

function GirlCommon.GetGirlBirthSpIcon(girlId) return ('Npc/icon_girl_%02d.png'):format(girlId) end

-- Takes her to her place.
local function Place(girl)
    local training = girl.TrainInfo
    if not training then return end
    girl:UpdateTrainInfo(training.Pos, training.EndTime, training.TotalTime) -- with her clothes
    local kind = training.Pos // 10
    local outDoor = Manager.Data:GetOutDoorItem()
    local isBallGame = kind == BallGame and outDoor and outDoor.Id == BallGameOutDoor
    girl:SetSetPos(girl:GetTrainStartPoint())
    girl:SendEvent(isBallGame and BallGameAction or Actions[kind])
end

function NCafeLogic.OnGirlTrain(girl) Place(girl) end

-- Whoever decorates may take away what the girls train on, or sit on. They begin anew when she has finished.
function CafeTraining.Pause()
    Manager.Character:ForeachGirl(function(girl)
        if girl.TrainInfo then
            girl:SendEvent('Idle')
        elseif girl.ItemEventGuid ~= 0 then
            girl:SendEvent('GetUp')
        end
    end)
end

function NCafeLogic.OnGirlTrainEnd(girl) girl:SendEvent('EndTrain') end

-- Sends home those whose training is over. They must still be in the scene: others may play with them.
function CafeTraining.End(state)
    local trains = {}
    for _, entry in ipairs(state.training) do trains[entry[1]] = true end
    Manager.Character:ForeachGirl(function(girl)
        if girl.TrainInfo and not trains[girl.Id] then Manager.Character:OnTrainEnd(girl.Id) end
    end)
end

function CafeTraining.Begin(state)
    for _, entry in ipairs(state.training) do
        local girl = Manager.Character:GetGirl(Manager.Data.CafeRoleId, entry[1])
        if not girl or not girl.TrainInfo then Manager.Character:StartTrain(entry[1], entry[2], entry[3], entry[4]) end
    end
end

-- The time is over: the server is asked to end it.
function GirlLogic.TimeEndTrain()
    for _, entry in ipairs(CafeServer.state.training) do
        if entry[3] <= Game.ServerStatus.Timestamp() then CafeServer.Ask('CafeTrainEnd', '{"girl": %d}', entry[1]) end
    end
end

return CafeTraining
