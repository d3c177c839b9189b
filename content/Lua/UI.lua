-- The windows of the user interface. A window is the prefab of its name in Prefabs/UI, opened below the canvas root. Its
-- script is a table in UI.scripts, of which everything may be left out:
--
--     UI.scripts.UI_Shop = {
--         OnOpen = function(window, goods) … end,  -- with what UI.Open was given, again when it is open already
--         OnClose = function(window, result) … end,
--         OnBack = UI.Close,                       -- what Esc and the button "Header/Back" do, with the window's name
--         Price = function(item) return 5 end,     -- UI.Call('UI_Shop', 'Price', item)
--     }
local Scene = Engine.Scene
local Times = Game.ResourceTimePanel -- of the developers' tools; measures only while these are shown
local Loading, Copying, Opening = 0, 1, 2

UI = {scripts = {}}

local windows = {} -- by name
local order = {}   -- names, the window that was opened last at the end
local openListeners, closeListeners = {}, {}

local function Leave(name)
    for place, other in ipairs(order) do
        if other == name then return table.remove(order, place) end
    end
end

local function Tell(listeners, ...)
    for _, listener in ipairs({table.unpack(listeners)}) do listener(...) end
end

-- Calls a function with the name of each window that has been opened, or closed. The latter gets the result, too.
function UI.WhenOpened(listener) table.insert(openListeners, listener) end
function UI.WhenClosed(listener) table.insert(closeListeners, listener) end

-- Returns the window's object, or nil if it isn't open.
function UI.GetWindowGameObject(name)
    local window = windows[name]
    if window and not Game.Utils.IsDestroyed(window) then return window end
end

function UI.IsOpen(name) return UI.GetWindowGameObject(name) ~= nil end

-- The header of UI_Shop says "screen.shop", and its button leads back.
local function FillHeader(window)
    local header = window:Child('Header')
    if not header then return end
    header:Child('Back'):Get('Engine.Button').onClick:Add(Screens.Back)
    local title = header:Child('Title'):Get('Engine.UiText')
    if title.text == '' then title.text = Game.Localization.Get('screen.' .. window.name:sub(4):lower()) end
end

-- Opens a window, or brings it to the front, and returns its object. All further arguments go to its script.
function UI.Open(name, ...)
    local window = UI.GetWindowGameObject(name)
    local isNew = not window
    if isNew then
        Times.Begin()
        local prefab = Game.LuaUtils.LoadPrefab('UI/' .. name .. '.prefab')
        Times.End(Loading, name)
        if not prefab then return nil end
        Times.Begin()
        window = Game.Utils.Clone(prefab, Game.CanvasCamera.Root, true)
        Times.End(Copying, name)
        Game.CanvasCamera.ShowPanel(window)
        window.name = name
        windows[name] = window
        FillHeader(window)
    end
    window:SetIndex(window:Parent():ChildCount())
    Leave(name)
    table.insert(order, name)

    Times.Begin()
    local script = UI.scripts[name]
    if script and script.OnOpen then script.OnOpen(window, ...) end
    Times.End(Opening, name)
    if isNew then Tell(openListeners, name) end
    return window
end

-- Closes a window. Whoever waits for that gets the result, a text.
function UI.Close(name, result)
    local window = UI.GetWindowGameObject(name)
    windows[name] = nil
    Leave(name)
    if not window then return end

    local script = UI.scripts[name]
    if script and script.OnClose then script.OnClose(window, result or '') end
    Scene.DestroyNow(window)
    Tell(closeListeners, name, result or '')
end

-- Closes the windows that the player could lead back from.
function UI.CloseScreens()
    while UI.Front() do UI.Close(UI.Front()) end
end

function UI.CloseAll()
    for place = #order, 1, -1 do
        if order[place] then UI.Close(order[place]) end -- a window may close others
    end
end

-- Calls a function of an open window's script, if there is such a function, and returns its results.
function UI.Call(name, functionName, ...)
    local script = UI.IsOpen(name) and UI.scripts[name]
    if script and script[functionName] then return script[functionName](...) end
end

-- Adds a button to a list, as a copy of its hidden one, and returns it. `icon` names a picture of Textures/Menu.
function UI.AddChoice(list, name, text, onClick, icon)
    local choice = Game.Utils.Clone(list:Child('Choice'), list, true)
    choice.name = name
    choice:Child('Text'):Get('Engine.UiText').text = text
    choice:Get('Engine.Button').onClick:Add(onClick)
    if icon then choice:Child('Icon'):Get('Engine.RawImage').texture = Game.LuaUtils.LoadTexture2D('Menu/' .. icon .. '.png') end
    return choice
end

-- Removes the buttons that AddChoice has added.
function UI.ClearChoices(list)
    for _, choice in pairs(list:Children()) do
        if choice.name ~= 'Choice' then Scene.DestroyNow(choice) end
    end
end

-- Lets a button work, or not, and shows that.
function UI.Enable(button, isUsable)
    button:Get('Engine.Button').interactable = isUsable
    local look = button:Get('Engine.CanvasGroup') or button:Add('Engine.CanvasGroup')
    look.alpha = isUsable and 1 or 0.4
end

-- Asks before something is done. "Cancel" leaves all as it is.
function UI.Confirm(title, question, choice, Do)
    local cancel = Game.Localization.Get('ui.UI_MessageBox.cancel')
    Game.MessageBox.Dialog(title, question, cancel, function() end, choice, Do)
end

-- Returns the name of the front window that knows a way back, or nil. The canvas says which windows are drawn in front of
-- which; of equal ones, the one opened last is. A hidden window counts only if there is no other.
function UI.Front()
    local front, frontLayer
    for _, name in ipairs(order) do
        local window, script = UI.GetWindowGameObject(name), UI.scripts[name]
        if window and script and script.OnBack then
            local canvas = window:Get('Engine.Canvas') -- some have one only for a part
            local layer = window:IsSwitchedOn() and (canvas and canvas.sortingOrder or 0) or -math.huge
            if not front or layer >= frontLayer then front, frontLayer = name, layer end
        end
    end
    return front
end

-- Lets that window take its way back. Returns false if there is none.
function UI.Back()
    local name = UI.Front()
    if name then UI.scripts[name].OnBack(name) end
    return name ~= nil
end

-- Makes the script of a window that is opened with the number of seconds after which it closes by itself.
local function ForSeconds(name)
    local timer = 0
    return {
        OnOpen = function(_, seconds)
            Game.Timer.Delete(timer)
            timer = seconds and Game.Timer.Add(seconds, function() UI.Close(name) end) or 0
        end,
        OnClose = function() Game.Timer.Delete(timer) end,
    }
end

UI.scripts.UI_CutIn = ForSeconds('UI_CutIn')
UI.scripts.UI_FightWarning = ForSeconds('UI_FightWarning')

return UI
