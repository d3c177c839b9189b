-- The pause screen of every fight. An online fight goes on behind it.
local Localization, Settings, Time = Game.Localization, Game.GameSetting.Instance, Engine.Time
local Volumes = require('Volumes.lua')

local HoldSeconds = 0.05

local Bars = {Music = 'SoundScale', Sounds = 'AudioScale', Voices = 'VoiceScale'} -- the settings' names
local hold = 0 -- the timer that keeps time from going on

local function Halt() Time.SetScale(0) end

local function ShowVolumes(board)
    for name, setting in pairs(Bars) do board:Child(name .. '/Bar'):Get('Engine.Slider').value = Settings[setting] end
end

local function Write(part, key) part:Get('Engine.UiText').text = Localization.Get(key) end

UI.scripts.UI_MissionPause = {
    OnOpen = function(window)
        if not Game.Map.isOnline then
            Halt()
            Game.Timer.Delete(hold)
            hold = Game.Timer.Add(HoldSeconds, HoldSeconds, Halt, true) -- a slow motion would end the pause
        end

        local board = window:Child('Board')
        Write(board:Child('Title'), 'pause.title')
        ShowVolumes(board)
        for name, setting in pairs(Bars) do
            Write(board:Child(name .. '/Label'), 'pause.' .. name:lower())
            local bar = board:Child(name .. '/Bar'):Get('Engine.Slider')
            bar.onValueChanged:Add(function(value) Volumes.Set(setting, value) end)
        end

        local function Button(name, key, onClick)
            Write(board:Child(name .. '/Text'), key)
            board:Child(name):Get('Engine.Button').onClick:Add(onClick)
        end
        Button('GoOn', 'pause.goOn', function() UI.Close('UI_MissionPause') end)
        Button('Settings', 'screen.settings', function() UI.Open('UI_Settings') end)
        Button('GiveUp', 'pause.giveUp', function()
            UI.Close('UI_MissionPause')
            Game.GameMode.OnExit()
        end)
    end,
    OnClose = function()
        if hold == 0 then return end
        Game.Timer.Delete(hold)
        hold = 0
        Time.SetScale(1)
    end,
    OnBack = UI.Close,
}

UI.WhenClosed(function(name)
    local pause = UI.GetWindowGameObject('UI_MissionPause')
    if pause and name == 'UI_Settings' then ShowVolumes(pause:Child('Board')) end
end)

UI.WhenOpened(function(name)
    if name ~= 'UI_Fight' then return end
    UI.GetWindowGameObject(name):Child('Top/Other/BtnPause'):Get('Engine.Button').onClick:Add(Screens.Back)
end)
