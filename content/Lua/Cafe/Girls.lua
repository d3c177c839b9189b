-- What the girls of the cafe do when nobody wants anything of them.
local Manager = Game.NCafeManager
local Random = math.random

local CafeArea = 1
local TalkSeconds = 3
local BodyRadius = 0.2

CafeGirls = {}

local wishes = {} -- furniture that she shall use next, by her guid

local function Wander(girl)
    girl.State = ''
    return 'Wander'
end

local function Clean(girl)
    girl.State = ''
    girl:SetMovePos(girl:RandomCleanWallPoint())
    return 'Clean'
end

-- The first girl with nothing to do wipes the table at this seat.
function CafeGirls.AskToTidy(seat)
    local message = Game.NCafeMsgData()
    message.requestGuid, message.destinationType = seat.Guid, Game.NCafeAIType.CafeGirl
    Game.NCafeQueue.ins:Send(message, false)
end

-- Returns nil if no customer has left a table, or another one sits there.
local function Tidy(girl)
    local message = Game.NCafeQueue.ins:GetDispatchMsg(girl.Guid, Game.NCafeAIType.CafeGirl)
    local seat = message and Manager.Data:GetGuestSeat(message.requestGuid)
    if not seat or seat.guest then return nil end
    girl:SetMovePos(girl:RandomSeatTrans(seat))
    return 'Tidy'
end

-- Takes a free place on a piece of furniture, such as a sofa. Returns nil if there is none.
local function Use(girl, item)
    local piece = Manager.Utils:CanInteractive(item) and Manager.Ai:GetObject(item.Guid)
    local free = piece and piece:AvaiblePos()
    if not free then return nil end

    local point = free[Random(0, #free - 1)]
    piece:MarkObjectUsePos(girl.Guid, point)
    girl.InteractiveItem = item
    girl.ItemEventGuid = item.Guid
    girl.EventPointName = point
    girl:SetSetPos(item.Pool.Obj:Child((point:gsub('event', 'seat'))) or Manager.Utils:GetItemPoint(item.Guid, point))
    Manager.Utils:UpdateCharacterEventPos(girl, item.Guid, 'event_')
    return 'Rest'
end

local function UseAny(girl)
    for _, item in pairs(Manager.Data:GetAreaItems(girl.RealArea)) do
        local action = Use(girl, item)
        if action then return action end
    end
end

-- Lets her use a piece of furniture as soon as she has finished what she does.
function CafeGirls.Send(girl, item) wishes[girl.Guid] = item end

local function LeaveFurniture(girl)
    local piece = Manager.Ai:GetObject(girl.ItemEventGuid)
    if piece then piece:UnmarkObject(girl.Guid) end
    girl.ItemEventGuid = 0
    girl.InteractiveItem = nil
end

function NCafeLogic.OnGirlThink(girl)
    if girl == CafeSteering.Girl() or girl.IsStateControling or girl.TrainInfo then return '' end
    if girl.ItemEventGuid ~= 0 then LeaveFurniture(girl) end
    local wish = wishes[girl.Guid]
    wishes[girl.Guid] = nil
    if wish then return Use(girl, wish) or Wander(girl) end

    if girl.State == 'S_RandomMove' then return Wander(girl) end
    if girl.State == 'S_CleanWall' then return Clean(girl) end
    if girl.RealArea ~= CafeArea and Random(3) == 1 then return UseAny(girl) or 'Choose' end
    return girl.RealArea == CafeArea and Tidy(girl) or Random(5) == 1 and 'Talk' or 'Choose'
end

-- Lets others walk round a girl or customer with more room than their thin agents take by themselves.
function CafeGirls.Widen(actor) actor.object:Get('Engine.NavigationAgent').radius = BodyRadius end

function NCafeLogic.OnGirlLoaded(girl)
    CafeGirls.Widen(girl)
    girl.Speed = NCafeLogic.WalkSpeed
    girl:AiThink()
end

function NCafeLogic.GetTalkTime() return Random(2) == 1 and TalkSeconds or -1 end

function NCafeLogic.StartTalk(guid) NCafeLogic.Say(guid, 'GirlTalk' .. Random(3)) end

-- Whoever was doing something begins anew once the furniture stands elsewhere.
function NCafeLogic.OnDiyEditFinish(actor)
    actor:DiyFinishUpdatePos()
    if actor.Type == Game.NCafeAIType.CafeGirl then NCafeLogic.OnGirlTrain(actor) end -- another view has other places
end

function NCafeLogic.OnBossThink(boss)
    boss.WaitTarget = Random(3, 6)
    return 'Polish'
end

return CafeGirls
