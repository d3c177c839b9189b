-- What a client does in a battle royale beyond the other online modes.
local Joystick, Vec2 = Game.FightJoystick, Engine.Vec2

Royale = {}

local StepSeconds = 0.25
local NearEnough = 0.5 -- of the next circle's radius

local function Leader()
    local team = Game.Fight.GetLocalTeam()
    return team and team.leader and team.leader.playerController
end

-- Casts what she has picked, and holds a picked weapon while it has ammunition.
local function UseLoot(girl)
    local screen = Game.UI_BattleFight.Ins
    if not screen or not screen.IsActive then return end

    for _, button in ipairs {screen.Skill1, screen.Skill2} do
        if not button.Isbanned then button:FireSkill(true) end
    end
    if girl:GetIsUseDefaultWeapon() == (girl:GetBulletNumber() > 0) then girl:ClickChangeWeapon() end
end

local function PlayOneStep()
    local girl, wall = Leader(), Engine.Scene.Find('BattleGroundCircleMesh')
    if not girl or not wall then return end

    local circle, here = wall:Get('Game.CircleMeshRender'), girl.object.position
    local way = Vec2(circle.NextCenter.x - here.x, circle.NextCenter.z - here.z)
    if way:Length() > circle.NextRange * NearEnough + 1 then
        Joystick.onMove(way:Normalized())
    else
        Joystick.onMoveStop()
    end
    Joystick.onFight(Vec2(0, 0))
    UseLoot(girl)
end

-- The mode has no automatic control, so this holds the sticks: into the circle, firing at whoever is near.
function Royale.PlayByItself() Game.Timer.Add(StepSeconds, StepSeconds, PlayOneStep) end

-- Returns the key of the result's title, and a line on how the player did. Her level always ends as lost.
function Royale.Result()
    local girl = Game.Fight.GetLocalTeam().leader
    girl.underfooting:SetActive(girl.playerController.IsAlive) -- the fallen vanish, but for the ring
    local record = Leader().chickenRecordData
    local rank = record.rank
    if rank == 0 then rank = Game.Fight.Ins.room:GetAlivePlayersCount() end -- she leaves the others to it
    local line = Game.Localization.Get('royale.result'):format(rank, record.killedPeopleNum, record.totalScore)
    return record.rank == 1 and 'level.won' or 'level.lost', line
end
