-- What always holds, whatever a player does. Each rule returns what is wrong now, or nil; it is broken once something has
-- been wrong for so many seconds.
local Screen = require('Random/Screen.lua')
local Loading, MessageBox, Time = Game.Loading, Game.MessageBox, Engine.Time
local Guide = Sample.Tour

local Rules = {}

local function FrontWindow()
    local name = UI.Front()
    return name and UI.GetWindowGameObject(name), name
end

local function IsAnyOpen(windows)
    for _, name in ipairs(windows) do
        if UI.IsOpen(name) then return true end
    end
    return false
end

-- Windows

local function FrontWindowCanBeTouched()
    local window, name = FrontWindow()
    if not window or MessageBox.IsDialogShow() or MessageBox.IsInputShow() then return end
    local problem
    local isReached = false
    Screen.Walk(window, name, function(object)
        local control = object:Get('Engine.Control')
        if isReached or not control or not control:Works() then return end
        local obstacle = Guide.Obstacle(object)
        if obstacle == '' then isReached = true else problem = obstacle end
    end)
    if problem and not isReached then return 'no finger reaches ' .. problem .. ', in ' .. name end
end

local function NoWindowIsOpenTwice()
    local seen = {}
    for _, window in pairs(Game.CanvasCamera.Root:Children()) do
        if seen[window.name] and window.name:find('^UI_') then return window.name .. ' is open twice' end
        seen[window.name] = true
    end
end

local function MainScreenShows()
    local main, front = UI.GetWindowGameObject('UI_Main'), UI.Front()
    local isShown = main ~= nil and main:IsActive()
    if isShown and front and front ~= 'UI_Short' then return 'the main screen shows behind ' .. front end
    if Game.Map.isMain and Game.Player.me and not front and not isShown then return 'the main map shows no main screen' end
end

-- Time

local function TimeRuns()
    local scale = Time.Scale()
    if scale == 0 and not UI.IsOpen('UI_MissionPause') then return 'time stands still without a pause' end
    if scale ~= 1 and not Game.Map.isFight and not UI.IsOpen('UI_Cartoon') then return 'time runs at ' .. scale end
end

local OverFights = {UI_Cartoon = true, UI_SkipMovie = true, UI_Boss = true} -- these belong to a fight that goes on

local function NoFightRunsUnseen()
    local isRunning = Game.Map.isFight and not Game.Map.isOnline and Game.GameMode.IsBegin and Time.Scale() > 0
    local front = UI.Front()
    if isRunning and front and not OverFights[front] and not UI.IsOpen('UI_Result') then
        return 'the fight runs behind ' .. front
    end
end

local function LoadingEnds()
    if Loading.IsOpen() then return 'the loading screen stays' end
end

local wantedMatch -- the level of the online match that was asked for last, or false once nobody wants it any more

-- Notes from now on which matches she asks for.
function Rules.WatchMatches()
    local Join = PvpClient.Join
    function PvpClient.Join(level, ...)
        wantedMatch = level
        return Join(level, ...)
    end
end

-- A search for a match ends with the session.
function Rules.OnLogOut()
    local window = UI.GetWindowGameObject('UI_Online')
    if window and window:Child('Waiting'):IsSwitchedOn() and not Loading.IsOpen() then wantedMatch = false end
end

local function MatchIsTheWantedOne()
    if not Game.Map.isOnline then return end
    if not wantedMatch then return 'a match opens that nobody wants' end
    local map = Online.FightConfig.GetPvpLevelInfoById(wantedMatch, 1).MapId
    if Game.Map.id ~= map then
        return string.format('map %d opened for match %d, which has map %d', Game.Map.id, wantedMatch, map)
    end
end

-- Music

local WithOwnMusic = {'UI_Result', 'UI_GMiniMusic', 'UI_SkipMovie', 'UI_WeaponSystemNEW', 'UI_Cartoon'}
local BossMusic = 'Play_Bgm_Fight_012_Interactive'

local function MusicIsTheMaps()
    if Loading.IsOpen() or Game.Map.musicId == 0 or IsAnyOpen(WithOwnMusic) then return end
    local playing, wanted = {}, Game.Audio.GetAudioNameFromAudioConfig(Game.Map.musicId)
    for _, name in pairs(Game.Audio.GetIsPlayingMusics()) do playing[#playing + 1] = name end
    local heard = table.concat(playing, ' and ')
    if heard == wanted or heard == BossMusic and Game.Map.isFight then return end
    return string.format('"%s" plays in place of "%s"', heard, wanted)
end

-- Lists and clicks

local function NothingIsListedTwice()
    local problem
    Screen.ForEach(function(object, path)
        local seen = {}
        for _, child in pairs(object:Children()) do
            local text = child:IsActive() and child:Get('Engine.Control') and Screen.TextOf(child:Child('Text')) or ''
            local entry = child.name .. ' "' .. text .. '"'
            if text ~= '' and seen[entry] then problem = path .. ' has ' .. entry .. ' twice' end
            seen[entry] = true
        end
    end)
    return problem
end

local function ClicksRunOnce()
    local problem
    Screen.ForEach(function(object, path)
        local seen = {}
        for _, listener in pairs(Guide.ClickListeners(object)) do
            local info = debug.getinfo(listener, 'S')
            local place = info.short_src .. ':' .. info.linedefined
            if info['what'] == 'Lua' and seen[place] then problem = 'a click on ' .. path .. ' runs ' .. place .. ' twice' end
            seen[place] = true
        end
    end)
    return problem
end

-- The account

local function GoldIsShown()
    local me = Game.Player.me
    if not me then return end
    if me.gold < 0 then return 'she has ' .. me.gold .. ' gold' end
    local wanted = Game.Utils.FormatString(tostring(me.gold))
    for _, window in pairs(Game.CanvasCamera.Root:Children()) do
        local shown = window:IsActive() and Screen.TextOf(window:Child('Gold/Text')) or ''
        if shown ~= '' and shown ~= wanted then
            return string.format('%s shows %s gold, and she has %s', window.name, shown, wanted)
        end
    end
end

-- The server of a random player can do whatever she asks, so these messages are wrong.
local Failures = {'lobby.failed', 'ui.UI_Squad.refused', 'ui.UI_Squad.waiting', 'gacha.noAnswer', 'ui.unsaved'}

local function NothingFails()
    local problem
    Screen.ForEach(function(object)
        local text = Screen.TextOf(object)
        for _, key in ipairs(Failures) do
            if text ~= '' and text == Game.Localization.Get(key) then problem = 'she is told "' .. text .. '"' end
        end
    end)
    return problem
end

-- The picture

-- She places the fight's stick and buttons herself, and may put one over another, or below the panel beside them.
local function IsHerChoice(fault)
    return fault:find('/Btns/.* partly covered') or fault:find('/MoveJoy/.* partly covered')
end

local function PictureIsRight()
    if Loading.IsOpen() then return end
    for _, fault in pairs(Guide.PictureFaults()) do
        if not IsHerChoice(fault) then return fault end
    end
end

local all = {
    {FrontWindowCanBeTouched, seconds = 4},
    {NoWindowIsOpenTwice, seconds = 0},
    {MainScreenShows, seconds = 1},
    {TimeRuns, seconds = 3},
    {NoFightRunsUnseen, seconds = 1},
    {LoadingEnds, seconds = 30},
    {MatchIsTheWantedOne, seconds = 0},
    {MusicIsTheMaps, seconds = 4},
    {NothingIsListedTwice, seconds = 0},
    {ClicksRunOnce, seconds = 0},
    {GoldIsShown, seconds = 1},
    {NothingFails, seconds = 0},
    {PictureIsRight, seconds = 2},
}

-- Looks at all rules, and calls a function with what breaks one.
function Rules.Check(Report)
    if not Game.CanvasCamera.Root then return end
    for _, rule in ipairs(all) do
        local problem = rule[1]()
        if problem ~= rule.problem then rule.problem, rule.since = problem, Time.Real() end
        if problem and Time.Real() - rule.since >= rule.seconds then Report(problem) end
    end
end

return Rules
