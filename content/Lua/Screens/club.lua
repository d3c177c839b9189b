-- The club's world: a ball of cells. A tap flies to a cell; "Plan a route" joins cells to a way.
local ClubMgr, Localization = Game.ClubMgr, Game.Localization

local Window = 'UI_ClubBossMap'
local RouteGroup = 64 -- of tasks
local Full = 100
local Scores = {[11] = Full, [12] = Full, [13] = 40, [22] = Full, [23] = 70} -- of cells that were fought
local Open = {3, 14, 24, 33}                                                  -- cells that can be fought now

local AboveRaised = Engine.Vec3(1.0065, 1.0065, 1.0065) -- lifts the line from the ball to the top of raised cells

local world -- the component of the scene
local isEditing
local isLeaving = false -- a cell, on the way back to where all are seen
local wantsToEdit = false -- once there

local function Text(key, ...) return Localization.Get('club.' .. key):format(...) end

local function ShowInfo(text, hint)
    local bar = UI.GetWindowGameObject(Window):Child('Bar')
    bar:Child('Info'):Get('Engine.UiText').text = text
    bar:Child('Hint'):Get('Engine.UiText').text = Text(hint or 'colors')
end

local function LoadClub()
    local club = ClubMgr.Instance
    club:ClubMgrLoad(1)
    club:ClearClubBossData()
    for cell, score in pairs(Scores) do ClubMgr.SetClubBossData(cell, Full, score, true) end
    for _, cell in ipairs(Open) do ClubMgr.SetClubBossData(cell, Full, 0, true) end
end

local function AddLabels(labels)
    for cell, score in pairs(Scores) do
        local label = Game.Utils.Clone(labels:Child('Label'), labels, true)
        label.name = tostring(cell)
        label:SetActive(true)
        label:Get('Engine.UiText').text = score .. '%'
    end
    world:InitInfo(labels)
end

-- The planned cells. The game server keeps them among the player's tasks, the first as task 1.
local function Route()
    local route = {}
    repeat
        local cell = Game.Player.GetTask(RouteGroup, #route + 1)
        if cell ~= 0 then route[#route + 1] = cell end
    until cell == 0
    return route
end

local function ShowRoute() ShowInfo(Text('route', #world:GetEditWayPoint()), 'extend') end

-- All cells, and the way that is planned.
local function ShowWorld()
    local route, line = Route(), world.object:Child('ball/line')
    line.localScale = Engine.Vec3(1, 1, 1)
    if #route > 0 then world:RefreshWay(route) else world:InitLines() end
    line.localScale = AboveRaised
    ShowInfo(#route > 0 and Text('route', #route) or Text('choose'))
end

local function KeepRoute()
    local cells = world:GetEditWayPoint()
    for place = 1, math.max(#cells, #Route()) do
        Game.Player.SetTask(RouteGroup, place, place <= #cells and cells[place - 1] or 0)
    end
end

local function LeaveCell()
    isLeaving = true
    world:LuaCallMoveBack()
end

local function ToggleEditing()
    if world.CurSelectGrid ~= 0 then LeaveCell() end
    wantsToEdit = isLeaving
    if wantsToEdit then return end

    if isEditing then KeepRoute() end
    isEditing = not isEditing
    world:SetEditWay(isEditing, Route())
    local label = UI.GetWindowGameObject(Window):Child('Bar/Edit/Text'):Get('Engine.UiText')
    label.text = Localization.Get(isEditing and 'ui.UI_ClubBossMap.done' or 'ui.UI_ClubBossMap.edit')
    if isEditing then ShowRoute() else ShowWorld() end
end

-- What the ball calls

ClubCommon = ClubCommon or {}

function ClubCommon.OnClickGrid(cell, hasArrived)
    if hasArrived == 0 then return end
    local data = ClubMgr.Instance:GetClubBossGridData(cell)
    ShowInfo(Text('cell', cell) .. ' · ' .. (data and Text('score', data.curScore, data.MaxScore) or Text('closed')), 'back')
end

function ClubCommon.OnEditWayAdd() ShowRoute() end

function ClubCommon.OnEditWayRemove() ShowRoute() end

UI.scripts[Window] = {
    OnOpen = function(window)
        isEditing, isLeaving, wantsToEdit = false, false, false
        world = Engine.Scene.Find('Club'):Get('Game.ClubWorld')
        LoadClub()
        window:Child('Bar/Edit'):Get('Engine.Button').onClick:Add(ToggleEditing)
        ShowInfo(Text('choose'))
        world:OnEnter(function()
            Game.Loading.Hide()
            ShowWorld()
            local centre = Game.CanvasCamera.Camera:WorldToScreen(window.position)
            world:InitScreenCenterPos(Engine.Vec2(centre.x, centre.y))
            AddLabels(window:Child('Labels'))
        end)
    end,

    -- "«" and Esc lead back from a cell first.
    OnBack = function()
        if isEditing then return ToggleEditing() end
        if world.CurSelectGrid == 0 then return Lobby.GoToMenu() end
        LeaveCell()
    end,

    OnClickGridCanle = function()
        isLeaving = false
        ShowWorld()
        if wantsToEdit then ToggleEditing() end
    end,
}

return {
    order = 9,
    map = 24,
    hidesLoading = true,

    Open = function() UI.Open(Window) end,

    Tour = function(tour)
        local function Cell(id) return string.format('root/jichu%03d/%d/Top', id, id) end
        local function Arrives(id)
            return function() return world.CurSelectGrid == id end
        end

        tour.Wait(1.5)
        tour.Picture()
        tour.Drag(Cell(25), {120, -60})
        tour.Wait(1)
        tour.Tap(Cell(13))
        tour.Until(Arrives(13), 'cell 13')
        tour.Wait(1)
        tour.Picture('cell')
        tour.Tap('UI_ClubBossMap/Bar/Edit')
        tour.Until(function() return isEditing end, 'the route')
        tour.Tap(Cell(12)) -- refused: it was fought already
        tour.Tap(Cell(14))
        tour.Tap(Cell(25))
        tour.Wait(0.5)
        tour.Picture('route')
        tour.Check(#world:GetEditWayPoint() == 2, 'The route lacks a cell.')
        tour.Tap('UI_ClubBossMap/Bar/Edit')
        tour.Tap('UI_ClubBossMap/Bar/Edit')
        tour.Check(#world:GetEditWayPoint() == 2, 'The planned route is lost.')
        tour.Tap('UI_ClubBossMap/Bar/Edit')

        tour.Fiddle(20)
        if isEditing then ToggleEditing() end
        tour.Wait(2)
        world:OnClickGrid(24)
        tour.Until(Arrives(24), 'cell 24', 5)
    end,
}
