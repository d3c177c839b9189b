-- A player who does things at random, while the rules of Random/Rules.lua look whether what always holds still does.
-- docs/devtools.md tells how to repeat and to shorten a run.
local Rules, Screen, Steps = require('Random/Rules.lua'), require('Random/Screen.lua'), require('Random/Steps.lua')
local Guide, Loading, MessageBox = Sample.Tour, Game.Loading, Game.MessageBox

local Rounds, OnlineRounds = 4, 2
local MinStepsOfRound, MaxMoreSteps = 4, 20
local Waits = {0, 0, 0.03, 0.07, 0.1, 0.15, 0.2, 0.3, 0.5, 1, 2.5}
local Names = {'Mio', 'a', 'WWWWWWWWWWWW', 'x y', '中村さん', '12345'}

-- Of 100 steps
local EscShare, MinimiseShare, LogoutShare, TapShare, DragShare, PullShare = 5, 5, 2, 8, 5, 15

local isOnline = false
local state = 0

-- Returns a number from 1 to `count`. The game's own draws are the same in a replay, which chooses nothing.
local function Draw(count)
    state = state * 48271 % 2147483647
    return state % count + 1
end

local function Pick(list) return list[Draw(#list)] end

local function Place()
    local height = Guide.ScreenHeight()
    return string.format('%d,%d', Draw(height * 16 // 9), Draw(height))
end

-- A recording changes the content, and matches take real time.
local function IsForbidden(path)
    return path == 'UI_GMiniMusic/Record' or path:find('^UI_Online/List/Matches/') and not isOnline
end

-- The ways out of a window are taken less often, so that she stays for a while.
local function ChooseControl()
    local paths = {}
    for _, path in ipairs(Screen.Controls()) do
        local isWayOut = path:find('/Header/Back$') or path:find('/GiveUp$') or path:find('/Menu$')
        if not IsForbidden(path) and not (isWayOut and Draw(4) > 1) then paths[#paths + 1] = path end
    end
    return #paths > 0 and Pick(paths) or nil
end

-- Something that can be drawn out of a list.
local function ChoosePiece()
    local paths = {}
    for _, path in ipairs(Screen.Controls()) do
        if path:find('/Pieces/') or path:find('UI_Girlassign/.-/grid/') then paths[#paths + 1] = path end
    end
    return #paths > 0 and Pick(paths) or nil
end

-- Returns the kind of the next step, and its text.
local function Choose()
    if Loading.IsOpen() and Draw(4) > 1 then return 'arrive', '' end
    if UI.Front() == 'UI_Online' and Draw(3) == 1 then return 'wait', 8 end -- for the room
    if MessageBox.IsInputShow() and Draw(3) == 1 then return 'type', Pick(Names) end
    if Game.Map.isFight and not UI.IsOpen('UI_Result') and Draw(5) == 1 then
        return 'fight', isOnline and 10 or Pick {8, 60}
    end

    local left = Draw(100)
    local function IsDrawn(share)
        left = left - share
        return left <= 0
    end
    if IsDrawn(EscShare) then return 'esc', '' end
    if IsDrawn(MinimiseShare) then return 'minimise', Pick {0.05, 0.3, 2} end
    if IsDrawn(LogoutShare) then return Pick {'logout', 'kicked'}, '' end
    if IsDrawn(TapShare) then return 'tap', Place() end
    if IsDrawn(DragShare) then return 'drag', Place() .. ' ' .. Place() end
    local piece = IsDrawn(PullShare) and ChoosePiece()
    if piece then return 'pull', Place() .. ' ' .. piece end

    local path = ChooseControl()
    if not path then return 'wait', 0.5 end
    return Pick {'press', 'press', 'press', 'press', 'double', 'hold'}, path
end

-- Does a step, and writes it down in the form that a replay reads.
local function Do(kind, text, wait)
    Guide.Say(string.format('%s %s | %s', kind, text, wait))
    Steps[kind](text)
    Steps.wait(wait)
end

local function Destinations()
    local names = {}
    for _, screen in ipairs(Screens.all) do
        local isOpen = screen.Open or screen.level and Progress.IsOpen(screen.level)
        if isOpen and screen.name ~= 'online' then names[#names + 1] = screen.name end
    end
    return names
end

local function PlayRound()
    Do('open', isOnline and 'online' or Pick(Destinations()), Pick(Waits))
    for _ = 1, MinStepsOfRound + Draw(MaxMoreSteps) do
        local kind, text = Choose()
        Do(kind, text, Pick(Waits))
    end
    if Draw(3) == 1 then Do(Pick {'logout', 'kicked'}, '', Pick(Waits)) end
    Do('home', '', 3)
    if Draw(3) == 1 then Do('relogin', '', 1) end
end

local function Replay(file)
    for line in io.lines(file) do
        local kind, text, wait = line:match('^(%l+) (.-) | ([%d.]+)$')
        if Steps[kind] then Do(kind, text, wait) end
    end
end

-- Opens all levels, as if she had won each with one star.
local function WinLevels()
    for level in ipairs(Progress.maps) do
        Game.Player.CallServer('LevelEnd', string.format('{"level": %d, "stars": 1, "coins": 1000}', level))
    end
end

return {
    Tour = function(tour)
        local seed, steps = Guide.seed, os.getenv('SQUAD_STEPS')
        math.randomseed(seed)
        state = seed
        Lobby.Quit = function() end -- she stays
        Rules.WatchMatches()
        isOnline = seed % 5 == 0
        Guide.isInRealTime = isOnline
        tour.UntilMain()
        if seed % 2 == 0 then WinLevels() end

        if steps then return Replay(steps) end
        for _ = 1, isOnline and OnlineRounds or Rounds do PlayRound() end
    end,
}
