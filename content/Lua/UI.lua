-- The windows of the user interface. A window is the prefab of its name in Prefabs/UI, opened below the canvas root.
local Scene = Engine.Scene

UI = {}

local windows = {}
local timers = {}

-- Returns the window's object, or nil if it isn't open.
function UI.GetWindowGameObject(name)
    local window = windows[name]
    if window and not Game.Utils.IsDestroyed(window) then return window end
end

-- Opens a window unless it is open. With `seconds`, it closes by itself after that time.
function UI.Open(name, seconds)
    if timers[name] then Game.Timer.Delete(timers[name]) end
    timers[name] = type(seconds) == 'number' and Game.Timer.Add(seconds, function() UI.Close(name) end) or nil
    if UI.GetWindowGameObject(name) then return end

    local prefab = Game.LuaUtils.LoadPrefab('UI/' .. name .. '.prefab')
    if not prefab then return end
    local window = Game.Utils.Clone(prefab, Game.CanvasCamera.Root, true)
    window.name = name
    windows[name] = window
end

function UI.Close(name)
    local window = UI.GetWindowGameObject(name)
    windows[name] = nil
    if window then Scene.DestroyNow(window) end
end

function UI.CloseAll()
    for name in pairs(windows) do UI.Close(name) end
end

-- The scripts of those windows that have one, by the window's name.
UI.scripts = {}

-- Calls a function of an open window's script, if there is such a function.
function UI.Call(name, functionName, ...)
    local script = UI.GetWindowGameObject(name) and UI.scripts[name]
    if script and script[functionName] then script[functionName](...) end
end
