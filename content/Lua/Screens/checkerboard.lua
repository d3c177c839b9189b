-- Two girls walk over a checkerboard and pick things up, one at a time. The board finds the ways; the rules are here.
local Finds, Gold = require('Finds.lua'), require('Gold.lua')
local Board, Localization, MessageBox = Game.GridSceneMgr, Game.Localization, Game.MessageBox

local Window = 'UI_Checkerboard'
local Formations = {4201, 4202} -- from which the board takes the girls
local Gem, Slime, Tree = 1, 2, 991
local Things = {{2, 1, Gem}, {5, 3, Gem}, {6, 1, Slime}, {1, 4, Gem}, {3, 2, Tree}, {3, 3, Tree}, {4, 0, Tree}}

local left -- things that can be reached

local function ShowLeft()
    local window = UI.GetWindowGameObject(Window)
    window:Child('Bar/Info'):Get('Engine.UiText').text = Localization.Get('checkerboard.left'):format(left)
    local hint = left > 0 and 'checkerboard.hint' or 'checkerboard.all'
    window:Child('Bar/Hint'):Get('Engine.UiText').text = Localization.Get(hint)
end

local function Begin()
    Board.InitGirlInfo(nil, nil)
    left = 0
    for _, thing in ipairs(Things) do
        Board.UpdateItemInfo(thing[1], thing[2], thing[3])
        if thing[3] ~= Tree then left = left + 1 end
    end
    ShowLeft()
end

-- The server has to make the girls' formations first.
local function WaitForFormations()
    for _, id in ipairs(Formations) do
        if not Game.EquipManager.CheckEquipSolutionExist(id) then return Game.Timer.Add(0.1, WaitForFormations) end
    end
    if UI.IsOpen(Window) then Begin() end
end

-- What the board calls. Cells count from 1 here.

RemakeActivity = RemakeActivity or {}

function RemakeActivity.CheckHasUI() return MessageBox.IsDialogShow() or Game.CanvasCamera.IsPointerOverUI end

function RemakeActivity.IsInAuto() return false end

function RemakeActivity.ChangeGirlPos(_, x, y) Board.DoBeginMove(x - 1, y - 1) end

function RemakeActivity.TeamTouchItem(x, y)
    local thing = Board.Ins.GridArr[x - 1][y - 1].itemId
    Board.UpdateItemInfo(x - 1, y - 1, 0)
    if thing == Gem then
        Finds.Take(Finds.Gem + x, 'checkerboard.gem') -- each lies in a column of its own
    else
        MessageBox.Simple(Localization.Get('checkerboard.slime'))
    end
    left = left - 1
    ShowLeft()
end

-- The window

UI.scripts[Window] = {
    OnOpen = function(window)
        Gold.Show(window)
        window:Child('Bar/Change'):Get('Engine.Button').onClick:Add(function()
            if Board.Ins.CurrPlayerController then Board.SetCurrTeam(3 - Board.Ins.CurrTeamId) end -- the girls come later
        end)
        local cards = Account.Cards()
        for i, id in ipairs(Formations) do Account.SetFormation(id, {cards[i]}) end
        WaitForFormations()
    end,
}

return {
    order = 8,
    map = 23,

    Open = function() UI.Open(Window) end,

    Tour = function(tour)
        local function Walk(x, y)
            tour.Tap(string.format('Tiles/Tile%d%d', x, y))
            tour.Until(Board.CheckIsInMove, 'the move')
            tour.Wait(0.6)
            tour.Picture('move' .. x)
            tour.Until(function() return not Board.CheckIsInMove() end, 'the end of the move')
        end

        tour.Until(function() return Board.Ins.CurrPlayerController end, 'the girls')
        tour.Wait(1)
        tour.Picture()
        Walk(2, 1)
        tour.Check(left == 3, 'The gem is still there.')
        tour.Tap('UI_Checkerboard/Bar/Change')
        Walk(6, 1)
        tour.Check(left == 2, 'The slime is still there.')
        tour.Picture('end')
        tour.Fiddle(20)
        tour.Until(function() return not Board.CheckIsInMove() end, 'the end of the last move', 10)
    end,
}
