-- The player's settings, on four pages. Each counts at once, but for the language.
local Fighting, Localization, MessageBox, Settings = Game.SingleFighting, Game.Localization, Game.MessageBox, Game.GameSetting.Instance
local Voices = Game.LuaWwiseUpdate
local Events, PlayerChanged = Game.GlobalEvent, Game.eEventName.OnNotifyPlayerDataChange
local Volumes = require('Volumes.lua')

local Window = 'UI_Settings'
local Blue, Grey, Plain = Engine.Color(0.2, 0.42, 0.85, 1), Engine.Color(0.21, 0.27, 0.38, 1), Engine.Color(0.15, 0.19, 0.29, 0.94)
local MaxNameLetters = 12
local Languages = {{Game.LangType.en_US, 'English'}, {Game.LangType.ja_JP, '日本語'}}
local Custom = 4 -- the quality with a choice for each matter

local MaxVoicePacks = 20 -- their ids begin at 1
local WatchSeconds = 0.5 -- between two looks at the downloads

local watch = 0 -- the timer for that
local language = Localization.Lang -- from the next start on
local page                         -- the open one
local watched = {}                 -- its rows that change by themselves, and what shows how they are

local function Label(name) return Localization.Get('settings.' .. name) end
local function Write(part, text) part:Get('Engine.UiText').text = text end

-- The kinds of rows. Each has the name of its setting, which its label follows, and the functions Get and Set, if it isn't
-- simply a property of the settings. Make fills the new row, and Show does so again after any change.

local function Property(name)
    return {name = name, Get = function() return Settings[name] end, Set = function(value) Settings[name] = value end}
end

local Refresh

local function Volume(name)
    return {name = name, Get = function() return Settings[name] end, Set = function(value) Volumes.Set(name, value) end}
end

local function Switch(setting)
    setting.part = 'Switch'
    function setting.Make(row)
        row:Get('Engine.Button').onClick:Add(function()
            setting.Set(not setting.Get())
            Refresh()
        end)
    end
    function setting.Show(row)
        local isOn, track = setting.Get(), row:Child('Track')
        track:Get('Engine.Image').color = isOn and Blue or Grey
        track:Child('Knob'):Get('Engine.UiRect').anchoredPosition = Engine.Vec2(isOn and 56 or 20, 0)
    end
    return setting
end

local function Bar(setting)
    setting.part = 'Bar'
    function setting.Make(row)
        local bar = row:Child('Bar'):Get('Engine.Slider')
        bar.value = setting.Get()
        bar.onValueChanged:Add(setting.Set)
    end
    function setting.Show() end
    return setting
end

-- `options` lists a value and its text each.
local function Choice(setting, options)
    setting.part = 'Choice'
    function setting.Make(row)
        local list = row:Child('Options')
        for place, option in ipairs(options) do
            local button = Game.Utils.Clone(list:Child('Option'), list, true)
            button.name = 'Option' .. place
            Write(button:Child('Text'), option[2])
            button:Get('Engine.Button').onClick:Add(function()
                setting.Set(option[1])
                Refresh()
            end)
        end
    end
    function setting.Show(row)
        for place, option in ipairs(options) do
            row:Child('Options/Option' .. place):Get('Engine.Image').color = setting.IsChosen(option[1]) and Blue or Grey
        end
    end
    setting.IsChosen = setting.IsChosen or function(value) return setting.Get() == value end
    return setting
end

local function Action(name, GetText, onClick)
    return {
        part = 'Action',
        name = name,
        Make = function(row)
            Write(row:Child('Button/Text'), Label(name .. '.do'))
            row:Child('Button'):Get('Engine.Button').onClick:Add(onClick)
        end,
        Show = function(row) Write(row:Child('Label'), GetText()) end,
    }
end

local function Size(bytes)
    return bytes < 1 << 20 and string.format('%.1f kB', bytes / (1 << 10)) or string.format('%.1f MB', bytes / (1 << 20))
end

-- A pack of voices that the package doesn't bring along.
local function VoicePack(id)
    local function ShowState(row)
        local done, total = Voices.GetDownloadedBytes(id), Voices.GetTotalBytes(id)
        local isComplete, isLoading = Voices.IsCompleted(id), Voices.IsDownloading(id)
        local state = isComplete and Label('voicesReady') or isLoading and string.format('%d %%', done * 100 // math.max(total, 1))
            or Size(total)
        row:SetActive(total > 0)
        Write(row:Child('Label'), Label('Voices' .. id) .. ' · ' .. state)
        row:Child('Button'):SetActive(not isComplete)
        Write(row:Child('Button/Text'), Label(isLoading and 'pause' or 'download'))
    end
    return {
        part = 'Action',
        name = 'Voices' .. id,
        Make = function(row)
            row:Child('Button'):Get('Engine.Button').onClick:Add(function()
                if Voices.IsDownloading(id) then Voices.RemoveFromDownloadlist(id) else Voices.AddToDownloadlist(id) end
                ShowState(row)
            end)
        end,
        Show = ShowState,
        Watch = ShowState,
    }
end

local function Sound()
    local rows = {Bar(Volume('SoundScale')), Bar(Volume('AudioScale')), Bar(Volume('VoiceScale')),
        Switch(Property('BubbleSetting'))}
    for id = 1, MaxVoicePacks do
        if Voices.GetInfo(id) then rows[#rows + 1] = VoicePack(id) end
    end
    return rows
end

-- Fights know these two by themselves.
local TankMode = {name = 'TankMode', Get = function() return Fighting.TankMode end, Set = function(value) Fighting.TankMode = value end}

-- A bit for each girl of the squad.
local function AutoSkill()
    local girls, squad = {}, Game.EquipManager.GetEquipSolution(1)
    for place = 0, 2 do
        local card = squad:GetGroup(place).MainCharacterCard
        if card then girls[#girls + 1] = {1 << place, card.Name} end
    end
    return Choice({
        name = 'AutoSkill',
        Set = function(girl) Fighting.AutoSkill = Fighting.AutoSkill ~ girl end,
        IsChosen = function(girl) return Fighting.AutoSkill & girl ~= 0 end,
    }, girls)
end

local function Quality()
    local rows = {Choice(Property('GameQualitySetting'), {{0, Label('low')}, {1, Label('middle')}, {Custom, Label('own')}})}
    if Settings.GameQualitySetting ~= Custom then return rows end
    rows[2] = Choice(Property('GameQualitySetting_FrameRate'), {{0, '30'}, {1, '60'}})
    rows[3] = Choice(Property('GameQualitySetting_Resolution'), {{0, Label('reduced')}, {1, Label('full')}})
    return rows
end

local function ChooseLanguage(value)
    language = value
    Localization.Lang = value
    MessageBox.Simple(Label('nextStart'))
end

-- Players count letters, not bytes.
local function Rename(name)
    name = name:match('^%s*(.-)%s*$')
    if name == '' or name == Game.Player.me.name then return end
    if (utf8.len(name) or math.huge) > MaxNameLetters then
        return MessageBox.Simple(Label('nameTooLong'):format(MaxNameLetters))
    end
    Game.Player.me:SendRename(name)
end

local function LogOut()
    UI.Confirm(Label('LogOut.do'), Label('logOutQuestion'), Label('LogOut.do'), function() Lobby.LogOut() end)
end

local Pages = {
    {'sound', 'song', Sound},
    {'fight', 'weapon', function()
        local rows = {AutoSkill(), Switch(TankMode)}
        for _, name in ipairs {'AutoAim', 'OnOffFire', 'FloatJoystick', 'SlipMoveSkill', 'VibrateSetting', 'StorySetting',
            'StoryIsAutoPlay'} do rows[#rows + 1] = Switch(Property(name)) end
        if not Game.Map.isFight then
            rows[#rows + 1] = Action('Buttons', function() return Label('Buttons') end, function() UI.Open('UI_UserDefined') end)
        end
        return rows
    end},
    {'picture', 'film', Quality},
    {'account', 'account', function()
        return {
            Action('Name', function() return Label('Name'):format(Game.Player.me.name) end, function()
                MessageBox.Input(Label('Name.do'), Label('nameHint'), Rename)
            end),
            Choice({name = 'Language', Get = function() return language end, Set = ChooseLanguage}, Languages),
            Action('LogOut', function() return Label('LogOut'):format(Game.Player.me.account) end, LogOut),
        }
    end},
}

local function ShowPage(name)
    page = name
    watched = {}
    local board = UI.GetWindowGameObject(Window):Child('Board')
    local rows, cells = board:Child('Panel/Rows'), UI.GetWindowGameObject(Window):Child('Cells')
    for _, row in pairs(rows:Children()) do Engine.Scene.DestroyNow(row) end
    for _, entry in ipairs(Pages) do
        local tab = board:Child('Pages/' .. entry[1]) -- a fight has no account's
        if tab then tab:Get('Engine.Image').color = entry[1] == name and Blue or Plain end
        for _, setting in ipairs(entry[1] == name and entry[3]() or {}) do
            local row = Game.Utils.Clone(cells:Child(setting.part), rows, true)
            row.name = setting.name
            if setting.part ~= 'Action' then Write(row:Child('Label'), Label(setting.name)) end
            setting.Make(row)
            setting.Show(row)
            if setting.Watch then watched[row] = setting.Watch end
        end
    end
end

-- One setting can change others, and the choice of a quality brings further rows.
function Refresh()
    if UI.IsOpen(Window) then ShowPage(page) end
end

-- The main screen is the first place where she is logged in.
UI.WhenOpened(function()
    if not Game.Map.isMain or not Game.Player.me then return end
    Sample.Quality.ChooseForNewPlayer()
    Voices.IsDownloading() -- the first question wakes the downloader, which goes on where it was
end)

local function OnPlayerChanged(arguments)
    if arguments and #arguments > 0 and arguments[0] ~= 0 then MessageBox.Simple(Label('nameTaken')) end
    Refresh()
end

UI.scripts[Window] = {
    OnBack = UI.Close,

    OnOpen = function(window)
        local list = window:Child('Board/Pages')
        for _, entry in ipairs(Pages) do
            local name, icon = entry[1], entry[2]
            if name ~= 'account' or not Game.Map.isFight then
                local button = Game.Utils.Clone(list:Child('Page'), list, true)
                button.name = name
                Write(button:Child('Text'), Label(name))
                button:Child('Icon'):Get('Engine.RawImage').texture = Game.LuaUtils.LoadTexture2D('Menu/' .. icon .. '.png')
                button:Get('Engine.Button').onClick:Add(function() ShowPage(name) end)
            end
        end
        Events.RemoveLuaEvent(PlayerChanged, OnPlayerChanged) -- it may be open already
        Events.AddLuaEvent(PlayerChanged, OnPlayerChanged)
        Game.Timer.Delete(watch)
        watch = Game.Timer.Add(WatchSeconds, WatchSeconds, function()
            for row, Show in pairs(watched) do Show(row) end
        end, true)
        ShowPage('sound')
    end,

    OnClose = function()
        Events.RemoveLuaEvent(PlayerChanged, OnPlayerChanged)
        Game.Timer.Delete(watch)
        watched = {}
    end,
}

return {
    order = 7,

    Open = function() UI.Open(Window) end,

    Tour = function(tour)
        local function Row(path) return Window .. '/Board/Panel/Rows/' .. path end
        local function Open(name) tour.Tap(Window .. '/Board/Pages/' .. name) end

        local music, skills = Settings.SoundScale, Settings.AutoSkill -- of whoever plays on this device
        tour.Drag(Row('SoundScale/Bar'), {-100, 0})
        tour.Check(Settings.SoundScale < 0.5, 'The bar leaves the music as loud as it was.')
        tour.Picture()
        Volumes.Set('SoundScale', music)

        Open('fight')
        tour.Tap(Row('AutoAim'))
        tour.Tap(Row('OnOffFire'))
        tour.Tap(Row('AutoSkill/Options/Option2'))
        tour.Check(Settings.AutoSkill == skills ~ 2, 'The second girl casts her skills as before.')
        tour.Picture('fight')

        Open('picture')
        tour.Tap(Row('GameQualitySetting/Options/Option3'))
        tour.Tap(Row('GameQualitySetting_FrameRate/Options/Option1'))
        tour.Wait(1)
        tour.Picture('picture')
        tour.Tap(Row('GameQualitySetting_FrameRate/Options/Option2'))

        Open('account')
        tour.Tap(Row('Name/Button'))
        tour.Until(MessageBox.IsInputShow, 'the question for a name')
        MessageBox.ClearInput()
        Rename('Mio') -- a neighbour's
        tour.Wait(0.5)
        Rename('Mika')
        tour.Until(function() return Game.Player.me.name == 'Mika' end, 'the new name')
        tour.Picture('account')
        tour.Key('Escape')
        tour.Check(not UI.IsOpen(Window), 'Esc leaves the window open.')
    end,
}
