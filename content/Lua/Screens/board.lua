-- An airship travels over the cells of an island. The board finds the ways and moves it; the rules are here.
local Finds, Gold = require('Finds.lua'), require('Gold.lua')
local Board, Localization, MessageBox = Game.GridMapMgr, Game.Localization, Game.MessageBox

local Window = 'UI_Board'
local RefreshSeconds = 0.1
local Island = 'Board/Island.prefab'
local StartX, StartY = 0, 0

-- The road from above, the last row first: "." is a plain cell.
local Road = {
    '   b..',
    '..s  .',
    '. .  g',
    '. ....',
    '.   . ',
    '..b.. ',
}
local Events = {
    b = {prefab = 'Board/Box.prefab', type = 1},
    s = {prefab = 'Board/Guard.prefab', type = 2, isFight = true},
    g = {prefab = 'Board/Gate.prefab', type = 101},
}

local cells -- by the number that the board knows them by: {x, y, event, isWon}. An event has its cell's number.
local seen
local cost
local hint -- what the bar tells; see the texts "board.…"
local refresh = 0 -- the timer
local flight = 0  -- the sound of the airship while it flies

local function Text(key, ...) return Localization.Get('board.' .. key):format(...) end

local function HearFlight(isFlying)
    if isFlying and flight == 0 then
        flight = Game.Audio.PlaySound('Play_Airship', Board.Ins.curMapInfo.airship)
    elseif not isFlying and flight ~= 0 then
        Game.Audio.StopSound(flight, 0.5)
        flight = 0
    end
end

local function ShowWay()
    local window = UI.GetWindowGameObject(Window)
    if not window then return end
    local info = Board.Ins.curMapInfo
    HearFlight(info.IsInMove)
    local hasWay = not info.IsInMove and #info.movePath > 1
    local text = Text('seen', seen, #cells)
    hint = 'choose'
    if info.IsInMove then
        hint = 'flying'
    elseif hasWay then
        text, hint = Text('way', #info.movePath - 1, cost), info.lastClickPointCanArrive and 'go' or 'stop'
    elseif seen == #cells then
        hint = 'all'
    end
    window:Child('Bar/Info'):Get('Engine.UiText').text = text
    window:Child('Bar/Hint'):Get('Engine.UiText').text = Text(hint)
    UI.Enable(window:Child('Bar/Go'), hasWay and Board.Ins.resetCamera)
end

local function Offer(text, choice, Act)
    MessageBox.Dialog(Localization.Get('screen.board'), Text(text), Text('later'), function() end, Text(choice), Act)
end

local function Fight(cell)
    cell.isWon = true
    Board.Ins:GetGridInfo(cell.x, cell.y).obj:SetActive(false)
    MessageBox.Simple(Text('won'))
end

-- What the board calls

GridActLogic = {}

function GridActLogic.LoadCurMapInfo()
    cells, seen, cost = {}, 0, 0
    Board.InitMap({Prefab = Island})
    for row, line in ipairs(Road) do
        for column = 1, #line do
            local letter = line:sub(column, column)
            if letter ~= ' ' then
                local cell = {x = column - 1, y = #Road - row, event = Events[letter]}
                local id = #cells + 1
                cells[id] = cell
                Board.SetWalkable(cell.x, cell.y, cell.event and id or 0, id, cell.x == StartX and cell.y == StartY)
                if cell.event then
                    Board.InitEvent(cell.x, cell.y, {EventType = cell.event.type, Prefab = cell.event.prefab})
                end
            end
        end
    end
    Board.InitPlayer(StartX, StartY)
end

function GridActLogic.UpdateConsumeInfo(value)
    cost = value
    ShowWay()
end

function GridActLogic.UpdateDiscoveryProcess()
    seen = seen + 1
    ShowWay()
end

function GridActLogic.CheckHasUI() return MessageBox.IsDialogShow() end

function GridActLogic.IsFightGrid(event)
    local cell = cells[event]
    return cell ~= nil and cell.event.isFight == true and not cell.isWon
end

function GridActLogic.CheckFightPass(event) return not GridActLogic.IsFightGrid(event) end

function GridActLogic.Move(ids)
    local target = cells[ids[0]]
    Board.DoBeginMove(target.x, target.y)
end

function GridActLogic.InSitu() end

function GridActLogic.GetReward(event)
    if not cells[event].event.isFight then Finds.Take(Finds.Chest + event, 'board.reward') end
end

-- After a tap on an event, `wayCost` tells what the way to it costs. Else the airship is there, or beside it.
function GridActLogic.ShowGridInfo(event, _, _, wayCost)
    local cell = cells[event]
    if wayCost then return ShowWay() end
    if cell.event.isFight then return Offer('guard', 'fight', function() Fight(cell) end) end
    Offer('gate', 'open', function() Board.ClearHinderAndMove(cell.x, cell.y) end)
end

RemakeActivity = RemakeActivity or {}

function RemakeActivity.IsInAuto() return false end

-- The window

UI.scripts[Window] = {
    OnOpen = function(window)
        Gold.Show(window)
        window:Child('Bar/Go'):Get('Engine.Button').onClick:Add(function() Board.BeginMove2Target() end)
        refresh = Game.Timer.Add(0, RefreshSeconds, ShowWay) -- nobody tells when a flight ends
    end,

    OnClose = function()
        Game.Timer.Delete(refresh)
        HearFlight(false)
    end,
}

return {
    order = 7,
    map = 22,

    Open = function() UI.Open(Window) end,

    Tour = function(tour)
        local function Cell(x, y) return string.format('Road/Cell%d%d', x, y) end
        local function IsThere(x, y)
            return function()
                local info = Board.Ins.curMapInfo
                return not info.IsInMove and info.TeamPos.x == x and info.TeamPos.y == y
            end
        end
        local function Go(x, y)
            tour.Tap('UI_Board/Bar/Go')
            tour.Until(IsThere(x, y), string.format('the airship at %d, %d', x, y))
            tour.Wait(2 * RefreshSeconds)
            tour.Check(hint ~= 'flying', 'The airship stands, but is said to fly.')
        end

        tour.Picture('start')
        tour.Tap(Cell(3, 0))
        tour.Wait(0.5)
        tour.Picture('way')
        Go(2, 0) -- a chest on the way
        tour.Wait(0.5)
        tour.Picture()
        Go(3, 0)
        tour.Tap(Cell(5, 2))
        Go(5, 2)

        tour.Tap('UI_MessageBox/PanelBox/ImgBG/PnlOptions/BtnOpt2') -- opens the gate
        tour.Until(IsThere(5, 3), 'the open gate')
        tour.Wait(0.5)
        tour.Drag(Cell(5, 2), {160, 60})
        tour.Tap(Cell(2, 3))
        Go(2, 3)
        tour.Tap(Cell(2, 4))
        Go(2, 4)
        tour.Until(MessageBox.IsDialogShow, 'the slime')
        tour.Picture('fight')

        tour.Key('Escape')
        tour.Fiddle(20)
        while MessageBox.IsDialogShow() do tour.Key('Escape') end
        tour.Until(function() return Board.Ins.resetCamera and not Board.CheckIsInMove() end, 'the camera', 10)
    end,
}
