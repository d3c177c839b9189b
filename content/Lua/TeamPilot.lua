-- Plays a team fight at the sticks. The room server grants automatic control there only to robots and absent players.
local Camera, Fight, FightConfig = Game.FightingCamera, Game.Fight, Online.FightConfig
local Navigation, Vec3 = Engine.Navigation, Engine.Vec3

local PeriodSeconds = 0.2
local FireDistance = 4.5 -- metres; from farther off a shotgun hardly hits
local PointDistance = 2  -- she stands this near to a capture point's centre
local AllAreas = 0xFFFFFFFF
local Still = Vec3(0, 0, 0)

local TeamPilot = {}

local path = Engine.NavigationPath()

-- Returns where the nearest living enemy stands, and how far that is.
local function NearestEnemy(me, here)
    local nearest, distance = nil, math.huge
    for _, player in pairs(Fight.Ins.room:GetAlivePlayers()) do
        local there = player.team.leader.object.position
        if player.teamId ~= me.teamId and Vec3.Distance(here, there) < distance then
            nearest, distance = there, Vec3.Distance(here, there)
        end
    end
    return nearest, distance
end

-- Returns where to go, or nil to stay.
local function Destination(here, enemy, isFiring)
    local point = FightConfig.isOccupy and Fight.Ins.room.occupyData:GetCurOccupyPoint()
    if point then return Vec3.Distance(here, point.postion) > PointDistance and point.postion or nil end
    return not isFiring and enemy or nil
end

local function Heading(here, destination)
    Navigation.FindPath(here, destination, AllAreas, path)
    for _, corner in pairs(path.corners) do
        local way = Vec3(corner.x - here.x, 0, corner.z - here.z)
        if way:Length() > 0.5 then return way:Normalized() end
    end
    return Still
end

local function Steer()
    local me = Fight.GetLocalPlayer()
    if Game.GameMode.IsEnd or not me or me.team.AliveGirlCount == 0 then return end

    local here = me.team.leader.object.position
    local enemy, distance = NearestEnemy(me, here)
    local isFiring = distance <= FireDistance
    local destination = Destination(here, enemy, isFiring)

    Camera.On_JoystickMove(destination and Heading(here, destination) or Still)
    if isFiring then Camera.On_JoystickAttackStart(Still) else Camera.On_JoystickAttackEnd(Still) end
end

-- Steers until the map is left.
function TeamPilot.Start() Game.Timer.Add(PeriodSeconds, PeriodSeconds, Steer) end

return TeamPilot
