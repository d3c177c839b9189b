-- The column of buttons beside a world: what the player can do there now.
local ActionColumn = {}

-- Fills a window's child "Buttons" anew. Each action has a `name`, which its button gets, a `text`, and a function `Do`.
-- A main one is blue; without a use it is greyed.
function ActionColumn.Fill(window, actions)
    local column = window:Child('Buttons')
    for _, button in pairs(column:Children()) do
        if button.name ~= 'Button' and button.name ~= 'MainButton' then Engine.Scene.DestroyNow(button) end
    end
    for _, action in ipairs(actions) do
        local button = Game.Utils.Clone(column:Child(action.isMain and 'MainButton' or 'Button'), column, true)
        button.name = action.name
        button:Child('Text'):Get('Engine.UiText').text = action.text
        button:Get('Engine.Button').onClick:Add(function() action.Do() end)
        UI.Enable(button, not action.isUseless)
    end
end

return ActionColumn
