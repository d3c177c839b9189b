-- What the game and its other screens mean to a running fight.
local FightConfig, GameMode = Online.FightConfig, Game.GameMode

SoloFight = {}

local function IsAlone() return Game.Map.isFight and not Game.Map.isOnline end

-- The bars over the units and the ring around the squad belong to the fight, not to its result.
UI.WhenOpened(function(name)
    if name ~= 'UI_Result' then return end
    UI.Close('UI_HUD')
    local compass = Game.LevelGuider.Instance
    if compass then compass.object:SetActive(false) end
end)

-- Between the squad's bars and the clock there is room for the boss's bar only in wide windows. In others it stands below
-- them, and in a match beside the other players, where the goals and the notices make room for it. Each place is a part of a
-- window, the share of its width from which x counts, x and y.
local WideEnough = 1.77
local Places = {UI_HUD = {'Content/BossHp', 0.5, 0, -140}}
local CoopPlaces = {
    UI_HUD = {'Content/BossHp', 0, 614, -140},
    UI_Fight = {'Content/Info/Combo', 1, -90, -325},
    UI_FightPvp = {'Panel/Target', 1, -16, -182},
    UI_MatchInfo = {'Notice', 0.5, 0, -292},
}
UI.WhenOpened(function(name)
    local isCoop = FightConfig.IsOnline and not FightConfig.isTeamFight and not FightConfig.isEC
    local place = (isCoop and CoopPlaces or Places)[name]
    if not place then return end
    local window, part, share, x, y = UI.GetWindowGameObject(name), table.unpack(place)
    local screen, rect = window:Get('Engine.UiRect'), window:Child(part):Get('Engine.UiRect')
    if screen.width / screen.height >= WideEnough then return end
    rect.anchorMin, rect.anchorMax = Engine.Vec2(share, 1), Engine.Vec2(share, 1)
    rect.anchoredPosition = Engine.Vec2(x, y)
end)

-- A level's clock stands while a comic waits for its reader.
UI.WhenOpened(function(name)
    if name == 'UI_Cartoon' and IsAlone() then GameMode.pauseTime = true end
end)
UI.WhenClosed(function(name)
    if name == 'UI_Cartoon' and IsAlone() then GameMode.pauseTime = false end
end)

-- Nobody else waits for a fight of one player.
local function PauseWhileAway()
    local isAway, isWaiting = Engine.Device.Facts().isInBackground, UI.IsOpen('UI_MissionPause')
    if isAway and IsAlone() and UI.IsOpen('UI_Fight') and not isWaiting then UI.Open('UI_MissionPause') end
end

SoloFight.OnAppPause = PauseWhileAway

-- She may leave, and come back, while the level still loads.
UI.WhenOpened(function(name)
    if name == 'UI_Fight' then PauseWhileAway() end
end)

return SoloFight
