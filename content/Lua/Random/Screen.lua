-- What is on the screen, by paths such as "UI_Squad/Board/Save". Of children with one name, the second is "Save#2".
local Guide = Sample.Tour

local Screen = {}

-- Calls a function with each visible object from this one on, and its path.
function Screen.Walk(object, path, Visit)
    if not object:IsActive() then return end
    Visit(object, path)

    local counts = {}
    for _, child in pairs(object:Children()) do
        local name = child.name
        counts[name] = (counts[name] or 0) + 1
        if counts[name] > 1 then name = name .. '#' .. counts[name] end
        Screen.Walk(child, path == '' and name or path .. '/' .. name, Visit)
    end
end

-- The same with all windows.
function Screen.ForEach(Visit)
    local root = Game.CanvasCamera.Root
    if root then Screen.Walk(root.name == 'UI' and root or root:Parent() or root, '', Visit) end
end

function Screen.Find(path)
    local found
    Screen.ForEach(function(object, other)
        if other == path then found = object end
    end)
    return found
end

function Screen.CanBeTouched(object) return object ~= nil and Guide.Obstacle(object) == '' end

-- Returns the paths of all controls that a finger reaches.
function Screen.Controls()
    local paths = {}
    Screen.ForEach(function(object, path)
        local control = object:Get('Engine.Control') or object:Get('Engine.EventTrigger')
        if control and Screen.CanBeTouched(object) then paths[#paths + 1] = path end
    end)
    return paths
end

function Screen.TextOf(object)
    local label = object and object:Get('Engine.UiText')
    return label and label.text or ''
end

return Screen
