-- The levels as places of a small town. A tap flies to one; "Play" starts it.
local Levels = require('Levels.lua')
local MapCamera, Vec3, Color = Game.ChooseLevelCamera, Engine.Vec3, Engine.Color

local Window = 'UI_LevelMapNew'
local LevelMap = 20
local Town, Sites = 'LevelMap/Town.prefab', {'LevelMap/School.prefab', 'LevelMap/Gym.prefab', 'LevelMap/Park.prefab'}
local Closed = 'LevelMap/Site.prefab' -- a slot without a level yet
local Gold = Color(1, 0.84, 0.35, 1)
local ClickEvent = 4

local maps = {} -- of the levels, in their order
local focused   -- the slot that the camera has flown to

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

-- Names the slots that have levels, and joins them in their order.
local function DrawLines()
    local window = UI.GetWindowGameObject(Window)
    if not window then return end
    local lines, labels = window:Child('Lines'), window:Child('Labels')
    local function Place(slot, offset) return lines:ToLocal(MapCamera.ins:GetOffsetPosition(slot, offset)) end
    for slot, map in ipairs(maps) do
        local label, place = Copy(labels, 'Label', slot), Place(slot, AboveRoof)
        label:Get('Engine.UiRect').anchoredPosition = Engine.Vec2(place.x, place.y)
        label:Child('Text'):Get('Engine.UiText').text = slot .. ' · ' .. Game.Map.Find(map).name
        if slot < #maps then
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
    board:Child('Name'):Get('Engine.UiText').text = Game.Map.Find(maps[slot]).name
    board:Child('Play'):Get('Engine.Button').interactable = true
end

local function Leave(name)
    if not focused then return Lobby.GoToMenu() end
    focused = nil
    MapCamera.ins:UnFocusChild(DrawLines)
    ShowBoard(nil)
end

UI.scripts[Window] = {
    OnBack = Leave,

    OnOpen = function(window)
        focused = nil
        maps = {}
        for map in pairs(Levels) do maps[#maps + 1] = map end
        table.sort(maps)

        local map = MapCamera.ins
        map:LoadLevelPrefab(Town, 1)
        for slot = 1, map.maxCount do
            map:InitChildItem(maps[slot] and (Sites[slot] or Sites[1]) or Closed, slot)
            if not maps[slot] then map:DisableChildItem(slot) end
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
        tour.Tap('LevelRoot/Level2/childItem')
        tour.Until(function() return focused == 2 end, 'the flight to level 2')
        tour.Wait(1)
        tour.Picture('level')
        tour.Key('Escape')
        tour.Wait(1)
        tour.Tap('LevelRoot/Level1/childItem')
        tour.Wait(1)
        tour.Tap('UI_LevelMapNew/Board/Play')
        tour.Until(function() return Game.GameMode.IsBegin end, 'level 1')
    end,
}
