-- A new player's first day as one tour: two levels, the reward, a weapon for a girl, a draw, a match, and the way out and
-- in again.
local Equip, MessageBox, Player = Game.EquipManager, Game.MessageBox, Game.Player

local Formation = 1
local PrizeOfFirstWin = {detail = 1, particular = 4}

local function HasPrize(weapon)
    return weapon ~= nil and weapon.D == PrizeOfFirstWin.detail and weapon.P == PrizeOfFirstWin.particular
end

-- Returns the place of the girl who can use the first win's weapon, from 0, or nil.
local function PlaceOfUser()
    for place = 0, 2 do
        local card = Equip.GetCardGroup(Formation, place).MainCharacterCard
        if card and card.WeaponType == PrizeOfFirstWin.detail then return place end
    end
end

-- Returns the place of the first win's weapon among those of its kind, or nil.
local function PlaceOfPrize()
    local weapons = Equip.NewItemList()
    Equip.GetAllEquipByType(weapons, PrizeOfFirstWin.detail)
    for place = 0, #weapons - 1 do
        if HasPrize(weapons[place]) then return place + 1 end
    end
end

local function OpenWay(tour, path, window)
    tour.UntilMain()
    tour.Tap('UI_Main/' .. path)
    tour.Until(function() return UI.IsOpen(window) end, window)
end

-- From the level map to the result.
local function PlayLevel(tour, level)
    tour.Tap('UI_LevelMapNew/Labels/Label' .. level)
    tour.Wait(1)
    tour.Tap('UI_LevelMapNew/Board/Play')
    tour.StartAutomaticFight()
    tour.UntilResult()
    tour.Check(LevelManager.result.won, 'The level is lost.')
    tour.Until(function() return Progress.Stars(level) > 0 end, 'the stars')
    tour.Tap('UI_Result/Board/Menu')
    tour.Until(function() return UI.IsOpen('UI_LevelMapNew') and not Game.Loading.IsOpen() end, 'the level map')
    tour.Wait(1.5)
end

local function TakeReward(tour)
    OpenWay(tour, 'Top/mail', 'UI_Mail')
    tour.Tap('UI_Mail/Board/TakeAll')
    tour.Until(PlaceOfPrize, 'the weapon of the first win')
    tour.Key('Escape')
end

local function ArmGirl(tour)
    local user = PlaceOfUser()
    if not user then return end
    OpenWay(tour, 'Ways/squad', 'UI_Squad')
    tour.Tap(('UI_Squad/Board/Places/Place%d/Weapon'):format(user + 1))
    tour.Tap('UI_Squad/Choose/Board/List/Content/Item' .. PlaceOfPrize())
    tour.Tap('UI_Squad/Board/Save')
    tour.Until(function() return HasPrize(Equip.GetCardGroup(Formation, user).Weapon) end, 'the girl\'s new weapon')
    tour.Key('Escape')
end

local function Draw(tour)
    local gold = Player.me.gold
    OpenWay(tour, 'Ways/draw', 'UI_Short')
    tour.Tap('UI_Short/Board/Choices/draw')
    tour.Tap('UI_Gacha/Board/One')
    tour.Tap('UI_Gacha/Skip')
    tour.Check(Player.me.gold < gold, 'A draw costs nothing.')
    tour.Key('Escape')
end

-- The co-operative match is the shortest one, and the only one with an automatic control.
local function PlayMatch(tour)
    local gold = Player.me.gold
    OpenWay(tour, 'Ways/online', 'UI_Online')
    tour.Tap('UI_Online/List/Matches/1')
    tour.Until(function() return Game.Map.isOnline and Game.GameMode.IsBegin end, 'the match', 60)
    tour.StartAutomaticFight()
    tour.UntilResult()
    tour.Until(function() return Player.me.gold > gold end, 'the gold for the match')
    tour.Picture('match')
    tour.Tap('UI_Result/Board/Menu')
    tour.Until(function() return UI.IsOpen('UI_Online') and not Game.Loading.IsOpen() end, 'the list of modes')
    tour.Key('Escape')
end

-- Leaves the account, and comes back to it.
local function LogOutAndIn(tour)
    local gold, stars = Player.me.gold, Progress.Stars(2)
    OpenWay(tour, 'Top/settings', 'UI_Settings')
    tour.Tap('UI_Settings/Board/Pages/account')
    tour.Tap('UI_Settings/Board/Panel/Rows/LogOut/Button')
    tour.Until(MessageBox.IsDialogShow, 'the question')
    tour.Tap('UI_MessageBox/PanelBox/ImgBG/PnlOptions/BtnOpt2')
    tour.Tap('UI_Login/Choices/Account1')
    tour.UntilMain()
    tour.Check(Player.me.gold == gold and Progress.Stars(2) == stars and PlaceOfPrize(), 'Something is lost.')
end

return {
    Tour = function(tour)
        OpenWay(tour, 'Next', 'UI_LevelMapNew')
        tour.Wait(1.5)
        PlayLevel(tour, 1)
        tour.Key('Escape')
        tour.UntilMain()
        tour.Until(function() return Game.Live2DMgr.IsPlayMailHintAudio end, 'the girl to tell of the mail')
        tour.Wait(0.5)
        tour.Picture()

        TakeReward(tour)
        ArmGirl(tour)
        OpenWay(tour, 'Next', 'UI_LevelMapNew')
        tour.Wait(1.5)
        PlayLevel(tour, 2)
        tour.Key('Escape')
        Draw(tour)
        if Screens.Get('online') then PlayMatch(tour) end
        LogOutAndIn(tour)
    end,
}
