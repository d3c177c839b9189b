-- What the player of an online match has to know at a glance: when the fight begins, whether the connection holds, how
-- to raise a girl who has fallen, and where the safe circle lies.
local Localization, Link, Time, Vec2, Vec3 = Game.Localization, UNet.ReConnection, Engine.Time, Engine.Vec2, Engine.Vec3
local Fight, FightConfig, Stage = Game.Fight, Online.FightConfig, Online.EStageType

local Window = 'UI_MatchInfo'
local PeriodSeconds = 0.1
local SilenceSeconds = 2 -- on the room's link; after 8 the game asks whether to connect again
local PointerPixels = 230 -- from the screen's middle
local Red, White = Engine.Color(1, 0.35, 0.35, 1), Engine.Color(1, 1, 1, 0.9)

local MatchInfo = {}

local start = 0 -- of the fight, in battle time
local readySeconds = {[Stage.BattleTeamReady] = 10}

local function CurrentStage()
    local stages = Fight.Ins.stageMgr
    return stages and stages.curStage and stages.curStage.Id
end

local function IsLinkSilent() return Link.LastRevTime > 0 and Time.Real() - Link.LastRevTime > SilenceSeconds end

local function HasFallenFriend()
    if FightConfig.isEC or FightConfig.isTeamFight then return false end
    local team = Fight.GetLocalTeam()
    if not team or team.AliveGirlCount == 0 then return false end -- that has a window of its own
    for _, player in pairs(Fight.Ins.room.players) do
        local girls = 0
        for _, girl in pairs(player.team.members) do girls = girls + (girl:IsPet() and 0 or 1) end
        if player.team.AliveGirlCount < girls then return true end
    end
    return false
end

-- Returns what is most worth knowing, or an empty text.
local function Notice()
    if IsLinkSilent() then return Localization.Get('match.silent') end
    local stage = CurrentStage()
    if stage == Stage.BattleTeamReady or stage == Stage.Square then
        local left = math.ceil((readySeconds[stage] or 0) - (Time.Now() - start))
        return left > 0 and Localization.Get('match.begins'):format(left) or Localization.Get('match.soon')
    end
    return HasFallenFriend() and Localization.Get('match.rescue') or ''
end

-- Returns the direction in which a player sees a way over the ground.
local function OnScreen(here, way)
    local camera = Engine.Camera.Main()
    local step = way:Normalized()
    local ahead = Vec3(here.x + step.x, here.y, here.z + step.z)
    local from, to = camera:WorldToScreen(here), camera:WorldToScreen(ahead)
    return Vec2(to.x - from.x, to.y - from.y):Normalized()
end

local function IsLargeMapOpen()
    local window = UI.GetWindowGameObject('UI_BattleFight')
    return window and window:Child('MaxMap'):IsSwitchedOn()
end

-- Points to the next circle for as long as she stands outside.
local function ShowWayToCircle(pointer)
    local wall = FightConfig.isEC and Engine.Scene.Find('BattleGroundCircleMesh')
    local team = Fight.GetLocalTeam()
    local here = wall and team and team.leader and team.leader.object.position
    local circle = here and wall:Get('Game.CircleMeshRender')
    local way = circle and Vec3(circle.NextCenter.x - here.x, 0, circle.NextCenter.z - here.z)
    local isOutside = way and CurrentStage() == Stage.BattleGroundChange and way:Length() > circle.NextRange
    local isShown = isOutside and not IsLargeMapOpen()
    pointer:SetActive(isShown or false)
    if not isShown then return end

    local direction = OnScreen(here, way)
    pointer:Get('Engine.UiRect').anchoredPosition = Vec2(direction.x * PointerPixels, direction.y * PointerPixels)
    local arrow = pointer:Child('Arrow')
    arrow.angles = Vec3(0, 0, math.deg(math.atan(-direction.x, direction.y)))
    local fromCenter = Vec3(circle.NowCenter.x - here.x, 0, circle.NowCenter.z - here.z):Length()
    arrow:Get('Engine.Image').color = fromCenter > circle.NowRange and Red or White
    pointer:Child('Text'):Get('Engine.UiText').text = string.format('%d m', math.ceil(way:Length() - circle.NextRange))
end

local function Refresh()
    local window = UI.GetWindowGameObject(Window)
    if not window then return end
    local text = Notice()
    window:Child('Notice'):SetActive(text ~= '')
    window:Child('Notice/Text'):Get('Engine.UiText').text = text
    ShowWayToCircle(window:Child('Pointer'))
end

-- The fight has started. The window is there until its result, or until the map is left.
function MatchInfo.Start()
    start = Time.Now()
    readySeconds[Stage.Square] = tonumber(Game.Configure.Get('Online', 'SquareStageTime')) or 0
    UI.Open(Window)
    Game.Timer.Add(PeriodSeconds, PeriodSeconds, Refresh)
end

function MatchInfo.Stop() UI.Close(Window) end

return MatchInfo
