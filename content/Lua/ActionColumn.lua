-- The column of buttons beside a world: what the player can do there now.
local ActionColumn = {}

local latest = {} -- the actions, by window and name

local function NewButton(window, column, action)
    local button = Game.Utils.Clone(column:Child(action.isMain and 'MainButton' or 'Button'), column, true)
    local windowName, name = window.name, action.name
    button.name = name
    button:Get('Engine.Button').onClick:Add(function() latest[windowName][name].Do() end)
    return button
end

-- Shows these actions in a window's child "Buttons". Each has a `name`, which its button gets, a `text`, and a function
-- `Do`. A main one is blue; without a use it is greyed. Buttons that are there already stay: one may be pressed now.
function ActionColumn.Fill(window, actions)
    local column, byName = window:Child('Buttons'), {}
    for _, action in ipairs(actions) do byName[action.name] = action end
    latest[window.name] = byName
    for _, button in pairs(column:Children()) do
        local isPrefab = button.name == 'Button' or button.name == 'MainButton'
        if not isPrefab and not byName[button.name] then Engine.Scene.DestroyNow(button) end
    end
    for i, action in ipairs(actions) do
        local button = column:Child(action.name) or NewButton(window, column, action)
        button:SetIndex(i + 1) -- after both templates
        button:Child('Text'):Get('Engine.UiText').text = action.text
        UI.Enable(button, not action.isUseless)
    end
end

return ActionColumn
