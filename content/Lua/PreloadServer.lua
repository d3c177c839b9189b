-- The room server's first script: fights there need none of the client's.
local Fight, Stage = Game.Fight, Online.EStageType

-- Online levels drop no rewards.
LevelManager = {LoadDropOthers = function() end}

-- Matches that nobody plays are over sooner.
local ShortPointSeconds = 6 -- in place of 90, for each capture point
local HurrySeconds = 0.1
local CircleHurry = 4 -- times as fast the circle of a battle royale shrinks

local function HurryCircle()
    local stage = Fight.Ins.stageMgr and Fight.Ins.stageMgr.curStage
    if stage and stage.Id == Stage.BattleGroundChange then stage.time = stage.time + HurrySeconds * (CircleHurry - 1) end
end

local function Shorten()
    for _, point in pairs(Fight.Ins.room.occupyData.points) do point.Life = ShortPointSeconds end
    Game.Timer.Add(HurrySeconds, HurrySeconds, HurryCircle)
end

if Game.Configure.Get('Match', 'is_short') == 'true' then
    Game.GlobalEvent.AddLuaEvent(Game.eEventName.OnNotifyGameStart, Shorten)
end
