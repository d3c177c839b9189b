-- Online matches against other players; where nobody else is there, robots take their places.
local Gold = require('Gold.lua')
local FightConfig, Localization = Online.FightConfig, Game.Localization

local Window = 'UI_Online'
local MaxLevel, Difficulty = 200, 1 -- in Pvp/Levels.txt
local MaxWaitSeconds = 60

local start, timer = 0, 0 -- of the search, by the machine's clock, since it waits for another program

local function Write(part, text) part:Get('Engine.UiText').text = text end

local function Levels()
    local levels = {}
    for id = 1, MaxLevel do levels[#levels + 1] = FightConfig.GetPvpLevelInfoById(id, Difficulty) end
    table.sort(levels, function(a, b) return a.Type < b.Type end)
    return levels
end

local function WaitedSeconds() return os.time() - start end

local function ShowWaiting()
    Write(UI.GetWindowGameObject(Window):Child('Waiting/Board/Text'), Localization.Get('online.waiting'):format(WaitedSeconds()))
end

local function StopWaiting()
    Game.Timer.Delete(timer)
    local window = UI.GetWindowGameObject(Window)
    if window then window:Child('Waiting'):SetActive(false) end
end

local function Cancel()
    StopWaiting()
    PvpClient.Cancel()
end

local function WaitOn()
    if WaitedSeconds() < MaxWaitSeconds then return ShowWaiting() end
    Cancel()
    Game.MessageBox.Simple(Localization.Get('online.noRoom'))
end

local function Ask(level)
    start = os.time()
    UI.GetWindowGameObject(Window):Child('Waiting'):SetActive(true)
    ShowWaiting()
    Game.Timer.Delete(timer)
    timer = Game.Timer.Add(1, 1, WaitOn)
    PvpClient.Join(level.Id, false)
end

local function IsWaiting()
    local window = UI.GetWindowGameObject(Window)
    return window ~= nil and window:Child('Waiting'):IsSwitchedOn()
end

UI.scripts[Window] = {
    OnOpen = function(window)
        Gold.Show(window)
        StopWaiting()
        local list = window:Child('List/Matches')
        for _, level in ipairs(Levels()) do
            if not window:Child('List/Matches/' .. level.Id) then
                local card = Game.Utils.Clone(list:Child('Match'), list, true)
                card.name = tostring(level.Id)
                card:Child('Picture'):Get('Engine.RawImage').texture = Game.LuaUtils.LoadTexture2D(level.SmallPic)
                Write(card:Child('Title'), Localization.Get('online.' .. level.Id))
                Write(card:Child('Detail'), Localization.Get('online.' .. level.Id .. '.detail'))
                card:Get('Engine.Button').onClick:Add(function() Ask(level) end)
            end
        end
        window:Child('Waiting/Board/Cancel'):Get('Engine.Button').onClick:Clear()
        window:Child('Waiting/Board/Cancel'):Get('Engine.Button').onClick:Add(Cancel)
    end,
    OnClose = function() -- also when her match has been found
        StopWaiting()
        if PvpClient.IsSearching() then PvpClient.Cancel() end
    end,
    OnBack = function()
        if IsWaiting() then Cancel() else UI.Close(Window) end
    end,
    OnRefused = StopWaiting,
}

return {
    order = 2,

    Open = function() UI.Open(Window) end,

    Tour = function(tour)
        tour.Picture()
        tour.Tap(Window .. '/List/Matches/103')
        tour.Until(function() return Game.GameMode.IsBegin end, 'the match', 60)
        tour.Wait(2)
        tour.Picture('match')
        tour.Key('Escape')
        tour.Tap('UI_MissionPause/Board/GiveUp')
        tour.Until(function() return UI.IsOpen('UI_Result') end, 'the result')
        tour.Wait(1)
        tour.Picture('result')
        tour.Tap('UI_Result/Board/Menu')
        tour.Until(function() return UI.IsOpen(Window) and not Game.Loading.IsOpen() end, 'the list of modes')
        tour.Wait(1.5) -- the map fades in
        tour.Tap(Window .. '/List/Matches/103')
        tour.Until(IsWaiting, 'the search')
        tour.Picture('waiting')
        tour.Tap(Window .. '/Waiting/Board/Cancel')
        tour.Until(function() return not IsWaiting() end, 'the end of the search') -- or the match, which came before
    end,
}
