-- Where the fights' buttons are, and how large. A finger drags one; two fingers, or the bar, change its size. The component
-- Game.UI_FightElemFactor reports them, and saves the places when the window closes.
local Localization, MessageBox, Vec2, Vec3 = Game.Localization, Game.MessageBox, Engine.Vec2, Engine.Vec3

local Window = 'UI_UserDefined'
local Skills = 'Content/Shooter/Btns/Skills/'
local Controls = {'MoveJoy/Move', Skills .. 'Skill1', Skills .. 'Skill2', Skills .. 'Skill3', Skills .. 'SkillGirl',
    Skills .. 'Weapon', Skills .. 'RegionCancel', 'Top/Support'} -- as the component numbers them, from 0
local HeaderHeight = 76
local Reach = 0.45 -- from a control's middle, in shares of its size: round ones have empty corners
local Gold, White = Engine.Color(1, 0.84, 0.35, 1), Engine.Color(1, 1, 1, 0.55)

local window -- while it is open
local chosen = 0
local before -- the place and size of the chosen one when the finger came down
local isShowing = false -- the bar follows the choice

local function Part(path) return window:Child(path) end
local function Layout() return window:Get('Game.UI_FightElemFactor') end
local function Control(index) return Part(Controls[index + 1]) end

local function ShowChoice()
    for index = 0, #Controls - 1 do
        Control(index):Child('Rim'):Get('Engine.Image').color = index == chosen and Gold or White
    end
    isShowing = true
    Part('Panel/Size/Bar'):Get('Engine.Slider').value = Layout():GetData(chosen).z
    isShowing = false
end

-- Returns true if the whole of the chosen one lies on the screen, and on no other.
local function HasRoom()
    local control, screen = Control(chosen), window:Get('Engine.UiRect')
    local place = window:ToLocal(control.position)
    local reach = control:Get('Engine.UiRect').width * Layout():GetData(chosen).z * Reach
    return math.abs(place.x) + reach <= screen.width / 2 and place.y - reach >= -screen.height / 2 and
        place.y + reach <= screen.height / 2 - HeaderHeight and Layout():CheckIsCollideWithOthers(control, Vec2(0, 0))
end

-- Takes the chosen one back to where the finger took it up, if it can't stay. Returns false if it can.
local function RollBack()
    if not before or HasRoom() then return false end
    Layout():UpdateData(chosen, before)
    return true
end

local function Resize(size)
    local data = Layout():GetData(chosen)
    Layout():UpdateData(chosen, Vec3(data.x, data.y, size))
    if not HasRoom() then Layout():UpdateData(chosen, data) end
    ShowChoice()
end

UI.scripts[Window] = {
    OnBack = UI.Close,

    OnOpen = function(opened)
        window, chosen, before = opened, 0, nil
        window:Child('Panel/Size/Bar'):Get('Engine.Slider').onValueChanged:Add(function(size)
            if not isShowing then Resize(size) end
        end)
        window:Child('Panel/Reset'):Get('Engine.Button').onClick:Add(function()
            for index = 0, #Controls - 1 do Layout():UpdateData(index, Vec3(0, 0, 1)) end
            ShowChoice()
        end)
    end,

    OnClose = function() RollBack() end, -- a finger may still hold it

    -- What the component calls

    GetChooseIndex = function() return chosen end,

    ChooseOneBtn = function(button)
        for index, path in ipairs(Controls) do
            if path:match('[^/]+$') == button.name then
                chosen = index - 1
                ShowChoice()
                return true
            end
        end
        return false
    end,

    MarkCurrent = function() before = Layout():GetData(chosen) end,

    ChangePos = function(x, y)
        local data = Layout():GetData(chosen)
        Layout():UpdateData(chosen, Vec3(data.x + x, data.y + y, data.z))
    end,

    ChangeScaleDelta = function(step) Resize(Layout():GetData(chosen).z + step) end,

    TryRollBackCurrent = function()
        if RollBack() then MessageBox.Simple(Localization.Get('ui.UI_UserDefined.noRoom')) end
    end,
}

return {
    order = 9,
    icon = 'settings',

    Open = function() UI.Open(Window) end,

    Tour = function(tour)
        local function Place(index) return Layout():GetData(index) end

        tour.Wait(0.3)
        tour.Drag(Window .. '/' .. Controls[2], {-120, 60})
        tour.Check(Place(1).x < -100, 'The first skill stays where it was.')
        tour.Drag(Window .. '/' .. Controls[3], {170, 40}) -- onto the trigger
        tour.Check(Place(2).x == 0, 'Two buttons lie on each other.')
        tour.Drag(Window .. '/' .. Controls[3], {0, -180}) -- half below the screen
        tour.Check(Place(2).y == 0, 'A button lies half outside the screen.')
        tour.Drag(Window .. '/Panel/Size/Bar', {60, 0})
        tour.Check(Place(2).z > 1, 'The second skill is as small as before.')
        tour.Picture()
        local kept = Place(1).x
        tour.Key('Escape')
        UI.Open(Window)
        tour.Wait(0.3)
        tour.Check(math.abs(Place(1).x - kept) <= 1, 'The place is forgotten.')
        tour.Tap(Window .. '/Panel/Reset')
        tour.Check(Place(1).x == 0, 'The first skill doesn\'t come back.')
        tour.Key('Escape')
    end,
}
