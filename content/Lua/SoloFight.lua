-- What the game and its other screens mean to a running fight.
local GameMode = Game.GameMode

SoloFight = {}

local function IsAlone() return Game.Map.isFight and not Game.Map.isOnline end

-- Dragging the fire button aims, unless the player has made it a switch.
UI.WhenOpened(function(name)
    local settings = Game.GameSetting.Instance
    if name == 'UI_Fight' and not settings.OnOffFire then settings.AutoAim = true end
end)

-- The bars over the units and the ring around the squad belong to the fight, not to its result.
UI.WhenOpened(function(name)
    if name ~= 'UI_Result' then return end
    UI.Close('UI_HUD')
    local compass = Game.LevelGuider.Instance
    if compass then compass.object:SetActive(false) end
end)

-- Between the squad's bars and the clock there is room for the boss's bar only in wide windows.
local BelowTheClock, WideEnough = Engine.Vec2(0, -140), 1.77
UI.WhenOpened(function(name)
    if name ~= 'UI_HUD' then return end
    local window = UI.GetWindowGameObject(name)
    local rect = window:Get('Engine.UiRect')
    if rect.width / rect.height >= WideEnough then return end
    window:Child('Content/BossHp'):Get('Engine.UiRect').anchoredPosition = BelowTheClock
end)

-- A level's clock stands while a comic waits for its reader.
UI.WhenOpened(function(name)
    if name == 'UI_Cartoon' and IsAlone() then GameMode.pauseTime = true end
end)
UI.WhenClosed(function(name)
    if name == 'UI_Cartoon' and IsAlone() then GameMode.pauseTime = false end
end)

local isAway = false -- the window is minimised

-- Nobody else waits for a fight of one player.
local function PauseWhileAway()
    local isWaiting = UI.IsOpen('UI_MissionPause')
    if isAway and IsAlone() and UI.IsOpen('UI_Fight') and not isWaiting then UI.Open('UI_MissionPause') end
end

function SoloFight.OnAppPause(isPaused)
    isAway = isPaused
    PauseWhileAway()
end

-- She may leave while the level still loads.
UI.WhenOpened(function(name)
    if name == 'UI_Fight' then PauseWhileAway() end
end)

return SoloFight
