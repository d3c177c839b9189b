-- The rhythm game: notes fly to the ring from both sides. When they cross it, the player presses the key of their side,
-- F or K, or touches that side of the screen. Long notes are held. Where the game runs on its content's folder, she may
-- record a chart: F and K give a tap, V and M a long note.
local Audio, Localization, Manager = Game.Audio, Game.Localization, Game.GMiniMusicMgr

local List, Window = 'UI_Songs', 'UI_GMiniMusic'
local LastSeconds = 2 -- of a song, after its last note
local Behind = 0.1    -- seconds by which notes lie behind their beat: a tap counts only before its note
local ShortHold = 0.2 -- seconds; a hold ends so much earlier than what is heard, so that she may let go a little early
local Down, Up = 2, 3 -- pointer events
local Perfect, Great = Behind + 0.04, Behind + 0.07 -- seconds before the note

local ResultMusic = 'Play_Mission_Success'

local song, field -- what is played, and the playing field's component
local score, combo, hits, bestCombo
local isAway = false -- the window is minimised
local behind = {} -- windows that make way for the stage
local musicBefore -- the event that played when the stage opened

-- Shares of the notes for which the result has a word.
local Grades = {{0.95, 'perfect'}, {0.75, 'great'}, {0.4, 'good'}, {0, 'practise'}}

local function Text(path) return UI.GetWindowGameObject(Window):Child(path):Get('Engine.UiText') end

local function Count(value)
    local isHit = value >= 0
    combo = isHit and combo + 1 or 0
    bestCombo = math.max(bestCombo, combo)
    hits = hits + (isHit and 1 or 0)
    score = score + Manager.Get():GetComboScore(combo)
    local rating = not isHit and 'miss' or value <= Perfect and 'perfect' or value <= Great and 'great' or 'good'
    local inARow = combo > 1 and '   <size=26><color=white>' .. Localization.Get('song.combo'):format(combo) .. '</color></size>' or ''
    Text('PnlMain/Rating').text = Localization.Get('song.' .. rating) .. inARow
    Text('PnlMain/Score').text = tostring(score)
end

-- Returns the length of the song in seconds. Its chart tells it.
local function Length()
    local last = 0
    for _, note in pairs(song.LstMusic) do last = math.max(last, note.Time + note.Duration) end
    return math.floor(last + LastSeconds)
end

-- Shows the playing field, the result, or neither while a cut-scene plays.
local function Show(part)
    local window = UI.GetWindowGameObject(Window)
    for _, name in ipairs {'PnlMain', 'Result'} do window:Child(name):SetActive(name == part) end
    window:Child('Pause'):SetActive(part == 'PnlMain')
    window:Child('Hint'):SetActive(not part)
    window:Child('Record'):SetActive(part == 'PnlMain' and Game.GMusicLoader.CanSave())
end

local function ShowResult()
    Show('Result')
    Audio.PlayMusic(ResultMusic)
    local notes = song:GetTapCount()
    for _, grade in ipairs(Grades) do
        if hits >= grade[1] * notes then
            Text('Result/Title').text = Localization.Get('song.' .. grade[2])
            break
        end
    end
    Text('Result/Text').text = Localization.Get('song.result'):format(score, hits, notes, bestCombo)
end

local function SetPaused(isPaused)
    if not isPaused then Audio.SeekMusicPosition(song.ZareID, field.gameTime) end -- each pause costs a part of a frame
    field.isPause = isPaused
    UI.GetWindowGameObject(Window):Child('Paused'):SetActive(isPaused)
end

local function SetButton(window, path, key, action)
    local button = window:Child(path)
    button:Child('Text'):Get('Engine.UiText').text = Localization.Get(key)
    button:Get('Engine.Button').onClick:Add(action)
end

local function ClearTheView(window)
    Lobby.HideMain() -- with the girl who stands there
    for _, other in pairs(window:Parent():Children()) do
        if other.name ~= Window and UI.IsOpen(other.name) and other:IsSwitchedOn() then
            other:SetActive(false)
            behind[#behind + 1] = other
        end
    end
end

local function AddTouches(window)
    for lane, side in ipairs {'Left', 'Right'} do
        local area = window:Child('PnlMain/' .. side)
        Game.LuaUtils.AddEventTrigger(area, Down, function() field:SetState(lane, true) end)
        Game.LuaUtils.AddEventTrigger(area, Up, function() field:SetState(lane, false) end)
    end
end

-- Begins a new chart, or stores the recorded one and plays it. Without a note, the old one stays.
local function Record()
    local loader = Manager.Get().loader
    if Manager.IsRecord and #loader.LstRecordMusic == 0 then
        Game.MessageBox.Simple(Localization.Get('song.noNotes'))
    elseif Manager.IsRecord then
        for _, note in pairs(loader.LstRecordMusic) do
            note.Time = note.Time + Behind
            note.Duration = math.max(note.Duration - ShortHold, 0)
        end
        loader:SaveRecored(song)
    else
        loader:BeginRecord()
    end
    Manager.IsRecord = not Manager.IsRecord
    Text('Record/Text').text = Localization.Get(Manager.IsRecord and 'song.save' or 'song.record')
    Manager.Get():Replay(0)
end

UI.scripts[Window] = {
    OnOpen = function(window, chosen)
        song, field, isAway = chosen, window:Get('UI_GMiniMusic'), false
        musicBefore = musicBefore or Audio.GetIsPlayingMusic()
        ClearTheView(window)
        AddTouches(window)
        SetButton(window, 'Pause', 'song.pause', function() SetPaused(true) end)
        SetButton(window, 'Paused/Resume', 'song.resume', function() SetPaused(false) end)
        SetButton(window, 'Paused/Leave', 'song.leave', function() Manager.Get():OnEnd() end)
        SetButton(window, 'Record', 'song.record', Record)
        SetButton(window, 'Result/Again', 'song.again', function() Manager.Get():Replay(0) end)
        SetButton(window, 'Result/Leave', 'song.leave', function() Manager.Get():OnEnd() end)
        Text('Paused/Title').text = Localization.Get('song.paused')
        Text('Hint/Text').text = Localization.Get('song.how')
        field:InitArgs()
        field.pUpdateState = Count
    end,
    -- In the middle of a song, the first step back is a pause.
    OnBack = function()
        local isPlaying = UI.GetWindowGameObject(Window):Child('PnlMain'):IsActive()
        if isPlaying and not field.isPause then return SetPaused(true) end
        Manager.Get():OnEnd()
    end,
    OnClose = function()
        if musicBefore then Audio.PlayMusic(musicBefore) end
        musicBefore = nil
        Manager.IsRecord = false
        for _, one in ipairs(behind) do
            if not Game.Utils.IsDestroyed(one) then one:SetActive(true) end
        end
        behind = {}
    end,

    -- The stage is ready: an opening cut-scene plays.
    Begin = function()
        field:End()
        SetPaused(false)
        Show(nil)
        score, combo, hits, bestCombo = 0, 0, 0, 0
    end,

    GotoMain = function()
        Show('PnlMain')
        for _, name in ipairs {'Rating', 'Score'} do Text('PnlMain/' .. name).text = '' end
        field.totalTime = Length()
        field:Begin(ShowResult)
        if isAway then SetPaused(true) end
    end,

    -- Nobody plays while the window is minimised, and the music stands still.
    OnAppPause = function(isPaused)
        isAway = isPaused
        if isAway and UI.GetWindowGameObject(Window):Child('PnlMain'):IsActive() then SetPaused(true) end
    end,

    PlayMusic = function() return Audio.PlayMusic(song.ZareID) end,
}

UI.scripts[List] = {
    OnBack = UI.Close,
    OnOpen = function(window)
        window:Child('How/Text'):Get('Engine.UiText').text = Localization.Get('song.how')
        local list = window:Child('List')
        local songs = Manager.NewMusicList()
        Manager.Get():GetAllMusic(songs)
        for _, one in pairs(songs) do
            local row = Game.Utils.Clone(list:Child('Song'), list, true)
            row.name = 'Song' .. one.Id
            one:Load()
            row:Child('Name'):Get('Engine.UiText').text = Localization.Get('song.' .. one.File)
            row:Child('Detail'):Get('Engine.UiText').text = Localization.Get('song.notes'):format(one:GetTapCount())
            row:Get('Engine.Button').onClick:Add(function()
                Manager.Get():Begin(one.Id, function() end, function() end)
            end)
        end
    end,
}

-- Plays a stretch of the song with the keys.
local function Play(tour, from, to)
    for _, note in pairs(song.LstMusic) do
        if note.Time > to then return end
        if note.Time > from then
            tour.Until(function() return field.gameTime >= note.Time - 0.03 end, 'the next note', 60)
            tour.Key(note.Type == 1 and 'f' or 'k', math.max(note.Duration, 0.05))
        end
    end
end

return {
    order = 40,
    Open = function() UI.Open(List) end,
    Tour = function(tour)
        tour.Picture('songs')
        tour.Tap('UI_Songs/List/Song1')
        tour.Wait(1.5)
        tour.Picture('opening')
        tour.Until(function() return field.gameTime > 1 end, 'the song', 60)
        Play(tour, 0, 12)
        tour.Picture()
        tour.Key('Escape')
        tour.Picture('paused')
        tour.Tap('UI_GMiniMusic/Paused/Resume')
        Play(tour, 12, field.totalTime)
        tour.Until(function() return UI.GetWindowGameObject(Window):Child('Result'):IsActive() end, 'the result', 60)
        tour.Picture('result')
        tour.Say('%d points', score)
        tour.Tap('UI_GMiniMusic/Result/Again')
        tour.Wait(1.5)
        tour.Picture('again')
        local stage = Manager.Get().sceneRoot
        local camera = stage.sceneCamera.object.position
        tour.Check(math.abs(camera.y - stage.object.position.y) < 10, 'The second opening is not on the stage.')
        tour.Key('Escape')
    end,
}
