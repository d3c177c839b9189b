-- The levels as places of a small town. A tap flies to one; "Play" starts it. Each opens once the one before it is won.
local Localization, MapCamera, Vec3, Color = Game.Localization, Game.ChooseLevelCamera, Engine.Vec3, Engine.Color

local Window = 'UI_LevelMapNew'
local LevelMap = 20
local Town, Sites = 'LevelMap/Town.prefab', {'LevelMap/School.prefab', 'LevelMap/Gym.prefab', 'LevelMap/Park.prefab'}
local Closed = 'LevelMap/Site.prefab' -- a slot without a level yet
local Gold, Blue, Dark = Color(1, 0.84, 0.35, 1), Color(0.2, 0.42, 0.85, 0.95), Color(0.07, 0.09, 0.15, 0.8)
local ClickEvent = 4

local maps = Progress.maps -- of the levels, in their order; each has the slot of its number
local focused -- the slot that the camera has flown to

local DoorStep, AboveRoof = Vec3(0, 0, -1.5), Vec3(0, 2.9, 0)

-- Returns the copy number so-and-so of a list's only template, which is made when it is first asked for.
local function Copy(list, template, number)
    local copy = list:Child(template .. number)
    if copy then return copy end
    copy = Game.Utils.Clone(list:Child(template), list, true)
    copy.name = template .. number
    copy:SetActive(true)
    return copy
end

-- Returns three stars, of which the player has won the full ones, or what she has to do first.
local function Describe(level)
    local stars = Progress.Stars(level)
    if not Progress.IsOpen(level) then return Localization.Get('map.closed') end
    return string.rep('★', stars) .. string.rep('☆', 3 - stars)
end

local function FillLabel(label, level)
    label:Child('Text'):Get('Engine.UiText').text = level .. ' · ' .. Game.Map.Find(maps[level]).name
    label:Child('Stars'):Get('Engine.UiText').text = Describe(level)
    label:Get('Engine.Image').color = level == Progress.Next() and Blue or Dark
end

-- Names the slots that have levels, and joins them in their order.
local function DrawLines()
    local window = UI.GetWindowGameObject(Window)
    if not window then return end
    local lines, labels = window:Child('Lines'), window:Child('Labels')
    local function Place(slot, offset) return lines:ToLocal(MapCamera.ins:GetOffsetPosition(slot, offset)) end
    local last = math.min(#maps, MapCamera.ins.maxCount)
    for slot = 1, last do
        local label, place = Copy(labels, 'Label', slot), Place(slot, AboveRoof)
        label:Get('Engine.UiRect').anchoredPosition = Engine.Vec2(place.x, place.y)
        if slot < last then
            MapCamera.ins:UpdateLine(Copy(lines, 'Line', slot), Place(slot, DoorStep), Place(slot + 1, DoorStep))
        end
    end
end

local function ShowBoard(slot)
    local board = UI.GetWindowGameObject(Window):Child('Board')
    board:SetActive(slot ~= nil)
    for _, name in ipairs {'Lines', 'Labels', 'Hint'} do
        UI.GetWindowGameObject(Window):Child(name):SetActive(not slot)
    end
    if not slot then return end
    local isOpen = Progress.IsOpen(slot)
    board:Child('Name'):Get('Engine.UiText').text = slot .. ' · ' .. Game.Map.Find(maps[slot]).name
    board:Child('Stars'):Get('Engine.UiText').text =
        isOpen and Describe(slot) or Localization.Get('map.winFirst'):format(slot - 1)
    UI.Enable(board:Child('Play'), isOpen)
end

local function Leave()
    if not focused then return Lobby.GoToMenu() end
    focused = nil
    MapCamera.ins:UnFocusChild(DrawLines)
    MapCamera.ins.selectEffectTran:SetActive(false)
    ShowBoard(nil)
end

UI.scripts[Window] = {
    OnBack = Leave,

    OnOpen = function(window)
        focused = nil
        local map = MapCamera.ins
        map:LoadLevelPrefab(Town, 1)
        if #maps > map.maxCount then
            Game.Logger.Error('{0} has {1} places for {2} levels: add "Level{2}"', Town, map.maxCount, #maps)
        end
        for slot = 1, map.maxCount do
            map:InitChildItem(maps[slot] and (Sites[slot] or Sites[1]) or Closed, slot)
            if not maps[slot] or not Progress.IsOpen(slot) then map:DisableChildItem(slot) end
            if maps[slot] then
                local label = Copy(window:Child('Labels'), 'Label', slot)
                label:Get('Engine.Button').onClick:Add(function() UI.Call(Window, 'ModelEnterFight', slot) end)
                FillLabel(label, slot)
            end
        end
        map:UpdateSelectEffectColor(Gold, 1)
        map.updatePos = DrawLines
        Game.LuaUtils.AddEventTrigger(window:Child('Stage'), ClickEvent, function() map:ClickModel() end)
        window:Child('Board/Play'):Get('Engine.Button').onClick:Add(function() Map.LoadById(maps[focused]) end)
    end,

    -- The map tells which slot was touched.
    ModelEnterFight = function(slot)
        if not maps[slot] or focused == slot then return end
        focused = slot
        MapCamera.ins:FocusOnChild(slot, DrawLines, true)
        ShowBoard(slot)
    end,
}

return {
    order = 5,
    map = LevelMap,

    Open = function() UI.Open(Window) end,

    Tour = function(tour)
        tour.Picture()
        tour.Tap('LevelRoot/Level3/childItem')
        tour.Until(function() return focused == 3 end, 'the flight to level 3')
        tour.Wait(1)
        tour.Picture('level')
        tour.Tap('UI_LevelMapNew/Board/Play')
        tour.Check(Game.Map.id == LevelMap and focused == 3, 'Level 3 is open before level 2 is won.')
        tour.Key('Escape')
        tour.Wait(1)
        tour.Tap('LevelRoot/Level1/childItem')
        tour.Wait(1)
        tour.Tap('UI_LevelMapNew/Board/Play')
        tour.Until(function() return Game.GameMode.IsBegin end, 'level 1')
    end,
}
